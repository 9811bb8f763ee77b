#pragma once

#include "modules/records/TradeSessions.h"
#include "platform/core/String.h"

// A trading day without its breaks. A place on it is the seconds of trading since the open.
class CTimeAxis {
public:
    struct Label {
        int place = 0;
        CString text;
        bool operator==(const Label&) const = default;
    };

    CTimeAxis() = default;
    // Sessions in seconds of the day, in the order they are traded. Closing trades come late, so the last is prolonged,
    // and those of the others count as well.
    CTimeAxis(const TradeSessions& sessions, int allowanceSecs);

    void Include(const TradeSessions& others);
    // how far the labels are apart; an hour unless it is set
    void SetLabelStep(int seconds) { m_labelStepSecs = seconds; }

    int GetLength() const;
    int GetPlace(int time) const;  // a time in a break lies where its sessions meet, one outside the day at an end
    bool Contains(int time) const;
    std::int64_t Unroll(int time) const;  // adds a day after midnight, so that times compare

    // The open, each full hour, each break as "12:00/13:30", and the close.
    std::vector<Label> GetLabels() const;

private:
    TradeSessions m_sessions;  // rising: past midnight the seconds count on
    int m_allowanceSecs = 0;
    int m_labelStepSecs = 3600;
};
