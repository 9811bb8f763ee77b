#include "platform/web/engine/ScriptPage.h"

#include "platform/web/WebFile.h"
#include "platform/web/engine/Client.h"

#include <QAuthenticator>
#include <QClipboard>
#include <QCoreApplication>
#include <QEventLoop>
#include <QGuiApplication>
#include <QInputMethod>
#include <QInputMethodQueryEvent>
#include <QKeyEvent>
#include <QLoggingCategory>
#include <QPainter>
#include <QPointer>
#include <QQuickItem>
#include <QQuickWidget>
#include <QStorageInfo>
#include <QWebEngineCookieStore>
#include <QWebEngineDownloadRequest>
#include <QWebEngineHistory>
#include <QWebEngineHttpRequest>
#include <QWebEngineLoadingInfo>
#include <QWebEngineNewWindowRequest>
#include <QWebEngineProfile>
#include <QWebEngineScript>
#include <QWebEngineScriptCollection>
#include <QWebEngineSettings>
#include <QWebEngineUrlRequestInterceptor>
#include <QWebEngineView>
#include <QWindow>
#include <sys/mman.h>
#include <sys/resource.h>

namespace {

constexpr int errorAborted = -3;  // the engine's error number for a refused navigation
constexpr int statusUnauthorized = 401;

// leaveQuestion is the engine's own text, in English, for a page that doesn't want to be left.
constexpr const char* leaveQuestion =
    "Are you sure you want to leave this page? Changes that you made may not be saved.";

constexpr const char* bridgeScript = R"(
window.external = new Proxy({}, { get: (_, name) => (...values) => prompt(String(name), JSON.stringify(values.map(String))) });
)";

// Runs in trusted pages, for links with "KeloEvent". A click writes the link's text, the name of a symbol, into its
// address; the right button opens the symbol's menu. A script's click does nothing: it would change the product in the
// order form while the user is about to send an order.
constexpr const char* eventLinkScript = R"(
const eventLink = event => event.target.closest && event.target.closest('a[href^="KeloEvent" i]');
addEventListener('click', event => {
    if (eventLink(event) && !event.isTrusted)
        event.preventDefault();
    else if (eventLink(event))
        eventLink(event).href = 'KeloEvent?' + encodeURIComponent(eventLink(event).textContent.trim());
}, true);
addEventListener('contextmenu', event => {
    if (eventLink(event))
        prompt('ShowSymbolMenu', JSON.stringify([eventLink(event).textContent.trim()]));
}, true);
)";

// formScript runs in each page and its frames. The answer to a form for a new window takes the page's place: there is
// no other window, and the form's data would be lost.
constexpr const char* formScript = R"(
(() => {
    // A form finds the frames of its own server by name, and those that its server's pages have. Other pages throw.
    const tells = ask => { try { return ask(); } catch { return false; } };
    const findsIn = (page, name) => [].some.call(page, frame => tells(() => frame.name == name)
        || tells(() => page.document && page[name] == frame) || findsIn(frame, name));
    const keepHere = (element, target) => {
        if (element && element[target] && !/^_(self|parent|top)$/i.test(element[target])
            && !findsIn(top, element[target]))
            element[target] = '_top';
    };
    addEventListener('submit', event => {
        keepHere(event.target, 'target');
        keepHere(event.submitter, 'formTarget');
    }, true);
    const submit = HTMLFormElement.prototype.submit;
    HTMLFormElement.prototype.submit = function () {
        keepHere(this, 'target');
        submit.call(this);
    };
    // Without a click a page adds no step to the way back: among many the user would never find out of it.
    const { pushState, replaceState } = History.prototype;
    History.prototype.pushState = function (...step) {
        (navigator.userActivation.isActive ? pushState : replaceState).apply(this, step);
    };
})();
)";

// placeScript runs in each page and its frames. It tells when the page begins: a file that it asks for later is not
// what the user has opened. It also tells where the user is. A list or a date has no caret, so keys that set it would
// go to the symbol box; a code typed at a button has to go there.
constexpr const char* placeScript = R"(
if (self == top)
    prompt('PageBegins');
addEventListener('focusout', () => prompt('UserIsAt', ''));
addEventListener('focusin', event => prompt('UserIsAt',
    event.target.matches('select, [type=date], [type=time], [type=month]') ? 'choice'
        : event.target.matches(':read-write, iframe') ? '' : 'button'));
)";

