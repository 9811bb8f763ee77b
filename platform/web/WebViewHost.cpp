#include "platform/web/WebViewHost.h"

#include "platform/core/ScopeExit.h"
#include "platform/drawing/DC.h"
#include "platform/drawing/internal/QtBridge.h"
#include "platform/resources/Resources.h"
#include "platform/system/Clipboard.h"
#include "platform/web/internal/ScriptView.h"
#include "platform/web/internal/TextPage.h"
#include "platform/windows/MessageLoop.h"
#include "platform/windows/ScrollBarTrack.h"

namespace {

constexpr UINT IDS_PAGE_NOT_SHOWN = 46800;  // 無法顯示網頁。
constexpr UINT IDS_LOAD_AGAIN = 46809;      // 重新整理
constexpr UINT IDS_LOADING = 40000;         // 資料讀取中..
constexpr int MAX_REDIRECTS = 5;
constexpr std::size_t MAX_PARTS_BYTES = 16 << 20;  // of all that are fetched together
constexpr int LINE_PIXELS = 24;
constexpr int LINES_PER_NOTCH = 3;

struct ScrollKey {
    UINT key, message, code;
};

constexpr ScrollKey scrollKeys[] = {
    {VK_UP, WM_VSCROLL, SB_LINEUP},     {VK_DOWN, WM_VSCROLL, SB_LINEDOWN},  {VK_PRIOR, WM_VSCROLL, SB_PAGEUP},
    {VK_NEXT, WM_VSCROLL, SB_PAGEDOWN}, {VK_HOME, WM_VSCROLL, SB_TOP},       {VK_END, WM_VSCROLL, SB_BOTTOM},
    {VK_LEFT, WM_HSCROLL, SB_LINEUP},   {VK_RIGHT, WM_HSCROLL, SB_LINEDOWN},
};

// The program's own texts are in its colours also where pages count on paper.
constexpr const char* ownStyle = "<meta name=color-scheme content='light dark'>";

bool AsksSamePageOtherwise(cstr url, cstr before)
{
    return url != before && url.substr(0, url.find('?')) == before.substr(0, before.find('?'));
}

Theme PaperTheme()
{
    Theme paper = Theme::ForStyle(ThemeStyle::White);
    paper.ground = RGB(255, 255, 255);
    return paper;
}

}  // namespace

const MessageMap CWebViewHost::s_messages{&CControl::s_messages,
                                          {
                                              {WM_DESTROY, &CWebViewHost::OnDestroy},
                                              {WM_PAPER, &CWebViewHost::OnPaper},
                                              {WM_SIZE, &CWebViewHost::OnSize},
                                              {WM_SETFONT, &CWebViewHost::OnLookChanged},
                                              {WM_SYSCOLORCHANGE, &CWebViewHost::OnLookChanged},
                                              {WM_GETDLGCODE, &CWebViewHost::OnGetDlgCode},
                                              {WM_KEYDOWN, &CWebViewHost::OnKeyDown},
                                              {WM_CHAR, &CWebViewHost::OnChar},
                                              {WM_LBUTTONDOWN, &CWebViewHost::OnLButtonDown},
                                              {WM_MOUSEMOVE, &CWebViewHost::OnMouseMove},
                                              {WM_LBUTTONUP, &CWebViewHost::OnLButtonUp},
                                              {WM_SETCURSOR, &CWebViewHost::OnSetCursor},
                                              {WM_MOUSEWHEEL, &CWebViewHost::OnMouseWheel},
                                              {WM_HSCROLL, &CWebViewHost::OnHScroll},
                                              {WM_VSCROLL, &CWebViewHost::OnVScroll},
                                          }};

CWebViewHost::CWebViewHost()
    : m_page(std::make_unique<CTextPage>("", ""))
{
}

CWebViewHost::~CWebViewHost() = default;

void CWebViewHost::SetStyleSheet(cstr css)
{
    if (std::exchange(m_styleSheet, css) != css)
        Restyle();
}

void CWebViewHost::Load(WebRequest request)
{
    if (request.url == "about:blank")
        return LoadHtml("", request);
    StopLoading();
    m_isLoading = true;
    request.url = ResolveUrl("", request.url);
    if (!m_succeeded || m_request.url == "about:blank" || AsksSamePageOtherwise(request.url, m_request.url))
        ShowWaiting();
    m_redirects = 0;
    if (!m_trustedServer || !IsWebUrl(request.url))
        return Fetch(request);
    WithScriptEngine([this, request, token = std::weak_ptr(m_loadToken)](IScriptEngine* engine) {
        if (!token.expired())
            engine ? LoadWithScripts(*engine, request) : Fetch(request);
    });
}

