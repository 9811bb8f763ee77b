// velWebEngine: a process of the client that runs web pages and draws them off the screen. A page can end this process
// or fill its memory, but not the client's.
#include "platform/core/FreedMemory.h"
#include "platform/web/engine/Messages.h"
#include "platform/web/engine/ScriptPage.h"

#include <QApplication>
#include <QClipboard>
#include <QColor>
#include <QFile>
#include <QInputMethod>
#include <QMimeData>
#include <QPointer>
#include <QSocketNotifier>
#include <csignal>
#include <fcntl.h>
#include <map>
#include <poll.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

namespace {

constexpr qsizetype MOST_LETTERS = 4 << 20;  // of a text for the client: a page can hold it up with endless ones

// CClient is the client, at the other end of the standard streams. When it ends, so does this process.
class CClient {
public:
    using Serve = std::function<void(int page, EngineCall call, QDataStream& values)>;

    explicit CClient(Serve serve)
        : m_serve(std::move(serve))
    {
        Open(m_input, STDIN_FILENO, QIODevice::ReadOnly);
        Open(m_output, STDOUT_FILENO, QIODevice::WriteOnly);
    }

    int GetInput() const { return m_input.handle(); }

    template <class... Values>
    void Tell(int page, EngineReport report, const Values&... values)
    {
        WriteMessage(m_output, page, report, values...);
    }

    // Serves the client's next call, if it has come. Ask may have taken it since the notifier of the input fired.
    void HearIfCalled()
    {
        pollfd input{m_input.handle(), POLLIN, 0};
        if (poll(&input, 1, 0) > 0)
            Hear();
    }

    template <class... Values>
    QString Ask(int page, EngineReport question, const Values&... values)
    {
        Tell(page, question, values...);
        while (!m_answer)
            Hear();
        return *std::exchange(m_answer, {});
    }

private:
    // Waits for the client's next call and serves it.
    void Hear()
    {
        QDataStream stream(&m_input);
        const auto [message] = Read<QByteArray>(stream);
        if (stream.status() != QDataStream::Ok)
            _exit(EXIT_SUCCESS);
        QDataStream values(message);
        const auto [page, call] = Read<int, EngineCall>(values);
        if (call == EngineCall::AnswerPage)
            m_answer = std::get<0>(Read<QString>(values));
        else
            m_serve(page, call, values);
    }

    // Keeps a standard stream from the processes of the pages, which would inherit it and could speak to the client.
    static void Open(QFile& file, int stream, QIODevice::OpenMode mode)
    {
        file.open(fcntl(stream, F_DUPFD_CLOEXEC, STDERR_FILENO + 1), mode | QIODevice::Unbuffered);
        const int nothing = open("/dev/null", O_RDWR | O_CLOEXEC);
        dup2(nothing, stream);
        close(nothing);
    }

    const Serve m_serve;
    QFile m_input, m_output;
    std::optional<QString> m_answer;
};

// CServedPage hands the client's calls to a page, and tells the client what the page shows and wants.
class CServedPage final : public QObject, private IScriptPageListener {
public:
    CServedPage(CClient& client, int number, const ScriptPageRequest& request, bool isTrusted)
        : m_client(client)
        , m_number(number)
        , m_page(MakeScriptPage(request, isTrusted, *this))
    {
        m_picture.open(memfd_create("picture of a web page", MFD_CLOEXEC), QIODevice::ReadWrite | QIODevice::Unbuffered,
                       QFile::AutoCloseHandle);
        connect(QGuiApplication::inputMethod(), &QInputMethod::cursorRectangleChanged, this, &CServedPage::TellState);
    }

    void Serve(EngineCall call, QDataStream& values)
    {
        if (call == EngineCall::Ask) {
            m_page->Ask([self = QPointer(this), question = std::get<0>(Read<int>(values))] {
                if (self) {
                    self->TellState();
                    self->m_client.Tell(self->m_number, EngineReport::Answer, question);
                }
            });
        } else if (call == EngineCall::AskHtml) {
            m_page->AskHtml([&client = m_client, number = m_number](const QString& html) {
                client.Tell(number, EngineReport::Html, html.left(MOST_LETTERS));
            });
        } else if (call == EngineCall::Run) {
            const auto [script, world] = Read<QString, IScriptPage::World>(values);
            m_page->Run(script, world);
        } else if (call == EngineCall::Arrange) {
            const auto [size, ground, hasScrollBars] = Read<QSize, QColor, bool>(values);
            m_page->Arrange(size, ground, hasScrollBars);
        } else if (call == EngineCall::SendInput) {
            m_page->SendInput(std::get<0>(Read<PageInput>(values)));
        } else if (call == EngineCall::TakePicture) {
            m_isPictureTaken = true;
            TellPicture();
        } else if (call == EngineCall::AnswerMessage) {
            m_page->Answer(std::get<0>(Read<bool>(values)));
        }
    }

private:
    // Called while the engine draws, when the picture can't be taken yet.
    void OnChanged() override
    {
        if (!std::exchange(m_hasChanged, true))
            QMetaObject::invokeMethod(this, &CServedPage::TellPicture, Qt::QueuedConnection);
    }
    void OnBegun(const QUrl& url) override { m_client.Tell(m_number, EngineReport::Begun, url); }
    void OnLoadEnded(const QUrl& url, const QString& failure, int number) override
    {
        TellState();
        m_client.Tell(m_number, EngineReport::LoadEnded, url, failure, number);
    }
    QString OnCall(const QString& name, const QString& argumentsJson) override
    {
        return m_client.Ask(m_number, EngineReport::Call, name, argumentsJson);
    }
    void OnMessage(const QUrl& origin, const QString& text, bool isQuestion) override
    {
        m_client.Tell(m_number, EngineReport::Message, origin, text.left(MOST_LETTERS), isQuestion);
    }
    void OnPrint() override { m_client.Tell(m_number, EngineReport::Print); }
    void OnSentElsewhere(const QUrl& url) override { m_client.Tell(m_number, EngineReport::SentElsewhere, url); }
    bool OnLink(const QUrl& url) override { return !m_client.Ask(m_number, EngineReport::Link, url).isEmpty(); }
    int OnFile(const QUrl& url, const QString& name, bool isPageItself) override
    {
        return m_client.Ask(m_number, EngineReport::File, url, name, isPageItself).toInt();
    }