// storageScript gives a page what its site has stored before, unless the page's process still has it, and tells what
// the site stores: many keep a login so. No event tells of a change, and none comes before the process ends.
constexpr const char* storageScript = R"(
(() => {
    const areas = [localStorage, sessionStorage];
    let told = prompt('Stored');
    JSON.parse(told || '[]').forEach((texts, number) => {
        for (const name in areas[number].length ? {} : texts)
            areas[number].setItem(name, texts[name]);
    });
    const tell = () => {
        const stored = JSON.stringify(areas.map(area => ({...area})));
        if (told != stored)
            prompt('Store', told = stored);
    };
    tell();  // what the page before has stored last
    setInterval(tell, 500);
})();
)";

// paperScript returns the text of a copy of the page, in which each field is replaced by what it shows: this is no part
// of the text, which has all choices of a list instead. The copy also lacks #look, in which a script of the content
// server keeps the client's colours. Nothing that the page's scripts could notice runs in the copy.
constexpr const char* paperScript = R"(
(() => {
    const changed = 'input, textarea, select, form button, noscript, #look';
    const unseen = 'button, noscript, #look, [type=hidden], [type=submit], [type=button], [type=reset], [type=image]';
    const shown = field => {
        if (field.matches(unseen))
            return '';
        if (field.matches('select'))
            return Array.from(field.selectedOptions, choice => choice.label).join(', ');
        if (field.matches('[type=checkbox], [type=radio]'))
            return field.checked ? '☑' : '☐';
        const isSecret = getComputedStyle(field).webkitTextSecurity != 'none';  // true also for each password
        return isSecret ? '•'.repeat(field.value.length) : field.value;
    };
    const copy = document.implementation.createHTMLDocument().importNode(document.documentElement, true);
    const fields = document.documentElement.querySelectorAll(changed);
    copy.querySelectorAll(changed).forEach((field, number) => {
        const lines = ` ${shown(fields[number])} `.split('\n');
        field.replaceWith(...lines.flatMap(line => [document.createElement('br'), line]).slice(1));
    });
    return copy.outerHTML;
})()
)";

bool IsSameServer(const QUrl& one, const QUrl& other)
{
    const auto port = [](const QUrl& url) { return url.port(url.scheme() == "https" ? 443 : 80); };
    return one.scheme() == other.scheme() && one.host() == other.host() && port(one) == port(other);
}

QWebEngineScript EarlyScript(const char* source, quint32 world)
{
    QWebEngineScript script;
    script.setSourceCode(source);
    script.setInjectionPoint(QWebEngineScript::DocumentCreation);
    script.setWorldId(world);
    return script;
}

// Returns what the pages of this process share: cookies and other data, all in memory.
QWebEngineProfile& Profile()
{
    using Settings = QWebEngineSettings;
    static auto* const profile = [] {
        auto* const made = new QWebEngineProfile;
        for (const auto off :
             {Settings::ErrorPageEnabled, Settings::PdfViewerEnabled, Settings::AutoLoadIconsForPage,
              Settings::WebGLEnabled, Settings::FocusOnNavigationEnabled, Settings::NavigateOnDropEnabled})
            made->settings()->setAttribute(off, false);
        // acceptNavigationRequest is asked only about schemes that are not refused here.
        made->settings()->setUnknownUrlSchemePolicy(Settings::AllowUnknownUrlSchemesFromUserInteraction);
        return made;
    }();
    return *profile;
}

// Blocks requests for files, and for other ports of a trusted server: cookies go to every port of their host, where any
// program may listen.
class CRequestGuard : public QWebEngineUrlRequestInterceptor {
public:
    void interceptRequest(QWebEngineUrlRequestInfo& request) override
    {
        const QUrl url = request.requestUrl();
        const bool isPart = request.resourceType() != QWebEngineUrlRequestInfo::ResourceTypeMainFrame;
        if (url.isLocalFile()
            || (isPart && m_trusted && url.host() == m_trusted->host() && !IsSameServer(url, *m_trusted)))
            request.block(true);
    }

    std::optional<QUrl> m_trusted;  // the page's server, if that is trusted
};

int PercentOf(const QWebEngineDownloadRequest& file)
{
    if (file.state() != QWebEngineDownloadRequest::DownloadInProgress)
        return file.state() == QWebEngineDownloadRequest::DownloadCompleted ? CWebFile::COMPLETE : CWebFile::FAILED;
    return file.totalBytes() > 0 ? static_cast<int>((CWebFile::COMPLETE - 1) * file.receivedBytes() / file.totalBytes())
                                 : 0;
}

qint64 FreeBytes()
{
    return QStorageInfo(QDir::tempPath()).bytesAvailable();
}

