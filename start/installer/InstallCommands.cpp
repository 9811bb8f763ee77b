/*
 * Turns words from the command line into changes of the stored settings. TakeInstallOption cuts
 * one command after another from the arguments, and RunInstallCommands opens what they need and
 * has ProcessInstallCommands call the function that the table `commands` gives for each word.
 * Settings for all users go through Machine(), while some commands also write or prefer the user's
 * own. The changes are flushed once, at the end, and that decides the exit code.
 */
#include "start/installer/InstallCommands.h"

#include "app/settings/AppIni.h"
#include "app/settings/Config.h"
#include "app/settings/VersionInfo.h"
#include "modules/log/Log.h"
#include "platform/resources/Resources.h"
#include "settings/updates/AppMenuMap.h"
#include "settings/updates/Components.h"
#include "start/MachineLog.h"
#include "start/installer/FileCommands.h"

namespace {

// Machine returns the section with the settings for all users of the machine. MoveToUser moves parts of it to a user's
// own settings.
const CRegConfig& Machine()
{
    // Opened at the first call and then shared by all commands.
    static const CRegConfig machine("Machine");
    return machine;
}

// Names the section in the user's settings. MoveToUser puts "Machine\" in front of it to get the
// machine's section.
const CString historyOfProgram = "AppList\\" + APPID + "\\History";

constexpr const char* usage = "* Error *\nUsage: velc.exe /SetVels <VelsIP> or /SetUser <UserID>";
constexpr int connectionsPerServer = 12, keepAliveMs = 120'000;

// A stored value wins over a new one, and an empty new value is not stored.
void SaveIfEmpty(cstr name, cstr value)
{
    if (!value.empty() && Machine().Load("Vels", name, "").empty())
        Machine().Save("Vels", name, value);
}

// Moves the settings that an older installer has left in a section of its own into the machine's section.
void MoveStagingKey()
{
    const CRegConfig staging("Machine\\VELC");
    // The copy must come before the deletion, which removes the only other place that has these
    // values.
    staging.CopyTo(Machine());
    staging.DeleteSection("");
}

// Moves a section from the machine's settings to the user's, unless the user has values there already.
void MoveToUser(cstr machineSection, const CRegConfig& target)
{
    const CRegConfig source("Machine\\" + machineSection);
    // If the user has values, nothing is copied and the machine's section stays too.
    if (!target.IsEmpty())
        return;
    source.CopyTo(target);
    source.DeleteSection("");
}

void Install(cstr files)
{
    // The name of the folder that holds the file is the component's key. The folder must also be
    // the very one that belongs to this key, so a folder of the same name elsewhere is not
    // registered.
    for (cstr file : Split(files, ',', EmptyParts::Skip)) {
        MainLog().Info("Make application registry information {}", file);
        const Path folder = Path(file.c_str()).parent_path();
        const CString key = folder.filename().string();
        if (folder != InstalledComponent::FolderOf(key) || !RegisterComponent(key))
            MainLog().Error("{} is no installed component", file);
    }
    // Written once after the loop, even if some of the files were refused.
    WriteAppList();
}

void SetVels(cstr server)
{
    if (server.empty()) {
        fmt::print("{}\n", usage);
        return;
    }
    Machine().Save("Vels", "Primary", server);
    // Clears the backup, so that one from an earlier set-up is not kept beside the new primary
    // server.
    Machine().Save("Vels", "Backup", "");
}

void GetVels(cstr)
{
    const auto shown = [](const char* name) { return Machine().Load("Vels", name, "UnDefined"); };
    fmt::print("ServerIP:\t\t\nPrimary\t- {}\nBackup\t- {}\n", shown("Primary"), shown("Backup"));
}

void SetUser(cstr user)
{
    // Stored in both places, because GetUser prefers the user's own value to the machine's.
    Machine().Save("Vels", "UserAuto", user);
    GetUserReg().Save("Vels", "UserAuto", user);
}

void GetUser(cstr)
{
    const CString own = GetUserReg().Load("Vels", "UserAuto", "");
    // An empty value of the user's own counts as none. The machine's value is shown then, or
    // "UnDefined" if that is missing too.
    fmt::print("UseID:\t\t\n{}\n", own.empty() ? Machine().Load("Vels", "UserAuto", "UnDefined") : own);
}

// Stores the names of the login servers and their attributes. `values` are "primary,backup,attribute1,attribute2". Only
// settings that are still empty get a value.
void Commit(cstr values)
{
    // Comes first, so that SaveIfEmpty sees the moved settings and does not replace them.
    MoveStagingKey();
    // Starts at -1 because two names come before the attributes: "a,b,c,d" gives Primary a, Backup
    // b, Attribute1 c and Attribute2 d.
    for (int index = -1; cstr value : Split(values, ',')) {
        SaveIfEmpty(index == -1  ? CString("Primary")
                    : index == 0 ? "Backup"
                                 : fmt::format("Attribute{}", index),
                    value);
        ++index;
    }
}

// Stores the names of several login servers. `values` are "server,server,attribute?backup:count".
void SetMultiVels(cstr values)
{
    // Done even if no values are given.
    MoveStagingKey();
    if (values.empty())
        return;
    const std::vector<CString> halves = Split(values, ':');
    // The count is all that follows the first colon. "s1,s2,x?b:2" gives the servers s1, s2 and x,
    // the backup b and the count 2. So s1 becomes Primary, s2 Primary1 and x Attribute1.
    const CString count = values.Mid(halves[0].GetLength() + 1);
    const std::vector<CString> parts = Split(halves[0], '?');
    const std::vector<CString> servers = Split(parts.empty() ? CString() : parts[0], ',');
    // Takes all that follows the first question mark, even if there are more of them.
    const CString backup = parts.size() > 1 ? halves[0].Mid(parts[0].GetLength() + 1) : CString();

    Machine().Save("Vels", "PrimaryServerCnt", count);
    const int known = static_cast<int>(servers.size());
    // A count of zero or less makes all names primary servers, and one that is too large is cut: 5
    // with three names gives 3.
    const int primaries = ToInt(count) > 0 ? std::min(ToInt(count), known) : known;
    for (int index = 0; index < known; ++index) {
        // Primary servers replace what is stored, whereas attributes only fill gaps.
        if (index < primaries)
            Machine().Save("Vels", index == 0 ? CString("Primary") : CString(fmt::format("Primary{}", index)),
                           servers[index]);
        else
            SaveIfEmpty(fmt::format("Attribute{}", index - 1), servers[index]);
    }
    // Without a backup in `values` the stored one stays, unlike in SetVels.
    if (!backup.empty())
        Machine().Save("Vels", "Backup", backup);
}

void SetEnableSelHost(cstr value)
{
    // An empty value leaves the setting as it was, rather than storing 0.
    if (!value.empty())
        Machine().Save("Vels", "EnableSelectHost", ToInt(value));
}

void SetConnLimit(cstr)
{
    const CRegConfig web("Internet Settings");
    // Windows has two limits, one for servers that speak HTTP 1.0 and one for HTTP 1.1, so both
    // are set.
    web.Save("", "MaxConnectionsPer1_0Server", connectionsPerServer);
    web.Save("", "MaxConnectionsPerServer", connectionsPerServer);
}

void SetTimeOut(cstr)
{
    CRegConfig("Internet Settings").Save("", "KeepAliveTimeout", keepAliveMs);
}

void SetApPath(cstr)
{
    GetUserReg().Save("Setting", "ApPath", (ProgramFolder() / GetVersionInfo().executable.c_str()).string());
}

void CopyReg(cstr)
{
    MoveToUser("Settings", CRegConfig(APPID + "\\Settings"));
}

void CopyVerHist(cstr)
{
    MoveToUser(historyOfProgram, CRegConfig(historyOfProgram));
}

void AddPrevVerToHist(cstr)
{
    const CRegConfig entry("Machine\\AppList\\" + APPID);
    std::vector<CString> values;
    for (const char* name : {"InstallDate", "Version", "Lang"})
        values.push_back(entry.Load("", name, ""));
    // The user's own entry, as opposed to the machine's in `entry`. If it has any values, no
    // history is added.
    const bool hasOwnEntry = !CRegConfig("AppList\\" + APPID).GetNames("").empty();
    // All three values must be there. The new name follows from the number of entries: with Hist0
    // and Hist1 stored, the next is Hist2.
    if (std::ranges::count(values, "") == 0 && !hasOwnEntry)
        entry.Save("History", fmt::format("Hist{}", entry.GetNames("History").size()), Join(values, ","));
}

// For words that are accepted but change nothing. ProcessInstallCommands has already logged the
// word when it calls this.
void LogOnly(cstr) {}

// `takesValue` decides whether TakeInstallOption may use up the argument after the word.
struct InstallCommand {
    const char* word;
    bool takesValue;
    void (*run)(cstr value);
};

// Words are compared as a whole and without regard to case, and the first match is taken. Two
// entries must therefore not differ in case only.
constexpr InstallCommand commands[] = {
    {"Install", true, Install},
    {"Uninstall", false, LogOnly},
    {"SetVels", true, SetVels},
    {"SetUser", true, SetUser},
    {"GetUser", false, GetUser},
    {"GetVels", false, GetVels},
    {"Rollback", false, LogOnly},
    {"Commit", true, Commit},
    {"SetConnLimit", false, SetConnLimit},
    {"SetEnableSelHost", true, SetEnableSelHost},
    {"SetMultiVels", true, SetMultiVels},
    {"CopyReg", false, CopyReg},
    {"CopyVerHist", false, CopyVerHist},
    {"AddPrevVerToHist", false, AddPrevVerToHist},
    {"SetTimeOut", false, SetTimeOut},
    {"SetApPath", false, SetApPath},
    {"UpdateSysPage", false, UpdateSysPage},
    {"TransUserList", false, TransUserList},
    {"CheckComponent", false, CheckComponent},
    {"BackUpLogin", false, BackUpLogin},
    {"MoveRWDLLs", false, MoveRWDLLs},
    {"CopyDefToUser", false, CopyDefToUser},
    {"CopyDefFilesToUser", false, LogOnly},
};

// Accepts "/SetUser" and "-setuser", but not "SetUser" without a sign in front. The result points
// into the table, so it stays valid.
const InstallCommand* FindCommand(cstr argument)
{
    if (!argument.starts_with('/') && !argument.starts_with('-'))
        return nullptr;
    const auto* const found = std::ranges::find_if(
        commands, [&](const InstallCommand& command) { return EqualsNoCase(argument.Mid(1), command.word); });
    return found == std::end(commands) ? nullptr : found;
}

}  // namespace

