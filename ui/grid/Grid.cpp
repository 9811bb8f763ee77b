/*
 * A table control that lays out, scrolls and paints its columns, and turns mouse input into
 * notifications for its parent. Derived classes supply the cells, the row keys and the notice
 * text. UpdateLayout is the hub: it settles the scroll position and computes the column rectangles
 * that painting and hit tests rely on, so it must run after columns change. A press in the header
 * starts a drag held in m_drag, which EndDrag finishes for a release and for a cancellation alike.
 * Sizing or moving a column by mouse only sends a notification; the column list itself stays as it
 * is.
 */
#include "ui/grid/Grid.h"

#include "app/MainFrameInterface.h"
#include "platform/drawing/Scoped.h"
#include "platform/drawing/Theme.h"
#include "platform/windows/WindowDC.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr int HEADER_MARGIN = 3, ROW_MARGIN = 1;
constexpr int BORDER_REACH = 5;  // distance in pixels at which the mouse still grabs a column border
// Pixels the mouse must travel sideways before a press on a header turns into a column move. Less
// than that still counts as a click.
constexpr int MOVE_THRESHOLD = 6;
constexpr int DRAG_LINE_WIDTH = 2;
constexpr int DIVIDER_INSET = 5;

}  // namespace

// Losing the mouse capture is handled like a cancellation, so a drag cannot go on without the
// messages it depends on.
const MessageMap CGrid::s_messages{&CWnd::s_messages,
                                   {
                                       {WM_CREATE, &CGrid::OnCreate},
                                       {WM_PAINT, &CGrid::OnPaint},
                                       {WM_SIZE, &CGrid::OnSize},
                                       {WM_LBUTTONDOWN, &CGrid::OnLButtonDown},
                                       {WM_MOUSEMOVE, &CGrid::OnMouseMove},
                                       {WM_LBUTTONUP, &CGrid::OnLButtonUp},
                                       {WM_LBUTTONDBLCLK, &CGrid::OnLButtonDblClk},
                                       {WM_CANCELMODE, &CGrid::OnCancelMode},
                                       {WM_CAPTURECHANGED, &CGrid::OnCancelMode},
                                       {WM_SETCURSOR, &CGrid::OnSetCursor},
                                       {WM_COLOR_SET_CHANGED, &CGrid::OnColorSetChanged},
                                   }};

BOOL CGrid::Create(CWnd* parent, const CRect& rect, UINT id)
{
    return CWnd::Create(nullptr, "", WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN, rect, parent, id);
}

// Returns the number of columns after the addition, so the first column gives 1, or -1 if the grid
// is full. The width is kept from being negative but is not held to MIN_COLUMN_WIDTH as in
// SetColumnWidth.
int CGrid::AddColumn(cstr title, int width, BOOL shown)
{
    if (GetColumnCount() >= MAX_COLUMNS)
        return -1;
    m_columns.push_back({title, std::max(width, 0), shown != FALSE});
    return GetColumnCount();
}

void CGrid::RemoveAllColumns()
{
    // A drag in progress refers to a column by index, so it must end while that column still
    // exists.
    OnCancelMode();
    m_columns.clear();
}

std::vector<int> CGrid::GetColumnWidths() const
{
    std::vector<int> widths;
    for (const Column& column : m_columns)
        widths.push_back(column.width);
    return widths;
}

// Stores the width within the allowed limits. The column rectangles stay as they are until the
// next UpdateLayout.
BOOL CGrid::SetColumnWidth(int column, int width)
{
    if (column < 0 || column >= GetColumnCount())
        return FALSE;
    m_columns[column].width = std::clamp(width, MIN_COLUMN_WIDTH, MAX_COLUMN_WIDTH);
    return TRUE;
}

void CGrid::SetFixedColumnCount(int count)
{
    // Scrolling starts again right after the fixed columns, because the first scrolling column
    // must not lie among them.
    m_fixedColumnCount = m_firstScrollColumn = std::max(count, 0);
    m_firstColumnCut = 0;
}