void CWebViewHost::Renew(WebRequest request)
{
    m_request.url = ResolveUrl("", request.url);
    Load(std::move(request));
    m_keepsPlace = true;
}

void CWebViewHost::LoadHtml(cstr html, WebRequest base)
{
    StopLoading();
    m_request = std::move(base);
    if (html.size() > MAX_PAGE_BYTES)
        return ShowFailure({0, "too large"});
    Show(html, true);
}

void CWebViewHost::Follow(cstr url)
{
    Load(m_request.LeadingTo(url));
}

void CWebViewHost::Reload()
{
    if (IsWebUrl(m_request.url))
        Follow(m_request.url);  // without what was posted
}

CString CWebViewHost::GetTitle() const
{
    return m_script ? FromQt(m_script->Page().GetTitle()) : m_page->GetTitle();
}

CSize CWebViewHost::GetContentSize() const
{
    return m_script ? FromQt(m_script->Page().GetContentSize()) : m_page->GetSize();
}

// The document as its scripts have left it, as rich text: sharp at any size, and it can be cut between its lines.
void CWebViewHost::PrepareForPaper()
{
    constexpr std::chrono::seconds patience{2};
    constexpr int widestPaper = 760;
    m_page->Select({}, {});
    if (!m_script)
        return;
    const HWND self = GetSafeHwnd();
    const auto html = std::make_shared<std::optional<CString>>();
    m_script->Page().AskHtml([html](const QString& text) { *html = FromQt(text); });
    if (!RunLoopUntil([&] { return html->has_value(); }, patience) || !IsWindow(self) || !m_script)
        return;
    if ((*html)->size() <= MAX_PAGE_BYTES && !IsNestedTooDeeply(**html))
        m_page = std::make_unique<CTextPage>(WithoutStyleOfScripts(**html), m_request.url);
    m_page->SetLook(*GetFont(), GetShownTheme(), m_styleSheet);
    m_page->SetWidth(std::min(GetClientRect().Width(), widestPaper));
    m_hasPaperText = true;
}

bool CWebViewHost::CallScript(cstr function, const std::vector<CString>& arguments)
{
    const auto isOfName = [](unsigned char letter) { return std::isalnum(letter) || letter == '_'; };
    if (!m_script || !m_script->IsTrusted() || function.empty() || !std::ranges::all_of(function, isOfName))
        return false;
    m_script->Page().Run(
        ToQt(fmt::format("if (typeof window['{0}'] == 'function') window['{0}'](...{1})", function, JsonOf(arguments))),
        IScriptPage::World::OfPage);
    return true;
}

bool CWebViewHost::RunScriptApart(cstr function, const std::vector<CString>& arguments)
{
    if (!m_script || !m_script->IsTrusted())
        return false;
    m_script->Page().Run(ToQt(fmt::format("({})(...{})", function, JsonOf(arguments))), IScriptPage::World::Apart);
    return true;
}

bool CWebViewHost::IsEditing() const
{
    return m_script && m_script->Page().GetCaret();
}

int CWebViewHost::GetPaperWidth() const
{
    return m_page->GetSize().cx;
}

std::vector<CRect> CWebViewHost::CutIntoSheets(int height) const
{
    m_page->SetLook(*GetFont(), PaperTheme(), "");  // another style sheet moves the lines
    const CSize size = m_page->GetSize();
    std::vector<CRect> sheets;
    for (int top = 0; top < size.cy; top = sheets.back().bottom) {
        const int limit = top + std::max(height, 1);
        const int cut = m_page->TopOfLineAcross(limit);
        sheets.emplace_back(0, top, size.cx, std::min(cut > top + height / 2 ? cut : limit, size.cy));
    }
    m_page->SetLook(*GetFont(), GetShownTheme(), m_styleSheet);
    return sheets;
}

void CWebViewHost::PrintPart(CDC& dc, const CRect& part, CPoint target) const
{
    m_page->SetLook(*GetFont(), PaperTheme(), "");
    m_page->Draw(dc, CRect(target, part.Size()), part.TopLeft());
    m_page->SetLook(*GetFont(), GetShownTheme(), m_styleSheet);
}

void CWebViewHost::SetScroll(bool on)
{
    m_hasScrollBars = on;
    Arrange();
}

