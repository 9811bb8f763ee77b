// CListCtrl: places and look of the items, mouse and keys.
#include "platform/controls/ListCtrl.h"
#include "platform/drawing/Icon.h"
#include "platform/drawing/ImageList.h"
#include "platform/drawing/Scoped.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"

namespace {

using Way = CRowSelection::Way;

constexpr UINT IDS_NOTHING_YET = 20045;  // 尚無資料

constexpr UINT headerId = 0;
constexpr int margin = 2 * Measure::cellPadding;
constexpr int largeTileWidth = 104;
constexpr int smallTileWidth = 180;

}  // namespace

// Messages without an entry here go on to the map of CRowView, whose entries for WM_SIZE and
// WM_SETFONT are overridden by the ones below.
const MessageMap CListCtrl::s_messages{&CRowView::s_messages,
                                       {
                                           {WM_SIZE, &CListCtrl::OnSize},
                                           {WM_SETFONT, &CListCtrl::OnSetFont},
                                           {WM_LBUTTONDOWN, &CListCtrl::OnLButtonDown},
                                           {WM_LBUTTONUP, &CListCtrl::OnLButtonUp},
                                           {WM_LBUTTONDBLCLK, &CListCtrl::OnLButtonDblClk},
                                           {WM_RBUTTONDOWN, &CListCtrl::OnRButtonDown},
                                           {WM_RBUTTONUP, &CListCtrl::OnRButtonUp},
                                           {WM_KEYDOWN, &CListCtrl::OnKeyDown},
                                           {WM_CHAR, &CListCtrl::OnChar},
                                       }};

// Finds the row first and then the item's place in it. With 3 items per row, item 7 lies in row 2
// at place 1, so it starts one item width to the right of the row's left edge. An index that is no
// item, or a row that is out of view, gives an empty rectangle.
CRect CListCtrl::GetItemRect(int index) const
{
    const int perRow = GetItemsPerRow();
    const CRect row = IsItem(index) ? GetRowRect(index / perRow) : CRect();
    const int width = row.Width() / perRow;
    return {CPoint(row.left + index % perRow * width, row.top), CSize(width, row.Height())};
}

// Left and right come from the header, so the header must already be scrolled to the same place as
// the rows; OnScrolled sees to that. Outside the report view, or without columns, the whole item
// counts as the cell.
CRect CListCtrl::GetSubItemRect(int index, int column) const
{
    const CRect item = GetItemRect(index);
    if (GetView() != LVS_REPORT || m_header.GetItemCount() == 0)
        return item;
    const CRect head = m_header.GetItemRect(column);
    return {head.left, item.top, head.right, item.bottom};
}

// Tries the items of the row under the point. Outside the rows `first` is negative and the loop
// does not run. Places after the last item have an empty rectangle, so a click beside the last
// tile gives -1.
int CListCtrl::HitTest(CPoint point) const
{
    const int first = RowFromPoint(point) * GetItemsPerRow();
    for (int index = first; first >= 0 && index < first + GetItemsPerRow(); ++index) {
        if (GetItemRect(index).PtInRect(point))
            return index;
    }
    return -1;
}

void CListCtrl::DrawCell(CDC& dc, int index, int column, const CRect& cell)
{
    const UINT alignment = GetView() == LVS_REPORT ? m_header.GetItem(column).alignment : DT_LEFT;
    if (column > 0) {
        dc.DrawText(GetItemText(index, column), cell.Deflated(margin, 0), DT_CELL | alignment);
        return;
    }
    // Column 0 also carries the check mark and the picture. SplitLabel leaves their rectangles
    // empty when the item has no room for them, and that is what the tests below rely on.
    const LabelParts parts = SplitLabel(cell);
    if (!parts.check.IsRectEmpty())
        DrawCheckMark(dc, parts.check, GetCheck(index), {.enabled = IsWindowEnabled() != FALSE});
    if (!parts.picture.IsRectEmpty())
        DrawItemPicture(dc, index, parts.picture);
    dc.DrawText(GetItemText(index), parts.text,
                GetView() == LVS_ICON ? DT_WORDBREAK | DT_CENTER | DT_NOPREFIX : DT_CELL | alignment);
}