// Lets a file come into the folder that the client has made.
void TakeFile(QWebEngineDownloadRequest& file, int number)
{
    // The system stops a file that takes more than a quarter of the free space, however fast it comes.
    constexpr int leastFree = 4;
    rlimit bytes{};
    getrlimit(RLIMIT_FSIZE, &bytes);
    bytes.rlim_cur = std::min<rlim_t>(bytes.rlim_max, FreeBytes() / leastFree);
    setrlimit(RLIMIT_FSIZE, &bytes);

    file.setObjectName(QString::number(number));
    file.setDownloadDirectory(QDir::tempPath());
    file.setDownloadFileName(file.objectName());
    file.accept();
}

void SetCookie(const QUrl& site, const QByteArray& text)
{
    for (QNetworkCookie cookie : QNetworkCookie::parseCookies(text)) {
        if (!cookie.domain().startsWith('.'))
            cookie.setDomain({});  // the engine would take any domain for one with all below it
        Profile().cookieStore()->setCookie(cookie, site);
    }
}

QString s_stored;  // by the process's site, for the page that begins next: see storageScript

// Decides what a page may do, and tells the client what it wants.
class CGuardedPage : public QWebEnginePage {
public:
    CGuardedPage(CClient& client, int number, const QUrl& server, bool isTrusted, QObject* parent)
        : QWebEnginePage(&Profile(), parent)
        , m_client(client)
        , m_number(number)
        , m_site(server)
        , m_server(server)
        , m_isTrusted(isTrusted)
    {
        setUrlRequestInterceptor(&m_guard);
        for (QWebEngineScript script : {EarlyScript(placeScript, QWebEngineScript::ApplicationWorld),
                                        EarlyScript(formScript, QWebEngineScript::MainWorld)}) {
            script.setRunsOnSubFrames(true);
            scripts().insert(script);
        }
        scripts().insert(EarlyScript(storageScript, QWebEngineScript::ApplicationWorld));
        if (isTrusted) {
            m_guard.m_trusted = server;
            scripts().insert(EarlyScript(eventLinkScript, QWebEngineScript::ApplicationWorld));
            scripts().insert(EarlyScript(bridgeScript, QWebEngineScript::MainWorld));
        }

        // Without a refusal the engine sends an empty password, again and again.
        connect(this, &QWebEnginePage::authenticationRequired, this,
                [](const QUrl&, QAuthenticator* answer) { *answer = {}; });
        connect(this, &QWebEnginePage::proxyAuthenticationRequired, this,
                [](const QUrl&, QAuthenticator* answer, const QString&) { *answer = {}; });
        connect(this, &QWebEnginePage::printRequested, this, [this] { Tell(EngineReport::Print); });
        connect(this, &QWebEnginePage::newWindowRequested, this, [this](QWebEngineNewWindowRequest& request) {
            const QUrl url = request.requestedUrl();
            if (request.isUserInitiated() && acceptNavigationRequest(url, NavigationTypeLinkClicked, true))
                setUrl(url);
        });
        connect(this, &QWebEnginePage::featurePermissionRequested, this, [this](const QUrl& origin, Feature feature) {
            setFeaturePermission(origin, feature, PermissionDeniedByUser);
        });
        // QWebEngineDownloadRequest::page() crashes when the frame that asked for the file has been removed. So each
        // page of the session hears of the file, and the client knows whether the user asked for it there.
        connect(&Profile(), &QWebEngineProfile::downloadRequested, this,
                [this](QWebEngineDownloadRequest* download) { OfferFile(*download); });
    }
    ~CGuardedPage() override { setUrlRequestInterceptor(nullptr); }

    template <class... Values>
    void Tell(EngineReport report, const Values&... values)
    {
        if (!m_isClosed)
            m_client.Tell(m_number, report, values...);
    }

    // Ends the wait for the answer to a message. False: the page does not wait.
    bool Answer(bool isYes)
    {
        if (m_waiting)
            m_waiting->exit(isYes);
        return m_waiting != nullptr;
    }
    bool IsWaiting() const { return m_waiting != nullptr; }

    bool m_isClosed = false;   // by the client, which hears nothing more of it; the page may still have to end a wait
    bool m_isLink = false;     // false: the last way was a form, a step back or a reload
    bool m_isLeaving = false;  // true until the server has sent the page that takes this one's place
    QString m_place;           // where the user is in the page: see placeScript

private:
    template <class... Values>
    QString Ask(EngineReport question, const Values&... values)
    {
        return m_isClosed ? QString() : m_client.Ask(m_number, question, values...);
    }

