#include "platform/web/internal/RemotePage.h"

#include "platform/core/Files.h"
#include "platform/core/PassingFiles.h"
#include "platform/drawing/internal/QtBridge.h"
#include "platform/system/Clipboard.h"
#include "platform/web/internal/ScriptView.h"
#include "platform/windows/Messaging.h"

#include <QFile>
#include <QGuiApplication>
#include <QScreen>
#include <fcntl.h>

namespace {

// The most bytes of a picture or message. A page that has taken over its process can send anything, and the client
// would keep it.
constexpr qint64 MOST_BYTES = 256 << 20;
// A page that doesn't answer from one PULSE to the next is said to be silent.
constexpr std::chrono::seconds PULSE{10};

constexpr const char* screenFile = "screen";

// Pages are laid out for a screen as large as the user's, but never come to it.
void DescribeScreen(const Path& path)
{
    const QSize size = QGuiApplication::primaryScreen()->size() * qGuiApp->devicePixelRatio();
    const CString screen =
        fmt::format(R"({{"screens": [{{"width": {}, "height": {}}}]}})", size.width(), size.height());
    std::ignore = WriteFileAtomically(path, screen);
}

}  // namespace

CEngineProcess::CEngineProcess(bool isTrusted)
    : m_folder(ToQt((DataFolder() / PASSING_FILE_START).string()) + "XXXXXX")
    , m_isTrusted(isTrusted)
{
    if (m_folder.isValid()) {
        auto environment = QProcessEnvironment::systemEnvironment();
        environment.insert("TMPDIR", m_folder.path());
        environment.insert("QT_SCALE_FACTOR", QString::number(qGuiApp->devicePixelRatio()));
        m_process->setProcessEnvironment(environment);
        m_process->setWorkingDirectory(m_folder.path());
        DescribeScreen(m_folder.filePath(screenFile).toStdString());
    }
    m_process->setProcessChannelMode(QProcess::ForwardedErrorChannel);
    QObject::connect(m_process, &QProcess::readyReadStandardOutput, [this] { OnOutput(); });
    QObject::connect(m_process, &QProcess::stateChanged, [this](QProcess::ProcessState state) {
        if (state == QProcess::NotRunning)
            OnEnded();
    });
    m_process->start(ToQt((ProgramFolder() / "velWebEngine").string()),
                     {"-platform", QString("offscreen:configfile=") + screenFile, isTrusted ? TRUSTED : ""});
}

CEngineProcess::~CEngineProcess()
{
    m_process->disconnect();
    // QProcess waits for its process when it is destroyed, and a page can have filled much memory.
    if (m_process->state() != QProcess::NotRunning)
        QObject::connect(m_process, &QProcess::finished, m_process, &QObject::deleteLater);
    else
        m_process->deleteLater();
    m_process->kill();
}

void CEngineProcess::LogOut()
{
    m_state = State::Over;
    m_process->kill();
    OnEnded();  // its pages must know before the next login, which loads them again
}

bool CEngineProcess::HasMessage()
{
    quint32 length = 0;
    const QByteArray start = m_process->peek(sizeof length);
    QDataStream(start) >> length;
    if (length > MOST_BYTES)
        m_process->kill();
    return m_process->bytesAvailable() >= qint64{sizeof length} + length;
}

void CEngineProcess::OnOutput()
{
    const auto self = shared_from_this();  // a page that is closed while it tells something may be the last one
    QDataStream stream(m_process);
    while (HasMessage()) {
        const auto [message] = Read<QByteArray>(stream);
        QDataStream values(message);
        const auto [number, report] = Read<int, EngineReport>(values);
        if (report == EngineReport::Started) {
            if (!IsOver())  // it is if the user has logged out meanwhile
                m_state = State::Started;
        } else if (report == EngineReport::Copied) {
            if (std::exchange(m_mayCopy, false))
                SetClipboardText(FromQt(std::get<0>(Read<QString>(values))));
        } else if (report == EngineReport::FileGrows) {
            if (const auto file = m_files.find(number); file != m_files.end())
                file->second->SetPercent(std::get<0>(Read<int>(values)));
        } else if (const auto page = m_pages.find(number); page != m_pages.end()) {
            page->second->Take(report, values);
        }
    }
}

void CEngineProcess::OnEnded()
{
    const State last = std::exchange(m_state, State::Over);
    for (const auto& [number, page] : m_pages)
        page->OnEngineEnded(last == State::Over       ? CRemotePage::ENDED_BY_LOGOUT
                            : last == State::Starting ? CRemotePage::ENGINE_NOT_STARTED
                                                      : 0);
    for (const auto& [number, file] : std::map(m_files)) {
        if (file->GetPercent() != CWebFile::COMPLETE)
            file->SetPercent(CWebFile::FAILED);
    }
}

std::shared_ptr<CWebFile> CEngineProcess::MakeFile(int number, cstr url, cstr name)
{
    const Path path = Path(m_folder.path().toStdString()) / std::to_string(number);
    const std::shared_ptr<CWebFile> file(new CWebFile(url, name, path),
                                         [self = shared_from_this(), number](CWebFile* dropped) {
                                             delete dropped;
                                             self->m_files.erase(number);
                                             self->Call(number, EngineCall::DropFile);
                                         });
    m_files[number] = file.get();
    return file;
}

