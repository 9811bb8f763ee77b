/*
 * Manages the numbered work-spaces of a main frame, each with a tab in the status bar and a kind
 * that decides which bars it shows. OpenAll adds those that need no login; OnLoggedIn adds the web
 * and report work-spaces, and OnLoggedOut takes them away. Switch changes the shown work-space and
 * brings bars, document and tab into line with it. After a login, a work-space opens its page when
 * it is first shown: m_lastPages holds the pages still waiting for that, and OnHome supplies one
 * where none waits. OpenPageUrl first lets BringUpDocument choose the work-space that suits the
 * address.
 */
#include "frame/main/Workspaces.h"

#include "app/UrlMacros.h"
#include "app/commands/FrameCommands.h"
#include "app/commands/PageCommands.h"
#include "app/commands/PaneCommands.h"
#include "app/settings/SysParam.h"
#include "frame/main/MainFrame.h"
#include "modules/common/Messages.h"
#include "modules/lists/RcFile.h"
#include "modules/quotes/Directory.h"
#include "modules/utility/TextUtil.h"
#include "news/bar/NewsBarWnd.h"
#include "pages/view/PageViewWnd.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/PaneFrame.h"
#include "services/Session.h"
#include "trade/frame/TradeDesk.h"

using namespace FrameCommand;

namespace {

constexpr int menuOfWorkspaceModule = 15;
// Web work-spaces have the numbers 4 to 6. OnLoggedOut goes through this whole range, whichever of
// them exist.
constexpr int firstWebWorkspace = 4, mostWebWorkspaces = 3;

constexpr UINT IDS_QUOTES_TAB = 37373;   //  報價
constexpr UINT IDS_TRADE_TAB = 38230;    //  交易／帳務
constexpr UINT IDS_REPORTS_TAB = 47451;  // 回報

PageLink ConfiguredPageOf(int workspace)
{
    const std::optional<CVELMap> map = GetMenuConfig().GetMap(MapId::DefaultPages);
    if (!map || map->nodes.empty())
        return {};
    // Work-spaces beyond the end of the list share its first page: with two nodes, work-space 1
    // gets the second and work-space 3 the first.
    const CNode& node = map->nodes[workspace < std::ssize(map->nodes) ? workspace : 0];
    return {node.name, node.url};
}

// The configured pages by work-space. A sales user has none.
std::map<int, PageLink> ConfiguredWebPages()
{
    if (IsOrderRouterAvailable())
        return {};
    const std::vector<WebWorkspace> configured = GetMenuConfig().GetWebWorkspaces();
    std::map<int, PageLink> pages;
    for (int workspace = firstWebWorkspace;
         const WebWorkspace& web : configured | std::views::take(mostWebWorkspaces)) {
        if (!web.isForCustomers || IsTradeLoginEdition())
            pages[workspace] = {web.name, web.url};
        // Counts entries that were left out too. If the first of three is not for this edition,
        // the others still get 5 and 6, so AdjustBars can derive an entry's index from the number.
        ++workspace;
    }
    return pages;
}

// True if `url` is in the folder of `page`. Menus and links of a web work-space lead to pages in the folder of its
// first page.
bool IsInFolderOf(cstr url, cstr page)
{
    // The folder includes its last slash: for the page "news/first.htm" it is "news/", which
    // "news/a.htm" matches and "newsletter/a.htm" does not.
    return url.starts_with(page.substr(0, page.rfind('/') + 1));
}

// Returns the page that a work-space shows at first: the one chosen by the user, stored as "title@address", else the
// configured one.
PageLink DefaultPageOf(int workspace)
{
    const CString own =
        GetSysParam().GetHomePageType(workspace) != 0 ? GetSysParam().GetHomePageUrl(workspace) : CString();
    // An entry without "@" is an address without a title, and OnLoggedIn then leaves the caption
    // of the tab as it is.
    const PageLink page =
        own.Contains("@") ? PageLink{GetSubstringBefore(own, "@"), GetSubstringAfter(own, "@")} : PageLink{"", own};
    return page.url.empty() ? ConfiguredPageOf(workspace) : page;
}

}  // namespace

