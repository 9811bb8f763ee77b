#pragma once

#include "panes/tick/board/Board.h"
#include "ui/style/Colors.h"

#include <functional>

struct CTickBrokerData;
struct OrderLevels;
class CTickHKBrokerData;

// Adds a symbol's orders to the texts and boxes that a view shows: bids at the left, asks at the right. Each Add
// function continues below the one before.
class COrderLists {
public:
    // Gets the number of all rows and of those that fit, and returns the first row to show.
    using Scroller = std::function<int(int rowCount, int rowsInView)>;

    COrderLists(CBoard& board, const CStockKey& symbol, const QuoteCellStyle& style, const CRect& area, int rowHeight,
                Scroller scroller);

    void AddBestLevels();
    void AddOrderDetail();
    void AddInOutStrip();
    void AddBestStrip();
    void AddDealerCards();  // the dealers of an emerging stock
    void AddBrokerBoard();  // the brokers of a product that only brokers quote
    void AddQueue();

private:
    // Price levels
    void AddLevels(const OrderLevels& levels, std::array<UINT, 2> headIds, int first);
    void AddLevel(const CRect& row, int side, const BookLevel& level, int largestVolume);
    std::array<CRect, 3> SplitSide(const CRect& row, int side) const;  // returns the places of volume, bar and price

    // Brokers
    void AddCards(int lines, void (COrderLists::*addTexts)(CRect firstLine, const CTickBrokerData&));
    void AddDealerTexts(CRect line, const CTickBrokerData& dealer);
    void AddBrokerTexts(CRect line, const CTickBrokerData& broker);
    void AddQueueRow(const CTickHKBrokerData& queue, int level, int line);
    void AddBestHeads();
    void AddCardGround(const CRect& card, int number);

    CRect TakeRow();  // takes the next row from the room that is left; empty: the row does not fit
    void AddWord(const CRect& place, cstr text, UINT alignment = DT_LEFT, int color = Color::Text);
    void AddNumber(const CRect& place, int field, double value);

    CBoard& m_board;
    const CStockKey& m_symbol;
    QuoteCellStyle m_style;
    CRect m_rest;
    int m_rowHeight;
    Scroller m_scroller;
};
