/*
 * Runs a closed field, with or without an edit in it, and a list that drops down from it. `m_list`
 * holds the rows and the choice even while it is closed, so keys can change the choice without
 * opening it. ShowDropDown notes the choice in `m_choiceBeforeDrop`; MoveChoice then only marks
 * rows, until Accept takes one or Cancel restores the noted one. `m_settingText` tells text set by
 * the program from text typed by the user.
 */
#include "platform/controls/ComboBox.h"

#include "platform/core/ScopeExit.h"
#include "platform/drawing/Scoped.h"
#include "platform/drawing/SystemMetrics.h"
#include "platform/drawing/Theme.h"

namespace {

constexpr UINT editId = 1001;
constexpr int arrowWidth = 22;
constexpr int mostRowsInSight = 16;
constexpr int textMargin = 2 * Measure::cellPadding;

// Programs for Windows often ask for a height that includes the open list. A height above one and
// a half times Measure::control is taken for that and replaced: if Measure::control were 24, 36
// would stay and 37 would become 24.
int ClosedHeight(int asked)
{
    return asked <= 0 || asked > Measure::control * 3 / 2 ? Measure::control : asked;
}

}  // namespace

const MessageMap CComboBox::s_messages{&CControl::s_messages,
                                       {
                                           {WM_GETDLGCODE, &CComboBox::OnGetDlgCode},
                                           {WM_SETTEXT, &CComboBox::OnSetText},
                                           {WM_SETFONT, &CComboBox::OnSetFont},
                                           {WM_WINDOWPOSCHANGING, &CComboBox::OnWindowPosChanging},
                                           {WM_SIZE, &CComboBox::OnSize},
                                           {WM_ENABLE, &CComboBox::OnEnable},
                                           {WM_DESTROY, &CComboBox::OnDestroy},
                                           {WM_CANCELMODE, &CComboBox::Cancel},
                                           {WM_SETFOCUS, &CComboBox::OnSetFocus},
                                           {WM_KILLFOCUS, &CComboBox::OnKillFocus},
                                           {WM_LBUTTONDOWN, &CComboBox::OnLButtonDown},
                                           {WM_LBUTTONDBLCLK, &CComboBox::OnLButtonDown},
                                           {WM_KEYDOWN, &CComboBox::OnKeyDown},
                                           {WM_CHAR, &CComboBox::OnChar},
                                           {ControlEvent{EN_CHANGE, editId}, &CComboBox::OnEditChange},
                                           {ControlEvent{EN_SETFOCUS, editId}, &CComboBox::OnEditSetFocus},
                                           {ControlEvent{EN_KILLFOCUS, editId}, &CComboBox::OnEditKillFocus},
                                       }};

CString CComboBox::GetWindowText() const
{
    return m_edit.m_hWnd ? m_edit.GetWindowText() : GetLBText(GetCurSel());
}

int CComboBox::AddString(cstr text)
{
    return m_list.AddString(text);
}

int CComboBox::AddString(cstr text, DWORD_PTR data)
{
    const int index = AddString(text);
    // A sorted list may put the text anywhere, so the data goes to the index that AddString
    // returned, not to the last row.
    SetItemData(index, data);
    return index;
}

int CComboBox::DeleteString(int index)
{
    Invalidate();
    return m_list.DeleteString(index);
}

void CComboBox::ResetContent()
{
    m_list.ResetContent();
    // The list must be empty by now. Otherwise SetCurSel would return early if the list is open
    // and nothing was chosen before it opened.
    SetCurSel(-1);
}

// SetCurSel does nothing if the list is open and `index` is the row that was chosen before it opened. Otherwise the row
// that the user has marked since would be lost.
int CComboBox::SetCurSel(int index)
{
    if (GetDroppedState() && GetCount() > 0 && index == m_choiceBeforeDrop)
        return index;
    index = m_choiceBeforeDrop = m_list.SetCurSel(index);
    // Setting the text makes the edit send EN_CHANGE. Without the flag, OnEditChange would take it
    // for typing, unmark the row just chosen and send CBN_EDITCHANGE.
    const ScopedValue setting(m_settingText, true);
    m_edit.SetWindowText(GetLBText(index));
    m_edit.SetSel(0, -1, TRUE);
    Invalidate();
    return index;
}

