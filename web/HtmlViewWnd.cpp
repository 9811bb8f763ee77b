#include "web/HtmlViewWnd.h"

#include "app/MainFrameInterface.h"
#include "app/StockMgrUtil.h"
#include "app/UrlMacros.h"
#include "app/UserValues.h"
#include "app/commands/PageCommands.h"
#include "app/symbols/SymbolText.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/log/Log.h"
#include "modules/login/LoginTypes.h"
#include "modules/quotes/Connection.h"
#include "modules/records/StockKey.h"
#include "modules/utility/NetUtil.h"
#include "modules/utility/TextUtil.h"
#include "pages/view/VelDoc.h"
#include "pages/view/VelView.h"
#include "panekit/framework/PaneWnd.h"
#include "platform/core/Encoding.h"
#include "platform/menus/Menu.h"
#include "platform/resources/Resources.h"
#include "platform/system/Clipboard.h"
#include "platform/system/Launch.h"
#include "platform/system/Sound.h"
#include "platform/windows/UserElsewhere.h"
#include "platform/windows/WindowDC.h"
#include "services/Session.h"
#include "ui/html/PageTitle.h"
#include "ui/style/ChartStyle.h"
#include "ui/style/ColorSet.h"
#include "web/HtmlDataCache.h"
#include "web/RedirectUrlWnd.h"
#include "web/WebAccess.h"
#include "web/download/DLProgressDlg.h"

namespace {

constexpr UINT IDS_BAD_WEB_PATH = 35058;  // 網頁路徑格式不正確
constexpr UINT IDS_NEEDS_SERVER = 35060;  // 必須連結Server才能瀏覽資料頁面
constexpr UINT IDS_LOADING = 40000;       // 資料讀取中..
constexpr UINT IDC_PAGE = 1;
constexpr int firstWebWorkspace = 4, lastWebWorkspace = 6;
// after so many pages the web view is made anew, which frees the memory of its engine
constexpr int mostNavigations = 500;
constexpr std::size_t mostDataItems = 32, longestLogText = 500, longestStoredText = 64 << 10;

const UrlView<CHtmlViewWnd> webView{UrlKind::Web, IDS_LOADING, CHtmlViewWnd::CheckAddress};
const UrlView<CHtmlViewWnd> secondWebView{UrlKind::Web2, IDS_LOADING, CHtmlViewWnd::CheckAddress};

// Keeps the values of macros, such as the data folder's path, from the server of an address that a page has chosen.
CString WithoutMacros(cstr url)
{
    const std::size_t hostEnd = std::min(url.find_first_of("/?#", std::size("http://")), url.size());
    CString path = url.substr(hostEnd);
    path.Replace("[", "%5B");
    return url.substr(0, hostEnd) + path;
}

}  // namespace

const MessageMap CHtmlViewWnd::s_messages{
    &CWnd::s_messages,
    {
        {WM_CREATE, &CHtmlViewWnd::OnCreate},
        {WM_DESTROY, &CHtmlViewWnd::OnDestroy},
        {WM_SIZE, &CHtmlViewWnd::OnSize},
        {WM_QUOTE_EVENT, &CHtmlViewWnd::OnQuoteEvent},
        {WM_LOGIN_EVENT, &CHtmlViewWnd::OnLoginEvent},
        {WM_PAINT, &CHtmlViewWnd::OnPaint},
        {WM_SETFOCUS, &CHtmlViewWnd::OnSetFocus},
        {WM_REFRESH_PANE, &CHtmlViewWnd::Refresh},
        {WM_FONTS_CHANGED, &CHtmlViewWnd::OnFontsChanged},
        {WM_COLOR_SET_CHANGED, &CHtmlViewWnd::UpdateCSS},
        {WM_SHOW_SYMBOL, &CHtmlViewWnd::OnShowSymbol},
        {CVELHtmlCtrl::WM_HTML_EVENT_CLICKED, &CHtmlViewWnd::OnSymbolClicked},
        {CVELHtmlCtrl::WM_HTML_EVENT_RIGHT_CLICKED, &CHtmlViewWnd::OnSymbolRightClicked},
        {CVELHtmlCtrl::WM_HTML_LINK_CLICKED, &CHtmlViewWnd::OnLinkClicked},
        {Command{PageCommand::Copy}, &CHtmlViewWnd::OnCopy},
        {UpdateCommand{PageCommand::Copy}, &CHtmlViewWnd::OnUpdateCopy},
        {Command{CFontSize::ID_FONT_LARGER, CFontSize::ID_FONT_DEFAULT}, &CHtmlViewWnd::OnFontSize},
        {UpdateCommand{CFontSize::ID_FONT_LARGER, CFontSize::ID_FONT_DEFAULT}, &CHtmlViewWnd::OnUpdateFontSize},
    }};

