#pragma once

#include "platform/system/MessageSocket.h"

// Lets one client run for each data folder; a further one hands its words to the first and ends.
class CSingleInstance {
public:
    CSingleInstance();

    bool IsFirst() const { return !m_receiver->IsNameTaken(); }

    // The first: `received` runs on the main thread, also for what was sent before this call.
    void Listen(std::function<void(cstr text)> received);

    // A further one. False when the first has not taken the text in time, or has ended: then this one may be the first.
    bool SendToFirst(cstr text, std::chrono::milliseconds patience = std::chrono::seconds(5));

private:
    // null once this object has gone: a text that is still posted finds that out
    std::shared_ptr<std::function<void(cstr)>> m_received;
    std::optional<CMessageReceiver> m_receiver;
};
