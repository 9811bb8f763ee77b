// CWebViewHost: how a page is loaded, in a script engine or as rich text.
#include "platform/core/Encoding.h"
#include "platform/core/PassingFiles.h"
#include "platform/drawing/DC.h"
#include "platform/resources/Resources.h"
#include "platform/system/Launch.h"
#include "platform/web/WebViewHost.h"
#include "platform/web/internal/ScriptView.h"
#include "platform/web/internal/TextPage.h"

#include <QDataStream>

namespace {

constexpr UINT IDS_LOAD_AGAIN = 46809;        // 重新整理
constexpr UINT IDS_LOADING = 40000;           // 資料讀取中..
constexpr UINT IDS_FIELDS_NOT_SHOWN = 46824;  // 無法顯示以下的欄位：網頁引擎沒有啟動。...
const Error tooComplex{0, "too complex"};
constexpr std::size_t MAX_PARTS_BYTES = 16 << 20;  // most bytes of all parts that are fetched together

// ownStyle begins the program's own texts, for the theme's colours. Pages without this tag expect black on white.
constexpr const char* ownStyle = "<meta name=color-scheme content='light dark'>";

// Makes a file of an answer that is no page.
std::shared_ptr<CWebFile> MakeFile(const WebReply& reply)
{
    static int lastNumber = 0;
    const Path path = DataFolder() / fmt::format("{}{}", PASSING_FILE_START, ++lastNumber);
    const auto file = std::make_shared<CWebFile>(reply.request.url, reply.request.url, path);
    file->SetPercent(WriteFileAtomically(path, reply.body) ? CWebFile::COMPLETE : CWebFile::FAILED);
    return file;
}

// True if the shown page could pass for `next` while that is loading: another company's figures, a stranger's login.
bool MayBeMistakenFor(cstr shown, cstr next)
{
    return !IsSameServer(shown, next)
           || (next != shown && next.substr(0, next.find('?')) == shown.substr(0, shown.find('?')));
}

}  // namespace

void CWebViewHost::Load(WebRequest request, bool keepsPlace, int redirects)
{
    if (request.url == "about:blank")
        return LoadHtml("", request);
    request.url = FromQt(QUrl(ToQt(request.url)));  // percent-encoded
    StopLoading(ChooseView(request.url));
    m_isLoading = true;
    m_keepsPlace = keepsPlace;
    m_redirects = redirects;
    m_next = std::move(request);
    if (!m_hiddenPage && (!m_succeeded || (!keepsPlace && MayBeMistakenFor(m_request.url, m_next->url)))) {
        const CString text = ownStyle + ("<p>" + EscapeHtml(LoadString(IDS_LOADING)) + "</p>");
        m_hiddenPage = std::exchange(m_page, std::make_unique<CTextPage>(PageSource{ToQt(text)}));
        Restyle();
        m_onBegun();
    }
    m_nextView ? m_nextView->Load(*m_next) : Fetch();
}

std::shared_ptr<CScriptView> CWebViewHost::ChooseView(cstr url)
{
    if (!m_trustedServer || !IsWebUrl(url))
        return nullptr;
    const bool isTrusted = IsSameServer(url, *m_trustedServer);
    const std::shared_ptr<CEngineProcess> engine = GetWebEngine(isTrusted);
    std::shared_ptr<CScriptView>& view = m_views[isTrusted];
    if (!view || view->Engine() != engine)
        view = engine ? std::make_shared<CScriptView>(engine, *this) : nullptr;
    return view;
}

void CWebViewHost::LoadHtml(cstr html, WebRequest base)
{
    StopLoading();
    m_request = std::move(base);
    if (html.size() > MAX_PAGE_BYTES)
        return ShowFailure({0, "too large"});
    Show(html, true);
}

void CWebViewHost::LoadSentHtml(cstr html)
{
    StopLoading();
    m_isLoading = true;
    m_next.emplace();
    Fetch(WebReply{.contentType = "text/html; charset=utf-8", .body = html});
}

void CWebViewHost::Reload()
{
    // leaves out the posted data, which must not be sent a second time
    WebRequest request = GetRequest().LeadingTo(GetUrl());
    request.url = FindAgain(request.url);
    AskToLeave([this, request] { Load(request); }, true);
}

void CWebViewHost::AskToLeave(std::function<void()> leave, bool isReload)
{
    GetScript() && !m_next ? m_script->AskToLeave(std::move(leave), isReload) : leave();
}