void CWebViewHost::ScrollTo(CPoint position)
{
    if (m_script)
        return m_script->Page().Run(QString("scrollTo(%1, %2)").arg(position.x).arg(position.y),
                                    IScriptPage::World::Apart);
    const CPoint last = GetLastScroll();
    m_scroll = {std::clamp(position.x, 0, last.x), std::clamp(position.y, 0, last.y)};
    SetScrollPos(SB_HORZ, m_scroll.x);
    SetScrollPos(SB_VERT, m_scroll.y);
    Invalidate();
}

void CWebViewHost::SelectAll()
{
    m_page->SelectAll();
    Invalidate();
}

CString CWebViewHost::GetSelectedText() const
{
    return m_page->GetSelectedText();
}

void CWebViewHost::OnLinkClicked(const WebLink& link)
{
    if (link.kind == WebLink::Kind::Address && IsWebUrl(link.target))
        Follow(link.target);
    else if (link.kind == WebLink::Kind::Place)
        ScrollTo({0, m_page->FindPlace(link.target)});
}

Theme CWebViewHost::GetPageTheme(bool) const
{
    return GetTheme();
}

Theme CWebViewHost::GetShownTheme() const
{
    return GetPageTheme(m_page->FollowsStyle());
}

void CWebViewHost::Restyle()
{
    m_page->SetLook(*GetFont(), GetShownTheme(), m_styleSheet);
    if (m_script)
        m_script->FollowStyle();
    Arrange();
}

std::optional<WebLink> CWebViewHost::LinkAt(CPoint point) const
{
    return m_script ? std::nullopt : m_page->LinkAt(point + m_scroll);
}

void CWebViewHost::Paint(CDC& dc)
{
    if (m_script && m_isOnPaper && m_hasPaperText)
        PrintPart(dc, {CPoint(), GetClientRect().Size()}, CPoint());
    else if (m_script)
        m_script->Draw(dc);
    else if (m_page->HasLook())
        m_page->Draw(dc, GetClientRect(), m_scroll);
    else
        dc.FillSolidRect(GetClientRect(), GetShownTheme().ground);
}

LRESULT CWebViewHost::WindowProc(UINT message, WPARAM wParam, LPARAM lParam)
{
    if (m_script)
        m_script->PassMouseOrFocus({GetSafeHwnd(), message, wParam, lParam});
    return CControl::WindowProc(message, wParam, lParam);
}

void CWebViewHost::OnPaper(WPARAM step, LPARAM)
{
    if (step == Prepare)
        return PrepareForPaper();
    m_isOnPaper = step == Begin;
    Invalidate();
}

void CWebViewHost::OnDestroy()
{
    StopLoading();
    m_script.reset();
    Default();
}

void CWebViewHost::OnSize()
{
    Arrange();
}

void CWebViewHost::OnLookChanged()
{
    Default();
    Restyle();
}

UINT CWebViewHost::OnGetDlgCode()
{
    return DLGC_WANTARROWS | (IsEditing() ? DLGC_HASSETSEL | DLGC_WANTALLKEYS | DLGC_WANTCHARS : 0);
}

void CWebViewHost::OnKeyDown(UINT key)
{
    if (m_script && m_script->PassKey(key))
        return;
    if (const CString selected = GetSelectedText(); key == 'C' && GetKeyState(VK_CONTROL) < 0 && !selected.empty())
        return SetClipboardText(selected);
    if (const auto found = std::ranges::find(scrollKeys, key, &ScrollKey::key); found != std::end(scrollKeys))
        SendMessage(found->message, PackScroll(found->code, 0));
    else
        Default();
}

void CWebViewHost::OnChar(UINT character)
{
    if (m_script)
        m_script->PassCharacter(character);
    else
        Default();
}

void CWebViewHost::OnLButtonDown(UINT, CPoint point)
{
    m_pressedLink = LinkAt(point);
    if (m_script)
        return;
    m_pressedAt = point + m_scroll;
    m_page->Select(m_pressedAt, m_pressedAt);
    Invalidate();
    SetCapture();
}

void CWebViewHost::OnMouseMove(UINT, CPoint point)
{
    if (m_script || !HasCapture())
        return;
    m_page->Select(m_pressedAt, point + m_scroll);
    Invalidate();
}

