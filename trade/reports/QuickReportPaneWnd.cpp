/*
 * Hosts one trade view at a time, made by the function that FindViewForLayout returns for the
 * stored layout, and passes messages between that view and the main frame. RebuildViews alone
 * creates and replaces the view: at the first update, after a change of layout in the settings
 * sheet, and after a login for which the order form was made too early. The stored sync type
 * decides which way symbols travel, out through OnTradeFrame or in through OnSymbolToFollow. A
 * layout may have no view, so the code here allows for a null m_view.
 */
#include "trade/reports/QuickReportPaneWnd.h"

#include "app/MainFrameInterface.h"
#include "app/settings/Edition.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/TradeFrameMessages.h"
#include "pages/view/PageViewWnd.h"
#include "panekit/framework/PaneFrame.h"
#include "platform/resources/Resources.h"
#include "trade/frame/views/ViewPrintout.h"
#include "trade/reports/QuickReportModeData.h"
#include "trade/reports/QuickReportPane.h"
#include "trade/reports/TradeQueryViews.h"
#include "trade/reports/TradeReportPaneImpl.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDM_PANE = 9652, IDM_SYNC_TYPES = 25522;
constexpr UINT IDS_SAFETY_SETTINGS = 62977;  // 保險設定...
constexpr UINT IDS_SYNC_SYMBOL = 62985;      // 同步商品

constexpr UINT ID_SAFETY_SETTINGS = 25521, ID_SYNC_NONE = 25523, ID_SYNC_TRADE_ONLY = 25526;

// The menu commands run in the same order as the MiniSync values, so a command's distance from the
// first one gives the type: 25525 becomes MiniSync::None + 2.
int SyncTypeOf(UINT command)
{
    return MiniSync::None + static_cast<int>(command - ID_SYNC_NONE);
}

constexpr UINT IDS_WINDOW_TYPE = 36016;  // 交易查詢
// isHidden is a function, so the edition is looked up when somebody asks and not while this static
// object is constructed.
const WindowType<CQuickReportModeData, CQuickReportPaneWnd>
    windowType(IDS_WINDOW_TYPE, {.hasFont = false, .isHidden = [] { return GetEdition() == Edition::Quote; }});

}  // namespace

const MessageMap CQuickReportPaneWnd::s_messages{
    &CPaneWnd::s_messages,
    {
        {WM_SIZE, &CQuickReportPaneWnd::OnSize},
        {WM_SETFOCUS, &CQuickReportPaneWnd::OnSetFocus},
        {WM_CONTEXTMENU, &CQuickReportPaneWnd::OnContextMenu},
        {WM_LOGIN_EVENT, &CQuickReportPaneWnd::OnLoginEvent},
        {WM_TRADE_FRAME, &CQuickReportPaneWnd::OnTradeFrame},
        {WM_DEAL_TYPE_CHOSEN, &CQuickReportPaneWnd::OnDealTypeChosen},
        {WM_SYMBOL_TO_ALL_PANES, &CQuickReportPaneWnd::OnSymbolToFollow},
        {Command{ID_SAFETY_SETTINGS}, &CQuickReportPaneWnd::OnSafetySettings},
        {Command{ID_SYNC_NONE, ID_SYNC_TRADE_ONLY}, &CQuickReportPaneWnd::OnSyncType},
        {UpdateCommand{ID_SYNC_NONE, ID_SYNC_TRADE_ONLY}, &CQuickReportPaneWnd::OnUpdateSyncType},
    }};

void CQuickReportPaneWnd::InitialUpdate()
{
    RebuildViews();
    CPaneWnd::InitialUpdate();
}

void CQuickReportPaneWnd::SetTabActive(BOOL active)
{
    if (active)
        AskViewToQuery();
}

void CQuickReportPaneWnd::OnViewVisible(BOOL shown)
{
    SetTabActive(shown);
}

// Copies only what can be changed in the settings sheet, because the view may have changed other settings while the
// sheet was open.
void CQuickReportPaneWnd::ApplyModeData(CModeData* edited)
{
    const auto& chosen = static_cast<const CQuickReportModeData&>(*edited);
    Settings().SetMiniSyncType(chosen.GetMiniSyncType());
    Settings().SetInit(1);
    // Leaves the view alone if the layout is the same, so that changing just the sync type does
    // not discard an order being typed.
    if (chosen.GetLayout() == Settings().GetLayout())
        return;
    Settings().SetLayout(chosen.GetLayout());
    RebuildViews();
}