CRemotePage::CRemotePage(std::shared_ptr<CEngineProcess> engine, CScriptView& view)
    : m_engine(std::move(engine))
    , m_view(view)
{
    m_engine->m_pages[m_number] = this;
    m_pulse.callOnTimeout([this] { FeelPulse(); });
    m_pulse.start(PULSE);
}

void CRemotePage::Load(const WebRequest& request, cstr trustedServer)
{
    PageHeaders headers;
    for (cstr line : Split(request.headers, '\n')) {
        if (const int colon = line.Find(':'); colon > 0)
            headers.append(
                {QByteArray::fromStdString(line.Left(colon)), QByteArray::fromStdString(Trimmed(line.Mid(colon + 1)))});
    }
    const QByteArray postData = request.postData ? QByteArray::fromStdString(*request.postData) : QByteArray();
    m_engine->m_pages.erase(m_number);
    const int before = std::exchange(m_number, ++s_lastNumber);
    m_engine->m_pages[m_number] = this;
    m_engine->Call(before, EngineCall::Load, m_number, QUrl(ToQt(request.url)), headers, postData,
                   QUrl(ToQt(trustedServer)));
    m_answered = m_asked;  // nobody answers what the page before was asked
}

CRemotePage::~CRemotePage()
{
    m_engine->m_pages.erase(m_number);
    Call(EngineCall::ClosePage);
}

void CRemotePage::Take(EngineReport report, QDataStream& values)
{
    // Hands the values of a report to a function of the view.
    const auto pass = [&]<class Answer, class... Values>(Answer (CScriptView::*take)(Values...)) {
        return std::apply([&](const auto&... value) { return (m_view.*take)(value...); },
                          Read<std::remove_cvref_t<Values>...>(values));
    };
    switch (report) {
    case EngineReport::State:
        m_view.OnChanged();  // the sign over a page that is leaving comes or goes
        values >> m_title >> m_contentSize >> m_canGoBack >> m_isLeaving >> m_hasSelection >> m_cursor >> m_hasCaret
            >> m_caret;
        return;
    case EngineReport::Picture:
        std::tie(m_nextPicture, m_nextSize, m_nextRatio) = Read<int, QSize, double>(values);
        return m_view.OnChanged();
    // A page that shows a message answers at once, but what it was asked before only afterwards. Without "max" it would
    // count as dead then, and a payment just confirmed as failed.
    case EngineReport::Answer:
        m_answered = std::max(m_answered, std::get<0>(Read<int>(values)));
        if (std::exchange(m_isSilent, false))
            m_view.OnChanged();
        return;
    case EngineReport::Begun:
        m_answered = m_asked;  // the question may have gone to the page before
        return pass(&CScriptView::OnBegun);
    case EngineReport::LoadEnded: return pass(&CScriptView::OnLoadEnded);
    case EngineReport::Html: m_html = std::get<0>(Read<QString>(values)); return;
    case EngineReport::Message: return pass(&CScriptView::OnMessage);
    case EngineReport::Print: return m_view.OnPrint();
    case EngineReport::TabbedOut: return m_view.OnTabbedOut();
    case EngineReport::SentElsewhere: return pass(&CScriptView::OnSentElsewhere);
    case EngineReport::Link: return pass(&CScriptView::OnLink);
    case EngineReport::File: return pass(&CScriptView::OnFile);
    case EngineReport::Call: return pass(&CScriptView::OnCall);
    default: return;  // no page tells the others
    }
}

void CRemotePage::OnEngineEnded(int reason)
{
    m_view.OnLoadEnded({}, "the page has ended", reason);
}

void CRemotePage::FeelPulse()
{
    if (std::exchange(m_isSilent, !HasAnswered(m_askedAtPulse)) != m_isSilent)
        m_view.OnChanged();
    m_askedAtPulse = Ask();
}

int CRemotePage::Ask()
{
    Call(EngineCall::Ask, ++m_asked);
    return m_asked;
}

QImage CRemotePage::TakePicture()
{
    const std::optional<int> next = std::exchange(m_nextPicture, {});
    if (!next)
        return m_picture;
    const QByteArray path = QString("/proc/%1/fd/%2").arg(m_engine->m_process->processId()).arg(*next).toLatin1();
    const int handle = open(path, O_RDONLY | O_CLOEXEC | O_NONBLOCK);  // a pipe in place of the file would block
    const qint64 bytes = qint64{m_nextSize.width()} * m_nextSize.height() * sizeof(QRgb);
    if (QFile file;
        file.open(handle, QIODevice::ReadOnly | QIODevice::Unbuffered, QFile::AutoCloseHandle) && bytes <= MOST_BYTES) {
        QImage picture(m_nextSize, QImage::Format_ARGB32_Premultiplied);
        if (file.read(reinterpret_cast<char*>(picture.bits()), picture.sizeInBytes()) == picture.sizeInBytes()) {
            picture.setDevicePixelRatio(m_nextRatio);
            m_picture = picture;
        }
    }
    Call(EngineCall::TakePicture);
    return m_picture;
}
