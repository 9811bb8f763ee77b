#include "frame/main/MainFrame.h"

#include "app/StockMgrUtil.h"
#include "app/UserValues.h"
#include "app/ViewModes.h"
#include "app/commands/FrameCommands.h"
#include "app/settings/Config.h"
#include "app/settings/SysParam.h"
#include "app/settings/VersionInfo.h"
#include "frame/main/CommandGate.h"
#include "frame/main/DeskFile.h"
#include "frame/main/ExitChoice.h"
#include "frame/main/Monitor.h"
#include "frame/main/PictureDlg.h"
#include "frame/manager/FrameMgr.h"
#include "modules/login/LoginInfo.h"
#include "modules/login/LoginTypes.h"
#include "modules/quotes/Connection.h"
#include "modules/records/StockKey.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/TradeFrameMessages.h"
#include "modules/xml/AttrText.h"
#include "pages/config/MenuConfig.h"
#include "pages/config/PageNoTable.h"
#include "pages/view/VelDoc.h"
#include "platform/drawing/Icon.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/WinApp.h"
#include "services/Session.h"
#include "services/VelcMgr.h"
#include "trade/frame/TradeDesk.h"
#include "ui/grid/FieldColors.h"
#include "ui/widgets/TopMostDlg.h"

namespace {

constexpr UINT IDS_VERSION = 59401;        // 版本
constexpr UINT IDS_LOGGED_IN = 37376;      // 已登入
constexpr UINT IDS_NOT_LOGGED_IN = 60110;  // 未登入
constexpr UINT IDS_QUOTE_LINE = 47393;     // 報價
constexpr UINT IDS_REPORTS = 37173;        // 主動回報
constexpr UINT IDS_TRADE_TAB = 38230;      //  交易／帳務
constexpr UINT IDS_NOT_CONNECTED = 38991;  // 未連線
constexpr UINT IDS_CONNECTING = 38992;     // 連線中 . . .
constexpr UINT IDS_CONNECTED = 38993;      // 已連線
constexpr UINT IDM_MAIN = 2, IDI_APPLICATION = 2;
constexpr UINT IDA_KEYBOARD_ONE = 15, IDA_KEYBOARD_TWO = 16;
constexpr int maskedLetters = 5;

UserAccess CurrentAccess()
{
    if (!IsLoggedIn())
        return UserAccess::LoggedOut;
    return GetUserValue("EXCHAUTH").empty() ? UserAccess::NoExchanges : UserAccess::Full;
}

CString LoginText()
{
    if (GetLoginState() != ConnState::In)
        return LoadString(IDS_NOT_LOGGED_IN);
    const CString& user = GetLoginUser();
    return user.Left(user.GetLength() - maskedLetters) + CString(maskedLetters, '*') + ":" + LoadString(IDS_LOGGED_IN);
}

UINT LineTextId(QuoteLine line)
{
    return line == QuoteLine::DataFlowing      ? IDS_CONNECTED
           : line == QuoteLine::WaitingForData ? IDS_CONNECTING
                                               : IDS_NOT_CONNECTED;
}

// True where a broker or the order router pushes reports.
bool HasReportChannels()
{
    return IsTradeLoginEdition() || !GetMgrMsg().GetChannelStates().empty();
}

CString ReportLineText()
{
    const std::map<CString, bool> channels = GetMgrMsg().GetChannelStates();
    const UINT state = channels.empty()                                                      ? IDS_NOT_CONNECTED
                       : std::ranges::all_of(channels | std::views::values, std::identity()) ? IDS_CONNECTED
                                                                                             : IDS_CONNECTING;
    return HasReportChannels() ? fmt::format(" [{} : {}]", LoadString(IDS_REPORTS), LoadString(state)) : "";
}

const CString sharedSection = "Setting";

CString SectionOfUser()
{
    const CString& user = GetConfig().GetUserName();
    return user.empty() ? sharedSection : CString(user + '-' + sharedSection);
}

}  // namespace