const MessageMap CWorkspaces::s_messages{
    &CCmdTarget::s_messages,
    {
        {Command{FirstWorkspace, LastWorkspace}, &CWorkspaces::OnSwitch},
        {Command{FirstWorkspaceTab, LastWorkspaceTab}, &CWorkspaces::OnSwitch},
        {Command{FirstDigitKey, LastDigitKey}, &CWorkspaces::OnDigitKey},
        {Command{TradeCommand::ShowTradeWorkspace}, &CWorkspaces::OnTradeWorkspace},
        {Command{LastWorkspaceLink}, &CWorkspaces::OnWebWorkspace},
        {Command{PageCommand::Home}, &CWorkspaces::OnHome},
        {Command{OpenHeldBackPage}, &CWorkspaces::OnOpenHeldBackPage},
        {Command{CopyToNewPage}, &CWorkspaces::OnCopyToNewPage},
        {UpdateCommand{CopyToNewPage}, &CWorkspaces::OnUpdateCopyToNewPage},
    }};

CWorkspaces::CWorkspaces(CMainFrame& frame)
    : m_frame(frame)
{
    m_documents.m_nameInNotes = std::bind_front(&CWorkspaces::NameInNotes, this);
    m_documents.m_onPageShown = [this] { m_frame.OnPageShown(); };
    m_documents.m_onTitleChanged = [this](int workspace, const CvelDoc& document) {
        // Once a real page is shown, the one waiting for this work-space is out of date. A start
        // page leaves the entry in place, because it also stands in for a page that is held back.
        if (!document.IsStartPage())
            m_lastPages.erase(workspace);
        m_frame.OnPageChanged();
        if (GetKind(workspace) == WorkspaceKind::Quotes && !document.IsStartPage() && !document.GetTitle().empty())
            m_frame.GetBars().GetStatusBar().SetTabText(workspace, document.GetTitle(),
                                                        document.GetMarkedTitle() != document.GetTitle());
    };
}

void CWorkspaces::OpenAll()
{
    m_documents.SetMainFrame(&m_frame);
    for (int workspace = 0; workspace < QUOTE_WORKSPACES; ++workspace)
        Add(workspace, WorkspaceKind::Quotes, fmt::format("{} {}", Trimmed(LoadString(IDS_QUOTES_TAB)), workspace + 1));
    if (m_frame.GetTradeDesk())
        Add(TRADE_WORKSPACE, WorkspaceKind::Trade, LoadString(IDS_TRADE_TAB));
    // Must follow Add, since Switch refuses a work-space without a kind.
    Switch(0);
}

void CWorkspaces::OnLoggedIn()
{
    // The same user logging in again keeps all pages; only a change of user gets here.
    if (const CString former = std::exchange(m_user, GetLoginUser()); !former.empty() && former != m_user) {
        // closes what belonged to the previous user, if the new one has logged in before this was done
        OnLoggedOut();
        ReopenPages(Changes::Keep);  // loads the pages again, which still show the previous user's lists
    }
    if (!std::exchange(m_hasOfferedLastPages, true)) {
        if (GetSysParam().UseLastPage)
            m_lastPages = LoadLastPages(m_frame.GetReg(), m_frame.GetSettingsSection());
        // Runs after the stored pages are loaded, because it fills in only work-spaces that have
        // none. HoldBackPages comes next, so that its marks are set before the user is asked and
        // before a page opens.
        SaveKeptPages();
        HoldBackPages();
        if (GetSysParam().UseLastPage && GetSysParam().LastPage && !m_lastPages.empty())
            m_lastPages = AskWhichLastPages(m_frame, m_lastPages);
        if (!IsLoggedIn())
            return;  // the session has ended during the question; the next one opens these pages
    }
    for (int workspace = 0; workspace < QUOTE_WORKSPACES; ++workspace) {
        // Only the captions are set here, for work-spaces that have no document yet. Their pages
        // load when Switch first shows them, which spares the login that wait.
        const PageLink page = m_lastPages.contains(workspace) ? m_lastPages[workspace] : DefaultPageOf(workspace);
        if (!m_documents.FindDocument(workspace) && !page.title.empty())
            m_frame.GetBars().GetStatusBar().SetTabText(workspace, page.title);
    }
    for (const auto& [workspace, page] : ConfiguredWebPages())
        Add(workspace, WorkspaceKind::Web, page.title);
    if (IsOrderRouterAvailable())
        Add(CReportWorkspace::WORKSPACE, WorkspaceKind::Reports, LoadString(IDS_REPORTS_TAB));
    OpenFirstPage();
}

