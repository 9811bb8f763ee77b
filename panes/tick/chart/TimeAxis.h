#pragma once

#include "modules/records/TradeSessions.h"
#include "platform/core/String.h"

// The time axis of a trading day, without the breaks. A place on it is a number of trading seconds since the open.
class CTimeAxis {
public:
    struct Label {
        int place = 0;
        CString text;
        bool operator==(const Label&) const = default;
    };

    CTimeAxis() = default;
    // `sessions` are in seconds of the day and in the order of trading. Closing trades come late, so the last session
    // is longer by `allowanceSecs`. Include adds sessions of other symbols.
    CTimeAxis(const TradeSessions& sessions, int allowanceSecs);

    void Include(const TradeSessions& others);
    // the time between two labels, an hour by default
    void SetLabelStep(int seconds) { m_labelStepSecs = seconds; }

    int GetLength() const;
    // A time in a break gets the place where the sessions before and after it meet. A time outside the trading day gets
    // the nearer end of the axis.
    int GetPlace(int time) const;
    bool Contains(int time) const;
    std::int64_t Unroll(int time) const;  // adds 24 hours to times after midnight, so that they compare correctly

    // Labels for the open, each full hour, each break ("12:00/13:30"), and the close.
    std::vector<Label> GetLabels() const;

private:
    TradeSessions m_sessions;  // in rising order: times after midnight are above 24 hours
    int m_allowanceSecs = 0;
    int m_labelStepSecs = 3600;
};
