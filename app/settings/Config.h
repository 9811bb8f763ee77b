#pragma once

#include "platform/core/Files.h"
#include "platform/settings/RegConfig.h"

class CXmlDoc;

// CConfig: the folders of the program's data. All lie below the data folder; whoever writes a file makes its folder.
class CConfig {
public:
    // Empty: the folders that all users share. A name that cannot be a folder's is made into one.
    void SetUserName(cstr name);
    const CString& GetUserName() const { return m_userName; }

    Path GetInstallFolder() const { return DataFolder(); }
    Path GetIniFile() const { return DataFolder() / "vel.ini"; }
    Path GetLogFolder() const { return DataFolder() / "Log"; }
    Path GetConfigFolder() const { return DataFolder() / "Config"; }
    Path GetSystemFolder() const { return DataFolder() / "System"; }
    Path GetSystemPageFolder() const { return GetSystemFolder() / "Page"; }

    Path GetUserRoot() const { return DataFolder() / "User"; }
    Path GetUserFolder() const;
    Path GetUserDataFolder() const { return GetUserFolder() / "Data"; }
    // Files of one login ID, whether settings are shared or not.
    Path GetPersonRoot() const { return GetUserRoot() / "Data/Person"; }
    Path GetPersonFolder(cstr tradeUser) const;
    // The folder of the last user who logged in: his watch lists and alerts. Before any login nobody's are in use.
    Path GetPersonFolder() const { return m_person.empty() ? GetUserDataFolder() : GetPersonFolder(m_person); }
    void SetPerson(cstr user) { m_person = user; }
    Path GetFavoriteFolder() const { return GetUserFolder() / "Favorite"; }
    Path GetRecentFolder() const { return GetUserFolder() / "Recent"; }
    Path GetUserLayoutFolder() const { return GetUserFolder() / "Layout"; }
    Path GetUserPageFolder() const { return GetUserFolder() / "Page"; }
    Path GetUserSoundFolder() const { return GetUserFolder() / "Sound"; }
    Path GetModeDefaultsFile() const { return GetUserDataFolder() / "def.xml"; }

    Path NewTempFileName();
    void DeleteTempFiles() const;

    // Menus and page addresses: from a file in the data folder, or the built-in ones.
    bool LoadMenuConfig(CXmlDoc& document) const;

    // "TW" or "CN", as the language of the resources.
    const CString& GetRegion() const { return m_region; }
    void SetRegion(cstr region) { m_region = region; }

private:
    CString m_userName;
    CString m_person;
    CString m_region = "TW";
    int m_tempFileCount = 0;
};

CConfig& GetConfig();

// Keys of the settings store: the program's, and that of one main frame.
CRegConfig GetUserReg();
CRegConfig GetFrameReg(int frameNumber);
