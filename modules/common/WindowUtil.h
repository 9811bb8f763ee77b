// Running dialogs, whether the user is in one, and windows that see the keys first.
#pragma once

#include "platform/dialogs/Dialog.h"

// Timers and quotes go on while they run. A wizard answers ID_WIZFINISH.
inline int velDoModal(CDialog& dialog)
{
    return static_cast<int>(dialog.DoModal());
}

// A filter window's PreTranslateMessage sees the keys that are meant for any window in it before that window does,
// whichever loop runs. Windows that have gone drop out by themselves.
void velSetFilterHwnd(const std::vector<HWND>& windows);

// In a dialog or a menu, or with a mouse button held: nothing turns away by itself then.
inline bool IsUserBusy()
{
    return CWnd::GetInnermostModal() || CWnd::GetCapture();
}