// Closes the work-spaces with content of the user who has logged out.
void CWorkspaces::OnLoggedOut()
{
    std::vector<int> personal{CReportWorkspace::WORKSPACE};
    for (int index = 0; index < mostWebWorkspaces; ++index)
        personal.push_back(firstWebWorkspace + index);
    for (const int workspace : personal) {
        // Leaves the work-space first if it is the shown one. The document outlives its tab, so it
        // is then sent to the start page to drop the user's content.
        Remove(workspace);
        if (CvelDoc* document = m_documents.FindDocument(workspace))
            std::ignore = document->Open(START_PAGE_URL, CvelDoc::Recent::Skip);
    }
}

// Shows the login state in a work-space without a page. Paints at once, since nothing else is drawn while the first
// page loads.
void CWorkspaces::ShowLoginState()
{
    if (CChildViewWnd* root = GetRootWindow(); root && !ShowsPage()) {
        root->Invalidate();
        root->UpdateWindow();
    }
}

void CWorkspaces::Add(int workspace, WorkspaceKind kind, cstr caption)
{
    CVELStatusBar& statusBar = m_frame.GetBars().GetStatusBar();
    // A number that has a kind already only gets the new caption, so repeated logins do not add a
    // second tab.
    if (m_kinds.emplace(workspace, kind).second)
        statusBar.AddTab(workspace, caption);
    else
        statusBar.SetTabText(workspace, caption);
}

void CWorkspaces::Remove(int workspace)
{
    // Must come before the erase: Switch looks up the kind of the work-space it leaves, and
    // without it the reports would not be told that they are no longer shown.
    if (workspace == m_current)
        Switch(m_lastQuotes);
    if (m_kinds.erase(workspace))
        m_frame.GetBars().GetStatusBar().RemoveTab(workspace);
}

WorkspaceKind CWorkspaces::GetKind(int workspace) const
{
    return m_kinds.contains(workspace) ? m_kinds.at(workspace) : WorkspaceKind::None;
}

// Returns false if the work-space does not exist, and true also if it was shown already.
// BringUpDocument relies on this to try the next choice.
bool CWorkspaces::Switch(int workspace)
{
    const WorkspaceKind kind = GetKind(workspace);
    if (kind == WorkspaceKind::None)
        return false;
    if (workspace == m_current)
        return true;
    // Sent while the old document is still active; after the change GetRootWindow would no longer
    // give the page that is being left.
    if (const CChildViewWnd* root = GetRootWindow())
        root->SendMessageToDescendants(WM_WORKSPACE_LEFT, m_current);
    m_frame.GetToolMgr()->SetCurrentTool(Tool::Pointer);
    m_frame.GetAlertInspector().Show(false);
    const WorkspaceKind left = GetKind(std::exchange(m_current, workspace));
    // Remembered as the place to return to when a work-space of another kind is removed or left,
    // or when a page belongs among the quotes.
    if (kind == WorkspaceKind::Quotes)
        m_lastQuotes = workspace;
    // Needs the new m_current, from which it works out the index of the web bar.
    AdjustBars(left, kind);
    if (kind != WorkspaceKind::Trade)
        m_documents.ActivateWorkspace(workspace);
    if (GetActiveDoc())
        GetActiveDoc()->TakeOverPanes();
    m_frame.GetBars().GetStatusBar().SelectTabOfWorkspace(workspace);
    m_frame.OnUpdateFrameTitle(TRUE);
    m_frame.OnPageShown();
    // loads the web page again, because its figures do not change by themselves
    if (kind == WorkspaceKind::Web && GetRootWindow() && ShowsPage())
        GetRootWindow()->SendMessage(WM_REFRESH_PANE);
    else if (m_hasOfferedLastPages && IsLoggedIn())
        OpenFirstPage();
    return true;
}

