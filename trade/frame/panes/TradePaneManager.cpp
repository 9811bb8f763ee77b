/*
 * Owns an order bar for each trade service and one report bar for all of them, and decides which
 * are visible. Commands, logins and changes of service, user or mode record what is wanted and
 * then call ShowWhatIsWanted, which makes missing content and shows or hides the panes. Their
 * positions are worked out when the frame sends WM_SIZEPARENT. Install has to succeed first,
 * because much of the code works on the active service. Settings are stored under the user's name,
 * so LoadSettings must have set it before SaveSettings can write to his sections.
 */
#include "trade/frame/panes/TradePaneManager.h"

#include "app/UrlMacros.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderSender.h"
#include "platform/menus/Menu.h"
#include "platform/resources/Resources.h"
#include "platform/system/Launch.h"
#include "platform/windows/Monitors.h"

using namespace TradeCommand;

namespace {

constexpr UINT IDS_ORDER_BAR = 37009;      // 下單列
constexpr UINT IDS_REPORT_BAR = 57880;     // 回報列
constexpr UINT IDS_BROKERS_HOME = 45961;   // 券商首頁
constexpr UINT IDS_OPEN_IN_VIEWS = 45962;  // 切換至交易頁面
constexpr UINT IDM_ORDER_BAR_PLACES = 45960, IDM_REPORT_BAR_PLACES = 45961;
constexpr UINT IDI_HOME = 6484, IDI_TRADE_WORKSPACE = 6469;

constexpr UINT reportControlId = 339;
// Pixels of screen height; on lower screens the report bar would leave the charts too little room.
constexpr int leastHeightForReports = 900;
// The report bar's visibility in trade mode is a setting of its own; side and size are shared by
// both modes.
constexpr const char *orderSection = "OrderBarProp", *reportSection = "ReportBarProp",
                     *tradeModeSection = "ReportBarTradeModeProp";

constexpr int undecided = -1;  // value of the setting "Visible" until the user shows or hides the bar himself

// The order bar docks only at the top or bottom, so a stored left or right becomes bottom.
Side OrderBarSide(Side wanted)
{
    return wanted == Side::Top ? Side::Top : Side::Bottom;
}

// A number outside the enumeration becomes Bottom, because sides are used as table indexes
// elsewhere.
Side LoadSide(const CRegConfig& settings, cstr section)
{
    const int side = settings.Load(section, "Direction", static_cast<int>(Side::Bottom));
    return side >= 0 && side <= static_cast<int>(Side::Bottom) ? static_cast<Side>(side) : Side::Bottom;
}

bool LoadVisible(const CRegConfig& settings, cstr section, bool usual)
{
    const int stored = settings.Load(section, "Visible", undecided);
    return stored == undecided ? usual : stored != 0;
}

}  // namespace

const MessageMap CTradePaneManager::s_messages{
    &CWnd::s_messages,
    {
        {WM_SIZEPARENT, &CTradePaneManager::OnSizeParent},
        {Command{ToggleOrderBar}, &CTradePaneManager::OnToggle},
        {Command{ToggleReportBar}, &CTradePaneManager::OnToggle},
        {UpdateCommand{ToggleOrderBar}, &CTradePaneManager::OnUpdateToggle},
        {UpdateCommand{ToggleReportBar}, &CTradePaneManager::OnUpdateToggle},
        {Command{OrderBarTop, ReportBarFloats}, &CTradePaneManager::OnPlace},
        {UpdateCommand{OrderBarTop, ReportBarFloats}, &CTradePaneManager::OnUpdatePlace},
    }};

CTradePaneManager::~CTradePaneManager()
{
    DestroyWindow();  // comes first: otherwise a layout message could reach members that are already destroyed
}

bool CTradePaneManager::Install(CWnd& frame, const CRegConfig& settings)
{
    // Without a service there is nothing to show, and no window is made.
    if (NyTPGetTSCount() == 0 || !Create("TradePaneManager", "", WS_CHILD, {}, &frame, 0))
        return false;
    // Needed before AddReportPane, which passes the settings on to the report bar.
    m_settings = settings;
    for (int index = 0; index < NyTPGetTSCount(); ++index)
        AddService(CDealMgr::Index2TSID(index));
    AddReportPane();
    // If the active service is not found, -1 becomes 0 and the first service is selected.
    return SelectService(std::max(FindService(DealMgr()->GetActServiceTSID()), 0));
}

