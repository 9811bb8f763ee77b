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

// A place in a history.
struct BarKey {
    static constexpr int NEWEST = -1;
    static constexpr int ANY_SEQUENCE = -1;

    int date = NEWEST;
    int time = 0;  // hhmmss
    int sequence = 0;
};

enum class BarRange { UpToKey, BeforeKey, FromKey, AfterKey };

// The record of one symbol. It shows the market as of its last refresh, so what is read between two
// events agrees. Fields are those of Field, series those of TickSeries, frequencies the charts' codes.
// Nothing throws: an unknown field, series or index gives NO_VALUE, "--" or a count of 0.
class CStockKey : public CStockAttr {
public:
    CStockKey();
    CStockKey(const CStockKey&) = delete;
    ~CStockKey();

    // Starts afresh with attributes only; false for an unknown symbol.
    bool Setup(cstr id);
    bool Setup(SharedAttr attr);

    // Refreshing. These fill the record before they return and subscribe the symbol for as long as the
    // record lives, which also brings the events of its history and data series.
    // They answer whether they, or the symbol's last event, brought something new.
    bool UpdateQuote();
    bool UpdateTick(int series);                // works for series that are replaced whole, too
    void RemoveTickID(int series);              // stops following the series
    void UpdateData();                          // has the symbol announced again
    void ClearBuffer();                         // has its bars, data series and tables fetched anew
    void LoadQuote();                           // without subscribing, for owners that subscribe a whole list
    void SetQuoteData(QuoteSnapshot snapshot);  // takes a quote that is at hand

    // Digests a quote event. True: it concerned this symbol, so read again and repaint.
    bool OnNyDSDataNotify(int event, const NyDNotify* notice);
    bool IsTickUpdated(int series) const;

    // The quote
    bool IsQuoteValid() const { return GetTradingDate() > 0; }
    int GetTradingDate() const { return GetQuote().tradingDate; }  // yyyymmdd; 0: no quote
    const Quote& GetQuote() const { return m_day.snapshot.quote; }
    int GetField(int field) const { return ToFieldValue(GetDoubleField(field)); }
    double GetDoubleField(int field) const;
    // Write the text and answer the value, 0 for a field that is a text.
    int GetFieldString(int field, CString& text, TextOption option = TextOption::Plain) const;
    double GetDoubleFieldString(int field, CString& text, TextOption option = TextOption::Plain) const;
    CString GetFieldText(int field, TextOption option = TextOption::Plain) const;
    std::optional<double> GetStockValue() const;  // traded value in dollars

    // Today's tick series. Trades come with every quote; the others after UpdateTick.
    const SharedSeries<Trade>& GetTrades(Lot lot = Lot::Board) const;
    const MinuteSeries& GetMinutes(Lot lot = Lot::Board) const;
    int GetTickCurrentIndex(int series) const;  // the number of records
    int GetTickField(int series, int index, int field) const;
    double GetDoubleTickField(int series, int index, int field) const;
    int GetTickFieldString(int series, int index, int field, CString& text,
                           TextOption option = TextOption::Plain) const;
    // Any series with time, price and volume, one bar a minute.
    std::vector<VELMinTick> GetNewMinTickData(int series) const;
    // The first and last index of the trades of each session that has any. Late trades count to the session before.
    std::vector<std::pair<int, int>> GetTimeSections() const;

    // Finished days, oldest first. Past ticks are bars of one price. Every frequency is stored as such,
    // with volumes in the units of the quote.
    SharedSeries<VELHistData> GetHistData(int frequency) const;  // the whole series, without a copy
    std::vector<VELHistData> GetNewKData(int frequency, int first, int end) const;
    std::vector<VELHistData> GetNewKData(int frequency, BarKey key, int count,
                                         BarRange range = BarRange::UpToKey) const;
    int GetHistAckDate() const;  // the history is complete up to this date; 0: none
    int GetDBLotSize() const { return GetBaseAttr().tradingUnit; }
    bool IsAdjustDataAvailable() const { return GetBaseAttr().hasAdjustedBars; }

    // Data series, by DataType. InstantData.h has today's value.
    int GetTADataKind(int dataType, int frequency) const;  // values in a record, 1 to 4; 0: not supported
    bool IsTADataTypeSupported(int dataType, int frequency) const { return GetTADataKind(dataType, frequency) > 0; }
    // The last `count` records up to a date, or up to BarKey::NEWEST.
    std::vector<TAData> GetNewTAData(int dataType, int frequency, cstr key, int endDate, int count) const;

    // A past day as a record of its own, read like today's; null when the symbol did not trade then.
    std::unique_ptr<CStockKey> GetHistDaily(int date) const;

    // The symbol's tables, by DBBlock. They are read when asked for and then kept current.
    bool UpdateDBData(int block);  // false: it is empty
    void ReleaseDBData(int block) { m_blocks.erase(block); }
    const std::vector<DBItem>& GetDBItems(int block) const;
    int GetDBItemCount(int block) const { return static_cast<int>(GetDBItems(block).size()); }
    const TextRow* GetDBItemStringArrayAt(int block, int index) const;
    int GetDBDataDate(int block) const;       // date of the newest item
    CString GetDBBlockData(int block) const;  // all its texts as one, such as a page

    // The symbol's text pages. They are read when asked for and then kept current, each as a whole.
    bool AddFixPage();  // false: it has none
    const std::vector<FixPage>& GetFixPages() const;
    bool IsFixPageUpdated() const { return m_fixPageUpdated; }  // true: the symbol's last event has updated them

    // The market's tables, by InfoTable, read at first use. Rows live until their table is read again.
    static const TextTable& GetInfoArray(int table);
    static const TextRow* GetInfoStringArray(int table, cstr key);  // the row that begins with the key
    static void SetInfoData(int table);                             // tells that the table has changed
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
    std::optional<std::vector<FixPage>> m_fixPages;  // nothing: not followed
    SeriesSet m_followedSeries;
    SeriesSet m_updatedSeries;
    bool m_quoteUpdated = false;
    bool m_fixPageUpdated = false;
    bool m_isFrozen = false;  // the record is one of a past day
    int m_subscription = 0;
};