void CGrid::UpdateLayout()
{
    if (!m_hWnd)
        return;
    // Keeps the position on an existing column, but not before the fixed ones. With 4 columns, 1
    // of them fixed, a position of 9 becomes 3. With no columns it becomes the fixed count.
    m_firstScrollColumn = std::max(std::min(m_firstScrollColumn, GetColumnCount() - 1), m_fixedColumnCount);

    // Scrolls back as far as there is room. The user could not do this himself, because the pane hides its scroll
    // buttons if all columns fit.
    const auto widthOf = [&](int column) { return m_columns[column].shown ? m_columns[column].width : 0; };
    // Room left over once the fixed columns and those from the first scrolling one on are shown at
    // full width. If it is not negative, the leftmost column fits whole and needs no cut.
    int spare = GetClientRect().Width();
    for (int column = 0; column < GetColumnCount(); ++column)
        spare -= column < m_fixedColumnCount || column >= m_firstScrollColumn ? widthOf(column) : 0;
    if (spare >= 0)
        m_firstColumnCut = 0;
    // Brings back columns while they fit whole. With 300 pixels, four columns of 100, one fixed
    // and the last one leftmost, 100 are spare: column 2 returns, and column 1 no longer fits.
    // Hidden columns have width 0 and are passed over.
    while (m_firstScrollColumn > m_fixedColumnCount && spare >= widthOf(m_firstScrollColumn - 1))
        spare -= widthOf(--m_firstScrollColumn);

    CalcColumnRects();
    Invalidate();
}

void CGrid::SetFirstScrollColumn(int column)
{
    m_firstScrollColumn = column;
    m_firstColumnCut = 0;
    UpdateLayout();
}

void CGrid::ReturnToColumn(int column)
{
    SetFirstScrollColumn(column);
    // If the right end is in view and there are columns to the left, one step back and then steps
    // to the right bring the grid to the end position that normal scrolling gives, with the last
    // column against the right edge.
    if (CanScrollColumns(Step::Right) || !ScrollColumns(Step::Left))
        return;
    while (ScrollColumns(Step::Right)) {
    }
}

bool CGrid::CanScrollColumns(Step step) const
{
    // A leftmost column that is partly cut off also allows a step to the left, even if no column
    // precedes it.
    return step == Step::Left ? m_firstScrollColumn > m_fixedColumnCount || m_firstColumnCut > 0
                              : FindColumnCutAtRight() >= 0;
}

BOOL CGrid::ScrollColumns(Step step)
{
    if (!CanScrollColumns(step))
        return FALSE;
    if (step == Step::Right) {
        // A step to the right brings the next cut-off column fully into view at the right edge,
        // instead of dropping one column at the left.
        AlignRight(FindColumnCutAtRight());
        return TRUE;
    }
    // If the leftmost column is cut, the first step just uncovers it. Otherwise the step goes to
    // the column before it, past hidden ones, which would show no change.
    int first = m_firstScrollColumn - (m_firstColumnCut > 0 ? 0 : 1);
    while (first > m_fixedColumnCount && !m_columns[first].shown)
        --first;
    SetFirstScrollColumn(first);
    return TRUE;
}

int CGrid::GetHeaderHeight() const
{
    return m_isHeaderShown ? GetTextHeight() + 2 * HEADER_MARGIN : 0;
}

int CGrid::GetRowHeight() const
{
    return GetTextHeight() + 2 * ROW_MARGIN + 1;
}

// Counts whole rows only. A negative height stands for the client area. With 200 pixels, a header
// of 20 and rows of 17, 180 / 17 gives 10 rows.
int CGrid::GetVisibleRowCount(int height) const
{
    const int room = (height < 0 ? GetClientRect().Height() : height) - GetHeaderHeight();
    return std::max(room, 0) / std::max(GetRowHeight(), 1);
}

CRect CGrid::GetHeaderRect() const
{
    return {0, 0, GetClientRect().right, GetHeaderHeight()};
}

// Gives an empty rectangle for a negative row or one that does not fit whole. HitTestRow and
// GetCellRect rely on this to reject such rows.
CRect CGrid::GetRowRect(int row) const
{
    const CRect client = GetClientRect();
    const int height = GetRowHeight();
    const int top = GetHeaderHeight() + row * height;
    return row >= 0 && top + height <= client.bottom ? CRect(0, top, client.right, top + height) : CRect();
}

