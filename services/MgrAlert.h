#pragma once

#include "modules/alerts/AlertItem.h"
#include "modules/alerts/VelAlertMgr.h"
#include "services/MgrObj.h"

struct VELS_NOTIFY;

// Starts the user's alerts at a login, and adds those of the quote service to the list of the day's alerts. It must be
// registered for the stock manager's events.
class CMgrAlert : public CMgrObj, public CVelAlertMgr {
public:
    CMgrAlert()
        : CMgrObj("MgrAlert")
    {
    }

    void TermPre() override;

    void StartSession();  // sets up the alerts of the user who has logged in, whose folder must be known
    // Lets the alerts wait for the cloud's answer, but only for a limited time. Call this when the cloud has been
    // asked.
    void AwaitCloud();
    // Starts the alerts that have waited. Call this when they have been merged with those in the cloud.
    void OnAlertsCompared();
    // Handles a message of the quote service about alerts; may be called on any thread.
    void OnServerMessage(MessageKind kind, cstr data);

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
