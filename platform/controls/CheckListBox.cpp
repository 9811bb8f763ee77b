/*
 * Puts a check box before each row of a list. The mouse and the space bar lead to Switch, which
 * flips the check and sends CLBN_CHKCHANGE, while a call of SetCheck by the program sends nothing.
 */
#include "platform/controls/CheckListBox.h"

#include "platform/drawing/Theme.h"

namespace {

constexpr int boxColumnWidth = checkMarkSize + 4 * Measure::cellPadding;

}  // namespace

const MessageMap CCheckListBox::s_messages{&CListBox::s_messages,
                                           {
                                               {WM_LBUTTONDOWN, &CCheckListBox::OnLButtonDown},
                                               {WM_LBUTTONDBLCLK, &CCheckListBox::OnLButtonDblClk},
                                               {WM_KEYDOWN, &CCheckListBox::OnKeyDown},
                                           }};

void CCheckListBox::SetCheck(int index, int check)
{
    if (IsItem(index))
        m_items[index].check = check;
    Invalidate();
}

void CCheckListBox::Enable(int index, BOOL enabled)
{
    if (IsItem(index))
        m_items[index].enabled = enabled;
    Invalidate();
}

void CCheckListBox::DrawItemContent(CDC& dc, int index, const CRect& rect)
{
    CRect rest = rect;
    DrawCheckMark(dc, TakeLeft(rest, boxColumnWidth), GetCheck(index),
                  {.enabled = IsEnabled(index) && IsWindowEnabled()});
    // The owner draws only what is right of the box.
    if (HasStyle(LBS_OWNERDRAWFIXED))
        CListBox::DrawItemContent(dc, index, rest);
    else
        dc.DrawText(GetText(index), rest, DT_CELL);
}

void CCheckListBox::OnLButtonDown(UINT flags, CPoint point)
{
    const HWND self = m_hWnd;
    const int index = ItemFromPoint(point);
    // The base class goes first, so that the row is already selected when CLBN_CHKCHANGE arrives.
    // The list may be destroyed meanwhile, hence the check of the kept handle.
    CListBox::OnLButtonDown(flags, point);
    if (IsWindow(self) && point.x < boxColumnWidth)
        Switch(index);
}

void CCheckListBox::OnLButtonDblClk(UINT, CPoint point)
{
    Switch(ItemFromPoint(point));
}

void CCheckListBox::OnKeyDown(UINT key, UINT repeat, UINT flags)
{
    key == VK_SPACE ? Switch(GetCurSel()) : CListBox::OnKeyDown(key, repeat, flags);
}

void CCheckListBox::Switch(int index)
{
    // This also stops an index that is no item, since IsEnabled is false for it.
    if (!IsEnabled(index))
        return;
    // An indeterminate check becomes unchecked.
    SetCheck(index, GetCheck(index) == BST_UNCHECKED ? BST_CHECKED : BST_UNCHECKED);
    Tell(CLBN_CHKCHANGE);
}