    // TellState leaves out the page's address: it can have 2 MB, and the client would read them with each picture.
    void TellState()
    {
        const std::optional<QRect> caret = m_page->GetCaret();
        m_client.Tell(m_number, EngineReport::State, m_page->GetTitle(), m_page->GetContentSize(), m_page->CanGoBack(),
                      m_page->IsLeaving(), m_page->GetCursor(), caret.has_value(), caret.value_or(QRect()));
    }

    // Tells the client of a new picture, once it has taken the last one: a window that is not in sight takes none.
    void TellPicture()
    {
        TellState();
        if (!m_isPictureTaken || !std::exchange(m_hasChanged, false))
            return;
        const QImage picture = m_page->TakePicture().convertToFormat(QImage::Format_ARGB32_Premultiplied);
        m_picture.seek(0);
        m_picture.write(reinterpret_cast<const char*>(picture.constBits()), picture.sizeInBytes());
        m_isPictureTaken = false;
        m_client.Tell(m_number, EngineReport::Picture, m_picture.handle(), picture.size(), picture.devicePixelRatio());
    }

    CClient& m_client;
    const int m_number;
    QFile m_picture;  // memory that the client can read
    bool m_isPictureTaken = true;
    bool m_hasChanged = false;
    const std::unique_ptr<IScriptPage> m_page;
};

void LimitHarm()
{
    // In a session of its own the process gets one share of the processor, however many workers its pages start. Other
    // pages' processes couldn't start beside them.
    setsid();
    constexpr int lowerPriority = 5;  // where the system gives no shares to sessions
    constexpr rlim_t mostBytes = rlim_t{4} << 30;
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    [[maybe_unused]] const int priority = nice(lowerPriority);
#ifndef WATCHES_FREED_MEMORY  // the sanitizers reserve all addresses
    const rlimit memory{mostBytes, mostBytes};
    setrlimit(RLIMIT_DATA, &memory);
#endif
    umask(S_IRWXG | S_IRWXO);  // only the user can read the files that pages send him
    signal(SIGXFSZ, SIG_IGN);  // a file that grows too large fails, and doesn't end the process
}

}  // namespace

int main(int argc, char** argv)
{
    LimitHarm();

    std::map<int, CServedPage> pages;
    CClient client([&](int number, EngineCall call, QDataStream& values) {
        if (call == EngineCall::Load) {
            const auto [url, headers, postData, isTrusted] =
                Read<QUrl, ScriptPageRequest::Headers, QByteArray, bool>(values);
            pages.try_emplace(number, client, number, ScriptPageRequest{url, headers, postData}, isTrusted);
        } else if (call == EngineCall::ClosePage) {
            pages.erase(number);
        } else if (call == EngineCall::SetClipboard) {
            const QSignalBlocker isNotCopied(QGuiApplication::clipboard());
            QGuiApplication::clipboard()->setText(std::get<0>(Read<QString>(values)));
        } else if (call == EngineCall::DropFile) {
            DropFile(number);
        } else if (call == EngineCall::SetCookie) {
            const auto [site, cookie] = Read<QUrl, QByteArray>(values);
            SetCookie(site, cookie);
        } else if (call == EngineCall::ForgetCookies) {
            ForgetCookies();
        } else if (const auto page = pages.find(number); page != pages.end()) {
            page->second.Serve(call, values);
        }
    });

    PrepareEngine();
    QApplication application(argc, argv);
    QApplication::setQuitOnLastWindowClosed(false);

    QClipboard* const clipboard = QGuiApplication::clipboard();
    QObject::connect(clipboard, &QClipboard::dataChanged, [&] {
        if (clipboard->mimeData()->hasText())
            client.Tell(0, EngineReport::Copied, clipboard->text().left(MOST_LETTERS));
    });
    WatchFiles([&](int file, int percent) { client.Tell(file, EngineReport::FileGrows, percent); });
    WatchCookies([&](const QByteArray& cookie) { client.Tell(0, EngineReport::Cookie, cookie); });
    QSocketNotifier calls(client.GetInput(), QSocketNotifier::Read);
    calls.setEnabled(false);
    QObject::connect(&calls, &QSocketNotifier::activated, [&] { client.HearIfCalled(); });
    ShowEmptyPage([&] {
        client.Tell(0, EngineReport::Started);
        calls.setEnabled(true);
    });
    return application.exec();
}
