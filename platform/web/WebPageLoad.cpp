// CWebViewHost: how a page is loaded, in a script engine or as rich text.
#include "platform/core/Encoding.h"
#include "platform/drawing/internal/QtBridge.h"
#include "platform/resources/Resources.h"
#include "platform/system/Launch.h"
#include "platform/web/WebViewHost.h"
#include "platform/web/internal/ScriptView.h"
#include "platform/web/internal/TextPage.h"
#include "platform/windows/MessageLoop.h"

#include <QDataStream>
#include <QIODevice>

namespace {

constexpr UINT IDS_PAGE_NOT_SHOWN = 46800;    // 無法顯示網頁。
constexpr UINT IDS_LOAD_AGAIN = 46809;        // 重新整理
constexpr UINT IDS_LOADING = 40000;           // 資料讀取中..
constexpr UINT IDS_FIELDS_NOT_SHOWN = 46824;  // 無法顯示以下的欄位：網頁引擎沒有啟動。...
constexpr int MAX_REDIRECTS = 5;
const Error tooComplex{0, "too complex"};
constexpr std::size_t MAX_PARTS_BYTES = 16 << 20;  // most bytes of all parts that are fetched together

// ownStyle begins the program's own texts, so that they are shown in the theme's colours. Pages without this tag expect
// black on white.
constexpr const char* ownStyle = "<meta name=color-scheme content='light dark'>";

// These scripts put a text in place of what a page shows, and bring that back: the next address may be a file.
constexpr const char* showWaiting = R"(text => {
    if (document.body.style.display != 'none')
        document.documentElement.append(text);
    document.body.style.display = 'none';
})";
constexpr const char* hideWaiting = R"(() => {
    if (document.body.style.display == 'none')
        document.documentElement.lastChild.remove();
    document.body.style.display = '';
})";

bool AsksSamePageOtherwise(cstr url, cstr before)
{
    return url != before && url.substr(0, url.find('?')) == before.substr(0, before.find('?'));
}

}  // namespace

void CWebViewHost::Load(WebRequest request)
{
    if (request.url == "about:blank")
        return LoadHtml("", request);
    Go(std::move(request), false);
}

void CWebViewHost::Go(WebRequest request, bool isLink)
{
    StopLoading();
    m_isLoading = true;
    request.url = ResolveUrl("", request.url);
    if (!m_succeeded || m_request.url == "about:blank" || AsksSamePageOtherwise(request.url, m_request.url))
        ShowWaiting();
    m_redirects = 0;
    if (!m_trustedServer || !IsWebUrl(request.url))
        return Fetch(request);
    const PageKind kind = IsSameServer(request.url, *m_trustedServer) ? PageKind::Trusted
                          : m_isOfUser                                ? PageKind::OfUser
                                                                      : PageKind::Strange;
    const auto use = [this, kind, request, token = std::weak_ptr(m_loadToken)](std::shared_ptr<CEngineProcess> engine) {
        if (!token.expired())
            engine ? LoadWithScripts(std::move(engine), request, kind == PageKind::Trusted) : Fetch(request);
    };
    if ((isLink || IsSameServer(request.url, m_request.url)) && kind == PageKind::Strange && m_script
        && !m_script->IsTrusted() && !m_script->Page().Engine()->IsOver())
        use(m_script->Page().Engine());
    else
        WithScriptEngine(kind, use);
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
    Go(m_request.LeadingTo(url), true);
}

void CWebViewHost::Reload()
{
    if (!IsWebUrl(m_request.url))
        return;
    // leaves out the posted data, which must not be sent a second time
    WebRequest request = m_request.LeadingTo(m_request.url);
    request.url = FindAgain(request.url);
    Load(request);
}

// Loads a page in the script engine. A page of an untrusted server is never used again for the next one: it may be
// stuck in a script.
void CWebViewHost::LoadWithScripts(std::shared_ptr<CEngineProcess> engine, const WebRequest& request, bool isTrusted)
{
    if (!m_script || !isTrusted || m_script->Page().Engine() != engine || !IsSameServer(request.url, m_request.url)) {
        if (!m_leftScript) {
            m_leftScript = std::move(m_script);
            SetTimer(LEAVE_TIMER, LEAVE_MS);
        }
        m_script = std::make_unique<CScriptView>(std::move(engine), *this, request.url, isTrusted);
    }
    m_request = request;
    m_page = std::make_unique<CTextPage>();
    Arrange();
    m_script->Load(request);
}

void CWebViewHost::OnPageBegun()
{
    m_leftScript.reset();
    m_shownRequest = m_request;
}

