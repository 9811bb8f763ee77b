/*
 * Builds a window and its controls from a template, runs it and carries its data in and out.
 * Create and DoModal both go through CreateIndirect, which makes the frame, then the controls,
 * then calls OnInitDialog to fill them. OK reads the controls back through UpdateData and calls
 * EndDialog only if no value was refused. EndDialog leaves its value in m_result, and DoModal
 * destroys the window after its loop and returns that value.
 */
#include "platform/dialogs/Dialog.h"

#include "platform/controls/Button.h"
#include "platform/core/FreedMemory.h"
#include "platform/core/ScopeExit.h"
#include "platform/dialogs/DialogControls.h"
#include "platform/dialogs/DialogKeys.h"
#include "platform/drawing/Scoped.h"
#include "platform/windows/Question.h"
#include "platform/windows/Seen.h"
#include "platform/windows/WinApp.h"

namespace {

DWORD StyleOf(DialogFrame frame)
{
    switch (frame) {
    case DialogFrame::Fixed: return WS_POPUP | WS_CAPTION | WS_SYSMENU;
    case DialogFrame::Resizable: return WS_POPUP | WS_CAPTION | WS_SYSMENU | WS_THICKFRAME;
    case DialogFrame::Bare: return WS_POPUP | WS_BORDER;
    case DialogFrame::Child: break;
    }
    return WS_CHILD;
}

// The window that owns a new dialog. Tips and drop-down lists are skipped: a dialog that belonged to one would close
// together with it.
CWnd* OwnerFor(CWnd* parent)
{
    // A parent without a window counts as none: the active window takes its place, then the main
    // window.
    CWnd* owner = HandleOf(parent) ? parent : CWnd::GetActiveWindow();
    owner = owner ? owner : AfxGetMainWnd();
    while (owner && ((owner->GetStyle() & WS_CHILD) || (owner->GetExStyle() & WS_EX_NOACTIVATE)))
        owner = owner->GetParent();
    return owner;
}

}  // namespace

// OnOK and OnCancel are virtual, so these entries reach the override of a derived class without an
// entry of its own.
const MessageMap CDialog::s_messages{&CWnd::s_messages,
                                     {
                                         {WM_ERASEBKGND, &CDialog::OnEraseBkgnd},
                                         {WM_CTLCOLOR, &CDialog::OnCtlColor},
                                         {WM_SETFOCUS, &CDialog::OnSetFocus},
                                         {WM_CLOSE, &CDialog::OnClose},
                                         {Command{IDOK}, &CDialog::OnOK},
                                         {Command{IDCANCEL}, &CDialog::OnCancel},
                                     }};

// Keeps the handle, not the pointer: the parent may be gone by the time the dialog is opened.
CDialog::CDialog(UINT templateId, CWnd* parent)
    : m_templateId(templateId)
    , m_hwndParent(HandleOf(parent))
{
}

BOOL CDialog::Create(UINT templateId, CWnd* parent)
{
    m_templateId = templateId;
    const std::optional<DialogTemplate> layout = GetTemplate();
    return layout && CreateIndirect(*layout, parent ? parent : GetIntendedParent());
}

BOOL CDialog::CreateIndirect(const DialogTemplate& layout, CWnd* parent)
{
    if (m_hWnd)
        return FALSE;
    // Clears what an earlier run has left, so that one object can be opened again after its window
    // is destroyed.
    m_controls.clear();
    m_result.reset();
    if (!CreateFrame(layout, parent))
        return FALSE;
    for (const DialogControl& entry : layout.controls)
        m_controls.push_back(CreateDialogControl(entry, *this));

    // OnInitDialog may destroy the window, so its handle is kept here for the test that follows.
    const HWND self = m_hWnd;
    const CPoint placeBefore = GetWindowRect().TopLeft();
    const bool placedFocus = !OnInitDialog();
    if (!IsWindow(self))
        return FALSE;
    m_hwndFirstFocus = placedFocus && IsChild(GetFocus()) ? HandleOf(GetFocus()) : nullptr;
    // A dialog that OnInitDialog has moved stays where it was put. A change of size alone does not
    // count as a move.
    if (!(GetStyle() & WS_CHILD) && GetWindowRect().TopLeft() == placeBefore)
        CenterWindow();
    return TRUE;
}

INT_PTR CDialog::DoModal()
{
    std::optional<DialogTemplate> layout = GetTemplate();
    if (!layout || m_hWnd)
        return -1;
    // A child frame has neither a caption nor a window of its own, so it cannot run as a modal
    // dialog.
    if (layout->frame == DialogFrame::Child)
        layout->frame = DialogFrame::Fixed;

    // Must be set before the window is made: OnInitDialog may already call EndDialog, which acts
    // differently for a modal dialog.
    const ScopedValue modal(m_modal, true);
    const ScopedValue cause(s_isSetOffByUser, s_isSetOffByUser && !m_isUnasked);
    // If OnInitDialog has called EndDialog and the window is gone, the value given there is still
    // returned.
    if (!CreateIndirect(*layout, OwnerFor(GetIntendedParent())))
        return m_result.value_or(-1);
    // With a result from OnInitDialog, the loop is never entered.
    if (!m_result)
        RunModalLoop();
    DestroyWindow();
    WipeStack();
    return m_result.value_or(IDCANCEL);
}

