#pragma once

#include "platform/core/Object.h"
#include "platform/drawing/DC.h"
#include "platform/drawing/Theme.h"

// Fonts, colours and heights of one report.
class CXTPReportPaintManager : public CObject {
public:
    CXTPReportPaintManager();

    void SetTextFont(const CFont& font);  // sets the font of all texts; numbers use it in bold

    virtual int GetRowHeight() const;
    virtual int GetHeaderHeight() const { return GetRowHeight() + Measure::tableHead - Measure::row; }
    virtual COLORREF GetBackColor() const { return GetTheme().ground; }
    virtual COLORREF GetTextColor() const { return GetTheme().ink; }

    CFont m_textFont = GetThemeFont(ThemeFont::Text);
    CFont m_figuresFont = GetThemeFont(ThemeFont::Figures);
    CString m_strNoItems;  // text of a report without rows; empty until it is known that there are none
    bool m_gridLines = false;
};