// Called when a page has been loaded or has failed, also when the page has gone on to another address of its server by
// itself.
void CWebViewHost::OnScriptPageLoaded(const Error& failure)
{
    if (!m_script)
        return;
    if (!failure.detail.empty())
        return ShowFailure(failure);
    if (const CString shown = m_script->Page().GetUrl().toEncoded().toStdString(); IsSameServer(shown, m_request.url))
        m_request.url = shown;
    else if (!m_script->IsTrusted() && IsWebUrl(shown))
        m_request = m_request.LeadingTo(shown);
    OnPageBegun();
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

void CWebViewHost::OfferDownload(const FileOffer& file)
{
    m_isLoading = false;
    if (!m_shownRequest.url.empty())  // else the view has shown no page yet
        m_request = m_shownRequest;
    if (m_leftScript) {
        m_script = std::move(m_leftScript);
        Arrange();
        Invalidate();
    }
    RunScriptApart(hideWaiting, {});
    OnDownloadOffered(file);
}

void CWebViewHost::StopLoading()
{
    CloseMessage();
    m_loadToken = std::make_shared<bool>();
    m_worker = {};
    m_isLoading = false;
    m_keepsPlace = false;
}

void CWebViewHost::Fetch(const WebRequest& request)
{
    m_request = request;  // stored now, so that Reload can repeat a request that has no answer yet
    m_worker = std::jthread([this, request, canLayOut = MakeTrial(GetClientRect().Width(), m_styleSheet),
                             report = MakeReporter()](std::stop_token stop) {
        Result<WebReply> reply = FetchFromWeb(request, MAX_PAGE_BYTES, stop);
        if (const Result<CString> html = reply ? HtmlOf(*reply) : reply.error();
            html && !canLayOut({*html, reply->request.url}, stop))
            reply = tooComplex;
        report([this, request, reply = std::move(reply)] {
            m_request = reply ? reply->request : request;
            OnPageFetched(reply);
        });
    });
}

void CWebViewHost::OnPageFetched(const Result<WebReply>& reply)
{
    if (const Result<CString> html = reply ? HtmlOf(*reply) : reply.error())
        Show(m_trustedServer ? WithNoticeAboutFields(*html, LoadString(IDS_FIELDS_NOT_SHOWN)) : *html, true);
    else if (reply && m_trustedServer)
        OfferDownload({m_request});
    else
        ShowFailure(html.error());
}

void CWebViewHost::ShowFailure(const Error& error)
{
    constexpr int mostLetters = 1000;  // a stranger's link can have millions, and a long word takes long to lay out
    const CString address = CutToBig5Length(m_request.url.substr(0, m_request.url.find('?')), mostLetters);
    const CString again = IsWebUrl(address) ? fmt::format("<p>{}</p><a href='#'>{}</a>", EscapeHtml(address),
                                                          EscapeHtml(LoadString(IDS_LOAD_AGAIN)))
                                            : "";
    Show(ownStyle
             + ("<h3>" + EscapeHtml(LoadString(IDS_PAGE_NOT_SHOWN)) + "</h3><p>"
                + EscapeHtml(error.textId ? LoadString(error.textId) : error.detail) + "</p>" + again),
         false);
}

// Replaces the old page by a text that a page is loading. Otherwise an old failure would seem to be about the new
// address, and the figures of one company to be those of the next.
void CWebViewHost::ShowWaiting()
{
    if (m_script) {
        RunScriptApart(showWaiting, {LoadString(IDS_LOADING)});
        return;
    }
    m_page = std::make_unique<CTextPage>(PageSource{ownStyle + ("<p>" + EscapeHtml(LoadString(IDS_LOADING)) + "</p>")});
    m_scroll = {0, 0};
    Restyle();
}

void CWebViewHost::Show(cstr html, bool succeeded)
{
    OnPageBegun();
    m_script.reset();
    m_page = std::make_unique<CTextPage>(PageSource{html, m_request.url});
    m_succeeded = succeeded;
    m_isLoading = true;
    if (!m_keepsPlace)
        m_scroll = {0, 0};
    Restyle();
    FetchMissingParts();
}

// Fetches the pictures and style sheets of a page, in rounds, because a style sheet may name further ones.
void CWebViewHost::FetchMissingParts()
{
    const std::vector<CString> urls = m_page->TakeMissingParts();
    if (urls.empty()) {
        return MakeReporter()([this] {
            m_isLoading = false;
            OnPageLoaded(m_succeeded);
        });
    }
    m_worker = std::jthread([this, urls, source = m_page->GetSource(), page = m_request,
                             canLayOut = MakeTrial(GetClientRect().Width(), m_styleSheet),
                             report = MakeReporter()](std::stop_token stop) mutable {
        std::map<CString, std::string> parts;
        std::size_t bytesLeft = MAX_PARTS_BYTES;
        for (cstr url : urls) {
            if (Result<WebReply> reply = FetchFromWeb(page.LeadingTo(url), bytesLeft, stop)) {
                bytesLeft -= reply->body.size();
                parts[url] = source.parts[url] = std::move(reply->body);
            }
        }
        report([this, parts = std::move(parts), isPassed = canLayOut(source, stop)] {
            if (!isPassed)
                return ShowFailure(tooComplex);
            m_page->AddParts(parts);
            Arrange();
            FetchMissingParts();
        });
    });
}

std::function<bool(const PageSource&, std::stop_token)> CWebViewHost::MakeTrial(int width, cstr styleSheet) const
{
    constexpr int leastWidth = 100;  // a window may have no size yet, and Qt lays out nothing in it
    const LOGFONT& font = GetFont()->GetLogFont();
    const std::vector<CString> look{font.lfFaceName, std::to_string(-font.lfHeight), styleSheet,
                                    std::to_string(std::max(width, leastWidth))};
    return [look](const PageSource& page, std::stop_token stop) {
        QByteArrayList texts{QByteArray::fromStdString(page.html), QByteArray::fromStdString(page.url)};
        for (const auto& [url, bytes] : page.parts)
            texts << QByteArray::fromStdString(url) << QByteArray::fromStdString(bytes);
        QByteArray input;
        QDataStream stream(&input, QIODevice::WriteOnly);
        stream << texts;
        const std::optional<int> result = RunProgram(ProgramFolder() / "velPageTrial", look, stop, input.toStdString());
        if (!result && !stop.stop_requested())
            std::fputs("velPageTrial did not start, or it was ended\n", stderr);
        return result == EXIT_SUCCESS;
    };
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