Result<> CHtmlViewWnd::CheckAddress(const CPageUrl& url, CWnd* view)
{
    if (url.GetPath().empty() || !IsValidUrl("http://" + ExpandUrlMacros(url.GetPath())))
        return Error{IDS_BAD_WEB_PATH, {}};
    const IMainFrame* frame = GetMainFrame(view);
    const int workspace = frame ? frame->GetCurWorkspace() : 0;
    if (!IsLoggedIn() && (workspace < firstWebWorkspace || workspace > lastWebWorkspace))
        return Error{IDS_NEEDS_SERVER, {}};
    return {};
}

BOOL CHtmlViewWnd::CreateIn(CWnd& parent, UINT id)
{
    return Create(nullptr, "", WS_CHILD | WS_VISIBLE, parent.GetClientRect(), &parent, id);
}

void CHtmlViewWnd::NavigateUrl(cstr address, cstr symbol)
{
    StopAllData();
    ++m_navigations;
    m_showsGivenText = false;
    m_isUsed = false;
    m_html.AllowScripts(GetContentServerUrl());
    m_html.Load(MakeWebRequest(address, symbol));
}

void CHtmlViewWnd::ShowHtml(cstr body)
{
    StopAllData();
    m_showsGivenText = true;
    m_html.LoadHtml(body, MakeWebRequest(GetContentServerUrl() + '/'));
}

void CHtmlViewWnd::ShowNotice(UINT textId)
{
    ShowHtml("<body><P class=\"t10\">" + EscapeHtml(LoadString(textId)) + "</P></body>");
}

void CHtmlViewWnd::StopAllData()
{
    RemoveQuoteList();
    m_dataItems.clear();
}

void CHtmlViewWnd::SetFontSize(const CFontSize& font)
{
    m_font = font;
    m_html.SetFont(&m_font.GetFont(FontKind::Text).GetFont());
    OnSize();
    UpdateCSS();
}

void CHtmlViewWnd::UpdateCSS()
{
    const CColorSet& colors = *GetFrameColorSet(this);
    m_html.SetColorStyle(static_cast<ThemeStyle>(colors.GetStyle()));
    m_html.SetStyleSheet(ExpandFontSizeMacros(colors, m_font));
    FireEvent("OnSetCSS");
    RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ALLCHILDREN);
}

BOOL CHtmlViewWnd::ShowNextAddress()
{
    if (m_navigations >= mostNavigations || !GetOwnDocument()->IsWebPage())
        return FALSE;
    LoadPage();
    return TRUE;
}

bool CHtmlViewWnd::IsAtWork() const
{
    return GetOwnDocument() && GetOwnDocument()->IsWebPage() && m_isUsed && m_html.RunsScripts()
           && !ForeignHostOf(m_html.GetUrl()).empty();
}

void CHtmlViewWnd::GoOutOfSight()
{
    m_unseen = {.login = GetUserValue("NyDKEY")};
    m_html.SetHtmlExternal(nullptr);
    GetStockMgr()->RemoveNotifyWnd(GetSafeHwnd());
    if (IsChild(GetFocus()))
        GetParent()->SetFocus();  // otherwise the page would go on taking keys
    ShowWindow(SW_HIDE);
    SetParent(GetTopLevelWindow());
    OnPageBegun();
}

