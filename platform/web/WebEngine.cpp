#include "platform/web/WebEngine.h"

#include "platform/core/Files.h"
#include "platform/drawing/internal/QtBridge.h"
#include "platform/web/internal/ScriptView.h"
#include "platform/windows/Messaging.h"

#include <QCoreApplication>
#include <QOpenGLContext>
#include <QProcess>
#include <dlfcn.h>

void qt_gl_set_global_share_context(QOpenGLContext* context);  // a function of Qt that none of its headers declares

namespace {

enum class Probe { NotStarted, Running, Passed, Linking, Failed };

bool s_isAllowed = true;
Probe s_probe = Probe::NotStarted;
IScriptEngine* s_engine = nullptr;
std::vector<std::function<void(IScriptEngine*)>> s_waiting;
// Cookies by server and name, kept until the engine is loaded.
std::map<std::pair<CString, CString>, CString> s_cookies;

void HandOverCookies()
{
    for (const auto& [key, value] : std::exchange(s_cookies, {}))
        s_engine->SetSessionCookie(QUrl(ToQt(key.first)), QByteArray::fromStdString(key.second),
                                   QByteArray::fromStdString(value));
}

// Makes the graphics context that the engine needs before its library is loaded. Qt itself would make it at the
// program's start, where loading the graphics driver takes half the time until the login window.
void ShareGraphicsContext()
{
    auto& context = *new QOpenGLContext;  // never destroyed, because it must outlive the engine
    context.create();
    context.moveToThread(QCoreApplication::instance()->thread());
    qt_gl_set_global_share_context(&context);
}

void* LinkLibrary()
{
    return dlopen((ProgramFolder() / "libvelWebEngine.so").c_str(), RTLD_NOW);
}

IScriptEngine* LoadEngine()
{
    if (s_engine || s_probe != Probe::Passed)
        return s_engine;
    void* const library = LinkLibrary();
    void* const entry = library ? dlsym(library, "GetScriptEngineOfLibrary") : nullptr;
    if (!entry) {
        s_probe = Probe::Failed;
        return nullptr;
    }
    s_engine = reinterpret_cast<decltype(&GetScriptEngineOfLibrary)>(entry)();
    // The engine has set the user's locale, which may write a comma for the decimal point.
    std::setlocale(LC_NUMERIC, "C");
    HandOverCookies();
    return s_engine;
}

// Calls the functions that wait for the engine. The calls are posted, because the engine's start and its first page
// each take a tenth of a second: the windows handle their messages in between.
void ServeWaiting(Probe result)
{
    s_probe = result;
    if (s_waiting.empty())
        return;
    IScriptEngine* const engine = LoadEngine();
    for (auto& use : std::exchange(s_waiting, {}))
        PostCall([use = std::move(use), engine] { use(engine); });
}

// Loads the engine's library on a worker thread, because that takes a good part of a second. Called when a page wants
// the engine.
void LinkApart()
{
    s_probe = Probe::Linking;
    static const std::jthread worker([] {
        ShareGraphicsContext();
        LinkLibrary();
        PostCall([] { ServeWaiting(Probe::Passed); });
    });
}

// A first failure does not count: that probe runs at the program's start, when the machine may be too busy. The next
// page that wants the engine starts another probe.
void EndProbe(bool hasPassed)
{
    if (static bool s_isFirst = true; std::exchange(s_isFirst, false) && !hasPassed) {
        s_probe = Probe::NotStarted;
        if (!s_waiting.empty())
            StartWebEngineProbe();
    } else if (hasPassed && !s_waiting.empty()) {
        LinkApart();
    } else {
        ServeWaiting(hasPassed ? Probe::Passed : Probe::Failed);
    }
}

}  // namespace

void AllowWebEngine(bool isAllowed)
{
    s_isAllowed = isAllowed;
}

void StartWebEngineProbe()
{
    if (!s_isAllowed || s_probe != Probe::NotStarted)
        return;
    s_probe = Probe::Running;
    EnsureQtApplication();
    // All processes of pages come from the engine's first one. "nice" gives it the lowest priority, or a page with many
    // busy workers would hold up the user's orders.
    qputenv("QTWEBENGINE_CHROMIUM_FLAGS",
            "--disable-gpu --no-unsandboxed-zygote --log-level=3 \"--zygote-cmd-prefix=nice -n 19\" "
                + qgetenv("QTWEBENGINE_CHROMIUM_FLAGS"));

    auto* const probe = new QProcess;  // no time limit here: the probe limits its own time
    const auto end = [probe](bool hasPassed) {
        probe->deleteLater();
        PostCall([hasPassed] { EndProbe(hasPassed); });
    };
    QObject::connect(probe, &QProcess::finished,
                     [end](int code, QProcess::ExitStatus how) { end(how == QProcess::NormalExit && code == 0); });
    QObject::connect(probe, &QProcess::errorOccurred, [end](QProcess::ProcessError error) {
        if (error == QProcess::FailedToStart)
            end(false);
    });
    probe->setStandardOutputFile(QProcess::nullDevice());
    probe->setStandardErrorFile(QProcess::nullDevice());
    probe->start(ToQt((ProgramFolder() / "velWebProbe").string()), {});
}

void WithScriptEngine(std::function<void(IScriptEngine*)> use)
{
    StartWebEngineProbe();
    if (s_isAllowed && s_probe == Probe::Passed && !s_engine)
        LinkApart();
    if (s_isAllowed && (s_probe == Probe::Running || s_probe == Probe::Linking))
        s_waiting.push_back(std::move(use));
    else
        use(s_isAllowed ? LoadEngine() : nullptr);
}

void SetWebSessionCookies(cstr serverUrl, const std::vector<std::pair<CString, CString>>& cookies)
{
    for (const auto& [name, value] : cookies)
        s_cookies[{OriginOf(serverUrl), name}] = value;
    if (s_engine)
        HandOverCookies();
}

void ForgetWebSession()
{
    s_cookies.clear();
    if (s_engine)
        s_engine->ForgetAll();
}