void CDialog::DoModalThen(const std::function<void()>& act)
{
    bool isDone = false;
    // Two callers may reach this: the call posted by EndDialog and the one after DoModal. `isDone`
    // lets only the first run `act`. The function refers to locals, so m_actOnce is cleared before
    // they go.
    m_actOnce = [&] {
        if (std::exchange(isDone, true))
            return;
        UnblockOthers();
        ShowWindow(SW_HIDE);
        act();
    };
    if (DoModal() == IDOK)
        m_actOnce();
    m_actOnce = nullptr;
}

void CDialog::BringUp()
{
    // An ordinary window lies below topmost ones, so the dialog joins them while a window is
    // pinned.
    if (IsAnyWindowPinned())
        SetWindowPos(&wndTopMost, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
    ShowWindow(SW_SHOW);
    SetForegroundWindow();
}

void CDialog::EndDialog(int result)
{
    // Stored even when no loop runs yet, for DoModal to find. The window itself is not destroyed
    // here, so the running handler can go on using it.
    m_result = result;
    if (m_modal) {
        EndModalLoop(result);
        if (result == IDOK && m_actOnce)
            // Calls m_actOnce a little later: DoModalThen does so itself if the dialog's loop ends before that.
            PostCall(m_hWnd, [this] { m_actOnce(); });
    } else if (!(GetStyle() & WS_CHILD)) {
        ShowWindow(SW_HIDE);
    }
}

// Returns FALSE without a window. After a refusal, the members exchanged before the refused one
// keep what was read.
BOOL CDialog::UpdateData(BOOL saveAndValidate)
{
    if (!m_hWnd)
        return FALSE;
    CDataExchange exchange(*this, saveAndValidate);
    DoDataExchange(&exchange);
    return !exchange.HasFailed();
}

void CDialog::EnableDlgItem(int id, bool enable)
{
    CWnd* control = GetDlgItem(id);
    // Moves the focus on first: a disabled control would keep it but take no keys. NextDlgCtrl
    // starts from the focus, so it has to run before the control is disabled.
    if (control && !enable && control->HasFocus())
        NextDlgCtrl();
    if (control)
        control->EnableWindow(enable);
}

void CDialog::ShowDlgItem(int id, bool show)
{
    if (CWnd* control = GetDlgItem(id))
        control->ShowWindow(show ? SW_SHOWNA : SW_HIDE);
}

CRect CDialog::GetDlgItemRect(int id) const
{
    const CWnd* control = GetDlgItem(id);
    return control ? control->GetRectInParent() : CRect();
}

void CDialog::SetDlgItemInt(int id, int value)
{
    SetDlgItemText(id, std::to_string(value));
}

int CDialog::GetDlgItemInt(int id) const
{
    // Takes the number at the start of the text: "12 s" gives 12. An empty text gives 0, just like
    // a typed 0.
    return ToInt(GetDlgItemText(id));
}

void CDialog::CheckDlgButton(int id, int check)
{
    if (auto* button = GetDlgItemAs<CButton>(id))
        button->SetCheck(check);
}

int CDialog::IsDlgButtonChecked(int id) const
{
    const auto* button = GetDlgItemAs<CButton>(id);
    return button ? button->GetCheck() : BST_UNCHECKED;
}

// Every button with an id in the range is set, so the range must hold the whole set and no other
// buttons. A checkedId outside it clears them all.
void CDialog::CheckRadioButton(int firstId, int lastId, int checkedId)
{
    for (int id = firstId; id <= lastId; ++id)
        CheckDlgButton(id, id == checkedId);
}

int CDialog::GetCheckedRadioButton(int firstId, int lastId) const
{
    for (int id = firstId; id <= lastId; ++id) {
        if (IsDlgButtonChecked(id))
            return id;
    }
    return 0;
}

void CDialog::GotoDlgCtrl(CWnd* control)
{
    FocusControl(control);
}

void CDialog::NextDlgCtrl()
{
    FocusControl(GetNextTabStop(*this, GetFocus()));
}

int CDialog::GetDefID() const
{
    // The default button is found by its style and not stored, so a change of style by other code
    // counts too.
    for (const HWND child : GetChildren()) {
        if (const auto* button = FromHandleAs<CButton>(child); button && button->GetButtonStyle() == BS_DEFPUSHBUTTON)
            return button->GetDlgCtrlID();
    }
    return IDOK;
}

void CDialog::SetDefID(int id)
{
    // The old button has to be reset first: if it is also the new one, the reverse order would
    // leave it plain. If `id` is no button, no default remains and GetDefID returns IDOK.
    if (auto* old = GetDlgItemAs<CButton>(GetDefID()))
        old->SetButtonStyle(BS_PUSHBUTTON);
    if (auto* button = GetDlgItemAs<CButton>(id))
        button->SetButtonStyle(BS_DEFPUSHBUTTON);
}

// One factor serves both directions.
void CDialog::MapDialogRect(CRect* dialogUnits)
{
    for (int* edge : {&dialogUnits->left, &dialogUnits->top, &dialogUnits->right, &dialogUnits->bottom})
        *edge *= pixelsPerDialogUnit;
}

void CDialog::SetBackgroundColor(COLORREF color)
{
    m_background = color == CLR_DEFAULT ? std::nullopt : std::optional(CBrush(color));
    // The children are redrawn as well, since labels and buttons get their ground from OnCtlColor.
    RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN);
}

