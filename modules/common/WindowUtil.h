// Running dialogs, and the windows that must keep working or stand back meanwhile.
#pragma once

#include "platform/dialogs/PropertySheet.h"

// Timers and quotes go on while they run. A wizard answers ID_WIZFINISH.
inline int velDoModal(CDialog& dialog)
{
    return static_cast<int>(dialog.DoModal());
}

inline int velDoModal_PropertySheet(CPropertySheet& sheet)
{
    return velDoModal(sheet);
}

// A filter window's PreTranslateMessage sees the keys that are meant for any window in it before that window does,
// whichever loop runs. The keys of a filter popup are left alone. Windows that have gone drop out by themselves.
void velSetFilterHwnd(const std::vector<HWND>& windows);
void velSetFilterPopupHwnd(const std::vector<HWND>& popups);
int velRemoveFilterHwnd(const std::vector<HWND>& windows);  // of either kind; answers how many there were

// Hides the program's top-most windows, or shows those again that it hid.
void velShowTopWindow(bool show);
