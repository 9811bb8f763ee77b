/*
 * Sets the text and digit fonts of a report's paint manager.
 */
#include "ui/trade/ReportFontStyle.h"

#include "platform/report/ReportPaintManager.h"

void ReportFontStyle::ApplyTo(CXTPReportPaintManager& report) const
{
    report.m_textFont = GetTextFont().GetFont();
    report.m_figuresFont = GetDigitFont().GetFont();
}
