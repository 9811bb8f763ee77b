/*
 * Holds the contents of a view as a list of placed items and builds the coloured cells that such
 * lists contain. Callers add items from back to front; FindChanges compares two lists position by
 * position to find the areas to repaint, and Draw paints the items in the order they were added.
 * The cell functions pair a formatted text with colours that depend on the symbol's quote, its
 * reference price and its limits.
 */
#include "panes/tick/board/Board.h"

#include "app/symbols/QuoteValues.h"
#include "modules/records/StockKey.h"
#include "platform/controls/ControlLook.h"
#include "platform/drawing/Scoped.h"
#include "platform/drawing/Theme.h"
#include "ui/grid/FieldColors.h"
#include "ui/numbers/FieldTexts.h"
#include "ui/style/ColorSet.h"
#include "ui/style/FontMgr.h"

namespace {

// With more separate changes than this, clipping costs more than repainting everything.
constexpr std::size_t MOST_SEPARATE_CHANGES = 40;

// A rectangle one pixel high becomes a horizontal line; any other becomes a vertical one along its
// left edge.
void DrawDotted(CDC& dc, const CRect& line, COLORREF color, COLORREF ground)
{
    const CPoint end = line.Height() == 1 ? CPoint(line.right, line.top) : CPoint(line.left, line.bottom);
    CDrawFunc::DrawArtLine(dc, line.TopLeft(), end, CDrawFunc::DOTTED, color, ground);
}

}  // namespace

void CBoard::AddText(const CRect& rect, cstr text, COLORREF color, const CFontRef& font, UINT alignment)
{
    // The item keeps a pointer to the font, so the font must outlive the board, and texts compare
    // as equal only if they use the same font object.
    m_items.emplace_back(rect, Text{text, color, &font, alignment});
}

void CBoard::AddFigure(const CRect& rect, QuoteCell cell, const CFontRef& font)
{
    // Widened by the cell padding on both sides, so that a rectangle as wide as the bare figure is
    // enough.
    m_items.emplace_back(rect.Inflated(Measure::cellPadding, 0), Figure{std::move(cell), &font});
}

void CBoard::AddBox(const CRect& rect, COLORREF color)
{
    m_items.emplace_back(rect, Box{color, false});
}

void CBoard::AddDottedLine(const CRect& line, COLORREF color)
{
    m_items.emplace_back(line, Box{color, true});
}

void CBoard::AddArrow(const CRect& place, ArrowDirection direction, COLORREF color)
{
    m_items.emplace_back(place, Arrow{direction, color});
}

std::optional<int> CBoard::HitTestCell(CPoint point) const
{
    // Where places overlap, the one added first wins.
    const auto found = std::ranges::find_if(m_cellPlaces, [&](const auto& cell) { return cell.first.PtInRect(point); });
    return found == m_cellPlaces.end() ? std::nullopt : std::optional(found->second);
}

std::vector<CRect> CBoard::FindChanges(const CBoard& before) const
{
    std::vector<CRect> changes;
    CRect bounds;
    const auto placeOf = [](const CBoard& board, std::size_t index) {
        return index < board.m_items.size() ? board.m_items[index].rect : CRect();
    };
    const std::size_t common = std::min(m_items.size(), before.m_items.size());
    for (std::size_t index = 0; index < std::max(m_items.size(), before.m_items.size()); ++index) {
        // Past the end of the shorter list every position counts as changed: with 5 items before
        // and 7 now, positions 5 and 6 do. Testing `common` first keeps the comparison within both
        // lists.
        if (index >= common || m_items[index] != before.m_items[index]) {
            // The old and the new place are joined so that what was drawn before is erased as
            // well.
            changes.push_back(placeOf(*this, index) | placeOf(before, index));
            bounds |= changes.back();
        }
    }
    return changes.size() > MOST_SEPARATE_CHANGES ? std::vector{bounds} : changes;
}

void CBoard::Draw(CDC& dc, const CColorSet& colors) const
{
    const ScopedState state(dc);
    for (const auto& [rect, content] : m_items) {
        if (rect.IsRectEmpty() || !dc.RectVisible(rect))
            continue;
        if (const auto* text = std::get_if<Text>(&content)) {
            dc.SetFont(text->font->GetFont());
            dc.SetTextColor(text->color);
            dc.DrawText(text->text, rect, DT_CELL | text->alignment);
        } else if (const auto* figure = std::get_if<Figure>(&content)) {
            DrawQuoteCell(dc, rect, figure->cell, {colors, *figure->font, *figure->font});
        } else if (const auto* arrow = std::get_if<Arrow>(&content)) {
            CDrawFunc::DrawArrow(dc, arrow->direction, arrow->color, rect);
        } else if (const Box& box = std::get<Box>(content); box.isDotted) {
            DrawDotted(dc, rect, box.color, colors.GetColor(Color::BG));
        } else {
            dc.FillSolidRect(rect, box.color);
        }
    }
}

QuoteCell MakeValueCell(const CStockKey& symbol, int field, double value, const CColorSet& colors)
{
    QuoteCell cell =
        MakePlainCell(IsVolumeField(field) ? FormatFieldValue(symbol, field, value) : symbol.FormatField(field, value),
                      colors.GetColor(Color::PriceNormal));
    // A missing value keeps the plain colour, and `value` is not filled in.
    if (cell.text == NO_VALUE_TEXT)
        return cell;
    cell.value = ToFieldValue(value);
    cell.color = GetQuoteFieldColor(colors, &symbol, field, cell.value, UserFieldColors::Ignore);
    cell.ground = GetLimitGround(colors, symbol, field, cell.value);
    return cell;
}

QuoteCell MakePlainCell(cstr text, COLORREF color)
{
    return {.text = text, .color = color};
}

PriceBounds GetPriceBounds(const CStockKey& symbol, Lot lot)
{
    using namespace Field;
    if (lot == Lot::Odd)
        return {symbol.GetField(OddReference), symbol.GetField(OddLimitUp), symbol.GetField(OddLimitDown)};
    return {symbol.GetField(Reference), symbol.GetField(LimitUp), symbol.GetField(LimitDown)};
}

QuoteCell MakePriceCell(const CStockKey& symbol, int price, const PriceBounds& bounds, const CColorSet& colors)
{
    const auto isPrice = [&](int value) {
        return IsValidValueForKind(value, symbol.GetSymbolType(), symbol.GetSubType());
    };
    if (!isPrice(price))
        return MakePlainCell(NO_VALUE_TEXT, colors.GetColor(Color::PriceNormal));

    // MARKET_PRICE is not a level that can be compared, and without a valid reference there is no
    // direction; both cases get the colour of an unchanged price.
    const bool compares = price != MARKET_PRICE && isPrice(bounds.reference);
    QuoteCell cell = MakePlainCell(symbol.FormatField(Field::BidPrice1, price),
                                   GetSignColor(colors, compares ? price - bounds.reference : 0));
    cell.value = price;
    // The colour for old quotes takes precedence over the limit colours, so this test must come
    // before theirs.
    if (AreQuotesOld()) {
        cell.color = colors.GetColor(Color::DelayedState);
        return cell;
    }
    if (price == bounds.limitUp || price == bounds.limitDown) {
        // If both limits equal the price, the upper one decides.
        cell.color = colors.GetColor(price == bounds.limitUp ? Color::UpLimitText : Color::DownLimitText);
        cell.ground = colors.GetColor(price == bounds.limitUp ? Color::PriceUpLimitBK : Color::PriceDownLimitBK);
    }
    return cell;
}
