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

}  // namespace

std::shared_ptr<CEngineProcess> EngineFor(PageKind kind)
{
    if (!s_isAllowed)
        return nullptr;
    if (const auto shared = s_engines.find(kind); shared != s_engines.end() && !shared->second->IsOver())
        return shared->second;
    const auto engine = std::make_shared<CEngineProcess>();
    if (kind != PageKind::Strange)
        s_engines[kind] = engine;
    if (kind == PageKind::Trusted) {
        for (const auto& [serverAndName, value] : s_cookies)
            HandOver(serverAndName, value);
    }
    return engine;
}

void AllowWebEngine(bool isAllowed)
{
    s_isAllowed = isAllowed;
}

void StartWebEngine()
{
    EngineFor(PageKind::Trusted);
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
    const std::shared_ptr<CEngineProcess> trusted = s_engines[PageKind::Trusted];
    for (CEngineProcess* engine : CEngineProcess::GetAll())
        engine->LogOut(engine == trusted.get());
    s_engines.clear();
}
