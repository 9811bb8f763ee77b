/*
 * Fetches quotes in background jobs, each with its own thread and a progress record under a shared
 * mutex. The worker fetches block after block, stores its progress after each, wakes waiting
 * threads and posts an event. Clients follow a job by event, by polling or by waiting, and Abort
 * removes both its record and its thread.
 */
#include "modules/quotes/BackProc.h"

#include "modules/quotes/Directory.h"
#include "modules/quotes/QuoteModule.h"

#include <condition_variable>
#include <thread>

namespace {

constexpr size_t SMALLEST_BLOCK = 50, MOST_BLOCKS = 100;  // symbols are asked for in blocks, with an event after each

class CBackJobs {
public:
    int Start(std::vector<SymbolHandle> symbols);
    void Abort(int job);
    BackProcState GetState(int job);
    bool Wait(int job, std::chrono::milliseconds patience);

private:
    void Fetch(int job, const std::vector<SymbolHandle>& symbols, std::stop_token stop);
    void Tell(int job, const BackProcState& state);

    std::mutex m_mutex;
    std::condition_variable m_hasEnded;
    int m_lastJob = 0;
    std::map<int, BackProcState> m_states;
    // Declared last and so destroyed first: the threads are joined while the mutex and the states
    // they use still exist.
    std::map<int, std::jthread> m_workers;
};

CBackJobs& Jobs()
{
    static CBackJobs jobs;
    return jobs;
}

int CBackJobs::Start(std::vector<SymbolHandle> symbols)
{
    const std::scoped_lock lock(m_mutex);
    // Handles start at 1, which leaves 0 free to mean that no job was started.
    const int job = ++m_lastJob;
    m_states[job] = {.total = static_cast<int>(symbols.size()), .hasEnded = false};
    m_workers[job] = std::jthread(
        [this, job, symbols = std::move(symbols)](std::stop_token stop) { Fetch(job, symbols, std::move(stop)); });
    return job;
}

void CBackJobs::Abort(int job)
{
    std::unique_lock lock(m_mutex);
    // Without its state the job counts as ended, and Tell posts nothing more for it.
    m_states.erase(job);
    const auto worker = m_workers.extract(job);
    lock.unlock();  // the worker needs the lock to come to its end, for which the destructor of `worker` waits
}

BackProcState CBackJobs::GetState(int job)
{
    const std::scoped_lock lock(m_mutex);
    const auto found = m_states.find(job);
    return found == m_states.end() ? BackProcState() : found->second;
}

bool CBackJobs::Wait(int job, std::chrono::milliseconds patience)
{
    std::unique_lock lock(m_mutex);
    return m_hasEnded.wait_for(lock, patience, [&] {
        // Looked up afresh at each check, since Abort may remove the job during the wait.
        const auto found = m_states.find(job);
        return found == m_states.end() || found->second.hasEnded;
    });
}

void CBackJobs::Fetch(int job, const std::vector<SymbolHandle>& symbols, std::stop_token stop)
{
    // 1000 symbols give max(50, 11) = 50, so 20 blocks; 20000 give 201, so 100 blocks. An empty
    // list would never report its end, which is why NyDBackProcAllItems starts no job for one.
    const size_t blockSize = std::max(SMALLEST_BLOCK, symbols.size() / MOST_BLOCKS + 1);
    BackProcState state{.total = static_cast<int>(symbols.size()), .hasEnded = false};
    for (size_t first = 0; first < symbols.size() && !state.hasEnded; first += blockSize) {
        const std::span block = std::span(symbols).subspan(first, std::min(blockSize, symbols.size() - first));
        const bool isFetched = TellFeed(&IQuoteFeed::FetchQuotes, block, stop);
        state.done += isFetched ? static_cast<int>(block.size()) : 0;
        // The first failed block ends the job. The client can tell this from `done`, which then
        // stays below `total`.
        state.hasEnded = !isFetched || state.done == state.total;
        Tell(job, state);
    }
}

void CBackJobs::Tell(int job, const BackProcState& state)
{
    {
        const std::scoped_lock lock(m_mutex);
        const auto found = m_states.find(job);
        if (found == m_states.end())
            return;
        found->second = state;
    }
    // The state is stored before the event goes out, so a receiver that asks for it finds at least
    // this progress. The lock is already released here, so woken threads can take it at once.
    m_hasEnded.notify_all();
    CQuoteModule::Get().notices.Post({.event = NyDEvent::BackProcStatus, .detail = NumberDetail{job}});
}

}  // namespace

BOOL NyDBackProcAllItems(const CString& symbols, int& job)
{
    std::vector<SymbolHandle> handles;
    for (const CString& id : SplitSymbols(symbols)) {
        // Unknown IDs are left out and do not count in `total`.
        if (const SymbolHandle handle = NyDGetSymbol(id))
            handles.push_back(handle);
    }
    job = handles.empty() ? 0 : Jobs().Start(std::move(handles));
    return job != 0;
}

void NyDBackProcAbort(int job)
{
    Jobs().Abort(job);
}

BackProcState NyDGetBackProcState(int job)
{
    return Jobs().GetState(job);
}

bool NyDBackProcWait(int job, std::chrono::milliseconds patience)
{
    return Jobs().Wait(job, patience);
}
