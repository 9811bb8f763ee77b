/*
 * Keeps texts in m_items and their selection in m_selection, whose row numbers must shift with
 * each insertion and removal. Keys and presses that select end in ChooseByUser, which changes the
 * selection and tells the parent, whereas SetCurSel and SetSel change it without a notice. Drawing
 * goes from DrawRow, which sets the row's colours, to DrawItemContent, which draws the text or
 * asks the owner to.
 */
#include "platform/controls/ListBox.h"

#include "platform/drawing/Theme.h"

using Way = CRowSelection::Way;

const MessageMap CListBox::s_messages{&CRowView::s_messages,
                                      {
                                          {WM_LBUTTONDOWN, &CListBox::OnLButtonDown},
                                          {WM_LBUTTONDBLCLK, &CListBox::OnLButtonDblClk},
                                          {WM_KEYDOWN, &CListBox::OnKeyDown},
                                          {WM_CHAR, &CListBox::OnChar},
                                          {WM_SETFOCUS, &CListBox::OnSetFocus},
                                          {WM_KILLFOCUS, &CListBox::OnKillFocus},
                                      }};

int CListBox::AddString(cstr text)
{
    if (!HasStyle(LBS_SORT))
        return InsertString(-1, text);
    // The search relies on the items being in this order already. A text equal to existing ones
    // goes after them: among "Ant", "bee" and "Cat", "BEE" gets place 2.
    const auto place = std::ranges::upper_bound(m_items, text, LessNoCase(), &Item::text);
    return InsertString(static_cast<int>(place - m_items.begin()), text);
}

int CListBox::InsertString(int index, cstr text)
{
    // An index equal to the count is allowed and appends, as a negative one does.
    if (index > GetCount())
        return LB_ERR;
    index = index < 0 ? GetCount() : index;
    m_items.insert(m_items.begin() + index, {text});
    m_selection.RowInserted(index);
    RowsChanged();
    return index;
}

int CListBox::DeleteString(int index)
{
    if (!IsItem(index))
        return LB_ERR;
    m_items.erase(m_items.begin() + index);
    m_selection.RowRemoved(index);
    RowsChanged();
    return GetCount();
}

void CListBox::ResetContent()
{
    m_items.clear();
    m_selection = {};
    RowsChanged();
}

void CListBox::SetText(int index, cstr text)
{
    if (IsItem(index))
        m_items[index].text = text;
    Invalidate();
}

void CListBox::SetItemData(int index, DWORD_PTR data)
{
    if (IsItem(index))
        m_items[index].data = data;
}

int CListBox::FindString(int after, cstr start) const
{
    return Find(after, [&](const Item& item) { return StartsWithNoCase(item.text, start); });
}

int CListBox::FindStringExact(int after, cstr text) const
{
    return Find(after, [&](const Item& item) { return EqualsNoCase(item.text, text); });
}

int CListBox::FindItemData(DWORD_PTR data) const
{
    return Find(-1, [&](const Item& item) { return item.data == data; });
}

int CListBox::FindTyped(int from, UINT character)
{
    // Lends FindString to m_typed, so the search for typed text wraps around and ignores case in
    // the same way.
    return m_typed.FindRow(from, character, std::bind_front(&CListBox::FindString, this));
}

int CListBox::GetCurSel() const
{
    // The caret can stand on a row that is not selected; then the first selected row counts.
    return GetSel(GetCaretIndex()) ? GetCaretIndex() : m_selection.GetFirstAfter(-1);
}

int CListBox::SetCurSel(int index)
{
    m_selection.Choose(IsItem(index) ? index : -1);
    ScrollIntoView(index);
    Invalidate();
    return GetCurSel();
}

void CListBox::SetSel(int index, BOOL chosen)
{
    for (int item = 0; item < GetCount(); ++item) {
        // A negative index fits every item; one past the end fits none, so nothing changes.
        if (index < 0 || item == index)
            m_selection.Set(item, chosen);
    }
    Invalidate();
}

void CListBox::SetItemHeight(int, int height)
{
    m_itemHeight = height;
    RowsChanged();
}

