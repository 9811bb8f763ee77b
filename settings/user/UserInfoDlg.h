#pragma once

#include "settings/updates/UserVerDlg.h"
#include "settings/user/UserAuthDlg.h"
#include "settings/user/UserUpDlg.h"

// "使用者詳情": pages with the user's rights, the installed programs and their updates. Modeless. Closing only hides
// the dialog, so that a download goes on.
class CUserInfoDlg : public CXTResizeDialog {
public:
    enum class Action { None, Download, Check };

    explicit CUserInfoDlg(CUpdates& updates)
        : m_versions(updates)
        , m_update(updates)
    {
    }

    void Open(CWnd* owner);
    void ShowVersionPage(CWnd* owner, Action action);
    bool IsVersionPageShown() const { return m_hWnd && m_update.IsWindowVisible(); }
    void OnVersionInfo(bool isUpdateListed) { m_update.OnVersionInfo(isUpdateListed); }

protected:
    BOOL OnInitDialog() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnTabChosen();

    void ShowPage(int page);

    CUserAuthDlg m_rights;
    CUserUpDlg m_versions;
    CUserVerDlg m_update;
    const std::array<CXTResizeDialog*, 3> m_pages{&m_rights, &m_versions, &m_update};  // in the order of the tabs
};
