/*
 * Runs a pane that is filled by one child view of small charts, and feeds that view with the list,
 * the settings, the keys and the quote events. Changes of settings or list end in ShowScreen,
 * which sets up the view and starts or stops the rotation timer. The position of the first chart
 * is kept in the settings, so it has to be put right whenever the grid or the list changes;
 * ApplyModeData and ReloadList do this before they show the screen.
 */
#include "panes/multichart/MultiChartPaneWnd.h"

#include "modules/login/LoginTypes.h"
#include "modules/quotes/Connection.h"
#include "modules/utility/TextUtil.h"
#include "platform/menus/Menu.h"

namespace {

constexpr UINT IDS_WINDOW_TYPE = 36013;  // 多圖比較
const WindowType<CMultiChartModeData, CMultiChartPaneWnd> windowType(IDS_WINDOW_TYPE, {.namesSymbolInCaption = false});

constexpr UINT IDM_MULTI_CHART = 7800;
constexpr UINT ID_VIEW = 7850;
constexpr UINT_PTR ROTATION_TIMER = 7852;

}  // namespace

const MessageMap CMultiChartPaneWnd::s_messages{
    &CSymbolPaneWnd::s_messages,
    {
        {WM_CREATE, &CMultiChartPaneWnd::OnCreate},
        {WM_SIZE, &CMultiChartPaneWnd::OnSize},
        {WM_TIMER, &CMultiChartPaneWnd::OnTimer},
        {WM_KEYDOWN, &CMultiChartPaneWnd::OnKeyDown},
        {WM_MOUSEWHEEL, &CMultiChartPaneWnd::OnMouseWheel},
        {WM_CONTEXTMENU, &CMultiChartPaneWnd::OnContextMenu},
        {WM_QUOTE_EVENT, &CMultiChartPaneWnd::OnQuoteEvent},
        {WM_LOGIN_EVENT, &CMultiChartPaneWnd::OnLoginEvent},
        {WM_REFRESH_PANE, &CMultiChartPaneWnd::OnRefresh},
        {UpdateCommand{PaneCommand::PreviousSymbol, PaneCommand::NextSymbol}, &CMultiChartPaneWnd::OnUpdateStepSymbol},
    }};

void CMultiChartPaneWnd::SetupPane()
{
    // The view needs its size and the pane its list before ShowScreen sets up the charts.
    OnSize();
    LoadSymbolList();
    ShowScreen();
}

void CMultiChartPaneWnd::SetTabActive(BOOL active)
{
    CSymbolPaneWnd::SetTabActive(active);
    if (active)
        return;
    // A tab in the background must not go on turning screens. The next ShowScreen sets the timer
    // again if the mode still asks for it.
    KillTimer(ROTATION_TIMER);
    m_view.ReleaseScreen();
}

void CMultiChartPaneWnd::ApplyModeData(CModeData* edited)
{
    // This has to be a copy: Settings() returns a reference, and the base call below changes what
    // it refers to.
    const CMultiChartModeData before = Settings();
    CPaneWnd::ApplyModeData(edited);
    CMultiChartModeData& now = Settings();
    // The position in `edited` is dropped in favour of the current one, which holds only while the
    // grid keeps its shape. Going from 3 x 3 to 4 x 2 starts again at 0.
    now.m_screenStart = now.m_col == before.m_col && now.m_row == before.m_row ? before.m_screenStart : 0;
    if (now.m_listID == before.m_listID)
        return ShowScreen();
    ReloadList(false);
    RefreshActiveFrame();
    BroadcastSymbolList();
}

BOOL CMultiChartPaneWnd::AcceptsSymbol(cstr id) const
{
    return GetStockList() && GetStockList()->FindSymbol(id) >= 0;
}

void CMultiChartPaneWnd::GetDefaultTitle(CString& title, BOOL longForm) const
{
    CPaneWnd::GetDefaultTitle(title, longForm);
    if (longForm && GetStockList() && !GetStockList()->GetName().empty())
        title = GetStockList()->GetName() + " " + title;
}

void CMultiChartPaneWnd::SetupSymbol()
{
    const auto oldSymbol = OpenSymbol();
    m_view.ShowSymbol(Settings().m_symbolID);
}

// Takes the part before "|" as the symbol and passes it to the view in any case. The result says
// whether the list has the symbol; the pane's own symbol stays as it is.
BOOL CMultiChartPaneWnd::OnSymbolSync(cstr text)
{
    const CString id = GetSubstringBefore(text, "|");
    m_view.ShowSymbol(id);
    return AcceptsSymbol(id);
}

