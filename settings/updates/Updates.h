#pragma once

#include "platform/core/Result.h"
#include "settings/updates/AppMenuMap.h"

class CWnd;

// CUpdates: the updates that the login service offers for the registered programs, and how far each has been
// downloaded.
class CUpdates {
public:
    struct News {
        bool isListed = false;  // true: there is an update for a program that is installed here
        DownloadRecord::State state = DownloadRecord::Nothing;
        CString version;
        std::vector<CString> descriptions;
    };

    CUpdates();

    const CAppMenuMap& GetMap() const { return m_map; }
    void Reload();  // reads the registered programs anew

    // Compares the installed programs with the updates that the login service offers. Returns what is new.
    News CheckUpdateItems();
    // Call this when a download starts, and with null when it ends: CheckUpdateItems leaves the running download alone.
    void SetUnderWay(const DownloadRecord* download) { m_underWay = download; }

    // InstallUpdate checks the installer, and asks the program to end. RunPendingUpdate then starts the installer.
    // False: the installer is missing or not valid. The user has been told, and the download is deleted.
    bool InstallUpdate(DownloadRecord update, bool confirm, CWnd* parent);

private:
    CAppMenuMap m_map;
    const DownloadRecord* m_underWay = nullptr;
};

// Starts the installer that InstallUpdate has checked. Call this at the very end, when all settings are saved. Returns
// true if the program must now be started again.
bool RunPendingUpdate();
