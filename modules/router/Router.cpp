/*
 * Holds at most one connection to the order router and stores the reports that come through it as
 * trade messages. TORConnect creates the connection, Store receives its updates, and disconnecting
 * empties the stored messages again. The result of TORVerify is kept under its handle until
 * TORRelease or TORProxyFini.
 */
#include "modules/router/Router.h"

#include "modules/login/Login.h"
#include "modules/login/LoginInfo.h"
#include "modules/router/MatchRecords.h"
#include "modules/trade/messages/MessageFeed.h"
#include "protocol/servers/Servers.h"

namespace {

// CRouterConnection: the connection to the order router. While it exists, the customers' order reports are stored as
// trade messages.
class CRouterConnection {
public:
    CRouterConnection(IServers& servers, TORInfo info)
        : m_info(std::move(info))
        , m_router(servers.OpenOrderRouter(std::bind_front(&CRouterConnection::Store, this)))
    {
    }

    ~CRouterConnection()
    {
        // The numbers must be read while the router exists. It is closed before the messages are
        // emptied, so that no late report fills them again.
        const std::vector<CString> accountNumbers = m_router->AccountNumbers();
        m_router.reset();
        for (const TORInfo::Entry& entry : m_info.entries) {
            for (cstr number : accountNumbers)
                ReplaceMessages(entry.name, number, {});
        }
    }

    std::vector<CString> SalesIds() const { return Split(m_info.salesIds, ',', EmptyParts::Skip); }
    int Verify(const TORParamVerify& request) const { return m_router->Verify(request); }

private:
    void Store(cstr number, const AccountUpdate& update) const
    {
        // Updates for a kind of account without an entry are dropped.
        const auto entry = std::ranges::find(m_info.entries, update.account.kind, &TORInfo::Entry::code);
        if (entry != m_info.entries.end())
            (update.isWholeDay ? ReplaceMessages : AppendMessages)(entry->name, number, MatchRecordsOf(update, number));
    }

    // Must stay declared before m_router: members are built in this order, and the router's
    // callback reads m_info.
    const TORInfo m_info;
    std::unique_ptr<IOrderRouter> m_router;
};

HWND s_window;
std::optional<CRouterConnection> s_connection;
std::map<LPARAM, int> s_statusesByHandle;
LPARAM s_lastHandle = 0;

}  // namespace

BOOL TORProxyInit(HWND window)
{
    s_window = window;
    return IsWindow(window);
}

void TORProxyFini()
{
    TORDisConnect();
    s_statusesByHandle.clear();
    s_window = nullptr;
}

BOOL TORConnect()
{
    TORDisConnect();
    const std::shared_ptr<IServers> servers = GetServers();
    // Builds the connection in place, since the router's callback holds its address.
    if (TORInfo info = VELSGetTORInfo(); servers && VELSIsLogin() && info.kind != 0 && !info.address.empty())
        s_connection.emplace(*servers, std::move(info));
    return s_connection.has_value();
}

void TORDisConnect()
{
    s_connection.reset();
}

std::optional<std::vector<CString>> TORGetSalesAuth()
{
    return s_connection ? std::optional(s_connection->SalesIds()) : std::nullopt;
}

LPARAM TORVerify(const TORParamVerify& request)
{
    // The message is posted, not sent, so the window's thread handles it only after this function
    // has stored the status. Handles start at 1, which leaves 0 for failure.
    if (!s_connection || !PostMessage(s_window, WM_ROUTER_EVENT, 0, ++s_lastHandle))
        return 0;
    s_statusesByHandle[s_lastHandle] = s_connection->Verify(request);
    return s_lastHandle;
}

int TORGetInterfaceVerify(LPARAM handle)
{
    const auto found = s_statusesByHandle.find(handle);
    return found != s_statusesByHandle.end() ? found->second : TORStatus::Unknown;
}

void TORRelease(LPARAM handle)
{
    s_statusesByHandle.erase(handle);
}
