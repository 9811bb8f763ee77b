#pragma once

#include "modules/records/StockKey.h"
#include "panes/tick/chart/PriceRange.h"
#include "panes/tick/chart/TimeAxis.h"
#include "ui/marks/TradeStatus.h"
#include "ui/numbers/NumberTexts.h"

// The day that a tick chart draws: trades and minutes, hours, reference price and limits, and the format of its
// figures. This class takes today's board lots from the symbol's record; derived classes override what differs.
class CChartSource {
public:
    explicit CChartSource(CStockKey& symbol);                  // `symbol` must outlive the source
    explicit CChartSource(std::unique_ptr<CStockKey> symbol);  // the source owns `symbol`
    virtual ~CChartSource();

    CStockKey& GetSymbol() const { return m_symbol; }
    // true: the source has a symbol of its own, and the chart must pass quote events on to it
    bool OwnsSymbol() const { return m_ownSymbol != nullptr; }

    // The chart reads only new trades and minutes, and the last minute again. A source that changes earlier ones must
    // return a higher number from GetEdition.
    virtual void Update() {}  // brings trades and minutes up to date; called before they are read
    virtual const SharedSeries<Trade>& GetTrades() const { return m_symbol.GetTrades(); }
    virtual const MinuteSeries& GetMinutes() const { return m_symbol.GetMinutes(); }
    virtual int GetEdition() const { return 0; }
    // The first trade that is shown in a chart with a column for each trade. `room`: the number of columns.
    virtual int GetFirstColumn(int tradeCount, int room) const { return std::max(0, tradeCount - room); }
    // true: the symbol's series TickSeries::SpecialTrades is about the trades of GetTrades
    virtual bool HasSpecialTrades() const { return true; }

    virtual CTimeAxis MakeTimeAxis(int allowanceSecs) const;
    // the day's reference price; if there is none, the first trade's price is used
    virtual int GetReferencePrice() const;
    virtual std::optional<PriceRange> GetLimits() const;
    // the colour number of a label in a chart whose reference price is `reference`
    virtual int GetPriceColor(int price, int reference) const;
    // Returns one of the day's prices. `field`: open, high, low or reference.
    virtual int GetDayPrice(int field) const { return m_symbol.GetField(field); }
    virtual Lot GetOtherLot() const { return Lot::Odd; }  // lots whose price line the user can add to the chart

    virtual std::optional<TradeStatus> GetStatus() const;  // an unusual trading state, which the chart shows as a text
    virtual CString GetEmptyText() const { return {}; }    // the text in a chart without trades
    // by how many minutes the user's quotes are late; 0: he gets live data
    virtual int GetDelayMinutes() const;

    virtual CString FormatPrice(int price) const { return m_symbol.GetPriceString(price); }
    virtual CString FormatPriceChange(int price, int reference) const;
    // `highest`: the largest volume in view, which determines the unit.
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

// A source for days that a record does not have as trades, such as another series or a filtered one. Its Update adds
// the new trades.
class CCollectedChartSource : public CChartSource {
public:
    using CChartSource::CChartSource;

    const SharedSeries<Trade>& GetTrades() const override { return m_sharedTrades; }
    const MinuteSeries& GetMinutes() const override { return m_minutes; }
    int GetEdition() const override { return m_edition; }
    bool HasSpecialTrades() const override { return false; }

protected:
    void AddTrade(int time, int price, int volume);  // adds a trade to the day; trades must come in the order of time
    void ClearTrades();

private:
    GrowingSeries<Trade> m_trades;
    SharedSeries<Trade> m_sharedTrades;
    CMinuteBuilder m_minuteBuilder;
    MinuteSeries m_minutes;
    int m_edition = 0;
};
