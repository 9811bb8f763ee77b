/*
 * Shows alerts or the trades of a symbol list, and switches between the two as settings, lists and
 * logins change. OpenList makes the list and empties the trade views, and LayoutChildren decides
 * which view works. Trades gather in m_incoming: a quote event starts a short timer, and
 * TakeMatches then moves them to the ticker or the grids in one go. FollowMatches connects that
 * buffer to the list and must let go of it before the list is replaced.
 */
#include "panes/monitor/DUZPaneWnd.h"

#include "app/MainFrameInterface.h"
#include "app/StockMgrUtil.h"
#include "modules/login/LoginTypes.h"
#include "modules/quotes/Connection.h"
#include "platform/menus/Menu.h"
#include "platform/printing/PrintedTable.h"
#include "platform/resources/Resources.h"
#include "ui/grid/QuotePrinting.h"

namespace {

constexpr UINT IDS_ADD_TO_LIST = 40031;  // 加入自選商品組合...
constexpr UINT IDS_MATCHES = 64100;      // 成交跑馬燈
constexpr UINT IDS_ALERTS = 64101;       // 警示記錄
constexpr UINT IDM_MONITOR_PANE = 9001;
// The ticker's commands start right behind those for the number of grids (9003 to 9007) and must
// stay clear of them.
constexpr UINT ID_SHOW_TITLE = 7502, ID_FAST = 9008;
constexpr UINT TAKE_DELAY_MS = 30;  // new trades wait this long, so that many are drawn at once

constexpr UINT IDS_WINDOW_TYPE = 36006;  // 即時監控
const WindowType<DUZModeData, DUZPaneWnd> windowType(IDS_WINDOW_TYPE);

}  // namespace

// TakeMatches gets no timer number, so a second timer in this window would need a handler that
// tells them apart.
const MessageMap DUZPaneWnd::s_messages{&CTickerPaneWnd::s_messages,
                                        {
                                            {WM_CREATE, &DUZPaneWnd::OnCreate},
                                            {WM_QUOTE_EVENT, &DUZPaneWnd::OnQuoteEvent},
                                            {WM_LOGIN_EVENT, &DUZPaneWnd::OnLoginEvent},
                                            {WM_TIMER, &DUZPaneWnd::TakeMatches},
                                            {WM_REFRESH_PANE, &DUZPaneWnd::OnRefresh},
                                            {WM_KEYDOWN, &DUZPaneWnd::OnKeyDown},
                                            {WM_CONTEXTMENU, &DUZPaneWnd::OnContextMenu},
                                            {Command{ID_ONE_GRID, ID_FIVE_GRIDS}, &DUZPaneWnd::OnGridCount},
                                            {UpdateCommand{ID_ONE_GRID, ID_FIVE_GRIDS}, &DUZPaneWnd::OnUpdateCommand},
                                            {Command{ID_FIT_COLUMNS}, &DUZPaneWnd::OnFitColumns},
                                            {UpdateCommand{ID_FIT_COLUMNS}, &DUZPaneWnd::OnUpdateCommand},
                                            {Command{ID_ADD_SHOWN_SYMBOLS}, &DUZPaneWnd::OnAddShownSymbols},
                                            {UpdateCommand{ID_ADD_SHOWN_SYMBOLS}, &DUZPaneWnd::OnUpdateCommand},
                                            {Command{ID_ADD_MENU_SYMBOL}, &DUZPaneWnd::OnAddMenuSymbol},
                                            {Command{PaneCommand::SetAlert}, &DUZPaneWnd::OnSetAlert},
                                        }};

DUZPaneWnd::DUZPaneWnd()
    : CTickerPaneWnd({IDM_MONITOR_PANE, ID_SHOW_TITLE, ID_FAST})
{
}

void DUZPaneWnd::InitialUpdate()
{
    CPaneWnd::InitialUpdate();
    OpenList();
    m_alerts.ShowSearch();
}

void DUZPaneWnd::ApplyModeData(CModeData* edited)
{
    // A copy, because the base class overwrites the settings in the next step.
    const CListID before = Settings().m_listID;
    CPaneWnd::ApplyModeData(edited);
    if (!IsReady())
        return;
    // With the same list, the trades already shown can stay. Only a new list needs OpenList, which
    // clears them, and a notice to the rest of the program.
    if (Settings().m_listID == before)
        return ShowSettings();
    OpenList();
    BroadcastSymbolList();
    RefreshActiveFrame();
}

BOOL DUZPaneWnd::GetSymbol(CString& id) const
{
    // Empty, with FALSE returned, if the last menu was opened away from a symbol.
    id = m_menuSymbol;
    return !id.empty();
}

