/*
 * Holds a list's items, columns, check marks and selection, and tells the owner about changes to
 * them. A new selection is built as a copy and passed to ChangeSelection, which asks the owner,
 * stores it and then reports it; ChangeCheck does the same for one check mark. The owner's
 * handlers may change the list, so DeleteItem and ChangeCheck test the index again after asking.
 * Inserting, deleting and sorting first cancel a label edit, because its callback holds an item's
 * index.
 */
#include "platform/controls/ListCtrl.h"

#include "platform/drawing/Theme.h"

#include <numeric>

namespace {

// Takes the selection as a parameter so that ChangeSelection can compare the present one with the
// wanted one.
UINT StateIn(const CRowSelection& selection, int index)
{
    return (selection.Contains(index) ? LVIS_SELECTED : 0) | (selection.GetFocus() == index ? LVIS_FOCUSED : 0);
}

}  // namespace

void CListCtrl::SetView(DWORD view)
{
    ModifyStyle(LVS_TYPEMASK, view);
    LayOut();
    // Views can differ in items per row, so the focused item's row is worked out only after the
    // new layout.
    EnsureVisible(m_selection.GetFocus());
}

void CListCtrl::SetExtendedStyle(DWORD style)
{
    m_extendedStyle = style;
    Invalidate();
}

void CListCtrl::SetImageList(const CImageList* images, int kind)
{
    // Every kind but LVSIL_NORMAL uses the small slot, which keeps the index within the array of
    // two.
    m_images[kind == LVSIL_NORMAL ? LVSIL_NORMAL : LVSIL_SMALL] = images;
    RowsChanged();
}

int CListCtrl::InsertColumn(int index, cstr title, UINT alignment, int width)
{
    index = m_header.InsertItem(index, {title, alignment, width});
    for (Item& item : m_items) {
        // Moves the texts of the later columns along with their titles. The very first column
        // moves nothing, because the text given to InsertItem already belongs to it. Items with
        // fewer texts need no gap, as a missing text reads as empty.
        if (index < std::ssize(item.texts) && m_header.GetItemCount() > 1)
            item.texts.emplace(item.texts.begin() + index);
    }
    LayOut();
    return index;
}

void CListCtrl::SetColumnWidth(int index, int width)
{
    CHeaderCtrl::Column column = m_header.GetItem(index);
    // The width at which all columns together just fill the list: with a list 400 wide, columns of
    // 350 in total and this one at 100, it is 150.
    const int room = GetClientRect().Width() - m_header.GetTotalWidth() + column.width;
    column.width = width;
    if (width < 0) {
        int widest = width == LVSCW_AUTOSIZE_USEHEADER ? GetFont()->GetTextWidth(column.title) : 0;
        for (int item = 0; item < GetItemCount(); ++item)
            widest = std::max(widest, GetFont()->GetTextWidth(GetItemText(item, index)));
        // In the first column the check box and picture take space as well. Splitting an empty
        // cell leaves a text part of negative width, and its negation is that space.
        column.width = widest + (index == 0 ? -SplitLabel({}).text.Width() : 4 * Measure::cellPadding);
    }
    if (width == LVSCW_AUTOSIZE_USEHEADER && index == m_header.GetItemCount() - 1)
        column.width = std::max(column.width, room);
    m_header.SetItem(index, column);
}

int CListCtrl::InsertItem(int index, cstr text, int image)
{
    m_labelEdit.Cancel();
    // A wrong index, such as -1 or the count, appends the item.
    index = IsItem(index) ? index : GetItemCount();
    m_items.insert(m_items.begin() + index, {.texts = {text}, .image = image, .serial = ++m_lastSerial});
    m_selection.RowInserted(index);
    RowsChanged();
    // A list scrolled to its top stays there and so shows the new item. With several items per
    // row, an insertion shifts items sideways, which scrolling could not make up for.
    if (GetTopIndex() > 0 && index <= GetTopIndex() && GetItemsPerRow() == 1)
        SetTopIndex(GetTopIndex() + 1);  // scrolls by one row, so that the items in view do not move under the mouse
    return index;
}

BOOL CListCtrl::DeleteItem(int index)
{
    m_labelEdit.Cancel();
    // Described before the question, while the item's data can still be read.
    NMLISTVIEW notice = DescribeChange(index, 0);
    if (!IsItem(index) || !Notify(LVN_DELETEITEM, &notice.hdr) || !IsItem(index))
        return FALSE;
    m_items.erase(m_items.begin() + index);
    m_selection.RowRemoved(index);
    RowsChanged();
    return TRUE;
}

