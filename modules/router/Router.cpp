#include "modules/router/Router.h"

#include "modules/login/Login.h"
#include "modules/login/LoginInfo.h"
#include "modules/router/MatchRecords.h"
#include "modules/trade/embedded/Conversions.h"
#include "modules/trade/messages/MessageFeed.h"
#include "simulator/host/BrokerHost.h"
#include "simulator/host/EmbeddedServices.h"
#include "simulator/host/LoginHost.h"

namespace {

// Each stands for the embedded broker's one customer, with securities and futures.
const std::vector<CString> accountNumbers = {"0000001", "1000001", "1234567"};

// Copies the embedded broker's reports into the router's stores for as long as it lives.
class CRouterConnection : private Broker::IBrokerListener {
public:
    explicit CRouterConnection(TORInfo info)
        : m_info(std::move(info))
    {
        m_services->Trading().Core().AddListener(*this);
    }

    ~CRouterConnection()
    {
        m_services->Trading().Core().RemoveListener(*this);
        for (const TORInfo::Entry& entry : m_info.entries) {
            for (cstr number : accountNumbers)
                ReplaceMessages(entry.name, number, {});
        }
    }

    std::vector<CString> SalesIds() const { return Split(m_info.salesIds, ',', EmptyParts::Skip); }

    int Verify(const TORParamVerify& request) const
    {
        if (std::ranges::find(accountNumbers, request.account) == accountNumbers.end())
            return TORStatus::UnknownAccount;
        const LoginVerdict verdict = m_services->Login().Service().Check({request.userId, request.password});
        if (verdict.code != LoginCode::Accepted)
            return verdict.isLocked ? TORStatus::Locked : TORStatus::WrongPassword;
        return verdict.user.hasOrderRouter ? TORStatus::Good : TORStatus::NoRight;
    }

private:
    void OnAccountNews(const Broker::AccountNews& news) override
    {
        const AccountUpdate update = ToRecord(news);
        const auto entry = std::ranges::find(m_info.entries, update.account.kind, &TORInfo::Entry::code);
        if (entry == m_info.entries.end())
            return;
        for (cstr number : accountNumbers)
            (update.isWholeDay ? ReplaceMessages : AppendMessages)(entry->name, number, MatchRecordsOf(update, number));
    }

    const std::shared_ptr<CEmbeddedServices> m_services = CEmbeddedServices::Shared();
    const TORInfo m_info;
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
    if (TORInfo info = VELSGetTORInfo(); VELSIsLogin() && info.kind != 0 && !info.address.empty())
        s_connection.emplace(std::move(info));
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
