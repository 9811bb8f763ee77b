/*
 * Downloads history for groups of tasks when their daily window opens, or at once when the user
 * asks. A timer compares the windows with the clock and queues the groups that are due; the first
 * in the queue is downloaded while the others wait. The download runs on the refresher's thread
 * and reports through atomic counters. Its end comes back as a window message, upon which the
 * finished tasks are stored and the next group starts. Downloads by the user bypass the queue and
 * the window.
 */
#include "settings/schedule/Scheduler.h"

#include "app/settings/Config.h"
#include "modules/quotes/Directory.h"
#include "modules/xml/XmlDoc.h"
#include "platform/windows/Messages.h"

namespace {

constexpr UINT CHECK_TIMER = 1, CHECK_MS = 5000;
constexpr UINT PROGRESS_TIMER = 2, PROGRESS_MS = 300;
constexpr int PASSES = 3;  // how often the download of a symbol is tried

}  // namespace

CHistDataUpdater::CHistDataUpdater(const CSchedule::Place& place, StartedBy startedBy)
    : m_startedBy(startedBy)
    , m_refresher([this](const std::stop_token& stop) { return Run(stop); }, [this] { m_abort.request_stop(); })
{
    for (int index = 0; const CTaInfo& task : place.group.tasks) {
        for (const int frequency : task.frequencies)
            m_pieces.push_back({{place.exchange.id, place.type.id, task.id, frequency, place.type.subTypes}, index});
        ++index;
    }
}

bool CHistDataUpdater::Run(const std::stop_token& stop)
{
    std::vector<BackHistObj> downloads;
    // Builds all downloads before the first is fetched, so that m_total is complete when m_done
    // begins to grow.
    for (const Piece& piece : m_pieces) {
        downloads.push_back(NyDNewBackHistObj(piece.order));
        downloads.back().stop = m_abort;
        m_total += static_cast<int>(downloads.back().items.size());
    }
    for (std::size_t index = 0; index < downloads.size(); ++index) {
        // A stop leaves items missing too, so it is told apart here and does not count as a
        // failure.
        m_hasFailed = !Fetch(downloads[index], stop) && !stop.stop_requested();
        if (m_hasFailed || stop.stop_requested())
            return false;
        // A task ends with its last piece: for pieces of the tasks 0, 0, 1 the count rises after
        // the second and the third. EndUpdater relies on this order, as it takes the count for the
        // number of leading tasks that are complete.
        const bool endsTask = index + 1 == downloads.size() || m_pieces[index + 1].task != m_pieces[index].task;
        m_endedTasks += endsTask;
    }
    return true;
}

// Downloads the bars of several symbols. False if most are missing, since this means that the connection is down.
bool CHistDataUpdater::Fetch(const BackHistObj& download, const std::stop_token& stop)
{
    std::vector<int> missing(download.items.size());
    std::iota(missing.begin(), missing.end(), 0);
    for (int pass = 0; pass < PASSES && !missing.empty(); ++pass) {
        // Items that did not come stay for the next pass. After a stop nothing more is requested,
        // and the rest stays missing.
        std::erase_if(missing, [&](int item) {
            const bool hasCome = !stop.stop_requested() && NyDBackHistExec(download, item);
            m_done += hasCome;
            return hasCome;
        });
    }
    // Exactly half may be missing: of 10 items, 5 missing still pass and 6 do not.
    return 2 * missing.size() <= download.items.size();
}

const MessageMap CScheduler::s_messages{&CWnd::s_messages,
                                        {
                                            {WM_TIMER, &CScheduler::OnTimer},
                                            {CRefresher::WM_REFRESHED, &CScheduler::OnRefreshed},
                                        }};

CScheduler::~CScheduler()
{
    // Drops the watcher first, since Stop calls it. The window goes last, because Stop does
    // nothing without it.
    m_watcher = {};
    Stop();
    DestroyWindow();
}

void CScheduler::LoadConfig()
{
    // The queue points to groups of the schedule, so it must be empty before Load changes them.
    // The check timer ends too, until Start sets it again.
    Stop();
    CXmlDoc configuration;
    if (!GetConfig().LoadMenuConfig(configuration))
        return;
    m_schedule.Load(configuration);
    m_lastCheck = m_schedule.Now();
    for (const ExchangeInfo& info : NyDGetExch()) {
        for (const auto& exchange : m_schedule.Exchanges()) {
            if (exchange->id == info.number)
                exchange->name = info.name;
        }
    }
    TellWatcher();
}

void CScheduler::Start()
{
    if (!m_hWnd)
        CreateMessageWindow();
    if (m_schedule.Exchanges().empty())
        LoadConfig();
    // Comes after LoadConfig, whose Stop would kill the timer.
    SetTimer(CHECK_TIMER, CHECK_MS);
}