void CListCtrl::DrawItemPicture(CDC& dc, int index, const CRect& place)
{
    const bool large = GetView() == LVS_ICON;
    // An item's own icon wins over the image list, which is asked only when iconId is 0.
    if (const UINT icon = m_items[index].iconId)
        DrawIconPicture(dc, icon, place, large ? Measure::largeIcon : Measure::smallIcon, GetTheme().label);
    else if (const CImageList* images = m_images[large ? LVSIL_NORMAL : LVSIL_SMALL])
        images->Draw(&dc, m_items[index].image, place.TopLeft());
}

// Rows are all of the same height. In the icon view this is the picture, two lines of text and two
// margins. SplitLabel uses up the picture, one margin and one cell padding above the text, so two
// lines and one cell padding remain for it.
int CListCtrl::MeasureRow(int) const
{
    if (GetView() == LVS_ICON)
        return GetPictureSize().cy + 2 * GetFont()->GetHeight() + 2 * margin;
    return std::max(GetTextRowHeight(), GetPictureSize().cy + Measure::cellPadding);
}

// The last row may be partly filled: of 10 items at 4 per row, row 2 draws items 8 and 9 only.
void CListCtrl::DrawRow(CDC& dc, int row, const CRect&)
{
    const int perRow = GetItemsPerRow();
    for (int index = row * perRow; index < std::min((row + 1) * perRow, GetItemCount()); ++index)
        DrawItemAt(dc, index);
}

CString CListCtrl::GetEmptyText() const
{
    return LoadString(IDS_NOTHING_YET);
}

// The picture is noted after it is painted, because WindowProc compares a later press with the
// rows that were really on the screen.
void CListCtrl::Paint(CDC& dc)
{
    CRowView::Paint(dc);
    NotePicture();
}

CRect CListCtrl::GetRowsArea() const
{
    CRect area = GetClientRect();
    area.top = HasHeader() ? Measure::tableHead : 0;
    return area;
}

// ScrollTo calls this after the position has changed. The header must follow, as the cells take
// their left and right edges from it, and a label that is being edited is accepted because its
// item has moved.
void CListCtrl::OnScrolled()
{
    m_header.SetScrollX(GetScrollX());
    m_labelEdit.Accept();
}

void CListCtrl::PreSubclassWindow()
{
    // A window that was attached to another object before may still have that object's header as a
    // child. It has to go before a new one is created under the same id.
    if (CWnd* headerOfFormerObject = GetDlgItem(headerId))
        headerOfFormerObject->DestroyWindow();
    // Created without WS_VISIBLE; LayOut shows it if the list has a header.
    m_header.Create(WS_CHILD, {}, this, headerId);
    LayOut();
}

// Checks a press before any handler sees it. If the row under the mouse is not the one the press
// was aimed at, the press ends here: no item is chosen, no check mark changes, and m_clicking is
// not set.
LRESULT CListCtrl::WindowProc(UINT message, WPARAM wParam, LPARAM lParam)
{
    constexpr std::array presses{WM_LBUTTONDOWN, WM_LBUTTONDBLCLK, WM_RBUTTONDOWN};
    const bool isPress = std::ranges::count(presses, message) > 0;
    // -1 for other messages and for a press outside the rows; both go on unchecked.
    const int row = isPress ? RowFromPoint(UnpackPoint(lParam)) : -1;
    if (row >= 0 && !IsMeantFor(UnpackPoint(lParam), GetRowKey(row))) {
        // Item -1 means all items, so the whole selection is cleared.
        SetItemState(-1, 0, LVIS_SELECTED);
        return 0;
    }
    return CRowView::WindowProc(message, wParam, lParam);
}