    bool acceptNavigationRequest(const QUrl& url, NavigationType type, bool isMainFrame) override
    {
        // The engine would hand an address with a scheme that it does not know to the desktop.
        if (url.scheme() == "mailto")
            Ask(EngineReport::Link, url);
        if (!QStringList{"http", "https", "about", "data", "blob"}.contains(url.scheme()))
            return false;
        if (!isMainFrame)
            return true;
        // The engine itself follows a link within another site: its way back leads to the page as the user has left it.
        const bool isOwn = !m_isTrusted && IsSameServer(url, m_server);
        if (type == NavigationTypeLinkClicked && !isOwn && !Ask(EngineReport::Link, url).isEmpty())
            return false;
        // The data of a form can't be handed to the client. So the page takes them to the other server itself, unless
        // it has the session's cookies.
        const bool isOnServer = !url.host().isEmpty();  // not so for "about:blank" and data in the address itself
        if ((type == NavigationTypeFormSubmitted || type == NavigationTypeBackForward) && !m_isTrusted && isOnServer)
            m_server = url;
        if (IsSameServer(url, m_server)) {
            m_loadedUrl = url;
            // A server can send a form on to an address for its result, which can be opened again like a link's.
            m_isLink = type != NavigationTypeFormSubmitted && type != NavigationTypeBackForward && url != this->url();
            m_place.clear();
            return true;
        }
        Tell(EngineReport::SentElsewhere, url);
        return false;
    }

    // Handles a call from the page. Every frame of every page can make one, so only `origin` tells who has called.
    bool javaScriptPrompt(const QUrl& origin, const QString& name, const QString& arguments, QString* answer) override
    {
        if (name == "PageBegins") {
            m_isLeaving = false;
            Tell(EngineReport::Begun, url(), history()->currentItemIndex(), m_isLink);
        }
        if (name == "UserIsAt")
            m_place = arguments;
        if (name == "Stored" && IsSameServer(origin, m_site)) {
            *answer = std::exchange(s_stored, {});
            return true;
        }
        if (name == "Store") {
            if (IsSameServer(origin, m_site))
                m_client.Tell(0, EngineReport::Stored, arguments.size() <= CClient::MOST_LETTERS ? arguments : "");
            return false;
        }
        if (name == "PageBegins" || name == "UserIsAt" || !m_isTrusted || !IsSameServer(origin, m_server))
            return false;
        *answer = Ask(EngineReport::Call, name, arguments);
        return true;
    }

    void javaScriptAlert(const QUrl& origin, const QString& text) override { ShowMessage(origin, text, false); }
    bool javaScriptConfirm(const QUrl& origin, const QString& text) override
    {
        return ShowMessage(origin, text == leaveQuestion ? QString() : text, true);
    }
    void javaScriptConsoleMessage(JavaScriptConsoleMessageLevel, const QString&, int, const QString&) override {}
    QStringList chooseFiles(FileSelectionMode, const QStringList&, const QStringList&) override { return {}; }

    // Waits for the answer. Other pages of this process are drawn meanwhile, but can ask nothing. A page that is closed
    // can be deleted only afterwards, since the engine waits in it.
    bool ShowMessage(const QUrl& origin, const QString& text, bool isQuestion)
    {
        if (m_isClosed || m_waiting)
            return false;
        QEventLoop waiting;
        m_waiting = &waiting;
        Tell(EngineReport::Message, origin, text.left(CClient::MOST_LETTERS), isQuestion);
        const bool isYes = waiting.exec() != 0;
        m_waiting = nullptr;
        if (m_isClosed)
            parent()->deleteLater();
        return isYes;
    }

    void OfferFile(QWebEngineDownloadRequest& file)
    {
        const bool isPageItself = file.url().matches(m_loadedUrl, QUrl::RemoveFragment);
        // All pages of the profile are told of each file. Once one has taken it, its state is another.
        if (file.state() != QWebEngineDownloadRequest::DownloadRequested)
            return;
        if (const int number = Ask(EngineReport::File, file.url(), file.suggestedFileName(), isPageItself).toInt())
            TakeFile(file, number);
    }

    CClient& m_client;
    const int m_number;
    const QUrl m_site;  // whose page was loaded first
    QUrl m_server;      // of the present page: a form can lead on to another one
    const bool m_isTrusted;
    CRequestGuard m_guard;
    QUrl m_loadedUrl;                 // where the page itself, not one of its frames, went last
    QEventLoop* m_waiting = nullptr;  // for the answer to a message; null: the page shows none
};