// A child dialog leaves its keys to the dialog around it, so that Tab goes through the controls of both.
BOOL CDialog::PreTranslateMessage(MSG* message)
{
    const bool isKey = message->message == WM_KEYDOWN || message->message == WM_SYSKEYDOWN;
    return (isKey && !IsInsideDialog() && HandleDialogKey(*this, *message, GetDefID()))
           || CWnd::PreTranslateMessage(message);
}

BOOL CDialog::OnInitDialog()
{
    UpdateData(FALSE);
    return TRUE;
}

void CDialog::OnOK()
{
    // A refused value keeps the dialog open. OnCancel reads no controls, so a faulty entry cannot
    // hold it up.
    if (UpdateData())
        EndDialog(IDOK);
}

void CDialog::OnCancel()
{
    EndDialog(IDCANCEL);
}

BOOL CDialog::OnEraseBkgnd(CDC* dc)
{
    const ScopedState state(*dc);
    const CBrush ground = QueryControlColors(*dc, CTLCOLOR_DLG);
    dc->FillRect(GetClientRect(), &ground);
    return TRUE;
}

HBRUSH CDialog::OnCtlColor(CDC* dc, CWnd* control, UINT kind)
{
    const HBRUSH reflected = CWnd::OnCtlColor(dc, control, kind);
    // A control's own answer comes first. The kinds below CTLCOLOR_BTN, such as edits and lists,
    // keep their usual ground. The brush still belongs to the dialog, so it is valid only until
    // SetBackgroundColor changes it.
    return !reflected && m_background && kind >= CTLCOLOR_BTN ? &*m_background : reflected;
}

void CDialog::OnSetFocus(CWnd*)
{
    // The control chosen in OnInitDialog gets the focus once. Later, or if it no longer exists,
    // the search for a tab stop begins without a starting control.
    if (CWnd* placed = FromHandle(std::exchange(m_hwndFirstFocus, nullptr)))
        placed->SetFocus();
    else
        FocusControl(GetNextTabStop(*this, nullptr));
}

void CDialog::OnClose()
{
    // Closing acts as a press of Cancel, so a disabled Cancel button also blocks it. Without such
    // a button the command is sent all the same.
    if (const CWnd* cancel = GetDlgItem(IDCANCEL); !cancel || cancel->IsWindowEnabled())
        SendMessage(WM_COMMAND, MAKEWPARAM(IDCANCEL, BN_CLICKED));
}

BOOL CDialog::CreateFrame(const DialogTemplate& layout, CWnd* parent)
{
    const bool isChild = layout.frame == DialogFrame::Child;
    CRect rect(0, 0, layout.width, layout.height);
    MapDialogRect(&rect);
    const CSize wanted = rect.Size();
    if (!CreateEx(WS_EX_CONTROLPARENT, "Dialog", layout.caption, StyleOf(layout.frame), rect,
                  isChild || !parent ? parent : OwnerFor(parent)))
        return FALSE;
    // Enlarges the window by its borders and its own caption. PreCreateWindow may have asked for them, so their size is
    // known only now.
    const CSize outer = wanted + (GetWindowRect().Size() - GetClientRect().Size());
    // The template gives the size of the client area. If 300 x 200 is wanted and the new window
    // has a client area of 294 x 171, it grows to 306 x 229.
    if (outer != wanted)
        SetWindowPos(nullptr, 0, 0, outer.cx, outer.cy, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    return TRUE;
}

bool CDialog::IsInsideDialog() const
{
    const auto* outer = FindAncestor<CDialog>();
    // The outer dialog must share the top-level window. A dialog that merely owns this one does
    // not, and then this dialog handles its keys itself.
    return outer && outer->GetTopLevelWindow() == GetTopLevelWindow();
}
