#pragma once

#include "platform/system/MessageSocket.h"

// Lets only one client run for each data folder. A further one sends its text to the first and ends.
class CSingleInstance {
public:
    CSingleInstance();

    bool IsFirst() const { return !m_receiver->IsNameTaken(); }

    // Makes the first instance receive texts: `received` gets each on the main thread, also those that were sent before
    // this call.
    void Listen(std::function<void(cstr text)> received);

    // Sends a text from a further instance to the first one. False when the first one has not taken the text in time,
    // or has ended: then this instance may be the first.
    bool SendToFirst(cstr text, std::chrono::milliseconds patience = std::chrono::seconds(5));

private:
    // m_received: the function given to Listen. Destroyed with this object, so that texts still on their way are
    // dropped.
    std::shared_ptr<std::function<void(cstr)>> m_received;
    std::optional<CMessageReceiver> m_receiver;
};