const MessageMap CMainFrame::s_messages{&CMDIFrameWnd::s_messages,
                                        {
                                            {WM_CREATE, &CMainFrame::OnCreate},
                                            {WM_CLOSE, &CMainFrame::OnClose},
                                            {WM_DESTROY, &CMainFrame::OnDestroy},
                                            {WM_QUOTE_EVENT, &CMainFrame::OnQuoteEvent},
                                            {WM_LOGIN_EVENT, &CMainFrame::OnLoginEvent},
                                            {WM_TRADE_ACCOUNTS, &CMainFrame::OnTradeAccounts},
                                            {WM_TRADE_MESSAGE, &CMainFrame::OnTradeMessage},
                                            {WM_XTP_INITCOMMANDSPOPUP, &CMainFrame::OnInitCommandsPopup},
                                            {WM_INITMENUPOPUP, &CMainFrame::OnInitMenuPopup},
                                            {WM_TRADE_FRAME, &CMainFrame::PassToTradeDesk},
                                            {WM_ORDER_RESULTS, &CMainFrame::PassToTradeDesk},
                                            {WM_VIEW_MODE_CHANGED, &CMainFrame::OnViewModeChanged},
                                            {Command{FrameCommand::Exit}, &CMainFrame::OnExit},
                                            {Command{FrameCommand::NewQuoteFrame}, &CMainFrame::OnNewFrame},
                                            {Command{FrameCommand::NewTradeFrame}, &CMainFrame::OnNewFrame},
                                            {Command{FrameCommand::Escape}, &CMainFrame::OnEscape},
                                        }};

IManagedFrame* CMainFrame::Open(int frameNumber)
{
    if (const std::vector<CMainFrame*> open = GetAllFrames(); !open.empty())
        open.front()->LendSettingsTo(GetFrameReg(frameNumber));
    auto* frame = new CMainFrame(frameNumber);
    return frame->LoadFrame(IDM_MAIN, WS_OVERLAPPEDWINDOW) ? frame : nullptr;
}

CMainFrame::CMainFrame(int number)
    : m_number(number)
    , m_reg(GetFrameReg(number))
{
}

CMainFrame::~CMainFrame() = default;

// A further frame begins with the bars and recent pages that the user has; its page and its place are its own.
void CMainFrame::LendSettingsTo(const CRegConfig& other)
{
    if (!other.GetNames(m_settingsSection).empty())
        return;
    SaveSettings();
    m_reg.CopyTo(other);
    for (const char* section : {sharedSection.c_str(), m_settingsSection.c_str()}) {
        for (cstr name : other.GetNames(section)) {
            if (StartsWithNoCase(name, "Last") || name == "WindowRect" || name == "Maximized")
                other.DeleteValue(section, name);
        }
    }
}

bool CMainFrame::IsCommandEnabled(UINT command)
{
    CCmdUI state(command);
    state.DoUpdate(this, TRUE);
    return state.IsEnabled();
}

std::vector<CMainFrame*> CMainFrame::GetAllFrames()
{
    std::vector<CMainFrame*> frames;
    for (int index = 0; index < GetFrameMgr()->GetFrameCount(); ++index) {
        if (auto* frame = dynamic_cast<CMainFrame*>(GetFrameMgr()->GetFrameAt(index)))
            frames.push_back(frame);
    }
    return frames;
}

// Bars, menus and dialogs have one theme, so all frames have one style.
void CMainFrame::SetColorStyle(int style)
{
    m_colors.ApplyStyle(style);
    ShowColors();
}

void CMainFrame::OverrideColorStyle(std::optional<int> style)
{
    const int before = m_colors.GetStyle();
    m_colors.SetStyleOverride(style);
    if (m_colors.GetStyle() != before)
        ShowColors();
}

void CMainFrame::ShowColors()
{
    for (CMainFrame* frame : GetAllFrames()) {
        frame->m_colors = m_colors;
        frame->SendMessageToDescendants(WM_COLOR_SET_CHANGED);
        frame->m_sectionBar.ApplyCss();
    }
    ApplyTheme(Theme::ForStyle(static_cast<ThemeStyle>(m_colors.GetStyle())));
    CFrameMgr::Get()->GetAppInterface().GetColorSet().NotifyStyleChanged();
}

