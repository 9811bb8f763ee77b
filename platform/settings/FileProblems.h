// Collects failures with settings files until a window shows them to the user, because models open no dialogs. Any
// thread may call these functions.
#pragma once

#include "platform/core/Files.h"

#include <stop_token>

struct FileProblem {
    enum class Kind { Damaged, NotWritten };

    Kind kind;
    Path file;  // the file that could not be written or, after damage, the file's new name
    CString detail;
    UINT reasonId = 0;  // a text for the user; 0: there is none
};

// Renames a damaged file, so that it is kept, and reports it. The caller goes on with its defaults.
void ReportDamagedFile(const Path& file, cstr detail);

// Writes a file atomically. A failure is reported once, and not again until the file could be written. Give `maxBytes`
// where the file is read with a limit: a larger file could never be read again, so the old one stays.
bool WriteFileOrReport(const Path& file, std::string_view bytes, std::size_t maxBytes = DEFAULT_MAX_FILE_BYTES);
// Tries again to write the files that could not be written, and returns those that still can't be.
std::vector<Path> RetryUnwrittenFiles();
// ForgetUnwrittenFile drops the content that still waits to be written to a file. Call it when the file was replaced as
// a whole, or a retry would bring the old content back.
void ForgetUnwrittenFile(const Path& file);

std::vector<FileProblem> TakeFileProblems();

// Removes files and folders that a killed program left half written, in `folder` and below it. Those changed after
// `before` stay, since somebody may be writing them just now.
void RemoveUnfinishedFiles(const Path& folder, std::filesystem::file_time_type before, std::stop_token stop = {});
