#pragma once

#include "panes/tick/quote/Book.h"

// Puts the best bids and asks on a board, with a bar for each volume where there is room.
class CBookLayout {
public:
    static constexpr int LADDER_ROWS = 2 * BOOK_LEVELS + 3;

    // The record says how prices and volumes are written.
    CBookLayout(CBoard& board, const CStockKey& symbol, Book book, const QuoteCellStyle& style);

    // The heads above the two price columns of AddSideBySide, in place of 買進 and 賣出.
    void SetHeads(UINT bidTextId, UINT askTextId) { m_heads = {bidTextId, askTextId}; }
    // Volume columns are not made narrower than `least`, while the prices leave the room. To be called before the rows.
    void SetLeastVolumeWidth(int least) { m_leastVolumeWidth = least; }
    int GetVolumeWidth() const { return m_columns[Bids].volume.Width(); }

    // All go down from `firstRow`, with rows of its size.
    void AddSideBySide(const CRect& firstRow, int levels);              // a row of heads, then a bid and an ask in each
    void AddQueue(const CRect& firstRow, Book::Side side, int levels);  // only its levels, in the order of a ladder
    void AddLadder(const CRect& firstRow);                              // asks above bids, around one column of prices

private:
    using Side = Book::Side;
    using enum Book::Side;

    // Left and right edges
    struct Columns {
        CRect volume;
        CRect bar;  // may be empty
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