void CHtmlViewWnd::ReturnTo(CWnd& parent)
{
    m_html.SetHtmlExternal(this);
    GetStockMgr()->AddNotifyWnd(GetSafeHwnd());
    SetParent(&parent);
    MoveWindow(parent.GetClientRect());
    ShowWindow(SW_SHOWNA);
    const Unseen unseen = *std::exchange(m_unseen, std::nullopt);
    for (const auto& [url, visits] : unseen.moves)
        GetOwnDocument()->FollowView(url, visits);
    OnPageBegun();
    if (GetOwnDocument())
        GetOwnDocument()->SetTitle(TitleOfPage(m_html.GetUrl(), m_html.GetTitle()));
    if (m_hasFailed && IsLoggedIn() && unseen.login != GetUserValue("NyDKEY"))
        BeginAnew();  // as OnLoginEvent does where the page is in sight: it would go on saying 未登入
}

BOOL CHtmlViewWnd::GetCurrentSymbol(CString& id) const
{
    // A stranger's link must not choose the product in the order form.
    const CString address = GetOwnDocument() ? ExpandUrlMacros(GetOwnDocument()->GetPageUrl().GetUrl()) : CString();
    id = IsOnContentServer(address) ? GetSymbolOfAddress(address) : CString();
    return SymbolExists(id);
}

BOOL CHtmlViewWnd::CanTakeSymbol(cstr id) const
{
    const CvelDoc* document = GetOwnDocument();
    return document && !GetSymbolOfAddress(document->GetPageUrl().GetUrl()).empty()
           && GetStockMgr()->IsSymbolExchAuthorized(GetSubstringBefore(id, "|"));
}

BOOL CHtmlViewWnd::CanPrint(UINT command) const
{
    return command != PageCommand::PrintToPicture;
}

BOOL CHtmlViewWnd::PrintItself(UINT command)
{
    if (command == PageCommand::Print)
        m_html.IEDefaultPrint(GetViewDocument()->GetTitle());
    else if (command == PageCommand::PrintPreview)
        m_html.IEDefaultPrintPreview(GetViewDocument()->GetTitle());
    return command != PageCommand::PrintToPicture;
}

void CHtmlViewWnd::GoBack()
{
    m_html.GoBack();
}

// While the keys are in a page of another site, all letters and digits are the page's, also where it has no use for
// them. A password would otherwise stand in the symbol box, for all to read, when the page takes its field away or
// shows a message. With Alt they would turn the side of an order. Only the field of a page's question takes its letters
// itself.
bool CHtmlViewWnd::TakesLetter(const MSG& message)
{
    const bool isWithAlt = message.message == WM_SYSKEYDOWN && message.wParam >= '0' && message.wParam <= 'Z';
    const bool isLetter = isWithAlt || (message.message == WM_CHAR && message.wParam > ' ');
    const bool isInField = m_html.IsChild(FromHandle(message.hwnd)) && !IsOwnKeyMessage(message);
    if (isInField && !isWithAlt)
        return false;
    if ((!isLetter && message.message != WM_IME_STARTCOMPOSITION) || ForeignHostOf(m_html.GetUrl()).empty())
        return false;
    if (isLetter && m_html.HasFocus())
        m_html.SendMessage(isWithAlt ? WM_KEYDOWN : WM_CHAR, message.wParam);
    if (isLetter && !(m_html.HasFocus() && m_html.IsEditing()))
        Beep();
    return true;
}

// Lets CChildViewWnd handle keys only in the root window of a work-space. Inside a pane the page view handles them.
BOOL CHtmlViewWnd::PreTranslateMessage(MSG* message)
{
    const WPARAM key = message->message == WM_KEYDOWN ? message->wParam : 0;
    m_isUsed |= key != 0 || message->message == WM_LBUTTONDOWN;
    if (TakesLetter(*message))
        return TRUE;
    // Posted, so that the click ends before the dialog opens.
    if (message->message == WM_LBUTTONDOWN && !m_waitingFiles.empty())
        PostCall(GetSafeHwnd(), [this] { OfferFiles(); });
    // 貼上 takes only panes. A page may take a text also outside of its fields, such as into a table of its own.
    if (key == 'V' && IsKeyDown(VK_CONTROL) && !GetClipboardText().empty() && PreviewKey('V'))
        return TRUE;
    // Tab walks through the page. At the end of a trusted one it comes to this window, and leads to the next pane.
    if (key == VK_TAB && !IsKeyDown(VK_CONTROL) && (message->hwnd == m_hWnd ? !m_html.HasFocus() : PreviewKey(VK_TAB)))
        return TRUE;
    return GetOwnDocument() ? CChildViewWnd::PreTranslateMessage(message) : CWnd::PreTranslateMessage(message);
}

