#pragma once

#include "frame/manager/LoginDlgBase.h"
#include "trade/accounts/BrokerMessageWnd.h"
#include "ui/widgets/BalloonEdit.h"

// The login dialog of the brokerage edition: by personal ID, or by branch and account when the profile says so.
class CLoginKORVANTradeDlg : public CLoginDlgBase {
public:
    // `launchedId`: the personal ID named by the link that started the program, or empty.
    CLoginKORVANTradeDlg(CWnd* owner, CString launchedId);

protected:
    std::optional<NyTP_LOGIN_INFO> ReadEntry() override;
    void OnAccepted() override;
    void OnRefused(const LoginFailure& failure) override;

    BOOL OnInitDialog() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    LRESULT OnSetCursor(CWnd* window);
    void OnRememberAccount();
    void OnRememberPassword();
    void OnBannerClicked();

    void InitBrokerBanner();
    void ShowBrokerMessages();
    void ShowSimulationOption();
    void FillSavedLogin();
    bool CheckEntry();
    void StoreLoginInput();

    const CString m_launchedId;
    const bool m_isByAccount;
    CBalloonEdit m_password;
    CBrokerMessageWnd m_message, m_rightPanel;
};