bool CWebViewHost::CanGoBack() const
{
    return GetScript() && !m_next && m_script->CanGoBack();
}

void CWebViewHost::GoBack()
{
    AskToLeave([this] { m_script->GoBack(); });
}

void CWebViewHost::TakePlace(std::shared_ptr<CScriptView> view, PageSource text)
{
    m_hiddenPage.reset();
    m_page = std::make_unique<CTextPage>(std::move(text));
    if (m_next)
        m_request = *std::exchange(m_next, {});
    m_nextView = nullptr;
    if (const auto before = std::exchange(m_script, view); before && before != view)
        before->Leave();
}

// Called also when a page has gone on by itself. isAwaited: it is the page that Load has asked for, not an answer.
void CWebViewHost::OnScriptPageBegun(cstr url, bool isAwaited, std::optional<int> visits)
{
    const CString before = isAwaited ? CString() : m_request.url;
    const std::shared_ptr<CScriptView> view = GetHeard();
    if (!isAwaited)
        m_next.reset();
    TakePlace(view, {});
    Arrange();
    // A form's answer goes by the form's address, since some banks pay again when they are only asked for its own. A
    // stranger's process may name any other address, but never passes for the trusted server.
    if (IsSameServer(url, m_request.url) ? !view->IsAnswer()
                                         : !view->IsTrusted() && IsWebUrl(url) && !IsSameServer(url, *m_trustedServer))
        m_request = m_request.LeadingTo(url);
    if (visits && !before.empty())
        m_onMoved(before, *visits);
    if (visits || m_request.url != before)
        m_onBegun();
}

// Called when a page has been loaded or has failed. A hostile process can say so at any time, and for any reason.
void CWebViewHost::OnScriptPageLoaded(const Error& failure, int reason)
{
    if (m_next && reason == CEngineProcess::NOT_STARTED)
        return Fetch();
    if (m_next && reason == CEngineProcess::ENDED_BY_LOGOUT)
        return Load({.url = GetUrl()});  // without the headers, which tell who has logged out, and posted data
    if (!failure.detail.empty())
        return ShowFailure(failure);
    m_succeeded = true;
    GetHeard()->Arrange();
    EndLoading();
}

void CWebViewHost::OnSentElsewhere(cstr url)
{
    if (m_redirects == WebRequest::MAX_REDIRECTS)
        return ShowFailure({0, "too many redirections"});
    Load(GetRequest().LeadingTo(url), false, m_redirects + 1);
}

void CWebViewHost::OfferFile(std::shared_ptr<CWebFile> file)
{
    if (m_next)
        StopLoading();
    if (m_hiddenPage) {
        m_page = std::move(m_hiddenPage);
        Arrange();
        m_onBegun();
    }
    std::function{m_onFile}(std::move(file));  // a copy, since this window may be destroyed meanwhile
}

void CWebViewHost::StopLoading(std::shared_ptr<CScriptView> nextView)
{
    if (m_script && m_script != nextView)  // in the same view, the next load ends the message
        m_script->CloseMessage();
    if (const auto view = std::exchange(m_nextView, nextView); view && view != nextView && view != m_script)
        view->Leave();
    m_loadToken = std::make_shared<bool>();
    m_worker = {};
    m_next.reset();
    m_isLoading = false;
    m_keepsPlace = false;
    Invalidate();  // DrawWaiting's sign comes or goes
}

void CWebViewHost::Fetch(std::optional<WebReply> given)
{
    m_worker = std::jthread([this, given, request = *m_next, canLayOut = MakeTrial(),
                             report = MakeReporter()](std::stop_token stop) {
        const Result<WebReply> reply = given ? *given : FetchFromWeb(request, MAX_PAGE_BYTES, stop);
        const Result<CString> html = reply ? HtmlOf(*reply) : reply.error();
        const bool isPassed = !html || canLayOut({ToQt(*html), QUrl(ToQt(reply->request.url))}, stop);
        report([this, reply, html, isPassed] {
            if (!isPassed)
                return ShowFailure(tooComplex);
            if (reply)
                m_next = reply->request;
            if (html)
                Show(m_trustedServer ? WithNoticeAboutFields(*html, LoadString(IDS_FIELDS_NOT_SHOWN)) : *html, true);
            else if (reply && m_trustedServer)
                OfferFile(MakeFile(*reply));
            else
                ShowFailure(html.error());
        });
    });
}

