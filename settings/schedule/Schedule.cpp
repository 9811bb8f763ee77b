/*
 * Reads the download plan from the configuration, overlays it with the user's stored settings, and
 * works out each group's next window and state. CSchedule owns a tree of exchanges, types and
 * groups; the groups share the clock of the schedule and the free days of their exchange by
 * reference. Load builds the tree first and then calls LoadSettings on each group, because the
 * stored values replace those of the configuration. Windows are stored as clock times without a
 * date, and ParseTime gives them one again.
 */
#include "settings/schedule/Schedule.h"

#include "app/settings/Config.h"
#include "modules/xml/XmlDoc.h"
#include "settings/schedule/Scheduler.h"

namespace {

constexpr const char* POLICIES = "HistPolicy";
constexpr const char* TIMES = "HistSchTime";
constexpr const char* DUTIES = "HistLastDuty";

std::vector<int> ReadNumbers(cstr list)
{
    std::vector<int> numbers;
    for (cstr item : Split(list, ',', EmptyParts::Skip))
        numbers.push_back(ToInt(item));
    return numbers;
}

// Returns 180500 for "18:05".
std::optional<int> ReadClock(cstr text)
{
    const std::vector<CString> parts = Split(text, ':');
    if (parts.size() != 2)
        return std::nullopt;
    const int hour = ToInt(parts[0]), minute = ToInt(parts[1]);
    return hour >= 0 && hour < 24 && minute >= 0 && minute < 60 ? std::optional((hour * 100 + minute) * 100)
                                                                : std::nullopt;
}

// Returns the entry with this ID, or adds one. If an element comes twice in the configuration, both fill the same
// entry.
template <class Entry, class Make>
Entry& FindOrAdd(std::vector<std::unique_ptr<Entry>>& entries, int id, Make make)
{
    // Entries are held by pointer, so a returned reference stays valid when the vector grows or is
    // sorted. The ID is set here, so make need not do it.
    const auto found = std::ranges::find(entries, id, [](const auto& entry) { return entry->id; });
    if (found != entries.end())
        return **found;
    entries.push_back(make());
    entries.back()->id = id;
    return *entries.back();
}

template <class Entry>
void SortById(std::vector<std::unique_ptr<Entry>>& entries)
{
    std::ranges::stable_sort(entries, {}, [](const auto& entry) { return entry->id; });
}

}  // namespace

CString DownloadWindow::ToText() const
{
    return start.Format("%H:%M") + "-" + End().Format("%H:%M");
}

bool ExchangeDays::IsFree(CTime moment) const
{
    const int date = moment.GetDate();
    // WeekdayOf counts Sunday as 0 and the configuration counts it as 1, hence the added 1: Friday
    // is 5 here and 6 in the list.
    return std::ranges::count(holidays, date) > 0 || std::ranges::count(excludedWeekdays, WeekdayOf(date) + 1) > 0;
}

// Moves by whole days and keeps the time of day. If the search reaches its limit, the day returned
// can still be a free one.
CTime ExchangeDays::SkipFree(CTime start) const
{
    // how many days are searched at most, in case a damaged calendar has no working day
    constexpr int longestBreak = 366;
    for (int days = 0; days < longestBreak && IsFree(start); ++days)
        start = start + SECONDS_PER_DAY;
    return start;
}

// The days and the clock are kept as references, so both must outlive the group. CSchedule owns
// the clock, and the ExchangeSchedule that holds the group owns the days.
CGroupSchedule::CGroupSchedule(const ExchangeDays& days, const WallClock& clock, cstr storedName)
    : m_days(days)
    , m_clock(clock)
    , m_storedName(storedName)
{
}

// Defined here and not in the header, where CHistDataUpdater is only declared: the unique_ptr
// needs the complete type to delete it.
CGroupSchedule::~CGroupSchedule() = default;

std::optional<DownloadWindow> CGroupSchedule::ParseTime(cstr text) const
{
    const std::vector<CString> ends = Split(text, '-');
    const auto first = ends.size() == 2 ? ReadClock(ends[0]) : std::nullopt;
    const auto last = ends.size() == 2 ? ReadClock(ends[1]) : std::nullopt;
    if (!first || !last)
        return std::nullopt;
    const CTime now = m_clock();
    const CTime start(now.GetDate(), *first);
    // For 18:00-07:00 the end is before the start and moves to the next day, which makes 13 hours.
    // Equal times give a window of length 0. At the very second of the end, today's window still
    // counts, as the test below asks for a later time.
    const CTime end = CTime(now.GetDate(), *last) + (*last < *first ? SECONDS_PER_DAY : 0);
    DownloadWindow next{start, end - start};
    if (now > next.End())
        next.start = next.start + SECONDS_PER_DAY;
    next.start = m_days.SkipFree(next.start);
    return next;
}

void CGroupSchedule::AdvanceToNextDay()
{
    window.start = m_days.SkipFree(window.start + SECONDS_PER_DAY);
    lateSecs = 0;
}

std::optional<CTime> CGroupSchedule::GetLastDone() const
{
    std::optional<CTime> last;
    for (const CTaInfo& task : tasks) {
        if (!task.lastDuty)
            return std::nullopt;
        // An empty optional compares as less than any time, so the first task sets the value. A
        // group without tasks returns nothing.
        last = std::max(last, task.lastDuty);
    }
    return last;
}

bool CGroupSchedule::WasDoneToday() const
{
    const std::optional<CTime> last = GetLastDone();
    return last && last->GetDate() == m_clock().GetDate();
}

