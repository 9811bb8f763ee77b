#pragma once

#include "platform/core/Result.h"
#include "settings/updates/AppMenuMap.h"

class CWnd;

// CUpdates: the updates that the login service offers for the registered programs, and how far each has been
// downloaded.
class CUpdates {
public:
    struct News {
        bool isListed = false;  // true if the program for this update is installed, in any version
        DownloadRecord::State state = DownloadRecord::Nothing;
        CString version;
        std::vector<CString> descriptions;
    };

    CUpdates();

    const CAppMenuMap& GetMap() const { return m_map; }
    void Reload();  // reads the registered programs anew

    // Stores the updates that the last version check has found.
    News CheckUpdateItems();
    // Tells which download is running, so that CheckUpdateItems does not change it. Null if there is none.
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