std::optional<InstallOption> TakeInstallOption(std::span<const char* const>& arguments)
{
    const InstallCommand* const command = arguments.empty() ? nullptr : FindCommand(arguments.front());
    if (!command)
        return std::nullopt;
    InstallOption option{command->word, {}};
    // Only a known command is removed; otherwise the caller's arguments stay untouched. "/SetUser
    // demo /GetUser" loses two arguments here, while "/SetUser /GetUser" loses one and leaves the
    // value empty.
    arguments = arguments.subspan(1);
    // The next argument is the value, unless it is another command. A value may begin with "/", as paths do.
    if (command->takesValue && !arguments.empty() && !FindCommand(arguments.front())) {
        option.value = arguments.front();
        arguments = arguments.subspan(1);
    }
    return option;
}

// Runs the commands in their order. Their values are not logged, because they name servers and users.
void ProcessInstallCommands(const std::vector<InstallOption>& options)
{
    for (const InstallOption& option : options) {
        // Logged before the command runs, so the log shows which one a later error belongs to. The
        // option holds the word without its sign, which FindCommand needs and so gets back below.
        MainLog().Info("--Velc Cmd: {}--", option.word);
        if (const InstallCommand* const command = FindCommand("/" + option.word))
            command->run(option.value);
    }
}

int RunInstallCommands(const std::vector<InstallOption>& options)
{
    // The settings come first, because they hold the level of the log. The log is not open yet
    // when the resources are loaded, so an error there goes to stderr.
    GetAppIni() = AppIni::Read(GetConfig().GetIniFile());
    if (CString error; !LoadResourceModule(Language::TraditionalChinese, error)) {
        fmt::print(stderr, "{}\n", error);
        return EXIT_FAILURE;
    }
    VELLogInit(GetConfig().GetLogFolder(), GetAppIni().logLevel);
    ProcessInstallCommands(options);
    // Flushed after the last command and while the log is still open. Errors of single commands do
    // not change the exit code, but a failed flush does.
    const bool isSaved = CRegConfig::Flush();
    VELLogFini();
    return isSaved ? EXIT_SUCCESS : EXIT_FAILURE;
}
