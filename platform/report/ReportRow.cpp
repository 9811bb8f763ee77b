#include "platform/report/ReportRow.h"

#include "platform/report/ReportControl.h"

CRect CXTPReportRow::GetRect() const
{
    return m_control->GetRowRect(m_index);
}

bool CXTPReportRow::IsSelected() const
{
    return m_control->GetSelection().Contains(m_index);
}

int CXTPReportRow::GetHeight() const
{
    return m_control->GetPaintManager()->GetRowHeight();
}
