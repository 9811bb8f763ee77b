// The cells of the rows of account queries.
#pragma once

#include "modules/trade/logic/Order.h"
#include "platform/drawing/DC.h"
#include "platform/report/ReportControl.h"
#include "ui/report/ValueCells.h"

// A quantity that can be clicked, anywhere in its cell. It keeps the colour of its row.
class CQuantityLink : public CReportRecordItemHyperlink<CReportRecordItemNumber> {
public:
    using CReportRecordItemHyperlink::CReportRecordItemHyperlink;

    void OnClick(XTP_REPORTRECORDITEM_CLICKARGS* args) override
    {
        args->pControl->NotifyOfCell(XTP_NM_REPORT_HYPERLINK, *args, 0);
    }

    void OnDrawCaption(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics) override
    {
        args->pDC->SetFont(metrics->font.WithUnderline());
        args->pDC->DrawText(metrics->strText, GetTextRect(args->rcItem), DT_CELL | metrics->nColumnAlignment);
    }
};

inline void AddProductCell(CXTPReportRecord& row, const COrder& order)
{
    row.AddItem<CReportRecordItemProdID>(order.FormatSymbolString(), order.prodId);
}

inline void AddQuantityCell(CXTPReportRecord& row, double quantity, bool isLink = false)
{
    if (isLink)
        row.AddItem<CQuantityLink>(quantity);
    else
        row.AddItem<CReportRecordItemNumber>(quantity);
}
