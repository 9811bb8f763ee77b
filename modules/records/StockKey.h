#pragma once

#include "modules/records/StockAttr.h"

#include <bitset>
#include <map>
#include <memory>

// VELMinTick: a minute bar of today.
struct VELMinTick {
    int date = 0;
    int seconds = 0;  // second of the day at the bar's start
    int open = 0;
    int high = 0;
    int low = 0;
    int close = 0;
    int volume = 0;
    int sequence = 0;
    bool operator==(const VELMinTick&) const = default;
};

// BarKey: the date, time and sequence number by which a bar of the price history is found.
struct BarKey {
    static constexpr int NEWEST = -1;
    static constexpr int ANY_SEQUENCE = -1;

    int date = NEWEST;
    int time = 0;  // hhmmss
    int sequence = 0;
};

enum class BarRange { UpToKey, BeforeKey, FromKey, AfterKey };

// The data of one symbol: attributes, quote, tick series and history. The quote and tick series change only when they
// are refreshed, so values read between two events fit together. `field` is a Field, `series` a TickSeries, `frequency`
// a chart's frequency code. Nothing throws: an unknown field, series or index gives NO_VALUE, "--" or a count of 0.
class CStockKey : public CStockAttr {
public:
    CStockKey();
    CStockKey(const CStockKey&) = delete;
    ~CStockKey();

    // Sets the symbol and drops all data of the former one. False for an unknown symbol.
    bool Setup(cstr id);
    bool Setup(SharedAttr attr);

    // UpdateQuote and UpdateTick read the data at once. They also subscribe the symbol until this object is destroyed,
    // which brings the events of its history and data series, too. True when this call or the symbol's last event has
    // brought something new.
    bool UpdateQuote();
    bool UpdateTick(int series);    // true if the series has grown or was replaced
    void RemoveTickID(int series);  // the series is no longer kept up to date
    void UpdateData();              // makes the quote module announce the symbol as changed
    void ClearBuffer();             // makes the quote module fetch bars, data series and tables again
    void LoadQuote();               // reads the quote without subscribing, for owners that subscribe a whole list
    void SetQuoteData(QuoteSnapshot snapshot);  // takes over a quote that the caller has read already

    // Updates the data after a quote event. True when the event concerns this symbol: its values must then be read and
    // painted again.
    bool OnNyDSDataNotify(int event, const NyDNotify* notice);
    bool IsTickUpdated(int series) const;

    // Values of the current quote
    bool IsQuoteValid() const { return GetTradingDate() > 0; }
    int GetTradingDate() const { return GetQuote().tradingDate; }  // yyyymmdd; 0: no quote
    const Quote& GetQuote() const { return m_day.snapshot.quote; }
    int GetField(int field) const { return ToFieldValue(GetDoubleField(field)); }
    double GetDoubleField(int field) const;
    // Sets `text` to the field's value as the user reads it, and returns the value. Returns 0 for a field that is a
    // text.
    int GetFieldString(int field, CString& text, TextOption option = TextOption::Plain) const;
    double GetDoubleFieldString(int field, CString& text, TextOption option = TextOption::Plain) const;
    CString GetFieldText(int field, TextOption option = TextOption::Plain) const;
    std::optional<double> GetStockValue() const;  // traded value in dollars

    // Today's tick series. Trades are read with every quote, the other series only after UpdateTick.
    const SharedSeries<Trade>& GetTrades(Lot lot = Lot::Board) const;
    const MinuteSeries& GetMinutes(Lot lot = Lot::Board) const;
    int GetTickCurrentIndex(int series) const;  // how many records the series has
    int GetTickField(int series, int index, int field) const;
    double GetDoubleTickField(int series, int index, int field) const;
    int GetTickFieldString(int series, int index, int field, CString& text,
                           TextOption option = TextOption::Plain) const;
    // Joins the records of a tick series into bars of one minute. Records without a time or a price are left out.
    std::vector<VELMinTick> GetNewMinTickData(int series) const;
    // The indexes of the first and last trade of each session that has trades. Trades reported late count to the
    // session before.
    std::vector<std::pair<int, int>> GetTimeSections() const;

