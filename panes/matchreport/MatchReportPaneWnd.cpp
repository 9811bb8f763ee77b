/*
 * Runs a pane that shows reports from one feed as a table or as a ticker. Changed settings reach
 * the feed through Follow, and the display is then renewed through OnFontChanged. On system pages
 * the accounts come from a shared file, which is written again when the user changes them.
 * Switching the view from the menu only changes m_showType and the display, and leaves the feed
 * alone.
 */
#include "panes/matchreport/MatchReportPaneWnd.h"

#include "news/reports/ReportChoiceControls.h"
#include "platform/resources/Resources.h"
#include "services/Session.h"

namespace {

constexpr UINT IDS_TITLE = 50260;  // 警示回報查詢
constexpr UINT IDM_MATCH_REPORT_PANE = 9220;
constexpr UINT ID_FAST = 9221, ID_SHOW_TITLE = 9224, ID_AS_TABLE = 9225, ID_AS_TICKER = 9226;
constexpr UINT ID_GRID = 9191, ID_TICKER = 9194;

constexpr UINT IDS_WINDOW_TYPE = 36015;  // 警示回報
// The condition is a function, so whether the window type is hidden can be asked again later
// instead of being fixed when this object is built.
const WindowType<CMatchReportModeData, CMatchReportPaneWnd> windowType(IDS_WINDOW_TYPE,
                                                                       {.isHidden = [] { return !HasMatchReports(); }});

// The file with the accounts that all panes on system pages share.
Path SharedAccountsFile()
{
    return GetPathOfCustomers("MatchReport.xml");
}

}  // namespace

const MessageMap CMatchReportPaneWnd::s_messages{
    &CTickerPaneWnd::s_messages,
    {
        {WM_CREATE, &CMatchReportPaneWnd::OnCreate},
        {WM_REFRESH_PANE, &CMatchReportPaneWnd::OnRefresh},
        {WM_KEYDOWN, &CMatchReportPaneWnd::OnKeyDown},
        {Command{PaneCommand::Settings}, &CMatchReportPaneWnd::OnSettings},
        {Command{ID_AS_TABLE, ID_AS_TICKER}, &CMatchReportPaneWnd::OnShowType},
        {UpdateCommand{ID_AS_TABLE, ID_AS_TICKER}, &CMatchReportPaneWnd::OnUpdateShowType},
    }};

CMatchReportPaneWnd::CMatchReportPaneWnd()
    : CTickerPaneWnd({IDM_MATCH_REPORT_PANE, ID_SHOW_TITLE, ID_FAST})
{
}

void CMatchReportPaneWnd::InitialUpdate()
{
    CPaneWnd::InitialUpdate();
    // Until the user chooses accounts, a pane on a system page shows those of all his customers.
    if (GetPageState().isSystem && !Settings().LoadAccountsFile(SharedAccountsFile()))
        Settings().SetAccounts(GetSalesAccounts());
    m_feed.Follow(Settings());
    OnFontChanged();
}

void CMatchReportPaneWnd::ApplyModeData(CModeData* edited)
{
    // A copy, not a reference: ApplyModeData replaces the settings, and the old accounts and types
    // are needed for the comparisons below.
    const ReportChoice before = Settings();
    CPaneWnd::ApplyModeData(edited);
    // The ticker starts afresh only if the selection of reports has changed. A new font or speed
    // does not interrupt it.
    if (Settings().m_accounts != before.m_accounts || Settings().GetDisTypes() != before.GetDisTypes())
        m_ticker.Reset();
    // The file is shared between panes, so it is written only for a real change of accounts on a
    // system page. A pane on another page keeps its accounts to itself.
    if (Settings().m_accounts != before.m_accounts && GetPageState().isSystem)
        Settings().SaveAccountsFile(SharedAccountsFile(), "Page");
    m_feed.Follow(Settings());
    OnFontChanged();
}

void CMatchReportPaneWnd::OnFontChanged()
{
    m_grid.SetFonts(Settings().m_font);
    ApplyDisplay();
}

CTickerPaneWnd::TickerParts CMatchReportPaneWnd::GetTickerParts()
{
    return {m_ticker, Settings().m_showType == CMatchReportModeData::Ticker, Settings().m_speed,
            Settings().m_showTitle};
}

CString CMatchReportPaneWnd::GetHeaderText() const
{
    return LoadString(IDS_TITLE);
}

void CMatchReportPaneWnd::LayoutChildren()
{
    Place(m_grid, Settings().m_showType == CMatchReportModeData::Table, GetBodyRect());
}

int CMatchReportPaneWnd::OnCreate(CREATESTRUCT* cs)
{
    // The order matters: the base creates the window that the children need as their parent. The
    // chain stops at the first failure, and -1 then makes the creation of the window fail. The
    // feed's callback lets the grid update its layout.
    const bool isMade = CPaneWnd::OnCreate(cs) != -1 && m_grid.Create(this, {}, ID_GRID)
                        && m_ticker.Create(this, ID_TICKER) && m_feed.Create(this, [this] { m_grid.UpdateLayout(); });
    return isMade ? 0 : -1;
}

void CMatchReportPaneWnd::OnRefresh()
{
    m_ticker.Reset();
    m_feed.Reload();
}

void CMatchReportPaneWnd::OnKeyDown(UINT key)
{
    // Keys that the grid does not use go on to the default handling.
    if (!m_grid.OnKey(key))
        Default();
}

void CMatchReportPaneWnd::OnSettings()
{
    if (CheckOrderRouter(this))
        EditSettings();
}

void CMatchReportPaneWnd::OnShowType(UINT command)
{
    // The command ids follow the order of ShowType: 9225 gives 0, the table, and 9226 gives 1, the
    // ticker.
    const int type = static_cast<int>(command - ID_AS_TABLE);
    // Choosing the view that is already shown does nothing, because exchange returns the old value
    // for the comparison.
    if (std::exchange(Settings().m_showType, type) != type)
        CommitDisplay();
}

void CMatchReportPaneWnd::OnUpdateShowType(CCmdUI* item)
{
    item->SetCheck(item->m_nID == ID_AS_TABLE + Settings().m_showType);
}
