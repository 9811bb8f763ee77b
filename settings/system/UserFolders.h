#pragma once

#include "platform/core/Result.h"

// Copies the files in use into the user's own folder, or into the one that all users share, and notes that this is the
// one to use. This run stays in its folder until the next login. A failure leaves the choice as it was.
Result<> KeepSettingsByAccount(bool byAccount, cstr user);

// As a login begins: takes along what was changed since.
void FinishFolderSwitch();

// Before a user's folder is used: who shared his settings until another chose to keep them by account has none, or one
// that he had left, and goes on with the shared ones.
void BeginOwnFolder(cstr user);

// Copies the files that all users share into that user's own folder.
Result<> CopySharedFilesTo(cstr user);