void CQuickReportPaneWnd::GetDefaultTitle(CString& title, BOOL longForm) const
{
    if (const UINT titleId = GetLayoutTitleId(Settings().GetLayout()))
        title = LoadString(titleId);
    else
        CPaneWnd::GetDefaultTitle(title, longForm);
}

void CQuickReportPaneWnd::AdjustContextMenu(CMenu* menu)
{
    if (!ShowsOrderEntry())
        return;
    int place = 0;
    // Finds the place of the Settings item. If the menu has none, place ends as the item count and
    // the submenu goes to the end.
    while (place < menu->GetMenuItemCount() && menu->GetMenuItemID(place) != PaneCommand::Settings)
        ++place;
    menu->InsertPopup(place, LoadString(IDS_SYNC_SYMBOL), CMenu::LoadPopup(IDM_SYNC_TYPES));
    // Inserts by command and not by position, so the item lands directly above Settings, below the
    // submenu just added.
    menu->InsertMenu(PaneCommand::Settings, MF_STRING, ID_SAFETY_SETTINGS, LoadString(IDS_SAFETY_SETTINGS));
}

std::unique_ptr<PrintedTable> CQuickReportPaneWnd::PreparePrint()
{
    if (!m_view || ShowsOrderEntry())
        return nullptr;
    // Just the first table is printed. A view without tables gives an empty table, whereas null
    // above means that there is nothing here to print.
    const std::vector<PrintedTable> tables = CViewPrintout(*m_view, GetTabTitle(TRUE)).GetTables();
    return std::make_unique<PrintedTable>(tables.empty() ? PrintedTable() : tables.front());
}

// Activates the pane here, because the view's controls get all mouse clicks.
BOOL CQuickReportPaneWnd::PreTranslateMessage(MSG* message)
{
    if (message->message == WM_LBUTTONDOWN || message->message == WM_RBUTTONDOWN)
        ActivateFrame();
    return CPaneWnd::PreTranslateMessage(message);
}

void CQuickReportPaneWnd::PaintBackground(CDC* dc)
{
    dc->FillSolidRect(GetClientRect(), GetTheme().ground);
}

void CQuickReportPaneWnd::OnSize(UINT type, int cx, int cy)
{
    // A minimized or empty window is ignored, so the view keeps its last useful size.
    if (m_view && type != SIZE_MINIMIZED && cx > 0 && cy > 0)
        m_view->MoveWindow(GetClientRect());
}

void CQuickReportPaneWnd::OnSetFocus()
{
    // Other kinds of view, and a missing one, give null in the cast and are left alone.
    if (auto* report = dynamic_cast<CQuickReportPane*>(m_view.get()))
        report->FocusRows();
}

void CQuickReportPaneWnd::OnContextMenu(CWnd*, CPoint screenPoint)
{
    CMenu menu = CMenu::LoadPopup(IDM_PANE);
    ShowContextMenu(menu, screenPoint);
}

// Creates the order form again if it was created before the accounts were known, because it then lacks tabs. Any other
// form handles logins itself, and keeps the order typed there.
void CQuickReportPaneWnd::OnLoginEvent(WPARAM kind, LPARAM record)
{
    // The kind is tested first, because record may be read as a VELS_NOTIFY only for TradeStatus.
    if (kind != VelsNotify::TradeStatus || !FromParam<const VELS_NOTIFY>(record)->isLoggedIn || !ShowsOrderEntry()
        || !IsReady())
        return;
    RefreshFrameTabs();
    // RebuildViews sets the flag only if the connection is In at that moment. If it isn't yet, the
    // flag stays false and the next login event builds the form again.
    if (!m_knowsAccounts)
        RebuildViews();
}

// For LinkSymbol and FillOrderBar, record is a COrder on the heap that belongs to whoever handles
// the message last. Each path must either pass it on or delete it, never both.
LRESULT CQuickReportPaneWnd::OnTradeFrame(WPARAM code, LPARAM record)
{
    const int syncType = Settings().GetMiniSyncType();
    switch (static_cast<int>(code)) {
    case TradeFrame::SwitchToView: TellMainFrame(TradeFrame::SwitchToView, record); break;
    case TradeFrame::LinkSymbol:
        // The main frame is checked before the call, because TellMainFrame returns 0 without one
        // and the order would then have no owner.
        if ((syncType == MiniSync::BothWays || syncType == MiniSync::QuotesOnly) && GetMainFrame(this))
            return TellMainFrame(TradeFrame::LinkSymbol, record);
        delete FromParam<COrder>(record);
        break;
    case TradeFrame::FillOrderBar:
        if (m_view && ShowsOrderEntry())
            m_view->SendMessage(WM_TRADE_FRAME, code, record);
        else
            delete FromParam<COrder>(record);
        break;
    }
    return TRUE;
}