BOOL CMultiChartPaneWnd::OnListSync(const CListID& list, cstr extra)
{
    // The list is already shown, so nothing is loaded again and the position stays.
    if (list == Settings().m_listID)
        return Settings().FollowsList(list);
    if (!CSymbolPaneWnd::OnListSync(list, extra))
        return FALSE;
    ReloadList(false);
    return TRUE;
}

int CMultiChartPaneWnd::OnCreate(CREATESTRUCT* cs)
{
    // The view is created before the base class handles the message, so that it exists for
    // whatever the base sets up. The result -1 makes the creation of the window fail.
    if (!m_view.Create(nullptr, "", WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN, {}, this, ID_VIEW))
        return -1;
    return CSymbolPaneWnd::OnCreate(cs);
}

void CMultiChartPaneWnd::OnTimer()
{
    if (MayRotate())
        m_view.ShowNextScreen();
}

void CMultiChartPaneWnd::OnKeyDown(UINT key)
{
    if (key == VK_SCROLL)
        m_view.ToggleRotation();
    else
        m_view.OnScrollKey(key);
}

BOOL CMultiChartPaneWnd::OnMouseWheel(UINT, short delta, CPoint)
{
    // Takes whole notches only. A message turns one page however many notches it reports: a delta
    // of -240 acts like one VK_NEXT.
    if (delta == 0 || delta % WHEEL_DELTA != 0)
        return FALSE;
    m_view.OnScrollKey(delta < 0 ? VK_NEXT : VK_PRIOR);
    return TRUE;
}

void CMultiChartPaneWnd::OnContextMenu(CWnd* /*clicked*/, CPoint screenPoint)
{
    CPoint point = screenPoint;
    m_view.ScreenToClient(&point);
    const CMChartData* chart = m_view.GetChartNamedAt(point);
    if (!chart) {
        CMenu menu = CMenu::LoadPopup(IDM_MULTI_CHART);
        return ShowContextMenu(menu, screenPoint);
    }
    CRect title = chart->GetRects().titleLine;
    m_view.ClientToScreen(&title);
    // The symbol must be the pane's own before its menu opens. The title's place was copied above,
    // so `chart` is not needed after the view has been told of the symbol.
    Settings().m_symbolID = chart->GetSymbolID();
    SetupSymbol();
    ShowSymbolMenu({title.left, title.bottom});
}

void CMultiChartPaneWnd::OnQuoteEvent(int event, const NyDNotify* notice)
{
    if (!IsLive() || !notice)
        return;
    // Changes of an exchange reload the list at once. Changes of groups go through OnLoginEvent,
    // which reloads it only if it is no longer current.
    if (event == NyDEvent::ExchChange || event == NyDEvent::ExchSymbolChange)
        ReloadList(true);
    else if (event == NyDEvent::GroupChange || event == NyDEvent::GroupTypeChange)
        OnLoginEvent();
    else
        m_view.OnDataNotify(event, notice);
}

// Reloads the list and draws the charts anew after a login: the list and the colours of the names may have changed.
void CMultiChartPaneWnd::OnLoginEvent()
{
    if (GetStockList() && !GetStockList()->IsCurrent())
        ReloadList(true);
    m_view.Invalidate();
}

void CMultiChartPaneWnd::OnRefresh()
{
    if (IsLive())
        ShowScreen();
}

void CMultiChartPaneWnd::ShowScreen()
{
    m_view.Setup();
    // Setting a timer that is already running restarts it, so a new screen stays for the full
    // time: 3 seconds give 3000 ms.
    if (Settings().m_cycleMode)
        SetTimer(ROTATION_TIMER, Settings().m_cycleTime * 1000);
    else
        KillTimer(ROTATION_TIMER);
}

// Loads the list again. With `keepsFirst`, the screen stays with the symbol of its first chart,
// even if that symbol has moved within the list.
void CMultiChartPaneWnd::ReloadList(bool keepsFirst)
{
    int& first = Settings().m_screenStart;
    // Must be read before LoadSymbolList, while the position still refers to the old list.
    const CString firstID = keepsFirst && GetStockList() ? GetStockList()->GetSymbolID(first) : CString();
    LoadSymbolList();
    const int moved = GetStockList() ? GetStockList()->FindSymbol(firstID) : -1;
    // Rounds down to the start of a full screen: with 9 cells, a symbol now at 13 gives 9, and one
    // that is gone gives 0. A symbol still in its place leaves the position alone, even one that
    // is no multiple of 9.
    if (moved != first)
        first = std::max(moved, 0) / Settings().GetCellCount() * Settings().GetCellCount();
    if (IsLive())
        ShowScreen();
    RefreshFrameTabs();
}