void DUZPaneWnd::GetDefaultTitle(CString& title, BOOL longForm) const
{
    CPaneWnd::GetDefaultTitle(title, longForm);
    // A trade pane with the list "Tech" gets the long title "Tech base-kind", where base is the
    // title from the base class. Alerts go without the name of the list.
    title += "-" + GetKindText();
    if (longForm && ShowsMatches() && m_list && !m_list->GetName().empty())
        title = m_list->GetName() + " " + title;
}

// Prints alerts as a table. Null for trades: these are printed as a picture of the window.
std::unique_ptr<PrintedTable> DUZPaneWnd::PreparePrint()
{
    return ShowsMatches() ? nullptr : m_alerts.PreparePrint(GetTabTitle(TRUE));
}

// A click outside the search field takes the keyboard away from it.
BOOL DUZPaneWnd::PreTranslateMessage(MSG* message)
{
    if (message->message == WM_LBUTTONDOWN && !FromHandleAs<CEdit>(message->hwnd))
        SetFocus();
    return CTickerPaneWnd::PreTranslateMessage(message);
}

CTickerPaneWnd::TickerParts DUZPaneWnd::GetTickerParts()
{
    return {m_ticker, ShowsTicker(), Settings().m_speed, Settings().m_showTitle};
}

CString DUZPaneWnd::GetHeaderText() const
{
    return (m_list ? m_list->GetName() : CString()) + "  " + GetKindText();
}

void DUZPaneWnd::LayoutChildren()
{
    // Only the view in use does work: a pane out of view follows no trades, and its alert panel is
    // inactive.
    FollowMatches(IsInView() && ShowsMatches());
    m_alerts.SetActive(IsInView() && !ShowsMatches());
    // The ticker has no line here, because the base class gets it from GetTickerParts.
    Place(m_matches, ShowsMatches() && !ShowsTicker(), GetBodyRect());
    Place(m_alerts, !ShowsMatches(), GetClientRect());
    m_alerts.LayOut();
}

BOOL DUZPaneWnd::OnListSync(const CListID& list, cstr)
{
    if (!Settings().FollowsList(list))
        return FALSE;
    if (list != Settings().m_listID) {
        // The setting must change before OpenList, which reads the list from it. A pane that isn't
        // ready yet just keeps the new setting.
        Settings().SetListID(list);
        if (IsReady())
            OpenList();
        RefreshFrameTabs();
        SetPageModified(Modified::View);
    }
    return TRUE;
}

int DUZPaneWnd::OnCreate(CREATESTRUCT* cs)
{
    // The chain stops at the first failure, so child windows are made only once the pane's own
    // window exists. Returning -1 makes Windows give up the creation.
    const bool isMade = CPaneWnd::OnCreate(cs) != -1 && m_ticker.Create(this, ID_TICKER)
                        && m_matches.Create(this, ID_MATCHES) && m_alerts.Create(this, ID_ALERTS);
    return isMade ? 0 : -1;
}

void DUZPaneWnd::OnQuoteEvent(int event, const NyDNotify* notice)
{
    if (!IsReady())
        return;
    switch (event) {
    case NyDEvent::MsgData:
        // The first trade of a burst starts the timer, and the others find m_isTakeDue already
        // set. Calling SetTimer for each would restart the 30 ms again and again, and steady
        // trading could hold back the drawing. The kind is tested first, so that other messages
        // don't set the flag.
        if (notice->As<NumberDetail>().number == MsgDataKind::TimeAndSales && !std::exchange(m_isTakeDue, true))
            SetTimer(TAKE_TIMER, TAKE_DELAY_MS);
        break;
    case NyDEvent::ExchChange: OpenList(); break;
    case NyDEvent::ExchSymbolChange:
    case NyDEvent::GroupTypeChange:
    case NyDEvent::GroupChange: ReopenListIfChanged(); break;
    }
}

// Shows the pane anew after a login, because the user may have other lists or accounts.
void DUZPaneWnd::OnLoginEvent()
{
    if (!IsReady())
        return;
    ReopenListIfChanged();
    // Needed even if the list is unchanged, since the new account may allow trades or forbid them.
    ApplyDisplay();
}

void DUZPaneWnd::OnRefresh()
{
    if (IsReady())
        OpenList();
}

void DUZPaneWnd::OnKeyDown(UINT key)
{
    if (ShowsMatches() || !m_alerts.OnKey(key))
        Default();
}