void CTradePaneManager::SaveSettings() const
{
    const auto save = [&](const char* name, bool isWanted, Side side) {
        m_settings.Save(m_user + name, "Visible", isWanted);
        m_settings.Save(m_user + name, "Direction", static_cast<int>(side));
    };
    save(orderSection, m_wantsOrderBar, Active().pane.GetSide());
    save(reportSection, m_wantsReportBar, m_reportPane.GetSide());
    // Bottom only fills the parameter; LoadSettings reads no side for trade mode.
    save(tradeModeSection, m_wantsReportBarInTradeMode, Side::Bottom);
    const CString reports = m_user + reportSection;
    // Overwrites the value saved above. The bar was hidden because of the low screen and not by
    // the user, so on a higher screen it may still appear by itself.
    if (m_isTooLowForReports)
        m_settings.Save(reports, "Visible", undecided);
    // LoadSettings reads the same key, so its spelling has to be the same in both places.
    m_settings.Save(reports, "Floaging", m_reportFloats);
    m_settings.Save(reports, "Width", m_reportPane.GetDockedSize().cx);
    m_settings.Save(reports, "Height", m_reportPane.GetDockedSize().cy);
    if (m_report)
        m_report->SaveSettings(m_settings);
}

// Returns -1 if there is no such service. The index is also valid for DealMgr(), because Install
// adds the services in its order.
int CTradePaneManager::FindService(cstr tsid) const
{
    for (int index = 0; index < CountServices(); ++index) {
        if (EqualsNoCase(m_services[index]->tsid, tsid))
            return index;
    }
    return -1;
}

bool CTradePaneManager::SelectService(int index)
{
    if (index < 0 || index >= CountServices() || !DealMgr()->SetActService(index))
        return false;
    // Done before m_active changes, so that the new service's bar takes over the side of the old
    // one.
    m_services[index]->pane.Dock(Active().pane.GetSide());
    m_active = index;
    if (m_report)
        m_report->SwitchService(Active().tsid, DealMgr()->TradeConnState(index) == ConnState::In);
    ShowWhatIsWanted();
    return true;
}

void CTradePaneManager::ReloadAppProp(const Path& userDataFolder)
{
    LoadGroups(Active(), userDataFolder);
}

void CTradePaneManager::SetDealState(cstr tsid, bool isOn)
{
    const int index = FindService(tsid);
    // The exchange stands last, so showsPage is cleared only if all other conditions hold. A
    // second call finds it false and leaves the bar alone.
    if (index >= 0 && isOn && DealMgr()->GetTradeSetting() && std::exchange(m_services[index]->showsPage, false)) {
        m_services[index]->page.DestroyWindow();
        // With the page gone, this puts the real order bar into the pane if the service is the
        // active one. For another service that happens once it is selected.
        ShowWhatIsWanted();
    }
    if (CDealHelper* helper = index >= 0 ? m_services[index]->bar.GetActiveTradeDlgDealHelper() : nullptr)
        helper->EnableDeal(m_services[index]->tsid, isOn);
}

// Returns the index of the chosen service without switching to it, or -1 if the menu was closed
// without a choice.
int CTradePaneManager::ShowServiceMenu(CPoint screen)
{
    CMenu menu;
    for (int index = 0; index < CountServices(); ++index)
        menu.AppendMenu(index == m_active ? MF_CHECKED : MF_STRING, FIRST_ORDER_PANE + index,
                        EscapeMnemonics(DealMgr()->GetConfigObject(m_services[index]->tsid).name));
    // TPM_RETURNCMD returns the item's id instead of sending a command, and 0 for no choice. The
    // ids start at FIRST_ORDER_PANE, which is subtracted again to get the index.
    const UINT chosen =
        menu.TrackPopupMenu(TPM_BOTTOMALIGN | TPM_RETURNCMD | TPM_NONOTIFY, screen.x, screen.y, GetParent());
    return chosen ? static_cast<int>(chosen) - FIRST_ORDER_PANE : -1;
}

// Makes the active service's order bar at the first call and returns the same one later. If the
// setup fails, the result is null and the pane gets no content.
CTradeBar* CTradePaneManager::GetOrderBar()
{
    Service& service = Active();
    if (service.bar.m_hWnd)
        return &service.bar;
    if (!SetupTradeBar(service.tsid, &service.bar, &service.pane, false))
        return nullptr;
    service.bar.SetOwner(GetParent());
    service.bar.m_onSymbolChanged = [this](const SymbolChange& change) { m_onSymbolEntered(change); };
    service.pane.SetContent(service.bar, service.bar.GetMinMaxSize());
    return &service.bar;
}