void CQuickReportPaneWnd::OnDealTypeChosen(WPARAM dealType, LPARAM)
{
    Settings().SetMiniTradeDealType(static_cast<int>(dealType));
}

LRESULT CQuickReportPaneWnd::OnSymbolToFollow(WPARAM symbol, LPARAM by)
{
    const int syncType = Settings().GetMiniSyncType();
    if (m_view && (syncType == MiniSync::BothWays || syncType == MiniSync::TradeOnly))
        m_view->SendMessage(WM_SHOW_SYMBOL, symbol, by);
    // Tells whether there is a view, even if the sync type kept the symbol from it.
    return m_view != nullptr;
}

void CQuickReportPaneWnd::OnSafetySettings()
{
    TellMainFrame(TradeFrame::OpenSettings, 0);
}

void CQuickReportPaneWnd::OnSyncType(UINT command)
{
    Settings().SetMiniSyncType(SyncTypeOf(command));
    SetPageModified(Modified::Settings);
}

void CQuickReportPaneWnd::OnUpdateSyncType(CCmdUI* item)
{
    item->SetCheck(SyncTypeOf(item->m_nID) == Settings().GetMiniSyncType());
}

CQuickReportModeData& CQuickReportPaneWnd::Settings() const
{
    return GetSettings<CQuickReportModeData>();
}

bool CQuickReportPaneWnd::ShowsOrderEntry() const
{
    return Settings().GetLayout() == QuickLayout::OrderEntry;
}

void CQuickReportPaneWnd::RebuildViews()
{
    // Destroys the old window before the new view is made, so the two never share the pane. The
    // old C++ object lives on until m_view is assigned.
    if (m_view)
        m_view->DestroyWindow();
    const TradeQueryViewMaker make = FindViewForLayout(Settings().GetLayout());
    m_view = make ? make(*this, Settings()) : nullptr;
    m_knowsAccounts = m_view && DealMgr()->TradeConnState() == ConnState::In;
    Invalidate();
    if (!m_view)
        return;
    m_view->MoveWindow(GetClientRect());
    // Sent and not posted, so the view has handled its activation before it is shown and before
    // the posted query request reaches it.
    m_view->SendMessage(WM_COMMAND, ID_ACTIVATE_TRADE_VIEW);
    // SW_SHOWNA shows the view without activating it, so a rebuild does not take the focus from
    // another window.
    m_view->ShowWindow(SW_SHOWNA);
    // Posted ahead of the request in AskViewToQuery, so the view learns of the frame before it is
    // asked to query.
    if (IMainFrame* frame = GetMainFrame(this))
        m_view->PostMessage(WM_MAIN_FRAME_KNOWN, static_cast<WPARAM>(frame->GetFrameWindow().GetSafeHwnd()));
    AskViewToQuery();
}

void CQuickReportPaneWnd::AskViewToQuery()
{
    if (m_view)
        m_view->PostMessage(WM_TRADE_QUERIED);
}

// Without a main frame this returns 0 and does not touch record, so a caller that hands over an
// object must check for the frame first.
LRESULT CQuickReportPaneWnd::TellMainFrame(int code, LPARAM record)
{
    IMainFrame* frame = GetMainFrame(this);
    return frame ? frame->GetFrameWindow().SendMessage(WM_TRADE_FRAME, static_cast<WPARAM>(code), record) : 0;
}

CQuickReportPaneWnd* FindQuickReportPane(CPageViewWnd& page, bool bringsUpItsTab)
{
    for (int place = 0; place < page.GetPaneFrameCount(); ++place) {
        CPaneFrame& frame = *page.GetPaneFrameAt(place);
        for (int tab = 0; tab < frame.GetTabCount(); ++tab) {
            auto* pane = dynamic_cast<CQuickReportPaneWnd*>(frame.GetPaneWnd(tab));
            // Goes by the stored layout and not by the view, so a pane can be found before its
            // order form has been created.
            if (!pane || pane->GetSettings<CQuickReportModeData>().GetLayout() != QuickLayout::OrderEntry)
                continue;
            if (bringsUpItsTab)
                frame.SelectTab(tab);
            return pane;
        }
    }
    return nullptr;
}
