/*
 * Reads and writes whole files, resolves paths regardless of case and keeps the data folder.
 * Writing goes through temporary files: all are written, then flushed, then renamed, so a reader
 * finds the old or the new content of a file. Failures travel as an Error made by FailureOf from
 * errno or an error code. The chosen data folder is shared state behind a Guarded, read through
 * DataFolder.
 */
#include "platform/core/Files.h"

#include "platform/core/FileReasons.h"
#include "platform/core/Guarded.h"
#include "platform/core/PassingFiles.h"
#include "platform/core/ScopeExit.h"

#include <cerrno>
#include <cstdlib>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

UINT TextIdOf(std::error_code reason)
{
    // The codes are compared with portable conditions, so the system's own error numbers match the
    // table. A reason that isn't listed gives 0.
    const auto found = std::ranges::find_if(FILE_REASONS, [&](const auto& row) { return reason == row.first; });
    return found == std::end(FILE_REASONS) ? 0 : found->second;
}

// The default argument reads errno at the moment of the call, so errno must still be that of the
// failed operation.
Error FailureOf(const Path& file, std::error_code reason = {errno, std::generic_category()})
{
    return {TextIdOf(reason), fmt::format("{}: {}", file.string(), reason.message())};
}

bool WriteAll(int descriptor, std::string_view bytes)
{
    while (!bytes.empty()) {
        // write may take fewer bytes than offered; the loop offers the rest again. After an
        // interruption nothing is removed and the same bytes are retried.
        const ssize_t written = write(descriptor, bytes.data(), bytes.size());
        if (written < 0 && errno != EINTR)
            return false;
        bytes.remove_prefix(std::max<ssize_t>(written, 0));
    }
    return true;
}

// Writes a new temporary file and lets the disk begin at once, so that flushing many files later takes little time.
bool WriteTemporary(std::string& pattern, std::string_view bytes)
{
    // mkostemp replaces the X's in `pattern` with the name it chose, which the caller needs for
    // flushing, renaming and removal.
    const int descriptor = mkostemp(pattern.data(), O_CLOEXEC);
    if (descriptor < 0)
        return false;
    const ScopeExit closeFile([&] { close(descriptor); });
    if (!WriteAll(descriptor, bytes))
        return false;
    // Only starts the writing and doesn't wait; Flush does the waiting and reports errors.
    sync_file_range(descriptor, 0, 0, SYNC_FILE_RANGE_WRITE);
    return true;
}

// Flush waits until the disk has all of the files. For many, it flushes their whole file system once: a flush for each
// takes seconds on a busy disk.
bool Flush(const std::vector<std::string>& files)
{
    const auto flush = files.size() == 1 ? fsync : syncfs;
    std::set<dev_t> flushed;
    for (const std::string& file : files) {
        const int descriptor = open(file.c_str(), O_RDONLY | O_CLOEXEC);
        if (descriptor < 0)
            return false;
        const ScopeExit closeFile([&] { close(descriptor); });
        struct stat status = {};
        // The set holds the devices already flushed, so several files on one file system cost a
        // single syncfs.
        if (fstat(descriptor, &status) != 0 || (flushed.insert(status.st_dev).second && flush(descriptor) != 0))
            return false;
    }
    return true;
}

Path MatchName(const Path& folder, cstr name)
{
    std::error_code failure;
    // The exact spelling wins over one that differs in case. If neither exists the name is
    // returned as given, so that a path to a new file can be resolved too.
    if (fs::exists(folder / name.c_str(), failure))
        return name.c_str();
    // An empty folder is the start of a relative path and means the current one. A folder that
    // can't be opened gives an empty loop.
    for (const auto& entry : fs::directory_iterator(folder.empty() ? "." : folder, failure)) {
        if (EqualsNoCase(entry.path().filename().native(), name))
            return entry.path().filename();
    }
    return name.c_str();
}

Path FolderFromEnvironment()
{
    const auto variable = [](const char* name) { return Path(CString(std::getenv(name)).c_str()); };
    // This variable names the data folder itself, while the other two name a parent to which the
    // program's own folder is added.
    if (!variable("PELM_DATA").empty())
        return variable("PELM_DATA");
    const Path dataHome = variable("XDG_DATA_HOME");
    return (dataHome.empty() ? variable("HOME") / ".local/share" : dataHome) / "pelmkorvan";
}

// Normalized returns the same path for all spellings of a folder's path, so that DataFolderHash can tell whether two
// clients share a folder.
Path Normalized(const Path& folder)
{
    std::error_code failure;
    const Path absolute = fs::absolute(folder, failure);
    const Path resolved = fs::weakly_canonical(absolute, failure);
    // Appending "" and taking the parent removes a slash at the end: "/a/b/" and "/a/b" both give
    // "/a/b".
    return ((failure ? absolute : resolved) / "").parent_path();
}

Guarded<Path>& ChosenDataFolder()
{
    // The environment is read once, at the first use; later changes come through SetDataFolder.
    static Guarded<Path> folder(Normalized(FolderFromEnvironment()));
    return folder;
}

}  // namespace

