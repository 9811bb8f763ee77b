#pragma once

#include "protocol/broker/LoginRecords.h"

#include <set>

// The trading dates of one service, as the broker last gave them. They are passed on to the trade module.
class CTradeDates {
public:
    explicit CTradeDates(CString tsid)
        : m_tsid(std::move(tsid))
    {
    }

    // Replaces the dates of the same kind. Dates that cannot be right are left out. `now` is the server's time.
    void Take(const ITSResultTDate& answer, CTime now);
    void Clear();
    bool IsEmpty() const { return m_dates.empty(); }

    // Replaces dates that have ended by the next ones. Returns the kinds of account for which the broker must be asked
    // for new dates. Until the broker has sent these, a kind is returned again after at most a minute.
    std::set<int> RollOver(CTime now);

private:
    void Publish() const;

    CString m_tsid;
    // The trading dates that the broker has sent, by their kind and sub-key.
    std::map<std::pair<int, int>, NyTP_TDATE_RECORD> m_dates;
    std::map<int, NyTP_ACCTDATE_RECORD> m_accountDates;  // by kind of account
};
