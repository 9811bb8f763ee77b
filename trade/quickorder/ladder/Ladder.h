// The contents of a price ladder. No window.
#pragma once

#include "trade/quickorder/ladder/LadderPrices.h"
#include "trade/quickorder/settings/QTModeData4.h"

#include <map>
#include <span>

struct COrder;

namespace LadderColumn {
enum : int {
    CancelTouchBuys,
    TouchBuys,
    CancelBuys,
    Buys,
    Bids,
    Price,
    Asks,
    Sells,
    CancelSells,
    TouchSells,
    CancelTouchSells,
    Count
};

// What a column shows. All columns but Price exist twice, once for each side.
enum class Role { Price, Market, Orders, CancelOrders, TouchOrders, CancelTouchOrders };

Role RoleOf(int column);
char SideOf(int column);
bool IsButton(int column);
bool IsShown(int column, const CQTModeData4& settings);
}  // namespace LadderColumn

struct LadderCell {
    CString text;
    LadderInk ink;
    bool isMarked = false;  // true for the last price, and for a cancel button that has something to cancel
};

// A row of the ladder, as shown on the screen.
struct CQuickTradeRec3 {
    int price = 0;  // price of the row, as a scaled integer; 0 in the row of totals
    std::array<LadderCell, LadderColumn::Count> cells;
};

// The user's orders of one side at one price, in shares or contracts.
struct CQTPriceOrder {
    // `volume`: the quantity ordered, without what was cancelled; `matched`: the filled part of it
    int volume = 0, matched = 0;
    int touchVolume = 0;
};

// Returns the price of the ladder row that shows the order.
int GetLadderPrice(const COrder& order, const CStockAttr& symbol);
bool HasMarketOrders();

class CLadder {
public:
    explicit CLadder(const CQTModeData4& settings);

    void SetSymbol(const CStockAttr& symbol, int volumeUnit);  // forgets prices and orders of the former symbol
    void SetQuote(const Quote& quote);
    void SetOrders(std::span<const COrder> orders, std::span<const COrder> touchOrders);

    const CStockAttr& GetSymbol() const { return m_symbol; }
    const Quote& GetQuote() const { return m_quote; }
    const CLadderPrices& GetPrices() const { return m_prices; }

    // Sets the number of visible rows. The last one shows the totals.
    void SetPageRows(int rows);
    int GetPageRows() const { return m_pageRows; }
    void SetTopRow(int row);
    int GetTopRow() const { return m_topRow; }
    void CenterLastPrice();
    // KeepStill tells the ladder whether the user aims at a row. The rows then don't move, unless the last price gets
    // near their top or bottom.
    void KeepStill(bool isAimedAt);

    // Changes the prices of the order keys: they buy `ticks` higher and sell `ticks` lower than before.
    void ImproveKeyPrices(int ticks);
    void ResetKeyPrices() { m_betterTicks = 0; }
    int GetKeyPrice(char side, int lastPrice) const;  // price at which an order key buys or sells; 0: none

    std::vector<CQuickTradeRec3> Compose() const;

private:
    using Orders = std::map<int, CQTPriceOrder>;  // key: price of the ladder row

    bool MayStayFor(const Quote& quote) const;
    int GetRowAt(int place) const;
    int GetKeyRow(char side, int centreRow) const;
    CQuickTradeRec3 ComposeRow(int row) const;
    CQuickTradeRec3 ComposeTotals() const;
    void ComposeSide(CQuickTradeRec3& record, char side, const CQTPriceOrder& own, int marketVolume) const;
    LadderCell ComposePrice(int row) const;
    LadderColor GetPriceColor(int row) const;

    const CQTModeData4& m_settings;
    CStockAttr m_symbol;
    int m_volumeUnit = 1;
    Quote m_quote;
    CLadderPrices m_prices;
    Orders m_buys, m_sells;
    int m_pageRows = 1, m_topRow = 0;
    int m_betterTicks = 0;
    bool m_isAimedAt = false;
};