std::unique_ptr<QEvent> EventOf(const PageInput& input)
{
    if (input.type == QEvent::FocusIn || input.type == QEvent::FocusOut)
        return std::make_unique<QFocusEvent>(input.type, Qt::OtherFocusReason);
    if (input.type == QEvent::KeyPress || input.type == QEvent::KeyRelease)
        return std::make_unique<QKeyEvent>(input.type, input.number, input.modifiers, input.text);
    if (input.type == QEvent::Wheel)
        return std::make_unique<QWheelEvent>(input.point, input.point, QPoint(), QPoint(0, input.number), Qt::NoButton,
                                             input.modifiers, Qt::NoScrollPhase, false);
    if (input.type == QEvent::InputMethod) {
        auto event = std::make_unique<QInputMethodEvent>();
        event->setCommitString(input.text);
        return event;
    }
    auto event =
        std::make_unique<QMouseEvent>(input.type, input.point, input.point, input.button, input.held, input.modifiers);
    event->setTimestamp(input.time);
    return event;
}

// The engine calls focusNextPrevChild when Tab goes on from the page's last field, link or button.
struct CEngineView : QWebEngineView {
    bool focusNextPrevChild(bool) override
    {
        static_cast<CGuardedPage*>(page())->Tell(EngineReport::TabbedOut);
        return true;
    }
};

// A page, drawn off the screen. It loads one address, and then goes only where it leads by itself. It leaves its server
// only with the data of a form, and only if it is not trusted.
class CScriptPage : public QObject {
public:
    CScriptPage(CClient& client, int number, const QUrl& server, bool isTrusted)
        : m_page(new CGuardedPage(client, number, server, isTrusted, m_view))
    {
        m_picture.open(memfd_create("picture of a web page", MFD_CLOEXEC), QIODevice::ReadWrite | QIODevice::Unbuffered,
                       QFile::AutoCloseHandle);
        m_view->setAttribute(Qt::WA_DontShowOnScreen);
        m_view->setWindowFlag(Qt::FramelessWindowHint);  // a frame would shift the page's lists
        m_view->setContextMenuPolicy(Qt::NoContextMenu);
        m_view->installEventFilter(this);
        m_view->setPage(m_page);
        m_view->show();
        WatchCanvas();
        m_page->setBackgroundColor(Qt::transparent);  // the first pictures would be white, also in a dark theme
        connect(m_page, &QWebEnginePage::loadingChanged, this, &CScriptPage::OnLoadingChanged);
        connect(m_page, &QWebEnginePage::renderProcessTerminated, this, [this] { EndLoad("the page has crashed"); });
        connect(QGuiApplication::inputMethod(), &QInputMethod::cursorRectangleChanged, this, &CScriptPage::TellState);
        connect(m_page, &QWebEnginePage::selectionChanged, this, &CScriptPage::TellState);
    }

    ~CScriptPage() override
    {
        m_page->m_isClosed = true;
        m_view->hide();
        if (!m_page->Answer(false))
            m_view->deleteLater();
    }

    void Load(const QUrl& url, const PageHeaders& headers, const QByteArray& postData)
    {
        QWebEngineHttpRequest request(url);
        if (!postData.isNull()) {
            request.setMethod(QWebEngineHttpRequest::Post);
            request.setHeader("Content-Type", "application/x-www-form-urlencoded");
            request.setPostData(postData);
        }
        for (const auto& [name, value] : headers)
            request.setHeader(name, value);
        m_page->load(request);
    }