void CMainFrame::StoreDesk()
{
    SaveSettings();
    m_workspaces.SaveLastPages();
    WriteDeskFile(m_reg, m_settingsSection);
}

void CMainFrame::RestoreDesk()
{
    SaveSettings();  // settings that the file lacks stay as they are
    if (!ReadDeskFile(m_reg, m_settingsSection))
        return;
    LoadSettings();
    m_bookmarkBar.Rebuild();
    m_workspaces.OpenLastPages();
}

// The trade side waits until the page has its windows.
void CMainFrame::OnPageShown()
{
    OnPageChanged();
    const CvelDoc* page = m_workspaces.GetActiveDoc();
    m_isPageOpenedByUser |= !page || !page->ComesByItself();
    PostCall(GetSafeHwnd(), [this] {
        const bool isOpenedByUser = std::exchange(m_isPageOpenedByUser, false);
        if (m_tradeDesk)
            m_tradeDesk->OnPageShown(isOpenedByUser);
    });
}

void CMainFrame::OnPageChanged()
{
    m_tools.ShowStatus({});  // the status told of the page, or the symbol, before
    OnUpdateFrameTitle(TRUE);
    PostCall(GetSafeHwnd(), [this] {
        const bool isAmongQuotes = m_workspaces.GetKind(m_workspaces.GetCurrent()) == WorkspaceKind::Quotes;
        m_helpPane.OnPageUrl(isAmongQuotes ? m_workspaces.GetActiveDoc() : nullptr);
        m_workspaces.SaveLastPages();
        ShowPageSymbol();
    });
}

void CMainFrame::ShowPageSymbol()
{
    const CString symbol = m_workspaces.GetShownSymbol();
    m_bars.ShowSymbol(symbol.empty() ? m_bars.GetShownSymbol() : GetStockMgr()->HandleDefaultExchangeSymbol(symbol));
}

void CMainFrame::ShowListInActiveView(const CListID& list)
{
    m_workspaces.ShowList(list);
}

void CMainFrame::InitialShow(FrameKind kind, const CWnd* placement)
{
    LoadSettings();
    m_workspaces.OpenAll();
    RestorePlacement(placement);
    if (GetLoginState() == ConnState::In) {  // a further frame hears of no login
        m_isLoggedIn = m_hasRestoredDisplayMode = true;
        m_bookmarkBar.Rebuild();
        m_workspaces.OnLoggedIn();
    }
    if (kind == FrameKind::Trade)
        m_workspaces.Switch(CWorkspaces::TRADE_WORKSPACE);
}

void CMainFrame::OnConnStateChanged(int state)
{
    m_bars.GetStatusBar().SetLoginState(state);
    if (state == ConnState::Out && std::exchange(m_isLoggedIn, false)) {
        SaveSettings();
        m_workspaces.SaveSilently();
        m_workspaces.SaveLastPages();
    }
    if (state == ConnState::Out) {
        m_alertInspector.Show(false);
        m_pageGate.TakeTurn([this] {
            if (IsLoggedIn())  // the session only begins anew
                return;
            m_noticeBar.ShowWindow(SW_HIDE);  // the notice was for the user who has gone
            m_workspaces.OnLoggedOut();
        });
    }
    if (m_tradeDesk)
        m_tradeDesk->UpdateButtons();
    m_workspaces.ShowLoginState();
    OnUpdateFrameTitle(TRUE);
}

void CMainFrame::OnLineStateChanged(QuoteLine line)
{
    m_lineState = line;
    m_bars.GetStatusBar().SetLineState(line);
    m_quoteLossBand.ShowText(line == QuoteLine::WaitingForData ? NyDDescribeLoss() : CString());
    ShowLostLines();
    if (line == QuoteLine::DataFlowing) {  // groups and news providers are known only now
        m_menus.Rebuild();
        m_bars.ReloadLists();
    }
    OnUpdateFrameTitle(TRUE);
}

