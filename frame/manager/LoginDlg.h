#pragma once

#include "frame/manager/LoginDlgBase.h"
#include "platform/controls/ComboBox.h"

// The login dialog of the quote edition.
class CLoginDlg : public CLoginDlgBase {
public:
    enum class Automatic { No, AsChosen };

    CLoginDlg(CWnd* owner, Automatic automatic);

protected:
    std::optional<NyTP_LOGIN_INFO> ReadEntry() override;
    void OnAccepted() override;
    void OnRefused(const LoginFailure& failure) override;

    BOOL OnInitDialog() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnDestroy();
    void OnServerChange();

    void FillServerBox();

    const Automatic m_automatic;
    CComboBox m_server;
    // Back-up servers that were not tried yet, as indexes into CMgrVels::GetServers().
    std::vector<int> m_untriedBackups;
};
