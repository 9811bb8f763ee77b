#pragma once

#include "app/settings/Config.h"
#include "web/download/HttpDownload.h"

struct CAppHistRec {
    CString date, version;
};

// Returns the path to which an installer is downloaded; nullopt if the folder cannot be made.
std::optional<Path> GetDownloadPath(const DownloadRecord& record);

struct RegisteredProgram {
    CString name, executable, version, language, configFile;
};

// Enters a program of this family in the list of installed ones. If it had another version before, that goes into its
// history.
void RegisterProgram(cstr key, const RegisteredProgram& program);
bool RegisterComponent(cstr key);  // adds an installed component to the program's list; false if it is not installed

// A program of the same family that is registered on this machine, and the state of its update.
class CAppMenuItem {
public:
    bool Launch(const std::vector<CString>& arguments = {}) const;

    // Forgets the update, and deletes what was downloaded.
    void ResetDownload();
    void SetDownload(cstr version, cstr language, cstr address);

    CString name, key;
    Path executable;
    UINT commandId = 0;
    CString version, language, installDate;
    CString configFile;  // name of a file in the configuration folder
    std::vector<CAppHistRec> history;
    DownloadRecord download;
};

// CAppMenuMap: the installed programs of this family, with the menu commands that start them. This program is one of
// them.
class CAppMenuMap {
public:
    static constexpr UINT FIRST_COMMAND = 1900, LAST_COMMAND = 1909;

    bool LoadFromRegistry(const CRegConfig& list);
    // Finds downloads of an earlier run, complete or interrupted. True if there are any.
    bool LoadDownloads();

    // Pointers, since downloads refer to the items.
    const std::vector<std::unique_ptr<CAppMenuItem>>& Items() const { return m_items; }
    CAppMenuItem* FindByKey(cstr key) const;
    CAppMenuItem* FindByCommand(UINT id) const;
    CAppMenuItem* FindReadyInstaller() const;

private:
    std::vector<std::unique_ptr<CAppMenuItem>> m_items;
};
