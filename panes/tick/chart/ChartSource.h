#pragma once

#include "modules/records/StockKey.h"
#include "panes/tick/chart/PriceRange.h"
#include "panes/tick/chart/TimeAxis.h"
#include "ui/marks/TradeStatus.h"
#include "ui/numbers/NumberTexts.h"

// The day that a tick chart draws: trades and minutes, hours, reference and limits, and how its figures are written.
// As it stands it is today's board lots of a record; a variant overrides what differs.
class CChartSource {
public:
    explicit CChartSource(CStockKey& symbol);                  // the symbol must outlive the source
    explicit CChartSource(std::unique_ptr<CStockKey> symbol);  // the source owns the record
    virtual ~CChartSource();

    CStockKey& GetSymbol() const { return m_symbol; }
    bool OwnsSymbol() const { return m_ownSymbol != nullptr; }  // the chart then hands it the quote events

    // Trades and minutes only grow, and only the last minute changes. A source that has corrected more counts its
    // edition up.
    virtual void Update() {}  // called before trades and minutes are read
    virtual const SharedSeries<Trade>& GetTrades() const { return m_symbol.GetTrades(); }
    virtual const MinuteSeries& GetMinutes() const { return m_symbol.GetMinutes(); }
    virtual int GetEdition() const { return 0; }
    // The first of the trades that a chart with a column for each shows, where it has room for so many.
    virtual int GetFirstColumn(int tradeCount, int room) const { return std::max(0, tradeCount - room); }
    virtual bool HasSpecialTrades() const { return true; }  // the record's marks count the trades as GetTrades does

    virtual CTimeAxis MakeTimeAxis(int allowanceSecs) const;
    virtual int GetReferencePrice() const;  // where this is no price, the first trade takes its place
    virtual std::optional<PriceRange> GetLimits() const;
    virtual int GetDayPrice(int field) const { return m_symbol.GetField(field); }  // open, high, low, reference
    virtual Lot GetOtherLot() const { return Lot::Odd; }  // the lots whose line the settings may lay beside the price

    virtual std::optional<TradeStatus> GetStatus() const;  // written across the chart
    virtual CString GetEmptyText() const { return {}; }    // written across the chart while there is no trade
    virtual int GetDelayMinutes() const;                   // 0: the user gets live data

    // `highest` is the largest volume in view: it decides on the unit.
    virtual CString FormatPrice(int price) const { return m_symbol.GetPriceString(price); }
    virtual CString FormatPriceChange(int price, int reference) const;
    virtual CString FormatVolume(double volume, double highest) const;
    virtual CString FormatVolumeLabel(double volume, const ScaleMarks& marks) const;
    virtual CString GetVolumeUnit(double highest) const;

    bool IsPrice(int value) const;

protected:
    std::optional<PriceRange> MakeLimits(int down, int up) const;

private:
    std::unique_ptr<CStockKey> m_ownSymbol;
    CStockKey& m_symbol;
};

// For days that the record does not hold as trades: another series, a filtered one. Update hands in what is new.
class CCollectedChartSource : public CChartSource {
public:
    using CChartSource::CChartSource;

    const SharedSeries<Trade>& GetTrades() const override { return m_sharedTrades; }
    const MinuteSeries& GetMinutes() const override { return m_minutes; }
    int GetEdition() const override { return m_edition; }
    bool HasSpecialTrades() const override { return false; }

protected:
    void AddTrade(int time, int price, int volume);  // in the order of time
    void ClearTrades();

private:
    GrowingSeries<Trade> m_trades;
    SharedSeries<Trade> m_sharedTrades;
    CMinuteBuilder m_minuteBuilder;
    MinuteSeries m_minutes;
    int m_edition = 0;
};
