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

    void Add(StrategyLeg leg);                          // does nothing if the leg can't be traded any more
    void Show(const std::vector<StrategyLeg>& legs);    // removes all other rows; rows that are there already stay
    void Remove(const std::vector<StrategyLeg>& legs);  // keeps legs that may be live

    // Moves all options to the next strike. If one of them has none, nothing moves, and that row is returned.
    const CDealRow* ShiftStrikes(bool areHigher);
    void Multiply(int times);  // `times` 1: back to one contract for each leg

private:
    CVeltReportCtrl& m_report;
};
