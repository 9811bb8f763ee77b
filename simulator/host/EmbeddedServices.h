#pragma once

#include "protocol/servers/Servers.h"
#include "simulator/control/ServiceContext.h"

#include <memory>

class CBrokerHost;
class CCloudShelf;
class CContentServer;
class CControlSocket;
class CDownloadShelf;
class CLoginHost;
class CMarket;
class CMarketFeed;
class CPacer;
class CPageServer;
class IQuoteFeed;
class ITradingMarket;

struct EmbeddedOptions {
    // The folder with the services' files; empty: $EMBEDDED_FOLDER, else "embedded" in the data folder.
    std::filesystem::path folder;
    std::string settings;  // lines that replace those of embedded.ini, such as "Speed = 0\nDo = step 60"
};

// Starts and owns the embedded services. They run as long as somebody holds a pointer to this object.
class CEmbeddedServices : public IServers, public std::enable_shared_from_this<CEmbeddedServices> {
public:
    // Starts the services that Shared() and GetServers() return from now on. Keep the pointer: without it they end.
    static std::shared_ptr<CEmbeddedServices> Start(const EmbeddedOptions& options);

    // The running services. If there are none, starts them with the default options, and does not wait for the market.
    static std::shared_ptr<CEmbeddedServices> Shared();

    // HasPassed: the constructor waits until the market has made up today's trades until now. Follows: the market does
    // so while the caller goes on.
    enum class Morning { HasPassed, Follows };
    explicit CEmbeddedServices(const EmbeddedOptions& options, Morning morning = Morning::HasPassed);
    ~CEmbeddedServices() override;

    std::shared_ptr<IQuoteFeed> OpenQuoteFeed() override;
    std::shared_ptr<ILoginServer> OpenLoginServer() override;
    std::unique_ptr<IBrokerSession> OpenBrokerSession(cstr applicationId) override;
    std::unique_ptr<IOrderRouter> OpenOrderRouter(IOrderRouter::Follower follower) override;

    // Runs a tester's command; returns "ok ..." or "error ..." after its effect has been posted.
    std::string Do(std::string_view command);

    ServiceContext& Context() { return m_context; }
    ITradingMarket& Market();
    CContentServer& ContentServer() { return *m_content; }
    CDownloadShelf& Downloads() { return *m_downloads; }
    IQuoteFeed& Feed();
    CLoginHost& Login() { return *m_login; }
    CBrokerHost& Trading() { return *m_broker; }
    // The server of the broker's pages; null while the broker is away, or when it could not start.
    CPageServer* Pages() { return m_isBrokerAway ? nullptr : m_pages.get(); }

private:
    void OpenFolder(const EmbeddedOptions& options);
    void OpenPages();
    void RunStartCommands();
    void OpenContentServer();
    void OpenControlSocket();

    // Members in the order in which the services start. They end in the reverse order.
    ServiceContext m_context;
    std::unique_ptr<CMarket> m_market;
    std::unique_ptr<CMarketFeed> m_feed;
    std::unique_ptr<CLoginHost> m_login;
    std::unique_ptr<CBrokerHost> m_broker;
    std::unique_ptr<CPageServer> m_pages;
    std::atomic<bool> m_isBrokerAway = false;
    std::unique_ptr<CPacer> m_pacer;
    std::unique_ptr<CDownloadShelf> m_downloads;
    std::unique_ptr<CCloudShelf> m_cloud;
    std::unique_ptr<CContentServer> m_content;
    std::unique_ptr<CControlSocket> m_socket;
};
