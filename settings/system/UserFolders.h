// UserFolders: a user either shares the settings of this computer, or has his own in a folder that begins as a copy of
// the shared one. When he changes from one to the other, nothing is overwritten. Watch lists, alerts and order limits
// always belong to one person, and have a separate folder (CConfig::GetPersonFolder).
#pragma once

#include "platform/core/Result.h"

#include <functional>

// Stores whether the user has his own settings. This takes effect at his next login: until then the program uses the
// same folder as before.
void KeepSettingsByAccount(bool byAccount, cstr user);

// Sets the folders for the files of `user` at his login, before any of them is read. `keepPages` must save the pages
// that are still open; after an error he has the shared settings.
Result<> UseFoldersOf(cstr user, const std::function<void()>& keepPages);

// Makes the user's own folder. Does nothing if he shares the settings, or has the folder already.
Result<> BeginOwnFolder(cstr user);
