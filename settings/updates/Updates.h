#pragma once

#include "platform/core/Result.h"
#include "settings/updates/AppMenuMap.h"

class CWnd;

// CUpdates: the updates that the login service offers for the registered programs, and how far each has been
// downloaded.
class CUpdates {
public:
    struct News {
        bool isListed = false;  // for a program that is here, in whatever version
        DownloadRecord::State state = DownloadRecord::Nothing;
        CString version;
        std::vector<CString> descriptions;
    };

    CUpdates();

    const CAppMenuMap& GetMap() const { return m_map; }
    void Reload();  // the registered programs

    // Takes over what the last version check has brought.
    News CheckUpdateItems();
    // The file of this one is being written, so that no news may touch it; null: of none.
    void SetUnderWay(const DownloadRecord* download) { m_underWay = download; }

    // Checks the installer; the program is then asked to end, and starts it when it has. False after telling the user:
    // what is refused can be of no use, and is forgotten.
    bool InstallUpdate(DownloadRecord update, bool confirm, CWnd* parent);

private:
    CAppMenuMap m_map;
    const DownloadRecord* m_underWay = nullptr;
};

// The last thing that a run does: settings are stored, and another run may begin. True when it is to begin now, for the
// installer has ended.
bool RunPendingUpdate();
