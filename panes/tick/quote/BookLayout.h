#pragma once

#include "panes/tick/board/Board.h"

constexpr int BOOK_LEVELS = 5;

// Puts the best bids and asks of a symbol on a board, with a bar for each volume where there is room.
class CBookLayout {
public:
    static constexpr int LADDER_ROWS = 2 * BOOK_LEVELS + 3;

    struct Options {
        int deferredMatch = 0;        // a value of Field::DeferredMatch, shown by arrows beside the heads
        bool withholdsDepth = false;  // only the best prices are shown
    };

    CBookLayout(CBoard& board, const CStockKey& symbol, const QuoteCellStyle& style, Options options);

    // Both go down from `firstRow`, with rows of its size.
    void AddSideBySide(const CRect& firstRow, int levels);  // a row of heads, then a bid and an ask in each
    void AddLadder(const CRect& firstRow);                  // asks above bids, around one column of prices

private:
    enum Side { Bids, Asks };

    // Left and right edges
    struct Columns {
        CRect volume;
        CRect bar;  // may be empty
        CRect price;
    };

    void PlaceColumns(const CRect& row, int priceColumns);
    void AddTotal(Side side, int row);
    void AddLevel(Side side, int level, int row);
    void AddHead(const CRect& column, UINT textId);
    void AddDeferredMatchArrows();
    CRect InRow(const CRect& column, int row) const;
    const BookSide& GetLevels(Side side) const;
    CString GetTotalText(Side side) const;
    int Measure(cstr text) const;

    CBoard& m_board;
    const CStockKey& m_symbol;
    QuoteCellStyle m_style;
    Options m_options;
    int m_largestVolume = 0;
    std::array<Columns, 2> m_columns;
};