// Checks without opening anything. A report is judged by the page behind it. Text that is not an
// address passes unless it is empty, so an unreadable file only comes to light in OpenPageUrl.
bool CWorkspaces::CanOpen(cstr text) const
{
    CPageUrl url;
    if (const CString report = CReportWorkspace::GetPageOf(text); !report.empty())
        return CanOpen(report);
    if (!IsUrlText(text))
        return !text.empty();
    if (!url.Parse(text) || !FindRootWindowKind(url))
        return false;
    // A page that is built in must also load; for other pages a known kind of address is enough.
    const CString builtIn = GetRcFileName(url.GetPath());
    return builtIn.empty() || velRcLoadSysFile(builtIn);
}

bool CWorkspaces::OpenPageUrl(cstr given, int flags)
{
    const CString report = CReportWorkspace::GetPageOf(given);
    // a copy, since `given` may belong to the page that is replaced below
    const CString text = report.empty() ? given : report;
    // Gets `given` and not `text`, because a report is recognized by its original form and would
    // otherwise not open in its own work-space.
    CvelDoc* document = BringUpDocument(given);
    if (!document)
        return false;
    m_frame.GetAlertInspector().Show(false);
    if (!(flags & OPEN_IN_PLAY))
        m_frame.GetAutoPlayer().Stop();  // else the next page of the play would soon take the place of this one
    // Text that is not an address names a file, from which the address is read. If that fails, its
    // error takes the place of the result of Open, so both failures are reported in one place
    // below.
    const Result<CString> url = IsUrlText(text) ? Result<CString>(text) : GetDocOriUrlFromFile(text);
    const Result<> opened =
        url ? document->Open(*url, flags & OPEN_UNLISTED ? CvelDoc::Recent::Skip : CvelDoc::Recent::Record,
                             flags & OPEN_BY_ITSELF ? SymbolChange::By::Itself : SymbolChange::By::User)
            : url.error();
    // true: `text` is a link that could be read, so the error is about the page behind it
    const bool isLinkSound = url && !IsUrlText(text);
    if (!opened && !(flags & OPEN_QUIETLY))
        ShowOpenError(&m_frame, isLinkSound ? *url : text, opened.error());
    // Shown even with OPEN_QUIETLY, and also when the page did open.
    if (const std::optional<Error> notice = document->TakeNotice())
        ShowError(&m_frame, *notice);
    return opened.has_value();
}

void CWorkspaces::NewPage(const CLayout& layout)
{
    if (CvelDoc* document = BringUpDocument())
        document->OpenNewPage(layout);
}

bool CWorkspaces::ShowsPage() const
{
    return GetActiveDoc() && !GetActiveDoc()->IsStartPage();
}

CMenu CWorkspaces::MakeHistoryMenu(UINT backOrForward) const
{
    CMenu menu;
    if (const CvelDoc* document = GetActiveDoc()) {
        const CNavMgr& history = document->GetHistory();
        UINT command = backOrForward == PageCommand::Back ? PageCommand::BackBase : PageCommand::ForwardBase;
        // The first title gets the command one above the base. Titles are escaped because a menu
        // would take "&" as the mark of a shortcut key.
        for (cstr title : backOrForward == PageCommand::Back ? history.GetBackTitles() : history.GetForwardTitles())
            menu.AppendMenu(MF_STRING, ++command, EscapeMnemonics(title));
    }
    return menu;
}

