#pragma once

#include "platform/core/Files.h"

class CWnd;

// Lets the user choose where, writes the settings there and says how it went. An empty folder: the one used last.
void ShowExportFiles(CWnd* owner, const Path& folder, cstr name);

// Lets the user choose a file, checks it and asks whether it is to replace the settings. False: nothing is to be done.
bool ShowImportDlg(CWnd* owner, Path& file, CString& digest);

// Puts the file's settings in place, if it still is what the user agreed to, and takes over its system parameters.
// False: nothing was changed, and the user has been told. Otherwise the caller reloads the rest.
bool ShowImportFiles(CWnd* owner, const Path& file, cstr digest);
