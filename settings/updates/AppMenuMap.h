#pragma once

#include "app/settings/Config.h"
#include "web/download/HttpDownload.h"

struct CAppHistRec {
    CString date, version;
};

// The place to which an installer is downloaded: its name tells component, language and version. Nothing when the
// folder cannot be made.
std::optional<Path> GetDownloadPath(const DownloadRecord& record);

struct RegisteredProgram {
    CString name, executable, version, language, configFile;
};

// Enters a program into the list, or its new version; the one before goes into its history.
void RegisterProgram(cstr key, const RegisteredProgram& program);
bool RegisterComponent(cstr key);  // false: `key` does not lie among the components

// A program of the same family that is registered on this machine, and the state of its update.
class CAppMenuItem {
public:
    bool Launch(const std::vector<CString>& arguments = {}) const;

    // Forgets the update, with what there is of its file.
    void ResetDownload();
    void SetDownload(cstr version, cstr language, cstr address);

    CString name, key;
    Path executable;
    UINT commandId = 0;
    CString version, language, installDate;
    CString configFile;  // a name in the configuration folder
    std::vector<CAppHistRec> history;
    DownloadRecord download;
};

// CAppMenuMap: the registered programs, by the command that starts them. This program is one of them.
class CAppMenuMap {
public:
    static constexpr UINT FIRST_COMMAND = 1900, LAST_COMMAND = 1909;

    bool LoadFromRegistry(const CRegConfig& list);
    // Takes up downloads of an earlier run, broken off or complete. True when there was one.
    bool LoadDownloads();

    const std::vector<std::unique_ptr<CAppMenuItem>>& Items() const { return m_items; }  // downloads keep a pointer
    CAppMenuItem* FindByKey(cstr key) const;
    CAppMenuItem* FindByCommand(UINT id) const;
    CAppMenuItem* FindReadyInstaller() const;

private:
    std::vector<std::unique_ptr<CAppMenuItem>> m_items;
};
