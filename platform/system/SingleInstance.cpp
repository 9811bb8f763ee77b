#include "platform/system/SingleInstance.h"

#include "platform/windows/Messaging.h"

namespace {

constexpr std::chrono::milliseconds RETRY_AFTER{50};
constexpr const char* NAME = "client";

}  // namespace

CSingleInstance::CSingleInstance()
{
    m_receiver.emplace(NAME);
}

void CSingleInstance::Listen(std::function<void(cstr)> received)
{
    if (m_received || !IsFirst())
        return;
    m_received = std::make_shared<std::function<void(cstr)>>(std::move(received));
    m_receiver->Start([handler = std::weak_ptr(m_received)](CString text, std::shared_ptr<const CCaller> caller) {
        PostCall([handler, text = std::move(text), caller = std::move(caller)] {
            const auto tell = handler.lock();
            if (!tell)
                return;
            // tells the sender first that the text has come: `tell` may open a dialog, and waits until it is closed
            caller->Confirm();
            (*tell)(text);
        });
    });
}

// Sends a text to the first instance. Tries until `patience` is over: the first instance may have no name yet, or be
// about to end.
bool CSingleInstance::SendToFirst(cstr text, std::chrono::milliseconds patience)
{
    using Clock = std::chrono::steady_clock;
    const Clock::time_point end = Clock::now() + patience;
    while (!IsFirst()) {
        const auto left = std::chrono::duration_cast<std::chrono::milliseconds>(end - Clock::now());
        if (left.count() <= 0)
            return false;
        if (DeliverToName(NAME, text, left))
            return true;
        std::this_thread::sleep_for(RETRY_AFTER);
        m_receiver.emplace(NAME);
    }
    return false;
}
