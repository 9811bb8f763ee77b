// Built-in pages and layouts ("個股分析", "1.vels"), each perhaps with a copy that the user has changed.
// Names come from page addresses, so one that could lead out of the folder is treated as unknown.
#pragma once

#include "platform/core/Files.h"

// The user's copies lie below the user's data folder, apart by region ("TW" or "CN").
void velRCSetPath(const Path& userDataFolder, cstr region);

// The texts are UTF-8. A name with "_800" or "_1024" at its end falls back on the plain name.
std::optional<CString> velRcLoadFile(cstr name);  // the user's copy, else the built-in one
std::optional<CString> velRcLoadSysFile(cstr name);
std::optional<CString> velRcLoadRWFile(cstr name);

// Writes the user's copy; only what is built in can have one.
Result<> velRcSaveSysFile(cstr name, std::string_view text);

// Makes the place of the user's copies, if it is missing.
Result<> velRcMakeStore();

// The names that have a user's copy.
std::vector<CString> velRcGetRWFileArr();

// Drops the user's copy. Answers whether there was one, so that a retry cannot loop.
bool velRcDoResetSysFileByName(cstr name);

// Puts a copy that can't be read beside the kept ones, where it doesn't count as one of them.
void velRcKeepDamagedFileAside(cstr name);
