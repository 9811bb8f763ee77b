// UserFolders: a user either shares the settings of this computer or keeps his own, in a folder that begins as a copy
// of the shared ones. Only he changes that, and it writes over nothing: he finds either place again as it was left.
// Watch lists, alerts and order limits are a person's in both cases, and lie apart from them
// (CConfig::GetPersonFolder).
#pragma once

#include "platform/core/Result.h"

#include <functional>

// Holds from his next login on; this run stays in its folder.
void KeepSettingsByAccount(bool byAccount, cstr user);

// Chooses the folders of a user who logs in, before his files are read. `keepPages` saves unsaved pages where another
// user came before, with whom they stay, or where his own folder changes, to which they come along. A failure leaves
// him with the shared settings.
Result<> UseFoldersOf(cstr user, const std::function<void()>& keepPages);

// Answers success at once where the user shares his settings, or has the folder.
Result<> BeginOwnFolder(cstr user);
