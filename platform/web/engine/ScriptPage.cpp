#include "platform/web/engine/ScriptPage.h"

#include "platform/web/WebFile.h"
#include "platform/web/engine/PageScripts.h"

#include <QBuffer>
#include <QCache>
#include <QClipboard>
#include <QDir>
#include <QGuiApplication>
#include <QKeyEvent>
#include <QLoggingCategory>
#include <QPainter>
#include <QPdfDocument>
#include <QPointer>
#include <QQmlComponent>
#include <QQmlEngine>
#include <QQuickItem>
#include <QQuickRenderControl>
#include <QQuickRenderTarget>
#include <QQuickWebEngineProfile>
#include <QQuickWindow>
#include <QScreen>
#include <QTextCharFormat>
#include <QTimer>
#include <QUuid>
#include <QWebEngineCookieStore>
#include <QWebEngineDownloadRequest>
#include <QWebEngineHistory>
#include <QWebEngineLoadingInfo>
#include <QWebEngineNavigationRequest>
#include <QWebEngineNewWindowRequest>
#include <QWebEngineScript>
#include <QWebEngineUrlRequestInterceptor>
#include <csignal>
#include <sys/mman.h>
#include <thread>

namespace {

// The engine's view answers each question of its page later: other pages go on meanwhile.
constexpr const char* viewSource = R"(
import QtQuick
import QtWebEngine
WebEngineView {
    id: view
    required property QtObject page
    readonly property bool hasSelection: action(WebEngineView.Copy).enabled

    // Before each load, since a frame of another server can take them from its page: the next one would load for ever.
    function insertScripts() { userScripts.clear(); userScripts.insert(page.MakeScripts()); }
    Component.onCompleted: insertScripts()
    settings.errorPageEnabled: false
    settings.pluginsEnabled: true  // for the viewer of PDFs
    settings.autoLoadIconsForPage: false
    settings.webGLEnabled: false
    settings.javascriptCanOpenWindows: false  // but for a click. Otherwise a page would take a refused window for open
    settings.allowWindowActivationFromJavaScript: true  // see OnFocused
    settings.printElementBackgrounds: false  // and all texts are dark
    settings.unknownUrlSchemePolicy: WebEngineSettings.AllowAllUnknownUrlSchemes  // MayGo refuses them

    onLoadingChanged: load => {
        if (load.status == WebEngineView.LoadStartedStatus)
            insertScripts();
        page.OnLoading(load.status, load.url, load.errorCode, load.errorString);
    }
    onNavigationRequested: request => {
        settings.pdfViewerEnabled = !request.isMainFrame;  // a PDF on its own is offered as a file
        if (!page.MayGo(request.url, request.navigationType, request.isMainFrame)) {
            request.reject();
            page.CloseIfEmpty();
        }
    }
    onNewWindowRequested: request => page.OnNewWindow(request)
    onWindowCloseRequested: page.Close()
    onActiveFocusChanged: if (activeFocus) page.OnFocused()
    onRenderProcessTerminated: page.OnPageEnded()
    onPrintRequested: page.Print()
    onUrlChanged: page.TellAddress()
    onHasSelectionChanged: page.TellState()
    onJavaScriptConsoleMessage: (level, text) => page.OnNotice(text)
    onFeaturePermissionRequested: (origin, feature) => grantFeaturePermission(origin, feature, false)
    onContextMenuRequested: request => request.accepted = true
    onTooltipRequested: request => request.accepted = true
    onJavaScriptDialogRequested: request => { request.accepted = true; page.OnDialog(request); }
    onFileDialogRequested: request => { request.accepted = true; page.OnDialog(request); }
    // A page can't be given a password, a certificate or a colour. Without a refusal it would wait for ever.
    onAuthenticationDialogRequested: request => { request.accepted = true; request.dialogReject(); }
    onSelectClientCertificate: request => request.selectNone()
    onColorDialogRequested: request => { request.accepted = true; request.dialogReject(); }
    Connections {
        target: view.profile
        function onDownloadRequested(file) { view.page.OnFile(file); }
    }

    // With a function in place of the file's name, the engine would end when the page goes before it is printed.
    property bool isPrinting: false
    function makePaper() {
        if (!isPrinting)  // a second wish would fail at once
            printToPdf("paper of " + view, WebEngineView.A4);
        isPrinting = true;
    }
    onPdfPrintingFinished: name => { isPrinting && page ? page.OnPaper(name) : isPrinting = false }
    function discard() { visible = false; lifecycleState = WebEngineView.LifecycleState.Discarded; }
    function requestClose() { triggerWebAction(WebEngineView.RequestClose); }
    function run(script, world) { runJavaScript(script, world, () => page.OnAnswer()); }
}
)";

bool IsSameServer(const QUrl& one, const QUrl& other)
{
    const auto port = [](const QUrl& url) { return url.port(url.scheme() == "https" ? 443 : 80); };
    return one.scheme() == other.scheme() && one.host() == other.host() && port(one) == port(other);
}

QIODevice* s_client = nullptr;  // takes what the client is told
bool s_isStarted = false;       // true once a page has begun
bool s_isTrusted = false;       // true for the process of the trusted pages, which have the session's cookies

// Blocks requests for files, and for other ports of a trusted server, which would get its cookies. Adds headers.
struct CRequestGuard : QWebEngineUrlRequestInterceptor {
    // KeyOf tells requests of different pages apart: a stranger's must not change what is known of a bank's answer.
    static auto KeyOf(const QUrl& url, const QString& page) { return qHash(page + url.toString(QUrl::RemoveFragment)); }
    bool IsAnswer(const QUrl& url) const { return m_allPosts.value(KeyOf(url, url.host())); }
    bool IsOwnAnswer(const QUrl& url, const QUrl& page) const { return m_posts.value(KeyOf(url, page.host())); }
    // Thousands of files a second, or frames that go on and on, would hold up all other pages, and for long after.
    bool IsTooMuch(const QString& asker, int most)
    {
        if (const std::time_t now = std::time(nullptr); std::exchange(m_second, now) != now)
            m_countOfSecond.clear();
        return ++m_countOfSecond[asker] > most;
    }
    void interceptRequest(QWebEngineUrlRequestInfo& request) override
    {
        const bool isPart = request.resourceType() != QWebEngineUrlRequestInfo::ResourceTypeMainFrame;
        const QUrl url = request.requestUrl();
        const QString page = (isPart ? request.firstPartyUrl() : url).host(), asker = request.initiator().host();
        const bool isFrame = request.resourceType() == QWebEngineUrlRequestInfo::ResourceTypeSubFrame;
        const auto isOfHost = [&](const QUrl& server) { return server.host() == url.host(); };
        const auto isOfServer = [&](const QUrl& server) { return IsSameServer(server, url); };
        // Each site in a page has a count of its own: an advertisement's must not cost the page a payment.
        if ((isPart && !isFrame && (IsTooMuch(page + '/' + asker, 1000) || (asker != page && IsTooMuch(page, 2000))))
            || url.isLocalFile()
            || (isPart && std::ranges::any_of(m_trusted, isOfHost) && std::ranges::none_of(m_trusted, isOfServer)))
            return request.block(true);
        const bool isPost = request.requestMethod() == "POST";
        if (!isPart || (asker == page && !isFrame))  // a worker of the site can ask for a page in its place
            m_allPosts[KeyOf(url, page)] = isPost;
        if (!isPart || isFrame) {
            m_posts[KeyOf(url, page)] = isPost;
            m_askers.insert(KeyOf(url, {}), new QUrl(request.initiator()));
        }
        // The script that sends data is never told to which other server the answer leads.
        if (const auto sent = m_sentOn.find(request.firstPartyUrl());
            sent != m_sentOn.end() && request.resourceType() == QWebEngineUrlRequestInfo::ResourceTypeXhr
            && !isOfServer(sent.key())) {
            *sent = url;
            request.block(true);
        }
        for (const QByteArray& line : m_headers.value(url).split('\n')) {
            if (const qsizetype colon = line.indexOf(':'); colon > 0)
                request.setHttpHeader(line.left(colon), line.mid(colon + 1).trimmed());
        }
    }

