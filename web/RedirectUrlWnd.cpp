#include "web/RedirectUrlWnd.h"

#include "app/StockMgrUtil.h"
#include "app/UserValues.h"
#include "app/WebRequest.h"
#include "modules/login/LoginTypes.h"
#include "modules/utility/NetUtil.h"
#include "platform/web/WebEngine.h"
#include "platform/windows/MessageLoop.h"
#include "services/Session.h"
#include "web/WebAccess.h"

#include <json/json.h>

namespace {

constexpr std::size_t mostMapBytes = 1 << 20, mostTexts = 1000;

PageMapNode ReadNode(const Json::Value& value)
{
    PageMapNode node{value["id"].asString(), value["text"].asString(), value["url"].asString()};
    if (!MayPageOpen(node.url))
        node.url.clear();
    for (const Json::Value& child : value["children"])
        node.children.push_back(ReadNode(child));
    return node;
}

}  // namespace

CString PageMapNode::FindUrl(cstr wantedId) const
{
    for (const PageMapNode& child : children) {
        if (const CString found = child.id == wantedId ? child.url : child.FindUrl(wantedId); !found.empty())
            return found;
    }
    return {};
}

const MessageMap CRedirectUrlWnd::s_messages{&CWnd::s_messages, {{WM_LOGIN_EVENT, &CRedirectUrlWnd::OnLoginEvent}}};

BOOL CRedirectUrlWnd::Create(CWnd* manager)
{
    s_instance = this;
    return CreateMessageWindow(manager) && GetStockMgr()->AddNotifyWnd(GetSafeHwnd());
}

void CRedirectUrlWnd::FetchMap()
{
    m_retry.Cancel();
    const CString url = fmt::format("{}/z/xz/pagemapjsonkelo.velhtm?App={}&sFilter={}&sFeatures={}",
                                    GetContentServerUrl(), UrlEncode(GetAppInfo("APPID")),
                                    UrlEncode(GetUserValue("DATASET")), UrlEncode(GetUserValue("FEATURES")));
    if (url == m_url)
        return;
    m_worker = std::jthread([this, url, request = MakeWebRequest(url), self = GetSafeHwnd()](std::stop_token stop) {
        const Result<WebReply> reply = FetchFromWeb(request, mostMapBytes, stop);
        PostCall(self, [this, url, stop, json = reply ? reply->body : std::string()] {
            if (!stop.stop_requested() && !TakeMap(url, json))
                m_retry.AskAgain();
        });
    });
}

CString* CRedirectUrlWnd::FindWorkspaceText(int frameNo, int workspace, int key)
{
    const std::array id{frameNo, workspace, key};
    return m_workspaceTexts.size() < mostTexts || m_workspaceTexts.contains(id) ? &m_workspaceTexts[id] : nullptr;
}

void CRedirectUrlWnd::OnLoginEvent(int kind, const VELS_NOTIFY* notice)
{
    if (kind != VelsNotify::Call || notice->code != VelsCall::ConnectionState)
        return;
    const int state = ToInt(notice->text);
    if (state == ConnState::In) {
        SetUser(GetLoginUser());
        FetchMap();
    } else if (state == ConnState::Out || state == ConnState::UnderWay) {
        m_worker = {};
        m_retry.Cancel();
        m_strategyStore.LogOut();
        m_workspaceTexts.clear();
        TakeMap("", "{}");
    }
    // Posted: when the server orders a new login, the user is logged out and in again at once. His logins at other
    // sites stay then, and what he types there.
    if (state == ConnState::Out)
        PostCall(GetSafeHwnd(), [this] {
            if (!IsLoggedIn())
                SetUser("");
        });
}

void CRedirectUrlWnd::SetUser(cstr user)
{
    if (const CString before = std::exchange(m_user, user); !before.empty() && before != user)
        ForgetWebSession();
}

bool CRedirectUrlWnd::TakeMap(cstr url, cstr json)
try {
    Json::Value root;
    std::istringstream(json) >> root;
    m_map = ReadNode(root);
    m_url = url;
    m_json = json;
    std::erase_if(m_listeners, [](HWND window) { return !::PostMessage(window, WM_PAGE_MAP_CHANGED); });
    return true;
} catch (const Json::Exception&) {
    return false;
}
