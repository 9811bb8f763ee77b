// Reads the pages and layouts that are built into the program ("個股分析", "1.vels") or the user's changed copies of
// them. Names come from page addresses, so a name that could lead out of the folder counts as unknown.
#pragma once

#include "platform/core/Files.h"

// velRCSetPath sets the folder for the pages and layouts that the user has changed. Each region ("TW" or "CN") has a
// folder of its own in the user's data folder.
void velRCSetPath(const Path& userDataFolder, cstr region);

// Functions that load the text of a page or layout, in UTF-8. A name that ends in a screen width, such as "_1024", also
// finds the text without this ending.
std::optional<CString> velRcLoadFile(cstr name);  // the user's copy, or else the built-in text
std::optional<CString> velRcLoadSysFile(cstr name);
std::optional<CString> velRcLoadRWFile(cstr name);
CString WithoutScreenWidth(cstr name);  // returns the name without this ending

// Writes the user's copy. Fails for a name that is not built in.
Result<> velRcSaveSysFile(cstr name, std::string_view text);

// Makes the folder for the user's copies if it is missing.
Result<> velRcMakeStore();

// The names of all pages and layouts that the user has changed.
std::vector<CString> velRcGetRWFileArr();

// Deletes the user's copy, so that the built-in text is used again. False: no copy was deleted, so loading `name` again
// would give the same text.
bool velRcDoResetSysFileByName(cstr name);

// Renames an unreadable copy, so that the built-in text is used again.
void velRcKeepDamagedFileAside(cstr name);
