// Says when the history of which symbols is downloaded, before anybody needs it. Only rules and settings, no threads or
// windows. All times are the market's.
#pragma once

#include "platform/core/Calendar.h"

#include <functional>
#include <memory>

class CHistDataUpdater;
class CXmlDoc;

using WallClock = std::function<CTime()>;  // returns the market's present time

// A download task: bars of some frequencies, for one kind of symbols.
struct CTaInfo {
    int id = 0;
    std::vector<int> frequencies;
    std::optional<CTime> lastDuty;  // when all data of this task were last downloaded; nullopt: never
};

struct DownloadWindow {
    CTime start;
    std::int64_t seconds = 0;

    CTime End() const { return start + seconds; }
    bool Holds(CTime moment) const { return start <= moment && moment <= End(); }
    CString ToText() const;  // returns a text such as "18:00-07:00"
};

struct ExchangeDays {
    std::vector<int> excludedWeekdays;  // 1 Sunday ... 7 Saturday
    std::vector<int> holidays;          // dates as yyyymmdd

    bool IsFree(CTime moment) const;
    CTime SkipFree(CTime start) const;
};

// CGroupSchedule: a group of download tasks that run at the same time of day.
class CGroupSchedule {
public:
    enum State { Running, Scheduled, Done, NotScheduled, Waiting };

    CGroupSchedule(const ExchangeDays& days, const WallClock& clock, cstr storedName);
    ~CGroupSchedule();

    // Reads "HH:MM-HH:MM", where an end before the start is on the next day. Returns today's window or, if that has
    // ended, the next one. Nothing if the text contains no times.
    std::optional<DownloadWindow> ParseTime(cstr text) const;
    void AdvanceToNextDay();

    // Returns when the group's latest download was complete; nothing if one of its tasks has never run.
    std::optional<CTime> GetLastDone() const;
    bool WasDoneToday() const;
    State GetState() const;
    bool IsManualRun() const;

    // SetPolicy, SetTime and SetLastDuty also store the value in the settings.
    void SetPolicy(bool isScheduled);
    void SetTime(const DownloadWindow& window);
    void SetLastDuty(CTaInfo& task) const;
    void LoadSettings();

    int id = 0;
    CString name;
    bool isDefault = false;  // true: the button for the defaults in CHistDefaultDlg selects this group
    DownloadWindow window, defaultWindow;
    // How much later than planned `window` opens, after the clock has leapt over it: the market can skip its nights,
    // and a computer can sleep.
    std::int64_t lateSecs = 0;
    bool isScheduled = false;
    bool isQueued = false;
    std::vector<CTaInfo> tasks;
    std::unique_ptr<CHistDataUpdater> updater;  // the running download; null while there is none
    bool hasFailed = false;                     // true if the last download has failed

private:
    CString NameOf(const CTaInfo& task) const;

    const ExchangeDays& m_days;
    const WallClock& m_clock;
    const CString m_storedName;  // the name under which the settings are stored: "exchange,type,group"
};

struct TypeSchedule {
    int id = 0;
    CString name, subTypes;
    std::vector<std::unique_ptr<CGroupSchedule>> groups;
};

struct ExchangeSchedule {
    int id = 0;
    CString name;  // the name in the quote service; empty if that does not know the exchange
    ExchangeDays days;
    std::vector<std::unique_ptr<TypeSchedule>> types;
};

class CSchedule {
public:
    explicit CSchedule(WallClock clock);

    void Load(const CXmlDoc& configuration);  // reads the configuration, and what the user has changed in his settings

    CTime Now() const { return m_clock(); }
    const std::vector<std::unique_ptr<ExchangeSchedule>>& Exchanges() const { return m_exchanges; }

    struct Place {
        ExchangeSchedule& exchange;
        TypeSchedule& type;
        CGroupSchedule& group;
    };
    // Returns the groups in the order in which they are shown. With `fits`, only those for which it returns true.
    std::vector<Place> AllGroups(const std::function<bool(const Place&)>& fits = {}) const;

private:
    const WallClock m_clock;
    std::vector<std::unique_ptr<ExchangeSchedule>> m_exchanges;
};