BOOL CListCtrl::OnNotify(WPARAM wParam, LPARAM lParam, LRESULT* result)
{
    const auto* notice = FromParam<NMHEADER>(lParam);
    // Only the common NMHDR part may be read until the sender is known to be the header, since
    // notices of other controls have another layout.
    if (notice->hdr.hwndFrom != m_header.m_hWnd)
        return CRowView::OnNotify(wParam, lParam, result);
    // A column's width decides how far the list scrolls sideways, so the scroll position and the
    // bars are worked out again.
    if (notice->hdr.code == HDN_ITEMCHANGED)
        RowsChanged();
    if (notice->hdr.code == HDN_DIVIDERDBLCLICK)
        SetColumnWidth(notice->iItem, LVSCW_AUTOSIZE);
    if (CRowView::OnNotify(wParam, lParam, result))
        return TRUE;

    // A click on a header item becomes LVN_COLUMNCLICK with the column in iSubItem, unless the
    // style forbids sorting by the header. The header's own notice is then passed on to the owner
    // as well, and the owner's answer is returned. When Notify returns false, the method leaves
    // without using the object again.
    NMLISTVIEW click{.iSubItem = notice->iItem};
    if (notice->hdr.code == HDN_ITEMCLICK && !HasStyle(LVS_NOSORTHEADER) && !Notify(LVN_COLUMNCLICK, &click.hdr))
        return TRUE;
    *result = ::SendMessage(HandleOf(GetOwner()), WM_NOTIFY, wParam, lParam);
    return TRUE;
}

LRESULT CListCtrl::OnSetFont(WPARAM wParam, LPARAM lParam)
{
    // The base class goes first, so that GetFont already returns the new font when the header is
    // given it.
    CRowView::OnSetFont(wParam, lParam);
    m_header.SetFont(GetFont());
    return 0;
}

void CListCtrl::OnLButtonDown(UINT, CPoint point)
{
    // Set before the focus moves, because after TakeFocus has returned false this object must not
    // be touched.
    m_clicking = true;
    if (!TakeFocus())
        return;
    const int index = HitTest(point);
    // A check mark changes only after Choose has succeeded. A click on empty ground has index -1:
    // it goes through Choose too, and IsOnCheckBox then returns false.
    if (Choose(index, CRowSelection::WayOfHeldKeys(!HasStyle(LVS_SINGLESEL))) && IsOnCheckBox(index, point))
        ChangeCheck(index, !GetCheck(index));
}

void CListCtrl::OnLButtonUp(UINT, CPoint point)
{
    NMLISTVIEW click = DescribeClick(point);
    // NM_CLICK needs a press that arrived here before. The flag is cleared before the owner is
    // told, so whatever the owner does in its handler finds the click finished.
    if (std::exchange(m_clicking, false))
        Notify(NM_CLICK, &click.hdr);
}

void CListCtrl::OnLButtonDblClk(UINT flags, CPoint point)
{
    NMLISTVIEW click = DescribeClick(point);
    // The second press of a quick pair on a check box counts as an ordinary press, so two fast
    // clicks change the mark twice. Elsewhere m_clicking stays false, and the release after a
    // double click sends no further NM_CLICK.
    if (IsOnCheckBox(click.iItem, point))
        OnLButtonDown(flags, point);
    else
        Notify(NM_DBLCLK, &click.hdr);
}

void CListCtrl::OnRButtonDown(UINT, CPoint point)
{
    // A right click on a chosen item keeps the whole selection, so a command can apply to several
    // items. On empty ground HitTest gives -1, which is never contained, and the selection is
    // cleared.
    if (TakeFocus() && !m_selection.Contains(HitTest(point)))
        Choose(HitTest(point), Way::Only);
}

void CListCtrl::OnRButtonUp(UINT flags, CPoint point)
{
    NMLISTVIEW click = DescribeClick(point);
    // The owner is asked first; if it refuses, the base class does not handle the release.
    if (!IsRefused(NM_RCLICK, &click.hdr))
        CRowView::OnRButtonUp(flags, point);
}