CRect CGrid::GetCellRect(int row, int column) const
{
    const CRect rowRect = GetRowRect(row);
    if (column < 0 || column >= GetColumnCount() || !m_columns[column].IsInView() || rowRect.IsRectEmpty())
        return {};
    return {m_columns[column].rect.left, rowRect.top, m_columns[column].rect.right, rowRect.bottom};
}

int CGrid::HitTestRow(CPoint point) const
{
    // Division rounds toward zero, so a point just above the first row, in the header, also gives
    // row 0. The test against the row's rectangle sorts it out.
    const int row = (point.y - GetHeaderHeight()) / std::max(GetRowHeight(), 1);
    return GetRowRect(row).PtInRect(point) ? row : -1;
}

int CGrid::HitTestColumn(CPoint point) const
{
    // Looks at x alone. The right edge belongs to the next column, and hidden or scrolled-out
    // columns have zero width, so they cannot match.
    const auto found = std::ranges::find_if(
        m_columns, [&](const Column& column) { return point.x >= column.rect.left && point.x < column.rect.right; });
    return found == m_columns.end() ? -1 : static_cast<int>(found - m_columns.begin());
}

// Returns the column whose right border is near `point`; -1: none. If the window cuts a column off, its border is at
// the window's edge.
int CGrid::HitTestColumnBorder(CPoint point) const
{
    const auto found = std::ranges::find_if(m_columns, [&](const Column& column) {
        return column.IsInView() && std::abs(point.x - column.rect.right) <= BORDER_REACH;
    });
    return found == m_columns.end() || !GetHeaderRect().PtInRect(point) ? -1
                                                                        : static_cast<int>(found - m_columns.begin());
}

void CGrid::InvalidateColumn(int column)
{
    if (column >= 0 && column < GetColumnCount())
        InvalidateRect(CRect(m_columns[column].rect.left, 0, m_columns[column].rect.right, GetClientRect().bottom));
}

// Paints from back to front and skips whatever lies outside the clip area. Without columns only
// the background is drawn, and a notice takes the place of all rows.
void CGrid::DrawAll(CDC* dc)
{
    const ScopedState state(*dc);
    CRect clip;
    dc->GetClipBox(&clip);
    dc->SetBkMode(TRANSPARENT);
    DrawBackground(dc, clip & GetClientRect());
    if (m_columns.empty())
        return;
    if (const CRect header = GetHeaderRect(); dc->RectVisible(header))
        DrawHeader(header, dc);
    if (const CString notice = GetNotice(); !notice.empty()) {
        dc->SetFont(GetThemeFont(ThemeFont::Text));
        dc->SetTextColor(m_colors->GetColor(Color::QuoteTitle));
        dc->DrawText(notice, {0, GetHeaderRect().bottom, GetClientRect().right, GetClientRect().bottom},
                     DT_SINGLELINE | DT_CENTER | DT_VCENTER | DT_END_ELLIPSIS);
        return;
    }
    for (int row = 0, count = GetVisibleRowCount(); row < count; ++row) {
        if (const CRect rect = GetRowRect(row); dc->RectVisible(rect))
            DrawRow(row, rect, dc);
    }
}

void CGrid::CalcColumnRects()
{
    const CRect header = GetHeaderRect();
    int x = 0;
    for (int index = 0; Column & column : m_columns) {
        const bool isPlaced = column.shown && (index < m_fixedColumnCount || index >= m_firstScrollColumn);
        // The leftmost scrolling column loses its cut-off part: after fixed columns of 40 pixels,
        // a width of 100 with a cut of 30 spans 40 to 110. The index moves on in this line, so
        // isPlaced has to be computed before it.
        const int cut = index++ == m_firstScrollColumn ? m_firstColumnCut : 0;
        // Columns stop at the window's edge, and those that are not placed get an empty rectangle
        // at the current x, so the next column starts where the last one ended.
        const int right = isPlaced ? std::min(x + std::max(column.width - cut, 0), header.right) : x;
        column.rect = {x, 0, right, header.bottom};
        x = right;
    }
}