int CComboBox::SelectString(int after, cstr start)
{
    const int index = FindString(after, start);
    return index < 0 ? CB_ERR : SetCurSel(index);
}

void CComboBox::SetItemHeight(int index, int height)
{
    // A negative index means the closed field, whose height includes 2 pixels for the border.
    if (index >= 0)
        m_list.SetItemHeight(index, height);
    else
        SetWindowPos(nullptr, 0, 0, GetWindowRect().Width(), height + 2, SWP_NOMOVE | SWP_NOZORDER);
}

void CComboBox::ShowDropDown(BOOL show)
{
    if (!show)
        return Cancel();
    // CBN_DROPDOWN is sent before the rows are measured, so the owner can still fill the list in
    // its handler.
    if (GetDroppedState() || !Tell(CBN_DROPDOWN))
        return;
    // Marks the row that matches the typed text. The current row stays if its text is the same,
    // since FindStringExact could find an earlier duplicate.
    if (m_edit.m_hWnd)
        m_list.SetCurSel(GetLBText(GetCurSel()) == GetWindowText() ? GetCurSel()
                                                                   : FindStringExact(-1, GetWindowText()));
    m_choiceBeforeDrop = GetCurSel();
    m_dropDown.Open(m_list, GetDroppedSize(), *this, [this] { Cancel(); });
    // Puts the choice near the middle: for row 20 the list starts at row 12.
    m_list.SetTopIndex(GetCurSel() - mostRowsInSight / 2);
    Invalidate();
}

// Handles the list's keys before a dialog or a frame's accelerators can take them.
BOOL CComboBox::PreTranslateMessage(MSG* message)
{
    const auto key = static_cast<UINT>(message->wParam);
    if (message->message == WM_SYSKEYDOWN && (key == VK_DOWN || key == VK_UP))
        return HandleListKey(VK_F4);
    if (message->message == WM_KEYDOWN && key == VK_TAB && GetDroppedState()) {
        const HWND self = m_hWnd;
        // Tab takes the marked row and then still moves the focus on, unless the combo box is gone
        // or has lost the focus.
        Accept(GetCurSel());
        return !IsWindow(self) || !(HasFocus() || m_edit.HasFocus());  // the owner may have moved the focus already
    }
    const bool movesCaret = m_edit.m_hWnd && (key == VK_HOME || key == VK_END);
    if (message->message == WM_KEYDOWN && (GetDroppedState() || m_edit.m_hWnd) && !movesCaret && HandleListKey(key))
        return TRUE;
    return CControl::PreTranslateMessage(message);
}

void CComboBox::DrawChoice(CDC& dc, int index, const CRect& rect, UINT state)
{
    if (!HasStyle(CBS_OWNERDRAWFIXED)) {
        CRect text = rect;
        text.left += textMargin;
        dc.DrawText(GetLBText(index), text, DT_CELL);
        return;
    }
    DRAWITEMSTRUCT item = DescribeItem(dc, ODT_COMBOBOX, rect);
    item.itemID = index;
    item.itemData = GetItemData(index);
    item.itemState |= state;
    AskOwnerToDraw(item);
}

void CComboBox::Paint(CDC& dc)
{
    const Theme& theme = GetTheme();
    FillGround(dc, IsWindowEnabled() ? CTLCOLOR_EDIT : CTLCOLOR_BTN);
    CRect field = GetClientRect();
    DrawChevron(dc, TakeRight(field, arrowWidth), Direction::Down,
                !IsWindowEnabled() ? theme.faint
                : IsHot()          ? theme.ink
                                   : theme.label);
    if (!m_edit.m_hWnd)
        DrawChoice(dc, GetCurSel(), field, ODS_COMBOBOXEDIT);
    if (HasFocus() || m_edit.HasFocus())
        DrawFocusFrame(dc, GetClientRect());
}

