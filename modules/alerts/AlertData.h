#pragma once

#include "modules/alerts/AlertItem.h"

#include <functional>
#include <span>

class IAlertMgr;

// A window or other part that shows the day's alerts.
class IKeloSymbolAlertDataEvent {
public:
    virtual ~IKeloSymbolAlertDataEvent() = default;

    virtual void OnAlert(const SharedAlert& alert) = 0;
    virtual void OnNotify(int /*kind*/) {}
    virtual void OnReset() = 0;  // today's alerts are sent anew: forget all that came so far
    virtual void OnHistory(int /*request*/, const std::vector<SharedAlert>& /*oldestFirst*/) {}
    virtual void OnChanged() {}  // the user has edited the alerts
};

// The alerts that were triggered today, from all sources. For the main thread only. Sinks are called from the message
// loop, in the order of events, never from within a function of this class.
class IKeloSymbolAlertData {
public:
    virtual ~IKeloSymbolAlertData() = default;

    // Registers a sink, which is then told of the alerts. Doing so twice has no effect. After UnregisterSink the sink
    // gets no more calls.
    virtual void RegisterSink(IKeloSymbolAlertDataEvent& sink) = 0;
    virtual void UnregisterSink(IKeloSymbolAlertDataEvent& sink) = 0;
    // RequestHistory leads to a later call of the sink's OnHistory, with all alerts of the day. PostNotify leads to a
    // later call of OnNotify; until then, further calls for the same `kind` are ignored. Neither has an effect for a
    // sink that is not registered.
    virtual int RequestHistory(IKeloSymbolAlertDataEvent& sink) = 0;
    virtual void CancelHistory(int request) = 0;
    virtual void PostNotify(IKeloSymbolAlertDataEvent& sink, int kind) = 0;
    virtual void Reload() = 0;  // makes all sinks drop their alerts and sends them all again

    // Returns the alerts of the day, the oldest first. Valid until the next alert comes.
    virtual std::span<const SharedAlert> GetHistory() const = 0;
    virtual std::span<const SharedAlert> GetSymbolHistory(cstr symbol) const = 0;
    virtual int GetTriggerCount(cstr symbol, AlertDirection direction) const = 0;
    virtual int GetDay() const = 0;  // the day to which the alerts belong (yyyymmdd); 0: not known yet

    // Sets which symbols the user is authorized to see. Alerts for other symbols are refused, and while offline all
    // alerts.
    virtual void SetLogin(std::function<bool(cstr symbol)> isAuthorized) = 0;
    virtual void SetOnline(bool isOnline) = 0;
    virtual bool IsOnline() const = 0;
    virtual void NewDay(int day) = 0;  // begins a trading day, and loads its alerts from the day's file

    // Numbers the alert, completes its texts and appends it to the day's file. False: the alert was refused.
    virtual bool AddRecord(KeloSymbolAlertCenterDataItem alert) = 0;
    virtual void OnDefinitionsChanged() = 0;
};

// Creates the alert data at the first login. Later calls have no effect, so the registered sinks stay. `manager` tells
// the folder of the files, and must outlive the alert data.
void InitKeloSymbolAlertData(const IAlertMgr& manager);
void LogoutKeloSymbolAlertData();  // forgets the alerts, keeps the sinks
void FinitKeloSymbolAlertData();

// null before InitKeloSymbolAlertData and after FinitKeloSymbolAlertData
IKeloSymbolAlertData* GetIKeloSymbolAlertData();