void DUZPaneWnd::OnContextMenu(CWnd* /*clicked*/, CPoint screenPoint)
{
    if (!IsReady())
        return;
    CMenu menu;
    // Stored in a member because the menu's commands and GetSymbol read it later.
    m_menuSymbol = GetSymbolAt(screenPoint);
    if (!AppendSymbolMenu(menu, *this, m_menuSymbol)) {
        menu = CMenu::LoadPopup(IDM_MONITOR_PANE);
        menu.AppendMenu(MF_SEPARATOR);
        menu.AppendMenu(MF_STRING, ID_ADD_SHOWN_SYMBOLS, LoadString(IDS_ADD_TO_LIST));
    }

    // A command of the menu may destroy this pane. The handle is therefore kept in a local
    // variable, and no member may be touched before IsWindow has confirmed it.
    const HWND self = m_hWnd;
    m_isMenuOpen = true;
    ShowContextMenu(menu, screenPoint);
    if (!IsWindow(self))
        return;
    m_isMenuOpen = false;
    // Takes the trades that gathered while the menu was open. Their timer may have run out
    // meanwhile without moving them.
    TakeMatches();
}

void DUZPaneWnd::OnGridCount(UINT command)
{
    // Command 9005 gives 9005 - 9003 + 1 = 3 grids.
    Settings().m_gridCount = static_cast<int>(command - ID_ONE_GRID) + 1;
    ShowSettings();
    SetPageModified(Modified::Settings);
}

void DUZPaneWnd::OnUpdateCommand(CCmdUI* item)
{
    if (item->m_nID == ID_FIT_COLUMNS)
        return item->Enable(!ShowsMatches());
    if (item->m_nID == ID_ADD_SHOWN_SYMBOLS)
        return item->Enable(!GetShownSymbols().empty());
    // What remains are the commands for the number of grids, which have a meaning only while grids
    // are shown.
    const bool hasGrids = ShowsMatches() && !ShowsTicker();
    item->Enable(hasGrids);
    item->SetRadio(hasGrids && item->m_nID == ID_ONE_GRID + Settings().m_gridCount - 1);
}

// True if the pane shows trades. Users without an account for foreign markets see alerts instead; the setting is kept
// for a later login.
bool DUZPaneWnd::ShowsMatches() const
{
    return Settings().m_uiType == DUZModeData::Matches && AreMatchesAllowed();
}

CString DUZPaneWnd::GetKindText() const
{
    return LoadString(ShowsMatches() ? IDS_MATCHES : IDS_ALERTS);
}

CString DUZPaneWnd::GetSymbolAt(CPoint screenPoint) const
{
    if (!ShowsMatches())
        return m_alerts.GetSymbolAt(screenPoint);
    return ShowsTicker() ? m_ticker.GetSymbolAt(screenPoint) : m_matches.GetSymbolAt(screenPoint);
}

std::vector<CString> DUZPaneWnd::GetShownSymbols() const
{
    if (!ShowsMatches())
        return m_alerts.GetSymbolList();
    return ShowsTicker() ? m_ticker.GetSymbolList() : m_matches.GetSymbolList();
}

void DUZPaneWnd::OpenList()
{
    // Must come first: the buffer holds a plain pointer to the old list, which is destroyed below.
    // It also resets m_isFollowing, without which the next FollowMatches(true) would see no change
    // and skip the new list.
    FollowMatches(false);
    m_matches.Clear();
    m_ticker.Clear();
    // The list may be null, so its users test m_list.
    m_list = GetStockMgr()->CreateStockList(*Settings().GetListID(TRUE));
    ShowSettings();
}

void DUZPaneWnd::ReopenListIfChanged()
{
    if (!m_list || !m_list->IsCurrent())
        OpenList();
}

void DUZPaneWnd::ShowSettings()
{
    m_matches.ShowSettings(Settings());
    m_alerts.ShowSettings();
    ApplyDisplay();
}

void DUZPaneWnd::FollowMatches(bool isWanted)
{
    isWanted = isWanted && m_list;
    // Acts only on a change, so repeated layouts don't connect the buffer anew.
    if (std::exchange(m_isFollowing, isWanted) != isWanted)
        m_incoming.Follow(isWanted ? m_list.get() : nullptr);
}

void DUZPaneWnd::TakeMatches()
{
    // Windows timers repeat until they are killed, and this one is to fire once. Clearing the flag
    // lets the next trade start it again.
    KillTimer(TAKE_TIMER);
    m_isTakeDue = false;
    // During a menu the trades stay in m_incoming, so that the rows under it don't move.
    if (m_isMenuOpen || !m_isFollowing)
        return;
    if (ShowsTicker())
        m_ticker.AddMatches(m_incoming.Take());
    else
        m_matches.AddMatches(m_incoming.Take());
}
