// Exports a file to a place that the user names, or into a new mail.
#pragma once

#include "platform/core/Files.h"

class CWnd;

struct ExportFile {
    UINT titleId = 0;  // title of the file dialog, and subject of a mail
    CString name;      // proposed, with its extension
    CString filter;    // in the form of a file dialog's filters
    std::function<Result<>(const Path& file)> write;
};

// ExportToFile and ExportToMail tell the user how it went. False: nothing was written.
bool ExportToFile(CWnd* owner, const ExportFile& what);
bool ExportToMail(CWnd* owner, const ExportFile& what);

// MailFile opens a new mail in the user's mail program, which reads the file whenever it likes: write it to a path of
// MakeMailPath.
Path MakeMailPath(cstr name);
bool MailFile(CWnd* owner, cstr subject, const Path& file);
