#pragma once

#include "protocol/broker/LoginRecords.h"

#include <set>

// The trading dates of one service, as the broker last gave them. It hands them on to the trade module.
class CTradeDates {
public:
    explicit CTradeDates(CString tsid)
        : m_tsid(std::move(tsid))
    {
    }

    // Replaces the dates of the same kind; those that make no sense are left out. `now` is the server's time.
    void Take(const ITSResultTDate& answer, CTime now);
    void Clear();
    bool IsEmpty() const { return m_dates.empty(); }

    // Replaces dates that have ended by the next ones. Answers their kinds of account, which are to be asked for now;
    // they come up again within a minute, until the broker has given later dates.
    std::set<int> RollOver(CTime now);

private:
    void Publish() const;

    CString m_tsid;
    std::map<std::pair<int, int>, NyTP_TDATE_RECORD> m_dates;  // by kind and sub-key
    std::map<int, NyTP_ACCTDATE_RECORD> m_accountDates;        // by kind of account
};

// A random time, so that the broker does not get all its clients at once.
int SecondsUntilRetry();