void CListCtrl::OnKeyDown(UINT key, UINT repeat, UINT flags)
{
    NMLVKEYDOWN notice{.wVKey = key};
    // The owner hears of the key first. The focused item is read only afterwards, since the
    // owner's handler may have changed the selection.
    if (!Notify(LVN_KEYDOWN, &notice.hdr))
        return;
    const bool allowsMany = !HasStyle(LVS_SINGLESEL);
    const int focused = m_selection.GetFocus();
    // Moving keys are tried before the others. With Shift the selection stretches from its anchor
    // to the new item, provided the list allows more than one.
    if (const auto index = ItemAfterKey(key))
        Choose(*index, allowsMany && IsKeyDown(VK_SHIFT) ? Way::Extend : Way::Only);
    else if (key == VK_SPACE && (m_extendedStyle & LVS_EX_CHECKBOXES))
        ChangeCheck(focused, !GetCheck(focused));
    else if (key == VK_F2 && HasStyle(LVS_EDITLABELS))
        EditLabel(focused);
    else if (key == 'A' && IsKeyDown(VK_CONTROL) && allowsMany)
        SetItemState(-1, LVIS_SELECTED, LVIS_SELECTED);
    else
        CRowView::OnKeyDown(key, repeat, flags);
}

void CListCtrl::OnChar(UINT character, UINT, UINT)
{
    // Looks through all items once, starting after `after` and wrapping round, so that item itself
    // comes last. With 5 items and after = 3 the order is 4, 0, 1, 2, 3. An empty list skips the
    // loop, and with it the division by zero in the remainder.
    const auto find = [this](int after, cstr start) {
        for (int step = 1; step <= GetItemCount(); ++step) {
            const int index = (std::max(after, -1) + step) % GetItemCount();
            if (StartsWithNoCase(GetItemText(index), start))
                return index;
        }
        return -1;
    };
    // Space and control characters do not search; Space already changes the check mark in
    // OnKeyDown.
    if (const int index = character > ' ' ? m_typed.FindRow(m_selection.GetFocus(), character, find) : -1; index >= 0)
        SelectItem(index);
}

// Joins the serials of all items in the row, for example "12 13 ". The space keeps 1 and 23 apart
// from 12 and 3. The key changes when an item is replaced and also when another number of items
// fits in a row.
CString CListCtrl::GetRowKey(int row) const
{
    CString key;
    const int perRow = GetItemsPerRow();
    for (int index = row * perRow; index < std::min((row + 1) * perRow, GetItemCount()); ++index)
        key += fmt::format("{} ", m_items[index].serial);
    return key;
}

void CListCtrl::LayOut()
{
    // SW_SHOWNA shows the header without activating it.
    m_header.ShowWindow(HasHeader() ? SW_SHOWNA : SW_HIDE);
    m_header.MoveWindow(0, 0, GetClientRect().Width(), Measure::tableHead);
    RowsChanged();
}

// An image list decides the size if there is one. Otherwise the small views reserve room only once
// m_hasIcons is set; a width of 0 makes SplitLabel leave the picture out.
CSize CListCtrl::GetPictureSize() const
{
    const bool large = GetView() == LVS_ICON;
    if (const CImageList* images = m_images[large ? LVSIL_NORMAL : LVSIL_SMALL])
        return images->GetImageSize();
    const int size = large ? Measure::largeIcon : m_hasIcons ? Measure::smallIcon : 0;
    return {size, size};
}

int CListCtrl::GetTileWidth() const
{
    return GetView() == LVS_ICON ? std::max(largeTileWidth, GetPictureSize().cx + 2 * margin) : smallTileWidth;
}

// A client area 500 wide holds 4 tiles of 104, and GetItemRect then spreads them to 125 each. The
// result is at least 1 even in a very narrow window, because other methods divide by it.
int CListCtrl::GetItemsPerRow() const
{
    const bool hasTiles = GetView() == LVS_ICON || GetView() == LVS_SMALLICON;
    return hasTiles ? std::max(GetClientRect().Width() / GetTileWidth(), 1) : 1;
}

