#pragma once

#include "modules/alerts/AlertDefinition.h"
#include "platform/core/Files.h"
#include "platform/windows/Messaging.h"

// Posted to the application manager with an AlertSetupRequest, to open the dialog for setting alerts.
constexpr UINT WM_SETUP_ALERT = WM_USER + 421;
// Posted to the windows of IAlertMgr::AddNotifyWnd.
constexpr UINT WM_ALERTS_CHANGED = WM_USER + 423;

struct AlertSetupRequest {
    CString symbol;               // may be empty
    std::optional<double> price;  // price that the dialog proposes for the new alert
};

// The user's own alerts. For the main thread.
class IAlertMgr {
public:
    virtual const Path& GetDataFolder() const = 0;
    virtual const Path& GetSoundFolder() const = 0;
    virtual const CString& GetUser() const = 0;  // the user who owns the alerts

    virtual const std::vector<AlertDefinition>& GetAlerts() const = 0;
    virtual void SetAlerts(std::vector<AlertDefinition> alerts) = 0;  // replaces all alerts and saves them

    // The prices at which the symbol's enabled alerts trigger, in dollars or points, sorted and without duplicates.
    virtual std::vector<double> GetAlertPrices(cstr symbol) const = 0;

    // The symbol's trading date, which for a night session is the next day. 0 when no alert for the symbol is enabled.
    virtual int GetTradingDate(cstr symbol) const = 0;

    // `window` gets WM_ALERTS_CHANGED after every change, until it is destroyed. Adding it twice has no effect.
    virtual void AddNotifyWnd(HWND window) = 0;

protected:
    ~IAlertMgr() = default;

    static inline IAlertMgr* s_instance = nullptr;
    friend IAlertMgr* GetAlertMgr();
};

// Returns the alert manager; null while the program starts or ends, and in tests that need no alerts.
inline IAlertMgr* GetAlertMgr()
{
    return IAlertMgr::s_instance;
}
