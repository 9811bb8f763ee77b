#pragma once

#include "platform/drawing/DrawingConstants.h"
#include "ui/grid/QuoteCell.h"
#include "ui/marks/DrawFunc.h"

#include <variant>

// All that a view shows: texts and boxes with their places and colours. It is made anew when data change. Comparing
// two boards tells what must be repainted.
class CBoard {
public:
    // Later texts and boxes lie above earlier ones.
    void AddText(const CRect& rect, cstr text, COLORREF color, const CFontRef& font, UINT alignment = DT_LEFT);
    void AddFigure(const CRect& rect, QuoteCell cell, const CFontRef& font);  // aligned to the right edge of `rect`
    void AddBox(const CRect& rect, COLORREF color);
    void AddDottedLine(const CRect& line, COLORREF color);  // one pixel wide or high
    void AddArrow(const CRect& place, ArrowDirection direction, COLORREF color);

    // Remembers where a field of the quote is shown, for HitTestCell.
    void AddCellPlace(const CRect& place, int field) { m_cellPlaces.emplace_back(place, field); }
    std::optional<int> HitTestCell(CPoint point) const;

    bool IsEmpty() const { return m_items.empty(); }
    std::vector<CRect> FindChanges(const CBoard& before) const;
    void Draw(CDC& dc, const CColorSet& colors) const;

private:
    struct Text {
        CString text;
        COLORREF color;
        const CFontRef* font;
        UINT alignment;
        bool operator==(const Text&) const = default;
    };
    struct Figure {
        QuoteCell cell;
        const CFontRef* font;
        bool operator==(const Figure&) const = default;
    };
    struct Box {
        COLORREF color;
        bool isDotted;
        bool operator==(const Box&) const = default;
    };
    struct Arrow {
        ArrowDirection direction;
        COLORREF color;
        bool operator==(const Arrow&) const = default;
    };
    struct Item {
        CRect rect;  // where the content is drawn; what reaches beyond is cut off
        std::variant<Text, Figure, Box, Arrow> content;
        bool operator==(const Item&) const = default;
    };

    std::vector<Item> m_items;
    std::vector<std::pair<CRect, int>> m_cellPlaces;
};

// MakeValueCell returns a cell for `value`, formatted and coloured like the quote field `field`. The symbol's quote
// need not have this value.
QuoteCell MakeValueCell(const CStockKey& symbol, int field, double value, const CColorSet& colors);
QuoteCell MakePlainCell(cstr text, COLORREF color);

// The reference price and the limits, which determine the colour of a price.
struct PriceBounds {
    int reference = NO_VALUE;
    int limitUp = NO_VALUE;
    int limitDown = NO_VALUE;
};

PriceBounds GetPriceBounds(const CStockKey& symbol, Lot lot = Lot::Board);
QuoteCell MakePriceCell(const CStockKey& symbol, int price, const PriceBounds& bounds, const CColorSet& colors);
