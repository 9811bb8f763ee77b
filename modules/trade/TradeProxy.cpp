#include "modules/trade/TradeProxy.h"

#include "modules/log/Log.h"
#include "modules/login/NoticeTable.h"
#include "modules/trade/TradeObject.h"
#include "modules/trade/plugin/PluginLink.h"
#include "modules/trade/plugin/PluginLoader.h"
#include "modules/trade/proxy/ServiceProxy.h"
#include "protocol/servers/Servers.h"

namespace {

struct Proxy {
    Guarded<CNoticeTable<TradeNotice>> notices;
    // Must be the last member: services post notices until they are destroyed.
    Guarded<std::vector<std::unique_ptr<CServiceProxy>>> services;
};

Proxy& TheProxy()
{
    static Proxy proxy;
    return proxy;
}

CServiceProxy* FindService(cstr tsid)
{
    return TheProxy().services.With([&](const auto& services) {
        const auto found =
            std::ranges::find(services, tsid, [](const auto& service) { return service->GetConfig().tsid; });
        return found != services.end() ? found->get() : nullptr;
    });
}

void PostNotice(HWND window, TradeNotice notice)
{
    const int kind = notice.kind;
    TheProxy().notices.With(
        [&](auto& notices) { PostMessage(window, WM_TRADE_NOTICE, kind, notices.Add(std::move(notice))); });
}

BOOL Fail(const NyT_LAST_ERROR& error)
{
    TradeLog().Error("The trade service {} cannot be used: {}", error.source, error.text);
    NyTSetLastError(error);
    return FALSE;
}

}  // namespace

BOOL NyTPInit(HWND window)
{
    if (!IsWindow(window))
        return FALSE;
    // Earlier connections must end before the plug-in is loaded for the new one. There is only one plug-in, and their
    // end releases it.
    NyTPFini();

    const std::shared_ptr<IServers> servers = GetServers();
    auto session = servers ? servers->OpenBrokerSession(NyTGetClientInfo().applicationId) : nullptr;
    if (!session || session->PagesUrl().empty())
        return Fail({NyT_LAST_ERROR::NoServerAddress, "tsKORVAN", "there is no server for its pages"});
    const Result<Ts::ITSObj*> plugin = LoadTradePlugin(session->PagesUrl(), VELLogFolder());
    if (!plugin)
        return Fail({NyT_LAST_ERROR::ConfigurationRefused, "tsKORVAN", plugin.error().detail});

    std::vector<std::unique_ptr<IBrokerLink>> links;
    links.push_back(std::make_unique<CPluginLink>(std::move(session), **plugin));
    return NyTPInit(window, std::move(links));
}

BOOL NyTPInit(HWND window, std::vector<std::unique_ptr<IBrokerLink>> links)
{
    if (!IsWindow(window))
        return FALSE;
    std::vector<std::unique_ptr<CServiceProxy>> services;
    for (auto& link : links) {
        services.push_back(std::make_unique<CServiceProxy>(std::move(link), std::bind_front(PostNotice, window)));
        const ITSConfig& config = services.back()->GetConfig();
        if (config.tsid.empty())
            return Fail({NyT_LAST_ERROR::NoConfiguration, config.name, "it has no id"});
        if (config.host.empty() || config.path.empty())
            return Fail({NyT_LAST_ERROR::NoServerAddress, config.tsid, "it names no server"});
    }
    NyTSetLastError(std::nullopt);
    TheProxy().services.Exchange(std::move(services));
    return TRUE;
}

void NyTPFini()
{
    TheProxy().services.Exchange({});
    TheProxy().notices.Exchange({});
}

int NyTPGetTSCount()
{
    return TheProxy().services.With([](const auto& services) { return static_cast<int>(services.size()); });
}

BOOL NyTPGetTSInfo(int index, NyTP_TSINFO& info)
{
    return TheProxy().services.With([&](const auto& services) {
        if (index < 0 || index >= std::ssize(services))
            return FALSE;
        info = {services[index]->GetConfig().tsid, services[index]->GetConfig().name};
        return TRUE;
    });
}

ITSObject* NyTPGetTSObject(cstr tsid)
{
    return FindService(tsid);
}

ICAPlugin* NyTPGetCAObject(cstr pluginId)
{
    return TheProxy().services.With([&](const auto& services) -> ICAPlugin* {
        for (const auto& service : services) {
            if (ICAPlugin* plugin = service->GetCAObject(pluginId))
                return plugin;
        }
        return nullptr;
    });
}

std::string_view NyTLoadBitmap(cstr tsid)
{
    const CServiceProxy* service = FindService(tsid);
    return service ? service->GetConfig().logo : std::string_view();
}

TradeNotice NyTGetNotify(LPARAM handle)
{
    return TheProxy().notices.With([&](auto& notices) { return notices.Take(handle).value_or(TradeNotice()); });
}

void NyTClearAllCache(cstr tsid)
{
    if (CServiceProxy* service = FindService(tsid))
        service->ClearCache();
}

int NyTGetTSServiceType(cstr tsid)
{
    const CServiceProxy* service = FindService(tsid);
    return service ? service->serviceType.load() : 0;
}

void NyTSetTSServiceType(cstr tsid, int bits)
{
    if (CServiceProxy* service = FindService(tsid))
        service->serviceType = bits;
}
