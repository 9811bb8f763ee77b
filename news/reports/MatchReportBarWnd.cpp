#include "news/reports/MatchReportBarWnd.h"

#include "app/MainFrameInterface.h"

namespace {

constexpr UINT IDM_MATCH_REPORT_BAR = 9420;
constexpr UINT ID_BAR = 7001, ID_GRID = 9231;

}  // namespace

const MessageMap CMatchReportBarWnd::s_messages{&CGridBar::s_messages,
                                                {
                                                    {WM_KEYDOWN, &CMatchReportBarWnd::OnKeyDown},
                                                    {WM_FONTS_CHANGED, &CMatchReportBarWnd::ApplyLook},
                                                }};

BOOL CMatchReportBarWnd::Create(CWnd& frame)
{
    return CreateBar(frame, ID_BAR, IDM_MATCH_REPORT_BAR) && m_grid.Create(this, {}, ID_GRID)
           && m_feed.Create(this, [this] { m_grid.UpdateLayout(); });
}

void CMatchReportBarWnd::ApplySettings(const CMatchReportBarData& settings)
{
    m_settings = settings;
    m_feed.Follow(m_settings.choice);
    ApplyLook();
}

void CMatchReportBarWnd::ApplyLook()
{
    m_grid.SetFonts(m_settings.look.font);
    FitToRows(m_settings.look.rows);
}
