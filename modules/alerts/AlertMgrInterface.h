#pragma once

#include "modules/alerts/AlertDefinition.h"
#include "platform/core/Files.h"
#include "platform/windows/Messaging.h"

// Sent to the application manager: opens the set-up. Carries an AlertSetupRequest.
constexpr UINT WM_SETUP_ALERT = WM_USER + 421;
// Posted to the windows of IAlertMgr::AddNotifyWnd.
constexpr UINT WM_ALERTS_CHANGED = WM_USER + 423;

struct AlertSetupRequest {
    CString symbol;               // may be empty
    std::optional<double> price;  // proposed for the first condition
};

// The user's own alerts. For the main thread.
class IAlertMgr {
public:
    virtual const Path& GetDataFolder() const = 0;
    virtual const Path& GetSoundFolder() const = 0;
    virtual const CString& GetUser() const = 0;  // the user whose alerts these are

    virtual const std::vector<AlertDefinition>& GetAlerts() const = 0;
    virtual void SetAlerts(std::vector<AlertDefinition> alerts) = 0;  // saves them, too

    // The prices of the symbol's price alerts that are switched on: in dollars or points, each once, rising.
    virtual std::vector<double> GetAlertPrices(cstr symbol) const = 0;

    // The symbol's trading date while one of its alerts is on; else 0. A night session belongs to the next day.
    virtual int GetTradingDate(cstr symbol) const = 0;

    // The window hears of every change of the alerts for as long as it lives. Adding it twice keeps one entry.
    virtual void AddNotifyWnd(HWND window) = 0;

protected:
    ~IAlertMgr() = default;

    static inline IAlertMgr* s_instance = nullptr;
    friend IAlertMgr* GetAlertMgr();
};

// Null before the start, after the end, and in tests of single windows.
inline IAlertMgr* GetAlertMgr()
{
    return IAlertMgr::s_instance;
}
