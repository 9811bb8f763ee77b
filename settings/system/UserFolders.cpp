#include "settings/system/UserFolders.h"

#include "app/settings/Config.h"
#include "app/settings/SysParam.h"
#include "modules/alerts/AlertFiles.h"
#include "modules/utility/TextUtil.h"
#include "platform/core/ScopeExit.h"
#include "platform/settings/FileProblems.h"
#include "platform/settings/IniFile.h"
#include "services/Session.h"

namespace {

namespace fs = std::filesystem;

const CString settings = "Settings", choiceForAll = "ByAccount", choices = settings + "\\" + choiceForAll;

CConfig FoldersOf(cstr user)
{
    CConfig folders;
    folders.SetUserName(user);
    return folders;
}

// Returns the file that says whether the user has his own folder. It is separate from the settings store, since he must
// find his pages even if that is damaged.
Path ChoiceFileOf(cstr user)
{
    return GetConfig().GetPersonFolder(user) / "Folder.ini";
}

void SaveChoice(bool byAccount, cstr user)
{
    WriteFileOrReport(ChoiceFileOf(user), fmt::format("[{}]\n{}={:d}\n", settings, choiceForAll, byAccount));
}

bool KeepsOwnSettings(cstr user)
{
    const int forAll = GetUserReg().Load(settings, choiceForAll, 0);
    const int former = GetUserReg().Load(choices, FoldersOf(user).GetUserName(), forAll);
    return CIniFile(ReadFile(ChoiceFileOf(user)).value_or({})).GetInt(settings, choiceForAll, former) != 0;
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

// Copies the user's watch lists and alerts from the settings, where older versions kept them, into his own folder. If
// several users shared the settings, the watch lists there belong to the last of them.
void BringPersonalFiles(cstr user, const CConfig& folders)
{
    const Path person = folders.GetPersonFolder(user), data = folders.GetUserDataFolder();
    const Path lists = person / "SymbolList.xml", stateFile = person / "Cloud.ini";
    const CString listSection = "1", alertSection = "4", isSynced = "Sync";
    CIniFile state(ReadFile(stateFile).value_or({}));
    if (state.Find(alertSection, isSynced) || FileExists(person / "AlertList.xml"))
        return;
    const bool isOwn = !folders.GetUserName().empty();
    if (isOwn)
        std::ignore = CopyTree(data / "Person" / person.filename(), person);
    std::ignore = CopyTree(folders.GetUserFolder() / "CloudHistory", person / "CloudHistory");

    CIniFile former(ReadFile(data / "Cloud.ini").value_or({}));
    const bool wasLast = EqualsNoCase(former.GetString("User", "Name", user), user);
    std::error_code ignored;
    if (const auto present = ReadFile(data / lists.filename()); present && wasLast && (isOwn || !FileExists(lists)))
        WriteFileOrReport(lists, *present);
    else if (fs::file_size(lists, ignored) == 0)  // in older versions an empty file stood for the program's lists
        fs::remove(lists, ignored);

    for (const int day : ListAlertHistoryDays(data)) {
        for (const KeloSymbolAlertCenterDataItem& alert : LoadAlertHistory(data, day, GetLoginUser()))
            AppendToAlertHistory(person, day, alert);
    }
    std::vector<AlertDefinition> alerts = LoadAlertList(data);
    std::erase_if(alerts, [](const AlertDefinition& alert) {
        return !alert.user.empty() && !EqualsNoCase(alert.user, GetLoginUser());
    });
    SaveAlertList(person, alerts);

    for (cstr section : {listSection, alertSection}) {
        const CString noted = section + (wasLast ? "" : "-" + person.filename().string());
        state.GetSections().try_emplace(section, former.GetSections()[noted]);
    }
    state.GetSections()[alertSection].try_emplace(isSynced, "1");
    WriteFileOrReport(stateFile, state.ToText());  // written last: if this file exists, all others were copied
}

}  // namespace

void KeepSettingsByAccount(bool byAccount, cstr user)
{
    SaveChoice(byAccount, user);
    GetSysParam().SaveSettingByAcc = byAccount;
    GetSysParam().Save();
}

Result<> UseFoldersOf(cstr user, const std::function<void()>& keepPages)
{
    // In older versions one choice held for all users. It becomes the default for those who have not chosen yet.
    if (!GetUserReg().Has(settings, choiceForAll))
        GetUserReg().Save(settings, choiceForAll, GetSysParam().SaveSettingByAcc);
    const bool isOwn = KeepsOwnSettings(user);
    if (!FileExists(ChoiceFileOf(user)))
        SaveChoice(isOwn, user);
    const Path former = GetConfig().GetUserFolder();
    const CConfig shared = FoldersOf({}), chosen = isOwn ? FoldersOf(user) : shared;
    const bool isAnother = shared.GetPersonFolder(user) != GetConfig().GetPersonFolder();
    if (isAnother)
        keepPages();
    std::error_code ignored;
    // In older versions the files were moved only at the login after the user had changed the folder. Until then
    // "FolderSwitch" names the folder in which they are.
    const std::vector<CString> noted = Split(GetUserReg().Load(settings, "FolderSwitch", ""), '>');
    const bool hadJustChosen = noted.size() > 3 && EqualsNoCase(noted[3], GetLoginUser());
    const CConfig inUse = fs::exists(chosen.GetUserFolder(), ignored) ? chosen : shared;
    BringPersonalFiles(user, hadJustChosen ? FoldersOf(noted[0]) : inUse);
    const Result<> begun = BeginOwnFolder(user);

    GetConfig().SetPerson(user);
    GetConfig().SetUserName(begun ? chosen.GetUserName() : CString());
    if (GetConfig().GetUserFolder() != former) {
        if (!isAnother)
            keepPages();
        GetSysParam().Load(GetConfig().GetUserDataFolder());
    }
    GetSysParam().SaveSettingByAcc = isOwn;
    if (!begun)
        KeepSettingsByAccount(false, user);
    return begun;
}

// Copies the shared folder for the user. The copy is called ".unfinished" until it is complete, and then gets the
// user's name.
Result<> BeginOwnFolder(cstr user)
{
    const CConfig shared = FoldersOf({}), own = FoldersOf(user), unfinished = FoldersOf(".unfinished");
    std::error_code failure;
    if (!KeepsOwnSettings(user) || fs::exists(own.GetUserFolder(), failure))
        return {};
    const auto removeRests = [&] { fs::remove_all(unfinished.GetUserFolder(), failure); };
    removeRests();
    const ScopeExit afterFailure(removeRests);
    for (const auto folder : {&CConfig::GetFavoriteFolder, &CConfig::GetUserLayoutFolder, &CConfig::GetUserPageFolder,
                              &CConfig::GetRecentFolder, &CConfig::GetUserSoundFolder, &CConfig::GetUserDataFolder}) {
        if (auto copied = CopyTree((shared.*folder)(), (unfinished.*folder)()); !copied)
            return copied;
    }
    CSysParam parameters;
    parameters.Load(unfinished.GetUserDataFolder(), shared.GetUserFolder());
    parameters.SaveSettingByAcc = true;
    if (!parameters.Save())
        return Error{0, parameters.GetFolder().string()};
    fs::rename(unfinished.GetUserFolder(), own.GetUserFolder(), failure);
    return failure ? Error{0, fmt::format("{}: {}", own.GetUserFolder().string(), failure.message())} : Result<>();
}