Result<std::string> ReadFile(const Path& file, std::size_t maxBytes)
{
    // Without O_NONBLOCK, opening a named pipe that has no writer would wait.
    const int descriptor = open(file.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK);
    if (descriptor < 0)
        return FailureOf(file);
    const ScopeExit closeFile([&] { close(descriptor); });

    struct stat status = {};
    if (fstat(descriptor, &status) == 0 && std::cmp_greater(status.st_size, maxBytes))
        return FailureOf(file, std::make_error_code(std::errc::file_too_large));

    std::string bytes;
    bytes.reserve(status.st_size);
    for (char buffer[1 << 16];;) {
        const ssize_t count = read(descriptor, buffer, sizeof buffer);
        if (count == 0)
            return bytes;
        if (count < 0 && errno != EINTR)
            return FailureOf(file);
        // The size is tested again here because a file can grow while it is read, or report a size
        // of 0 although it has content.
        if (bytes.append(buffer, std::max<ssize_t>(count, 0)).size() > maxBytes)
            return FailureOf(file, std::make_error_code(std::errc::file_too_large));
    }
}

Result<> WriteFileAtomically(const Path& file, std::string_view bytes)
{
    return WriteFilesAtomically({{file, bytes}});
}

Result<> WriteFilesAtomically(const std::map<Path, std::string_view>& files)
{
    std::vector<std::string> unplaced;
    // Runs on every way out and removes the temporary files that were not renamed. Names of
    // renamed ones are cleared, and unlink does nothing with an empty name.
    const ScopeExit removeUnplaced([&] {
        for (const std::string& temporary : unplaced)
            unlink(temporary.c_str());
    });
    for (const auto& [file, bytes] : files) {
        if (auto made = MakeFolders(file.parent_path()); !made)
            return made;
        // The temporary file lies in the target's folder, since rename can't cross file systems.
        unplaced.push_back(file.parent_path() / (PASSING_FILE_START + std::string("XXXXXX")));
        if (!WriteTemporary(unplaced.back(), bytes))
            return FailureOf(file);
    }
    // Must precede the renames: after a crash, a new name could otherwise stand for a file whose
    // bytes never reached the disk.
    if (!Flush(unplaced))
        return FailureOf(files.begin()->first.parent_path());
    // The map gives the same order as in the first loop, so the iterator stays in step with the
    // files. Files renamed before a failure keep their new content.
    for (auto temporary = unplaced.begin(); const auto& [file, bytes] : files) {
        if (rename(temporary->c_str(), file.c_str()) != 0)
            return FailureOf(file);
        temporary++->clear();
    }
    return {};
}

Result<Path> KeepDamagedFileAside(const Path& file)
{
    std::error_code failure;
    Path aside = file.string() + ".damaged";
    // The first copy is named ".damaged", the next ".damaged2", and so on, so earlier copies are
    // kept.
    for (int number = 2; fs::exists(aside, failure); ++number)
        aside = fmt::format("{}.damaged{}", file.string(), number);
    fs::rename(file, aside, failure);
    return failure ? Result<Path>(FailureOf(file, failure)) : aside;
}

Result<> MakeFolders(const Path& folder)
{
    std::error_code unknown;
    if (folder.empty() || fs::is_directory(folder, unknown))
        return {};
    // Parents are made first; the recursion ends at a folder that exists or at an empty path. With
    // a slash at the end, the parent is the folder itself, and the mkdir below then finds it
    // present.
    if (auto made = MakeFolders(folder.parent_path()); !made)
        return made;
    if (mkdir(folder.c_str(), S_IRWXU) == 0)
        return {};
    // The failure is recorded before is_directory can change errno.
    const Error failure = FailureOf(folder);
    return fs::is_directory(folder, unknown) ? Result<>() : failure;  // another thread may have made the folder
}

Result<Path> MakeTemporaryFolder()
{
    std::error_code ignored;
    std::string pattern = fs::temp_directory_path(ignored) / "pelm-XXXXXX";
    return mkdtemp(pattern.data()) ? Result<Path>(pattern) : FailureOf(pattern);
}

bool FileExists(const Path& file)
{
    std::error_code failure;
    return fs::is_regular_file(file, failure);
}

Path ResolvePath(cstr path)
{
    CString slashed = path;
    slashed.Replace('\\', '/');
    Path resolved = slashed.starts_with('/') ? "/" : "";
    // Each name is looked up in the folder resolved so far, so the next search already uses the
    // spelling on disk.
    for (cstr name : Split(slashed, '/', EmptyParts::Skip))
        resolved /= MatchName(resolved, name);
    return resolved;
}

bool IsPlainFileName(std::string_view name)
{
    // The explicit length keeps the zero byte in the list; system calls would end a name there.
    constexpr std::string_view forbidden("/\\\0", 3);
    return !name.empty() && name != "." && name != ".." && name.find_first_of(forbidden) == name.npos;
}

Path ProgramFolder()
{
    static const Path folder = fs::read_symlink("/proc/self/exe").parent_path();
    return folder;
}

Path DataFolder()
{
    return ChosenDataFolder().Get();
}

void SetDataFolder(const Path& folder)
{
    ChosenDataFolder().Exchange(Normalized(folder));
}

CString DataFolderHash()
{
    std::uint64_t hash = 0xCBF29CE484222325;  // FNV-1a, because std::hash may differ between builds
    // Unsigned bytes matter: a negative char would be sign-extended and change the upper bits of
    // the hash.
    for (const unsigned char byte : DataFolder().string())
        hash = (hash ^ byte) * 0x100000001B3;
    return fmt::format("{:016x}", hash);
}
