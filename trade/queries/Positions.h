// Open futures and options. A position is a COrder whose `vol` is open and whose `matchPrice` is its average.
#pragma once

#include "ui/report/ReportHeaders.h"
#include "ui/trade/StockTradeRec.h"

class CReportRecordItemNumber;

std::span<const PelmFieldReport> GetPositionColumns();

// One for each contract, side, currency and offset, in the order of their first coming. Empty ones go.
std::vector<COrder> MergePositions(const std::vector<COrder>& positions);

void PreparePositionClose(COrder& position);

class CModeViewFutOptOIRec : public CStockTradeRec {
public:
    explicit CModeViewFutOptOIRec(const COrder& position);

    // From the market's price; without one the broker's figure stays. False: nothing has changed.
    bool UpdateProfitLoss();

    void GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics) override;

private:
    CXTPReportRecordItem* m_sideCell;
    CReportRecordItemNumber* m_gainCell;
    int m_moneyPerPoint = 0;
};
