#pragma once

#include "ui/style/FontMgr.h"

class CXTPReportControl;

// The fonts that the user has chosen for tables, read when this object is made.
struct ReportFontStyle {
    CString m_strTextFace = CFontMgr2::GetDefaultFace(FontKind::Text);
    CString m_strDigitFace = CFontMgr2::GetDefaultFace(FontKind::Digits);
    int m_nTextSize = CFontMgr2::GetDefaultFontSize();
    int m_nDigitSize = m_nTextSize;

    const CFontRef& GetTextFont() const { return GetFontMgr().GetFont(FontKind::Text, m_nTextSize, m_strTextFace); }
    const CFontRef& GetDigitFont() const
    {
        return GetFontMgr().GetFont(FontKind::Digits, m_nDigitSize, m_strDigitFace);
    }

    // Sets the report's fonts, and adapts the widths of its columns to them.
    void ApplyTo(CXTPReportControl& report) const;
    // How many times as large as the usual font the report's font is; at least 1. The columns are widened accordingly.
    static double GetGrowth(const CXTPReportControl& report);
};
