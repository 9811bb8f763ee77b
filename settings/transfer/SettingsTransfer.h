#pragma once

#include "platform/core/Files.h"

class CWnd;

// Lets the user choose a file, saves the settings in it, and tells him whether that has worked. If `folder` is empty,
// the dialog starts in the one used last.
void ShowExportFiles(CWnd* owner, const Path& folder, cstr name);

// Lets the user choose a file, and asks whether it should replace the settings. False if he does not want that, or if
// the file is damaged.
bool ShowImportDlg(CWnd* owner, Path& file, CString& digest);

// Replaces the settings by those in the file, if it still has the digest to which the user has agreed. Also loads the
// new system parameters; the caller must load all other settings. False if nothing was changed, which the user has been
// told.
bool ShowImportFiles(CWnd* owner, const Path& file, cstr digest);
