/*
 * Keeps the engine process of the trusted pages and that of the others, and makes a new one when
 * it is asked for and there is none, or the last is over. What a process writes to its standard
 * output is cut into messages, which go by their number to a page or a file. When it ends, its
 * pages and unfinished files are told that they failed. The session's cookies are kept here too,
 * so a new trusted process gets them before any page can use it.
 */
#include "platform/web/internal/EngineProcess.h"

#include "platform/core/Files.h"
#include "platform/core/PassingFiles.h"
#include "platform/drawing/internal/QtBridge.h"
#include "platform/resources/Resources.h"
#include "platform/system/Clipboard.h"
#include "platform/web/WebEngine.h"
#include "platform/web/internal/ScriptView.h"

#include <QGuiApplication>
#include <QScreen>
#include <fstream>

namespace {

bool s_isAllowed = true;
std::shared_ptr<CEngineProcess> s_engine, s_trustedEngine;
QUrl s_sessionServer;
QByteArray s_sessionCookies;  // as in the header "Set-Cookie", a line each

}  // namespace

CEngineProcess::CEngineProcess(bool isTrusted)
    : m_folder(ToQt((DataFolder() / PASSING_FILE_START).string()) + "XXXXXX")
    , m_isTrusted(isTrusted)
{
    auto environment = QProcessEnvironment::systemEnvironment();
    environment.insert("TMPDIR", m_folder.path());
    environment.insert(PDF_LINK, ToQt(LoadString(IDS_PDF_LINK)));
    environment.insert("QT_SCALE_FACTOR", QString::number(qGuiApp->devicePixelRatio()));
    m_process->setProcessEnvironment(environment);
    // The argument "configfile=screen" has no path, so the file must lie in the working directory.
    m_process->setWorkingDirectory(m_folder.path());
    // The first screen is like the user's, the lower ones are for lists. Without this file the process ends at once.
    constexpr int step = 20;
    // In device pixels. A height of 1080 gives 54 screens, from 1080 down to 20, each named by
    // what it lacks: "0", "20" and so on to "1060".
    const QSize size = QGuiApplication::primaryScreen()->size() * qGuiApp->devicePixelRatio();
    std::vector<CString> screens;
    for (int less = 0; less < size.height(); less += step)
        screens.push_back(
            fmt::format(R"({{"name": "{}", "width": {}, "height": {}}})", less, size.width(), size.height() - less));
    // The unnamed stream closes at the end of the statement, so the file is complete before the
    // process starts.
    std::ofstream(m_folder.filePath("screen").toStdString())
        << fmt::format(R"({{"screens": [{}]}})", Join(screens, ","));
    m_process->setProcessChannelMode(QProcess::ForwardedErrorChannel);
    QObject::connect(m_process, &QProcess::readyReadStandardOutput, [this] { OnOutput(); });
    QObject::connect(m_process, &QProcess::stateChanged, [this](QProcess::ProcessState state) {
        if (state == QProcess::NotRunning)
            OnEnded();
    });
    m_process->start(ToQt((ProgramFolder() / "velWebEngine").string()),
                     {"-platform", "offscreen:configfile=screen", isTrusted ? TRUSTED : ""});
}

CEngineProcess::~CEngineProcess()
{
    // Comes first, or the end of the process would call OnEnded on an object that is gone.
    m_process->disconnect();
    m_process->kill();
    // QProcess waits for its process when it is destroyed, and a page can have filled much memory.
    QObject::connect(m_process, &QProcess::finished, m_process, &QObject::deleteLater);
    // A process that has ended before sends no "finished" any more.
    if (m_process->state() == QProcess::NotRunning)
        m_process->deleteLater();
}

void CEngineProcess::LogOut()
{
    // Set before OnEnded, which passes it on. From here IsOver() is true, even while the process
    // is still dying.
    m_failure = ENDED_BY_LOGOUT;
    m_process->kill();
    OnEnded();  // its pages must know before the next login, which loads them again
}

