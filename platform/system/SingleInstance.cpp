#include "platform/system/SingleInstance.h"

#include "platform/core/Files.h"
#include "platform/windows/Messaging.h"

#include <unistd.h>

CSingleInstance::CSingleInstance()
    : m_name(fmt::format("pelmkorvan-{}-{}", getuid(), DataFolderHash().c_str()))
    , m_receiver(m_name)
{
}

void CSingleInstance::Listen(std::function<void(cstr)> received)
{
    if (m_received)
        return;
    m_received = std::make_shared<std::function<void(cstr)>>(std::move(received));
    m_receiver.Start([handler = std::weak_ptr(m_received)](CString text) {
        PostCall([handler, text = std::move(text)] {
            if (const auto tell = handler.lock())
                (*tell)(text);
        });
    });
}