void CMainFrame::OnServerTime(CTime now)
{
    m_bars.GetStatusBar().SetClock(now);
}

bool CMainFrame::ShowsPage() const
{
    return m_workspaces.ShowsPage();
}

void CMainFrame::RunLinkCommand(cstr arguments)
{
    m_pageGate.Pass([this, arguments] {
        m_commandStrings.RunLink(arguments);
        return true;
    });
}

void CMainFrame::CloseForGood()
{
    SaveSettings();
    m_workspaces.SaveSilently();
    m_workspaces.SaveLastPages();
    ShowWindow(SW_HIDE);
    m_workspaces.CloseAll();
    if (m_tradeDesk)
        m_tradeDesk->SaveSettings();
    m_tradeDesk.reset();
    DestroyWindow();
}

CToolMgr* CMainFrame::GetToolMgr()
{
    return &m_tools;
}

CView* CMainFrame::GetActiveWorkView()
{
    return GetActiveFrame()->GetActiveView();
}

int CMainFrame::GetCurWorkspace() const
{
    return m_workspaces.GetCurrent();
}

BOOL CMainFrame::IsPlainFullScreen() const
{
    return m_bars.GetDisplayMode() == DisplayMode::PlainFullScreen;
}

BOOL CMainFrame::ExecuteCommandString(cstr command, int flags)
{
    return m_pageGate.Pass([this, command, flags] { return m_commandStrings.Execute(command, flags); });
}

void CMainFrame::ExecuteFunction(int function, cstr argument)
{
    // Later: the pane that asks may be replaced by it.
    PostCall(GetSafeHwnd(), [this, function, argument] {
        m_pageGate.Pass([this, function, argument] {
            m_commandStrings.ExecuteFunction(function, argument);
            return true;
        });
    });
}

BOOL CMainFrame::ActWhenFree(std::function<bool()> act)
{
    return m_pageGate.Pass(std::move(act));
}

BOOL CMainFrame::IsChangingSession() const
{
    const int state = GetLoginState();
    return state == ConnState::UnderWay
           || (IsWindowEnabled() && (m_pageGate.HasStepsToTake() || m_isLoggedIn != (state == ConnState::In)));
}

BOOL CMainFrame::LookupSymbol(cstr typed, CString& id)
{
    const std::optional<CString> found = m_symbolEntry.Lookup(typed);
    id = found.value_or(id);
    return found.has_value();
}

void CMainFrame::RequestSymbolSearch()
{
    m_symbolEntry.RequestSearch();
}

BOOL CMainFrame::OpenSymbolInActiveView(cstr id, BOOL queue)
{
    return m_pageGate.Pass([this, id, queue] { return m_symbolEntry.OpenInActiveView(id, queue); });
}

BOOL CMainFrame::OpenSymbolPage(cstr id, SymbolPage page)
{
    return m_pageGate.Pass([this, id, page] { return m_commandStrings.OpenSymbolPage(id, page); });
}

BOOL CMainFrame::GetSymbolPageUrl(cstr id, CString& url)
{
    url = CCommandStrings::GetDefaultPageUrl(id);
    return !url.empty();
}

void CMainFrame::SetSymbolBoxText(cstr text, BOOL focus, BOOL show, int handOn)
{
    if (focus)  // `text` is the first character of a code still being typed: look nothing up
        return m_symbolEntry.SetText(text, true, show);
    m_symbolEntry.SetText(GetStockMgr()->HandleDefaultExchangeSymbol(text), false, show);
    if (m_tradeDesk)
        m_tradeDesk->LinkSymbol(text, handOn);
}

void CMainFrame::AppendSymbolMenu(CMenu& menu, CStockKey* symbol)
{
    if (symbol)
        m_menus.AppendSymbolMenu(menu, symbol->GetBaseAttr());
}

BOOL CMainFrame::PassQuoteToOrder(CStockKey* symbol, int field, BOOL checkOnly, int surface, int odd)
{
    return GetOrderEntry() && GetOrderEntry()->PassQuoteToOrder(symbol, field, checkOnly, surface, odd);
}