BOOL CComboBox::PreCreateWindow(CREATESTRUCT& cs)
{
    // The scroll bars that programs ask for are meant for the list. Left in the style, they would
    // appear on the closed field.
    cs.style = (cs.style | WS_BORDER) & ~(WS_VSCROLL | WS_HSCROLL);
    cs.cy = ClosedHeight(cs.cy);
    return CControl::PreCreateWindow(cs);
}

void CComboBox::PreSubclassWindow()
{
    if (CWnd* editOfFormerObject = GetDlgItem(editId))
        editOfFormerObject->DestroyWindow();
    CDropDown::CreatePopup(m_list, *this);
    m_list.SetFont(GetFont());
    m_list.ModifyStyle(0, HasStyle(CBS_SORT) ? LBS_SORT : 0);
    if (HasStyle(CBS_OWNERDRAWFIXED))
        m_list.SetItemHeight(0, AskOwnerForHeight(ODT_COMBOBOX, m_list.GetItemHeight()));
    // Without an edit `m_edit.m_hWnd` stays null, and the other methods use that as their test for
    // the kind of combo box.
    if ((GetStyle() & CBS_TYPEMASK) != CBS_DROPDOWN)
        return;
    m_edit.Create(WS_VISIBLE | (GetStyle() & WS_DISABLED) | (HasStyle(CBS_UPPERCASE) ? ES_UPPERCASE : 0), {}, this,
                  editId);
    m_edit.SetFont(GetFont());
    // The edit was created without a place, so it gets one here.
    OnSize(SIZE_RESTORED, GetClientRect().Width(), GetClientRect().Height());
}

LRESULT CComboBox::OnGetDlgCode(WPARAM, LPARAM)
{
    return DLGC_WANTARROWS | DLGC_WANTCHARS | DLGC_DROPSDOWN;
}

LRESULT CComboBox::OnSetText(WPARAM, LPARAM text)
{
    const ScopedValue setting(m_settingText, true);
    m_edit.SetWindowText(FromParam<const char>(text));
    return TRUE;
}

LRESULT CComboBox::OnSetFont(WPARAM, LPARAM)
{
    // Default comes first, so that GetFont below returns the new font.
    Default();
    m_list.SetFont(GetFont());
    m_edit.SetFont(GetFont());
    return 0;
}

void CComboBox::OnWindowPosChanging(WINDOWPOS* position)
{
    position->cy = ClosedHeight(position->cy);
}

void CComboBox::OnSize(UINT, int cx, int cy)
{
    m_edit.MoveWindow({Measure::focusLine, Measure::focusLine, cx - arrowWidth, cy - Measure::focusLine});
}

void CComboBox::OnEnable(BOOL enabled)
{
    m_edit.EnableWindow(enabled);
    Cancel();
}

void CComboBox::OnDestroy()
{
    // Closes the list directly and not by Cancel, so that no notifications of a cancelled choice
    // go out during destruction.
    m_dropDown.Close();
    m_list.DestroyWindow();
    CControl::OnDestroy();
}

void CComboBox::OnSetFocus(CWnd*)
{
    if (!m_edit.m_hWnd) {
        Tell(CBN_SETFOCUS);
        return;
    }
    m_edit.SetSel(0, -1);
    // CBN_SETFOCUS is not sent here: the edit's EN_SETFOCUS leads to it through OnEditSetFocus.
    m_edit.SetFocus();
}

void CComboBox::OnKillFocus(CWnd* next)
{
    const HWND self = m_hWnd;
    // Focus that passes to the edit stays within the combo box, so the list is not cancelled and
    // the owner is not told.
    if (next == &m_edit)
        return;
    Invalidate();
    Cancel();
    if (IsWindow(self))
        Tell(CBN_KILLFOCUS);
}

void CComboBox::OnLButtonDown(UINT, CPoint)
{
    const HWND self = m_hWnd;
    if (!m_edit.HasFocus())
        SetFocus();
    if (IsWindow(self))
        ShowDropDown();
}

void CComboBox::OnKeyDown(UINT key, UINT repeat, UINT flags)
{
    if (!HandleListKey(key == VK_SPACE ? VK_F4 : key))
        CControl::OnKeyDown(key, repeat, flags);
}

void CComboBox::OnChar(UINT character, UINT, UINT)
{
    if (character > ' ')
        MoveChoice(m_list.FindTyped(GetCurSel(), character));
}

