// UserFolders: a user either shares the settings of this computer, or has his own in a folder that begins as a copy of
// the shared one. When he changes from one to the other, nothing is overwritten. Watch lists, alerts and order limits
// always belong to one person, and have a separate folder (CConfig::GetPersonFolder).
#pragma once

#include "platform/core/Result.h"

#include <functional>

// Takes effect at the user's next login. Until then the program uses the same folder as before.
void KeepSettingsByAccount(bool byAccount, cstr user);

// Chooses the folders of a user who logs in. Call this before any of his files are read. `keepPages` must save the
// unsaved pages. It is called before the folders change if the pages are another user's, and after that if this user
// has chosen another folder. On a failure the user shares the settings.
Result<> UseFoldersOf(cstr user, const std::function<void()>& keepPages);

// Makes the user's own folder. Does nothing if he shares the settings, or has the folder already.
Result<> BeginOwnFolder(cstr user);
