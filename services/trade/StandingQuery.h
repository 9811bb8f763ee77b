#pragma once

#include "modules/trade/Request.h"

#include <functional>

// A query that is repeated for as long as a session lasts; one at a time is under way.
class CStandingQuery {
public:
    using Clock = std::chrono::steady_clock;

    struct Plan {
        const char* name;  // name for the log
        std::function<TSRequestPtr()> make;
        std::function<bool(const ITSResult&)> take;  // false: the answer is of no use
        std::chrono::seconds period;
        bool retriesSoon = false;  // after a failure, asks again within a minute
    };

    CStandingQuery(Plan plan, Clock::time_point firstAt);
    CStandingQuery(const CStandingQuery&) = delete;
    ~CStandingQuery();

    // Asks anew even while a query is under way: its answer may be older than what has happened.
    void MakeDue() { m_dueAt = {}; }

    // Takes an answer that has come, gives up one that takes too long, and asks when it is due.
    void Serve(const NyTP_NOTIFYPARAM& notify, Clock::time_point now);

private:
    void Finish(Clock::time_point now);

    const Plan m_plan;
    TSRequestPtr m_request;
    Clock::time_point m_dueAt, m_giveUpAt;
};