void CHtmlViewWnd::SetPageUrl(cstr url, cstr title)
{
    PostCall(GetSafeHwnd(), [this, url, title] {
        CvelDoc* document = GetOwnDocument();
        CPageUrl address;
        if (!document || !document->IsWebPage())
            return;
        // A page can turn by itself, and no order form may follow it.
        if (IsWebUrl(url) && address.Parse(MacroizeUrl(url)))
            document->SetPageUrl(address, SymbolChange::By::Itself);
        document->SetTitle(title);
        document->RecordVisit();
        m_openedPage = m_loadedPage = document->GetPageUrl();
    });
}

CString CHtmlViewWnd::GetViewSize()
{
    return fmt::format("{}X{}", m_html.GetClientRect().Width(), m_html.GetClientRect().Height());
}

void CHtmlViewWnd::OnWriteLog(cstr text)
{
    MainLog().Info("Web page: {}", MakeOneLine(text.substr(0, longestLogText)));
}

CString CHtmlViewWnd::GetSysValue(cstr key, cstr symbol)
{
    const CColorSet& colors = *GetFrameColorSet(this);
    return key == "CSSTYPE"      ? ExpandFontSizeMacros(colors, m_font)
           : key == "CHARTSTYLE" ? GetChartStyleText(colors)
                                 : GetValueForPage(key, symbol);
}

void CHtmlViewWnd::OpenUrl(cstr url)
{
    PostCall(GetSafeHwnd(), [this, url] {
        if (IMainFrame* frame = GetMainFrame(this); frame && !IsUserElsewhere(*this) && MayPageOpen(url))
            frame->ExecuteCommandString(ExpandUrlMacros(url), 0);
    });
}

void CHtmlViewWnd::ShowSymbolMenu(cstr symbol)
{
    PostCall(GetSafeHwnd(), [this, symbol] {
        // Beside the page the menu would lie over an order form, and take its clicks and keys.
        if (!IsUserElsewhere(*this) && GetWindowRect().PtInRect(GetCursorPos()))
            TrackSymbolMenu(*this, symbol, GetCursorPos());
    });
}

CString CHtmlViewWnd::GetPageJSON()
{
    return CRedirectUrlWnd::Get() ? CRedirectUrlWnd::Get()->GetPageJSON() : CString();
}

CString CHtmlViewWnd::GetPageUrl(cstr id)
{
    return CRedirectUrlWnd::Get() ? CRedirectUrlWnd::Get()->GetPageUrl(id) : CString();
}

void CHtmlViewWnd::AddHtmlData(cstr id)
{
    if (m_dataItems.size() >= mostDataItems && !m_dataItems.contains(id))
        return;
    m_dataItems[id] = {};
    if (const std::optional<CString> kept = CHtmlDataCache().Read(id))
        FireEvent("OnHtmlData", {id, *kept});
    FetchHtmlData(id);
}

void CHtmlViewWnd::SetValue(cstr name, cstr value)
{
    if (CString* text = FindWorkspaceText(name); text && value.size() <= longestStoredText)
        *text = value;
}

CString CHtmlViewWnd::GetValue(cstr name)
{
    const CString* text = FindWorkspaceText(name);
    return text ? *text : CString();
}

// Loads the document's address. The document stores the content server as a macro, since an embedded server has another
// port at each start.
void CHtmlViewWnd::LoadPage()
{
    CvelDoc& document = *GetOwnDocument();
    CString address = MacroizeUrl(document.GetPageUrl().GetUrl());
    if (address.Contains("[PELM.SYMBOL]")) {
        const CString given = GetSubstringBefore(GetSubstringAfter(address, ";PG,"), "|");
        address.Replace("[PELM.SYMBOL]", given.empty() ? GetStockMgr()->GetValidSymbolID() : given);
    }
    if (CPageUrl url; url.Parse(address))
        document.SetPageUrl(url);
    m_openedPage = document.GetPageUrl();
    NavigateUrl(address);
}

