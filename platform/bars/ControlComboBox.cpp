/*
 * Runs a box with a drop-down list, either with a text field or as a pure pick list. The rows and
 * the current index are kept here, while the list window shows them and keeps a separate mark for
 * the row that keys would take. ShowDropDown is the one place that opens and closes the list, and
 * the list counts as open while m_outsidePresses exists. Presses and keys reach the open list
 * through two hooks; a chosen row goes through Choose, which closes the list, and OnRowChosen,
 * which selects the row and then executes the control.
 */
#include "platform/bars/ControlComboBox.h"

#include "platform/bars/ControlComboBoxList.h"
#include "platform/bars/PaintManager.h"
#include "platform/bars/ToolBar.h"
#include "platform/controls/DropDown.h"
#include "platform/drawing/DC.h"
#include "platform/menus/Marks.h"

namespace {

constexpr int pickTextMargin = 6;
constexpr UINT rowFormat = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS;

}  // namespace

CXTPControlComboBox::CXTPControlComboBox(Kind kind)
    : m_kind(kind)
    , m_list(std::make_unique<CXTPControlComboBoxList>(*this))
{
}

CXTPControlComboBox::~CXTPControlComboBox() = default;

int CXTPControlComboBox::AddString(cstr text, LPARAM data)
{
    m_items.push_back({text, data});
    OnRowsChanged();
    return GetCount() - 1;
}

void CXTPControlComboBox::DeleteString(int index)
{
    if (!Has(index))
        return;
    m_items.erase(m_items.begin() + index);
    // Keeps the same row current when one before it goes. With row 3 current, deleting row 1 gives
    // 2, deleting row 3 gives -1 and deleting row 5 changes nothing.
    m_current = index == m_current ? -1 : m_current - (index < m_current);
    OnRowsChanged();
}

void CXTPControlComboBox::ResetContent()
{
    m_items.clear();
    m_current = -1;
    m_list->Mark(-1);
    OnRowsChanged();
}

CString CXTPControlComboBox::GetListBoxText(int index) const
{
    return Has(index) ? m_items[index].text : CString();
}

LPARAM CXTPControlComboBox::GetItemData(int index) const
{
    return Has(index) ? m_items[index].data : 0;
}

void CXTPControlComboBox::SetItemData(int index, LPARAM data)
{
    if (Has(index))
        m_items[index].data = data;
}

int CXTPControlComboBox::FindStringExact(cstr text) const
{
    const auto found = std::ranges::find(m_items, text, &Item::text);
    return found == m_items.end() ? -1 : static_cast<int>(found - m_items.begin());
}

void CXTPControlComboBox::SetCurSel(int index)
{
    // An index out of range clears the selection but leaves the text of an editable box alone. The
    // owner is not notified; OnRowChosen does that.
    m_current = Has(index) ? index : -1;
    if (Has(index))
        SetEditText(m_items[index].text);
    Redraw();
}

void CXTPControlComboBox::AllowResizing(int listHeight)
{
    m_resizable = true;
    m_listHeight = listHeight;
}

BOOL CXTPControlComboBox::GetDroppedState() const
{
    return m_outsidePresses != nullptr;
}

void CXTPControlComboBox::ShowDropDown(BOOL show, OpenedBy by)
{
    // The negations make all nonzero BOOLs equal, so a repeated call does nothing. A box with an
    // empty rectangle is hidden and has no place to open a list at.
    if (!show == !GetDroppedState() || (show && GetRect().IsRectEmpty()))
        return;
    if (show) {
        m_list->Open();
        m_outsidePresses =
            std::make_unique<CDropDownHook>(*m_list, [this, by](CPoint screen) { return OnPressOutside(screen, by); });
        m_input = std::make_unique<CMessageHook>([this](MSG& message) { return WatchInput(message); });
    } else {
        // From here on GetDroppedState is false, so a further request to close that arrives while
        // the list is being hidden returns at once.
        m_outsidePresses.reset();
        m_input.reset();
        m_list->ShowWindow(SW_HIDE);
    }
    Redraw();
}

CWnd* CXTPControlComboBox::GetListBoxCtrl() const
{
    return m_list.get();
}

CString CXTPControlComboBox::GetEditText() const
{
    return m_kind == Kind::Editable ? CXTPControlEdit::GetEditText() : GetListBoxText(m_current);
}

// An open list gets the key first. Up and Down therefore get past it only when the list is closed,
// and open it. Enter and Escape close the list and still go on to the text field, if there is one;
// a pick list takes every key.
CXTPControlEdit::KeyResult CXTPControlComboBox::OnHookKeyDown(UINT key)
{
    if (GetDroppedState() && OnListKey(key))
        return KeyResult::Taken;
    if (key == VK_UP || key == VK_DOWN) {
        // Called before the list opens, so rows that are added in it are already there when the
        // list is shown.
        OnDropDown();
        ShowDropDown();
        return KeyResult::Taken;
    }
    if (key == VK_RETURN || key == VK_ESCAPE)
        ShowDropDown(FALSE);
    return m_kind == Kind::Editable ? CXTPControlEdit::OnHookKeyDown(key) : KeyResult::Taken;
}

void CXTPControlComboBox::OnAdded()
{
    // A pick list has no text field, so the base class must not set one up.
    if (m_kind == Kind::Editable)
        CXTPControlEdit::OnAdded();
}

