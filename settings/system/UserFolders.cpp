#include "settings/system/UserFolders.h"

#include "app/settings/Config.h"
#include "app/settings/SysParam.h"
#include "modules/alerts/AlertFiles.h"
#include "modules/log/Log.h"
#include "modules/utility/TextUtil.h"
#include "services/Session.h"

namespace {

namespace fs = std::filesystem;
using namespace std::chrono_literals;

constexpr const char* listsFile = "SymbolList.xml";
const CString section = "Settings", pendingSwitch = "FolderSwitch";  // "user>user>when>owner of the alerts"
const CString leftFolders = "Settings\\LeftFolders";  // of users who went back to the shared settings themselves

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
        if (entry->path() == GetConfig().GetPersonRoot())
            entry.disable_recursion_pending();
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

// What came to be there since `start`, as a copy, has been deleted or renamed where it came from.
void RemoveGone(const Path& from, const Path& to, fs::file_time_type start)
{
    std::vector<Path> gone;
    std::error_code ignored;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(to, ignored)) {
        if (entry.is_regular_file(ignored) && entry.last_write_time(ignored) >= start
            && !fs::exists(from / entry.path().lexically_relative(to), ignored))
            gone.push_back(entry.path());
    }
    for (const Path& file : gone)
        fs::remove(file, ignored);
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

// Alerts are under the name that their owner logs in with; his folder may be named by a fuller one.
Result<> CopyFilesInUse(const CConfig& from, const CConfig& to, cstr alertsOwner)
{
    const Path alertsFile = "AlertList.xml";
    const Result<std::string> alerts = ReadFile(from.GetUserDataFolder() / alertsFile),
                              present = ReadFile(to.GetUserDataFolder() / alertsFile);
    if (Result<> copied = CopyUserFolders(from, to); !copied)
        return copied;
    if (alerts && present && to.GetUserName().empty()) {
        const std::string own = AlertsOf(alertsOwner, *alerts);
        if (auto merged = WriteFileAtomically(to.GetUserDataFolder() / alertsFile,
                                              MergeAlerts(alertsOwner, own, *present).value_or(own));
            !merged)
            return merged;
    }
    // Lists as they are delivered have no file.
    if (std::error_code ignored; !fs::exists(from.GetUserDataFolder() / listsFile, ignored))
        fs::remove(to.GetUserDataFolder() / listsFile, ignored);
    return ChangeParameters(to, [&](CSysParam& parameters) {
        parameters.RelocateFolderPaths(from.GetUserFolder(), to.GetUserFolder());
        parameters.SaveSettingByAcc = !to.GetUserName().empty();
    });
}

// What belongs to a person used to lie with the settings in use, and was copied with them: the newest counts. Watch
// lists that waited there were of no more use.
void GatherPersonFolders()
{
    std::error_code ignored;
    for (const fs::directory_entry& user : fs::directory_iterator(GetConfig().GetUserRoot(), ignored)) {
        const Path persons = user.path() / "Data/Person";
        bool isGathered = true;
        for (const fs::directory_entry& file : fs::recursive_directory_iterator(persons, ignored)) {
            const Path target = GetConfig().GetPersonRoot() / file.path().lexically_relative(persons);
            if (!file.is_regular_file(ignored) || file.path().filename() == listsFile
                || fs::last_write_time(target, ignored) >= file.last_write_time(ignored))
                continue;
            std::error_code failure;
            isGathered &= MakeFolders(target.parent_path()).has_value();
            fs::rename(file.path(), target, failure);
            isGathered &= !failure;
        }
        if (isGathered)
            fs::remove_all(persons, ignored);
    }
}

}  // namespace

Result<> KeepSettingsByAccount(bool byAccount, cstr user)
{
    const CConfig& current = GetConfig();
    const CConfig target = FoldersOf(byAccount ? user : CString());
    GetUserReg().DeleteValue(section, pendingSwitch);
    if (target.GetUserFolder() != current.GetUserFolder()) {
        const fs::file_time_type start = fs::file_time_type::clock::now() - 1s;  // files are stamped by a coarser clock
        if (Result<> copied = CopyFilesInUse(current, target, GetLoginUser()); !copied)
            return copied;
        GetUserReg().Save(section, pendingSwitch,
                          fmt::format("{}>{}>{}>{}", current.GetUserName(), target.GetUserName(),
                                      start.time_since_epoch().count(), GetLoginUser()));
    }

    // The start of the program reads the choice from the shared folder.
    if (auto noted = ChangeParameters(FoldersOf({}), [&](CSysParam& shared) { shared.SaveSettingByAcc = byAccount; });
        !noted)
        return noted;
    GetSysParam().SaveSettingByAcc = byAccount;
    GetSysParam().Save();
    const CString own = FoldersOf(user).GetUserName();
    byAccount ? GetUserReg().DeleteValue(leftFolders, own) : GetUserReg().Save(leftFolders, own, "1");
    return {};
}

void FinishFolderSwitch()
{
    GatherPersonFolders();
    const std::vector<CString> noted = Split(GetUserReg().Load(section, pendingSwitch, ""), '>');
    if (noted.size() < 2)
        return;
    GetUserReg().DeleteValue(section, pendingSwitch);
    const CConfig from = FoldersOf(noted[0]), to = FoldersOf(noted[1]);
    if (const Result<> copied = CopyFilesInUse(from, to, noted.size() > 3 ? noted[3] : noted[0]); !copied)
        return MainLog().Error("FinishFolderSwitch: {}", copied.error().detail);
    const auto start = ParseNumber<fs::file_time_type::rep>(noted.size() > 2 ? noted[2] : CString());
    for (const auto folder :
         {&CConfig::GetFavoriteFolder, &CConfig::GetUserLayoutFolder, &CConfig::GetUserPageFolder}) {
        if (start)
            RemoveGone((from.*folder)(), (to.*folder)(), fs::file_time_type(fs::file_time_type::duration(*start)));
    }
}

void BeginOwnFolder(cstr user)
{
    const CConfig own = FoldersOf(user);
    std::error_code ignored;
    const bool isLeft = !GetUserReg().Load(leftFolders, own.GetUserName(), "").empty();
    // That file is there for everybody who has logged in before.
    if (user.empty() || (fs::exists(own.GetUserFolder(), ignored) && !isLeft)
        || !FileExists(own.GetPersonFolder(user) / "Cloud.ini"))
        return;
    GetUserReg().DeleteValue(leftFolders, own.GetUserName());
    if (const Result<> copied = CopyFilesInUse(FoldersOf({}), own, {}); !copied)
        MainLog().Error("BeginOwnFolder: {}", copied.error().detail);
}

Result<> CopySharedFilesTo(cstr user)
{
    return CopyUserFolders(FoldersOf({}), FoldersOf(user));
}