void CHtmlViewWnd::OnPageMoved(cstr, int visits)
{
    CPageUrl url;
    if (ForeignHostOf(m_html.GetUrl()).empty() || !url.Parse(WithoutMacros(m_html.GetUrl())))
        return;
    if (m_unseen)
        m_unseen->moves.emplace_back(url, visits);
    else if (GetOwnDocument())
        GetOwnDocument()->FollowView(url, visits);
}

void CHtmlViewWnd::OnPageBegun()
{
    CvelDoc* document = GetViewDocument();
    const bool isForeign = !ForeignHostOf(m_html.GetUrl()).empty();
    // A page from outside may end the program at any time, as its scripts go on. So the next start never opens it by
    // itself if the program died while it was shown.
    m_risk = document && isForeign ? document->NoteRisk(document->GetPageUrl()) : CCrashNote();
    if (GetOwnDocument() && isForeign)
        document->SetTitle(TitleOfPage(m_html.GetUrl(), ""));
}

void CHtmlViewWnd::OnDocumentComplete(bool succeeded)
{
    CvelDoc* document = GetOwnDocument();
    if (!document || document->GetPageUrl().GetKind() == UrlKind::Module)
        return;
    document->SetTitle(TitleOfPage(m_html.GetUrl(), m_html.GetTitle()));
    if (!succeeded)
        return;
    const CString before = m_loadedPage ? m_loadedPage->GetUrl() : CString();
    m_loadedPage = document->GetPageUrl();
    // A page that loads itself again, with another title each time, would push all others out of the recent ones.
    if (m_loadedPage->GetUrl() != before)
        document->RecordVisit();
}

// Offers to save or install a file. The download leaves the present page on the screen, so the document gets back the
// address of that page.
void CHtmlViewWnd::OnFileOffered(const std::shared_ptr<CWebFile>& file)
{
    if (CvelDoc* document = GetOwnDocument(); document && document->IsWebPage() && m_loadedPage)
        document->SetPageUrl(*m_loadedPage, SymbolChange::By::Itself);
    OnDocumentComplete(false);
    m_waitingFiles.push_back(file);
    // A file can come late. While the user works elsewhere, its window would take what he types there.
    if (!IsUserElsewhere(*this))
        OfferFiles();
}

// Offers one after another what a click has brought, unless another dialog waits for the user. Who cancels one file
// wants none of the others.
void CHtmlViewWnd::OfferFiles()
{
    const HWND self = GetSafeHwnd();
    while (IsWindow(self) && !m_waitingFiles.empty() && !CSingleDBChecker::IsAnyHeld()) {
        const std::shared_ptr<CWebFile> file = m_waitingFiles.front();
        m_waitingFiles.pop_front();
        const CString site = ForeignHostOf(file->GetUrl());  // a frame's file must not go by its page's name
        if (!CDLProgressDlg::OfferFile(*GetTopLevelWindow(), file, site.empty() ? ForeignHostOf(m_html.GetUrl()) : site)
            && IsWindow(self))
            m_waitingFiles.clear();
    }
}

void CHtmlViewWnd::ChangeSymbol(cstr symbol)
{
    CvelDoc* document = GetOwnDocument();
    if (CPageUrl url;
        CanTakeSymbol(symbol)
        && url.Parse(WithSymbolInAddress(document->GetPageUrl().GetUrl(), GetSubstringBefore(symbol, "|")))) {
        document->AddVisit(url);
        LoadPage();
    }
}

