#include "platform/web/WebEngine.h"

#include "platform/drawing/internal/QtBridge.h"
#include "platform/web/internal/RemotePage.h"
#include "platform/web/internal/SiteCookies.h"

#include <QNetworkCookie>

namespace {

bool s_isAllowed = true;
std::shared_ptr<CEngineProcess> s_reserve;  // for the next page, which need not wait for its start

}  // namespace

void AllowWebEngine(bool isAllowed)
{
    s_isAllowed = isAllowed;
}

void StartWebEngine()
{
    if (s_isAllowed && (!s_reserve || s_reserve->IsOver()))
        s_reserve = std::make_shared<CEngineProcess>();
}

std::shared_ptr<CEngineProcess> TakeWebEngine(cstr site, bool isTrusted)
{
    if (!s_isAllowed)
        return nullptr;
    StartWebEngine();
    const auto engine = std::exchange(s_reserve, std::make_shared<CEngineProcess>());
    engine->Begin(QUrl(ToQt(site)), isTrusted);
    return engine;
}

void SetWebSessionCookies(cstr serverUrl, const std::vector<std::pair<CString, CString>>& cookies)
{
    const QUrl server(ToQt(serverUrl));
    SetSessionServer(server);
    for (const auto& [name, value] : cookies) {
        QNetworkCookie cookie(QByteArray::fromStdString(name), QByteArray::fromStdString(value));
        cookie.setPath("/");
        cookie.setHttpOnly(true);
        cookie.setSecure(server.scheme() == "https");
        KeepCookie(server, true, cookie.toRawForm());
    }
}

void ForgetWebSession()
{
    ForgetCookies();
    for (CEngineProcess* engine : CEngineProcess::GetAll())
        engine->LogOut();
}
