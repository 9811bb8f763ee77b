#include "ui/report/VeltBaseRecItem.h"

#include "platform/report/ReportControl.h"

void CVeltBaseRecItem::Draw(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics)
{
    if (!m_enabled)
        args->pDC->SetTextColor(GetTheme().faint);
    DrawContent(*args, *metrics);
}

void CVeltBaseRecItem::OnClick(XTP_REPORTRECORDITEM_CLICKARGS* args)
{
    // GetCellMetrics sets up this cell for the clicked row, because in virtual mode one cell stands for all rows.
    args->pControl->GetCellMetrics(*args);
    if (m_enabled)
        OnEnabledClick(*args);
}

void CVeltBaseRecItem::Announce(int code, const XTP_REPORTRECORDITEM_CLICKARGS& cell)
{
    cell.pControl->RedrawControl();
    cell.pControl->NotifyOfCell(code, cell);
}

CRect CVeltBaseRecItem::GetPart(const CRect& cell, int index, int count)
{
    const auto edge = [&](int place) { return cell.left + cell.Width() * place / count; };
    return {edge(index), cell.top, edge(index + 1), cell.bottom};
}