    std::time_t m_second = 0;
    QHash<QString, int> m_countOfSecond;           // see IsTooMuch
    QSet<QUrl> m_trusted;                          // the servers of this process, if it is that of the trusted pages
    QMap<QUrl, QByteArray> m_headers;              // of the addresses that the client has loaded: lines "Name: value"
    QCache<std::size_t, QUrl> m_askers{50'000};    // by KeyOf a page or file: whose page has asked for it last
    QHash<std::size_t, bool> m_allPosts, m_posts;  // by KeyOf: did it get data last? Also from scripts, or as a page
    QMap<QUrl, QUrl> m_sentOn;  // by an address that gets the client's data: the other server's to which that leads
};

CRequestGuard* const s_guard = new CRequestGuard;
QQuickWebEngineProfile* s_profile = nullptr;  // what the pages of this process share: cookies and other data

int PercentOf(const QWebEngineDownloadRequest& file)
{
    if (file.state() != QWebEngineDownloadRequest::DownloadInProgress)
        return file.state() == QWebEngineDownloadRequest::DownloadCompleted ? CWebFile::COMPLETE : CWebFile::FAILED;
    return file.totalBytes() > 0 ? static_cast<int>((CWebFile::COMPLETE - 1) * file.receivedBytes() / file.totalBytes())
                                 : 0;
}

// Lets a file come into the folder that the client has made, and tells the client how much of it has come.
void TakeFile(QWebEngineDownloadRequest& file, int number)
{
    file.setObjectName(QString::number(number));
    file.setDownloadDirectory(QDir::currentPath());
    file.setDownloadFileName(file.objectName());
    const auto follow = [&file, number] {
        constexpr std::uintmax_t reserve = 512 << 20;
        WriteMessage(*s_client, number, EngineReport::FileGrows, PercentOf(file));
        // Ends the file when the disk gets full, whoever fills it: no order would leave. Queued, as the engine is busy.
        if (std::error_code failure; std::filesystem::space(".", failure).available < reserve)
            QMetaObject::invokeMethod(&file, &QWebEngineDownloadRequest::cancel, Qt::QueuedConnection);
    };
    QObject::connect(&file, &QWebEngineDownloadRequest::receivedBytesChanged, follow);
    QObject::connect(&file, &QWebEngineDownloadRequest::stateChanged, follow);
    file.accept();
}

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
        // Without a format the engine marks unfinished text yellow, and in a dark page nobody can read it.
        QTextCharFormat underlined;
        underlined.setUnderlineColor(Qt::transparent);  // the engine then takes the colour of the text
        underlined.setBackground(Qt::transparent);
        const int length = static_cast<int>(input.text.size());
        return std::make_unique<QInputMethodEvent>(
            input.text, QList<QInputMethodEvent::Attribute>{{QInputMethodEvent::Cursor, input.number, 1, {}},
                                                            {QInputMethodEvent::TextFormat, 0, length, underlined}});
    }
    auto event =
        std::make_unique<QMouseEvent>(input.type, input.point, input.point, input.button, input.held, input.modifiers);
    event->setTimestamp(input.time);
    return event;
}

// Draws a PDF's sheets as JPG pictures. None if they are too many or too large: nobody would see that some are missing.
QByteArrayList DrawSheets(const QString& pdfName)
{
    constexpr int mostSheets = 100, mostDots = 4999, quality = 95;
    constexpr qsizetype mostBytes = 200 << 20;  // the client would end this process at 256 MB
    constexpr double dots = DOTS / 0.75;        // for each point
    QPdfDocument paper;
    paper.load(pdfName);
    QFile::remove(pdfName);
    QByteArrayList sheets;
    qsizetype bytes = 0;
    for (int number = 0; number < paper.pageCount() && paper.pageCount() <= mostSheets; ++number) {
        const QSize full = (paper.pagePointSize(number) * dots).toSize();
        QImage sheet(full.scaled(full.boundedTo({mostDots, mostDots}), Qt::KeepAspectRatio), QImage::Format_RGB32);
        sheet.fill(Qt::white);
        QPainter(&sheet).drawImage(0, 0, paper.render(number, sheet.size()));
        QBuffer picture;
        sheet.save(&picture, "JPG", quality);
        sheets << picture.data();
        if ((bytes += picture.size()) > mostBytes)
            return {};
    }
    return sheets;
}

// A page, drawn off the screen. A trusted one never leaves its server; others come there only with a form's data.
class CScriptPage : public QObject {
    Q_OBJECT
public:
    explicit CScriptPage(CScriptPage* opener = nullptr)
        : QObject(s_profile)
        , m_opener(opener)
    {
        if (!m_memory.open(memfd_create("picture of a web page", MFD_CLOEXEC), QIODevice::ReadWrite,
                           QFile::AutoCloseHandle))
            _exit(EXIT_FAILURE);
        // Tab goes on from the page's last field, link or button to this item.
        m_behind.setActiveFocusOnTab(true);
        MakeView();
        connect(&m_control, &QQuickRenderControl::renderRequested, this, &CScriptPage::OnChanged);
        connect(&m_control, &QQuickRenderControl::sceneChanged, this, &CScriptPage::OnChanged);
        connect(QGuiApplication::inputMethod(), &QInputMethod::cursorRectangleChanged, this, &CScriptPage::TellState);
        m_window.installEventFilter(this);
        m_behind.installEventFilter(this);
        m_patience.setSingleShot(true);
        m_patience.callOnTimeout(this, &CScriptPage::OnPatienceEnded);
    }

    ~CScriptPage() override
    {
        Answer(m_message, false);  // other pages of its process would wait for ever
        // The engine's view of a window also needs that of the page that has opened it, though without its page.
        if (const auto view = std::exchange(m_item, nullptr); view.use_count() > 1)
            QMetaObject::invokeMethod(view.get(), "discard");
    }

    void Load(int number, const QUrl& url, const QByteArray& headers, const QByteArray& postData,
              const QUrl& trustedServer)
    {
        m_number = number;
        if (m_cover && (url.isEmpty() || m_cover->Shows(url)))
            return m_cover->Load(number, url, headers, postData, trustedServer);
        m_cover.reset();
        m_isPictureTaken = true;  // the client hears no more of what was told under the number before
        m_isOwnStep = false;
        if (AsksToStay() && (url.isEmpty() ? IsLeft() : Shows(url)))  // a second F5 or step back is no answer
            return OnDialog(std::exchange(m_message, nullptr));
        if (url.isEmpty())
            return GoBack();
        if (m_opener)  // the way back still leads to it. What its page has written can't be loaded again, and stays.
            return GetUrl().host().isEmpty() ? Stay() : void(m_item->setProperty("url", url));
        if (s_isTrusted)
            s_guard->m_trusted << trustedServer;
        s_guard->m_headers[url] = headers;
        m_trustedServer = trustedServer;
        m_postData = postData;
        LeaveFor(url);
        // Another place of the same page is no load for the engine, and the client would wait for ever.
        const bool isPlace = url != GetUrl() && url.matches(GetUrl(), QUrl::RemoveFragment);
        const bool hasEnded = GetProcess() == 0 && !m_servers.isEmpty();  // its view can miss the next page's scripts
        isPlace || hasEnded || m_item->property("isPrinting").toBool() ? void(LoadAgain()) : LoadAwaited();
    }

