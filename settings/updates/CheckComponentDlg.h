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

// Reads the server's list. Leaves out components that are up to date, and entries that cannot be read.
std::vector<RequiredComponent> ReadComponentList(std::string_view xml);

// Downloads and installs components, one after the other, and closes itself. If one of them fails, the others are still
// installed.
class CCheckComponentDlg : public CDialog {
public:
    // Asks the server which components are needed, in the background. Opens the dialog only if there is something to
    // install, and calls `done` after that.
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