void CScheduler::Stop()
{
    if (!m_hWnd)
        return;
    KillTimer(CHECK_TIMER);
    // Empties the queue first and then uses EndUpdater, since StopUpdater would start the next
    // group and move this one to another day.
    m_queue.clear();
    for (const CSchedule::Place& place : m_schedule.AllGroups()) {
        place.group.isQueued = false;
        EndUpdater(place.group);
    }
    TellWatcher();
}

void CScheduler::Check()
{
    for (const CSchedule::Place& place : m_schedule.AllGroups()) {
        if (!place.exchange.days.IsFree(m_schedule.Now()))
            CheckGroup(place);
    }
    m_lastCheck = m_schedule.Now();
    TellWatcher();
}

void CScheduler::CheckGroup(const CSchedule::Place& place)
{
    CGroupSchedule& group = place.group;
    // True if the window opened and closed between two checks. With a window from 14:00 to 15:00
    // and checks at 13:00 and 16:00, lateSecs becomes two hours. The shifted clock then reads
    // 14:00, so the group still gets its window in full length.
    const bool wasSkipped = m_lastCheck < group.window.start && group.window.End() < m_schedule.Now();
    if (wasSkipped && group.isScheduled && !group.WasDoneToday())
        group.lateSecs = m_schedule.Now() - group.window.start;
    const CTime now = m_schedule.Now() + -group.lateSecs;
    const bool isInWindow = group.window.Holds(now);
    const bool runsByItself = group.updater && !group.updater->IsManual();
    if (now > group.window.End() && !runsByItself)
        group.AdvanceToNextDay();

    if (group.isScheduled && isInWindow) {
        if (!group.WasDoneToday() && !group.updater && !group.isQueued)
            Push(group);
    } else if (runsByItself) {
        StopUpdater(group);
    } else {
        Remove(group);
    }
}

void CScheduler::RunNow(CGroupSchedule& group)
{
    if (!group.updater)
        StartUpdater(group, CHistDataUpdater::StartedBy::User);
    TellWatcher();
}

void CScheduler::StopUpdater(CGroupSchedule& group)
{
    if (!group.updater)
        return;
    const bool isScheduled = !group.updater->IsManual(), hasFailed = group.updater->HasFailed();
    EndUpdater(group);
    if (isScheduled) {
        if (!hasFailed)  // after a failure the next Check starts the download again, as long as the window is open
            group.AdvanceToNextDay();
        Remove(group);
    }
    // Needed after a download by the user, for which Remove is not called: it may have held up its
    // own group at the head of the queue.
    StartNext();
    TellWatcher();
}

void CScheduler::Push(CGroupSchedule& group)
{
    m_queue.push_back(&group);
    group.isQueued = true;
    StartNext();
}

void CScheduler::Remove(CGroupSchedule& group)
{
    if (!std::exchange(group.isQueued, false))
        return;
    std::erase(m_queue, &group);
    StartNext();
}

void CScheduler::StartNext()
{
    // The first group stays in the queue during its download, so an updater there means that the
    // turn is taken.
    if (!m_queue.empty() && !m_queue.front()->updater)
        StartUpdater(*m_queue.front(), CHistDataUpdater::StartedBy::Schedule);
}

void CScheduler::StartUpdater(CGroupSchedule& group, CHistDataUpdater::StartedBy startedBy)
{
    for (const CSchedule::Place& place : m_schedule.AllGroups()) {
        if (&place.group != &group)
            continue;
        group.updater = std::make_unique<CHistDataUpdater>(place, startedBy);
        group.updater->Start(m_hWnd);
        SetTimer(PROGRESS_TIMER, PROGRESS_MS);
    }
}

// Ends the group's download, and stores which of its tasks are complete.
void CScheduler::EndUpdater(CGroupSchedule& group)
{
    if (!group.updater)
        return;
    if (!group.updater->HasEnded())
        group.updater->Stop();
    for (int task = 0; task < group.updater->GetEndedTasks(); ++task)
        group.SetLastDuty(group.tasks.at(task));
    group.hasFailed = group.updater->HasFailed();
    group.updater.reset();
}

void CScheduler::OnTimer(UINT_PTR id)
{
    if (id == CHECK_TIMER)
        return Check();
    const auto groups = m_schedule.AllGroups();
    if (std::ranges::none_of(groups, [](const CSchedule::Place& place) { return place.group.updater != nullptr; }))
        KillTimer(PROGRESS_TIMER);
    TellWatcher();
}

LRESULT CScheduler::OnRefreshed(WPARAM, LPARAM)
{
    // The message does not tell which download has ended, so all groups are searched.
    for (const CSchedule::Place& place : m_schedule.AllGroups()) {
        if (place.group.updater && place.group.updater->HasEnded())
            StopUpdater(place.group);
    }
    return 0;
}

void CScheduler::TellWatcher() const
{
    if (m_watcher)
        m_watcher();
}
