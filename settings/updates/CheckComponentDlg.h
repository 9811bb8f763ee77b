#pragma once

#include "platform/core/Files.h"
#include "platform/dialogs/Dialog.h"

#include <thread>

// A component that the content server wants this client to have, and that is missing or too old.
struct RequiredComponent {
    CString name, key, version, address;
    std::vector<CString> arguments;
    bool isInstalledAtOnce = false;
    CString installedVersion;
    Path uninstaller;  // uninstaller of an older version; may be empty
};

// Reads the server's list. Leaves out what is up to date or can't be understood.
std::vector<RequiredComponent> ReadComponentList(std::string_view xml);

// Fetches and installs components one after the other, and closes itself. A failure ends that component only.
class CCheckComponentDlg : public CDialog {
public:
    // Asks the server in the background. The dialog comes up only when something is to be done; `done` is called then.
    static void CheckInBackground(CWnd& owner, std::function<void()> done);

    CCheckComponentDlg(std::vector<RequiredComponent> components, CWnd* owner);

protected:
    BOOL OnInitDialog() override;
    void OnOK() override {}
    void OnCancel() override;

private:
    void Work(const std::stop_token& stop, HWND window);
    void ShowStatus(cstr line);

    const std::vector<RequiredComponent> m_components;
    std::atomic<bool> m_isInstalling = false;
    std::jthread m_worker;
};
