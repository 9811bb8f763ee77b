#include "platform/system/SingleInstance.h"

#include "platform/core/Files.h"
#include "platform/windows/Messaging.h"

#include <fcntl.h>
#include <random>
#include <sys/file.h>
#include <unistd.h>

namespace {

constexpr std::chrono::milliseconds RETRY_AFTER{50};

Path LockFile()
{
    return DataFolder() / "client.lock";
}

CString NewName()
{
    std::random_device random;
    return fmt::format("pelmkorvan-{}-{}-{:08x}{:08x}", getuid(), DataFolderHash(), random(), random());
}

}  // namespace

CSingleInstance::CSingleInstance()
{
    (void)MakeFolders(DataFolder());
    m_lockFile = open(LockFile().c_str(), O_RDWR | O_CREAT | O_CLOEXEC, S_IRUSR | S_IWUSR);
    Claim();
}

CSingleInstance::~CSingleInstance()
{
    m_receiver.reset();
    close(m_lockFile);
}

// Where there can be no lock, as in a folder that is only to be read, each client is the first.
void CSingleInstance::Claim()
{
    if (flock(m_lockFile, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK)
        return;
    const CString name = NewName();
    m_receiver = std::make_unique<CMessageReceiver>(name);
    if (ftruncate(m_lockFile, 0) == 0)
        (void)!pwrite(m_lockFile, name.data(), name.size(), 0);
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
            caller->Confirm();  // before: it may open a dialog, and return only when that is closed
            (*tell)(text);
        });
    });
}

// The first may have no name yet, or be about to end.
bool CSingleInstance::SendToFirst(cstr text, std::chrono::milliseconds patience)
{
    using Clock = std::chrono::steady_clock;
    const Clock::time_point end = Clock::now() + patience;
    while (!IsFirst()) {
        const auto left = std::chrono::duration_cast<std::chrono::milliseconds>(end - Clock::now());
        if (left.count() <= 0)
            return false;
        if (DeliverToName(ReadFile(LockFile()).value_or({}), text, left))
            return true;
        std::this_thread::sleep_for(RETRY_AFTER);
        Claim();
    }
    return false;
}
