#pragma once

#include "platform/system/MessageSocket.h"

// Lets one client run for each user and data folder; a further one hands its words to the first and ends.
class CSingleInstance {
public:
    CSingleInstance();  // claims the name

    bool IsFirst() const { return !m_receiver.IsNameTaken(); }

    // The first: `received` runs on the main thread, also for what was sent before this call.
    void Listen(std::function<void(cstr text)> received);
    // A further one; false when the first cannot be reached.
    bool SendToFirst(cstr text) const { return SendMessageToName(m_name, text); }

private:
    const CString m_name;
    std::shared_ptr<std::function<void(cstr)>> m_received;  // a posted text looks whether it is still there
    CMessageReceiver m_receiver;
};
