#pragma once

#include "modules/alerts/AlertItem.h"
#include "modules/alerts/VelAlertMgr.h"
#include "services/MgrObj.h"

struct VELS_NOTIFY;

// Keeps the user's alerts and the day's store in step with the session, and brings the quote service's alerts into it.
// It listens to the stock manager's events.
class CMgrAlert : public CMgrObj, public CVelAlertMgr {
public:
    CMgrAlert()
        : CMgrObj("MgrAlert")
    {
    }

    void TermPre() override;

    void StartSession();  // after each login, when the user's folder is known
    // call this once the cloud is asked, which the logins of further IDs may delay
    void AwaitCloud();
    void OnAlertsCompared();  // the alerts now include those that the user's other machines have left in the cloud
    void OnServerMessage(MessageKind kind, cstr data);  // comes on any thread

protected:
    bool AttachModule() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr UINT WM_ALERT = WM_USER + 122;  // carries a triggered alert
    static constexpr UINT WM_REFRESH_MARKET = WM_USER + 123;
    static constexpr UINT_PTR CLOUD_TIMER = 1;
    static constexpr UINT LONGEST_WAIT_MS = 3000, LONGEST_LOGIN_MS = 60000;

    // Messages
    void OnQuoteEvent(int event, const NyDNotify* notice);
    void OnLoginEvent(int kind, const VELS_NOTIFY* notice);
    void OnAlert(std::unique_ptr<KeloSymbolAlertCenterDataItem> alert);
    void OnRefreshMarket();
    void OnTimer(UINT_PTR) { OnAlertsCompared(); }
};
