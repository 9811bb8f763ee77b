#pragma once

#include "modules/common/SingleDBChecker.h"
#include "platform/dialogs/Dialog.h"
#include "platform/windows/MessageLoop.h"

class CPaneFrame;

// Stands over a page while the user clicks the panes that are to follow each other. Meanwhile the main window takes no
// other input. It cannot be cancelled.
class CSyncDlg : public CDialog {
public:
    std::function<void(CPaneFrame&)> m_onPaneClicked;
    std::function<void()> m_onDone;

    bool Open(CWnd& page);
    void Finish();
    bool IsOpen() const { return m_hook.has_value(); }

protected:
    void OnOK() override { Finish(); }
    void OnCancel() override { Finish(); }

private:
    bool FilterInput(const MSG& message);

    HWND m_hwndPage;
    std::optional<CSingleDBChecker> m_guard;
    std::optional<CMessageHook> m_hook;
};