void CWebViewHost::OnLButtonUp(UINT, CPoint point)
{
    if (HasCapture())
        ReleaseCapture();
    const std::optional<WebLink> link = std::exchange(m_pressedLink, {});
    if (link && link == LinkAt(point) && GetSelectedText().empty())
        m_succeeded ? OnLinkClicked(*link) : Reload();  // the only link of a failure
}

BOOL CWebViewHost::OnSetCursor(CWnd*, UINT hitTest)
{
    CPoint point = GetCursorPos();
    ScreenToClient(&point);
    if (hitTest != HTCLIENT || (!m_script && !LinkAt(point)))
        return static_cast<BOOL>(Default());
    SetCursor(LoadCursor(m_script ? m_script->GetCursorId() : IDC_HAND));
    return TRUE;
}

BOOL CWebViewHost::OnMouseWheel(UINT flags, short delta)
{
    const int pixels = -delta * LINES_PER_NOTCH * LINE_PIXELS / WHEEL_DELTA;
    if (m_script)
        m_script->PassWheel(delta);
    else
        ScrollTo(m_scroll + (flags & MK_SHIFT ? CSize(pixels, 0) : CSize(0, pixels)));
    return TRUE;
}

void CWebViewHost::OnHScroll(UINT code, UINT position)
{
    if (m_script)
        return m_script->Scroll(SB_HORZ, code);
    const int page = GetClientRect().Width();
    ScrollTo({ScrollPositionAfter(code, m_scroll.x, static_cast<int>(position), LINE_PIXELS, page, GetLastScroll().x),
              m_scroll.y});
}

void CWebViewHost::OnVScroll(UINT code, UINT position)
{
    if (m_script)
        return m_script->Scroll(SB_VERT, code);
    const int page = std::max(GetClientRect().Height() - LINE_PIXELS, LINE_PIXELS);
    ScrollTo({m_scroll.x,
              ScrollPositionAfter(code, m_scroll.y, static_cast<int>(position), LINE_PIXELS, page, GetLastScroll().y)});
}

// A stranger's page is never used again: it may be stuck in a script.
void CWebViewHost::LoadWithScripts(IScriptEngine& engine, const WebRequest& request)
{
    const bool isTrusted = IsSameServer(request.url, *m_trustedServer);
    if (!m_script || !isTrusted || !IsSameServer(request.url, m_request.url))
        m_script = std::make_unique<CScriptView>(engine, *this, request.url, isTrusted);
    m_request = request;
    m_page = std::make_unique<CTextPage>("", "");
    Arrange();
    m_script->Load(request);
}

// Also after the page has gone on by itself, within its server.
void CWebViewHost::OnScriptPageLoaded(const Error& failure)
{
    if (!m_script)
        return;
    if (!failure.detail.empty())
        return ShowFailure(failure);
    if (const CString shown = m_script->Page().GetUrl().toEncoded().toStdString(); IsSameServer(shown, m_request.url))
        m_request.url = shown;
    m_isLoading = false;
    m_succeeded = true;
    m_script->FollowStyle();
    if (HasFocus())
        m_script->PassMouseOrFocus({GetSafeHwnd(), WM_SETFOCUS});
    OnPageLoaded(true);
}

void CWebViewHost::OnSentElsewhere(cstr url)
{
    const int redirects = m_redirects + 1;
    if (redirects > MAX_REDIRECTS)
        return ShowFailure({0, "too many redirections"});
    if (!IsWebUrl(url))
        return;
    Follow(url);
    m_redirects = redirects;
}

void CWebViewHost::OfferDownload(cstr url)
{
    m_isLoading = false;
    if (IsWebUrl(url))
        OnDownloadOffered(m_request.LeadingTo(url));
}

void CWebViewHost::StopLoading()
{
    m_loadToken = std::make_shared<bool>();
    m_worker = {};
    m_isLoading = false;
    m_keepsPlace = false;
}

void CWebViewHost::Fetch(const WebRequest& request)
{
    m_request = request;  // also what is loaded again before it has come
    m_worker = std::jthread([this, request, report = MakeReporter()](std::stop_token stop) {
        report([this, request, reply = FetchFromWeb(request, MAX_PAGE_BYTES, stop)] {
            m_request = reply ? reply->request : request;
            OnPageFetched(reply);
        });
    });
}

void CWebViewHost::OnPageFetched(const Result<WebReply>& reply)
{
    if (const Result<CString> html = reply ? HtmlOf(*reply) : reply.error())
        Show(*html, true);
    else if (reply && m_trustedServer)
        OfferDownload(m_request.url);
    else
        ShowFailure(html.error());
}

