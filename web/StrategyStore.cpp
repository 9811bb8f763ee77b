#include "web/StrategyStore.h"

#include "app/UrlMacros.h"
#include "app/settings/Config.h"
#include "modules/log/Log.h"
#include "modules/xml/XmlDoc.h"
#include "platform/resources/Resources.h"
#include "platform/system/Launch.h"
#include "platform/web/WebFetch.h"
#include "platform/windows/Messaging.h"
#include "services/Session.h"
#include "web/WebAccess.h"

#include <json/json.h>

namespace {

constexpr const char* CONFIG_FILE = "StrategyStoreURL.xml";
constexpr const char* LABELS[] = {"Token:", "Home:", "My:", "strategy:"};
constexpr std::size_t MOST_REPLY_BYTES = 64 << 10;

// Fetches a text from the store; empty if the store does not answer. The address contains the session's key, so the
// error text, which may quote it, is not logged.
std::string Fetch(cstr url, const std::stop_token& stop)
{
    const Result<WebReply> reply = FetchFromWeb({.url = url}, MOST_REPLY_BYTES, stop);
    if (!reply && !stop.stop_requested())
        MainLog().Info("The strategy store did not answer");
    return reply ? reply->body : "";
}

}  // namespace

CStrategyStoreURLMgrImp::CStrategyStoreURLMgrImp()
{
    CXmlDoc document;
    if (!document.LoadSettingsFile(GetConfig().GetInstallFolder() / CONFIG_FILE))
        std::ignore = document.LoadString(LoadRawResource(CONFIG_FILE));
    m_store = document.GetRoot().child("StrategyStore").attribute("val").value();
    CString urls = document.GetRoot().child("StrategyStoreURL").attribute("val").value();
    urls.Replace("amp;", "");  // some files escape "&" twice
    m_templates = Split(urls, ';');
}

bool CStrategyStoreURLMgrImp::TakeToken(std::string_view reply)
try {
    Json::Value root;
    std::istringstream(std::string(reply)) >> root;
    const Json::Value& result = root["Result"];
    if (!root["Success"].asBool() || result["token"].asString().empty())
        return false;
    m_token = result["token"].asString();
    if (result.isMember("logout"))
        m_logoutURL = result["logout"].asString();
    return true;
} catch (const Json::Exception&) {
    return false;
}

CString CStrategyStoreURLMgrImp::GetURL(Page page, const std::vector<CString>& values) const
{
    if (!IsReady())
        return {};
    CString url = m_templates[page];
    url.Replace(LABELS[page], "");
    url.Replace("[PELM.STRATEGYSTORE]", m_store);
    for (std::size_t i = 0; i < values.size(); ++i)
        url.Replace(fmt::format("{{{}}}", i), values[i]);
    return ExpandUrlMacros(url);
}

bool CStrategyStore::IsAvailable()
{
    return IsLoggedIn() && CStrategyStoreURLMgrImp().IsReady();
}

void CStrategyStore::Open(HWND owner, cstr page)
{
    CStrategyStoreURLMgrImp urls;
    if (!urls.IsReady())
        return;
    m_worker = std::jthread([this, owner, urls, page = CString(page), address = urls.GetTokenURL(),
                             session = m_session](std::stop_token stop) mutable {
        if (!urls.TakeToken(Fetch(address, stop))) {
            return PostCall(owner, [stop] {
                if (!stop.stop_requested())  // the user has neither logged out nor asked for another page
                    TellPageMissing();
            });
        }
        PostCall(owner, [this, urls, page, session] {
            if (session != m_session)
                return EndToken(urls.GetLogoutURL());
            m_logoutURL = urls.GetLogoutURL();
            OpenSecretAddress(page == "My"         ? urls.GetMyURL()
                              : page == "Strategy" ? urls.GetStrategyURL()
                                                   : urls.GetHomeURL());
        });
    });
}

// Ends the token. Pages that are still waiting for a token don't open any more, or they would open for the next user.
void CStrategyStore::LogOut()
{
    ++m_session;
    m_worker = {};
    EndToken(std::exchange(m_logoutURL, {}));
}

void CStrategyStore::EndToken(cstr logoutURL)
{
    if (!logoutURL.empty())
        m_worker = std::jthread([url = CString(logoutURL)](std::stop_token stop) { Fetch(url, stop); });
}
