// Models open no dialogs: trouble with a settings file waits here until a window tells the user. Any thread.
#pragma once

#include "platform/core/Files.h"

struct FileProblem {
    enum class Kind { Damaged, NotWritten };

    Kind kind;
    Path file;  // a damaged file has been moved there
    CString detail;
    UINT reasonId = 0;  // a text for the user; 0: there is none
};

// Keeps the file aside and reports it; the caller goes on with its defaults.
void ReportDamagedFile(const Path& file, cstr detail);

// Writes atomically. A failure is reported once, until the file has been written again.
bool WriteFileOrReport(const Path& file, std::string_view bytes);
// Tries again with what could not be written, and answers the files that still cannot be.
std::vector<Path> RetryUnwrittenFiles();
// Call ForgetUnwrittenFile for a file that was replaced as a whole: an older content that still waits to be written
// would undo that.
void ForgetUnwrittenFile(const Path& file);

std::vector<FileProblem> TakeFileProblems();

// Removes what a killed program left half written, in a folder and below it. Only while nobody writes there.
void RemoveUnfinishedFiles(const Path& folder);
