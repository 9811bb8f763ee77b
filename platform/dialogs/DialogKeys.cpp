/*
 * Decides what a key does in a dialog before the focused control gets it. The control's own answer
 * to WM_GETDLGCODE settles which keys stay with it; the others move the focus, press a button or
 * look for an access key. Moves and searches share one list, built afresh from the child windows
 * and turned so that it begins after the focused control. Questions with named answers have a
 * separate, stricter filter.
 */
#include "platform/dialogs/DialogKeys.h"

#include "platform/controls/Button.h"
#include "platform/controls/Edit.h"
#include "platform/controls/TabCtrl.h"
#include "platform/dialogs/DialogIds.h"
#include "platform/menus/Menu.h"
#include "platform/system/Sound.h"

namespace {

using Controls = std::vector<CWnd*>;

// Looks at the control's own style only. That its page may be hidden or disabled is dealt with in
// CollectControls, which leaves such pages out.
bool IsUsable(const CWnd* control)
{
    return (control->GetStyle() & (WS_VISIBLE | WS_DISABLED)) == WS_VISIBLE;
}

// The key goes along as wParam, so that a control can claim some keys and not others.
UINT DialogCodeOf(const CWnd* control, WPARAM key = 0)
{
    return control ? static_cast<UINT>(control->SendMessage(WM_GETDLGCODE, key)) : 0;
}

// Collects the controls of a window and its pages. Disabled controls count, but not those of a disabled page.
void CollectControls(const CWnd& parent, Controls& controls)
{
    for (CWnd* child = parent.GetWindow(GW_CHILD); child; child = child->GetNextWindow()) {
        if (!(child->GetExStyle() & WS_EX_CONTROLPARENT))
            controls.push_back(child);
        else if (IsUsable(child))
            CollectControls(*child, controls);
    }
}

// Puts the controls in tab order, beginning after `from`. The control that is `from`, or contains it, comes last.
Controls InTurnAfter(Controls controls, const CWnd* from, bool backwards)
{
    // With the controls A B C D and `from` B, forwards gives C D A B. Backwards the list is first
    // D C B A, and then A D C B.
    if (backwards)
        std::ranges::reverse(controls);
    // The focus may lie in a child window of a control, which then stands for it. If `from` is
    // null, nothing is found and the order stays.
    const auto at = std::ranges::find_if(
        controls, [&](const CWnd* control) { return from && (control == from || control->IsChild(from)); });
    if (at != controls.end())
        std::ranges::rotate(controls, at + 1);
    return controls;
}

Controls ControlsAfter(const CWnd& dialog, const CWnd* from, bool backwards)
{
    Controls controls;
    CollectControls(dialog, controls);
    return InTurnAfter(std::move(controls), from, backwards);
}

CButton* AsRadioButton(CWnd* control)
{
    auto* button = dynamic_cast<CButton*>(control);
    return button && button->IsRadioButton() ? button : nullptr;
}

Controls UsableRadioButtonsOf(const CWnd& member)
{
    Controls group = GetControlGroup(member);
    std::erase_if(group, [](CWnd* control) { return !AsRadioButton(control) || !IsUsable(control); });
    return group;
}

// True for a control that Tab stops at. Of a set of radio buttons that is only the chosen one, else the first.
bool IsTabStop(CWnd* control)
{
    if (!IsUsable(control) || !(control->GetStyle() & WS_TABSTOP))
        return false;
    if (!AsRadioButton(control))
        return true;
    const Controls set = UsableRadioButtonsOf(*control);
    const auto chosen = std::ranges::find_if(set, [](CWnd* radio) { return AsRadioButton(radio)->GetCheck(); });
    return control == (chosen == set.end() ? set.front() : *chosen);
}

// Handlers that run on the change of focus may destroy the button, so its handle is kept
// beforehand and tested instead of the object.
void FocusAndClick(CButton& button)
{
    const HWND hwnd = button.m_hWnd;
    button.SetFocus();
    if (IsWindow(hwnd))
        button.Click();
}

// From a radio button the arrows stay within its set and choose the button they reach, going round
// at the ends. From other controls they move like Tab.
void MoveByArrow(CWnd& dialog, CWnd* focus, bool backwards)
{
    if (!AsRadioButton(focus))
        return FocusControl(GetNextTabStop(dialog, focus, backwards));
    if (const Controls set = InTurnAfter(UsableRadioButtonsOf(*focus), focus, backwards); !set.empty())
        FocusAndClick(*AsRadioButton(set.front()));
}

// A dialog may have no button with this id, for example none for Escape. It gets the command all
// the same.
void PressButton(CWnd& dialog, int id)
{
    CWnd* control = dialog.GetDlgItem(id);
    if (auto* button = dynamic_cast<CButton*>(control))
        button->Click();
    else
        dialog.SendMessage(WM_COMMAND, MAKEWPARAM(id, BN_CLICKED));
}

bool ChooseTabByMnemonic(CTabCtrl& tabs, char key)
{
    for (int index = 0; index < tabs.GetItemCount(); ++index) {
        if (AccessKeyOf(tabs.GetItemText(index)) == key) {
            tabs.Choose(index);
            return true;
        }
    }
    return false;
}

// The search begins after the focus, so that the same letter pressed again goes on to the next
// control that has it. A label passes the focus to the tab stop after it.
bool RunMnemonic(CWnd& dialog, CWnd* focus, char key)
{
    for (CWnd* control : ControlsAfter(dialog, focus, false)) {
        if (!IsUsable(control))
            continue;
        if (auto* tabs = dynamic_cast<CTabCtrl*>(control); tabs && ChooseTabByMnemonic(*tabs, key))
            return true;
        const UINT code = DialogCodeOf(control);
        // The text of a field is its content, so an & in it doesn't make an access key.
        if (!(code & (DLGC_STATIC | DLGC_BUTTON)) || AccessKeyOf(control->GetWindowText()) != key)
            continue;
        if (auto* button = dynamic_cast<CButton*>(control); button && !(code & DLGC_STATIC))
            FocusAndClick(*button);
        else
            FocusControl(GetNextTabStop(dialog, control));
        return true;
    }
    return false;
}

bool HasButtonFor(const CWnd& dialog, char key)
{
    return std::ranges::any_of(ControlsAfter(dialog, nullptr, false), [&](const CWnd* control) {
        return dynamic_cast<const CButton*>(control) && AccessKeyOf(control->GetWindowText()) == key;
    });
}

bool HandleKeyDown(CWnd& dialog, CWnd* focus, UINT key, int defaultId, bool isHeld)
{
    const UINT wanted = DialogCodeOf(focus, key);
    if (wanted & DLGC_WANTALLKEYS)
        return false;
    const bool isPushButton = (wanted & (DLGC_DEFPUSHBUTTON | DLGC_UNDEFPUSHBUTTON)) != 0;
    const bool isTab = key == VK_TAB && !(wanted & DLGC_WANTTAB) && !IsKeyDown(VK_CONTROL);
    const bool movesOn = key >= VK_LEFT && key <= VK_DOWN && (wanted & DLGC_BUTTON) && !(wanted & DLGC_WANTARROWS);
    // These repeats are swallowed. A held Tab still runs through fields, but comes to rest on a
    // push button.
    if (isHeld && (key == VK_RETURN || key == VK_ESCAPE || movesOn || (isTab && isPushButton)))
        return true;
    // Enter on a push button goes to the button's parent, which may be a page and not the dialog.
    // `focus` can't be null there, as a null control has the code 0.
    if (isTab)
        FocusControl(GetNextTabStop(dialog, focus, IsKeyDown(VK_SHIFT)));
    else if (movesOn)
        MoveByArrow(dialog, focus, key == VK_LEFT || key == VK_UP);
    else if (key == VK_RETURN && isPushButton)
        PressButton(*focus->GetParent(), focus->GetDlgCtrlID());
    else if (key == VK_RETURN || key == VK_ESCAPE)
        PressButton(dialog, key == VK_RETURN ? defaultId : IDCANCEL);
    else
        return key >= '0' && key <= 'Z' && (wanted & DLGC_BUTTON) && !IsKeyDown(VK_CONTROL)
               && (isHeld || RunMnemonic(dialog, focus, static_cast<char>(key)));
    return true;
}

}  // namespace

