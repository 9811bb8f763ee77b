/*
 * Draws a title above a grid of captions, and lets the user highlight and choose one by mouse or
 * keyboard. New items, a new size and new colours all go through Arrange, which sets the font, the
 * cell area and the row height that painting, hit testing and scrolling work with. LinkGrid turns
 * indexes into rows and columns, and m_firstRow shifts them to the screen. The scroll position
 * changes only in ScrollTo, which also keeps it in range, updates the scroll bar and repaints.
 */
#include "panes/navigation/VELLinkGridWnd.h"

#include "app/MainFrameInterface.h"
#include "platform/drawing/Scoped.h"
#include "platform/drawing/SystemMetrics.h"
#include "platform/windows/ScrollBarTrack.h"
#include "platform/windows/WindowDC.h"
#include "ui/style/ColorSet.h"
#include "ui/style/FontMgr.h"

namespace {

constexpr int titleTop = 24, titlePadding = 16, gapBelowTitle = 24;
constexpr int cellPadding = 4, columnPadding = 12, rowPadding = 20, leastMargin = 2;
// The number of columns comes from outside, such as an address, so SetItems limits it.
constexpr int mostColumns = 20;
constexpr UINT oneLine = DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS | DT_NOPREFIX;

const CFontRef& TitleFont()
{
    return GetFontMgr().GetFontBySize(CFontMgr2::SIZES.back());
}

}  // namespace

const MessageMap CVELLinkGridWnd::s_messages{&CWnd::s_messages,
                                             {
                                                 {WM_PAINT, &CVELLinkGridWnd::OnPaint},
                                                 {WM_MOUSEMOVE, &CVELLinkGridWnd::OnMouseMove},
                                                 {WM_LBUTTONDOWN, &CVELLinkGridWnd::OnLButtonDown},
                                                 {WM_MOUSEWHEEL, &CVELLinkGridWnd::OnMouseWheel},
                                                 {WM_VSCROLL, &CVELLinkGridWnd::OnVScroll},
                                                 {WM_SIZE, &CVELLinkGridWnd::Arrange},
                                                 {WM_COLOR_SET_CHANGED, &CVELLinkGridWnd::Arrange},
                                             }};

bool CVELLinkGridWnd::SetItems(cstr title, std::vector<Item> items, int columns, cstr message)
{
    // Only title and items are compared. On false the highlight, the scroll position and the
    // layout stay as they are.
    if (title == m_title && items == m_items)
        return false;
    m_title = title;
    m_message = message;
    m_items = std::move(items);
    m_grid.count = static_cast<int>(m_items.size());
    m_grid.columns = std::clamp(columns, 1, mostColumns);
    // With fewer items the highlight moves to the last one: 9 becomes 4 if five are left, and -1
    // if none are.
    m_hot = std::min(m_hot, m_grid.count - 1);
    Arrange();
    return true;
}

void CVELLinkGridWnd::SetHotItem(int item)
{
    // A pointer between or beside the items gives -1, which leaves the highlight where it was.
    if (item < 0 || item >= m_grid.count || item == m_hot)
        return;
    m_hot = item;
    // Scrolls no further than needed to show the row. With 4 rows visible from row 0, row 6 makes
    // row 3 the first; going up to row 1 makes row 1 the first.
    ScrollTo(std::clamp(m_firstRow, m_grid.RowOf(item) - GetVisibleRowCount() + 1, m_grid.RowOf(item)));
}

void CVELLinkGridWnd::OnKey(UINT key)
{
    if (key == VK_RETURN)
        Choose();
    else
        SetHotItem(m_grid.ItemAfterKey(key, m_hot, GetVisibleRowCount()));
}

void CVELLinkGridWnd::OnPaint()
{
    CPaintDC dc(this);
    const CColorSet& colors = *GetFrameColorSet(this);
    dc.FillSolidRect(GetClientRect(), colors.GetColor(Color::BG));
    // Until Arrange has run with a real size there is no layout to draw by.
    if (!m_font)
        return;
    const auto draw = [&](cstr text, CRect rect, const CFontRef& font, int color, UINT side) {
        const ScopedFont selected(dc, font.GetFont());
        dc.SetTextColor(colors.GetColor(color));
        dc.DrawText(text, &rect, oneLine | side);
    };
    dc.SetBkMode(TRANSPARENT);
    // The box is placed from m_cells, so it must match FitInto: it is as high as the title font
    // plus titlePadding.
    const CRect title(m_cells.left, titleTop, m_cells.right, m_cells.top - gapBelowTitle);
    dc.Draw3dRect(title, colors.GetColor(Color::CellTitleRect), colors.GetColor(Color::CellTitleRect));
    draw(m_title, title, TitleFont(), Color::CellTitleText, DT_CENTER);

    if (m_items.empty())
        draw(m_message, {m_cells.TopLeft(), CSize(m_cells.Width(), m_rowHeight)}, *m_font, Color::CellUnActiveText,
             DT_CENTER);
    // Drawn before the captions, which would otherwise be covered. The rectangle is empty if the
    // highlighted item is scrolled away.
    if (const CRect hot = m_hot >= 0 ? GetItemRect(m_hot) : CRect(); !hot.IsRectEmpty()) {
        dc.FillSolidRect(hot, colors.GetColor(Color::CellActiveBK));
        dc.Draw3dRect(hot, colors.GetColor(Color::CellActiveBorder), colors.GetColor(Color::CellActiveBorder));
    }
    for (int item = 0; item < m_grid.count; ++item) {
        if (const CRect cell = GetItemRect(item); !cell.IsRectEmpty())
            draw(m_items[item].caption, cell.Deflated(cellPadding, cellPadding), *m_font,
                 item == m_hot ? Color::CellActiveText : Color::CellUnActiveText,
                 m_grid.order == LinkGrid::Order::ByColumns ? DT_CENTER : DT_LEFT);
    }
}

