/*
 * Draws a line of quote cells for one symbol and tells the parent about clicks on its name.
 * ShowQuote turns the record into cells and measures them; painting uses only these cells, so the
 * record isn't needed after the call. The name's width is stored as well, because hit testing and
 * the underline depend on it. Both measuring and drawing take their style from GetCellStyle, which
 * keeps the widths consistent.
 */
#include "trade/options/QuoteStripWnd.h"

#include "app/MainFrameInterface.h"
#include "modules/records/StockKey.h"
#include "platform/controls/ControlLook.h"
#include "platform/drawing/Theme.h"
#include "platform/windows/WindowDC.h"
#include "ui/style/ColorSet.h"

namespace {

// This is the order from left to right. Name has to stay first, since the name's width and the
// underline's colour are taken from the front cell.
constexpr int FIELDS[] = {Field::Name, Field::Last, Field::Change, Field::ChangePercent};
constexpr int TEXT_MARGIN = 3;  // pixels above and below the text

}  // namespace

const MessageMap CQuoteStripWnd::s_messages{&CWnd::s_messages,
                                            {
                                                {WM_PAINT, &CQuoteStripWnd::OnPaint},
                                                {WM_MOUSEMOVE, &CQuoteStripWnd::OnMouseMove},
                                                {WM_MOUSELEAVE, &CQuoteStripWnd::OnMouseLeave},
                                                {WM_LBUTTONDOWN, &CQuoteStripWnd::OnLButtonDown},
                                                {WM_LBUTTONDBLCLK, &CQuoteStripWnd::OnLButtonDblClk},
                                            }};

int CQuoteStripWnd::GetHeight(const CFontSize& font)
{
    return font.GetLargerFont(FontKind::Text).GetHeight() + 2 * TEXT_MARGIN;
}

bool CQuoteStripWnd::ShowQuote(const CStockKey* symbol, const CFontSize& font)
{
    const CString id = symbol ? symbol->GetID() : CString();
    const int widthBefore = m_width;
    // Within one symbol and font the width never shrinks, so the layout doesn't jump with each
    // quote: after 180, a width of 172 leaves 180, and 185 returns true.
    if (id != m_symbol || font != m_font)
        m_width = 0;
    m_symbol = id;
    m_font = font;

    const QuoteCellStyle style = GetCellStyle();
    std::vector<QuoteCell> cells;
    int width = 0;
    // A null symbol gives an empty span, and with it no cells.
    for (const int field : std::span(FIELDS, symbol ? std::size(FIELDS) : 0)) {
        cells.push_back(MakeQuoteCell(id, symbol, field, style.colors, {.showsSymbolCode = false}));
        // Added before measuring, so that the sign is part of the cell's width. A missing value
        // gets no sign.
        if (field == Field::ChangePercent && cells.back().value != NO_VALUE)
            cells.back().text += "%";
        width += MeasureQuoteCell(cells.back(), style) + Measure::cellPadding;
    }
    m_nameWidth = cells.empty() ? 0 : MeasureQuoteCell(cells.front(), style);
    m_width = std::max(m_width, width);
    // The exchange also stores the new cells, so it must stand on the left of ||, where it runs
    // even if the width has changed.
    if (std::exchange(m_cells, cells) != cells || m_width != widthBefore)
        Invalidate();
    return m_width != widthBefore;
}

CRect CQuoteStripWnd::GetNameRect() const
{
    CRect room = GetClientRect();
    return TakeLeft(room, std::min(m_nameWidth, room.Width()));
}

void CQuoteStripWnd::OnPaint()
{
    CPaintDC dc(this);
    const QuoteCellStyle style = GetCellStyle();
    CRect room = GetClientRect();
    dc.FillSolidRect(room, style.colors.GetColor(Color::BG));
    for (const QuoteCell& cell : m_cells) {
        const int width = MeasureQuoteCell(cell, style);
        // The first cell that doesn't fit ends the line, so no number is shown cut off. The name
        // is drawn in whatever room there is.
        if (width > room.Width() && cell.field != Field::Name)
            break;
        DrawQuoteCell(dc, TakeLeft(room, std::min(width, room.Width())), cell, style);
        room.left += Measure::cellPadding;
    }
    if (m_isNameHot && !m_cells.empty()) {
        const CRect name = GetNameRect().Deflated(Measure::cellPadding, TEXT_MARGIN);
        dc.FillSolidRect(name.left, name.bottom, name.Width(), 1, m_cells.front().color);
    }
}

void CQuoteStripWnd::OnMouseMove(UINT /*flags*/, CPoint point)
{
    // Windows sends WM_MOUSELEAVE only on request, and the request ends once the message is sent.
    // It is therefore renewed on each move.
    TrackMouseEvent();
    SetNameHot(GetNameRect().PtInRect(point));
}

void CQuoteStripWnd::OnLButtonDown(UINT /*flags*/, CPoint point)
{
    // A click anywhere in the strip moves the focus to the parent, not only one on the name.
    GetParent()->SetFocus();
    if (GetNameRect().PtInRect(point))
        SendControlEvent(NAME_CLICKED);
}

void CQuoteStripWnd::OnLButtonDblClk(UINT /*flags*/, CPoint point)
{
    // Windows sends WM_LBUTTONDOWN for the first click of a double-click, so the parent gets
    // NAME_CLICKED before NAME_DBLCLK.
    if (GetNameRect().PtInRect(point))
        SendControlEvent(NAME_DBLCLK);
}

QuoteCellStyle CQuoteStripWnd::GetCellStyle()
{
    return {*GetFrameColorSet(this), m_font.GetLargerFont(FontKind::Text), m_font.GetLargerFont(FontKind::BoldDigits)};
}

void CQuoteStripWnd::SetNameHot(bool isHot)
{
    // Called for each mouse move, so it redraws only when the state really changes.
    if (std::exchange(m_isNameHot, isHot) != isHot)
        Invalidate();
}