    void Serve(EngineCall call, QDataStream& values)
    {
        if (m_cover)
            return m_cover->Serve(call, values);
        switch (call) {
        case EngineCall::Ask: {
            // The page answers with its next picture: behind an old one the user would press again.
            const QString sign = QString("console.log('%1Answers %2')").arg(s_key).arg(std::get<0>(Read<int>(values)));
            return Run(m_isPictureTaken ? "requestAnimationFrame(() => " + sign + ")" : sign);
        }
        case EngineCall::AskPaper:  // a page that waits for the user can't be printed
            m_click = ++s_lastClick;
            return m_message ? TellPaper({}) : Run("navigation.dispatchEvent(new CustomEvent('print'))");
        case EngineCall::Run: return Run(std::get<0>(Read<QString>(values)), QWebEngineScript::MainWorld);
        case EngineCall::RunApart: return Run(std::get<0>(Read<QString>(values)));
        case EngineCall::Arrange: return Arrange(Read<QSize, QColor, bool>(values));
        case EngineCall::SendInput: return SendInput(std::get<0>(Read<PageInput>(values)));
        case EngineCall::TakePicture: m_isPictureTaken = true; return Draw();
        case EngineCall::AnswerCall:
            Answer(m_call, true, std::get<0>(Read<QString>(values)));
            for (const PageInput& input : std::exchange(m_heldInput, {}))
                SendInput(input);
            return;
        case EngineCall::AnswerMessage: {
            const auto [isYes, text] = Read<bool, QString>(values);
            const bool isStaying = !isYes && AsksToStay();
            m_mayAskToStay = !isYes || !AsksToStay();
            // isPress: 是 allows a page as much as a press, but no advertisement: it would open a bank's false log-in.
            const bool isPress =
                isYes && m_message && IsSameServer(m_message->property("securityOrigin").toUrl(), m_loadedUrl);
            if (isPress)
                m_click = ++s_lastClick;
            Settings().setProperty("javascriptCanOpenWindows", isPress);  // the engine forgets a press after 5 s
            Answer(m_message, isYes, text);
            Run("");  // once the script has ended that has asked, OnAnswer takes this back
            return isStaying ? (m_awaitedStep.reset(), Stay()) : void();  // as if the user had never wanted to leave
        }
        default: return;  // ServeClient has served the others
        }
    }

