#include "frame/main/MainFrame.h"

#include "app/StockMgrUtil.h"
#include "app/UserValues.h"
#include "app/ViewModes.h"
#include "app/commands/FrameCommands.h"
#include "app/settings/Config.h"
#include "app/settings/SysParam.h"
#include "app/settings/VersionInfo.h"
#include "frame/main/CommandGate.h"
#include "frame/main/ExitChoice.h"
#include "frame/manager/FrameMgr.h"
#include "modules/login/LoginTypes.h"
#include "modules/quotes/Connection.h"
#include "modules/records/StockKey.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/TradeFrameMessages.h"
#include "pages/config/MenuConfig.h"
#include "pages/config/PageNoTable.h"
#include "pages/view/VelDoc.h"
#include "platform/drawing/Bitmap.h"
#include "platform/resources/Resources.h"
#include "platform/windows/WinApp.h"
#include "services/Session.h"
#include "services/VelcMgr.h"
#include "trade/frame/TradeDesk.h"

namespace {

constexpr UINT IDS_VERSION = 59401;      // 版本
constexpr UINT IDS_TRADE_TAB = 38230;    //  交易／帳務
constexpr UINT IDS_REPORTS_TAB = 47451;  // 回報
constexpr UINT IDM_MAIN = 2, IDB_APPLICATION = 2;
constexpr UINT IDA_KEYBOARD_ONE = 15, IDA_KEYBOARD_TWO = 16;

UserAccess CurrentAccess()
{
    if (!IsLoggedIn())
        return UserAccess::LoggedOut;
    return GetUserValue("EXCHAUTH").empty() ? UserAccess::NoExchanges : UserAccess::Full;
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
        open.front()->m_settings.LendTo(GetFrameReg(frameNumber));
    auto* frame = new CMainFrame(frameNumber);
    return frame->LoadFrame(IDM_MAIN, WS_OVERLAPPEDWINDOW) ? frame : nullptr;
}

CMainFrame::CMainFrame(int number)
    : m_number(number)
    , m_settings(*this, number)
{
}

CMainFrame::~CMainFrame() = default;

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

// Sets the colour style of all main frames, since bars, menus and dialogs share one theme.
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

// Adapts the frame to a page that has just opened. The trade windows are told later, when the page has its windows.
void CMainFrame::OnPageShown()
{
    OnPageChanged();
    const CvelDoc* page = m_workspaces.GetActiveDoc();
    m_pageOpenedBy = std::min(m_pageOpenedBy, page ? page->WhoOpens() : SymbolChange::By::User);
    PostCall(GetSafeHwnd(), [this] {
        const SymbolChange::By by = std::exchange(m_pageOpenedBy, SymbolChange::By::Itself);
        if (m_tradeDesk)
            m_tradeDesk->OnPageShown(by);
    });
}

void CMainFrame::OnPageChanged()
{
    m_tools.ShowStatus({});  // clears the status bar, whose text may be about the previous page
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
    m_settings.Load();
    m_workspaces.OpenAll();
    m_settings.RestorePlace(placement, m_number);
    m_session.Join();
    if (kind == FrameKind::Trade)
        m_workspaces.Switch(CWorkspaces::TRADE_WORKSPACE);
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
    // Posted, since the new page may replace the pane that has called this function.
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
    if (focus)  // `text` is only the first character of a code that the user is typing, and no symbol yet
        return m_symbolEntry.SetText(text, true, show);
    m_symbolEntry.SetText(GetStockMgr()->HandleDefaultExchangeSymbol(text), false, show);
    if (m_tradeDesk)
        m_tradeDesk->LinkSymbol({text}, handOn);
}

void CMainFrame::AppendSymbolMenu(CMenu& menu, CStockKey* symbol)
{
    if (symbol)
        m_menus.AppendSymbolMenu(menu, symbol->GetBaseAttr());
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
    return (orders && orders->PassKeyToBar(*message)) || CMDIFrameWnd::PreTranslateMessage(message);
}

// EnterTypedCode enters the code in the symbol box before a mouse press or a key moves the focus away. Otherwise the
// code would be lost, and an order would be for the previous symbol. True: the message must not be handled any further.
bool CMainFrame::EnterTypedCode(MSG& message)
{
    const bool isForBar =
        message.message == WM_SYSKEYDOWN && m_tradeDesk && m_tradeDesk->GetOrderEntry().IsForBar(message);
    return (isForBar || IsPressBesideBars(message)) && GetActiveWindow() == this && m_symbolEntry.IsCodeTyped()
           && !(m_symbolEntry.EnterTyped() && (isForBar || COrderEntry::PassPressOn(message)));
}

// True for a mouse press on the page or in a trade pane, even a floating one. Tool bars do not count, because a press
// there leaves the focus in the symbol box.
bool CMainFrame::IsPressBesideBars(const MSG& message) const
{
    const bool isPress = message.message == WM_LBUTTONDOWN || message.message == WM_RBUTTONDOWN;
    const CWnd* pressed = isPress ? FromHandle(message.hwnd) : nullptr;
    if (!pressed || !(IsChild(pressed) || pressed->FindAncestor<CTradePane>()))
        return false;
    const auto* bar = dynamic_cast<const CXTPToolBar*>(pressed);
    bar = bar ? bar : pressed->FindAncestor<CXTPToolBar>();
    return !bar || !bar->GetCommandBars();
}

// Refuses commands that the user may not run now. All others are offered to the page, to the frame itself, and to the
// parts of the frame.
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
    const bool showsReports = m_workspaces.GetKind(GetCurWorkspace()) == WorkspaceKind::Reports;
    const CString place = showsTrade     ? Trimmed(LoadString(IDS_TRADE_TAB))
                          : showsReports ? LoadString(IDS_REPORTS_TAB)
                                         : CString(std::to_string(GetCurWorkspace() + 1));
    const CvelDoc* page = showsTrade ? nullptr : m_workspaces.GetActiveDoc();
    const CString name = page && !page->IsStartPage() ? " - " + page->GetMarkedTitle() : CString();
    SetWindowText(fmt::format("{}{} [{} {}][{}][{}] {}", GetAppTitle(), name, LoadString(IDS_VERSION),
                              GetVersionInfo().version, m_session.GetLoginText(), place, m_session.GetLinesText()));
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
    if (!m_session.CreateBars() || !m_newsBars.Create()
        || !m_helpPane.Install(this, std::bind_front(&CFrameMenus::GetMenus, &m_menus)))
        return -1;
    CBitmap icon;
    icon.LoadBitmap(IDB_APPLICATION);
    SetIcon(icon);
    // Turns on the input method for the page, where the user can also type a symbol's name.
    GetMDIClient()->SetInputCaret({});
    m_tools.SetSectionViewer(std::bind_front(&CVelSectionBar::OpenSection, &m_sectionBar));
    CreateTradePanes();
    m_menus.Rebuild();
    LoadKeys();
    GetStockMgr()->AddNotifyWnd(GetSafeHwnd());
    GetMgrMsg().AddListener(GetSafeHwnd());
    m_session.ShowReportChannels();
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
        m_session.ShowAgeOfQuotes();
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
        // closes an open menu: after Rebuild its command numbers may stand for other entries
        if (CWnd* holder = GetCapture())
            holder->SendMessage(WM_CANCELMODE);
        return m_menus.Rebuild();
    case VelsCall::PageNumbersChanged: GetPageNoTable().Load(GetConfig().GetUserDataFolder()); return;
    case VelsCall::SystemParametersChanged:
        m_workspaces.SaveSilently();  // automatic saving may just have been turned on
        return LoadKeys();
    case VelsCall::FontsChanged: return SendMessageToDescendants(WM_FONTS_CHANGED);
    case VelsCall::ColorsChanged: return ShowColors();
    case VelsCall::ConnectionState:
        m_session.ShowAgeOfQuotes();
        if (ToInt(notice->text) == ConnState::In)
            m_session.OnConnected();
    }
}

void CMainFrame::OnTradeAccounts(TradeAccounts news, const char* tsid)
{
    if (!m_tradeDesk)
        return;
    m_pageGate.TakeTurn([this, news, service = CString(tsid)] {
        m_tradeDesk->FollowAccounts(service, news);
        m_menus.Rebuild();  // some menu entries are only for users with certain accounts
    });
}

void CMainFrame::OnTradeMessage(int kind)
{
    if (kind == CMgrMsg::CHANNELS_SETTLED)
        m_session.OnReportLines();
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

// OnEscape hides the text of a headline if it is shown. Otherwise it ends plain full screen, which has no button for
// that, or passes the key on to the work-space.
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
    if (IsTradeLoginEdition() && desk->Create(GetReg(), m_bars.GetStatusBar()))
        m_tradeDesk = std::move(desk);
}

void CMainFrame::LoadKeys()
{
    LoadAccelTable(GetSysParam().KeyBoardType == 1 ? IDA_KEYBOARD_TWO : IDA_KEYBOARD_ONE);
}