void CListCtrl::DeleteAllItems()
{
    m_labelEdit.Cancel();
    NMLISTVIEW notice;
    // Without a window no notice is sent, and the items are simply cleared.
    if (m_hWnd && !Notify(LVN_DELETEALLITEMS, &notice.hdr))
        return;
    m_items.clear();
    m_selection = {};
    RowsChanged();
}

CString CListCtrl::GetItemText(int index, int column) const
{
    return IsItem(index) && column >= 0 && column < std::ssize(m_items[index].texts) ? m_items[index].texts[column]
                                                                                     : CString();
}

void CListCtrl::SetItemText(int index, int column, cstr text)
{
    if (!IsItem(index) || column < 0)
        return;
    std::vector<CString>& texts = m_items[index].texts;
    // Fills the gap with empty texts and never shortens: an item with one text has four after
    // column 3 is set.
    texts.resize(std::max<std::size_t>(texts.size(), column + 1));
    texts[column] = text;
    InvalidateRect(GetItemRect(index));
}

void CListCtrl::SetItemData(int index, DWORD_PTR data)
{
    if (IsItem(index))
        m_items[index].data = data;
}

void CListCtrl::SetItemImage(int index, int image)
{
    if (IsItem(index))
        m_items[index].image = image;
    Invalidate();
}

void CListCtrl::SetItemIcon(int index, UINT iconId)
{
    if (IsItem(index))
        m_items[index].iconId = iconId;
    m_hasIcons = true;
    RowsChanged();
}

int CListCtrl::FindItem(cstr text) const
{
    for (int index = 0; index < GetItemCount(); ++index) {
        if (EqualsNoCase(GetItemText(index), text))
            return index;
    }
    return -1;
}

int CListCtrl::FindItemData(DWORD_PTR data) const
{
    const auto found = std::ranges::find(m_items, data, &Item::data);
    return found == m_items.end() ? -1 : static_cast<int>(found - m_items.begin());
}

void CListCtrl::SortItems(const std::function<bool(int, int)>& isBefore)
{
    m_labelEdit.Cancel();
    std::vector<int> order(m_items.size());
    std::iota(order.begin(), order.end(), 0);
    // Sorts indexes, because isBefore looks at the items by their present places, which must not
    // move until the order is known. Equal items keep their order. With the order 2, 0, 1, old
    // item 2 goes to index 0 and takes its selection and focus along.
    std::ranges::stable_sort(order, isBefore);

    std::deque<Item> sorted;
    CRowSelection selection;
    for (const int old : order) {
        const int index = static_cast<int>(sorted.size());
        selection.Set(index, m_selection.Contains(old));
        if (old == m_selection.GetFocus())
            selection.SetFocus(index);
        sorted.push_back(std::move(m_items[old]));
    }
    m_items = std::move(sorted);
    m_selection = selection;
    RowsChanged();
}

UINT CListCtrl::GetItemState(int index, UINT mask) const
{
    return IsItem(index) ? (StateIn(m_selection, index) | (m_items[index].checked ? LVIS_CHECKED : 0)) & mask : 0;
}

BOOL CListCtrl::SetItemState(int index, UINT state, UINT mask)
{
    if (index != -1 && !IsItem(index))
        return FALSE;
    CRowSelection wanted = m_selection;
    if ((state & mask & LVIS_SELECTED) && HasStyle(LVS_SINGLESEL))
        wanted.Choose(index);
    // Clearing the focus counts only for the item that has it or for index -1; otherwise another
    // item would lose it.
    if ((mask & LVIS_FOCUSED) && ((state & LVIS_FOCUSED) || index == -1 || index == wanted.GetFocus()))
        wanted.SetFocus(state & LVIS_FOCUSED ? index : -1);
    for (int item = std::max(index, 0); item < (index < 0 ? GetItemCount() : index + 1); ++item) {
        if (mask & LVIS_SELECTED)
            wanted.Set(item, state & LVIS_SELECTED);
        // Check marks change at once, while selection and focus wait in `wanted`. A refusal here
        // therefore leaves the selection alone, but keeps the check marks set before it.
        if ((mask & LVIS_CHECKED) && !ChangeCheck(item, state & LVIS_CHECKED))
            return FALSE;
    }
    return !(mask & (LVIS_SELECTED | LVIS_FOCUSED)) || ChangeSelection(wanted);
}

int CListCtrl::GetNextItem(int after, UINT flags) const
{
    for (int index = std::max(after + 1, 0); index < GetItemCount(); ++index) {
        // All the flags must be set. With LVNI_ALL both sides are 0, so every item fits.
        if (GetItemState(index, flags) == flags)
            return index;
    }
    return -1;
}

