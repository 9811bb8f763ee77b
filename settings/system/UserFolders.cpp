#include "settings/system/UserFolders.h"

#include "app/settings/Config.h"
#include "app/settings/SysParam.h"
#include "modules/log/Log.h"
#include "modules/utility/TextUtil.h"

namespace {

namespace fs = std::filesystem;

const CString section = "Settings", pendingSwitch = "FolderSwitch";  // "user>user"

CConfig FoldersOf(cstr user)
{
    CConfig folders;
    folders.SetUserName(user);
    return folders;
}

Result<> CopyTree(const Path& from, const Path& to)
{
    std::error_code error;
    if (!fs::exists(from, error))
        return {};
    for (fs::recursive_directory_iterator entry(from, error), end; !error && entry != end; entry.increment(error)) {
        if (!fs::is_regular_file(entry->symlink_status(error)))
            continue;
        const auto bytes = ReadFile(entry->path());
        if (!bytes)
            return bytes.error();
        if (auto written = WriteFileAtomically(to / entry->path().lexically_relative(from), *bytes); !written)
            return written;
    }
    return error ? Error{0, fmt::format("{}: {}", from.string(), error.message())} : Result<>();
}

Result<> CopyUserFolders(const CConfig& from, const CConfig& to)
{
    for (const auto folder : {&CConfig::GetFavoriteFolder, &CConfig::GetUserLayoutFolder, &CConfig::GetUserPageFolder,
                              &CConfig::GetRecentFolder, &CConfig::GetUserSoundFolder, &CConfig::GetUserDataFolder}) {
        if (auto copied = CopyTree((from.*folder)(), (to.*folder)()); !copied)
            return copied;
    }
    return {};
}

Result<> ChangeParameters(const CConfig& folders, const std::function<void(CSysParam&)>& change)
{
    CSysParam parameters;
    parameters.Load(folders.GetUserDataFolder());
    change(parameters);
    return parameters.Save() ? Result<>() : Error{0, parameters.GetFolder().string()};
}

Result<> CopyFilesInUse(const CConfig& from, const CConfig& to)
{
    if (Result<> copied = CopyUserFolders(from, to); !copied)
        return copied;
    return ChangeParameters(to, [&](CSysParam& parameters) {
        parameters.RelocateFolderPaths(from.GetUserFolder(), to.GetUserFolder());
        parameters.SaveSettingByAcc = !to.GetUserName().empty();
    });
}

}  // namespace

Result<> KeepSettingsByAccount(bool byAccount, cstr user)
{
    const CConfig& current = GetConfig();
    const CConfig target = FoldersOf(byAccount ? user : CString());
    GetUserReg().DeleteValue(section, pendingSwitch);
    if (target.GetUserFolder() != current.GetUserFolder()) {
        if (Result<> copied = CopyFilesInUse(current, target); !copied)
            return copied;
        GetUserReg().Save(section, pendingSwitch, CString(current.GetUserName() + '>' + target.GetUserName()));
    }

    // The start of the program reads the choice from the shared folder.
    if (auto noted = ChangeParameters(FoldersOf({}), [&](CSysParam& shared) { shared.SaveSettingByAcc = byAccount; });
        !noted)
        return noted;
    GetSysParam().SaveSettingByAcc = byAccount;
    GetSysParam().Save();
    return {};
}

void FinishFolderSwitch()
{
    const CString users = GetUserReg().Load(section, pendingSwitch, "");
    if (users.empty())
        return;
    GetUserReg().DeleteValue(section, pendingSwitch);
    if (const Result<> copied =
            CopyFilesInUse(FoldersOf(GetSubstringBefore(users, ">")), FoldersOf(GetSubstringAfter(users, ">")));
        !copied)
        MainLog().Error("FinishFolderSwitch: {}", copied.error().detail);
}

Result<> CopySharedFilesTo(cstr user)
{
    return CopyUserFolders(FoldersOf({}), FoldersOf(user));
}
