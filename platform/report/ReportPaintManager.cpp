/*
 * Supplies a report's fonts, its text for an empty list and a row height that follows the fonts.
 */
#include "platform/report/ReportPaintManager.h"

#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_NOTHING_YET = 20045;  // 尚無資料

}  // namespace

CXTPReportPaintManager::CXTPReportPaintManager()
    : m_strNoItems(LoadString(IDS_NOTHING_YET))
{
}

void CXTPReportPaintManager::SetTextFont(const CFont& font)
{
    m_textFont = font;
    m_figuresFont = font.WithWeight(FW_BOLD);
}

int CXTPReportPaintManager::GetRowHeight() const
{
    const int height = std::max(m_textFont.GetHeight(), m_figuresFont.GetHeight());
    // Adds what the taller font exceeds the theme's text font by: 20 against 16 makes rows 4
    // higher than `Measure::row`.
    return Measure::row + height - GetThemeFont(ThemeFont::Text).GetHeight();
}