// The order of the tests decides: a planned download comes before the queue, and the queue before
// the policy. A manual run falls through to the other states. Done holds only while the window is
// still today's; after AdvanceToNextDay the group is Scheduled again.
CGroupSchedule::State CGroupSchedule::GetState() const
{
    if (updater && !updater->IsManual())
        return Running;
    if (isQueued)
        return Waiting;
    if (!isScheduled)
        return NotScheduled;
    return WasDoneToday() && window.start.GetDate() == m_clock().GetDate() ? Done : Scheduled;
}

bool CGroupSchedule::IsManualRun() const
{
    return updater && updater->IsManual();
}

void CGroupSchedule::SetPolicy(bool scheduled)
{
    isScheduled = scheduled;
    GetUserReg().Save(POLICIES, m_storedName, isScheduled);
}

// Lateness belongs to the old window and is cleared with it. The stored text has no date, so
// LoadSettings computes the day anew.
void CGroupSchedule::SetTime(const DownloadWindow& next)
{
    window = next;
    lateSecs = 0;
    GetUserReg().Save(TIMES, m_storedName, window.ToText());
}

void CGroupSchedule::SetLastDuty(CTaInfo& task) const
{
    task.lastDuty = m_clock();
    GetUserReg().Save(DUTIES, NameOf(task), std::to_string(task.lastDuty->GetTime()));
}

void CGroupSchedule::LoadSettings()
{
    isScheduled = GetUserReg().Load(POLICIES, m_storedName, 0) != 0;
    if (const auto chosen = ParseTime(GetUserReg().Load(TIMES, m_storedName, "")))
        window = *chosen;
    for (CTaInfo& task : tasks) {
        if (const auto seconds = ParseNumber<std::int64_t>(GetUserReg().Load(DUTIES, NameOf(task), "")))
            task.lastDuty = CTime(*seconds);
    }
    // This must come last: GetState needs the policy, the window and the times of the tasks, which
    // are loaded above.
    if (GetState() == Done)
        AdvanceToNextDay();
}

// Group "1,1,1" with task 0 and frequencies 8 and 9 gives "1,1,1,0,89". The frequencies are part
// of the name, so a task whose frequencies change in the configuration finds no stored time and
// counts as never run.
CString CGroupSchedule::NameOf(const CTaInfo& task) const
{
    CString name = fmt::format("{},{},", m_storedName, task.id);
    for (const int frequency : task.frequencies)
        name += std::to_string(frequency);
    return name;
}

CSchedule::CSchedule(WallClock clock)
    : m_clock(std::move(clock))
{
}

void CSchedule::Load(const CXmlDoc& configuration)
{
    m_exchanges.clear();
    const auto text = [](pugi::xml_node element, const char* name) { return CString(element.attribute(name).value()); };
    for (const pugi::xml_node exchangeElement : configuration.GetRoot().child("HistData").children("Exch")) {
        const int exchangeId = exchangeElement.attribute("ID").as_int(-1);
        if (exchangeId < 0)
            continue;
        ExchangeSchedule& exchange =
            FindOrAdd(m_exchanges, exchangeId, [] { return std::make_unique<ExchangeSchedule>(); });
        std::ranges::copy(ReadNumbers(text(exchangeElement, "WeekDay")),
                          std::back_inserter(exchange.days.excludedWeekdays));
        std::ranges::copy(ReadNumbers(text(exchangeElement, "Holiday")), std::back_inserter(exchange.days.holidays));

        for (const pugi::xml_node typeElement : exchangeElement.children("Symbol")) {
            TypeSchedule& type = FindOrAdd(exchange.types, typeElement.attribute("Type").as_int(),
                                           [] { return std::make_unique<TypeSchedule>(); });
            type.name = text(typeElement, "Name");
            type.subTypes = text(typeElement, "SubType");
            for (const pugi::xml_node element : typeElement.children("SchGroup")) {
                const int groupId = element.attribute("ID").as_int();
                CGroupSchedule& group = FindOrAdd(type.groups, groupId, [&] {
                    return std::make_unique<CGroupSchedule>(exchange.days, m_clock,
                                                            fmt::format("{},{},{}", exchangeId, type.id, groupId));
                });
                group.name = text(element, "Name");
                group.isDefault = element.attribute("Default").as_int() == 1;
                // A missing or unreadable time leaves an empty window of 0 seconds. LoadSettings
                // may replace window later, but defaultWindow keeps the configured limits.
                group.defaultWindow = group.window = group.ParseTime(text(element, "Time")).value_or(DownloadWindow());
                for (const pugi::xml_node task : element.children("TA"))
                    group.tasks.push_back({task.attribute("ID").as_int(), ReadNumbers(text(task, "FreqType")), {}});
            }
            SortById(type.groups);
        }
        SortById(exchange.types);
    }
    // The settings wait until the whole configuration is read, because a repeated element can
    // still add tasks or holidays to a group that exists already.
    for (const Place& place : AllGroups())
        place.group.LoadSettings();
}

std::vector<CSchedule::Place> CSchedule::AllGroups(const std::function<bool(const Place&)>& fits) const
{
    std::vector<Place> places;
    for (const auto& exchange : m_exchanges) {
        for (const auto& type : exchange->types) {
            for (const auto& group : type->groups) {
                if (const Place place{*exchange, *type, *group}; !fits || fits(place))
                    places.push_back(place);
            }
        }
    }
    return places;
}