    // Called by the view, see viewSource.
    Q_INVOKABLE QList<QWebEngineScript> MakeScripts() const
    {
        const auto script = [](const QString& source, quint32 world) {
            QWebEngineScript made;
            made.setSourceCode(source);
            made.setInjectionPoint(QWebEngineScript::DocumentCreation);
            made.setWorldId(world);
            made.setRunsOnSubFrames(true);
            return made;
        };
        // The console, since prompt() loses what is typed meanwhile. The mark: most pages get each script twice.
        const QString telling = "if (!document.tells) { document.tells = true;"
                                "var tell = (name, text = '') => console.log('%1' + name + ' ' + text),"
                                "ask = name => prompt('%1' + name), pdfLink = '%4'; %2 %3 }";
        return {script(telling.arg(s_key, placeScript, s_isTrusted ? eventLinkScript : "", qgetenv(PDF_LINK)),
                       QWebEngineScript::ApplicationWorld),
                script(QString(pageScript).arg(QGuiApplication::primaryScreen()->size().height())
                           + (s_isTrusted ? bridgeScript : ""),
                       QWebEngineScript::MainWorld)};
    }
    Q_INVOKABLE void OnLoading(int status, const QUrl& url, int errorCode, const QString& errorText)
    {
        const bool hasSucceeded = status == QWebEngineLoadingInfo::LoadSucceededStatus;
        // What has come of a page whose end is missing may be a payment's only receipt.
        const bool isCutOff = !m_isLeaving && errorCode < 0;
        // When another page has been chosen before one is complete, the engine tells only of the first one's end.
        m_lacksEnd = hasSucceeded && m_isLeaving && !m_loadedUrl.host().isEmpty() && m_postData.isNull();
        m_isLeaving = m_lacksEnd || status == QWebEngineLoadingInfo::LoadStartedStatus;
        // Of a load that another page has ended, Qt 6.8 tells only this, and nothing more of the page in its place.
        m_lacksEnd |= status == QWebEngineLoadingInfo::LoadStoppedStatus;
        TellState();  // the client draws a sign over a page that is leaving
        // The client's load has ended with the page that is left. One in a process of its own goes on by itself.
        if (!m_isLeaving && GetProcess() == 0 && std::exchange(m_isEnded, false))
            return void(LoadAgain());
        if (m_lacksEnd)
            return;
        if (hasSucceeded && !m_postData.isNull()) {
            s_guard->m_sentOn[m_awaited].clear();
            return Run(QString(postScript).arg(std::exchange(m_postData, {}).toBase64()));
        }
        // What another server says with a refusal is a page as well: how to log in, or why nothing was paid.
        const bool isComplete = hasSucceeded || isCutOff || (errorCode > 0 && !s_isTrusted);
        if (isComplete && m_awaited.host().isEmpty()) {  // otherwise it is the page that is left
            EndLoad();
            if (!hasSucceeded)
                Run(QString("document.body?.firstChild || tell('PageIsEmpty', %1)").arg(errorCode));
        } else if (errorCode < 0 && m_awaitedStep && !m_isForm && s_guard->IsAnswer(url)) {
            m_isOwnStep ? Stay() : GoFurther();  // to the form: only sending it again would bring its answer back
        } else if (!isComplete && errorCode != 0) {
            // Without an error a script has written the page, or its process has ended, see OnPageEnded.
            const QString failure = errorCode > 0 ? QString("HTTP status %1").arg(errorCode)
                                                  : QString("%1 (%2)").arg(errorText).arg(errorCode);
            if (errorCode < 0 && m_awaited.isEmpty() && !s_isTrusted) {  // the page before still stands there
                Tell(EngineReport::WayFailed, url, failure, errorCode, m_isForm);
                return CloseIfEmpty();
            }
            // Without Begun, the text about the failure would name the page before, and the way back leave it out.
            Begin(url);
            EndLoad(failure, errorCode);
        }
    }
    Q_INVOKABLE bool MayGo(const QUrl& url, int type, bool isMainFrame)
    {
        using Request = QWebEngineNavigationRequest;
        // The engine would hand an address with a scheme that it does not know to the desktop.
        if (url.scheme() == "mailto" && TakeClick())
            Tell(EngineReport::Link, url);
        if (!QStringList{"http", "https", "about", "data", "blob"}.contains(url.scheme()))
            return isMainFrame && IsLeft() && LoadAgain();
        // A frame says itself that its server doesn't answer. The page would do so, too, but it stays: see OnLoading.
        Settings().setProperty("errorPageEnabled", !isMainFrame && !m_isLeaving);
        const bool isForm = type == Request::FormSubmittedNavigation, isStep = type == Request::BackForwardNavigation;
        const int step = History().currentItemIndex();  // to which a step leads
        // A frame's step in a page that has taken another one's place looks like a redirection.
        const bool isClients = (isStep || (!isMainFrame && type == Request::RedirectNavigation)) && !m_awaited.isEmpty()
                               && m_awaitedStep == step;
        if (isMainFrame && !isClients && type != Request::RedirectNavigation && type != Request::TypedNavigation) {
            if (IsLeft())
                return LoadAgain();
            m_awaited = isStep ? url : QUrl();
        }
        // A step of the page's own is like the client's: no payment may be sent again after it.
        if (isStep && !isClients && (isMainFrame || m_awaited.isEmpty())) {
            m_isOwnStep = true;
            m_awaitedStep = step;
            m_isPressed = false;
        }
        const std::pair form(GetUrl(), url.adjusted(QUrl::RemoveQuery));
        const bool isSentAgain = isForm && m_awaitedStep && !m_isPressed && m_sentForms.contains(form);
        if (isForm && m_isPressed)
            m_sentForms.insert(form);
        if (!isMainFrame) {
            if (isClients)
                m_awaited.clear();  // the page stays
            // The engine doesn't tell that it hasn't kept a form's answer, which would otherwise come at once.
            if (isClients && s_guard->IsOwnAnswer(url, GetUrl()))
                QTimer::singleShot(std::chrono::seconds(1), this, [this, step] {
                    const bool hasCome = m_isPressed || History().currentItemIndex() == step;
                    if (m_awaited.isEmpty() && m_awaitedStep == step && !hasCome)
                        GoFurther();
                });
            m_servers << url.adjusted(QUrl::RemovePath | QUrl::RemoveQuery | QUrl::RemoveFragment);
            // A page's worker can ask for it in the frame's place.
            s_guard->m_askers.insert(CRequestGuard::KeyOf(url, {}), new QUrl(GetUrl().resolved(QUrl("/"))));
            return !isSentAgain && !s_guard->IsTooMuch(QString("%1/%2").arg(GetUrl().host()).arg(type), 100);
        }
        if (type == Request::TypedNavigation) {  // by this program
            m_loadedUrl = url;
            m_isLeaving = true;
            m_isForm = m_isLink = false;
            m_isOther = url != History().currentItem().url();
            return true;
        }
        if (url.host().isEmpty()) {  // "about:blank", or data of the page itself or of the one that has opened it
            m_loadedUrl = url;
            return m_opener || (url.scheme() != "about" && !IsLeft());
        }
        // Pages that went on by themselves may also lie ahead of one to which the user has returned.
        if (isStep && step > m_step)
            return m_awaited.clear(), false;
        // After a step back a card's frame would send its result again, which the engine doesn't call a form.
        if (type == Request::LinkClickedNavigation && m_awaitedStep && !m_isPressed && !m_isOwnWay)
            return false;
        if (isSentAgain || (isStep && m_passages.contains(step)))
            return GoFurther(), false;
        const bool isToTrusted = IsSameServer(url, m_trustedServer);
        if (type == Request::LinkClickedNavigation && (isToTrusted || s_isTrusted) && TakeClick())
            return Tell(EngineReport::Link, url), false;
        // The data of a form can't be handed to the client.
        if (isToTrusted ? !s_isTrusted && !isForm && !isStep : s_isTrusted)
            return Tell(EngineReport::SentElsewhere, url), false;
        m_isForm = isForm || (m_isForm && m_isLeaving && type == Request::RedirectNavigation);  // sent on by a server
        m_loadedUrl = url;
        m_isLeaving = true;
        // A server can send a form on to an address for its result, which can be opened again like a link's.
        m_isLink = m_isPressed && m_awaited.isEmpty() && !isForm && url != GetUrl();
        return true;
    }
    Q_INVOKABLE void OnNewWindow(QWebEngineNewWindowRequest* request)
    {
        if (IsLeft() || m_cover)
            return;
        m_cover = std::make_unique<CScriptPage>(this);
        m_cover->m_isShown = true;  // still white, so that nobody presses anything in this page
        // The engine ends when a page writes into an empty window without settings, and these need a page.
        m_cover->Run("");
        QMetaObject::invokeMethod(m_cover->m_item.get(), "acceptAsNewWindow",
                                  Q_ARG(QWebEngineNewWindowRequest*, request));
        m_cover->Arrange(m_look);
        m_item->setFocus(false);
        Stay();  // the client hears it when it sees this page again
    }
    // The engine focuses the target of a window's form or link. Behind the window the user would miss what he has paid.
    Q_INVOKABLE void OnFocused()
    {
        CScriptPage* top = this;
        for (; top->m_cover; top = top->m_cover.get()) {
            if (!m_opener)
                QMetaObject::invokeMethod(top->m_cover->m_item.get(), "requestClose");
        }
        if (!m_opener || !m_cover)
            return;
        // The windows over another window stay, but below it: something may have been typed there.
        const auto untold = std::exchange(m_cover->m_untold, std::exchange(m_untold, {}));
        m_cover->m_opener = m_opener;
        std::swap(m_opener->m_cover, m_cover);
        m_opener = top;
        top->m_cover = std::move(m_cover);
        top->m_item->setFocus(false);
        top->Stay();
        Return(top->m_look, untold);
    }
    // Closes a window, and shows the page below as it has been left.
    Q_INVOKABLE void Close()
    {
        if (!m_opener)
            return;
        if (m_item->property("isPrinting").toBool() || (m_frame && m_frame->m_isFrameOf))
            return void(m_isClosing = true);
        CScriptPage& opener = *std::exchange(m_opener, nullptr);
        opener.m_cover.release()->deleteLater();  // the engine may still be busy with it
        opener.m_cover = std::move(m_cover);
        if (opener.m_cover) {
            opener.m_cover->m_opener = &opener;
            opener.m_cover->m_untold = std::move(m_untold);
            return;
        }
        opener.Return(m_look, m_untold);
        if (QObject* const question = std::exchange(m_message ? m_message : opener.m_message, {}))  // of a page below
            opener.OnDialog(question);
    }
    // Closes a window that was only for a file, or for a link that the client follows.
    Q_INVOKABLE void CloseIfEmpty()
    {
        if (m_servers.isEmpty() || m_servers.contains(QUrl("about:blank")))
            Close();
    }
    Q_INVOKABLE void OnPageEnded()
    {
        if (!s_isStarted)  // no page can be shown here
            _exit(EXIT_FAILURE);
        if (!m_isEnded || m_awaited.isEmpty())
            EndLoad("the page has crashed");
    }
    // Called also by windows that another page has only written, which have no scripts of ours.
    Q_INVOKABLE bool Print() { return TakePrint() && QMetaObject::invokeMethod(m_item.get(), "makePaper"); }
    // Gives the client pictures: a stranger's PDF could harm it. In this thread large ones would hold up all pages.
    Q_INVOKABLE void OnPaper(const QString& pdfName)
    {
        std::thread([page = QPointer(this), view = QPointer(m_item.get()), pdfName] {
            const QByteArrayList sheets = DrawSheets(pdfName);
            QMetaObject::invokeMethod(qApp, [page, view, sheets] {
                if (view && view->property("isPrinting").toBool() && view->setProperty("isPrinting", false) && page)
                    page->TellPaper(sheets);
            });
        }).detach();
    }
    Q_INVOKABLE void OnDialog(QObject* request)
    {
        const QString text = request->property("message").toString();
        const QUrl origin = request->property("securityOrigin").toUrl();
        const QVariant number = request->property("type");
        const bool isReload = text.startsWith(s_key + "Reloads ");
        const int type = isReload ? SendAgain : number.isValid() ? number.toInt() : ChooseFile;
        QQmlEngine::setObjectOwnership(request, QQmlEngine::CppOwnership);  // it may be answered later
        const QUrl url(text.mid(text.indexOf(' ') + 1));
        const bool sendsAgain = isReload && (url == GetUrl() ? m_isAnswer : s_guard->IsOwnAnswer(url, GetUrl()));
        if (QPointer own = request; text.startsWith(s_key) && !sendsAgain)
            return Answer(own, text == s_key || isReload || m_pdfs > 0 || Print(), m_pdfs > 0 ? "text" : "");
        m_hasAsked = true;
        // A window of the same process waits with this page, and asks at once. Another site's would seem to ask itself.
        if (m_cover && m_cover->GetProcess() == GetProcess())
            return m_cover->OnDialog(request);
        const QString proposal = request->property(type == ChooseFile ? "mode" : "defaultText").toString();
        if (type == Prompt && s_isTrusted)
            return OnCall(request, origin, text, proposal);
        Answer(m_message, false);
        m_message = request;
        if (m_cover && type != Alert)  // Close asks it. But a shop may close a payment's window only after its alert()
            return;
        // Without a click the dialog for files would take the keys of an order.
        if (type == BeforeUnload ? !m_mayAskToStay : IsLeft() || (type == ChooseFile && !TakeClick()))
            return Answer(m_message, type == BeforeUnload);
        Tell(EngineReport::Message, type, origin, text.left(MOST_LETTERS), proposal.left(MOST_LETTERS));
        m_cover ? Answer(m_message, true) : void();
    }
    // Handles what the engine's own scripts tell.
    Q_INVOKABLE void OnNotice(const QString& text)
    {
        // The engine's own text about a failure, which comes after frames: as a page it would end OnLoading's warning.
        if (!text.startsWith(s_key) || text.endsWith("chrome-error://chromewebdata/"))
            return;
        const int space = text.indexOf(' ');
        const QString name = text.mid(s_key.size(), space - s_key.size()), value = text.mid(space + 1);
        if (name == "PageReloads" && IsLeft() && (m_awaitedStep || m_isOther)) {
            // The page that is left has loaded itself again, and so ended the client's load. MayGo saw a redirection.
            LoadAgain();
        } else if ((name == "PageBegins" || name == "PageReloads") && m_postData.isNull()) {
            m_isLeaving = m_isAtList = false;
            Begin(QUrl(value));
        } else if (name == "OpenersFrameLeaves" && m_opener) {
            m_opener->OnNotice(s_key + "FrameLeaves " + value);
        } else if (name == "FrameLeaves" || name == "FrameBegins") {
            // Other frames, with rates or advertisements, may load again before the answer comes.
            if (name == "FrameLeaves")
                m_leavingFrame = value;
            if (value == m_leavingFrame)
                m_isFrameLeaving = m_isPressed && name == "FrameLeaves";
            if (const int step = History().currentItemIndex(); step > m_step)
                m_passages.remove(step);
        } else if (name == "PageGoes") {
            m_isOwnWay = true;
        } else if (name == "PageIsOf" && GetUrl().host().isEmpty() && !m_isForm) {
            // A written page goes by the address of the page that has written it, or else by its server's.
            m_loadedUrl = m_opener && IsSameServer(value, m_opener->GetUrl()) ? m_opener->GetUrl() : QUrl(value);
            Tell(EngineReport::Moved, m_loadedUrl);
        } else if (name == "Answers") {
            Tell(EngineReport::Answer, value.toInt());
        } else if (name == "PageShows" || name == "PageIsEmpty") {
            m_isShown = true;
            OnChanged();
            if (name == "PageIsEmpty")  // white, and the user would take a payment for lost
                Tell(EngineReport::WayFailed, GetUrl(), "error " + value, value.toInt(), m_isAnswer);
        } else if (name == "PageIsComplete" && std::exchange(m_lacksEnd, false)) {
            EndLoad();
        } else if (name == "TextPrints" && TakePrint()) {
            m_frame = std::make_unique<CScriptPage>();
            m_frame->m_isFrameOf = this;
            m_frame->m_item->setProperty("url", QUrl(value));
        } else if (name == "FrameHasPdf") {
            m_pdfs = std::max(m_pdfs + value.toInt(), 0);  // the page before may tell late that its own are gone
        } else if (name == "MouseIsAtPdf") {
            m_isAtPdf = !value.isEmpty();
        } else if (name == "Turns") {
            QCoreApplication::sendEvent(&m_window, EventOf(m_wheel).get());
        } else if (name == "FrameMarks") {
            m_isFrameMarked = !value.isEmpty();
        } else if (name == "MakesFile") {
            m_makesFile = true;
        } else if (name == "UserIsAt") {
            m_isAtList = !value.isEmpty();
        } else if (name == "UserActs") {
            m_isPressed |= m_click > 0;  // 0: a busy page has only now heard of a press before the client's load
            s_lastUses.With([this](auto& uses) { uses[GetProcess()] = std::time(nullptr); });
        } else if (name == "PageSteps" && m_awaitedStep) {
            m_awaited.clear();
            TellAddress();
        } else if (name == "GotNoAnswer" && !m_awaited.isEmpty()) {
            const QUrl next = s_guard->m_sentOn.take(m_awaited);
            next.isEmpty() ? LoadAwaited() : Tell(EngineReport::SentElsewhere, next);
        } else if (name == "Answered") {
            QMetaObject::invokeMethod(m_item.get(), "loadHtml", Q_ARG(QString, value), Q_ARG(QUrl, m_awaited));
        }
        TellState();
    }
    // All pages are told of each file, and its "view" can end the process. So the page with the best claim takes it.
    Q_INVOKABLE void OnFile(QWebEngineDownloadRequest* file)
    {
        if (file->state() != QWebEngineDownloadRequest::DownloadRequested)
            return;
        const int number = static_cast<int>(file->id());
        // The engine begins a file anew that has broken off, and asks again where it is to go.
        if (s_profile->findChild<QWebEngineDownloadRequest*>(QString::number(number)))
            return TakeFile(*file, number);
        const auto claim = ClaimTo(file->url());
        const auto isBetter = [&](const CScriptPage* page) { return page->ClaimTo(file->url()) > claim; };
        if (claim.second == 0 || std::ranges::any_of(s_profile->findChildren<CScriptPage*>(), isBetter))
            return;
        m_awaited.clear();
        if (constexpr int mostFiles = 10; ++m_files >= mostFiles)
            m_click = 0;
        // A server that gives a PDF only once sends a text the next time, which would pass for the saved file.
        const bool isText = m_makesFile && file->url().scheme() != "data" && file->mimeType() == "text/html";
        m_makesFile = m_isFrameLeaving = false;
        const QUrl source = file->url().scheme() == "blob" ? QUrl(file->url().path()) : file->url();
        CScriptPage& shown = m_cover && m_cover->GetProcess() == GetProcess() ? *m_cover : *this;  // see OnDialog
        shown.Tell(EngineReport::File, number, source, file->suggestedFileName());
        isText ? WriteMessage(*s_client, number, EngineReport::FileGrows, CWebFile::FAILED) : TakeFile(*file, number);
        CloseIfEmpty();
    }
    Q_INVOKABLE void OnAnswer()
    {
        m_silentProcess = 0;
        Settings().setProperty("javascriptCanOpenWindows", false);
    }
    // TellAddress tells of an address that the page has given itself: with the one before, a reload would buy again.
    Q_INVOKABLE void TellAddress()
    {
        if (!m_awaited.isEmpty() || m_isLeaving || GetUrl().host().isEmpty())
            return;
        m_isAnswer &= s_guard->IsAnswer(GetUrl());
        Tell(EngineReport::Moved, GetUrl());
    }
    // TellState leaves out the page's address: it can have 2 MB, and the client would read them with each picture.
    Q_INVOKABLE void TellState()
    {
        if (!m_item)
            return;
        // Without a title of the page's own, the engine gives its address.
        const QString title = m_item->property("title").toString();
        QInputMethodQueryEvent caret(Qt::ImEnabled | Qt::ImHints | Qt::ImCursorRectangle);
        if (m_window.activeFocusItem())
            QCoreApplication::sendEvent(&m_window, &caret);
        Tell(EngineReport::State, title.contains(GetUrl().host()) ? QString() : title,
             m_opener || !m_awaited.isEmpty() || FindStepBack(), m_isLeaving || m_isFrameLeaving, AwaitsAnswer(),
             m_isAnswer, m_isFrameMarked || m_pdfs > 0 || m_item->property("hasSelection").toBool(),
             m_window.cursor().shape(), m_isAtList || caret.value(Qt::ImEnabled).toBool(),
             m_isAtList || caret.value(Qt::ImHints).toInt() & Qt::ImhHiddenText,
             caret.value(Qt::ImCursorRectangle).toRectF().toRect());
    }

private:
    // Tells the client something, and before it the page's state, by which the client judges it: is an answer missing?
    template <class... Values>
    void Tell(EngineReport report, const Values&... values)
    {
        if (report != EngineReport::State)
            TellState();
        if (m_cover)
            m_cover->m_untold[report] = [=, this] { Tell(report, values...); };
        else
            WriteMessage(*s_client, m_number, report, values...);
    }

