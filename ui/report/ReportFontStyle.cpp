/*
 * Puts the chosen fonts into a report and scales its column widths by the change in letter size,
 * so that they keep their proportion to the text.
 */
#include "ui/report/ReportFontStyle.h"

#include "platform/report/ReportControl.h"

void ReportFontStyle::ApplyTo(CXTPReportControl& report) const
{
    // Must be read before the fonts change: going from 1.5 to 1.2 gives 0.8, so a width of 120
    // becomes 96.
    const double usedBefore = GetGrowth(report);
    CXTPReportPaintManager& look = *report.GetPaintManager();
    look.m_textFont = GetTextFont().GetFont();
    look.m_figuresFont = GetDigitFont().GetFont();
    const double growth = GetGrowth(report) / usedBefore;
    for (int place = 0; CXTPReportColumn* column = report.GetColumns()->GetAt(place); ++place)
        column->SetWidth(static_cast<int>(std::lround(column->GetWidth() * growth)));
}

double ReportFontStyle::GetGrowth(const CXTPReportControl& report)
{
    const auto letters = [](const CFont& font) { return -1.0 * font.GetLogFont().lfHeight; };
    return std::max(letters(report.GetPaintManager()->m_textFont) / letters(GetThemeFont(ThemeFont::Text)), 1.0);
}