void CWebViewHost::ShowFailure(const Error& error)
{
    const CString address = m_request.url.substr(0, m_request.url.find('?'));
    const CString again = IsWebUrl(address) ? fmt::format("<p>{}</p><a href='#'>{}</a>", EscapeHtml(address),
                                                          EscapeHtml(LoadString(IDS_LOAD_AGAIN)))
                                            : "";
    Show(ownStyle
             + ("<h3>" + EscapeHtml(LoadString(IDS_PAGE_NOT_SHOWN)) + "</h3><p>"
                + EscapeHtml(error.textId ? LoadString(error.textId) : error.detail) + "</p>" + again),
         false);
}

// A page stays until the one that a link leads to is there. But a failure would seem to be that of the new address, and
// one company's figures those of the next.
void CWebViewHost::ShowWaiting()
{
    if (m_script) {
        RunScriptApart("text => document.body.replaceChildren(text)", {LoadString(IDS_LOADING)});
        return;
    }
    m_page = std::make_unique<CTextPage>(ownStyle + ("<p>" + EscapeHtml(LoadString(IDS_LOADING)) + "</p>"), "");
    m_scroll = {0, 0};
    Restyle();
}

void CWebViewHost::Show(cstr html, bool succeeded)
{
    if (IsNestedTooDeeply(html))
        return ShowFailure({0, "nested too deeply"});
    m_script.reset();
    m_page = std::make_unique<CTextPage>(html, m_request.url);
    m_succeeded = succeeded;
    m_isLoading = true;
    if (!m_keepsPlace)
        m_scroll = {0, 0};
    Restyle();
    FetchMissingParts();
}

// In rounds, because a style sheet may name further parts.
void CWebViewHost::FetchMissingParts()
{
    const std::vector<CString> urls = m_page->TakeMissingParts();
    if (urls.empty()) {
        return MakeReporter()([this] {
            m_isLoading = false;
            OnPageLoaded(m_succeeded);
        });
    }
    m_worker = std::jthread([this, urls, page = m_request, report = MakeReporter()](std::stop_token stop) {
        std::map<CString, std::string> parts;
        std::size_t bytesLeft = MAX_PARTS_BYTES;
        for (cstr url : urls) {
            if (Result<WebReply> reply = FetchFromWeb(page.LeadingTo(url), bytesLeft, stop)) {
                bytesLeft -= reply->body.size();
                parts[url] = std::move(reply->body);
            }
        }
        report([this, parts = std::move(parts)] {
            m_page->AddParts(parts);
            Arrange();
            FetchMissingParts();
        });
    });
}

std::function<void(std::function<void()>)> CWebViewHost::MakeReporter() const
{
    return [token = std::weak_ptr(m_loadToken)](std::function<void()> step) {
        PostCall([token, step = std::move(step)] {
            if (!token.expired())
                step();
        });
    };
}

// A scroll bar that comes or goes changes the width, and with it the need for the other.
void CWebViewHost::Arrange()
{
    constexpr int passes = 3;
    if (m_isArranging || !GetSafeHwnd())
        return;
    const ScopedValue arranging(m_isArranging, true);
    if (m_script) {
        for (const int bar : {SB_HORZ, SB_VERT})
            UpdateScrollBar(bar, 0, 0, 0);  // it has its own
        return m_script->Arrange();
    }
    for (int pass = 0; pass < passes; ++pass) {
        const CSize room = GetClientRect().Size();
        m_page->SetWidth(room.cx);
        UpdateScrollBar(SB_HORZ, m_page->GetSize().cx, room.cx, m_scroll.x);
        UpdateScrollBar(SB_VERT, m_page->GetSize().cy, room.cy, m_scroll.y);
        if (GetClientRect().Size() == room)
            break;
    }
    ScrollTo(m_scroll);
}

void CWebViewHost::UpdateScrollBar(int bar, int content, int room, int position)
{
    const SCROLLINFO info{.fMask = SIF_ALL,
                          .nMax = m_hasScrollBars ? std::max(content - 1, 0) : 0,
                          .nPage = std::max(room, 1),
                          .nPos = position};
    SetScrollInfo(bar, &info);
}

CPoint CWebViewHost::GetLastScroll() const
{
    const CSize beyond = m_page->GetSize() - GetClientRect().Size();
    return {std::max(beyond.cx, 0), std::max(beyond.cy, 0)};
}
