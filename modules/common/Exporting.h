// Exports a file to a path that the user chooses, or attaches it to a new mail.
#pragma once

#include "platform/core/Files.h"

class CWnd;

struct ExportFile {
    UINT titleId = 0;  // title of the file dialog, and subject of a mail
    CString name;      // proposed name of the file, with its extension
    CString filter;    // filter of the file dialog, as CFileDialog takes it
    std::function<Result<>(const Path& file)> write;
};

// ExportToFile and ExportToMail tell the user when the export fails. False: it failed or was cancelled.
bool ExportToFile(CWnd* owner, const ExportFile& what);
bool ExportToMail(CWnd* owner, const ExportFile& what);

// Makes a path for a file to be mailed, where the file stays for at least a day: the user's mail program may read it
// late.
Path MakeMailPath(cstr name);
bool MailFile(CWnd* owner, cstr subject, const Path& file);
