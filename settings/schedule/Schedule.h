// When the history of which symbols is fetched ahead of need: rules and settings, without threads and windows.
// All times are those that the machine's clock on the wall shows.
#pragma once

#include "platform/core/Calendar.h"

#include <functional>
#include <memory>

class CHistDataUpdater;
class CXmlDoc;

using WallClock = std::function<CTime()>;  // the market's time

// Bars of one kind of symbols.
struct CTaInfo {
    int id = 0;
    std::vector<int> frequencies;
    std::optional<CTime> lastDuty;  // when its last complete run was; nothing: never
};

struct DownloadWindow {
    CTime start;
    std::int64_t seconds = 0;

    CTime End() const { return start + seconds; }
    bool Holds(CTime moment) const { return start <= moment && moment <= End(); }
    CString ToText() const;  // "18:00-07:00"
};

struct ExchangeDays {
    std::vector<int> excludedWeekdays;  // 1 Sunday ... 7 Saturday
    std::vector<int> holidays;          // dates

    bool IsFree(CTime moment) const;
    CTime SkipFree(CTime start) const;
};

// The tasks that share a time of the night.
class CGroupSchedule {
public:
    enum State { Running, Scheduled, Done, NotScheduled, Waiting };

    CGroupSchedule(const ExchangeDays& days, const WallClock& clock, cstr storedName);
    ~CGroupSchedule();

    // Reads "HH:MM-HH:MM"; an end before the start is on the next day. Answers today's window, or the first later one
    // that has not ended; nothing for a text without times.
    std::optional<DownloadWindow> ParseTime(cstr text) const;
    void AdvanceToNextDay();

    std::optional<CTime> GetLastDone() const;  // nothing while one of its tasks has never run
    bool WasDoneToday() const;
    State GetState() const;
    bool IsManualRun() const;

    // These setters also store their values.
    void SetPolicy(bool isScheduled);
    void SetTime(const DownloadWindow& window);
    void SetLastDuty(CTaInfo& task) const;
    void LoadSettings();

    int id = 0;
    CString name;
    bool isDefault = false;  // chosen in the dialog of the usual schedule
    DownloadWindow window, defaultWindow;
    bool isScheduled = false;
    bool isQueued = false;
    std::vector<CTaInfo> tasks;
    std::unique_ptr<CHistDataUpdater> updater;  // null unless a download runs
    bool hasFailed = false;                     // the last download failed

private:
    CString NameOf(const CTaInfo& task) const;

    const ExchangeDays& m_days;
    const WallClock& m_clock;
    const CString m_storedName;  // "exchange,type,group"
};

struct TypeSchedule {
    int id = 0;
    CString name, subTypes;
    std::vector<std::unique_ptr<CGroupSchedule>> groups;
};

struct ExchangeSchedule {
    int id = 0;
    CString name;  // name in the quote service; empty: the exchange is not listed there
    ExchangeDays days;
    std::vector<std::unique_ptr<TypeSchedule>> types;
};

class CSchedule {
public:
    explicit CSchedule(WallClock clock);

    void Load(const CXmlDoc& configuration);  // reads what the user has changed, too

    CTime Now() const { return m_clock(); }
    const std::vector<std::unique_ptr<ExchangeSchedule>>& Exchanges() const { return m_exchanges; }

    struct Place {
        ExchangeSchedule& exchange;
        TypeSchedule& type;
        CGroupSchedule& group;
    };
    // All groups in the order in which they are shown; with a condition, only those that fit.
    std::vector<Place> AllGroups(const std::function<bool(const Place&)>& fits = {}) const;

private:
    const WallClock m_clock;
    std::vector<std::unique_ptr<ExchangeSchedule>> m_exchanges;
};
