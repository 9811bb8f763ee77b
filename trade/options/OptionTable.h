#pragma once

#include "modules/records/StockkeyPoolMgr.h"
#include "trade/options/OptionFigures.h"

struct OptionSortKey {
    OptionSide side = OptionSide::Call;
    int field = 0;
    bool isAscending = false;
};

// The rows of one month or strike of a product, and the records that keep them current. It knows no window.
// A row outside the table gives an empty answer; a record is good until the next change, so look it up at each use.
class COptionTable {
public:
    static constexpr int NONE = -1;

    // Change: the effect of a quote event.
    struct Change {
        int row = NONE;
        bool isOwnSymbol = false;  // underlying or futures: any row may differ
    };

    // The product. It starts without rows.
    void OpenProduct(cstr product);
    cstr GetProduct() const { return m_product; }
    const COptionChain& GetChain() const { return m_chain; }
    cstr GetRelatedSymbol() const { return m_related; }  // futures of the product, of any month
    void SetRelatedSymbol(cstr id);

    // Rows
    void LoadTable(OptionListKind kind, cstr item, bool areStrikesAscending);
    void SortRows(const OptionSortKey& key);  // by the present values; rows without a value come last
    int GetRowCount() const { return static_cast<int>(m_rows.size()); }
    const OptionPair& GetRow(int row) const;
    CString GetFirstSymbol(OptionSide side) const;
    int FindRow(cstr contract) const;  // NONE: not in the table

    // Quotes. Only the rows that are followed have records.
    void SubscribeVisible(int firstRow, int endRow, bool withPuts);
    void Unsubscribe();  // ends all subscriptions, until the next SubscribeVisible
    void Refresh();      // reads all quotes again
    bool IsListingChange(int event, const NyDNotify& notice) const;  // true: contracts may have come or gone
    Change OnDataNotify(int event, const NyDNotify* notice);

    CStockKey* GetRecord(int row, OptionSide side) const { return m_pool.GetPoolStockKey(GetRow(row).GetSymbol(side)); }
    CStockKey* GetSpot() const { return m_pool.GetPoolStockKey(m_spot); }
    CStockKey* GetRelated() const { return m_pool.GetPoolStockKey(m_related); }
    CStockKey* GetFuturesKey(int row) const;  // futures of the row's month

    // `field`: a model field or an arbitrage column.
    Points GetComputedValue(int row, OptionSide side, int field) const;

    int GetAtTheMoneyRow() const { return m_atTheMoney; }  // NONE without a price, and in a list of months
    // The first row beyond the underlying's price. NONE also where a sort has mixed the strikes.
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
    std::vector<OptionPair> m_rows;
    double m_spotPrice = 0;  // 0: there is no price, or the rows are months
    int m_atTheMoney = NONE;
    int m_moneyLine = NONE;

    CStockkeyPoolMgr m_pool;
    CStockkeyPoolMgr::ListHandle m_ownList = m_pool.AddQuoteListWithData("");
    CStockkeyPoolMgr::ListHandle m_contractList = m_pool.AddQuoteListWithData("");
    std::vector<CString> m_ownSymbols;
    std::map<CString, int, LessNoCase> m_followedRows;  // row by contract
};