void CListCtrl::SelectItem(int index)
{
    Choose(IsItem(index) ? index : -1, CRowSelection::Way::Only);
}

CEdit* CListCtrl::EditLabel(int index)
{
    m_labelEdit.Cancel();
    NMLVDISPINFO request{.iItem = index, .text = GetItemText(index)};
    if (!IsItem(index) || IsRefused(LVN_BEGINLABELEDIT, &request.hdr))
        return nullptr;
    EnsureVisible(index);
    CRect rect = SplitLabel(GetSubItemRect(index, 0)).text.Inflated(Measure::cellPadding, 0);
    // Keeps the field one line high where the label's part of the cell is taller.
    rect.bottom = std::min(rect.bottom, rect.top + GetTextRowHeight());
    m_labelEdit.Begin(*this, rect, GetItemText(index),
                      [this, index](std::optional<CString> text) { EndLabelEdit(index, std::move(text)); });
    return &m_labelEdit;
}

// Asks the owner about all items first, so that a refusal leaves the whole selection as it was.
bool CListCtrl::ChangeSelection(const CRowSelection& wanted)
{
    // Only rows in one of the two selections but not both, and the old and new focus, can differ.
    // Going from rows 1, 2 with focus 2 to rows 2, 3 with focus 3 gives 1, 2 and 3. The set
    // difference needs both row lists in ascending order.
    std::set<int> touched{m_selection.GetFocus(), wanted.GetFocus()};
    std::ranges::set_symmetric_difference(m_selection.GetRows(), wanted.GetRows(),
                                          std::inserter(touched, touched.end()));
    std::vector<NMLISTVIEW> changes;
    for (const int index : touched) {
        if (IsItem(index) && StateIn(wanted, index) != StateIn(m_selection, index))
            changes.push_back(DescribeChange(index, StateIn(wanted, index) | GetItemState(index, LVIS_CHECKED)));
    }
    // Items that end up unselected are reported first, so the owner hears of the old selection
    // going before the new one arrives.
    std::ranges::stable_partition(changes,
                                  [](const NMLISTVIEW& change) { return !(change.uNewState & LVIS_SELECTED); });
    for (NMLISTVIEW& change : changes) {
        if (IsRefused(LVN_ITEMCHANGING, &change.hdr))
            return false;
    }
    m_selection = wanted;
    // The owner may have removed items while it was asked, so rows beyond the present count are
    // dropped.
    m_selection.KeepBelow(GetItemCount());
    Invalidate();
    // Stops at the first notice that returns false; the later ones are then not sent.
    return std::ranges::all_of(changes, [this](NMLISTVIEW& change) { return Notify(LVN_ITEMCHANGED, &change.hdr); });
}

bool CListCtrl::Choose(int index, CRowSelection::Way way)
{
    CRowSelection wanted = m_selection;
    wanted.Choose(index, way);
    if (!ChangeSelection(wanted))
        return false;
    if (index >= 0)
        EnsureVisible(index);
    return true;
}

BOOL CListCtrl::ChangeCheck(int index, bool checked)
{
    // An unchanged check mark counts as success without any notice; a wrong index gives FALSE.
    if (!IsItem(index) || m_items[index].checked == checked)
        return IsItem(index);
    // Flips only the check bit: 0x2003, a checked item with selection and focus, becomes 0x3.
    NMLISTVIEW change = DescribeChange(index, GetItemState(index, ~0U) ^ LVIS_CHECKED);
    if (IsRefused(LVN_ITEMCHANGING, &change.hdr) || !IsItem(index))
        return FALSE;
    m_items[index].checked = checked;
    Invalidate();
    return Notify(LVN_ITEMCHANGED, &change.hdr);
}

NMLISTVIEW CListCtrl::DescribeChange(int index, UINT newState) const
{
    return {.iItem = index, .uNewState = newState, .uOldState = GetItemState(index, ~0U), .lParam = GetItemData(index)};
}

void CListCtrl::EndLabelEdit(int index, std::optional<CString> text)
{
    // Copied to a local because the owner may destroy the list during the notification; IsWindow
    // can then be asked without reading a member.
    const HWND self = m_hWnd;
    const CString old = GetItemText(index);
    NMLVDISPINFO notice{.iItem = index, .text = std::move(text)};
    // Sent after a cancel too, with no text, so the owner learns that the edit has ended.
    const bool accepted = SendNotification(LVN_ENDLABELEDIT, &notice.hdr) != 0;
    // The owner may have filled the list anew. The text is then not given to the other item that is now at `index`.
    if (accepted && notice.text && IsWindow(self) && GetItemText(index) == old)
        SetItemText(index, 0, *notice.text);
}