    void Serve(EngineCall call, QDataStream& values)
    {
        switch (call) {
        case EngineCall::Ask: return AnswerQuestion(std::get<0>(Read<int>(values)));
        case EngineCall::AskHtml:
            return m_page->runJavaScript(
                paperScript, QWebEngineScript::ApplicationWorld, [self = QPointer(this)](const QVariant& html) {
                    if (self)
                        self->m_page->Tell(EngineReport::Html, html.toString().left(CClient::MOST_LETTERS));
                });
        case EngineCall::Run: return m_page->runJavaScript(std::get<0>(Read<QString>(values)));
        case EngineCall::RunApart:
            return m_page->runJavaScript(std::get<0>(Read<QString>(values)), QWebEngineScript::ApplicationWorld);
        case EngineCall::Arrange: return Arrange(values);
        case EngineCall::SendInput: return SendInput(std::get<0>(Read<PageInput>(values)));
        case EngineCall::TakePicture: m_isPictureTaken = true; return TellPicture();
        case EngineCall::AnswerMessage: m_page->Answer(std::get<0>(Read<bool>(values))); return;
        default: return;  // ServeClient has served the others
        }
    }

private:
    void OnLoadingChanged(const QWebEngineLoadingInfo& info)
    {
        m_page->m_isLeaving = info.status() == QWebEngineLoadingInfo::LoadStartedStatus;
        OnChanged();  // the client draws a sign over a page that is leaving
        // A server tells with a refusal how to log in.
        if (info.status() == QWebEngineLoadingInfo::LoadSucceededStatus || info.errorCode() == statusUnauthorized) {
            EndLoad({});
        } else if (info.status() == QWebEngineLoadingInfo::LoadFailedStatus && info.errorCode() != errorAborted) {
            // Without Begun, the text about the failure would name the page before, and the way back leave it out.
            m_page->Tell(EngineReport::Begun, info.url(), m_page->history()->currentItemIndex(), m_page->m_isLink);
            EndLoad(info.errorCode() > 0 ? QString("HTTP status %1").arg(info.errorCode())
                                         : QString("%1 (%2)").arg(info.errorString()).arg(info.errorCode()),
                    info.errorCode());
        }
    }

    void EndLoad(const QString& failure, int number = 0)
    {
        TellState();
        m_page->Tell(EngineReport::LoadEnded, m_page->url(), failure, number);
    }

    // Answers unless a script keeps the page busy.
    void AnswerQuestion(int question)
    {
        const auto answer = [self = QPointer(this), question](const QVariant&) {
            if (self) {
                self->TellState();
                self->m_page->Tell(EngineReport::Answer, question);
            }
        };
        if (m_page->IsWaiting())
            answer({});
        else
            m_page->runJavaScript("", QWebEngineScript::ApplicationWorld, answer);
    }

    // TellState leaves out the page's address: it can have 2 MB, and the client would read them with each picture.
    void TellState()
    {
        // Without a title of the page's own, the engine gives its address.
        const QString title = m_page->title().contains(m_page->url().host()) ? QString() : m_page->title();
        QInputMethodQueryEvent caret(Qt::ImEnabled | Qt::ImCursorRectangle | Qt::ImHints);
        QCoreApplication::sendEvent(Canvas(), &caret);
        const bool takesText = m_page->m_place == "choice" || caret.value(Qt::ImEnabled).toBool()
                               || caret.value(Qt::ImHints).toInt() & Qt::ImhHiddenText;
        m_page->Tell(EngineReport::State, title, m_page->contentsSize().toSize(), m_page->history()->canGoBack(),
                     m_page->m_isLeaving, m_page->hasSelection(), Canvas()->cursor().shape(),
                     m_page->m_place == "button", takesText, caret.value(Qt::ImCursorRectangle).toRect());
    }

    // Called while the engine draws, when the picture can't be taken yet.
    void OnChanged()
    {
        if (!std::exchange(m_hasChanged, true))
            QMetaObject::invokeMethod(this, &CScriptPage::TellPicture, Qt::QueuedConnection);
    }

    // Tells the client of a new picture, once it has taken the last one: a window that is not in sight takes none.
    void TellPicture()
    {
        TellState();
        if (!m_isPictureTaken || !std::exchange(m_hasChanged, false))
            return;
        const QImage picture = TakePicture().convertToFormat(QImage::Format_ARGB32_Premultiplied);
        m_picture.seek(0);
        m_picture.write(reinterpret_cast<const char*>(picture.constBits()), picture.sizeInBytes());
        m_isPictureTaken = false;
        m_page->Tell(EngineReport::Picture, m_picture.handle(), picture.size(), picture.devicePixelRatio());
    }

    void Arrange(QDataStream& values)
    {
        const auto [size, ground, hasScrollBars] = Read<QSize, QColor, bool>(values);
        m_page->setBackgroundColor(ground);
        m_page->settings()->setAttribute(QWebEngineSettings::ShowScrollBars, hasScrollBars);
        m_view->resize(size);
        if (QWindow* window = m_view->windowHandle())
            window->resize(size);
    }

    QImage TakePicture()
    {
        m_isTakingPicture = true;
        QImage picture = m_canvas ? m_canvas->grabFramebuffer() : QImage();
        if (const QRect place = ListPlace(); !place.isEmpty() && !picture.isNull())
            QPainter(&picture).drawImage(place.topLeft(), m_list->grabFramebuffer());
        m_isTakingPicture = false;
        return picture;
    }