void CXTPControlComboBox::SetRect(const CRect& rect)
{
    // A layout that moves, resizes or hides the box would leave the list in the wrong place. One
    // that changes nothing keeps it open.
    if (rect != GetRect())
        ShowDropDown(FALSE);
    CXTPControlEdit::SetRect(rect);
}

void CXTPControlComboBox::Draw(CDC* dc)
{
    CXTPControlEdit::Draw(dc);
    const CXTPPaintManager& paint = GetPaintManager();
    const CXTPPaintManager::State state{.enabled = GetEnabled() != 0};
    const CRect field = GetFieldRect();
    DrawMark(*dc, Mark::ArrowDown, {GetTextRect().right, field.top, field.right, field.bottom},
             paint.GetIconColor(state));
    if (m_kind == Kind::PickList) {
        CRect text = GetTextRect();
        text.left += pickTextMargin;
        dc->SetTextColor(paint.GetTextColor(state));
        dc->DrawText(GetEditText(), text, rowFormat);
    }
}

bool CXTPControlComboBox::OnPress(CPoint)
{
    if (GetDroppedState()) {
        ShowDropDown(FALSE);
    } else {
        FocusAndSelectAll();
        OnDropDown();
        ShowDropDown();
    }
    // The bar must not execute the control on release; that happens when a row is chosen.
    return true;
}

void CXTPControlComboBox::DrawRow(CDC& dc, int index, const CRect& rect)
{
    dc.DrawText(m_items[index].text, rect, rowFormat);
}

void CXTPControlComboBox::OnRowChosen(int index)
{
    // Selected first, so that the owner's handler reads the new row. OnExecute comes last because
    // the owner may delete the control in it.
    SetCurSel(index);
    OnExecute();
}

void CXTPControlComboBox::OnEditChanged()
{
    m_list->Mark(-1);  // otherwise Enter would take a row that was marked before this typing
}

void CXTPControlComboBox::OnKillFocus(CWnd* next)
{
    ShowDropDown(FALSE);
    CXTPControlEdit::OnKillFocus(next);
}

CRect CXTPControlComboBox::GetTextRect() const
{
    CRect rect = CXTPControlEdit::GetTextRect();
    rect.right = GetFieldRect().right - thumbWidth;
    return rect;
}

// OnRowsChanged repaints the box. An open list gets its new size only once, after the last of several changes.
void CXTPControlComboBox::OnRowsChanged()
{
    Redraw();
    // The first change sets the flag and posts the call, and later ones find it set and stop.
    // Three calls of AddString in a row thus resize an open list once.
    if (!GetDroppedState() || std::exchange(m_fitPending, true))
        return;
    PostCall(m_list->GetSafeHwnd(), [this] {
        // Cleared even if the list has been closed meanwhile, or no later change could post a
        // resize again.
        m_fitPending = false;
        if (GetDroppedState())
            m_list->FitToRows();
    });
}

void CXTPControlComboBox::Choose(int index)
{
    ShowDropDown(FALSE);
    // Picking the current row again in a pick list changes nothing, so the owner is not told. In
    // an editable box the typed text may differ from that row, so the choice counts.
    if (m_kind == Kind::Editable || index != m_current)
        OnRowChosen(index);
}

// Closes the list. While the user types, a press on this control is left to the control, whose arrow closes the list.
bool CXTPControlComboBox::OnPressOutside(CPoint screen, OpenedBy by)
{
    // GetRect is in the coordinates of the bar, so the point is converted to them before the test.
    GetParent()->ScreenToClient(&screen);
    if (by == OpenedBy::Typing && GetRect().PtInRect(screen))
        return false;
    ShowDropDown(FALSE);
    return by == OpenedBy::User;
}

// Sees all input while the list is open. A dialog closes the list. A pick list has no text field that could have the
// focus, so its keys are handled here.
bool CXTPControlComboBox::WatchInput(const MSG& message)
{
    if (!CWnd::GetForegroundWindow() || !GetParent()->GetTopLevelWindow()->IsWindowEnabled())
        ShowDropDown(FALSE);
    else if (m_kind == Kind::PickList && message.message == WM_KEYDOWN)
        return OnHookKeyDown(static_cast<UINT>(message.wParam)) == KeyResult::Taken;
    return false;
}

bool CXTPControlComboBox::OnListKey(UINT key)
{
    if (m_kind == Kind::Editable && (key == VK_HOME || key == VK_END))
        return false;  // they move the caret
    switch (key) {
    case VK_HOME: m_list->MoveMark(-GetCount()); return true;
    case VK_END: m_list->MoveMark(GetCount()); return true;
    case VK_UP: m_list->MoveMark(-1); return true;
    case VK_DOWN: m_list->MoveMark(1); return true;
    case VK_PRIOR: m_list->MoveMark(-m_list->GetPageRows()); return true;
    case VK_NEXT: m_list->MoveMark(m_list->GetPageRows()); return true;
    case VK_RETURN:
    case VK_TAB:
        // With no marked row, for example after typing, the key is not used up here. OnHookKeyDown
        // goes on with it, and Enter then just closes the list.
        if (!Has(m_list->GetMarked()))
            return false;
        Choose(m_list->GetMarked());
        return true;
    default: return false;
    }
}