// Gives the active pane its web page or its order bar, whichever showsPage asks for. The page is
// loaded only when its window is made, so hiding and showing the bar keeps it.
bool CTradePaneManager::MakeOrderContent()
{
    Service& service = Active();
    if (!service.showsPage)
        return GetOrderBar() != nullptr;
    if (!service.page.m_hWnd) {
        service.page.Create(WS_CHILD | WS_VISIBLE, {}, &service.pane, CHtmlPaneWnd::ID);
        // No fixed size: unlike the order bar, the page can be resized by the user.
        service.pane.SetContent(service.page, {});
        service.page.ShowTradeBarPage(service.tsid);
    }
    return true;
}

bool CTradePaneManager::ShowOrderPage(const COrder& order)
{
    // False for a service with a real order bar, which the caller then has to use itself.
    if (!Active().showsPage || !MakeOrderContent())
        return false;
    ShowBar(Bar::Order, true);
    return Active().page.ShowOrderPage(Active().tsid, order);
}

// For the order bar this tells what is visible now; for the report bar what is wanted in the
// present mode, whether docked or floating.
bool CTradePaneManager::IsShown(Bar bar) const
{
    if (bar == Bar::Order)
        return Active().pane.IsShown();
    return m_report && (m_isInTradeMode ? m_wantsReportBarInTradeMode : m_wantsReportBar);
}

void CTradePaneManager::ShowBar(Bar bar, bool isShown)
{
    if (bar == Bar::Order)
        m_wantsOrderBar = isShown;
    else {
        (m_isInTradeMode ? m_wantsReportBarInTradeMode : m_wantsReportBar) = isShown;
        // Outside trade mode the user has now decided for himself, so his choice is saved from
        // here on. A choice made in trade mode leaves the flag as it is.
        m_isTooLowForReports = m_isTooLowForReports && m_isInTradeMode;
    }
    // The exchange runs only when the report bar is being shown, so hiding it keeps the count. The
    // count is reset before ShowWhatIsWanted, whose m_onChanged can then already see zero.
    const bool hasNews = bar == Bar::Report && isShown && std::exchange(m_unseenReports, 0) > 0;
    ShowWhatIsWanted();
    if (hasNews && m_report)
        // Orders were sent while the report bar was hidden. Now the bar shows the account of the last one.
        m_report->ShowAccount(m_reportsOf);
}

// Counts only reports that the user can't see. The last account is kept, so that ShowBar can open
// the report bar with it.
void CTradePaneManager::CountReport(cstr accountId)
{
    if (m_isInTradeMode || IsShown(Bar::Report))
        return;
    m_reportsOf = accountId;
    ++m_unseenReports;
}

void CTradePaneManager::SetTradeMode(bool isOn)
{
    // Decides which of the two report bar settings IsShown and ShowBar use, so it has to be set
    // before the panes are shown.
    m_isInTradeMode = isOn;
    ShowWhatIsWanted();
    Active().bar.PELMTabChanged();
}

void CTradePaneManager::SetPageBar(CTradeBar* bar)
{
    // Does nothing if the same bar is reported again, which spares a new layout.
    if (const HWND handle = HandleOf(bar); std::exchange(m_pageBar, handle) != handle)
        ShowWhatIsWanted();
}

// Places the bars at their edges. At the bottom the report bar lies outside the order bar; at other edges the order bar
// takes the frame's whole width.
void CTradePaneManager::OnSizeParent(FrameLayout* layout)
{
    // The services are checked too, because the window exists, and can get this message, before
    // Install has added the first one.
    if (layout->layer != FrameLayer::DockingPanes || m_services.empty())
        return;
    const bool isReportOutside = m_reportPane.GetSide() == Side::Bottom;
    (isReportOutside ? m_reportPane : Active().pane).TakeRoom(layout->free);
    (isReportOutside ? Active().pane : m_reportPane).TakeRoom(layout->free);
}

