/*
 * Checks and makes file names, tests where paths lie, and deletes files by pattern. Both deleting
 * functions first collect the matching files in a list and then remove them, so they don't change
 * a folder while listing it. A file that can't be removed is skipped and not counted.
 */
#include "modules/utility/FileUtil.h"

#include "platform/core/Encoding.h"
#include "platform/core/PassingFiles.h"

#include <algorithm>
#include <fnmatch.h>
#include <map>

namespace fs = std::filesystem;

namespace {

// symlink_status doesn't follow links, so a link to a folder is refused. equivalent compares the
// folders themselves, so another spelling of the same path is recognised too.
bool MayBeCleaned(const Path& folder)
{
    std::error_code failure;
    const CString home = std::getenv("HOME");
    return fs::is_directory(fs::symlink_status(folder, failure)) && !fs::equivalent(folder, "/", failure)
           && !fs::equivalent(folder, home.c_str(), failure);
}

bool IsForbiddenInNames(unsigned char byte)
{
    return byte < ' ' || byte == 0x7F
           || std::string_view("/\\:*?\"<>|").find(static_cast<char>(byte)) != std::string_view::npos;
}

// The iterator type decides whether subfolders are included. An error while listing ends the loop,
// and the files found so far are returned.
template <class Iterator>
std::vector<Path> FindFilesToClean(const Path& folder, cstr pattern)
{
    std::vector<Path> files;
    if (!MayBeCleaned(folder))
        return files;
    std::error_code failure;
    for (Iterator entry(folder, failure), end; entry != end; entry.increment(failure)) {
        if (fs::is_regular_file(entry->symlink_status(failure))
            && fnmatch(pattern.c_str(), entry->path().filename().c_str(), FNM_CASEFOLD) == 0)
            files.push_back(*entry);
    }
    return files;
}

int DeleteFiles(const std::vector<Path>& files)
{
    std::error_code failure;
    return static_cast<int>(std::ranges::count_if(files, [&](const Path& file) { return fs::remove(file, failure); }));
}

}  // namespace

bool IsValidFileName(std::string_view name)
{
    constexpr std::size_t maxBytes = 200;
    return IsPlainFileName(name) && name.size() <= maxBytes && name.front() != ' ' && name.back() != ' '
           && std::ranges::none_of(name, IsForbiddenInNames) && !IsPassingName(name);
}

CString MakeFileName(cstr title)
{
    constexpr int longest = 60;
    if (IsValidFileName(title))
        return title;
    CString name = CutToBig5Length(title, longest);
    std::ranges::replace_if(name, IsForbiddenInNames, ' ');
    // Trimming comes last, because a forbidden letter at either end has just become a space: ":A"
    // is now " A".
    return Trimmed(name);
}

bool IsInsideFolder(const Path& path, const Path& folder)
{
    std::error_code failure;
    const Path relative = fs::relative(path, folder, failure);
    // For the folder "/a/b", the path "/a/b/x" gives "x" and the folder itself ".", but "/a/c"
    // gives "../c". An error gives an empty path, which counts as outside.
    return !relative.empty() && *relative.begin() != "..";
}

bool HasAnyPerson(const Path& personsFile)
{
    std::error_code noFolder;
    return std::ranges::any_of(std::filesystem::directory_iterator(personsFile.parent_path().parent_path(), noFolder),
                               [&](const Path& folder) { return FileExists(folder / personsFile.filename()); });
}

int CVelcUtil::FolderDelFiles(const Path& folder, cstr pattern)
{
    return DeleteFiles(FindFilesToClean<fs::directory_iterator>(folder, pattern));
}

int CVelcUtil::PruneOldFiles(const Path& folder, cstr pattern, int days)
{
    std::map<std::chrono::sys_days, std::vector<Path>> filesByDay;
    std::error_code failure;
    for (const Path& file : FindFilesToClean<fs::recursive_directory_iterator>(folder, pattern)) {
        const auto written = std::chrono::file_clock::to_sys(fs::last_write_time(file, failure));
        filesByDay[std::chrono::floor<std::chrono::days>(written)].push_back(file);
    }
    int count = 0;
    // The map is sorted, so begin() is the oldest day. With days = 2 and files from the 1st, 5th
    // and 9th of a month, only those of the 1st are deleted. The newest day is kept even if days
    // is 0.
    for (; std::ssize(filesByDay) > std::max(days, 1); filesByDay.erase(filesByDay.begin()))
        count += DeleteFiles(filesByDay.begin()->second);
    return count;
}