    void TellPaper(const QByteArrayList& sheets)
    {
        if (CScriptPage* const page = std::exchange(m_isFrameOf, nullptr))
            return page->TellPaper(sheets);
        Tell(EngineReport::Paper, sheets);
        if (m_isClosing)
            Close();
    }

    void MakeView()
    {
        static QQmlEngine qml;
        QQmlComponent component(&qml);
        component.setData(viewSource, QUrl("qrc:/view.qml"));
        const QVariantMap own{{"page", QVariant::fromValue<QObject*>(this)},
                              {"profile", QVariant::fromValue(s_profile)}};
        // A view that is being printed is deleted only later: the engine would end, with all pages.
        m_item.reset(qobject_cast<QQuickItem*>(component.createWithInitialProperties(own)), [](QQuickItem* view) {
            if (!view->property("isPrinting").toBool())
                return delete view;
            view->setParentItem(nullptr);
            connect(view, SIGNAL(isPrintingChanged()), view, SLOT(deleteLater()));
        });
        if (!m_item)
            qFatal("%s", qPrintable(component.errorString()));
        m_item->setParentItem(m_window.contentItem());
    }

    // Shows a page again that was covered.
    void Return(const auto& look, const auto& untold)
    {
        m_isPictureTaken = true;
        Arrange(look);
        for (const auto& [report, tell] : untold)
            tell();
    }

