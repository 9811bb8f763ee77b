/*
 * Looks up the text of a page or layout in the user's folder of copies and in the program's
 * resources. velRcLoadFile tries the copy, then the built-in text, then both again under the name
 * without its screen width. All functions for copies share one folder path, which velRCSetPath has
 * to set first; while it is empty, no copy is found or saved. Saving and resetting touch only the
 * copies, so the built-in text stays available underneath.
 */
#include "modules/lists/RcFile.h"

#include "platform/core/Encoding.h"
#include "platform/resources/Resources.h"

namespace fs = std::filesystem;

namespace {

constexpr UINT IDS_BAD_SYSTEM_FILE_NAME = 35059;  // 系統檔名不正確

Path copiesFolder;

// The check for an empty folder matters because an empty path joined with a name would be relative
// to the working directory.
std::optional<Path> CopyOf(cstr name)
{
    return copiesFolder.empty() || !IsPlainFileName(name) ? std::nullopt : std::optional(copiesFolder / name.c_str());
}

std::optional<CString> BuiltIn(cstr name)
{
    // An empty resource counts as missing. For "1.vels" this tries "pages/1.vels.velp" first and
    // then "pages/1.vels".
    for (const char* extension : {".velp", ""}) {
        if (const std::string_view text = LoadRawResource("pages/" + name + extension); !text.empty())
            return text;
    }
    return std::nullopt;
}

std::vector<CString> FilesIn(const Path& folder)
{
    std::vector<CString> names;
    // With an error code, a folder that cannot be opened gives an empty loop instead of an
    // exception.
    std::error_code missing;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder, missing))
        names.emplace_back(entry.path().filename().string());
    std::ranges::sort(names);
    return names;
}

}  // namespace

CString WithoutScreenWidth(cstr name)
{
    for (const std::string_view width : {"_800", "_1024"}) {
        if (name.ends_with(width))
            return name.substr(0, name.size() - width.size());
    }
    return name;
}

// velRCSetPath sets the folder for the user's changed pages and layouts. If the folder does not exist yet, it is filled
// with those of the other region, because they contain the user's drawings.
void velRCSetPath(const Path& userDataFolder, cstr region)
{
    copiesFolder = userDataFolder / ("SysFile" + region);
    // Even an empty folder stops the copying, so pages that the user has reset do not come back
    // from the other region.
    if (std::error_code unknown; fs::exists(copiesFolder, unknown))
        return;
    const Path others = userDataFolder / (region == "CN" ? "SysFileTW" : "SysFileCN");
    for (cstr name : FilesIn(others)) {
        // A file that cannot be read or written is skipped, and the rest are still copied.
        if (const Result<std::string> copy = ReadFile(others / name.c_str()))
            std::ignore = WriteFileAtomically(copiesFolder / name.c_str(), *copy);
    }
}

std::optional<CString> velRcLoadFile(cstr name)
{
    if (std::optional<CString> copy = velRcLoadRWFile(name))
        return copy;
    if (std::optional<CString> text = BuiltIn(name))
        return text;
    // The recursion ends because each round needs a shorter name. "A_1024" is tried as copy and
    // built-in text, then "A" in the same way.
    const CString plain = WithoutScreenWidth(name);
    return plain == name ? std::nullopt : velRcLoadFile(plain);
}

std::optional<CString> velRcLoadSysFile(cstr name)
{
    const std::optional<CString> text = BuiltIn(name);
    return text ? text : BuiltIn(WithoutScreenWidth(name));
}

std::optional<CString> velRcLoadRWFile(cstr name)
{
    const std::optional<Path> file = CopyOf(name);
    if (!file)
        return std::nullopt;
    const Result<std::string> bytes = ReadFile(*file);
    return bytes ? std::optional(FromUtf8OrBig5(*bytes)) : std::nullopt;
}

Result<> velRcSaveSysFile(cstr name, std::string_view text)
{
    const std::optional<Path> file = CopyOf(name);
    // The built-in text may also be the one without screen width: "A_1024" can be saved when only
    // "A" is built in.
    if (!file || !velRcLoadSysFile(name))
        return Error{IDS_BAD_SYSTEM_FILE_NAME, name};
    return WriteFileAtomically(*file, text);
}

Result<> velRcMakeStore()
{
    return MakeFolders(copiesFolder);
}

std::vector<CString> velRcGetRWFileArr()
{
    return FilesIn(copiesFolder);
}

void velRcKeepDamagedFileAside(cstr name)
{
    for (cstr copy : {name, WithoutScreenWidth(name)}) {
        if (const std::optional<Path> file = CopyOf(copy); file && FileExists(*file))
            return void(KeepDamagedFileAside(*file));
    }
}

bool velRcDoResetSysFileByName(cstr name)
{
    const auto drop = [](cstr copy) {
        std::error_code failed;
        const std::optional<Path> file = CopyOf(copy);
        return file && fs::remove(*file, failed);
    };
    // Removing a file that does not exist gives false, so the shorter name is tried next. One call
    // deletes at most one copy.
    return drop(name) || drop(WithoutScreenWidth(name));
}
