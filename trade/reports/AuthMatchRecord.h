#pragma once

#include "trade/reports/ReportCells.h"
#include "ui/trade/StockTradeRec.h"

class CAuthMatchReportCtrl;

// CAuthMatchRecord: one record used for all rows of a report. Before a cell is drawn or clicked, the record is filled
// with that row's data.
class CAuthMatchRecord : public CStockTradeRec {
public:
    explicit CAuthMatchRecord(const CAuthMatchReportCtrl& report);

    CString GetItemString(const CXTPReportRow& row, int item) const override;
    void GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics) override;

private:
    std::optional<ReportCell> CellOf(const CXTPReportRow& row) const;
    ReportField FieldOf(int item) const;

    const CAuthMatchReportCtrl& m_report;
};