IOrderEntry* CMainFrame::GetOrderEntry()
{
    return m_tradeDesk ? &m_tradeDesk->GetOrderEntry() : nullptr;
}

void CMainFrame::SetDockGridsList(int mode, const CListID* list)
{
    m_bars.ShowPaneList(mode, list);
}

BOOL CMainFrame::PreTranslateMessage(MSG* message)
{
    COrderEntry* orders = GetActiveWindow() == this && m_tradeDesk ? &m_tradeDesk->GetOrderEntry() : nullptr;
    // A code that is being typed on the page is entered first. One that is unknown keeps the cursor.
    if (orders && orders->IsForBar(*message) && m_symbolEntry.IsCodeTyped()
        && !(m_symbolEntry.EnterTyped() && orders->PassPressOn(*message)))
        return TRUE;
    return (orders && orders->PassKeyToBar(*message)) || CMDIFrameWnd::PreTranslateMessage(message);
}

// The gate first; then the page and the frame itself; then the frame's parts.
BOOL CMainFrame::OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo)
{
    if ((code == CN_COMMAND || code == CN_UPDATE_COMMAND_UI) && !PassesCommandGate(id, CurrentAccess())) {
        if (code == CN_UPDATE_COMMAND_UI && !handlerInfo)
            static_cast<CCmdUI*>(extra)->Enable(FALSE);
        return TRUE;
    }
    if (CMDIFrameWnd::OnCmdMsg(id, code, extra, handlerInfo) || m_helpPane.OnCmdMsg(id, code, extra, handlerInfo))
        return TRUE;
    CCmdTarget* const parts[] = {&m_workspaces, &m_pageCommands,  &m_autoPlayer,       &m_symbolEntry,      &m_bars,
                                 &m_menus,      &m_bookmarkBar,   &m_settingsCommands, &m_transferCommands, &m_newsBars,
                                 &m_reports,    m_tradeDesk.get()};
    return std::ranges::any_of(parts,
                               [&](CCmdTarget* part) { return part && part->OnCmdMsg(id, code, extra, handlerInfo); });
}

void CMainFrame::GetMessageString(UINT id, CString& message) const
{
    const std::optional<CString> prompt = m_menus.GetPrompt(id);
    if (const std::optional<CString> bookmark = m_bookmarkBar.GetPrompt(id); prompt || bookmark)
        message = prompt ? *prompt : *bookmark;
    else
        CMDIFrameWnd::GetMessageString(id, message);
}

void CMainFrame::OnUpdateFrameTitle(BOOL)
{
    const bool showsTrade = m_tradeDesk && m_tradeDesk->IsInTradeWorkspace();
    const CString place =
        showsTrade ? Trimmed(LoadString(IDS_TRADE_TAB)) : CString(std::to_string(GetCurWorkspace() + 1));
    const CvelDoc* page = showsTrade ? nullptr : m_workspaces.GetActiveDoc();
    const CString name = page && !page->IsStartPage() ? " - " + page->GetMarkedTitle() : CString();
    SetWindowText(fmt::format("{}{} [{} {}][{}][{}] [{} : {}]{}", GetAppTitle(), name, LoadString(IDS_VERSION),
                              GetVersionInfo().version, LoginText(), place, LoadString(IDS_QUOTE_LINE),
                              LoadString(LineTextId(m_lineState)), ReportLineText()));
}

BOOL CMainFrame::PreCreateWindow(CREATESTRUCT& create)
{
    create.lpszClass = "PELMMainWnd";
    return CMDIFrameWnd::PreCreateWindow(create);
}

