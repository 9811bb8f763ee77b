/*
 * Keeps two lists behind one lock: problems nobody has been told of yet, and the newest content of
 * files whose writing failed. A failed write puts the content in the second list and, if the file
 * was not waiting there already, a problem in the first. A write or retry that succeeds takes the
 * file off the second list, after which a new failure is reported again. RemoveUnfinishedFiles
 * works on the disk alone and uses neither list.
 */
#include "platform/settings/FileProblems.h"

#include "platform/core/Guarded.h"
#include "platform/core/PassingFiles.h"

#include <map>

namespace {

constexpr UINT IDS_FILE_TOO_LARGE = 46724;  // 檔案太大

struct Content {
    std::string bytes;
    std::size_t maxBytes;
};

struct Problems {
    std::vector<FileProblem> untold;
    std::map<Path, Content> unwritten;  // newest content of each file that could not be written
};

Guarded<Problems>& AllProblems()
{
    static Guarded<Problems> problems;
    return problems;
}

Result<> WriteWithinLimit(const Path& file, std::string_view bytes, std::size_t maxBytes)
{
    // Content of exactly `maxBytes` is still written. One byte more is refused before the disk is
    // touched.
    return bytes.size() > maxBytes ? Error{IDS_FILE_TOO_LARGE, file.string()} : WriteFileAtomically(file, bytes);
}

}  // namespace

void ReportDamagedFile(const Path& file, cstr detail)
{
    // If the file can't be renamed, the problem names it by its old path.
    FileProblem problem{FileProblem::Kind::Damaged, KeepDamagedFileAside(file).value_or(file), detail};
    AllProblems().With([&](Problems& all) { all.untold.push_back(std::move(problem)); });
}

bool WriteFileOrReport(const Path& file, std::string_view bytes, std::size_t maxBytes)
{
    // The file is written while the lock is held, so that a retry cannot put older content over the new one.
    return AllProblems().With([&](Problems& all) {
        const Result<> written = WriteWithinLimit(file, bytes, maxBytes);
        // insert_or_assign replaces older content but yields true only for a file that was not
        // waiting yet, so three failures in a row make one report.
        if (written)
            all.unwritten.erase(file);
        else if (all.unwritten.insert_or_assign(file, Content{std::string(bytes), maxBytes}).second)
            all.untold.push_back({FileProblem::Kind::NotWritten, file, written.error().detail, written.error().textId});
        return written.has_value();
    });
}

void ForgetUnwrittenFile(const Path& file)
{
    AllProblems().With([&](Problems& all) { all.unwritten.erase(file); });
}

std::vector<Path> RetryUnwrittenFiles()
{
    return AllProblems().With([](Problems& all) {
        std::erase_if(all.unwritten, [](const auto& entry) {
            return WriteWithinLimit(entry.first, entry.second.bytes, entry.second.maxBytes).has_value();
        });
        const auto files = std::views::keys(all.unwritten);
        return std::vector<Path>(files.begin(), files.end());
    });
}

std::vector<FileProblem> TakeFileProblems()
{
    return AllProblems().With([](Problems& all) { return std::exchange(all.untold, {}); });
}

void RemoveUnfinishedFiles(const Path& folder, std::filesystem::file_time_type before, std::stop_token stop)
{
    // Paths are collected first and removed after the walk, so that the iterator never stands in a
    // folder that is being deleted.
    std::vector<Path> unfinished;
    std::error_code failure;
    constexpr auto options = std::filesystem::directory_options::skip_permission_denied;
    for (std::filesystem::recursive_directory_iterator entry(folder, options, failure), end;
         !failure && entry != end && !stop.stop_requested(); entry.increment(failure)) {
        if (entry->path().filename().native().starts_with(PASSING_FILE_START)) {
            unfinished.push_back(entry->path());
            entry.disable_recursion_pending();  // the running program may be using such a folder
        }
    }
    for (const Path& file : unfinished) {
        // An entry whose time can't be read stays. Each call sets `failure` anew, so one failure
        // doesn't spare the next entry.
        if (const auto changed = std::filesystem::last_write_time(file, failure); !failure && changed <= before)
            std::filesystem::remove_all(file, failure);
    }
}
