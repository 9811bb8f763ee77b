#pragma once

#include "modules/alerts/AlertItem.h"

// Shows the day's alerts.
class IKeloSymbolAlertDataEvent {
public:
    virtual ~IKeloSymbolAlertDataEvent() = default;

    virtual void OnAlert(const SharedAlert& alert) = 0;
    virtual void OnReset() = 0;  // forget all that came so far
};

// The day's triggered alerts. For the main thread only, on which it also calls its sinks.
class IKeloSymbolAlertData {
public:
    virtual ~IKeloSymbolAlertData() = default;

    // Registering twice keeps one entry. A sink may unregister during its call.
    virtual void RegisterSink(IKeloSymbolAlertDataEvent& sink) = 0;
    virtual void UnregisterSink(IKeloSymbolAlertDataEvent& sink) = 0;

    virtual void AddRecord(KeloSymbolAlertCenterDataItem alert) = 0;
    virtual std::vector<SharedAlert> GetHistory() const = 0;  // oldest first
    virtual int GetTriggerCount(cstr symbol, AlertDirection direction) const = 0;

    virtual void Reload() = 0;  // delivers everything again
    virtual void NewDay() = 0;
};

// After each login; repeating it keeps alerts and sinks.
void InitKeloSymbolAlertData();
void LogoutKeloSymbolAlertData();  // forgets the alerts, keeps the sinks
void FinitKeloSymbolAlertData();

IKeloSymbolAlertData* GetIKeloSymbolAlertData();  // null before the first and after the last of those