int CMainFrame::OnCreate(CREATESTRUCT* create)
{
    if (CMDIFrameWnd::OnCreate(create) != 0 || !m_bars.Create() || !m_tools.Create(this)
        || !m_alertInspector.Create(this) || !m_sectionBar.Create(this))
        return -1;
    if (!m_quoteLossBand.Create(*this) || !m_noticeBar.Create(this) || !m_newsBars.Create()
        || !m_helpPane.Install(this, std::bind_front(&CFrameMenus::GetMenus, &m_menus)))
        return -1;
    SetIcon(LoadIconPicture(IDI_APPLICATION, Measure::largeIcon, GetTheme().accent));
    GetMDIClient()->SetInputCaret({});  // names are typed into the page too
    m_tools.SetSectionViewer(std::bind_front(&CVelSectionBar::OpenSection, &m_sectionBar));
    CreateTradePanes();
    m_menus.Rebuild();
    LoadKeys();
    GetStockMgr()->AddNotifyWnd(GetSafeHwnd());
    GetMgrMsg().AddListener(GetSafeHwnd());
    if (HasReportChannels())
        m_bars.GetStatusBar().UpdateReportConnections(GetMgrMsg().GetChannelStates());
    return 0;
}

void CMainFrame::OnClose()
{
    CFrameMgr& manager = *CFrameMgr::Get();
    const ExitChoice choice = AskWhatToClose(*this, manager.GetFrameCount());
    if (choice == ExitChoice::ThisFrame && m_workspaces.SaveModified())
        return CloseForGood();
    if (choice == ExitChoice::AllFrames)
        manager.AskAndCloseAllFrames();
}

void CMainFrame::OnDestroy()
{
    if (GetStockMgr())
        GetStockMgr()->RemoveNotifyWnd(GetSafeHwnd());
    if (CFrameMgr* manager = CFrameMgr::Get())
        manager->RemoveFrame(this);
    CMDIFrameWnd::OnDestroy();
}

void CMainFrame::OnQuoteEvent(int event, const NyDNotify*)
{
    if (event == NyDEvent::SystemStatus)
        ShowAgeOfQuotes();
    const bool groupsChanged = event == NyDEvent::GroupTypeChange || event == NyDEvent::GroupChange;
    if (groupsChanged)
        m_bars.ReloadLists();
    const bool isOffered = event == NyDEvent::DirectoryChange || event == NyDEvent::NewsProviderChange;
    if (isOffered)
        GetMenuConfig().Load();
    if (groupsChanged || isOffered)
        m_menus.Rebuild();
}

void CMainFrame::OnLoginEvent(int kind, const VELS_NOTIFY* notice)
{
    if (kind == VelsNotify::Holdings || kind == VelsNotify::TradeStatus)
        m_bars.ReloadLists();
    if (kind != VelsNotify::Call)
        return;
    switch (notice->code) {
    case VelsCall::SymbolListsChanged:
    case VelsCall::SymbolListsImported: return m_bars.ReloadLists();
    case VelsCall::ConfigurationFileChanged:
        if (CWnd* holder = GetCapture())  // the numbers in an open menu may mean other entries now
            holder->SendMessage(WM_CANCELMODE);
        return m_menus.Rebuild();
    case VelsCall::PageNumbersChanged: GetPageNoTable().Load(GetConfig().GetUserDataFolder()); return;
    case VelsCall::SystemParametersChanged:
        m_workspaces.SaveSilently();  // saving by itself may just have been turned on
        return LoadKeys();
    case VelsCall::FontsChanged: return SendMessageToDescendants(WM_FONTS_CHANGED);
    case VelsCall::ColorsChanged: return SendMessageToDescendants(WM_COLOR_SET_CHANGED);
    case VelsCall::ConnectionState:
        ShowAgeOfQuotes();
        if (ToInt(notice->text) == ConnState::In)
            m_pageGate.TakeTurn([this] { OnLoggedIn(); });
    }
}

// m_hasOldQuotes tells what the windows show: each works out its colours only when it is told to.
void CMainFrame::ShowAgeOfQuotes()
{
    const bool areOld = AreQuotesOld();
    if (std::exchange(m_hasOldQuotes, areOld) != areOld)
        SendMessageToDescendants(WM_COLOR_SET_CHANGED);
}

void CMainFrame::OnTradeAccounts(TradeAccounts news, const char* tsid)
{
    if (!m_tradeDesk)
        return;
    m_pageGate.TakeTurn([this, news, service = CString(tsid)] {
        m_tradeDesk->FollowAccounts(service, news);
        m_menus.Rebuild();  // the menus depend on the accounts
    });
}

