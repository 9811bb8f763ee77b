#include "ui/trade/ReportFontStyle.h"

#include "platform/report/ReportControl.h"

void ReportFontStyle::ApplyTo(CXTPReportControl& report) const
{
    CXTPReportPaintManager& look = *report.GetPaintManager();
    look.m_textFont = GetTextFont().GetFont();
    look.m_figuresFont = GetDigitFont().GetFont();
    const double growth = std::max(1.0 * m_nTextSize / CFontMgr2::GetScreenDefaultFontSize(), 1.0);
    for (int place = 0; CXTPReportColumn* column = report.GetColumns()->GetAt(place); ++place)
        column->SetWidth(static_cast<int>(column->GetWidth() * growth));
}