    QUrl GetUrl() const { return m_item->property("url").toUrl(); }
    // Returns how many steps lead back to the page that the client has loaded.
    int GetStep() const { return m_step + (m_opener ? m_opener->GetStep() + 1 : 0); }
    QObject& Settings() const { return *m_item->property("settings").value<QObject*>(); }
    QWebEngineHistory& History() const { return *m_item->property("history").value<QWebEngineHistory*>(); }

    void Run(const QString& script, quint32 world = QWebEngineScript::ApplicationWorld)
    {
        QMetaObject::invokeMethod(m_item.get(), "run", Q_ARG(QVariant, script), Q_ARG(QVariant, world));
    }

    static void Answer(QPointer<QObject>& dialog, bool isYes, const QString& text = {})
    {
        if (QObject* const request = std::exchange(dialog, nullptr)) {
            if (!isYes)
                QMetaObject::invokeMethod(request, "dialogReject");
            else if (request->property("type").isValid())
                QMetaObject::invokeMethod(request, "dialogAccept", Q_ARG(QString, text));
            else  // files
                QMetaObject::invokeMethod(request, "dialogAccept", Q_ARG(QStringList, text.split(QChar::Null)));
            request->deleteLater();
        }
    }

    bool AsksToStay() const { return m_message && m_message->property("type").toInt() == BeforeUnload; }
    bool TakeClick() { return std::exchange(m_click, 0) > 0; }
    bool TakePrint() { return m_click > std::exchange(m_lastPrint, m_click); }  // a file may come with the same click

    // Compares the pages of all windows. The last click decides between two of one site, unless one of them has gone to
    // the file's address. Without a click there is no claim (second: 0), except for what the client loads.
    std::pair<bool, int> ClaimTo(const QUrl& file) const
    {
        const bool isPageItself = file.matches(m_loadedUrl, QUrl::RemoveFragment);
        if (!m_awaited.isEmpty())
            return {isPageItself, isPageItself ? std::numeric_limits<int>::max() : 0};
        return {isPageItself && m_click > 0, isPageItself || HasAskedFor(file) ? m_click : 0};
    }

    // False for the file of another site: with this page's name the user would take it for its own.
    bool HasAskedFor(const QUrl& file) const
    {
        if (file.scheme() == "data")
            return m_makesFile;
        const QUrl* const asker = s_guard->m_askers[CRequestGuard::KeyOf(file, {})];
        const QUrl owner = file.scheme() == "blob" ? QUrl(file.path()) : asker ? *asker : QUrl();
        return std::ranges::any_of(m_servers, [&](const QUrl& server) { return IsSameServer(server, owner); });
    }

    // True for a page that the user has chosen to leave. It has no say, unless he has pressed something in it since.
    bool IsLeft() const { return !m_awaited.isEmpty() && !m_isPressed; }
    bool AwaitsAnswer() const { return !IsLeft() && (m_isFrameLeaving || (m_isLeaving && m_isForm)); }

    std::optional<int> FindStepBack() const
    {
        int step = History().currentItemIndex() - 1;
        while (m_passages.contains(step))
            --step;
        return step < 0 ? std::nullopt : std::optional(step);
    }

    // The page may ask once for each step whether the user wants to leave it.
    void GoBack()
    {
        const std::optional<int> step = FindStepBack();
        if (!step && (m_isOwnStep || !m_opener))
            return m_awaited.isEmpty() ? Stay() : void();  // otherwise a step is on its way
        Run("document.isStep = true");
        if (!step)
            return m_message ? (Answer(m_message, false), Close())  // the page may not listen
                             : void(QMetaObject::invokeMethod(m_item.get(), "requestClose"));
        LeaveFor(History().itemAt(*step).url(), step);
        m_item->setProperty("isPrinting", false);  // the engine may tell nothing more of a page that has gone
        LoadAwaited();
    }

    // Tells the client, which may wait for another page, that this one stays.
    void Stay()
    {
        Answer(m_message, false);
        Run("document.isStep = false");
        m_awaited.clear();
        m_loadedUrl = GetUrl();
        Tell(EngineReport::Begun, m_loadedUrl, false, GetStep(), false);
        EndLoad();
    }

    // Leads past the page at m_awaitedStep, which can't be shown again.
    void GoFurther()
    {
        m_passages << *m_awaitedStep;
        m_awaited.clear();
        QMetaObject::invokeMethod(this, &CScriptPage::GoBack, Qt::QueuedConnection);
    }

    // True if the client loads the page that the user sees again. A page can have changed its address since.
    bool Shows(const QUrl& url) const
    {
        return m_cover ? m_cover->Shows(url) : !url.host().isEmpty() && (url == m_loadedUrl || url == GetUrl());
    }

    // Leaves the page for another one that the client wants, which may be a step of the history.
    void LeaveFor(const QUrl& next, std::optional<int> step = {})
    {
        Answer(m_call, false);
        Answer(m_message, AsksToStay());  // a page that stays after its question would end the client's load
        m_mayAskToStay = step || Shows(next);
        m_awaited = m_loadedUrl = next;
        m_awaitedStep = step;
        m_heldInput.clear();
        m_isPressed = m_isEnded = false;
        m_click = 0;
        // Without a page before it, the next one would get the mark.
        EndIfSilent(m_servers.isEmpty() ? "" : "document.isLeft = true");
    }

    // Begins the client's load, also when the page that is left has ended it.
    void LoadAwaited()
    {
        if (m_awaitedStep)
            History().goToItem(History().itemAt(*m_awaitedStep));
        else if (m_postData.isNull())
            m_item->setProperty("url", m_awaited);
        else
            QMetaObject::invokeMethod(m_item.get(), "loadHtml", Q_ARG(QString, "<p>"), Q_ARG(QUrl, m_awaited));
    }

    // Begins the client's load again that the page which is left has ended, but without that page: it would do so each
    // time, and the next server would be asked, or paid, as often. Returns false, since the page must not go.
    bool LoadAgain()
    {
        const auto begin = [this, view = QPointer(m_item.get())] {
            if (!view || m_awaited.isEmpty())
                return;
            if (!m_awaitedStep) {
                m_isShown = false;
                m_patience.stop();
                m_servers.clear();
                MakeView();
                Arrange(m_look);
            }
            LoadAwaited();
        };
        QMetaObject::invokeMethod(this, begin, Qt::QueuedConnection);
        return false;
    }

    // Handles a call of prompt(). Every frame of every page can make one, so only `origin` tells who has called.
    void OnCall(QObject* request, const QUrl& origin, const QString& name, const QString& arguments)
    {
        Answer(m_call, false);
        m_call = request;
        // A window or menu that came by itself would take the clicks and keys of an order.
        const bool needsClick = name == "OpenUrl" || name == "ShowSymbolMenu";
        if (!IsSameServer(origin, m_trustedServer) || IsLeft() || (needsClick && !TakeClick()))
            return Answer(m_call, false);
        Tell(EngineReport::Call, name, arguments);
    }

    // The way back of a window leads only to where its page has gone since the client's last load.
    void Begin(const QUrl& url)
    {
        // A question that stood when its page went holds back the view's next pages until another one is answered.
        if (std::exchange(m_hasAsked, false))
            Run("alert('" + s_key + "')");
        s_isStarted = true;
        m_item->setFocus(false);  // the client returns it. A frame that had it would keep the keys from a PDF.
        m_servers = {url};
        // Where a site's worker has served the page, the last request for its address may have been a script's.
        m_isAnswer = m_isForm ? s_guard->IsAnswer(url) : s_guard->IsOwnAnswer(url, url);
        m_makesFile = m_isFrameLeaving = m_isFrameMarked = m_isAtPdf = m_isForm = m_isOwnWay = false;
        m_pdfs = 0;
        s_guard->m_sentOn.remove(m_awaited);
        const bool isAwaited = !m_awaited.isEmpty() && !m_awaitedStep;
        const bool isOther = isAwaited && m_isOther;
        const int step = isOther ? 0 : std::max(History().currentItemIndex(), 0);  // an empty window has none
        m_passages.removeIf([step](int passage) { return passage >= step; });
        for (int left = m_step; left < step && !m_isPressed && m_awaited.isEmpty(); ++left)
            m_passages << left;
        if (m_isPressed && m_awaited.isEmpty())
            m_awaitedStep.reset();
        if (!m_awaitedStep)
            std::erase_if(m_sentForms, [&](const auto& form) { return form.first == url; });
        m_awaited.clear();
        m_step = step;
        m_isPressed = false;
        m_isShown &= !isAwaited;
        m_isPictureTaken |= isAwaited;  // the client drops the last one
        if (isOther)                    // queued, since the engine still begins the page
            QMetaObject::invokeMethod(&History(), &QWebEngineHistory::clear, Qt::QueuedConnection);
        Tell(EngineReport::Begun, url, isAwaited, GetStep(), m_isLink);
        // A page that another one has written would go by the name of the page before it, such as the user's bank.
        if (url.host().isEmpty())
            Run("console.log('" + s_key + "PageIsOf ' + (origin == 'null' ? 'http://null' : origin))");
    }