void CMainFrame::OnTradeMessage(int kind)
{
    if (kind != CMgrMsg::CHANNELS_SETTLED)
        return;
    m_bars.GetStatusBar().UpdateReportConnections(GetMgrMsg().GetChannelStates());
    ShowLostLines();
    OnUpdateFrameTitle(TRUE);
}

// Tells of lost lines where the title and the status bar of the main frames can't be seen.
void CMainFrame::ShowLostLines()
{
    m_bars.PlaceStatusBar();
    CTopMostDlg::ShowLostLines(!IsQuoteDataFlowing(), GetMgrMsg().HasLostChannel());
}

void CMainFrame::OnInitCommandsPopup(CXTPControlPopup* popup)
{
    m_menus.FillPopup(*popup);
}

void CMainFrame::OnInitMenuPopup(WPARAM menu, LPARAM)
{
    m_menus.AdjustMenu(*FromParam<CMenu>(menu));
}

LRESULT CMainFrame::PassToTradeDesk(WPARAM wParam, LPARAM lParam)
{
    return m_tradeDesk ? m_tradeDesk->SendMessage(GetCurrentMessage()->message, wParam, lParam) : 0;
}

void CMainFrame::OnExit()
{
    PostMessage(WM_CLOSE);
}

void CMainFrame::OnNewFrame(UINT command)
{
    CFrameMgr::Get()->CreateMainFrame(command == FrameCommand::NewTradeFrame ? FrameKind::Trade : FrameKind::Quotes,
                                      this);
}

// Plain full screen has no button that would end it.
void CMainFrame::OnEscape()
{
    if (m_newsBars.HideText())
        return;
    if (IsPlainFullScreen())
        m_bars.SetDisplayMode(DisplayMode::Normal);
    else
        m_workspaces.OnEscape();
}

void CMainFrame::CreateTradePanes()
{
    auto desk = std::make_unique<CTradeDesk>(*this);
    if (IsTradeLoginEdition() && desk->Create(m_reg, m_bars.GetStatusBar()))
        m_tradeDesk = std::move(desk);
}

// The session may end before its turn comes, and below each question.
void CMainFrame::OnLoggedIn()
{
    if (GetLoginState() != ConnState::In)
        return;
    m_isLoggedIn = true;
    if (SectionOfUser() != m_settingsSection) {  // another user
        SaveSettings();
        m_hasRestoredDisplayMode = false;
        m_workspaces.GiveUpPages();
        m_symbolEntry.SetText("", false, false);
        LoadSettings();
    }
    m_menus.Rebuild();
    m_bookmarkBar.Rebuild();
    m_bars.ReloadLists();
    LoadKeys();
    m_workspaces.OnLoggedIn();
    if (GetLoginState() != ConnState::In)
        return;
    m_newsBars.LoadReportBar();
    if (GetFrameMgr()->GetFrameAt(0) == this && HasLoginNews()) {
        if (!m_noticeBar.ShowNotice({VELSGetUserExtraValue("Notice"), VELSGetUserExtraValue("NoticeCookie")}))
            m_noticeBar.ShowWindow(SW_HIDE);  // the bar may still show the notice of the user before
        if (VELSGetUserExtraValue("Birthday") == "Y")
            ShowBirthdayGreeting(this, VELSGetUserInfo(LoginItem::UserName));
    }
    if (std::exchange(m_hasRestoredDisplayMode, true))
        return;
    if (const int mode = m_reg.Load(m_settingsSection, "DispMode", 0); GetSysParam().LastTVMode && mode > 0)
        m_bars.SetDisplayMode(mode == 1 ? DisplayMode::FullScreen : DisplayMode::PlainFullScreen);
}

void CMainFrame::LoadKeys()
{
    LoadAccelTable(GetSysParam().KeyBoardType == 1 ? IDA_KEYBOARD_TWO : IDA_KEYBOARD_ONE);
}

