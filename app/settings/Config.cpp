#include "app/settings/Config.h"

#include "app/settings/VersionInfo.h"
#include "modules/utility/Cipher.h"
#include "modules/utility/FileUtil.h"
#include "modules/xml/XmlDoc.h"
#include "platform/resources/Resources.h"

void CConfig::SetUserName(cstr name)
{
    // Names of shared folders, which lie beside those of the users. A user with such a name gets a folder with another
    // name.
    const auto sharedFolders = {"Data", "Favorite", "Layout", "Page", "Recent", "Sound"};
    const bool isTaken =
        std::ranges::any_of(sharedFolders, [&](const char* folder) { return EqualsNoCase(name, folder); });
    m_userName = name.empty() || (IsValidFileName(name) && !isTaken) ? name : EncryptMD5(name);
}

Path CConfig::GetUserFolder() const
{
    return m_userName.empty() ? GetUserRoot() : GetUserRoot() / m_userName.c_str();
}

Path CConfig::GetPersonFolder(cstr tradeUser) const
{
    const CString id = ToLower(tradeUser);
    return GetPersonRoot() / (IsValidFileName(id) ? id : EncryptMD5(id)).c_str();
}

Path CConfig::NewTempFileName()
{
    return GetConfigFolder() / fmt::format("{}.TMP", m_tempFileCount++);
}

void CConfig::DeleteTempFiles() const
{
    FolderDelFiles(GetConfigFolder(), "*.velp");
    FolderDelFiles(GetConfigFolder(), "*.TMP");
}

bool CConfig::LoadMenuConfig(CXmlDoc& document) const
{
    const CString& name = GetVersionInfo().menuConfigFile;
    // fromFile loads the updated file in the folder of configurations or, if there is none, the installed one.
    const auto fromFile = [&] {
        return document.LoadSettingsFile(GetConfigFolder() / name.c_str())
               || document.LoadSettingsFile(GetInstallFolder() / name.c_str());
    };
    const auto builtIn = [&] { return document.LoadString(LoadRawResource(name)).has_value(); };
    // Taiwan uses the built-in configuration only if no file can be loaded. Elsewhere it is loaded first, because the
    // file is in traditional Chinese.
    return m_region == "TW" ? fromFile() || builtIn() : builtIn() || fromFile();
}

CConfig& GetConfig()
{
    static CConfig config;
    return config;
}

CRegConfig GetUserReg()
{
    return CRegConfig(APPID);
}

CRegConfig GetFrameReg(int frameNumber)
{
    return CRegConfig(fmt::format("{}\\{}", APPID, frameNumber));
}
