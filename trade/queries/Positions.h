// Open futures and options. In the COrder of a position, `vol` is the open quantity and `matchPrice` its average price.
// `price2` is the average price of a second leg.
#pragma once

#include "trade/queries/QueryCells.h"
#include "ui/report/ReportHeaders.h"

class CReportRecordItemNumber;

std::span<const PelmFieldReport> GetPositionColumns();

// Joins positions with the same contracts, side, currency and offset. They stay in the order of their first position;
// empty ones are left out.
std::vector<COrder> MergePositions(const std::vector<COrder>& positions);

void PreparePositionClose(COrder& position);

// A row of an open position. A second leg has a row of its own below the first, which shows the profit of both.
class CModeViewFutOptOIRec : public CQueryRow {
public:
    enum Leg { First, Second };

    explicit CModeViewFutOptOIRec(const COrder& position, Leg leg = First);

    CString GetKey() const override { return CQueryRow::GetKey() + (m_gainCell ? "" : " 2"); }

    // Calculates the profit from the market's price; without one, the broker's figure stays. Returns false if nothing
    // has changed.
    bool UpdateProfitLoss();

    void GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics) override;

protected:
    COLORREF BuySellMode() const override { return TintOf(GetOrder().GetNetSide()); }

private:
    void AddSums();

    char m_side;
    CXTPReportRecordItem* m_sideCell;
    CReportRecordItemNumber* m_gainCell = nullptr;
};