CListCtrl::LabelParts CListCtrl::SplitLabel(CRect cell) const
{
    const CSize picture = GetPictureSize();
    // The icon view has no check box: its rectangle stays empty, so IsOnCheckBox is false there.
    // The picture is centred above the text.
    if (GetView() == LVS_ICON) {
        const int textTop = cell.top + picture.cy + margin + Measure::cellPadding;
        return {{},
                CRect(cell.left, cell.top + Measure::cellPadding, cell.right, textTop).Centered(picture),
                {cell.left + Measure::cellPadding, textTop, cell.right - Measure::cellPadding, cell.bottom}};
    }
    LabelParts parts;
    // Pieces are cut from the left, each followed by a margin, and the text gets what remains.
    // Drawing and hit testing both use this split, so a click meets the check box where it is
    // drawn.
    cell.DeflateRect(margin, 0);
    if (m_extendedStyle & LVS_EX_CHECKBOXES) {
        parts.check = TakeLeft(cell, checkMarkSize);
        cell.left += margin;
    }
    if (picture.cx > 0) {
        parts.picture = TakeLeft(cell, picture.cx).Centered(picture);
        cell.left += margin;
    }
    parts.text = cell;
    return parts;
}

void CListCtrl::DrawItemAt(CDC& dc, int index)
{
    const bool chosen = m_selection.Contains(index);
    if (chosen)
        DrawChosenRow(dc, GetItemRect(index));
    // The hot row is the number of a row. It equals the index of an item only when a row holds one
    // item, so tiles are not lit.
    const bool hot = !chosen && GetItemsPerRow() == 1 && index == GetHotRow();
    // At least one column, so that the label is drawn even before a column exists.
    const int columns = GetView() == LVS_REPORT ? std::max(m_header.GetItemCount(), 1) : 1;
    for (int column = 0; column < columns; ++column) {
        const CRect cell = GetSubItemRect(index, column);
        NMLVCUSTOMDRAW look{.iItem = index, .iSubItem = column, .clrText = hot ? GetTheme().accent : dc.GetTextColor()};
        // The owner may change the colours of each cell in `look`. Its background is not used on a
        // chosen item, where it would cover the ground drawn above.
        SendNotification(NM_CUSTOMDRAW, &look.hdr);
        if (look.clrTextBk != CLR_NONE && !chosen)
            dc.FillSolidRect(cell, look.clrTextBk);
        const CColorText color(dc, look.clrText);
        DrawCell(dc, index, column, cell);
        if (m_extendedStyle & LVS_EX_GRIDLINES)
            dc.DrawEdge(cell, EDGE_ETCHED, BF_RIGHT | BF_BOTTOM);
    }
}

bool CListCtrl::IsOnCheckBox(int index, CPoint point) const
{
    return index >= 0 && SplitLabel(GetSubItemRect(index, 0)).check.PtInRect(point);
}

// Returns the item a moving key leads to, or nullopt if the key does not move. In tiles, Left and
// Right go to the neighbour, also across the end of a row.
std::optional<int> CListCtrl::ItemAfterKey(UINT key) const
{
    const int perRow = GetItemsPerRow();
    const int focused = m_selection.GetFocus();
    const int last = GetItemCount() - 1;
    if (last >= 0 && perRow > 1 && (key == VK_LEFT || key == VK_RIGHT))
        return std::clamp(focused + (key == VK_LEFT ? -1 : 1), 0, last);
    // Other keys move by rows and keep the place within the row.
    const auto row = RowAfterKey(key, focused < 0 ? -1 : focused / perRow);
    if (!row)
        return std::nullopt;
    // With 10 items at 4 per row, Down from item 7 (row 1, place 3) would give 2 * 4 + 3 = 11 and
    // is limited to 9. Home and End go to the first and last item, not to the same place in the
    // first and last row.
    return key == VK_HOME ? 0 : key == VK_END ? last : std::min(*row * perRow + std::max(focused, 0) % perRow, last);
}

NMLISTVIEW CListCtrl::DescribeClick(CPoint point) const
{
    const int index = HitTest(point);
    return {.iItem = index,
            .iSubItem = std::max(m_header.ColumnAt(point.x), 0),
            .ptAction = point,
            .lParam = GetItemData(index)};
}
