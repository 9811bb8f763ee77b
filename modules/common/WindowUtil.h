// Runs dialogs, and tells whether the user is busy in one.
#pragma once

#include "platform/controls/DropDown.h"
#include "platform/dialogs/Dialog.h"

// Runs a modal dialog while timers and quotes continue. Returns ID_WIZFINISH for a finished wizard.
inline int velDoModal(CDialog& dialog)
{
    return static_cast<int>(dialog.DoModal());
}

// True while a dialog, menu or drop-down list is open or a mouse button is held: the program should not change pages by
// itself then. A list left open while the user works in another program doesn't count.
inline bool IsUserBusy()
{
    return CWnd::GetInnermostModal() || CWnd::GetCapture()
           || (CDropDownHook::IsAnyOpen() && CWnd::GetForegroundWindow());
}

// True while the user types into a field of `window`. If another page took its place by itself, that would get the rest
// of a password, or an Enter that pays.
inline bool IsUserTypingIn(const CWnd& window)
{
    CWnd* const focus = CWnd::GetFocus();
    return focus && window.IsChild(focus) && focus->SendMessage(WM_GETDLGCODE) & DLGC_HASSETSEL;
}
