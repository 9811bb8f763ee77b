#pragma once

#include "modules/trade/BrokerLink.h"
#include "modules/trade/Requests.h"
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
    void AddCertificate(const CAInfo& certificate) override;
    std::optional<CAInfo> GetCertificate(int accountKind, cstr uid) const override;

    ICAPlugin* GetCAObject(cstr pluginId) { return m_link->GetCAObject(pluginId); }
    TSRequestPtr MakeRequest(Lane lane, Work work, JobTurn turn = {});

    std::optional<NyTP_QUERYORDER_RECORD> FindByOid(cstr accountId, cstr oid) const;
    std::optional<NyTP_QUERYORDER_RECORD> FindByOrderNo(cstr accountId, cstr orderNo) const;
    std::vector<NyTP_QUERYORDER_RECORD> FindOrders(cstr accountId, const NyTP_FILTER_INFO& filter) const;
    std::optional<ITSResultTFXQueryOI> FindPositions(cstr accountId) const;
    void ClearCache() { m_cache.Exchange({}); }

    std::atomic<int> serviceType;

private:
    struct AccountCache {
        std::map<CString, NyTP_QUERYORDER_RECORD> ordersByOid;
        std::unordered_map<CString, CString> oidsByOrderNo;
        ITSResultTFXQueryOI positions;
        // true: the connection was lost after the broker last sent the whole day, so reports may be missing
        bool hasGap = false;
    };
    using Cache = std::map<CString, AccountCache>;

    void OnAccountUpdate(const AccountUpdate& update) override;
    void OnLineChanged(BrokerLine line) override;

    AccountUpdate FindMissed(const AccountUpdate& update) const;
    void Remember(const AccountUpdate& update);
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
