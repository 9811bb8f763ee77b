#include "platform/bars/ControlEdit.h"

#include "platform/bars/PaintManager.h"
#include "platform/bars/ToolBar.h"
#include "platform/core/ScopeExit.h"
#include "platform/drawing/DC.h"

namespace {

constexpr int captionGap = 6;

}  // namespace

const MessageMap CXTPControlEditCtrl::s_messages{&CEdit::s_messages,
                                                 {
                                                     {WM_SETFOCUS, &CXTPControlEditCtrl::OnSetFocus},
                                                     {WM_KILLFOCUS, &CXTPControlEditCtrl::OnKillFocus},
                                                     {ReflectedEvent{EN_CHANGE}, &CXTPControlEditCtrl::OnChange},
                                                     {Reflected{WM_CTLCOLOR}, &CXTPControlEditCtrl::OnOwnColors},
                                                 }};

BOOL CXTPControlEditCtrl::PreTranslateMessage(MSG* message)
{
    if (message->message != WM_KEYDOWN || !GetCompositionText().empty())
        return FALSE;
    return m_control.OnHookKeyDown(static_cast<UINT>(message->wParam)) == CXTPControlEdit::KeyResult::Taken;
}

void CXTPControlEditCtrl::OnSetFocus(CWnd* old)
{
    CEdit::OnSetFocus(old);
    m_control.OnSetFocus(old);
}

void CXTPControlEditCtrl::OnKillFocus(CWnd* next)
{
    CEdit::OnKillFocus(next);
    if (m_control.m_edit)  // m_edit is already null while the control is being destroyed
        m_control.OnKillFocus(next);
}

void CXTPControlEditCtrl::OnChange()
{
    if (!m_control.m_settingText)
        m_control.OnEditChanged();
}

HBRUSH CXTPControlEditCtrl::OnOwnColors(CDC* dc)
{
    const CXTPPaintManager& paint = m_control.GetPaintManager();
    m_ground = CBrush(IsWindowEnabled() ? paint.GetControlEditBackColor() : paint.GetBarColor());
    dc->SetBkColor(m_ground.GetColor());
    dc->SetTextColor(paint.GetTextColor({.enabled = IsWindowEnabled() != 0}));
    return m_ground;
}

CXTPControlEdit::~CXTPControlEdit()
{
    m_edit.reset();
}

void CXTPControlEdit::SetWidth(int width)
{
    if (std::exchange(m_width, width) != width)
        DelayLayoutParent();
}

CString CXTPControlEdit::GetEditText() const
{
    return m_edit ? m_edit->GetWindowText() : CString();
}

void CXTPControlEdit::SetEditText(cstr text)
{
    if (!m_edit)
        return;
    const ScopedValue quietly(m_settingText, true);
    m_edit->SetWindowText(text);
    m_edit->SetSel(text.GetLength(), text.GetLength());
}

void CXTPControlEdit::FocusAndSelectAll()
{
    if (m_edit) {
        m_edit->SetFocus();
        m_edit->SetSel(0, -1);
    }
}

CXTPControlEdit::KeyResult CXTPControlEdit::OnHookKeyDown(UINT key)
{
    if (key == VK_RETURN) {
        m_textAtFocus = GetEditText();
        OnExecute();
    } else if (key == VK_ESCAPE) {
        SetEditText(m_textAtFocus);
        GiveFocusBack();
    } else {
        return KeyResult::PassOn;
    }
    return KeyResult::Taken;
}

void CXTPControlEdit::SetEnabled(BOOL enabled)
{
    CXTPControl::SetEnabled(enabled);
    if (!enabled && m_edit && m_edit->HasFocus())
        // otherwise the disabled field would keep the focus, and take the user's keys once it is enabled again
        GiveFocusBack();
    if (m_edit)
        m_edit->EnableWindow(enabled);
}

void CXTPControlEdit::OnAdded()
{
    m_edit = std::make_unique<CXTPControlEditCtrl>(*this);
    m_edit->Create(WS_CHILD | ES_AUTOHSCROLL, {}, GetParent(), GetID());
}

void CXTPControlEdit::OnCalcDynamicSize(bool upright)
{
    SetHideFlag(xtpHideDockingPosition, upright);
}

CSize CXTPControlEdit::GetSize(CDC*)
{
    return {GetCaptionWidth() + m_width, GetPaintManager().GetControlHeight()};
}

void CXTPControlEdit::SetRect(const CRect& rect)
{
    CXTPControl::SetRect(rect);
    if (!m_edit)
        return;
    if (!rect.IsRectEmpty()) {
        m_edit->SetFont(&GetPaintManager().GetRegularFont());
        m_edit->MoveWindow(GetTextRect());
    }
    m_edit->ShowWindow(rect.IsRectEmpty() ? SW_HIDE : SW_SHOWNA);
}

void CXTPControlEdit::Draw(CDC* dc)
{
    if (GetCaptionWidth() > 0) {
        dc->SetTextColor(GetEnabled() ? GetTheme().label : GetTheme().faint);
        dc->DrawText(StripMnemonics(GetCaption()), GetRect(), DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
    }
    GetPaintManager().DrawField(dc, GetFieldRect(), {GetSelected() != 0, IsActive(), false, GetEnabled() != 0});
}

bool CXTPControlEdit::OnPress(CPoint)
{
    FocusAndSelectAll();
    return true;
}

// An owner may handle the field's notifications alone, so the field stays enabled if its command has no handler.
void CXTPControlEdit::OnUpdateCmdUI(CWnd& target, BOOL)
{
    CCmdUI state(GetID());
    state.DoUpdate(&target, FALSE);
    SetEnabled(state.IsEnabled());
}

void CXTPControlEdit::OnSetFocus(CWnd*)
{
    m_textAtFocus = GetEditText();
    Redraw();
}

void CXTPControlEdit::OnKillFocus(CWnd*)
{
    Redraw();
}

CRect CXTPControlEdit::GetTextRect() const
{
    return GetFieldRect().Deflated(2, 1);
}

CRect CXTPControlEdit::GetFieldRect() const
{
    const CRect& rect = GetRect();
    const int top = rect.Centered({0, GetPaintManager().GetControlHeight()}).top;
    return {rect.left + GetCaptionWidth(), top, rect.right, top + GetPaintManager().GetControlHeight()};
}

void CXTPControlEdit::GiveFocusBack()
{
    if (CWnd* site = GetParent()->GetSite())
        site->SetFocus();
}

int CXTPControlEdit::GetCaptionWidth() const
{
    const bool shown = GetStyle() == xtpButtonCaption && !GetCaption().empty();
    return shown ? GetPaintManager().GetRegularFont().GetTextWidth(StripMnemonics(GetCaption())) + captionGap : 0;
}