// HandleDialogKey ignores the repeats of a held key: the key was meant for the first button that it pressed, perhaps in
// a window that has closed since, and not for the next one.
bool HandleDialogKey(CWnd& dialog, const MSG& message, int defaultId)
{
    const auto key = static_cast<UINT>(message.wParam);
    const bool isHeld = (HIWORD(message.lParam) & KF_REPEAT) != 0;
    CWnd* focus = CWnd::FromHandle(message.hwnd);
    if (message.message == WM_KEYDOWN)
        return HandleKeyDown(dialog, focus, key, defaultId, isHeld);
    return message.message == WM_SYSKEYDOWN && key >= '0' && key <= 'Z'
           && (isHeld || RunMnemonic(dialog, focus, static_cast<char>(key)));
}

// "是(&Y)" becomes "是 Alt+&Y", and a text without "(&" gets " Esc" at its end. A second call on the
// same text would find no "(&" and add " Esc" to it.
void NameAnswers(const CWnd& question)
{
    for (CWnd* child = question.GetWindow(GW_CHILD); child; child = child->GetNextWindow()) {
        const CString text = child->GetWindowText();
        const int letter = text.Find("(&");
        if (dynamic_cast<CButton*>(child))
            child->SetWindowText(letter < 0 ? text + " Esc" : text.Left(letter) + " Alt+" + text.Mid(letter + 1, 2));
    }
}

// With the access keys Y and N, Alt+B and a plain Y are refused with a beep, while Alt+Y passes.
// Held keys, Shift and Ctrl are refused without a sound.
bool RefuseTyping(const CWnd& question, const MSG& message)
{
    const auto key = static_cast<UINT>(message.wParam);
    const bool isCharacter = key >= '0' && key <= 'Z';
    const bool isAnswer = message.message == WM_SYSKEYDOWN
                              ? !isCharacter || HasButtonFor(question, static_cast<char>(key))
                              : message.message != WM_KEYDOWN || key == VK_ESCAPE;
    const bool isHeld = (HIWORD(message.lParam) & KF_REPEAT) != 0;
    if (!isAnswer && !isHeld && key != VK_SHIFT && key != VK_CONTROL)
        Beep();
    return !isAnswer;
}

CWnd* GetNextTabStop(const CWnd& dialog, const CWnd* from, bool backwards)
{
    const Controls controls = ControlsAfter(dialog, from, backwards);
    const auto stop = std::ranges::find_if(controls, IsTabStop);
    return stop == controls.end() ? nullptr : *stop;
}

// Null is ignored, so the result of GetNextTabStop can be passed on as it is.
void FocusControl(CWnd* control)
{
    if (auto* edit = dynamic_cast<CEdit*>(control); edit && (DialogCodeOf(edit) & DLGC_HASSETSEL))
        edit->SetSel(0, -1);
    if (control)
        control->SetFocus();
}