// The command is ignored in the same state in which OnUpdateToggle greys the order bar's item.
void CTradePaneManager::OnToggle(UINT command)
{
    const Bar bar = command == ToggleOrderBar ? Bar::Order : Bar::Report;
    if (bar == Bar::Report || !IsOrderBarAside())
        ShowBar(bar, !IsShown(bar));
}

void CTradePaneManager::OnUpdateToggle(CCmdUI* item)
{
    const Bar bar = item->m_nID == ToggleOrderBar ? Bar::Order : Bar::Report;
    item->Enable(bar == Bar::Order ? !IsOrderBarAside() : m_report != nullptr);
    item->SetCheck(IsShown(bar));
}

// The commands have to stay in sequence: the order bar's come first, and those of the report bar
// follow the order of Side, so that subtracting ReportBarLeft gives the side.
void CTradePaneManager::OnPlace(UINT command)
{
    if (command <= OrderBarBottom)
        Active().pane.Dock(command == OrderBarTop ? Side::Top : Side::Bottom);
    else if (command == ReportBarFloats)
        PlaceReportBar(std::nullopt);
    else
        PlaceReportBar(static_cast<Side>(command - ReportBarLeft));
    // Choosing a place for a hidden bar also shows it.
    ShowBar(command <= OrderBarBottom ? Bar::Order : Bar::Report, true);
}

void CTradePaneManager::OnUpdatePlace(CCmdUI* item)
{
    const UINT command = item->m_nID;
    const bool isOfOrderBar = command <= OrderBarBottom;
    const CTradePane& pane = isOfOrderBar ? Active().pane : m_reportPane;
    const int side = static_cast<int>(pane.GetSide());
    // The reverse of the calculation in OnPlace: for an order bar at the bottom, 3 - 2 selects the
    // item after OrderBarTop.
    const UINT docked = isOfOrderBar ? OrderBarTop + side - static_cast<int>(Side::Top) : ReportBarLeft + side;
    item->Enable(!isOfOrderBar || !IsOrderBarAside());
    // The report bar floats in a window of its own and not in its pane, so the pane can't be
    // asked.
    const bool floats = isOfOrderBar ? pane.IsFloating() : m_reportFloats;
    // None of the order bar's items has the id ReportBarFloats, so while that bar floats, none of
    // them is marked.
    item->SetRadio(command == (floats ? UINT{ReportBarFloats} : docked));
}

void CTradePaneManager::AddService(cstr tsid)
{
    // Allocated separately, so that the pane's address, which a callback below holds, stays valid
    // when m_services grows.
    auto service = std::make_unique<Service>();
    service->tsid = tsid;
    service->showsPage = DealMgr()->GetTradeBarType(tsid) == 1;
    LoadGroups(*service, {});
    CTradePane& pane = service->pane;
    // The service is not in the list yet, so its index equals the count and the ids run on from
    // FIRST_ORDER_PANE.
    pane.Create(*GetParent(), FIRST_ORDER_PANE + CountServices(), LoadString(IDS_ORDER_BAR), IDM_ORDER_BAR_PLACES);
    pane.AddButton({IDI_TRADE_WORKSPACE, IDS_OPEN_IN_VIEWS, [this] { m_onOpenInViews(); }});
    // The address is copied into the button's action, because `home` ends with this statement.
    if (const CString home = DealMgr()->GetConfigObject(tsid).homePage; !home.empty())
        pane.AddButton({IDI_HOME, IDS_BROKERS_HOME, [home] { OpenDefaultBrowser(ExpandUrlMacros(home)); }});
    pane.m_onClose = [this] { ShowBar(Bar::Order, false); };
    pane.m_onCaptionRightClick = [this] { GetParent()->SendMessage(WM_COMMAND, ChooseService); };
    // Dropped at the left or right, the order bar floats at that point instead of docking.
    pane.m_onDropped = [&pane](std::optional<Side> edge, CPoint screen) {
        edge && !IsUpright(*edge) ? pane.Dock(*edge) : pane.Float(screen);
    };
    m_services.push_back(std::move(service));
}

void CTradePaneManager::AddReportPane()
{
    m_reportPane.Create(*GetParent(), IReportBarContent::ID, LoadString(IDS_REPORT_BAR), IDM_REPORT_BAR_PLACES);
    m_reportPane.m_onClose = [this] { ShowBar(Bar::Report, false); };
    m_reportPane.m_onDropped = [this](std::optional<Side> edge, CPoint) { PlaceReportBar(edge); };
    // Made by class name and may be null, which is why m_report is tested wherever the report bar
    // is optional.
    m_report = CreateObject<IReportBarContent>("CTradeReportPane");
    if (m_report)
        m_report->Install(*GetParent(), m_settings, IDM_REPORT_BAR_PLACES);
}