void CGrid::DrawBackground(CDC* dc, const CRect& clip)
{
    dc->FillSolidRect(clip, m_colors->GetColor(Color::BG));
}

void CGrid::DrawHeader(const CRect& header, CDC* dc)
{
    dc->FillSolidRect(header, m_colors->GetColor(Color::HeadingBG));
    for (int column = 0; column < GetColumnCount(); ++column) {
        const CRect& cell = m_columns[column].rect;
        if (!m_columns[column].IsInView() || !dc->RectVisible(cell))
            continue;
        // A pressed or moving column is highlighted; while sizing, the drag line alone shows what
        // happens.
        if (column == m_drag.column && m_drag.kind != Drag::Sizing)
            dc->FillSolidRect(cell, m_colors->GetColor(Color::HeadingHighLight));
        DrawHeaderCell(column, cell, dc);
        if (m_canSizeColumns && cell.right < header.right)
            dc->FillSolidRect(cell.right - 1, cell.top + DIVIDER_INSET, 1, cell.Height() - 2 * DIVIDER_INSET,
                              m_colors->GetColor(Color::GridCellLine));
    }
}

void CGrid::DrawRow(int row, const CRect& rowRect, CDC* dc)
{
    for (int column = 0; column < GetColumnCount(); ++column) {
        const CRect cell(m_columns[column].rect.left, rowRect.top, m_columns[column].rect.right, rowRect.bottom);
        if (m_columns[column].IsInView() && dc->RectVisible(cell))
            DrawCell(row, column, cell, dc);
    }
}

int CGrid::OnCreate(CREATESTRUCT* cs)
{
    // Must be set before the first painting, because the drawing methods use m_colors without a
    // check.
    m_colors = GetFrameColorSet(this);
    return CWnd::OnCreate(cs);
}

LRESULT CGrid::WindowProc(UINT message, WPARAM wParam, LPARAM lParam)
{
    const bool isPress = message == WM_LBUTTONDOWN || message == WM_LBUTTONDBLCLK;
    const bool opensMenu = message == WM_RBUTTONUP;
    const CPoint point = isPress || opensMenu ? UnpackPoint(lParam) : CPoint();
    const int row = isPress || opensMenu ? HitTestRow(point) : -1;
    // Compares the row under the mouse with the picture that was last painted. If IsMeantFor
    // rejects it, the message is dropped here and no handler sees it. Messages other than these
    // presses and the right button's release have row -1 and pass.
    if (row >= 0 && !IsMeantFor(*this, m_seen, point, GetRowKey(row)))
        return 0;
    // After a click on the header or a turn of the wheel, the user expects other rows. Without Expect, his next click
    // on a row could be ignored.
    if ((isPress && row < 0) || message == WM_MOUSEWHEEL)
        m_seen.Expect(ChangeBy::Hand);
    return CWnd::WindowProc(message, wParam, lParam);
}

// Records where each row and visible column was painted, with the row's key and the column's
// title. WindowProc checks later clicks against this, so it belongs right after DrawAll.
void CGrid::NotePicture()
{
    PaintedCells painted;
    for (int row = 0, count = GetVisibleRowCount(); row < count; ++row) {
        const CRect rect = GetRowRect(row);
        painted.rows.push_back({rect.top, rect.bottom, GetRowKey(row)});
    }
    for (int column = 0; column < GetColumnCount(); ++column) {
        if (const CRect& rect = m_columns[column].rect; m_columns[column].IsInView())
            painted.columns.push_back({rect.left, rect.right, m_columns[column].title});
    }
    m_seen.Show(std::move(painted));
}

void CGrid::OnPaint()
{
    CPaintDC dc(this);
    DrawAll(&dc);
    NotePicture();
    // Drawn last so that the line lies on top of the header and cells.
    if (m_drag.kind == Drag::Sizing || m_drag.kind == Drag::Moving)
        dc.FillSolidRect(GetDragLine(), m_colors->GetColor(Color::Cursor));
}

void CGrid::OnSize(UINT /*type*/, int /*cx*/, int /*cy*/)
{
    UpdateLayout();
}

