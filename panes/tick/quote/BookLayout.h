#pragma once

#include "panes/tick/quote/Book.h"

// Adds the best bids and asks to a board, with a bar for each volume if there is room.
class CBookLayout {
public:
    static constexpr int LADDER_ROWS = 2 * BOOK_LEVELS + 3;

    // `symbol` determines the format of prices and volumes.
    CBookLayout(CBoard& board, const CStockKey& symbol, Book book, const QuoteCellStyle& style);

    // Replaces the heads 買進 and 賣出 above the price columns of AddSideBySide.
    void SetHeads(UINT bidTextId, UINT askTextId) { m_heads = {bidTextId, askTextId}; }
    // SetLeastVolumeWidth keeps the volume columns at least this wide, if the prices leave enough room. Call it before
    // rows are added.
    void SetLeastVolumeWidth(int least) { m_leastVolumeWidth = least; }
    int GetVolumeWidth() const { return m_columns[Bids].volume.Width(); }

    // AddSideBySide, AddQueue and AddLadder add rows from `firstRow` downwards, each as high as `firstRow`.
    void AddSideBySide(const CRect& firstRow, int levels);  // a row of heads, then rows with a bid and an ask each
    // Adds only the levels of one side, highest price first.
    void AddQueue(const CRect& firstRow, Book::Side side, int levels);
    void AddLadder(const CRect& firstRow);  // the asks above the bids, with one column of prices in the middle

private:
    using Side = Book::Side;
    using enum Book::Side;

    // Left and right edges of the columns of one side
    struct Columns {
        CRect volume;
        CRect bar;  // where the bar of a volume is drawn; empty: there is no room
        CRect price;
    };

    void PlaceOneSide(CRect row, Side side);
    void PlaceColumns(const CRect& row, int priceColumns);
    void AddSide(Side side, int levels);
    void AddTotal(Side side, int row);
    void AddLevel(Side side, int level, int row);
    void AddHead(const CRect& column, UINT textId);
    void AddDeferredMatchArrows();
    CRect InRow(const CRect& column, int row) const;
    const BookSide& GetLevels(Side side) const;
    CString GetTotalText(Side side) const;
    QuoteCell MakeVolumeCell(Side side, int level) const;
    int Measure(cstr text) const;

    CBoard& m_board;
    const CStockKey& m_symbol;
    QuoteCellStyle m_style;
    Book m_book;
    std::array<UINT, 2> m_heads;
    int m_largestVolume = 0;
    int m_leastVolumeWidth = 0;
    std::array<Columns, 2> m_columns;
};
