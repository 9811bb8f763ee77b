/*
 * Keeps what waits for the main thread. Posted messages go through a locked mailbox into m_posted,
 * typed characters go straight into m_typed, and a thread that sends a message sleeps until
 * AnswerSenders or RemoveWindow has set its result. Both deques are used without the lock, so only
 * the main thread may touch them.
 */
#include "platform/windows/internal/MessageQueue.h"

#include "platform/windows/SeenPicture.h"
#include "platform/windows/internal/Loop.h"

CMessageQueue& CMessageQueue::Get()
{
    static auto& queue = *new CMessageQueue;  // never destroyed: threads may post while the process ends
    return queue;
}

bool CMessageQueue::HasWindow(HWND hwnd)
{
    const std::lock_guard lock(m_mutex);
    return m_windows.contains(hwnd);
}

bool CMessageQueue::Post(QueuedMessage posted)
{
    const HWND hwnd = posted.message.hwnd;
    posted.isByUser = IsMainThread() && s_isSetOffByUser;
    std::unique_lock lock(m_mutex);
    // Only WM_CALL may come without a window; other messages need one that AddWindow has
    // registered.
    if ((hwnd || posted.message.message != WM_CALL) && !m_windows.contains(hwnd))
        return false;
    m_mailbox.push_back(std::move(posted));
    const bool isFirst = m_mailbox.size() == 1;
    lock.unlock();
    // Later posts need no wake-up: the swap that fetches the first takes them along.
    if (isFirst)
        WakeLoop();
    return true;
}

LRESULT CMessageQueue::SendAndWait(const MSG& message)
{
    // The request may lie on this stack because the function returns only once the result is set.
    // The main thread would wait for itself here.
    Request request{message};
    std::unique_lock lock(m_mutex);
    if (!m_windows.contains(message.hwnd))
        return 0;
    m_requests.push_back(&request);
    m_hasRequests = true;
    WakeLoop();
    m_answered.wait(lock, [&] { return request.result.has_value(); });
    return *request.result;
}

void CMessageQueue::AnswerSenders()
{
    while (m_hasRequests) {
        std::unique_lock lock(m_mutex);
        Request& request = *m_requests.front();
        m_requests.pop_front();
        m_hasRequests = !m_requests.empty();
        // The handler runs without the lock, since it may post messages or destroy windows, which
        // lock the mutex again.
        lock.unlock();

        const MSG& sent = request.message;
        const LRESULT result = SendMessage(sent.hwnd, sent.message, sent.wParam, sent.lParam);
        lock.lock();
        // Once the lock is released, the sender may return and its request is gone.
        request.result = result;
        m_answered.notify_all();
    }
}

void CMessageQueue::AddWindow(HWND hwnd)
{
    const std::lock_guard lock(m_mutex);
    m_windows.insert(hwnd);
}

void CMessageQueue::RemoveWindow(HWND hwnd)
{
    const std::lock_guard lock(m_mutex);
    m_windows.erase(hwnd);
    // Senders still queued for this window get 0, as if it had been gone before they asked.
    for (Request* request : m_requests)
        if (request->message.hwnd == hwnd)
            request->result = 0;
    std::erase_if(m_requests, [](const Request* request) { return request->result.has_value(); });
    m_hasRequests = !m_requests.empty();
    m_answered.notify_all();
}

void CMessageQueue::PostTyped(const MSG& character)
{
    m_typed.push_back({character, {}, true});
}

void CMessageQueue::EmptyMailbox()
{
    {
        const std::lock_guard lock(m_mutex);
        // The spare vector is empty here, so the swap leaves an empty mailbox.
        m_mailbox.swap(m_spareMailbox);
    }
    std::ranges::move(m_spareMailbox, std::back_inserter(m_posted));
    m_spareMailbox.clear();
}

bool CMessageQueue::HasMessages()
{
    if (m_posted.empty())
        EmptyMailbox();
    return !m_posted.empty() || HasTyped() || m_hasRequests;
}

std::optional<QueuedMessage> CMessageQueue::Take()
{
    // Newer messages can wait in the mailbox while m_posted has older ones; the order stays the
    // same.
    if (m_posted.empty())
        EmptyMailbox();
    std::deque<QueuedMessage>& queue = HasTyped() ? m_typed : m_posted;
    if (queue.empty())
        return std::nullopt;
    std::optional<QueuedMessage> first = std::move(queue.front());
    queue.pop_front();
    return first;
}

bool CMessageQueue::Peek(MSG& found, const std::function<bool(const MSG&)>& fits, bool remove)
{
    // Unlike in Take, the mailbox is emptied every time, because the only fitting message may
    // still be there.
    EmptyMailbox();
    for (std::deque<QueuedMessage>* queue : {&m_typed, &m_posted}) {
        const auto place = std::ranges::find_if(*queue, fits, &QueuedMessage::message);
        if (place == queue->end())
            continue;
        found = place->message;
        if (remove)
            queue->erase(place);
        return true;
    }
    return false;
}
