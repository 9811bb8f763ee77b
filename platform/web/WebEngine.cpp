#include "platform/web/WebEngine.h"

#include "platform/drawing/internal/QtBridge.h"
#include "platform/web/internal/ScriptView.h"

namespace {

bool s_isAllowed = true;
// The processes of trusted pages and of the user's, from the first such page until he logs out.
std::map<PageKind, std::shared_ptr<CEngineProcess>> s_engines;
std::map<std::pair<CString, CString>, CString> s_cookies;  // by server and name

void HandOver(const std::pair<CString, CString>& serverAndName, cstr value)
{
    if (const auto engine = s_engines.find(PageKind::Trusted); engine != s_engines.end())
        engine->second->Call(0, EngineCall::SetCookie, QUrl(ToQt(serverAndName.first)),
                             QByteArray::fromStdString(serverAndName.second), QByteArray::fromStdString(value));
}

std::shared_ptr<CEngineProcess> EngineFor(PageKind kind)
{
    if (kind == PageKind::Strange)
        return std::make_shared<CEngineProcess>();
    std::shared_ptr<CEngineProcess>& engine = s_engines[kind];
    if (!engine || engine->IsOver()) {
        engine = std::make_shared<CEngineProcess>();
        if (kind == PageKind::Trusted) {
            for (const auto& [serverAndName, value] : s_cookies)
                HandOver(serverAndName, value);
        }
    }
    return engine;
}

}  // namespace

void AllowWebEngine(bool isAllowed)
{
    s_isAllowed = isAllowed;
}

void StartWebEngine()
{
    WithScriptEngine(PageKind::Trusted, [](const auto&) {});
}

void WithScriptEngine(PageKind kind, std::function<void(std::shared_ptr<CEngineProcess>)> use)
{
    constexpr int mostFailedStarts = 2;  // the first may fail because the machine is too busy
    if (!s_isAllowed || CEngineProcess::GetFailedStarts() >= mostFailedStarts)
        return use(nullptr);
    const std::shared_ptr<CEngineProcess> engine = EngineFor(kind);
    engine->WhenStarted([kind, use = std::move(use), engine](bool hasStarted) {
        hasStarted ? use(engine) : WithScriptEngine(kind, use);
    });
}

void SetWebSessionCookies(cstr serverUrl, const std::vector<std::pair<CString, CString>>& cookies)
{
    for (const auto& [name, value] : cookies) {
        const std::pair serverAndName(OriginOf(serverUrl), name);
        s_cookies[serverAndName] = value;
        HandOver(serverAndName, value);
    }
}

void ForgetWebSession()
{
    s_cookies.clear();
    for (const auto& [kind, engine] : std::exchange(s_engines, {}))
        engine->LogOut();
}
