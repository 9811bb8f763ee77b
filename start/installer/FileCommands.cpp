/*
 * Carries out the installer's steps on files: it saves the login servers, turns old watch lists
 * into XML, and makes, moves or deletes a user's copies of built-in files. The commands take their
 * folders from the configuration and return nothing. What fails is written to the log, so that the
 * caller can go on with the next command. The commands for system files set the path of the
 * resource module before they use it.
 */
#include "start/installer/FileCommands.h"

#include "app/settings/AppIni.h"
#include "app/settings/Config.h"
#include "app/settings/VersionInfo.h"
#include "modules/lists/RcFile.h"
#include "modules/log/Log.h"
#include "modules/utility/Cipher.h"
#include "modules/utility/FileUtil.h"
#include "modules/xml/XmlDoc.h"
#include "platform/core/Calendar.h"
#include "platform/resources/Resources.h"
#include "settings/system/UserFolders.h"

namespace {

constexpr UINT IDS_SYSTEM_ERROR = 38970;  // 系統發生錯誤\n\n錯誤代碼：%s\n錯誤訊息：%s

constexpr int OLD_LISTS = 4;
constexpr std::size_t OLD_RECORD_BYTES = 56, OLD_CODE_BYTES = 10;

// Reads the symbols in a watch list of an older program. Only codes that begin with a digit are symbols of Taiwan.
std::vector<CString> ReadOldList(std::string_view bytes)
{
    // Records have a fixed size, with the code in front. A rest that is shorter than a record is
    // ignored: 120 bytes give two records, and the last 8 bytes are dropped.
    std::vector<CString> symbols;
    for (; bytes.size() >= OLD_RECORD_BYTES; bytes.remove_prefix(OLD_RECORD_BYTES)) {
        // c_str() ends the code at its first zero byte, and trailing spaces go next. "2330" filled
        // up with either becomes "2330.TW".
        const CString code = CString(std::string(bytes.substr(0, OLD_CODE_BYTES)).c_str()).TrimRight(" ");
        if (!code.empty() && std::isdigit(static_cast<unsigned char>(code.front())))
            symbols.push_back(code + ".TW");
    }
    return symbols;
}

// Returns 0 for a page that is missing, is no valid XML or has no "FileDate". UpdateSysPage leaves
// such pages alone.
int DateOfPage(const std::optional<CString>& text)
{
    CXmlDoc page;
    return text && page.LoadString(*text) ? page.GetRoot().attribute("FileDate").as_int() : 0;
}

// Returns the date of the built-in pages. They have none of their own, so it is that of the file that holds them.
int DateOfBuiltInPages()
{
    std::error_code error;
    const auto time = std::filesystem::last_write_time(ProgramFolder() / "resources/velVersion.zh-TW.res", error);
    const auto seconds =
        std::chrono::duration_cast<std::chrono::seconds>(std::chrono::file_clock::to_sys(time).time_since_epoch());
    // After an error the date is 0, which is below any date that UpdateSysPage compares it with,
    // so no page is deleted.
    return error ? 0 : CTime(seconds.count()).GetDate();
}

void LogFailure(const char* command, const Result<>& done)
{
    if (!done)
        MainLog().Error("{}: {}", command, done.error().detail);
}

}  // namespace

void BackUpLogin(cstr)
{
    const CRegConfig store("Machine\\Vels");
    const CXmlDoc document("VelsInfo");
    pugi::xml_node root = document.GetRoot();
    for (cstr name : store.GetNames("")) {
        CString value = store.Load("", name, "");
        // Values of attributes lose the signs that separate their parts: "a=1&b=2" is saved as
        // "a:1_b:2".
        if (name.Contains("Attribute")) {
            value.Replace('=', ':');
            value.Replace('&', '_');
        }
        root.append_attribute(name.c_str()) = value.c_str();
    }
    // Without stored values no file is written, so an earlier "Login.xml" stays.
    if (!root.attributes().empty())
        LogFailure("BackUpLogin", document.SaveFile(GetConfig().GetInstallFolder() / "Login.xml"));
}

void TransUserList(cstr)
{
    const Path target = GetConfig().GetUserDataFolder();
    const Path source = GetAppIni().oldProgramFolder.c_str();
    // The file with "Added_" in its name stops the command, so that lists are not offered a second
    // time.
    if (source.empty() || FileExists(target / "Added_OldHVMList.xml"))
        return;
    const CXmlDoc document("WuzelUserList");
    // `number` counts the old files and `index` the lists that have symbols. If only files 0 and 2
    // have some, their lists get the indexes 0 and 1.
    for (int number = 0, index = 0; number < OLD_LISTS; ++number) {
        const auto bytes = ReadFile(source / "config/elf" / fmt::format("Selfboard{}.cfg", number));
        const std::vector<CString> symbols = bytes ? ReadOldList(*bytes) : std::vector<CString>();
        if (symbols.empty())
            continue;
        pugi::xml_node list = document.GetRoot().append_child("List");
        list.append_attribute("Index") = index++;
        list.append_attribute("IDs") = Join(symbols, ",").c_str();
    }
    LogFailure("TransUserList", document.SaveFile(target / "OldHVMList.xml"));
}

void MoveRWDLLs(cstr)
{
    velRCSetPath(GetConfig().GetUserDataFolder(), GetConfig().GetRegion());
    LogFailure("MoveRWDLLs", velRcMakeStore());
}

void CopyDefToUser(cstr)
{
    const CString stored = GetUserReg().Load("Settings", "UserIDFull", "");
    const std::optional<std::string> user = Base64Dec(stored);
    // An existing "SysParam.xml" is left as it is, and without a stored ID there is no user to
    // make a folder for.
    if (FileExists(GetConfig().GetUserDataFolder() / "SysParam.xml") || stored.empty())
        return;
    // The decoded ID becomes the name of a folder, so it must be a plain name. An ID that can't be
    // decoded ends in the same error.
    if (user && IsPlainFileName(*user))
        LogFailure("CopyDefToUser", BeginOwnFolder(*user));
    else
        MainLog().Error("CopyDefToUser: the user's ID is no name of a folder");
}

void UpdateSysPage(cstr)
{
    velRCSetPath(GetConfig().GetUserDataFolder(), GetConfig().GetRegion());
    const int builtIn = DateOfBuiltInPages();
    for (cstr name : velRcGetRWFileArr()) {
        const int own = DateOfPage(velRcLoadRWFile(name));
        // A copy with the same date as the built-in pages is deleted too. It stays if it has no
        // date, or if no built-in page could take its place.
        if (own > 0 && builtIn >= own && velRcLoadSysFile(name))
            velRcDoResetSysFileByName(name);
    }
}

void CheckComponent(cstr)
{
    CXmlDoc configuration;
    // The configuration is parsed only to see whether that works; the result is dropped. An error
    // goes to stderr for whoever ran the command, and to the log.
    if (const Result<> read = configuration.LoadString(LoadRawResource(GetVersionInfo().menuConfigFile)); !read) {
        fmt::print(stderr, "{}\n", Format(LoadString(IDS_SYSTEM_ERROR), "C001", read.error().detail));
        MainLog().Error("CheckComponent: {}(C001)", read.error().detail);
    }
}
