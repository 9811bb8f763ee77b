#pragma once

#include "modules/records/StockkeyPoolMgr.h"
#include "trade/options/OptionFigures.h"

struct OptionSortKey {
    OptionSide side = OptionSide::Call;
    int field = 0;
    bool isAscending = false;
};

// The rows of one month or strike of a product, with their current quotes. Uses no windows. For a row outside the table
// all functions return empty values. Pointers to records are valid only until the next change.
class COptionTable {
public:
    static constexpr int NONE = -1;

    // Change: which rows a quote event has changed.
    struct Change {
        int row = NONE;
        // true: the underlying or the futures have changed, and with them perhaps the values in any row
        bool isOwnSymbol = false;
    };

    // Reads the product's contracts. Another product has no rows until LoadTable is called.
    void OpenProduct(cstr product);
    cstr GetProduct() const { return m_product; }
    const COptionChain& GetChain() const { return m_chain; }
    cstr GetRelatedSymbol() const { return m_related; }  // the futures used for the arbitrage columns, of any month
    void SetRelatedSymbol(cstr id);

    // The months or strikes that can be chosen: those listed, and the one whose rows are shown.
    std::vector<CString> GetItems(OptionListKind kind) const;

    // Functions for the rows. Those of an item that is no longer listed stay until another one is loaded.
    void LoadTable(OptionListKind kind, cstr item, bool areStrikesAscending);
    void SortRows(const OptionSortKey& key);  // sorts by the current values; rows without a value come last
    int GetRowCount() const { return static_cast<int>(m_rows.size()); }
    const OptionPair& GetRow(int row) const;
    CString GetFirstSymbol(OptionSide side) const;
    int FindRow(cstr contract) const;  // returns the row with this contract; NONE: the table has no such row

    // Subscribes to the quotes of these rows. Only subscribed rows have records.
    void SubscribeVisible(int firstRow, int endRow, bool withPuts);
    void Unsubscribe();  // ends all subscriptions, until the next SubscribeVisible
    void Refresh();      // reads all quotes again
    bool IsListingChange(int event, const NyDNotify& notice) const;  // true: contracts may have come or gone
    Change OnDataNotify(int event, const NyDNotify* notice);

    CStockKey* GetRecord(int row, OptionSide side) const { return m_pool.GetPoolStockKey(GetRow(row).GetSymbol(side)); }
    CStockKey* GetSpot() const { return m_pool.GetPoolStockKey(m_spot); }
    CStockKey* GetRelated() const { return m_pool.GetPoolStockKey(m_related); }
    CStockKey* GetFuturesKey(int row) const;  // futures of the row's month

    // Returns a calculated value. `field` is a value of the option model or an arbitrage column.
    Points GetComputedValue(int row, OptionSide side, int field) const;

    // NONE if the underlying has no price, or the rows are months.
    int GetAtTheMoneyRow() const { return m_atTheMoney; }
    // GetMoneyLine returns the first row whose strike is beyond the underlying's price; a line is drawn above it. NONE:
    // there is no such row or no price, or the rows are not sorted by strike.
    int GetMoneyLine() const { return m_moneyLine; }
    bool IsInTheMoney(int row, OptionSide side) const;
    bool IsPreMarketMonth() const;
    int GetLastTradingDate() const;  // last trading date of the first row

private:
    void SubscribeOwnSymbols();
    void FindAtTheMoney();
    Points GetSortValue(int row, const OptionSortKey& key) const;

    CString m_product;
    CString m_spot;
    CString m_related;
    COptionChain m_chain;
    OptionListKind m_kind = OptionListKind::Months;
    CString m_item;  // the month or strike whose contracts are the rows
    std::vector<OptionPair> m_rows;
    double m_spotPrice = 0;  // price of the underlying; 0 without a price, or if the rows are months
    int m_atTheMoney = NONE;
    int m_moneyLine = NONE;

    CStockkeyPoolMgr m_pool;
    CStockkeyPoolMgr::ListHandle m_ownList = m_pool.AddQuoteListWithData("");
    CStockkeyPoolMgr::ListHandle m_contractList = m_pool.AddQuoteListWithData("");
    std::vector<CString> m_ownSymbols;
    std::map<CString, int, LessNoCase> m_followedRows;  // row of each subscribed contract
};
