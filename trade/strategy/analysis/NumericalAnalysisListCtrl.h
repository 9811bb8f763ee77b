#pragma once

#include "trade/strategy/analysis/AnaList.h"
#include "ui/report/VeltReportCtrl.h"

// Profit and Greeks of the chosen line, a row for each price of the index.
class CNumericalAnalysisListCtrl : public CVeltReportCtrl {
public:
    explicit CNumericalAnalysisListCtrl(const CAnaList& model)
        : m_model(model)
    {
    }

    void InitColumns();
    void FillNumericList();  // fills the table again; the selected price stays selected

protected:
    void GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics) override;

private:
    const CAnaList& m_model;
    std::span<const OptionCalcEng::Point> m_points;
    int m_lowest = 0, m_step = 1;  // price in the first row, and the step from row to row
    std::optional<int> m_selectedPrice;
    // The row in which the table itself has selected the nearest price. The user's price may be out of range for a
    // while.
    int m_selectedRow = -1;
};
