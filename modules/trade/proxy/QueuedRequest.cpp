/*
 * Takes a request through its stages New, Running and Over, under one mutex. Call puts Run into
 * the queue, Run does the work outside the lock and stores the result, and Cancel can end the
 * request at any moment, after which a late result is dropped.
 */
#include "modules/trade/proxy/QueuedRequest.h"

#include <utility>

namespace {

constexpr int failed = -1;

}  // namespace

CQueuedRequest::CQueuedRequest(std::weak_ptr<CWorkQueue> queue, JobTurn turn, Work work)
    : m_queue(std::move(queue))
    , m_turn(std::move(turn))
    , m_work(std::move(work))
{
}

int CQueuedRequest::SetAccountInfo(const NyTP_ACCOUNT_INFO& account)
{
    const std::scoped_lock lock(m_mutex);
    if (m_stage != Stage::New || account.accountId.empty())
        return failed;
    m_account = account;
    return 0;
}

int CQueuedRequest::Call(const NyTP_NOTIFYPARAM& notify)
{
    const auto queue = m_queue.lock();
    const std::scoped_lock lock(m_mutex);
    if (m_stage != Stage::New || !queue)
        return failed;
    // The job holds a shared pointer, so the request outlives its caller. The lock is still held
    // here, so a Run that starts at once waits in IsRunning until the stage is set.
    if (!queue->Add([self = shared_from_this(), notify](std::stop_token stop) { self->Run(notify, stop); }, m_turn))
        return failed;
    m_stage = Stage::Running;
    return 0;
}

bool CQueuedRequest::IsRunning() const
{
    const std::scoped_lock lock(m_mutex);
    return m_stage == Stage::Running;
}

void CQueuedRequest::Cancel()
{
    {
        const std::scoped_lock lock(m_mutex);
        m_stage = Stage::Over;
        m_result.reset();
    }
    m_stop.request_stop();
    m_ended.notify_all();
}

bool CQueuedRequest::Wait(std::chrono::milliseconds timeOut, std::stop_token stop)
{
    std::unique_lock lock(m_mutex);
    // A request that was not called yet doesn't wait either, and returns false.
    m_ended.wait_for(lock, stop, timeOut, [&] { return m_stage != Stage::Running; });
    return m_result != nullptr;
}

TSResultPtr CQueuedRequest::GetResult() const
{
    const std::scoped_lock lock(m_mutex);
    return m_result;
}

void CQueuedRequest::Run(const NyTP_NOTIFYPARAM& notify, std::stop_token queueStop)
{
    const Work work = std::exchange(m_work, {});
    if (!IsRunning())
        return;
    const std::stop_callback passOn(queueStop, [this] { m_stop.request_stop(); });
    auto result = std::make_shared<const ITSResult>(work(std::exchange(m_account, {}), m_stop.get_token()));

    const std::scoped_lock lock(m_mutex);
    // If Cancel came during the work, the stage is already Over: no result is kept and no message
    // is posted.
    if (std::exchange(m_stage, Stage::Over) != Stage::Running)
        return;
    m_result = std::move(result);
    m_ended.notify_all();
    PostMessage(notify.window, notify.message, 0, notify.cookie);
}