    // Ends a page that a script keeps busy and that the user leaves: it would hold up the next page of its site. The
    // page is asked again until the next one is there: a press that makes it busy can reach it after its first answer.
    void EndIfSilent(const QString& question)
    {
        m_silentProcess = GetProcess();
        Run(question);
        m_patience.start(std::chrono::seconds(2));
    }
    void OnPatienceEnded()
    {
        if (m_awaited.isEmpty())
            return;
        if (m_silentProcess > 0 && !m_message) {
            m_isEnded = true;  // if the client's load ends with it, OnLoading begins that again
            kill(m_silentProcess, SIGKILL);
        } else if (!m_isPressed) {
            // stop() ends what the page loads, which could hold up all sites. But a page that may stay, after a
            // question or a step within it, needs a payment's answer. The mark keeps stop() from the next page.
            EndIfSilent(m_message ? "" : "document.isLeft && halt()");
        }
    }

    int GetProcess() const { return m_item->property("renderProcessPid").toInt(); }  // 0: the view has no page

    void EndLoad(const QString& failure = {}, int number = 0)
    {
        if (m_isFrameOf)
            QMetaObject::invokeMethod(m_item.get(), "makePaper");
        Tell(EngineReport::LoadEnded, failure, number);
    }

    void OnChanged()
    {
        m_hasChanged = true;
        QMetaObject::invokeMethod(this, &CScriptPage::Draw, Qt::QueuedConnection);
    }

    // Draws into memory that the client reads, once it has taken the last picture. A window out of sight takes none.
    void Draw()
    {
        if (!m_isPictureTaken || !m_hasChanged || m_window.size().isEmpty())
            return;
        m_hasChanged = false;
        const double ratio = m_window.devicePixelRatio();
        if (const QSize size = m_window.size() * ratio; m_picture.size() != size) {
            const qint64 bytes = qint64{size.width()} * size.height() * sizeof(QRgb);
            m_memory.unmap(m_picture.bits());
            m_memory.resize(bytes);
            m_picture = QImage(m_memory.map(0, bytes), size.width(), size.height(), QImage::Format_RGB32);
            m_picture.setDevicePixelRatio(ratio);
            QQuickRenderTarget target = QQuickRenderTarget::fromPaintDevice(&m_picture);
            target.setDevicePixelRatio(ratio);
            m_window.setRenderTarget(target);
        }
        m_control.polishItems();
        m_control.sync();
        m_control.render();
        if (!m_isShown)  // drawn even so, or the engine would tell only late that the page can be shown
            return;
        m_isPictureTaken = false;
        Tell(EngineReport::Picture, m_memory.handle(), m_picture.size(), ratio);
    }

    void Arrange(const std::tuple<QSize, QColor, bool>& look)
    {
        m_look = look;
        const auto& [size, ground, hasScrollBars] = m_look;
        m_item->setProperty("backgroundColor", ground);
        m_window.setColor(ground);
        Settings().setProperty("showScrollBars", hasScrollBars);
        // The engine moves a list that ends below the screen over its field. So this one is no higher than the page.
        const auto fit = [height = size.height()](const QScreen* screen) {
            return screen->size().height() <= height ? screen->size().height() : -screen->size().height();
        };
        const QList<QScreen*> screens = QGuiApplication::screens();
        m_window.setScreen(*std::ranges::max_element(screens, {}, fit));
        m_window.setGeometry({{}, size});
        m_item->setSize(size);
        OnChanged();
    }

    void SendInput(const PageInput& input)
    {
        if (m_call)  // the engine drops what comes while a page waits
            return m_heldInput.append(input);
        if (input.type == QEvent::MouseButtonPress)
            m_pressedAt = input.point;
        if (input.isClick) {
            m_click = ++s_lastClick;
            m_mayAskToStay = true;
            m_files = 0;
        }
        if (input.type == QEvent::FocusIn)
            m_item->forceActiveFocus();
        if (input.type == QEvent::Wheel && QT_VERSION < QT_VERSION_CHECK(6, 8, 0)) {
            m_wheel = input;
            return Run(QString("turn([%1, %2, %3])").arg(input.point.x()).arg(input.point.y()).arg(-input.number / 2));
        }
        if (input.type != QEvent::InputMethod || (m_window.activeFocusItem() && !m_isAtList))  // not into another field
            QCoreApplication::sendEvent(&m_window, EventOf(input).get());
        // Debian 12's PDFs lose the focus after a first press, and Ctrl+C would do nothing. A side button returns it.
        if (m_isAtPdf && input.type == QEvent::MouseButtonRelease && input.point != m_pressedAt)
            SendInput({QEvent::MouseButtonPress, {}, m_pressedAt, 0, Qt::BackButton, Qt::BackButton});
    }

    bool eventFilter(QObject* object, QEvent* event) override
    {
        // Tab goes round in a site's page. In the next pane another site's could get the rest of a password.
        if (object == &m_behind && event->type() == QEvent::FocusIn) {
            m_item->forceActiveFocus(static_cast<QFocusEvent*>(event)->reason());
            if (s_isTrusted)
                Tell(EngineReport::TabbedOut);
        }
        if (event->type() == QEvent::CursorChange)
            TellState();
        if (event->type() == QEvent::ChildAdded) {
            QObject* const opened = static_cast<QChildEvent*>(event)->child();
            QTimer::singleShot(0, opened, [this, opened] {  // the window is still being made
                if (auto* const list = qobject_cast<QQuickWindow*>(opened))
                    connect(list, &QWindow::visibleChanged, this, [this, list] { ShowList(*list); });
            });
        }
        return false;
    }

    // Moves a list or calendar, for which the engine opens a window, into the page's picture, where it may not fit. It
    // never lies over the spot that the user has pressed: the second click of a double click would choose something.
    void ShowList(QQuickWindow& list)
    {
        for (QQuickItem* const item : list.contentItem()->childItems()) {
            item->setParentItem(m_window.contentItem());
            const QSizeF room = m_window.size();
            const double scale = std::min({1.0, room.width() / list.width(), room.height() / list.height()});
            QRectF place(list.position(), QSizeF(list.size()) * scale);
            place.moveLeft(std::min(place.x(), room.width() - place.width()));
            place.moveTop(std::clamp(place.y(), 0.0, room.height() - place.height()));
            if (place.contains(m_pressedAt))
                place.moveLeft(m_pressedAt.x() + (m_pressedAt.x() < room.width() / 2 ? 1 : -place.width()));
            item->setTransformOrigin(QQuickItem::TopLeft);
            item->setScale(scale);
            item->setPosition(place.topLeft());
        }
    }

    // Only the engine's own scripts know the key, so no page can speak in their name.
    static inline const QString s_key = QUuid::createUuid().toString();
    static inline int s_lastClick = 0;