void CWebViewHost::ShowFailure(const Error& error)
{
    constexpr int mostLetters = 1000;  // a stranger's link can have millions, and a long word takes long to lay out
    const CString address = CutToBig5Length(GetUrl().substr(0, GetUrl().find('?')), mostLetters);
    m_mustBeRead = error.textId == IDS_FORM_UNANSWERED;
    const CString reason = error.textId ? LoadString(error.textId) : error.detail;
    const CString again = fmt::format("<p>{}</p><a href='#'>{}</a>", EscapeHtml(address), LoadString(IDS_LOAD_AGAIN));
    Show(fmt::format("{}<h3>{}</h3><p>{}</p>{}", ownStyle, LoadString(IDS_PAGE_NOT_SHOWN), EscapeHtml(reason),
                     IsWebUrl(address) ? again : ""),
         false);
}

bool CWebViewHost::IsPageLeaving() const
{
    return GetScript() && (m_nextView || m_script->IsLeaving());
}

// Draws what the page waits for. Without this sign the user presses a form's button again, and sends a payment twice.
void CWebViewHost::DrawWaiting(CDC& dc) const
{
    const CString text = LoadString(IsPageLeaving() ? IDS_LOADING : IDS_PAGE_HAS_ENDED);
    dc.SelectObject(GetFont());
    const int width = dc.GetTextExtent(text).cx + 2 * Measure::groupGap;
    const CRect sign((GetClientRect().Width() - width) / 2, 0, (GetClientRect().Width() + width) / 2, Measure::control);
    dc.FillSolidRect(sign, GetTheme().accent);
    dc.SetTextColor(GetTheme().panel);
    dc.DrawText(text, sign, DT_CENTER | DT_VCENTER | DT_SINGLELINE);
}

void CWebViewHost::Show(cstr html, bool succeeded)
{
    TakePlace(nullptr, {ToQt(html), QUrl(ToQt(GetUrl()))});
    m_loadToken = std::make_shared<bool>();
    m_succeeded = succeeded;
    m_isLoading = true;
    if (!m_keepsPlace)
        m_scroll = {0, 0};
    Restyle();
    m_onBegun();
    FetchMissingParts();
}

// Fetches the pictures and style sheets of a page, in rounds, because a style sheet may name further ones.
void CWebViewHost::FetchMissingParts()
{
    const PageSource& shown = m_page->GetSource();
    if (std::none_of(shown.parts.begin(), shown.parts.end(), std::mem_fn(&QByteArray::isNull)))
        return MakeReporter()([this] { EndLoading(); });
    m_worker = std::jthread([this, source = shown, page = m_request, canLayOut = MakeTrial(),
                             report = MakeReporter()](std::stop_token stop) mutable {
        std::size_t bytesLeft = MAX_PARTS_BYTES;
        for (auto part = source.parts.begin(); part != source.parts.end(); ++part) {
            if (!part->isNull())
                continue;
            const Result<WebReply> reply = FetchFromWeb(page.LeadingTo(FromQt(part.key())), bytesLeft, stop);
            *part = reply ? QByteArray::fromStdString(reply->body) : "";
            bytesLeft -= part->size();
        }
        report([this, parts = source.parts, isPassed = canLayOut(source, stop)] {
            if (!isPassed)
                return ShowFailure(tooComplex);
            m_page->AddParts(parts);
            Restyle();
            FetchMissingParts();
        });
    });
}

void CWebViewHost::EndLoading()
{
    m_isLoading = false;
    std::function{m_onLoaded}(m_succeeded || m_mustBeRead);  // a copy, since this window may be destroyed meanwhile
}

std::function<bool(const PageSource&, std::stop_token)> CWebViewHost::MakeTrial() const
{
    constexpr int leastWidth = 100;  // a window may have no size yet, and Qt lays out nothing in it
    const LOGFONT& font = GetFont()->GetLogFont();
    const std::vector<CString> look{font.lfFaceName, std::to_string(-font.lfHeight), m_styleSheet,
                                    std::to_string(std::max(GetClientRect().Width(), leastWidth))};
    return [look](const PageSource& page, std::stop_token stop) {
        QByteArray input;
        QDataStream stream(&input, QDataStream::WriteOnly);
        stream << page.html << page.url << page.parts;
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