// FollowLink goes to a link of the page. In a chart or a bar the view itself opens links to the page's own server. The
// frame opens all others, and its new page takes the keys. A page can follow a link some time after the click: while
// the user works elsewhere by then, the view opens the link, so that what he types stays where it is.
void CHtmlViewWnd::FollowLink(cstr url)
{
    if (IsUserElsewhere(*this))
        m_html.Follow(url);
    else if (!GetOwnDocument() && IsSameServer(url, m_html.GetUrl()))
        NavigateUrl(url);
    else if (IMainFrame* frame = GetMainFrame(this))
        frame->ExecuteCommandString(MacroizeUrl(url),
                                    ForeignHostOf(m_html.GetUrl()).empty() ? 0 : IMainFrame::OPEN_BY_ITSELF);
}

void CHtmlViewWnd::Refresh()
{
    // Beside other panes, whose figures the user may have meant, a form that he fills in or has just sent would be
    // lost.
    const bool isMeant =
        GetOwnDocument() || m_html.HasFocus() || (m_hasFailed && !m_unseen) || ForeignHostOf(m_html.GetUrl()).empty();
    if (!m_showsGivenText && IsWebUrl(m_html.GetUrl()) && isMeant)
        m_html.AskToLeave([this] { LoadAgain(m_html.GetUrl()); }, true);
}

// NavigateUrl adds the key of the present login. It would also fill in macros, for a page that has chosen its own
// address.
void CHtmlViewWnd::LoadAgain(cstr url)
{
    NavigateUrl(WithoutMacros(WithPresentPort(url)));
}

CvelDoc* CHtmlViewWnd::GetOwnDocument() const
{
    return dynamic_cast<CvelView*>(GetParent()) ? GetViewDocument() : nullptr;
}

int CHtmlViewWnd::OnCreate(CREATESTRUCT* cs)
{
    if (CWnd::OnCreate(cs) != 0 || !m_html.Create(WS_CHILD | WS_VISIBLE, GetClientRect(), this, IDC_PAGE))
        return -1;
    m_html.SetNoticeParent(true);
    m_html.SetHtmlExternal(this);
    m_html.m_onMoved = [this](cstr from, int visits) { OnPageMoved(from, visits); };
    m_html.m_onBegun = [this] {
        m_waitingFiles.clear();
        OnPageBegun();
    };
    m_html.m_onLoaded = [this](bool succeeded) {
        m_hasFailed = !succeeded;
        OnDocumentComplete(succeeded);
    };
    m_html.m_onFile = [this](const std::shared_ptr<CWebFile>& file) { OnFileOffered(file); };
    SetFontSize(m_font);
    if (GetStockMgr())
        GetStockMgr()->AddNotifyWnd(GetSafeHwnd());
    return 0;
}

void CHtmlViewWnd::OnDestroy()
{
    m_html.SetHtmlExternal(nullptr);
    m_risk = {};
    StopAllData();
    if (GetStockMgr())
        GetStockMgr()->RemoveNotifyWnd(GetSafeHwnd());
    Default();
}

void CHtmlViewWnd::OnSize()
{
    if (const CRect client = GetClientRect(); m_html.GetSafeHwnd() && !client.IsRectEmpty())
        MoveHtmlCtrl(client.Width(), client.Height());
}

// OnLoginEvent begins anew where a page has failed: a log-out ends every page with scripts, also those of other sites.
// The page that was shown last may pay as soon as it is loaded, and would pay again.
void CHtmlViewWnd::OnLoginEvent(int kind, const VELS_NOTIFY* notice)
{
    const bool isLogin =
        kind == VelsNotify::Call && notice->code == VelsCall::ConnectionState && ToInt(notice->text) == ConnState::In;
    if (!isLogin || !m_hasFailed)
        return;
    if (auto* const pane = dynamic_cast<CPaneWnd*>(GetParent()))
        return pane->InitialUpdate();
    BeginAnew();
}

void CHtmlViewWnd::BeginAnew()
{
    if (!m_openedPage)
        return Refresh();
    GetOwnDocument()->SetPageUrl(*m_openedPage, SymbolChange::By::Itself);
    NavigateUrl(m_openedPage->GetUrl());
}

void CHtmlViewWnd::OnPaint()
{
    CPaintDC(this).FillSolidRect(GetClientRect(), GetFrameColorSet(this)->GetColor(Color::BG));
}

