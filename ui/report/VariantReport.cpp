/*
 * Draws, measures and sorts cells that hold several items. GetCaption joins the items' captions
 * with line breaks, and GetIdealWidth splits such a text again to find its widest line. Drawing
 * goes item by item, each with its own metrics. The row takes its height from the captions, not
 * from the band heights given to AddSubItem.
 */
#include "ui/report/VariantReport.h"

#include "modules/utility/TextUtil.h"
#include "platform/drawing/Scoped.h"

namespace {

constexpr int GAP = 4;  // between the values of a cell

const MadeByName<CPelmVariantReportCtrl> byName{"CPelmVariantReportCtrl"};

bool HasSeveral(const CXTPReportRecordItem& item)
{
    const auto* variant = dynamic_cast<const CPelmReportRecordItemVariant*>(&item);
    return variant && variant->GetSubItemCount() > 1;
}

}  // namespace

CString CPelmReportRecordItemVariant::GetCaption(const CXTPReportColumn* column) const
{
    CString text;
    for (int index = 0; index < GetSubItemCount(); ++index)
        text += (text.empty() ? "" : "\n") + GetSubItem(index)->GetCaption(column);
    return text;
}

// Cells with several values have no order among each other, and come before all others.
int CPelmReportRecordItemVariant::Compare(const CXTPReportColumn* column, const CXTPReportRecordItem* other) const
{
    // Gives -1 if only this cell has several values, 1 if only the other has, and 0 if both have.
    if (HasSeveral(*this) || HasSeveral(*other))
        return HasSeveral(*other) - HasSeveral(*this);
    return CXTPReportRecordItem::Compare(column, other);
}

int CPelmReportRecordItemVariant::GetIdealWidth(const XTP_REPORTRECORDITEM_METRICS& metrics) const
{
    int widest = 0;
    for (XTP_REPORTRECORDITEM_METRICS line = metrics; cstr text : Split(metrics.strText, '\n')) {
        line.strText = ConvertNumber(text);
        widest = std::max(widest, CXTPReportRecordItem::GetIdealWidth(line));
    }
    return widest;
}

void CPelmReportRecordItemVariant::OnDrawCaption(XTP_REPORTRECORDITEM_DRAWARGS* args,
                                                 XTP_REPORTRECORDITEM_METRICS* metrics)
{
    CDC& dc = *args->pDC;
    XTP_REPORTRECORDITEM_DRAWARGS band = *args;
    // The band starts out empty at the top of the cell, and each pass moves it down. Two equal
    // items in a cell from 10 to 50 get 10 to 30 and 30 to 50.
    band.rcItem.bottom = band.rcItem.top;
    for (int index = 0; index < GetSubItemCount(); ++index) {
        const int height = GetBandHeight(index) > 0 ? GetBandHeight(index) : args->rcItem.Height() / GetSubItemCount();
        band.rcItem.top = std::exchange(band.rcItem.bottom, band.rcItem.bottom + height);
        // The item starts from the metrics of the whole cell and may change them, so font and
        // colour are set only after its GetItemMetrics.
        XTP_REPORTRECORDITEM_METRICS own = *metrics;
        own.strText = GetSubItem(index)->GetCaption(args->pColumn);
        GetSubItem(index)->GetItemMetrics(&band, &own);
        const ScopedState state(dc);
        const ScopedClip clip(dc, band.rcItem);
        dc.SetFont(own.font);
        dc.SetTextColor(own.clrForeground);
        GetSubItem(index)->OnDrawCaption(&band, &own);
    }
}

int CPelmVariantReportRow::GetHeight() const
{
    const int lineHeight = GetControl()->GetPaintManager()->m_textFont.GetHeight() + GAP;
    int highest = CXTPReportRow::GetHeight();
    for (int cell = 0; cell < GetRecord()->GetItemCount(); ++cell) {
        const auto* variant = dynamic_cast<const CPelmReportRecordItemVariant*>(GetRecord()->GetItem(cell));
        int lines = 0;
        // Empty captions need no line, and ordinary cells add none. Three filled items at a line
        // height of 20 make the row at least 60 high.
        for (int index = 0; variant && index < variant->GetSubItemCount(); ++index)
            lines += !variant->GetSubItem(index)->GetCaption().empty();
        highest = std::max(highest, lines * lineHeight);
    }
    return highest;
}