// A user who keeps his settings apart for the first time finds the frame as it was.
void CMainFrame::LoadSettings()
{
    m_settingsSection = SectionOfUser();
    BeginDeskSections(m_reg, m_settingsSection);
    m_bars.LoadState();
    m_workspaces.ShowsSyncState() = m_reg.Load(m_settingsSection, "ShowSync", 0) != 0;
    m_newsBars.LoadState();
    m_reports.LoadState();
    if (m_tradeDesk)
        m_tradeDesk->GetPaneManager().LoadSettings(GetDeskSection(m_settingsSection, ""));
    m_helpPane.LoadState(m_reg, m_settingsSection);
    m_pageCommands.GetRecentPages().Load(m_reg, m_settingsSection);
    const CMainFrame* first = GetAllFrames().empty() ? this : GetAllFrames().front();
    SetColorStyle(first == this ? m_reg.Load(m_settingsSection, "ColorSet", 0) : first->m_colors.GetSelectedStyle());
}

void CMainFrame::SaveSettings()
{
    m_bars.SaveState();
    if (m_hasRestoredDisplayMode)
        m_reg.Save(m_settingsSection, "DispMode", static_cast<int>(m_bars.GetDisplayMode()));
    m_reg.Save(m_settingsSection, "ShowSync", m_workspaces.ShowsSyncState());
    m_newsBars.SaveState();
    m_reports.SaveState();
    m_helpPane.SaveState(m_reg, m_settingsSection);
    m_pageCommands.GetRecentPages().Save(m_reg, m_settingsSection);
    m_reg.Save(m_settingsSection, "ColorSet", m_colors.GetSelectedStyle());
    if (m_tradeDesk)
        m_tradeDesk->GetPaneManager().SaveSettings();
    SavePlacement();
}

// Puts the frame where it was at its last end; at first maximised, over the frame that opened it or on a screen of its
// own.
void CMainFrame::RestorePlacement(const CWnd* placement)
{
    std::vector<CRect> areas, otherFrames;
    for (const MonitorInfo& monitor : GetMonitors())
        areas.push_back(monitor.workArea);
    for (int index = 0; IMainFrame* frame = GetFrameMgr()->GetFrameAt(index); ++index) {
        if (frame != this && !frame->GetFrameWindow().IsIconic())
            otherFrames.push_back(frame->GetFrameWindow().GetWindowRect());
    }
    const CMonitor monitors(areas, otherFrames);

    const int byNumber = (m_number - 1) % static_cast<int>(areas.size());
    const CRect screen = placement ? MonitorFromRect(placement->GetWindowRect()).workArea
                                   : areas[monitors.FindFreeMonitor(byNumber).value_or(byNumber)];
    WINDOWPLACEMENT place{SW_SHOWMAXIMIZED, screen.Deflated(screen.Width() / 8, screen.Height() / 8)};
    const auto saved = AttrText<CRect>::Read(m_reg.Load("Setting", "WindowRect", ""));
    if (saved && !saved->IsRectEmpty()) {
        const std::optional<int> own = monitors.ChooseMonitorFor(*saved);
        place = {m_reg.Load("Setting", "Maximized", 1) ? SW_SHOWMAXIMIZED : SW_SHOWNORMAL,
                 own ? monitors.FitRectToMonitor(*own, *saved) : MovedIntoWorkArea(*saved)};
    }
    SetWindowPlacement(&place);
    if (saved) {
        GetWindowPlacement(&place);
        m_placeAtStart = place.rcNormalPosition;
    }
}

// Minimised, hidden or in full screen it has the place that was saved before.
void CMainFrame::SavePlacement()
{
    if (!IsWindowVisible() || IsIconic() || m_bars.GetDisplayMode() != DisplayMode::Normal)
        return;
    WINDOWPLACEMENT place;
    GetWindowPlacement(&place);
    if (place.rcNormalPosition != m_placeAtStart) {
        m_reg.Save("Setting", "WindowRect", AttrText<CRect>::Write(place.rcNormalPosition));
        m_placeAtStart.reset();
    }
    m_reg.Save("Setting", "Maximized", place.showCmd != SW_SHOWNORMAL);
}
