// Running dialogs, and whether the user is in one.
#pragma once

#include "platform/controls/DropDown.h"
#include "platform/dialogs/Dialog.h"

// Timers and quotes go on while a dialog runs. A wizard answers ID_WIZFINISH.
inline int velDoModal(CDialog& dialog)
{
    return static_cast<int>(dialog.DoModal());
}

// True in a dialog, a menu or an open list, and with a mouse button held: nothing turns away by itself then. A list
// that the user has left open to work in another program doesn't count.
inline bool IsUserBusy()
{
    return CWnd::GetInnermostModal() || CWnd::GetCapture()
           || (CDropDownHook::IsAnyOpen() && CWnd::GetForegroundWindow());
}