bool CEngineProcess::HasMessage()
{
    quint32 length = 0;
    // With fewer than four bytes the length stays 0, and the check below fails. A message of 10
    // bytes needs 14.
    QDataStream(m_process->peek(sizeof length)) >> length;
    if (length > MOST_BYTES)
        m_process->kill();
    return m_process->bytesAvailable() >= qint64{sizeof length} + length;
}

void CEngineProcess::OnOutput()
{
    const auto self = shared_from_this();  // a page that is closed while it tells something may be the last one
    QDataStream stream(m_process);
    // One signal can stand for several messages or a part of one; a part stays in the buffer until
    // more comes.
    while (HasMessage()) {
        const auto [message] = Read<QByteArray>(stream);
        QDataStream values(message);
        const auto [number, report] = Read<int, EngineReport>(values);
        if (report == EngineReport::Begun && !IsOver())  // it is if the user has logged out meanwhile
            m_failure = 0;
        if (report == EngineReport::Copied) {
            if (std::exchange(m_mayCopy, false))
                SetClipboardText(FromQt(std::get<0>(Read<QString>(values))));
        } else if (report == EngineReport::FileGrows) {
            // A report can still be under way when its file or page has been dropped, so unknown
            // numbers are passed over.
            if (const auto file = m_files.find(number); file != m_files.end())
                file->second->SetPercent(std::get<0>(Read<int>(values)));
        } else if (const auto page = m_pages.find(number); page != m_pages.end()) {
            page->second->Take(report, values);
        }
    }
}

void CEngineProcess::OnEnded()
{
    for (const auto& [number, page] : m_pages)
        page->OnLoadEnded("the page has ended", m_failure);
    // Goes through a copy: whoever hears of the failure may let go of the file, and its deleter
    // erases it from m_files.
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
                                             // The file goes first, while `self` still keeps the
                                             // folder and the process.
                                             delete dropped;
                                             self->m_files.erase(number);
                                             self->Call(number, EngineCall::DropFile);
                                         });
    // A bare pointer, so that the map doesn't keep the file alive; the deleter takes it out.
    m_files[number] = file.get();
    return file;
}

void AllowWebEngine(bool isAllowed)
{
    s_isAllowed = isAllowed;
}

void StartWebEngine()
{
    for (const bool isTrusted : {true, false})
        GetWebEngine(isTrusted);
}

std::shared_ptr<CEngineProcess> GetWebEngine(bool isTrusted)
{
    if (!s_isAllowed)
        return nullptr;
    // A reference, so that a new process replaces the old one here. Pages and files that hold the
    // old one keep it.
    std::shared_ptr<CEngineProcess>& engine = isTrusted ? s_trustedEngine : s_engine;
    if (!engine || engine->IsOver()) {
        engine = std::make_shared<CEngineProcess>(isTrusted);
        if (isTrusted && !s_sessionCookies.isEmpty())
            engine->Call(0, EngineCall::SetCookie, s_sessionServer, s_sessionCookies);
    }
    return engine;
}

void SetWebSessionCookies(cstr serverUrl, const std::vector<std::pair<CString, CString>>& cookies)
{
    s_sessionServer = QUrl(ToQt(serverUrl));
    s_sessionCookies.clear();
    const char* const protection = s_sessionServer.scheme() == "https" ? "HttpOnly; secure" : "HttpOnly";
    // On an https server, "id" with the value "7" becomes the line "id=7; path=/; HttpOnly;
    // secure".
    for (const auto& [name, value] : cookies)
        s_sessionCookies += fmt::format("{}={}; path=/; {}\n", name, value, protection);
    if (s_trustedEngine)
        s_trustedEngine->Call(0, EngineCall::SetCookie, s_sessionServer, s_sessionCookies);
}

void ForgetWebSession()
{
    // Must come before StartWebEngine, which would hand the old login to the new trusted process.
    s_sessionCookies.clear();
    for (const auto& engine : {s_trustedEngine, s_engine}) {
        if (engine)
            engine->LogOut();
    }
    StartWebEngine();  // the next page need not wait for that
}
