/*
 * Declares a request that can be called once and then runs on a queue's thread, while other
 * threads may wait for it, cancel it or fetch its result.
 */
#pragma once

#include "modules/trade/Request.h"
#include "modules/trade/proxy/WorkQueue.h"

// A request that does its work on a thread of a queue.
class CQueuedRequest : public ITSRequest, public std::enable_shared_from_this<CQueuedRequest> {
public:
    using Work = std::function<ITSResult(const NyTP_ACCOUNT_INFO& account, std::stop_token stop)>;

    // The object must be owned by a shared_ptr, because Call uses shared_from_this.
    CQueuedRequest(std::weak_ptr<CWorkQueue> queue, JobTurn turn, Work work);

    int SetAccountInfo(const NyTP_ACCOUNT_INFO& account) override;
    int Call(const NyTP_NOTIFYPARAM& notify) override;
    bool IsRunning() const override;
    void Cancel() override;
    bool Wait(std::chrono::milliseconds timeOut, std::stop_token stop) override;
    TSResultPtr GetResult() const override;

private:
    enum class Stage { New, Running, Over };

    void Run(const NyTP_NOTIFYPARAM& notify, std::stop_token queueStop);

    // Weak, so a request that someone keeps doesn't keep the queue alive.
    const std::weak_ptr<CWorkQueue> m_queue;
    const JobTurn m_turn;
    Work m_work;  // deleted after the run, because it can contain passwords
    NyTP_ACCOUNT_INFO m_account;
    std::stop_source m_stop;

    mutable std::mutex m_mutex;
    std::condition_variable_any m_ended;
    Stage m_stage = Stage::New;
    // Null until the work has ended, and again after Cancel.
    TSResultPtr m_result;
};
