#pragma once

#include "modules/quotes/BackHistory.h"
#include "platform/windows/Wnd.h"
#include "services/Refresher.h"
#include "settings/schedule/Schedule.h"

// Downloads the data of all tasks in a group, one symbol after the other.
class CHistDataUpdater {
public:
    enum class StartedBy { Schedule, User };

    CHistDataUpdater(const CSchedule::Place& place, StartedBy startedBy);

    // Starts the download; at the end `notified` gets CRefresher::WM_REFRESHED.
    void Start(HWND notified) { m_refresher.Start(notified); }
    void Stop() { m_refresher.Stop(); }

    bool IsManual() const { return m_startedBy == StartedBy::User; }
    bool HasEnded() const { return !m_refresher.IsRunning(); }
    int GetTotal() const { return m_total; }
    int GetDone() const { return m_done; }
    int GetEndedTasks() const { return m_endedTasks; }
    bool HasFailed() const { return m_hasFailed; }  // true if the download was broken off before all tasks were tried

private:
    struct Piece {
        BackHistTask order;
        int task;
    };

    bool Run(const std::stop_token& stop);
    bool Fetch(const BackHistObj& download, const std::stop_token& stop);

    const StartedBy m_startedBy;
    std::vector<Piece> m_pieces;
    std::stop_source m_abort;  // stops the request to the server for which the download is waiting
    std::atomic<int> m_total = 0, m_done = 0, m_endedTasks = 0;
    std::atomic<bool> m_hasFailed = false;
    CRefresher m_refresher;  // declared last, so that its thread ends before the other members are destroyed
};

// Starts the downloads, one after the other, when their time has come. Stops them when their window has ended.
class CScheduler : public CWnd {
public:
    explicit CScheduler(WallClock clock)
        : m_schedule(std::move(clock))
    {
    }
    ~CScheduler() override;

    // Reads the schedule from the menu configuration, and the names of exchanges from the quote service.
    void LoadConfig();
    void Start();  // begins to call Check every five seconds; the quote service must be connected
    void Stop();   // stops the calls of Check and all downloads

    const CSchedule& GetSchedule() const { return m_schedule; }
    void RunNow(CGroupSchedule& group);
    void StopUpdater(CGroupSchedule& group);
    void Check();  // starts the downloads whose time has come, and stops those whose time has ended

    // `watcher` is called whenever the state of a download has changed, so that a window can show it.
    void SetWatcher(std::function<void()> watcher) { m_watcher = std::move(watcher); }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnTimer(UINT_PTR id);
    LRESULT OnRefreshed(WPARAM event, LPARAM value);

    void CheckGroup(const CSchedule::Place& place);
    void Push(CGroupSchedule& group);
    void Remove(CGroupSchedule& group);
    void StartNext();
    void StartUpdater(CGroupSchedule& group, CHistDataUpdater::StartedBy startedBy);
    void EndUpdater(CGroupSchedule& group);
    void TellWatcher() const;

    CSchedule m_schedule;
    CTime m_lastCheck;
    std::deque<CGroupSchedule*> m_queue;  // groups that wait for their download, the first one next
    std::function<void()> m_watcher;
};
