#pragma once

#include "trade/strategy/views/DealRow.h"

class CVeltReportCtrl;

// The legs of a combination as the rows of a report, and what is done to all of them at once.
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

    void Add(StrategyLeg leg);                          // unless it can't be traded any more
    void Show(const std::vector<StrategyLeg>& legs);    // in place of all others; rows that are there stay
    void Remove(const std::vector<StrategyLeg>& legs);  // except legs that may be live

    // All options move, or none: then the answer is the one at the end of its chain.
    const CDealRow* ShiftStrikes(bool areHigher);
    void Multiply(int times);  // 1: back to one contract each

private:
    CVeltReportCtrl& m_report;
};