CString CWorkspaces::GetCurrentSymbol() const
{
    CString id;
    // Falls back on the symbol shown by the page if the root window names no current one; without
    // a page the result is empty.
    return GetRootWindow() && GetRootWindow()->GetCurrentSymbol(id) ? id : GetShownSymbol();
}

CString CWorkspaces::GetShownSymbol() const
{
    return GetRootWindow() ? GetRootWindow()->GetShownSymbol() : CString();
}

// Returns the symbol with which a new page opens: that of the present page, if it can have a chart. For an option table
// this is the underlying.
CString CWorkspaces::GetSymbolToHandOn() const
{
    const CString symbol = GetCurrentSymbol();
    const SharedAttr attr = NyDGetBaseAttr(symbol);
    if (attr && attr->type == SymbolType::Futures && attr->subType == SubType::BlockTables)
        return {};
    const CPageData* page = GetActiveDoc() ? GetActiveDoc()->GetActivePageData() : nullptr;
    const CPaneData* pane = page ? page->GetActivePaneData(page->Active) : nullptr;
    const CModeData* settings = pane ? pane->GetActiveModeData() : nullptr;
    CString shown, handedOn;
    // The pane's settings count only if they describe the symbol found above. Otherwise their sync
    // symbol would belong to something else, and the symbol itself is handed on.
    const bool isOfPane = settings && settings->GetSymbol(shown) && shown == symbol;
    return isOfPane && settings->GetSyncSymbol(handedOn) ? handedOn : symbol;
}

CString CWorkspaces::WithPageSymbol(cstr text) const
{
    CPageUrl url;
    const CString symbol = GetSymbolToHandOn();
    if (symbol.empty() || !url.Parse(text) || url.GetKind() != UrlKind::Page)
        return text;
    // With the symbol 2330 and no list, "page" becomes "page?;PG,2330" and "page?x" becomes
    // "page?x;PG,2330".
    return text + (text.Contains("?") ? "" : "?") + ";PG," + WithActiveList(symbol);
}

CString CWorkspaces::WithActiveList(cstr symbol) const
{
    CString list;
    // Joins symbol and list as "2330|list". ShowSymbol cuts the list off again for the order
    // entry.
    return GetRootWindow() && GetRootWindow()->GetCurrentListText(list) ? CString(symbol + "|" + list) : symbol;
}

bool CWorkspaces::IsQuoteTableActive() const
{
    const CPageData* page = GetActiveDoc() ? GetActiveDoc()->GetActivePageData() : nullptr;
    return page && page->GetActivePaneData(page->Active)->GetMode() == PaneMode::Quote;
}

bool CWorkspaces::ShowSymbol(cstr id)
{
    const CChildViewWnd* root = GetRootWindow();
    // Stops before the order entry is touched, so page and orders do not drift apart over a symbol
    // that the page cannot show.
    if (!root || !root->CanTakeSymbol(id))
        return false;
    m_frame.GetToolMgr()->ShowStatus({});  // the status bar may still describe the symbol before
    SendSymbol(*root, id);
    if (IOrderEntry* orders = m_frame.GetOrderEntry())
        orders->PriceToOrder(GetSubstringBefore(id, "|"));
    return true;
}

void CWorkspaces::ShowList(const CListID& list)
{
    if (const CChildViewWnd* root = GetRootWindow())
        SendList(*root, list);
}

bool CWorkspaces::RunTypedCommand(CString code)
{
    return GetRootWindow() && GetRootWindow()->HandleTypedCode(code);
}

