#pragma once

#include "platform/core/Files.h"
#include "platform/settings/RegConfig.h"

class CXmlDoc;

// CConfig: the folders with the program's data, all below the data folder. They need not exist: make the folder before
// writing a file.
class CConfig {
public:
    // Chooses the folders of this user. An empty name stands for the folders that all users share. If a name cannot be
    // used for a folder, its digest is used.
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
    // Returns the folder in which each login ID has a folder of its own, whether its user shares the settings or not.
    Path GetPersonRoot() const { return GetUserRoot() / "Data/Person"; }
    Path GetPersonFolder(cstr tradeUser) const;
    // Returns the folder with the watch lists and alerts of the user who logged in last. Before the first login,
    // returns GetUserDataFolder.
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

    // Loads menus and page addresses from a file in the data folder, or the built-in ones.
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

// GetUserReg is the program's part of the settings store, GetFrameReg that of one main frame.
CRegConfig GetUserReg();
CRegConfig GetFrameReg(int frameNumber);