    void SendInput(const PageInput& input)
    {
        if (DoesListTake(input))
            return;
        const bool closesList = input.type == QEvent::MouseButtonPress || input.type == QEvent::FocusOut
                                || (input.type == QEvent::KeyPress && input.number == Qt::Key_Escape);
        if (m_list && closesList)
            m_list->hide();
        const std::unique_ptr<QEvent> event = EventOf(input);
        QCoreApplication::sendEvent(Canvas(), event.get());
        // The page's window is not on the screen, so the engine must be told directly that the page has the focus.
        if (input.type == QEvent::FocusIn && m_canvas) {
            for (QQuickItem* root : m_canvas->quickWindow()->contentItem()->childItems()) {
                for (QQuickItem* page : root->childItems())
                    QCoreApplication::sendEvent(page, event.get());
            }
        }
    }

    QWidget* Canvas() const { return m_canvas ? static_cast<QWidget*>(m_canvas) : m_view; }

    // Watches the window that the engine draws into. It is not on the screen and gets no paint events, but it is drawn
    // all the same.
    void WatchCanvas()
    {
        auto* const canvas = qobject_cast<QQuickWidget*>(m_view->focusProxy());
        if (!canvas || std::exchange(m_canvas, canvas) == canvas)
            return;
        ReportDrawing(*canvas);
    }

    void ReportDrawing(QQuickWidget& canvas)
    {
        canvas.installEventFilter(this);
        connect(canvas.quickWindow(), &QQuickWindow::afterRendering, this, [this] {
            if (!m_isTakingPicture)
                OnChanged();
        });
    }

    bool eventFilter(QObject* object, QEvent* event) override
    {
        const bool isListGone = object == m_list && event->type() == QEvent::Hide;
        if (event->type() == QEvent::CursorChange || isListGone)
            OnChanged();
        if (event->type() == QEvent::ChildAdded)
            QMetaObject::invokeMethod(this, &CScriptPage::WatchCanvas, Qt::QueuedConnection);
        if (event->type() == QEvent::ChildPolished)
            Tame(static_cast<QChildEvent*>(event)->child());
        return false;
    }

    // Returns where the page's open list or calendar is drawn in the page; empty: none is open. The engine places it on
    // the screen, so it may have to be moved. Of one that is larger than the page only a part shows.
    QRect ListPlace() const
    {
        if (!m_list || !m_list->isVisible())
            return {};
        const auto place = [](int at, int room) { return std::clamp(at, std::min(room, 0), std::max(room, 0)); };
        const QPoint at = m_list->pos() - m_view->pos();
        return {{place(at.x(), m_view->width() - m_list->width()), place(at.y(), m_view->height() - m_list->height())},
                m_list->size()};
    }

    // Hands the mouse to the open list, unless it was pressed beside it: a list can open over the pointer, and the
    // release would choose something.
    bool DoesListTake(const PageInput& input)
    {
        constexpr QEvent::Type ofMouse[] = {QEvent::MouseButtonPress, QEvent::MouseButtonRelease, QEvent::MouseMove,
                                            QEvent::Wheel};
        const QRect list = ListPlace();
        if (input.type == QEvent::MouseButtonPress || (input.type == QEvent::MouseMove && input.held == Qt::NoButton))
            m_isInList = list.contains(input.point);
        if (!m_isInList || list.isEmpty() || std::ranges::count(ofMouse, input.type) == 0)
            return false;
        if (input.type == QEvent::Wheel && list.height() > m_view->height())
            m_list->move(m_view->pos() + list.topLeft() + QPoint(0, input.number / 2));
        PageInput inList = input;
        inList.point -= list.topLeft();
        const std::unique_ptr<QEvent> event = EventOf(inList);
        QCoreApplication::sendEvent(m_list, event.get());
        return true;
    }

    // Tame gets the windows that the engine opens by itself. A list is shown by the page's picture. Others, such as a
    // colour field's dialog, are closed: nobody sees them, and the page takes no click meanwhile.
    void Tame(QObject* opened)
    {
        auto* const window = qobject_cast<QWidget*>(opened);
        if (!window || !window->isWindow())
            return;
        window->setAttribute(Qt::WA_DontShowOnScreen);
        if (auto* const list = qobject_cast<QQuickWidget*>(window)) {
            m_list = list;
            ReportDrawing(*list);
        } else {
            QMetaObject::invokeMethod(window, &QWidget::close, Qt::QueuedConnection);
        }
    }