// One press undoes one thing, in this order: a drawing tool, a zoomed pane, a module page outside
// the quotes, whatever the page itself handles, full screen, and at last the page, by going back.
// A new case must be placed with care, as the first that applies ends the search.
void CWorkspaces::OnEscape()
{
    if (CToolMgr& tools = *m_frame.GetToolMgr(); tools.GetCurrentToolID() != Tool::Pointer)
        tools.SetCurrentTool(Tool::Pointer);
    else if (IsPaneZoomed())
        m_frame.SendMessage(WM_COMMAND, PaneCommand::Zoom);
    else if (m_current >= QUOTE_WORKSPACES && GetActiveDoc()
             && GetActiveDoc()->GetPageUrl().GetModuleType() == menuOfWorkspaceModule)
        Switch(m_lastQuotes);
    else if (CChildViewWnd* root = GetRootWindow(); root && root->PreviewKey(VK_ESCAPE))
        return;
    else if (m_frame.GetBars().GetDisplayMode() == DisplayMode::FullScreen)
        m_frame.GetBars().SetDisplayMode(DisplayMode::Normal);
    else if (GetRootWindow())
        m_frame.PostMessage(WM_COMMAND, PageCommand::Back);
}

bool CWorkspaces::IsPaneZoomed() const
{
    // Asks the update handler of the zoom command, so the answer always agrees with what the menu
    // shows and no second flag is needed.
    CCmdUI zoom(PaneCommand::Zoom);
    zoom.DoUpdate(&m_frame, TRUE);
    return zoom.IsEnabled() && zoom.GetCheck() != 0;
}

void CWorkspaces::OnSwitch(UINT command)
{
    // Two ranges of commands lead here, and FirstWorkspace + 2 and FirstWorkspaceTab + 2 both give
    // 2. The test needs the range of the tabs to lie below FirstWorkspace.
    Switch(static_cast<int>(command - (command >= FirstWorkspace ? FirstWorkspace : FirstWorkspaceTab)));
}

// Switches to the work-space with the pressed digit. The digit of the shown work-space leads from the order bar back to
// the page.
void CWorkspaces::OnDigitKey(UINT command)
{
    const int workspace = static_cast<int>(command - FirstDigitKey);
    if (workspace == m_current)
        m_frame.SetFocus();
    else
        Switch(workspace);
}

void CWorkspaces::OnWebWorkspace()
{
    Switch(firstWebWorkspace);
}

void CWorkspaces::OnHome()
{
    if (GetKind(m_current) == WorkspaceKind::Web)
        return void(OpenPageUrl(ExpandUrlMacros(ConfiguredWebPages()[m_current].url), OPEN_UNLISTED));
    if (GetKind(m_current) == WorkspaceKind::Reports)
        return void(OpenPageUrl(CReportWorkspace::GetFirstReport(), OPEN_UNLISTED));
    // Comes first because it may switch to the quotes, and m_current below must be the work-space
    // in which the page opens.
    BringUpDocument();
    // Tries the default page, then the configured one, both without a message. Only a failure of
    // the blank page is reported.
    if (!OpenPageUrl(ExpandUrlMacros(DefaultPageOf(m_current).url), OPEN_QUIETLY)
        && !OpenPageUrl(ConfiguredPageOf(m_current).url, OPEN_QUIETLY))
        OpenPageUrl(BLANK_PAGE_URL, 0);
}

void CWorkspaces::OnOpenHeldBackPage()
{
    // The start page is still shown, so OpenFirstPage now finds the entry without its mark and
    // opens it.
    m_lastPages[m_current].isHeldBack = false;
    OpenFirstPage();
}

void CWorkspaces::OnCopyToNewPage()
{
    // Needs an active document; the command is enabled only while one has an active page with
    // empty Content.
    GetActiveDoc()->OpenFromPageSet(*GetActiveDoc()->GetMultiPageData());
}

void CWorkspaces::OnUpdateCopyToNewPage(CCmdUI* item)
{
    const CPageData* page = GetActiveDoc() ? GetActiveDoc()->GetActivePageData() : nullptr;
    item->Enable(page && page->Content.empty());
}

CChildViewWnd* CWorkspaces::GetRootWindow() const
{
    return GetActiveDoc() ? GetActiveDoc()->GetRootWindow() : nullptr;
}