// A user without settings of his own starts from the section that has no user name. SaveSettings
// writes to his own section, which is used from then on.
CString CTradePaneManager::SectionToLoad(const char* name) const
{
    return m_settings.GetNames(m_user + name).empty() ? CString(name) : m_user + name;
}

void CTradePaneManager::LoadSettings(cstr user)
{
    m_user = user;
    const CString orders = SectionToLoad(orderSection), reports = SectionToLoad(reportSection);
    m_wantsOrderBar = LoadVisible(m_settings, orders, true);
    // Applies only while the user has made no choice: on a screen 768 pixels high the bar starts
    // hidden, on one of 900 it is shown.
    m_isTooLowForReports = m_settings.Load(reports, "Visible", undecided) == undecided
                           && MonitorFromRect(GetParent()->GetWindowRect()).bounds.Height() < leastHeightForReports;
    m_wantsReportBar = LoadVisible(m_settings, reports, !m_isTooLowForReports);
    m_wantsReportBarInTradeMode = LoadVisible(m_settings, SectionToLoad(tradeModeSection), false);
    Active().pane.Dock(OrderBarSide(LoadSide(m_settings, orders)));
    const CSize usual = m_reportPane.GetDockedSize();
    m_reportPane.SetDockedSize(
        {m_settings.Load(reports, "Width", usual.cx), m_settings.Load(reports, "Height", usual.cy)});
    // Done even if the bar floats, so that the pane knows its side for later.
    m_reportPane.Dock(LoadSide(m_settings, reports));
    m_reportFloats = m_settings.Load(reports, "Floaging", 0);
    if (m_report) {
        m_report->LoadStyle(m_settings, m_user + "Setting");
        if (m_reportPane.HasContent() && !m_reportFloats)
            m_report->AdjustLayoutToDock(IsUpright(m_reportPane.GetSide()));
    }
    ShowWhatIsWanted();
}

void CTradePaneManager::LoadGroups(Service& service, const Path& userDataFolder)
{
    if (!service.groups.InitAppData(DealMgr()->GetSupportTrade(service.tsid), service.tsid, userDataFolder))
        return;
    // The service's type comes from the groups, so it can be set only after they were loaded.
    NyTSetTSServiceType(service.tsid, service.groups.GetSupportTrade());
    service.groups.SetHomeLayout(DealMgr()->GetHomeLayout(service.tsid));
}

// Makes the docked content at the first need and tells whether there is any. m_report must not be
// null; both callers have tested it.
bool CTradePaneManager::MakeReportContent()
{
    if (CWnd* window = m_reportPane.HasContent() ? nullptr : m_report->CreateIn(m_reportPane, reportControlId))
        m_reportPane.SetContent(*window, std::nullopt);
    return m_reportPane.HasContent();
}

void CTradePaneManager::PlaceReportBar(std::optional<Side> edge)
{
    // Without an edge the bar only changes to floating, and ShowWhatIsWanted hides the pane and
    // shows the floating window.
    m_reportFloats = !edge;
    if (edge && m_report && MakeReportContent()) {
        // The floating bar is hidden before the layout changes, because it then stores its size for the current layout.
        m_report->ShowFloating(false);
        m_reportPane.Dock(*edge);
        m_report->AdjustLayoutToDock(IsUpright(*edge));
    }
    ShowWhatIsWanted();
}

// Brings all windows in line with what is recorded, and can be called again at any time. The
// conditions stop at the first that fails, so content is made only for a bar that is about to
// appear, and the panes of services that aren't active are hidden. Docked and floating report bar
// exclude each other through m_reportFloats.
void CTradePaneManager::ShowWhatIsWanted()
{
    for (const auto& service : m_services)
        service->pane.Show(service.get() == &Active() && m_wantsOrderBar && !IsOrderBarAside() && MakeOrderContent());
    m_reportPane.Show(IsShown(Bar::Report) && !m_reportFloats && MakeReportContent());
    if (m_report)
        m_report->ShowFloating(IsShown(Bar::Report) && m_reportFloats);
    // Comes last, so that the listener sees the final state.
    if (m_onChanged)
        m_onChanged();
}
