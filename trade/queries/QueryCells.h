// The cells used in the tables of account queries.
#pragma once

#include "platform/drawing/DC.h"
#include "platform/report/ReportControl.h"
#include "ui/report/ValueCells.h"
#include "ui/trade/StockTradeRec.h"

// A row in the table of an account query. Each answer creates all rows anew.
class CQueryRow : public CStockTradeRec {
public:
    using CStockTradeRec::CStockTradeRec;

    CString GetKey() const override
    {
        const COrder& held = GetOrder();
        return fmt::format("{} {} {} {} {} {} {} {} {}", held.accountId, held.prodId, held.bs, held.prodId2, held.bs2,
                           held.tradeType, held.offset, held.currencyCode, held.orderNo);
    }
};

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
