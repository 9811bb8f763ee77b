#pragma once

#include "modules/trade/BrokerLink.h"
#include "modules/trade/Requests.h"
#include "modules/trade/proxy/DayOrders.h"
#include "modules/trade/proxy/OrderOrigins.h"
#include "modules/trade/proxy/WorkQueue.h"
#include "platform/core/Guarded.h"

// CServiceProxy: the trade service of one broker. It runs requests. When the broker pushes an update, it stores the
// update, then posts a notice, and then publishes the reports.
class CServiceProxy final : public ITSObject, private IBrokerEvents {
public:
    // The queues for requests. Orders have their own, so they never wait for queries or look-ups, nor for each other.
    // Logins and logouts use the queue of the orders.
    enum class Lane { Orders, Queries, LookUps };
    using Work = std::function<ITSResult(IBrokerLink& link, const NyTP_ACCOUNT_INFO& account, std::stop_token stop)>;
    using NoticePoster = std::function<void(TradeNotice)>;

    CServiceProxy(std::unique_ptr<IBrokerLink> link, NoticePoster post);
    ~CServiceProxy();

    const ITSConfig& GetConfig() const override { return m_config; }
    int GetState() const override { return m_state; }
    void SetState(int state) override { m_state = state; }
    std::vector<NyTP_ACCOUNT_INFO> GetAccounts() const override { return m_accounts.Get(); }
    void AddAccount(NyTP_ACCOUNT_INFO account) override;
    void RemoveAccount(const NyTP_ACCOUNT_INFO& account) override;
    void ClearAccounts() override;
    bool LacksReports() const override;
    void AddCertificate(const CAInfo& certificate) override;
    std::optional<CAInfo> GetCertificate(int accountKind, cstr uid) const override;

    ICAPlugin* GetCAObject(cstr pluginId) { return m_link->GetCAObject(pluginId); }
    TSRequestPtr MakeRequest(Lane lane, Work work, JobTurn turn = {});

    // Asks the broker for his list of an account's orders. Returns all that is known of them afterwards.
    BrokerReply<std::vector<NyTP_QUERYORDER_RECORD>> QueryOrders(const NyTP_ACCOUNT_INFO& account,
                                                                 std::stop_token stop);

    // Takes an order as the broker's answer to it, or to a change of it, tells it. So it is known before its report
    // comes.
    void TakeAnswered(const NyTP_QUERYORDER_RECORD& order, const NyTP_ACCOUNT_INFO& account, OrderAction action);

    template <class Name>  // what CDayOrders::Find takes
    std::optional<NyTP_QUERYORDER_RECORD> FindOrder(cstr accountId, const Name& name) const
    {
        return m_cache.With([&](const Cache& cache) {
            const auto known = cache.find(accountId);
            const auto* order = known != cache.end() ? known->second.orders.Find(name) : nullptr;
            return order ? std::optional(*order) : std::nullopt;
        });
    }
    std::vector<NyTP_QUERYORDER_RECORD> FindOrders(cstr accountId, const NyTP_FILTER_INFO& filter) const;
    std::optional<ITSResultTFXQueryOI> FindPositions(cstr accountId) const;
    void ClearCache() { m_cache.Exchange({}); }

    std::atomic<int> serviceType;
    COrderOrigins orderOrigins;

private:
    struct AccountCache {
        CDayOrders orders;
        ITSResultTFXQueryOI positions;
        std::set<CString> reported;  // the keys of the orders about which the broker has pushed a report
        // true: the connection was lost after the broker last sent the whole day, so reports may be missing
        bool hasGap = false;
    };
    using Cache = std::map<CString, AccountCache>;

    void OnAccountUpdate(const AccountUpdate& update) override;
    void OnLineChanged(BrokerLine line) override;

    AccountUpdate FindMissed(const AccountUpdate& update) const;
    void Remember(AccountUpdate& update);
    void Post(const NyTP_ACCOUNT_INFO& account, TradeNotice notice);

    const ITSConfig m_config;
    const NoticePoster m_post;
    std::atomic<int> m_state = ConnState::Out;
    Guarded<std::vector<NyTP_ACCOUNT_INFO>> m_accounts;
    Guarded<std::map<std::pair<int, CString>, CAInfo>> m_certificates;  // certificates, by account kind and user
    Guarded<Cache> m_cache;
    std::unique_ptr<IBrokerLink> m_link;
    std::array<std::shared_ptr<CWorkQueue>, 3> m_queues;  // one queue for each Lane
};
