// Whole files, and the folders where the program finds and keeps them.
#pragma once

#include "platform/core/Result.h"

#include <filesystem>
#include <map>

using Path = std::filesystem::path;

constexpr std::size_t DEFAULT_MAX_FILE_BYTES = 256 << 20;

Result<std::string> ReadFile(const Path& file, std::size_t maxBytes = DEFAULT_MAX_FILE_BYTES);

// Replaces a file's content. If the program crashes meanwhile, the file holds either its old content or the new. Makes
// missing folders. Only the user can read the file.
Result<> WriteFileAtomically(const Path& file, std::string_view bytes);

// Writes many files as WriteFileAtomically does, in a fraction of the time. All are complete on the disk before the
// first one comes to its place.
Result<> WriteFilesAtomically(const std::map<Path, std::string_view>& files);

// Renames a file that could not be understood, so that saving defaults does not destroy it. Returns the new name.
Result<Path> KeepDamagedFileAside(const Path& file);

// Makes a folder and those above it; the last one is open to the user only.
Result<> MakeFolders(const Path& folder);

// A new, empty folder among the system's temporary files. The caller removes it.
Result<Path> MakeTemporaryFolder();

bool FileExists(const Path& file);

// Finds a path that comes from a file or a user: both "/" and "\" separate folders, and names that exist are matched
// without regard to case.
Path ResolvePath(cstr path);

// True for a name that can only mean a file directly in a folder.
bool IsPlainFileName(std::string_view name);

// The folder of the running program.
Path ProgramFolder();

// DataFolder returns the folder in which the program stores everything: the one given to SetDataFolder, else
// $PELM_DATA, else $XDG_DATA_HOME/pelmkorvan. Call SetDataFolder before anything is read.
Path DataFolder();
void SetDataFolder(const Path& folder);

// DataFolderHash returns a text made from the data folder's path. Names of sockets and locks contain it, so that
// clients with different data folders run side by side.
CString DataFolderHash();