    // The history of finished days, oldest first. In a tick history each bar has a single price. Volumes have the same
    // unit as in the quote.
    SharedSeries<VELHistData> GetHistData(int frequency) const;  // all bars, without copying them
    std::vector<VELHistData> GetNewKData(int frequency, int first, int end) const;
    std::vector<VELHistData> GetNewKData(int frequency, BarKey key, int count,
                                         BarRange range = BarRange::UpToKey) const;
    int GetHistAckDate() const;  // date up to which the history is complete; 0: none
    int GetDBLotSize() const { return GetBaseAttr().tradingUnit; }
    bool IsAdjustDataAvailable() const { return GetBaseAttr().hasAdjustedBars; }

    // Data series of finished days, such as the open interest. `dataType` is a DataType.
    int GetTADataKind(int dataType, int frequency) const;  // how many values a record has, 1 to 4; 0: not supported
    bool IsTADataTypeSupported(int dataType, int frequency) const { return GetTADataKind(dataType, frequency) > 0; }
    // The last `count` records up to a date, or up to BarKey::NEWEST.
    std::vector<TAData> GetNewTAData(int dataType, int frequency, cstr key, int endDate, int count) const;

    // A past day in an object of its own, which is read like the current day. Null if the symbol did not trade then.
    std::unique_ptr<CStockKey> GetHistDaily(int date) const;

    // Tables of the symbol; `block` is a DBBlock. UpdateDBData reads a table, which is then kept up to date.
    bool UpdateDBData(int block);  // false: the table is empty
    void ReleaseDBData(int block) { m_blocks.erase(block); }
    const std::vector<DBItem>& GetDBItems(int block) const;
    int GetDBItemCount(int block) const { return static_cast<int>(GetDBItems(block).size()); }
    const TextRow* GetDBItemStringArrayAt(int block, int index) const;
    int GetDBDataDate(int block) const;  // date of the newest item
    // the whole table as one text, for tables that hold the parts of a page, such as DBBlock::Overview
    CString GetDBBlockData(int block) const;

    // Text pages of the symbol. AddFixPage reads them, and they are then kept up to date.
    bool AddFixPage();  // false: the symbol has none
    const std::vector<FixPage>& GetFixPages() const;
    bool IsFixPageUpdated() const { return m_fixPageUpdated; }  // true: the symbol's last event has changed the pages

    // Tables of the whole market; `table` is an InfoTable. Read at first use. The rows are valid until their table is
    // read again.
    static const TextTable& GetInfoArray(int table);
    static const TextRow* GetInfoStringArray(int table, cstr key);  // the row whose first text is `key`
    static void SetInfoData(int table);                             // makes GetInfoArray read the table again
    static void FreeInfoData();

private:
    struct Day {
        QuoteSnapshot snapshot;
        MinuteSeries minutes;
        MinuteSeries oddMinutes;
        std::map<int, FieldSeries> fieldSeries;
    };

    SymbolHandle Handle() const { return GetBaseAttr().handle; }
    void Subscribe();
    void Unsubscribe();
    bool IsConcernedBy(int event, const NyDNotify& notice) const;
    bool LoadSeries(int series);
    void Refresh(SeriesSet touched);
    void Restart();
    void ReloadFixPages();

    Day m_day;
    std::map<int, std::vector<DBItem>> m_blocks;
    std::optional<std::vector<FixPage>> m_fixPages;  // nullopt: AddFixPage was never called
    SeriesSet m_followedSeries;
    SeriesSet m_updatedSeries;
    bool m_quoteUpdated = false;
    bool m_fixPageUpdated = false;
    bool m_isFrozen = false;  // true for a past day, whose data never change
    int m_subscription = 0;
};