    CScriptPage* m_opener;                             // the page that this one covers; null: none
    int m_number = m_opener ? m_opener->m_number : 0;  // of the client's last load
    // A window that the page has opened covers it, and takes what the client sends.
    std::unique_ptr<CScriptPage> m_cover;
    std::unique_ptr<CScriptPage> m_frame;                    // which was printed last
    CScriptPage* m_isFrameOf = nullptr;                      // the page whose frame this one prints, until it has
    std::map<EngineReport, std::function<void()>> m_untold;  // what m_opener will tell when it is seen again
    QUrl m_trustedServer = m_opener ? m_opener->m_trustedServer : QUrl();  // of the client's window
    QUrl m_awaited;  // the address that the client loads; empty once its page is there
    // The last step back: its place in the engine's history; nullopt: the client has loaded an address since.
    std::optional<int> m_awaitedStep;
    bool m_isOwnStep = false;  // true: the page has taken it by itself, and a further one could pay again
    // True while the page may ask the user to stay: not for what he loads instead, nor after his yes until he acts.
    bool m_mayAskToStay = true;
    bool m_isOther = false;  // false: the client loads the page's own address again
    // Where the page itself, not one of its frames, went last. A window goes by the address of its opener until then.
    QUrl m_loadedUrl = m_opener ? m_opener->GetUrl() : QUrl();
    QByteArray m_postData;                        // not null until the page from which it is sent is there
    std::set<std::pair<QUrl, QUrl>> m_sentForms;  // that the user has sent: from which page, and where to
    bool m_isForm = false;          // true: the page has sent a form, and its answer comes in the page's place
    bool m_isAnswer = false;        // true: the page is the answer to a form, and would send it again
    bool m_isLink = false;          // false: the last way was a form, a step back or a reload
    bool m_isLeaving = false;       // true until the server has sent the page that takes this one's place
    bool m_isFrameLeaving = false;  // true: a frame of the page has sent a form, and waits for the answer
    QString m_leavingFrame;         // which frame, see placeOf
    bool m_isOwnWay = false;        // true: the page itself is about to go on, not a frame of another site
    bool m_lacksEnd = false;        // true: the engine won't tell when the present page is complete
    int m_silentProcess = 0;        // of the page that the client leaves, until it has answered
    QTimer m_patience;              // with that page
    bool m_isEnded = false;         // true: it was silent, and its process was ended
    bool m_isPressed = m_opener;    // true: the user has acted in the page, or opened it, and not left it since
    int m_step = 0;                 // the page's place in the engine's history, where it has begun
    // The steps that the way back leaves out: their page can't be shown again, or went on by itself and may have paid.
    QSet<int> m_passages;
    int m_click = m_opener ? m_opener->m_click : 0;  // the last one's number, see PageInput::isClick; 0: it was used
    int m_files = 0;                                 // that this click has brought
    int m_lastPrint = 0;                             // the click that has printed last
    QPoint m_pressedAt;                              // the last press of the mouse
    bool m_isClosing = false;                        // true: the page closes once it is printed
    QSet<QUrl> m_servers;                            // of the page and its frames
    int m_pdfs = 0;                                  // in frames, which the engine can't print, nor tell what is marked
    bool m_makesFile = false;                        // true: the page has clicked a link with a file's content
    bool m_isFrameMarked = false;  // true: a text is selected in a frame. The engine tells only of the page's own.
    bool m_isAtPdf = false;        // true: the mouse is at a PDF
    PageInput m_wheel;             // its last turn, see turn() in placeScript
    bool m_isAtList = false;       // true: the user is at a list or a date, see placeScript
    QList<PageInput> m_heldInput;  // until the client has answered m_call
    QPointer<QObject> m_call, m_message;  // the page's questions that wait for the client's answer
    bool m_hasAsked = false;              // true: a page has asked something since the last one began

    QQuickRenderControl m_control;
    QQuickWindow m_window{&m_control};  // off the screen
    QQuickItem m_behind{m_window.contentItem()};
    std::shared_ptr<QQuickItem> m_item, m_openersView = m_opener ? m_opener->m_item : nullptr;  // see ~CScriptPage
    QFile m_memory;  // holds m_picture, and can be read by the client
    QImage m_picture;
    std::tuple<QSize, QColor, bool> m_look;  // see Arrange
    bool m_isShown = false;  // false: the engine still shows the page before, which takes no click any more
    bool m_isPictureTaken = true;
    bool m_hasChanged = false;
};

std::unique_ptr<CScriptPage> s_firstPage;  // which the first window takes over

}  // namespace

void PrepareEngine(bool isTrusted, QIODevice& client)
{
    s_client = &client;
    s_isTrusted = isTrusted;
    // Each site has a process of its own, without one more in reserve, and can't read what the site before has kept in
    // the window's name. A bank's page in a stranger's frame has another one, or the stranger could hold up the bank.
    // In the trusted process no page could send data then: see LoadAwaited.
    const QByteArray isolation = isTrusted ? ""
                                           : "--site-per-process --disable-features=SpareRendererForSitePerProcess "
                                             "--enable-features=DisableProcessReuse,"
                                             "ClearCrossSiteCrossBrowsingContextGroupWindowName ";
    // "nice" gives the pages the lowest priority, or many busy workers would hold up the user's orders. "prlimit" ends
    // a page that fills its memory, also with answers that it never reads: each takes an open file. The settings tell
    // of a mouse, which the engine misses off the screen: sites would open no menu under it.
    qputenv("QTWEBENGINE_CHROMIUM_FLAGS", "--disable-gpu --no-unsandboxed-zygote --log-level=3 "
                                          "--blink-settings=primaryPointerType=4,availablePointerTypes=4 "
                                          "\"--zygote-cmd-prefix=prlimit --data=4294967296 --nofile=4096 nice -n 19\" "
                                              + isolation + qgetenv("QTWEBENGINE_CHROMIUM_FLAGS"));
    qputenv("QT_QUICK_BACKEND", "software");
    qputenv("QT_QUICK_CONTROLS_HOVER_ENABLED", "1");  // or a click on a field's proposal chooses nothing
    qputenv("QML_DISABLE_DISK_CACHE", "1");           // its folder would stay in the user's home
    // Long reports that no graphics card is used, and that the view's types can't be made in its source.
    QLoggingCategory::setFilterRules("qt.webenginecontext*=false\ndefault.warning=false");
    QtWebEngineQuick::initialize();
}

void ServeClient(int number, EngineCall call, QDataStream& values)
{
    static std::map<int, std::unique_ptr<CScriptPage>> pages;  // by the numbers of their last loads
    if (call == EngineCall::Load) {
        const auto [next, url, headers, postData, trustedServer] =
            Read<int, QUrl, QByteArray, QByteArray, QUrl>(values);
        std::unique_ptr<CScriptPage>& page = pages[next] = std::move(pages[number]);
        pages.erase(number);
        if (!page)
            page = s_isStarted && s_firstPage ? std::move(s_firstPage) : std::make_unique<CScriptPage>();
        page->Load(next, url, headers, postData, trustedServer);
    } else if (call == EngineCall::ClosePage) {
        pages.erase(number);
    } else if (call == EngineCall::SetClipboard) {
        const QSignalBlocker isNotCopied(QGuiApplication::clipboard());
        QGuiApplication::clipboard()->setText(std::get<0>(Read<QString>(values)));
    } else if (call == EngineCall::DropFile) {
        if (auto* const file = s_profile->findChild<QWebEngineDownloadRequest*>(QString::number(number)))
            file->cancel();
    } else if (call == EngineCall::SetCookie) {
        const auto [server, text] = Read<QUrl, QByteArray>(values);
        for (const QNetworkCookie& cookie : QNetworkCookie::parseCookies(text))
            s_profile->cookieStore()->setCookie(cookie, server);
    } else if (const auto page = pages.find(number); page != pages.end()) {
        page->second->Serve(call, values);
    }
}

void ShowFirstPage()
{
    s_profile = new QQuickWebEngineProfile;
    s_profile->setOffTheRecord(true);  // keeps all in memory
    s_profile->setUrlRequestInterceptor(s_guard);
    s_profile->setHttpAcceptLanguage("zh-TW,zh;q=0.9,en;q=0.8");
    s_firstPage = std::make_unique<CScriptPage>();
    // Each view has the scripts, too. But a window that another page writes gets only these, or would load for ever.
    QMetaObject::invokeMethod(s_profile->property("userScripts").value<QObject*>(), "insert",
                              Q_ARG(QList<QWebEngineScript>, s_firstPage->MakeScripts()));
    s_firstPage->Load(0, QUrl("about:blank"), {}, {}, {});
}

#include "ScriptPage.moc"
