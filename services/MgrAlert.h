#pragma once

#include "modules/alerts/AlertItem.h"
#include "services/MgrObj.h"

// Keeps the day's store of alerts in step with the session, and brings the quote service's alerts into it.
class CMgrAlert : public CMgrObj {
public:
    CMgrAlert()
        : CMgrObj("MgrAlert")
    {
    }

    void TermPre() override;

    // A login of the same user keeps the alerts: the servers ask for one whenever they like.
    void OnLoggedIn(cstr user);
    void OnServerDate(int date);
    void OnServerMessage(MessageKind kind, cstr data);  // on any thread

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr UINT WM_ALERT = WM_USER + 122;  // carries it

    void OnAlert(std::unique_ptr<KeloSymbolAlertCenterDataItem> alert);

    CString m_user;
    int m_date = 0;  // of the alerts in the store
};