LRESULT CHtmlViewWnd::OnShowSymbol(WPARAM symbol, LPARAM)
{
    if (const CString text = FromParam<const char>(symbol); !text.empty())
        ChangeSymbol(text);
    return TRUE;
}

void CHtmlViewWnd::OnSymbolClicked(const char* symbol, LPARAM)
{
    const std::optional<CString> id = ResolveSymbolText(symbol);
    if (auto* page = FindAncestor<IPageView>(); id && page)
        SendSymbol(page->GetViewWindow(), *id);
    else if (IMainFrame* frame = GetMainFrame(this); id && frame)
        frame->OpenSymbolPage(*id, SymbolPage::Trend);
}

void CHtmlViewWnd::OnSymbolRightClicked(const char* symbol, LPARAM)
{
    ShowSymbolMenu(ResolveSymbolText(symbol).value_or(symbol));
}

void CHtmlViewWnd::OnLinkClicked(const char* url, LPARAM)
{
    if (IsWebUrl(url))
        FollowLink(ForeignHostOf(m_html.GetUrl()).empty() ? url : WithoutMacros(url));
    else if (!IsUserElsewhere(m_html))  // a page could start the mail program over an order that he confirms
        OpenDefaultBrowser(url);
}

// Escape goes to a page of another site, which may have a window or a list open. Otherwise the key would lead to the
// page before, and what was typed into a form would be lost. In the content server's pages only a field takes it.
BOOL CHtmlViewWnd::PreviewKey(UINT key)
{
    const bool runs = m_html.RunsScripts(), isForeign = !ForeignHostOf(m_html.GetUrl()).empty();
    // Tab stays in a site's pane also while its page is loading or has failed: the next pane would get the password.
    const bool isTaken = key == VK_TAB ? runs || isForeign : runs && isForeign;
    if (!m_html.HasFocus() || !(isTaken || m_html.IsEditing()))
        return FALSE;
    m_html.SendMessage(WM_KEYDOWN, key);
    return TRUE;
}

void CHtmlViewWnd::OnFontSize(UINT command)
{
    if (m_font.OnFontSizeCmd(command))
        SetFontSize(m_font);
}

// Fetches a text for the page's script. The script is told only when the text differs from the one that was stored.
void CHtmlViewWnd::FetchHtmlData(cstr id)
{
    const WebRequest request = MakeWebRequest(GetContentServerUrl() + "/data?id=" + UrlEncode(id));
    m_dataItems[id] = std::jthread([this, id, request, self = GetSafeHwnd()](std::stop_token stop) {
        const Result<WebReply> reply = FetchFromWeb(request, CWebViewHost::MAX_PAGE_BYTES, stop);
        if (!reply)
            return;
        PostCall(self, [this, id, text = CString(reply->body)] {
            if (const CHtmlDataCache cache; m_dataItems.contains(id) && cache.Read(id) != text) {
                cache.Write(id, text);
                FireEvent("OnHtmlData", {id, text});
            }
        });
    });
}

CString* CHtmlViewWnd::FindWorkspaceText(cstr name)
{
    const IMainFrame* frame = GetMainFrame(this);
    const std::optional<int> key = ParseNumber<int>(name);
    CRedirectUrlWnd* session = CRedirectUrlWnd::Get();
    return frame && key && session ? session->FindWorkspaceText(frame->GetFrameNo(), frame->GetCurWorkspace(), *key)
                                   : nullptr;
}

void TrackSymbolMenu(CWnd& window, cstr id, CPoint screenPoint, UINT furtherCommand, cstr furtherText)
{
    IMainFrame* frame = GetMainFrame(&window);
    const std::unique_ptr<CStockKey> symbol = frame ? GetStockMgr()->CreateStockKey(id) : nullptr;
    if (!symbol)
        return;
    CMenu menu;
    frame->AppendSymbolMenu(menu, symbol.get());
    if (furtherCommand)
        menu.AppendMenu(MF_STRING, furtherCommand, furtherText);
    menu.TrackPopupMenu(TPM_RIGHTBUTTON, screenPoint.x, screenPoint.y, &frame->GetFrameWindow());
}
