#pragma once

#include "modules/trade/BrokerLink.h"
#include "modules/trade/plugin/CertificateStore.h"
#include "modules/trade/plugin/PluginRows.h"
#include "modules/trade/plugin/PluginTimer.h"
#include "platform/core/Guarded.h"

// Sends orders and queries through the broker's plug-in. Logins, trading dates and pushed reports go through
// IBrokerSession.
class CPluginLink : public IBrokerLink, private Ts::ILotUnits {
public:
    CPluginLink(std::unique_ptr<IBrokerSession> session, Ts::ITSObj& plugin);
    ~CPluginLink() override;  // releases the plug-in

    ITSConfig Config() const override;
    void Start(IBrokerEvents& events) override { m_session->Start(events); }

    BrokerReply<ITSResultLogin> LogIn(const NyTP_LOGIN_INFO& info, std::stop_token stop) override;
    void LogOut(const NyTP_LOGOUT_INFO& info) override;
    BrokerReply<ITSResultChangePwd> ChangePassword(const NyTP_CHANGEPWD_INFO& info, std::stop_token stop) override;
    BrokerReply<ITSResultTDate> QueryDates(std::stop_token stop) override { return m_session->QueryDates(stop); }

    std::vector<NyTP_ORDER_RESULT> TransmitOrders(const NyTP_ORDER_INFO& info, std::stop_token stop) override;

    BrokerReply<std::vector<NyTP_QUERYORDER_RECORD>> QueryOrders(Account account, std::stop_token stop) override;
    BrokerReply<std::vector<NyTP_HOLDING>> QueryHoldings(Account account, std::stop_token stop) override;
    BrokerReply<std::vector<NyTP_TFX_QUERYOI_REC>> QueryPositions(Account account, std::stop_token stop) override;
    BrokerReply<CString> QueryPage(Account account, cstr page, const std::vector<CString>& parameters,
                                   std::stop_token stop) override;
    BrokerReply<CString> QueryContact(Account account, std::stop_token stop) override;

    ICAPlugin* GetCAObject(cstr pluginId) override;
    BrokerReply<CertificateState> FetchCertificate(const CAInfo& certificate, std::stop_token stop) override;
    BrokerReply<CString> CheckSignature(const NyTP_CASIGNCHECK& check, std::stop_token stop) override;

private:
    // The secrets of one user who is logged in.
    struct Secrets {
        std::map<CString, CSecret> passwords;  // for each account ID: the password with which its orders are sent
        CSecret authKey;
        std::vector<CAInfo> certificates;
    };

    int GetLotUnits(cstr symbol) override;

    std::vector<NyTP_ORDER_RESULT> PostOrders(OrderAction action, std::span<const NyTP_ORDER_ROW> rows,
                                              std::stop_token stop);

    // Signs the rows with the account's certificate. The result is empty if the account needs none.
    Result<Ts::SignatureList> Sign(OrderAction action, std::span<const NyTP_ORDER_ROW> rows);

    template <class Given>
    auto Query(Account account, int marketType, int command, Ts::Row row, std::stop_token stop);

    template <class GivenOrder, class GivenFill>
    auto QueryWithFills(Account account, int marketType, int command, Ts::Row row, int fillCommand,
                        std::stop_token stop);

    void TellPlugin(const NyTP_LOGIN_INFO& info, const ITSResultLogin& login);
    Ts::AccountEntry EntryOf(Account account) const;

    const std::unique_ptr<IBrokerSession> m_session;
    Ts::ITSObj& m_plugin;
    Guarded<std::map<CString, Secrets, LessNoCase>> m_secretsByUid;
    CCertificateStore m_certificates;
    CPluginTimer m_timer;
};
