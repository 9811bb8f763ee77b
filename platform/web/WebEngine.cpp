#include "platform/web/WebEngine.h"

#include "platform/drawing/internal/QtBridge.h"
#include "platform/web/internal/EngineProcess.h"

namespace {

bool s_isAllowed = true;
std::shared_ptr<CEngineProcess> s_engine, s_trustedEngine;
QUrl s_sessionServer;
QByteArrayList s_sessionCookies;

void SendSessionCookies()
{
    for (const QByteArray& cookie : s_sessionCookies)
        s_trustedEngine->Call(0, EngineCall::SetCookie, s_sessionServer, cookie);
}

}  // namespace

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
    std::shared_ptr<CEngineProcess>& engine = isTrusted ? s_trustedEngine : s_engine;
    if (!engine || engine->IsOver()) {
        engine = std::make_shared<CEngineProcess>(isTrusted);
        if (isTrusted)
            SendSessionCookies();
    }
    return engine;
}

void SetWebSessionCookies(cstr serverUrl, const std::vector<std::pair<CString, CString>>& cookies)
{
    s_sessionServer = QUrl(ToQt(serverUrl));
    s_sessionCookies.clear();
    for (const auto& [name, value] : cookies) {
        s_sessionCookies << QByteArray::fromStdString(fmt::format(
            "{}={}; path=/; HttpOnly{}", name, value, s_sessionServer.scheme() == "https" ? "; secure" : ""));
    }
    if (s_trustedEngine)
        SendSessionCookies();
}

void ForgetWebSession()
{
    s_sessionCookies.clear();
    for (const auto& engine : {s_trustedEngine, s_engine}) {
        if (engine && engine->IsUsed()) {
            engine->LogOut();
            GetWebEngine(engine->IsTrusted());  // the next page need not wait for its start
        }
    }
}
