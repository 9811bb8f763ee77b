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

// Fetches a text from the store; nothing if the store does not answer. The address contains the session's key, so the
// error text, which may quote it, is not logged.
std::optional<std::string> Fetch(cstr url, const std::stop_token& stop)
{
    Result<WebReply> reply = FetchFromWeb({.url = url}, MOST_REPLY_BYTES, stop);
    if (!reply && !stop.stop_requested())
        MainLog().Info("The strategy store did not answer");
    return reply ? std::optional(std::move(reply->body)) : std::nullopt;
}

}  // namespace

StrategyStoreConfig GetStrategyStoreConfig()
{
    CXmlDoc document;
    const bool hasOwn = document.LoadSettingsFile(GetConfig().GetInstallFolder() / CONFIG_FILE);
    if (!hasOwn && !document.LoadString(LoadRawResource(CONFIG_FILE)))
        return {};
    const pugi::xml_node result = document.GetRoot();
    StrategyStoreConfig config{result.child("StrategyStore").attribute("val").value(),
                               result.child("StrategyStoreURL").attribute("val").value()};
    config.urls.Replace("amp;", "");  // some files escape "&" twice
    return config;
}

CStrategyStoreURLMgrImp::CStrategyStoreURLMgrImp(const StrategyStoreConfig& config)
    : m_store(config.store)
    , m_templates(Split(config.urls, ';'))
{
}

CString CStrategyStoreURLMgrImp::GetTokenURL() const
{
    CString url = GetTemplate(TOKEN);
    for (const auto& [place, macro] :
         {std::pair{"{0}", "[PELM.NyDKEY]"}, {"{1}", "[VEL.USERID]"}, {"{2}", "[VEL.PELMAPPID]"}})
        url.Replace(place, macro);
    return ExpandUrlMacros(url);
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

CString CStrategyStoreURLMgrImp::GetTemplate(Page page) const
{
    if (!IsReady())
        return {};
    CString url = m_templates[page];
    url.Replace(LABELS[page], "");
    url.Replace("[PELM.STRATEGYSTORE]", m_store);
    return url;
}

CString CStrategyStoreURLMgrImp::FillToken(Page page) const
{
    CString url = GetTemplate(page);
    url.Replace("{0}", m_token);
    return ExpandUrlMacros(url);
}

bool CStrategyStore::IsAvailable()
{
    return IsLoggedIn() && CStrategyStoreURLMgrImp(GetStrategyStoreConfig()).IsReady();
}

void CStrategyStore::Open(HWND owner, cstr page)
{
    CStrategyStoreURLMgrImp urls(GetStrategyStoreConfig());
    if (!urls.IsReady())
        return;
    m_worker = std::jthread([this, owner, urls, page = CString(page), address = urls.GetTokenURL(),
                             session = m_session](std::stop_token stop) mutable {
        const std::optional<std::string> reply = Fetch(address, stop);
        if (!reply || !urls.TakeToken(*reply)) {
            return PostCall(owner, [this, session] {
                if (session == m_session)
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