void CGrid::OnLButtonDown(UINT /*flags*/, CPoint point)
{
    // The border is tested first, because its reach of 5 pixels on either side overlaps the header
    // cells, which would otherwise take the press.
    const int border = m_canSizeColumns ? HitTestColumnBorder(point) : -1;
    const int column = HitTestColumn(point);
    const int row = column < 0 ? -1 : HitTestRow(point);
    if (border >= 0) {
        SetCapture();
        m_drag = {Drag::Sizing, border, m_columns[border].rect.right};
        // The value 1 announces the start of sizing; EndDrag sends the same code with 0 when it is
        // over.
        Notify(SIZING, -1, border, 1);
    } else if (column >= 0 && GetHeaderRect().PtInRect(point)) {
        SetCapture();
        m_drag = {Drag::Pressing, column, point.x, point.x};
        InvalidateHeader();
    } else {
        // A click outside the rows or columns is reported too, with -1 for both row and column.
        Notify(ROW_CLICKED, row, row < 0 ? -1 : column);
    }
}

void CGrid::OnMouseMove(UINT /*flags*/, CPoint point)
{
    if (m_drag.kind == Drag::Pressing && m_canMoveColumns && std::abs(point.x - m_drag.x) >= MOVE_THRESHOLD)
        m_drag.kind = Drag::Moving;

    if (m_drag.kind == Drag::Sizing) {
        // The line stops at the minimum width, however far left the mouse goes.
        MoveDragLine(std::max(point.x, m_columns[m_drag.column].rect.left + MIN_COLUMN_WIDTH));
    } else if (m_drag.kind == Drag::Moving) {
        const int target = FindMoveTarget(point.x);
        // The line marks the edge where the column would land: the far side of the target when
        // moving right, the near side when moving left.
        MoveDragLine(target > m_drag.column ? m_columns[target].rect.right : m_columns[target].rect.left);
    }
}

void CGrid::OnLButtonUp(UINT /*flags*/, CPoint point)
{
    // The target must be found before EndDrag, which clears the m_drag that FindMoveTarget reads.
    const int target = m_drag.kind == Drag::Moving ? FindMoveTarget(point.x) : m_drag.column;
    const Drag drag = EndDrag();
    // EndDrag may have notified the parent, so the column is checked again before it is used.
    if (drag.kind == Drag::None || drag.column >= GetColumnCount())
        return;
    const CRect cell = m_columns[drag.column].rect;
    const int cut = drag.column == m_firstScrollColumn ? m_firstColumnCut : 0;
    if (drag.kind == Drag::Sizing) {
        // The hidden part at the left counts toward the width. For a column at 40 to 110 with a
        // cut of 30, a border dragged to 130 gives 130 - 40 + 30 = 120.
        if (drag.x != cell.right)
            Notify(COLUMN_SIZED, -1, drag.column, drag.x - cell.left + cut);
    } else if (target != drag.column) {
        Notify(COLUMN_MOVED, -1, drag.column, target);
    } else if (drag.kind == Drag::Pressing && cell.PtInRect(point)) {
        // A column that was moved and dropped at its old place is no click, so the drag must still
        // be in the Pressing state.
        Notify(HEADER_CLICKED, -1, drag.column);
    }
}

// Windows sends this message in place of a second button press. Outside the borders and rows it is
// therefore treated as a press, so that two quick clicks on a header both count.
void CGrid::OnLButtonDblClk(UINT flags, CPoint point)
{
    if (const int border = HitTestColumnBorder(point); border >= 0)
        Notify(BORDER_DBLCLK, -1, border);
    else if (const int row = HitTestRow(point); row >= 0)
        Notify(ROW_DBLCLK, row, HitTestColumn(point));
    else
        OnLButtonDown(flags, point);
}

void CGrid::OnCancelMode()
{
    EndDrag();
}

BOOL CGrid::OnSetCursor(CWnd* under, UINT hitTest, UINT message)
{
    CPoint point = GetCursorPos();
    ScreenToClient(&point);
    if (!m_canSizeColumns || HitTestColumnBorder(point) < 0)
        return CWnd::OnSetCursor(under, hitTest, message);
    SetCursor(LoadCursor(IDC_SIZEWE));
    return TRUE;
}