void CComboBox::OnEditChange()
{
    if (m_settingText)
        return;
    // Typed text belongs to no row until ShowDropDown looks for a match.
    m_list.SetCurSel(-1);
    Tell(CBN_EDITCHANGE);
}

void CComboBox::OnEditSetFocus()
{
    Invalidate();
    Tell(CBN_SETFOCUS);
}

bool CComboBox::HandleListKey(UINT key)
{
    const bool isOpen = GetDroppedState();
    if (const auto index = m_list.RowAfterKey(key, GetCurSel()))
        MoveChoice(*index);
    else if (isOpen && (key == VK_RETURN || key == VK_F4))
        Accept(GetCurSel());
    else if (isOpen && key == VK_ESCAPE)
        Cancel();
    else if (key == VK_F4)
        ShowDropDown();
    else
        return false;
    return true;
}

// Moves the choice to another row by a key. In an open list the row is only marked, so that Escape can still restore
// the former choice.
void CComboBox::MoveChoice(int index)
{
    if (index < 0 || index == GetCurSel())
        return;
    // In a closed list the key chooses at once, and the owner is told.
    if (!GetDroppedState())
        return Accept(index);
    m_list.SetCurSel(index);
    Invalidate();
}

void CComboBox::Accept(int index)
{
    if (index < 0)
        return Cancel();
    const bool wasOpen = GetDroppedState();
    // The list must be closed before SetCurSel, which does nothing for the row chosen earlier
    // while the list is open. `wasOpen` is read before that, because CBN_CLOSEUP is sent only if
    // the list was open. Each further notification needs a true result from the Tell before it.
    m_dropDown.Close();
    SetCurSel(index);
    if (Tell(CBN_SELENDOK) && (!wasOpen || Tell(CBN_CLOSEUP)))
        Tell(CBN_SELCHANGE);
}

void CComboBox::Cancel()
{
    if (!GetDroppedState())
        return;
    // Closing first makes GetDroppedState false, so a second Cancel, such as one caused by the
    // owner's handler, returns at once. An edit keeps its typed text, as only the marked row is
    // restored.
    m_dropDown.Close();
    m_list.SetCurSel(m_choiceBeforeDrop);
    Invalidate();
    if (Tell(CBN_SELENDCANCEL))
        Tell(CBN_CLOSEUP);
}

CSize CComboBox::GetDroppedSize() const
{
    const int extra = 2 * textMargin + (GetCount() > mostRowsInSight ? GetSystemMetrics(SM_CXVSCROLL) : 0);
    int width = GetWindowRect().Width();
    for (int index = 0; index < GetCount(); ++index)
        width = std::max(width, GetFont()->GetTextWidth(GetLBText(index)) + extra);
    // Example: 40 rows of 20 pixels give 16 * 20 + 2 = 322. An empty list still gets the height of
    // one row, here 22.
    return {width, std::clamp(GetCount(), 1, mostRowsInSight) * m_list.GetItemHeight() + 2};
}

void CComboBox::CList::DrawItemContent(CDC& dc, int index, const CRect& rect)
{
    m_combo.DrawChoice(dc, index, rect, GetSel(index) ? ODS_SELECTED : 0);
}

void CComboBox::CList::Paint(CDC& dc)
{
    const CBrush ground = m_combo.QueryControlColors(dc, CTLCOLOR_LISTBOX);
    dc.FillRect(GetClientRect(), &ground);
    dc.SetBkMode(TRANSPARENT);
    DrawRows(dc);
}

LRESULT CComboBox::CList::WindowProc(UINT message, WPARAM wParam, LPARAM lParam)
{
    // The base class sees neither presses nor releases of the left button. A row is taken at the
    // release, and a release outside the rows does nothing.
    if (message == WM_LBUTTONDOWN || message == WM_LBUTTONDBLCLK)
        return 0;
    if (message != WM_LBUTTONUP)
        return CListBox::WindowProc(message, wParam, lParam);
    if (const int index = ItemFromPoint(UnpackPoint(lParam)); index >= 0)
        m_combo.Accept(index);
    return 0;
}