// Switches to the work-space in which `url` must open, and returns its document. Reports and pages of a web work-space
// open in their own work-space, all others among the quotes.
CvelDoc* CWorkspaces::BringUpDocument(cstr url)
{
    if (!CReportWorkspace::GetPageOf(url).empty() && Switch(CReportWorkspace::WORKSPACE))
        return GetActiveDoc();
    // Configured addresses may contain macros, so the given one is brought into the same form
    // before the two are compared.
    const CString address = MacroizeUrl(url);
    std::map<int, PageLink> webPages = ConfiguredWebPages();
    // The shown web work-space is asked first and accepts its whole folder, so that its links stay
    // in it. The others must match the address of their first page.
    if (webPages.contains(m_current) && IsInFolderOf(address, webPages[m_current].url))
        return GetActiveDoc();
    for (const auto& [workspace, page] : webPages) {
        if (!page.url.empty() && address.starts_with(page.url) && Switch(workspace))
            return GetActiveDoc();
    }
    if (GetKind(m_current) != WorkspaceKind::Quotes)
        Switch(m_lastQuotes);
    return GetActiveDoc();
}

void CWorkspaces::AdjustBars(WorkspaceKind left, WorkspaceKind shown)
{
    if (shown == WorkspaceKind::Web)
        m_frame.GetMenus().FillWebBar(static_cast<size_t>(m_current - firstWebWorkspace));
    m_frame.GetBars().ShowBarsOf(shown == WorkspaceKind::Trade     ? WorkspaceBars::Menus
                                 : shown == WorkspaceKind::Reports ? WorkspaceBars::Reports
                                 : shown == WorkspaceKind::Web     ? WorkspaceBars::Web
                                                                   : WorkspaceBars::Own);
    // Called on entering and on leaving; a switch between two other kinds does not reach the
    // reports.
    if (shown == WorkspaceKind::Reports || left == WorkspaceKind::Reports)
        m_frame.GetReports().OnShown(shown == WorkspaceKind::Reports);
    const bool isTrade = shown == WorkspaceKind::Trade;
    // What follows concerns only a switch into or out of the trade work-space, so the menu bar is
    // not rebuilt on other switches.
    if (!isTrade && left != WorkspaceKind::Trade)
        return;
    if (auto* headlines = dynamic_cast<CNewsBarWnd*>(m_frame.GetDlgItem(CNewsBarWnd::ID)))
        headlines->SetTradeMode(isTrade);
    // The desk exists here, because OpenAll adds the trade work-space only if there is one.
    isTrade ? m_frame.GetTradeDesk()->EnterTradeWorkspace() : m_frame.GetTradeDesk()->LeaveTradeWorkspace();
    // Posted, since the command may have come from the menu bar that is made anew.
    PostCall(m_frame.m_hWnd, [this] { m_frame.GetMenus().RebuildMenuBar(); });
}

void CWorkspaces::OpenFirstPage()
{
    // Makes repeated calls harmless: Switch calls this each time, but a work-space that shows a
    // page already keeps it.
    if (!GetActiveDoc() || !GetActiveDoc()->IsStartPage())
        return;
    if (const auto held = m_lastPages.find(m_current); held != m_lastPages.end() && held->second.isHeldBack) {
        // The title goes to the start page behind "?". The entry stays in m_lastPages, where
        // OnOpenHeldBackPage finds it.
        std::ignore = GetActiveDoc()->Open(START_PAGE_URL + "?" + held->second.title, CvelDoc::Recent::Skip);
        return m_frame.GetBars().GetStatusBar().SetTabText(m_current, held->second.title);
    }
    // Taken out before the page opens, since the title change during Open erases the entry, and
    // its address and place are still needed here. If the page fails to open, the home page takes
    // its turn.
    const auto last = m_lastPages.extract(m_current);
    if (last && OpenPageUrl(last.mapped().url, 0) && GetRootWindow())
        GetRootWindow()->ReturnToPlace(last.mapped().place);
    else
        OnHome();
}