// The first scrolling column that is cut off at the right, unless it is the leftmost one shown.
int CGrid::FindColumnCutAtRight() const
{
    const int right = GetClientRect().right;
    for (int index = m_firstScrollColumn; index < GetColumnCount(); ++index) {
        const Column& column = m_columns[index];
        // Uses the full width, because the rectangle's right side already stops at the window's
        // edge. The leftmost column is left out: one wider than the window could not be made to
        // fit, and scrolling right would not end.
        if (index > m_firstScrollColumn && column.shown && column.rect.left + column.width > right)
            return index;
    }
    return -1;
}

void CGrid::AlignRight(int last)
{
    const auto widthOf = [&](int column) { return m_columns[column].shown ? m_columns[column].width : 0; };
    // Room between the fixed columns and `last` when that column touches the right edge.
    int spare = GetClientRect().right - m_columns[m_firstScrollColumn].rect.left - widthOf(last);
    int first = last;
    // Adds columns to the left until the room is used up; the overshoot becomes the cut. With room
    // for 260 pixels and columns of 100, 160 remain, then 60, then -40: three columns show, the
    // leftmost with 40 cut off.
    while (spare > 0 && first > m_fixedColumnCount)
        spare -= widthOf(--first);
    m_firstScrollColumn = first;
    // A column wider than the room is shown from its left edge, so that its beginning stays
    // readable.
    m_firstColumnCut = first == last ? 0 : std::max(-spare, 0);
    UpdateLayout();
}

// Returns the index that the dragged column gets if the button is released at `x`. The column passes another one when
// its middle passes the other's middle. Fixed columns stay among the fixed ones.
int CGrid::FindMoveTarget(int x) const
{
    // Where the dragged column's middle would be now, had the column followed the mouse.
    const int dragged = m_columns.at(m_drag.column).rect.CenterPoint().x + x - m_drag.pressedAt;
    int target = m_drag.column;
    for (int index = 0; index < GetColumnCount(); ++index) {
        const bool isOnSameSide = (index < m_fixedColumnCount) == (m_drag.column < m_fixedColumnCount);
        const int middle = m_columns[index].rect.CenterPoint().x;
        if (!isOnSameSide || !m_columns[index].IsInView())
            continue;
        // Going left, the first match is the furthest one, so the search ends. Going right, later
        // matches replace earlier ones: with middles at 50, 150 and 250, column 0 dragged by 120
        // reaches 170 and gets index 1.
        if (index < m_drag.column && dragged <= middle)
            return index;
        if (index > m_drag.column && dragged >= middle)
            target = index;
    }
    return target;
}

CRect CGrid::GetDragLine() const
{
    return {m_drag.x - DRAG_LINE_WIDTH / 2, 0, m_drag.x + DRAG_LINE_WIDTH / 2, GetClientRect().bottom};
}

void CGrid::MoveDragLine(int x)
{
    // The old place must be repainted as well, or the previous line would stay on screen.
    InvalidateRect(GetDragLine());
    m_drag.x = x;
    InvalidateRect(GetDragLine());
}

CGrid::Drag CGrid::EndDrag()
{
    if (m_drag.kind == Drag::None)
        return {};
    // The line's place comes from m_drag, so it has to be invalidated before the drag is cleared.
    InvalidateRect(GetDragLine());
    InvalidateHeader();
    // Cleared before the capture is released, because ReleaseCapture sends WM_CAPTURECHANGED,
    // which leads back here. The nested call then finds no drag and returns, so the end of sizing
    // is reported once.
    const Drag ended = std::exchange(m_drag, {});
    if (HasCapture())
        ReleaseCapture();
    if (ended.kind == Drag::Sizing)
        Notify(SIZING, -1, ended.column, 0);
    return ended;
}

void CGrid::Notify(int code, int row, int column, int value)
{
    // The record lives on the stack for this call alone, so a receiver must copy what it wants to
    // keep. The header is its first member, which lets the receiver get from the header's address
    // to the other values.
    GridNotify record{{}, row, column, value};
    SendNotification(code, &record.hdr);
}