    QWebEngineView* const m_view = new CEngineView;
    CGuardedPage* const m_page;
    // The child window that the engine draws into; each new process of the engine makes another one.
    QPointer<QQuickWidget> m_canvas;
    QFile m_picture;  // memory that the client can read
    bool m_isPictureTaken = true;
    bool m_hasChanged = false;
    bool m_isTakingPicture = false;
    QPointer<QQuickWidget> m_list;  // the page's open list or calendar
    bool m_isInList = false;        // true while the mouse belongs to it
};

}  // namespace

void PrepareEngine()
{
    // The pages' processes come from the engine's first one. "nice" gives it the lowest priority, or a page with many
    // busy workers would hold up the user's orders.
    qputenv("QTWEBENGINE_CHROMIUM_FLAGS",
            "--disable-gpu --no-unsandboxed-zygote --log-level=3 \"--zygote-cmd-prefix=nice -n 19\" "
                + qgetenv("QTWEBENGINE_CHROMIUM_FLAGS"));
    qputenv("QT_QUICK_BACKEND", "software");
    QLoggingCategory::setFilterRules("qt.webenginecontext*=false");  // long reports that no graphics card is used
    QCoreApplication::setAttribute(Qt::AA_ShareOpenGLContexts);
}

void ServeClient(CClient& client, int number, EngineCall call, QDataStream& values)
{
    static std::map<int, CScriptPage> pages;
    if (call == EngineCall::Load) {
        const auto [url, headers, postData, isTrusted] = Read<QUrl, PageHeaders, QByteArray, bool>(values);
        pages.try_emplace(number, client, number, url, isTrusted).first->second.Load(url, headers, postData);
    } else if (call == EngineCall::ClosePage) {
        pages.erase(number);
    } else if (call == EngineCall::SetClipboard) {
        const QSignalBlocker isNotCopied(QGuiApplication::clipboard());
        QGuiApplication::clipboard()->setText(std::get<0>(Read<QString>(values)));
    } else if (call == EngineCall::DropFile) {
        if (auto* const file = Profile().findChild<QWebEngineDownloadRequest*>(QString::number(number)))
            file->cancel();
    } else if (call == EngineCall::SetCookie) {
        std::apply(SetCookie, Read<QUrl, QByteArray>(values));
    } else if (call == EngineCall::SetStored) {
        s_stored = std::get<0>(Read<QString>(values));
    } else if (call == EngineCall::ForgetCookies) {
        Profile().cookieStore()->deleteAllCookies();
    } else if (const auto page = pages.find(number); page != pages.end()) {
        page->second.Serve(call, values);
    }
}

void ShowEmptyPage(std::function<void()> onShown)
{
    auto* const page = new QWebEnginePage(&Profile());
    QObject::connect(page, &QWebEnginePage::loadFinished, [page, onShown = std::move(onShown)](bool isLoaded) {
        if (!isLoaded)
            _exit(EXIT_FAILURE);
        page->deleteLater();
        onShown();
    });
    page->load(QUrl("about:blank"));
}

void WatchCookies(CClient& client)
{
    const QWebEngineCookieStore* const cookies = Profile().cookieStore();
    QObject::connect(cookies, &QWebEngineCookieStore::cookieAdded, [&client](const QNetworkCookie& cookie) {
        client.Tell(0, EngineReport::Cookie, cookie.toRawForm());
    });
    QObject::connect(cookies, &QWebEngineCookieStore::cookieRemoved, [&client](QNetworkCookie cookie) {
        cookie.setExpirationDate(QDateTime::fromSecsSinceEpoch(0));
        client.Tell(0, EngineReport::Cookie, cookie.toRawForm());
    });
}

void WatchFiles(CClient& client)
{
    QObject::connect(&Profile(), &QWebEngineProfile::downloadRequested, [&client](QWebEngineDownloadRequest* file) {
        const auto tellOfIt = [&client, file] {
            client.Tell(file->objectName().toInt(), EngineReport::FileGrows, PercentOf(*file));
        };
        QObject::connect(file, &QWebEngineDownloadRequest::receivedBytesChanged, tellOfIt);
        QObject::connect(file, &QWebEngineDownloadRequest::stateChanged, tellOfIt);
        // Ends the file when the disk gets full, whoever fills it: with a full disk no order leaves. Queued, since the
        // engine is still busy with the file.
        const auto spareDisk = [file] {
            if (constexpr qint64 reserve = 256 << 20; FreeBytes() < reserve)
                file->cancel();
        };
        QObject::connect(file, &QWebEngineDownloadRequest::receivedBytesChanged, file, spareDisk, Qt::QueuedConnection);
    });
}
