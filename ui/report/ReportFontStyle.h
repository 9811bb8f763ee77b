#pragma once

#include "ui/style/FontMgr.h"

class CXTPReportControl;

// The fonts that the user has chosen for tables, as they are when it is made.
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

    void ApplyTo(CXTPReportControl& report) const;             // columns grow with the letters
    static double GetGrowth(const CXTPReportControl& report);  // 1: the columns are as wide as their tables say
};