void CListBox::DrawItemContent(CDC& dc, int index, const CRect& rect)
{
    if (!HasStyle(LBS_OWNERDRAWFIXED)) {
        dc.DrawText(m_items[index].text, rect.Deflated(2 * Measure::cellPadding, 0), DT_CELL);
        return;
    }
    DRAWITEMSTRUCT item = DescribeItem(dc, ODT_LISTBOX, rect);
    item.itemID = index;
    item.itemData = m_items[index].data;
    item.itemState |= (GetSel(index) ? ODS_SELECTED : 0) | (HasFocus() && index == GetCaretIndex() ? ODS_FOCUS : 0);
    AskOwnerToDraw(item);
}

bool CListBox::ChooseByUser(int index, Way way)
{
    // The parent has not been told anything here, so this window still exists and the result is
    // true.
    if (!IsItem(index) || HasStyle(LBS_NOSEL))
        return true;
    m_selection.Choose(index, way);
    ScrollIntoView(index);
    Invalidate();
    // The notice comes last because the parent may destroy this window while handling it. After a
    // false result a caller must not touch any member.
    return Tell(LBN_SELCHANGE);
}

int CListBox::MeasureRow(int) const
{
    return m_itemHeight > 0 ? m_itemHeight : GetTextRowHeight();
}

void CListBox::DrawRow(CDC& dc, int row, const CRect& rect)
{
    if (GetSel(row))
        DrawChosenRow(dc, rect);
    // The faint colour of a disabled item wins over the hot colour, and a selected row keeps its
    // text colour under the pointer.
    if (!m_items[row].enabled)
        dc.SetTextColor(GetTheme().faint);
    else if (row == GetHotRow() && !GetSel(row))
        dc.SetTextColor(GetTheme().accent);
    DrawItemContent(dc, row, rect);
}

void CListBox::PreSubclassWindow()
{
    // The owner is asked once, here; its answer holds until SetItemHeight replaces it.
    if (HasStyle(LBS_OWNERDRAWFIXED))
        m_itemHeight = AskOwnerForHeight(ODT_LISTBOX, GetTextRowHeight());
}

void CListBox::OnLButtonDown(UINT, CPoint point)
{
    // LBS_MULTIPLESEL goes before LBS_EXTENDEDSEL: each press then toggles its row, whatever keys
    // are held.
    if (TakeFocus())
        ChooseByUser(RowFromPoint(point),
                     HasStyle(LBS_MULTIPLESEL) ? Way::Toggle : CRowSelection::WayOfHeldKeys(HasStyle(LBS_EXTENDEDSEL)));
}

void CListBox::OnLButtonDblClk(UINT, CPoint point)
{
    if (RowFromPoint(point) >= 0)
        Tell(LBN_DBLCLK);
}

void CListBox::OnKeyDown(UINT key, UINT repeat, UINT flags)
{
    const bool allowsMany = HasStyle(LBS_MULTIPLESEL | LBS_EXTENDEDSEL);
    if (const auto row = RowAfterKey(key, GetCaretIndex()))
        ChooseByUser(*row, allowsMany && IsKeyDown(VK_SHIFT) ? Way::Extend : Way::Only);
    else
        CRowView::OnKeyDown(key, repeat, flags);
}

void CListBox::OnChar(UINT character, UINT, UINT)
{
    // Leaves out the space and control characters such as Enter and Backspace, which arrive as
    // WM_CHAR too. If no item fits, ChooseByUser ignores the LB_ERR.
    if (character > ' ')
        ChooseByUser(FindTyped(GetCaretIndex(), character), Way::Only);
}

int CListBox::Find(int after, const std::function<bool(const Item&)>& fits) const
{
    for (int step = 1; step <= GetCount(); ++step) {
        // With 5 items and `after` 3, this looks at 4, 0, 1, 2 and 3, so the starting item comes
        // last and can be found again. Any negative `after` begins at item 0. An empty list never
        // enters the loop, which avoids a division by zero.
        if (const int index = (std::max(after, -1) + step) % GetCount(); fits(m_items[index]))
            return index;
    }
    return LB_ERR;
}
