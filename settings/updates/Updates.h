#pragma once

#include "platform/core/Result.h"
#include "settings/updates/AppMenuMap.h"

class CWnd;

// CUpdates: the updates that the login service offers for the registered programs, and how far each has been
// downloaded.
class CUpdates {
public:
    struct News {
        bool isListed = false;  // the update is for a program that is installed here, in whatever version
        DownloadRecord::State state = DownloadRecord::Nothing;
        CString version;
        std::vector<CString> descriptions;
    };

    CUpdates();

    const CAppMenuMap& GetMap() const { return m_map; }
    void Reload();  // reads the registered programs anew

    // Takes over what the last version check has brought.
    News CheckUpdateItems();
    // `download` is being written, and no news may change it; null: none is.
    void SetUnderWay(const DownloadRecord* download) { m_underWay = download; }

    // Checks the installer. The program is then asked to end, and starts the installer when it has. False after telling
    // the user: a refused installer is of no use, and is forgotten.
    bool InstallUpdate(DownloadRecord update, bool confirm, CWnd* parent);

private:
    CAppMenuMap m_map;
    const DownloadRecord* m_underWay = nullptr;
};

// Call this last in a run: settings are stored by then, and another run may begin. True when it is to begin now,
// because the installer has ended.
bool RunPendingUpdate();
