#include "platform/report/ReportRecordItem.h"

#include "platform/drawing/Scoped.h"
#include "platform/drawing/Theme.h"
#include "platform/report/ReportControl.h"

#include <cmath>

namespace {

constexpr int checkboxWidth = checkMarkSize + 2 * Measure::cellPadding;

template <class Value>
int Order(const Value& first, const Value& second)
{
    return first < second ? -1 : second < first ? 1 : 0;
}

}  // namespace

int CXTPReportRecordItem::HitTestHyperlink(const CRect& cell, const XTP_REPORTRECORDITEM_METRICS& metrics,
                                           CPoint point) const
{
    for (int index = 0; index < GetHyperlinksCount(); ++index) {
        if (GetLinkRect(cell, metrics, m_links[index]).PtInRect(point))
            return index;
    }
    return -1;
}

int CXTPReportRecordItem::Compare(const CXTPReportColumn* column, const CXTPReportRecordItem* other) const
{
    const int byText = CompareNoCase(GetCaption(column), other->GetCaption(column));
    return byText != 0 ? byText : Order(IsChecked(), other->IsChecked());
}

void CXTPReportRecordItem::GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS*, XTP_REPORTRECORDITEM_METRICS* metrics)
{
    if (m_textColor != CLR_DEFAULT)
        metrics->clrForeground = m_textColor;
    if (m_backgroundColor != CLR_DEFAULT)
        metrics->clrBackground = m_backgroundColor;
    if (m_bold)
        metrics->font = metrics->font.WithWeight(FW_BOLD);
}

void CXTPReportRecordItem::Draw(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics)
{
    if (m_hasCheckbox) {
        CRect cell = args->rcItem;
        DrawCheckMark(*args->pDC, metrics->strText.IsEmpty() ? cell : TakeLeft(cell, checkboxWidth), IsChecked());
    }
    OnDrawCaption(args, metrics);
}

void CXTPReportRecordItem::OnDrawCaption(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics)
{
    CDC& dc = *args->pDC;
    const auto drawText = [&] {
        dc.DrawText(metrics->strText, GetTextRect(args->rcItem), DT_CELL | metrics->nColumnAlignment);
    };
    if (m_links.empty())
        return void(drawText());

    const ScopedState state(dc);
    for (const CXTPReportHyperlink link : m_links) {
        const CRect rect = GetLinkRect(args->rcItem, *metrics, link);
        {
            const ScopedClip clip(dc, rect);
            dc.SetFont(metrics->font.WithUnderline());
            dc.SetTextColor(GetTheme().accent);
            drawText();
        }
        dc.ExcludeClipRect(rect);
    }
    drawText();
}

int CXTPReportRecordItem::GetIdealWidth(const XTP_REPORTRECORDITEM_METRICS& metrics) const
{
    return metrics.font.GetTextWidth(metrics.strText) - GetTextRect({}).Width();
}

void CXTPReportRecordItem::OnClick(XTP_REPORTRECORDITEM_CLICKARGS* args)
{
    CXTPReportControl& control = *args->pControl;
    const XTP_REPORTRECORDITEM_METRICS metrics = control.GetCellMetrics(*args);
    if (m_hasCheckbox && (metrics.strText.IsEmpty() || args->ptClient.x < args->rcItem.left + checkboxWidth)) {
        SetChecked(!IsChecked());
        control.RedrawControl();
        control.NotifyOfCell(XTP_NM_REPORT_CHECKED, *args);
    } else if (const int link = HitTestHyperlink(args->rcItem, metrics, args->ptClient); link >= 0) {
        control.NotifyOfCell(XTP_NM_REPORT_HYPERLINK, *args, link);
    } else if (m_editable && args->pColumn->IsEditable()) {
        control.EditItem(*args);
    }
}

bool CXTPReportRecordItem::OnEditChanged(const XTP_REPORTRECORDITEM_ARGS&, cstr text)
{
    m_caption = text;
    return true;
}

CRect CXTPReportRecordItem::GetTextRect(CRect cell) const
{
    cell.DeflateRect(m_hasCheckbox ? checkboxWidth : Measure::cellPadding, 0, Measure::cellPadding, 0);
    return cell;
}

CRect CXTPReportRecordItem::GetLinkRect(const CRect& cell, const XTP_REPORTRECORDITEM_METRICS& metrics,
                                        CXTPReportHyperlink link) const
{
    const CRect text = GetTextRect(cell);
    const int spare = std::max(text.Width() - metrics.font.GetTextWidth(metrics.strText), 0);
    const int start = text.left
                      + (metrics.nColumnAlignment & DT_RIGHT    ? spare
                         : metrics.nColumnAlignment & DT_CENTER ? spare / 2
                                                                : 0);
    const auto edgeAt = [&](int position) { return start + metrics.font.GetTextWidth(metrics.strText.Left(position)); };
    return text & CRect(edgeAt(link.begin), text.top, edgeAt(link.begin + link.length), text.bottom);
}

CXTPReportRecordItemNumber::CXTPReportRecordItemNumber(double value, cstr format)
    : m_value(value)
{
    SetFormatString(format);
}

CString CXTPReportRecordItemNumber::GetCaption(const CXTPReportColumn* column) const
{
    const CString set = CXTPReportRecordItem::GetCaption(column);
    return set.IsEmpty() ? Format(GetFormatString(), m_value) : set;
}

int CXTPReportRecordItemNumber::Compare(const CXTPReportColumn* column, const CXTPReportRecordItem* other) const
{
    const auto* number = dynamic_cast<const CXTPReportRecordItemNumber*>(other);
    return number ? Order(m_value, number->m_value) : CXTPReportRecordItem::Compare(column, other);
}

void CXTPReportRecordItemNumber::GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS* args,
                                                XTP_REPORTRECORDITEM_METRICS* metrics)
{
    metrics->font = args->pControl->GetPaintManager()->m_figuresFont;
    CXTPReportRecordItem::GetItemMetrics(args, metrics);
}

bool CXTPReportRecordItemNumber::OnEditChanged(const XTP_REPORTRECORDITEM_ARGS&, cstr text)
{
    const auto typed = ParseNumber<double>(Trimmed(text));
    if (!typed || !std::isfinite(*typed))
        return false;
    m_value = *typed;
    SetCaption("");
    return true;
}

CXTPReportRecordItemDateTime::CXTPReportRecordItemDateTime(CTime value, cstr format)
    : m_value(value)
{
    SetFormatString(format);
}

int CXTPReportRecordItemDateTime::Compare(const CXTPReportColumn* column, const CXTPReportRecordItem* other) const
{
    const auto* time = dynamic_cast<const CXTPReportRecordItemDateTime*>(other);
    return time ? Order(m_value, time->m_value) : CXTPReportRecordItem::Compare(column, other);
}