// Ignores a mouse that has not moved: else it would undo what the user chose by keyboard.
void CVELLinkGridWnd::OnMouseMove(UINT, CPoint point)
{
    if (std::exchange(m_lastPointer, point) != point)
        SetHotItem(HitTestItem(point));
}

void CVELLinkGridWnd::OnLButtonDown(UINT, CPoint point)
{
    if (const int item = HitTestItem(point); item >= 0) {
        // Choose acts on the highlighted item, so the clicked one has to be highlighted first.
        SetHotItem(item);
        Choose();
    }
}

BOOL CVELLinkGridWnd::OnMouseWheel(UINT, short delta)
{
    // A positive delta is a turn away from the user and goes up. Less than a notch divides to 0
    // and moves nothing.
    ScrollTo(m_firstRow - delta / WHEEL_DELTA);
    return TRUE;
}

void CVELLinkGridWnd::OnVScroll(UINT code, UINT position)
{
    ScrollTo(ScrollPositionAfter(code, m_firstRow, static_cast<int>(position), 1, GetVisibleRowCount(),
                                 m_grid.GetRowCount()));
}

// Chooses the font and the places of the items, and shows the scroll bar if needed. The client area can't be measured
// for this, because it changes with the scroll bar.
void CVELLinkGridWnd::Arrange()
{
    const CSize room = GetWindowRect().Size();
    if (room.cx <= 0 || room.cy <= 0)
        return;
    // First tries the full width. Only if the rows don't fit is the layout made again without the
    // width of the scroll bar.
    FitInto(room);
    if (GetVisibleRowCount() < m_grid.GetRowCount())
        FitInto({room.cx - GetSystemMetrics(SM_CXVSCROLL), room.cy});
    // The number of visible rows may have changed, so the old position has to be brought into
    // range again.
    ScrollTo(m_firstRow);
}

void CVELLinkGridWnd::FitInto(CSize room)
{
    // Tries the sizes from the last to the first and stops at one whose columns fit. If none fits,
    // the last one tried stays, and DrawText shortens the captions with an ellipsis.
    for (const int size : CFontMgr2::SIZES | std::views::reverse) {
        m_font = &GetFontMgr().GetFontBySize(size);
        if (WidthOfColumns(*m_font) + 2 * leastMargin < room.cx)
            break;
    }
    // The margins are as wide as a column if the captions leave enough room.
    const int columnWide = room.cx / (m_grid.columns + 2), needed = WidthOfColumns(*m_font);
    // With 900 of room and 4 columns a column is 150 wide. Captions that need 600 get margins of
    // 150, those that need 700 get 100, and for 950 the margin is leastMargin.
    const int margin =
        std::max(columnWide * m_grid.columns >= needed ? columnWide : (room.cx - needed) / 2, leastMargin);
    m_cells = {margin, titleTop + TitleFont().GetHeight() + titlePadding + gapBelowTitle, room.cx - margin,
               room.cy - leastMargin};
    m_rowHeight = m_font->GetHeight() + rowPadding;
}

void CVELLinkGridWnd::ScrollTo(int firstRow)
{
    // The last page stays full: 9 rows with 4 visible allow 5 as the highest first row. If all
    // rows fit, it is 0.
    m_firstRow = std::clamp(firstRow, 0, std::max(m_grid.GetRowCount() - GetVisibleRowCount(), 0));
    // Windows hides the scroll bar by itself when a page covers the whole range.
    const SCROLLINFO info{.fMask = SIF_ALL,
                          .nMax = std::max(m_grid.GetRowCount() - 1, 0),
                          .nPage = GetVisibleRowCount(),
                          .nPos = m_firstRow};
    SetScrollInfo(SB_VERT, &info);
    InvalidateFrame();
    Invalidate();
}

void CVELLinkGridWnd::Choose() const
{
    // Calls copies of the listener and the item, because opening a link may replace the items or
    // destroy this window during the call. An item without a value can be highlighted, but not
    // chosen.
    if (const auto listener = m_onChosen; listener && m_hot >= 0 && !m_items[m_hot].value.empty())
        listener(Item(m_items[m_hot]));
}

int CVELLinkGridWnd::WidthOfColumns(const CFontRef& font) const
{
    int widest = 0;
    // All columns are as wide as the widest caption needs: 80 in 4 columns makes 4 * (80 + 12) =
    // 368.
    for (const Item& item : m_items)
        widest = std::max(widest, font.CalcTextSize(item.caption).cx);
    return m_grid.columns * (widest + columnPadding);
}

int CVELLinkGridWnd::GetVisibleRowCount() const
{
    // At least 1, even if the window is lower than the title. SetHotItem relies on this, since its
    // lower limit would otherwise exceed the upper one.
    return std::max(m_cells.Height() / m_rowHeight, 1);
}

// Empty while the item is scrolled out of view.
CRect CVELLinkGridWnd::GetItemRect(int item) const
{
    // The division drops the remainder, so up to columns - 1 pixels stay free at the right edge.
    const int row = m_grid.RowOf(item) - m_firstRow, width = m_cells.Width() / m_grid.columns;
    if (row < 0 || row >= GetVisibleRowCount())
        return {};
    return {m_cells.TopLeft() + CSize(m_grid.ColumnOf(item) * width, row * m_rowHeight), CSize(width, m_rowHeight)};
}

int CVELLinkGridWnd::HitTestItem(CPoint point) const
{
    for (int item = 0; item < m_grid.count; ++item) {
        // Items out of view have an empty rectangle, which contains no point.
        if (GetItemRect(item).PtInRect(point))
            return item;
    }
    return -1;
}
