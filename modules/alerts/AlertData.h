#pragma once

#include "modules/alerts/AlertItem.h"

#include <functional>
#include <span>

class IAlertMgr;

// Shows the day's alerts.
class IKeloSymbolAlertDataEvent {
public:
    virtual ~IKeloSymbolAlertDataEvent() = default;

    virtual void OnAlert(const SharedAlert& alert) = 0;
    virtual void OnNotify(int /*kind*/) {}
    virtual void OnReset() = 0;  // drop all alerts that came so far
    virtual void OnHistory(int /*request*/, const std::vector<SharedAlert>& /*oldestFirst*/) {}
    virtual void OnChanged() {}  // the user has edited the alerts
};

// The day's triggered alerts from every source. For the main thread only. Its sinks are called from the message loop,
// in the order of the happenings, and never from inside one of these calls.
class IKeloSymbolAlertData {
public:
    virtual ~IKeloSymbolAlertData() = default;

    // Registering twice keeps one entry. A sink that has unregistered hears nothing more.
    virtual void RegisterSink(IKeloSymbolAlertDataEvent& sink) = 0;
    virtual void UnregisterSink(IKeloSymbolAlertDataEvent& sink) = 0;
    // Requests of a registered sink, which gets the answers. Waiting notices of one kind are merged.
    virtual int RequestHistory(IKeloSymbolAlertDataEvent& sink) = 0;
    virtual void CancelHistory(int request) = 0;
    virtual void PostNotify(IKeloSymbolAlertDataEvent& sink, int kind) = 0;
    virtual void Reload() = 0;  // delivers everything again

    // Oldest first; valid until the next alert.
    virtual std::span<const SharedAlert> GetHistory() const = 0;
    virtual std::span<const SharedAlert> GetSymbolHistory(cstr symbol) const = 0;
    virtual int GetTriggerCount(cstr symbol, AlertDirection direction) const = 0;
    virtual int GetDay() const = 0;  // 0: not known yet

    // The session. It holds alerts only while it is online, and only of the symbols that the user may see.
    virtual void SetLogin(std::function<bool(cstr symbol)> isAuthorized) = 0;
    virtual void SetOnline(bool isOnline) = 0;
    virtual bool IsOnline() const = 0;
    virtual void NewDay(int day) = 0;  // takes up what that day's file holds

    // Numbers the alert, gives it the texts that it lacks and adds it to the day's file. False: it was dropped.
    virtual bool AddRecord(KeloSymbolAlertCenterDataItem alert) = 0;
    virtual void OnDefinitionsChanged() = 0;
};

// After each login; repeating it keeps the sinks. The manager names the folder, and must outlive the store.
void InitKeloSymbolAlertData(const IAlertMgr& manager);
void LogoutKeloSymbolAlertData();  // forgets the alerts, keeps the sinks
void FinitKeloSymbolAlertData();

// null before InitKeloSymbolAlertData and after FinitKeloSymbolAlertData
IKeloSymbolAlertData* GetIKeloSymbolAlertData();
