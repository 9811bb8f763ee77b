#pragma once

#include "panes/signals/SignalCallBackData.h"
#include "platform/core/Guarded.h"

#include <set>

// Receives signals, on any thread. Other threads wait meanwhile: only pass the signals on.
class ISignalCallBackListener {
public:
    virtual void OnSignalData(cstr alertKey, const SignalItems& items) = 0;
    virtual void DoSunrise(cstr alertKey) = 0;  // a new trading day has begun
    // the signals of all lists will be sent again, so drop those that you have
    virtual void OnSignalReset() = 0;

protected:
    ~ISignalCallBackListener() = default;
};

// The one receiver of the quote module's signals. It subscribes each alert list once, however many panes show it.
// All calls come from the main thread.
class CSignalCallBackDataAdapter {
public:
    static CSignalCallBackDataAdapter& GetInstance();

    void AddListener(ISignalCallBackListener* listener);
    void RemoveListener(ISignalCallBackListener* listener);

    void Subscribe(const std::vector<CString>& alertKeys);
    void Unsubscribe(const std::vector<CString>& alertKeys);
    void ResubscribeAll();

    // all signals of this alert list, from both values of SignalBlock::Stream
    SignalItems GetSnapshot(cstr alertKey) const;

private:
    struct AlertListData {
        int subscribers = 0;
        std::map<int, CSignalCallBackData> streams;
    };

    CSignalCallBackDataAdapter() = default;

    void DoSignalCallBack(const SignalBlock& block);
    void Tell(const std::function<void(ISignalCallBackListener&)>& call) const;

    // m_listeners and m_lists are never locked during a call to the quote module: it holds a lock when it calls back,
    // so each thread could wait for the other.
    Guarded<std::set<ISignalCallBackListener*>> m_listeners;
    Guarded<std::map<CString, AlertListData>> m_lists;
};
