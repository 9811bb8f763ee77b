#pragma once

#include "trade/strategy/views/DealRow.h"

class CVeltReportCtrl;

// The legs of a combination as rows of a report, with the functions that change all of them.
class CLegRows {
public:
    explicit CLegRows(CVeltReportCtrl& report)
        : m_report(report)
    {
    }

    std::vector<CDealRow*> GetAll() const;
    std::vector<CDealRow*> GetTicked() const;
    CDealRow* Find(cstr bucketKey) const;
    std::vector<StrategyLeg> GetLegs() const;

    void Add(StrategyLeg leg);
    void Show(const std::vector<StrategyLeg>& legs);  // makes `legs` the only rows; existing rows are updated
    // removes these legs, except those that may be live at the broker
    void Remove(const std::vector<StrategyLeg>& legs);

    // Moves all options that aren't locked to the next strike. If one of them has none, nothing moves, and its row is
    // returned; otherwise null.
    const CDealRow* ShiftStrikes(bool areHigher);
    void Multiply(int times);  // multiplies all quantities; `times` 1 sets each to one contract

private:
    CVeltReportCtrl& m_report;
};
