#pragma once

#include "modules/trade/Request.h"
#include "services/Retry.h"

#include <functional>

// A query that is repeated during a session, and after a failure as CRetry says. Only one request is under way at a
// time.
class CStandingQuery {
public:
    using Clock = std::chrono::steady_clock;

    struct Plan {
        const char* name;  // name for the log
        std::function<TSRequestPtr()> make;
        // `take` stores what the broker has answered. False: the answer is an error or unusable, which is logged as a
        // failure.
        std::function<bool(const ITSResult&)> take;
        std::chrono::seconds period;
    };

    CStandingQuery(Plan plan, Clock::time_point firstAt);
    CStandingQuery(const CStandingQuery&) = delete;
    ~CStandingQuery();

    // Makes the next Serve ask again, even if a request is under way, whose answer may be out of date.
    void MakeDue() { m_dueAt = {}; }

    // Serve handles an answer that has arrived, gives up a request that takes too long, and asks again when it is time.
    // Call it regularly.
    void Serve(const NyTP_NOTIFYPARAM& notify, Clock::time_point now);

private:
    void Finish();

    const Plan m_plan;
    TSRequestPtr m_request;
    Clock::time_point m_dueAt, m_giveUpAt;
    CRetry m_retry{[this] { MakeDue(); }};
};
