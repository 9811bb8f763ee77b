#pragma once

#include "modules/trade/embedded/EmbeddedLink.h"
#include "modules/trade/plugin/PluginRows.h"
#include "modules/trade/plugin/PluginTimer.h"
#include "platform/core/Guarded.h"

// Sends orders and queries through the broker's plug-in. Logins, dates and pushes have no page: they go the direct way.
class CPluginLink : public CEmbeddedLink, private Ts::ILotUnits {
public:
    CPluginLink(CString applicationId, Ts::ITSObj& plugin);
    ~CPluginLink() override;  // releases the plug-in

    BrokerReply<ITSResultLogin> LogIn(const NyTP_LOGIN_INFO& info, std::stop_token stop) override;
    void LogOut(const NyTP_LOGOUT_INFO& info) override;
    BrokerReply<ITSResultChangePwd> ChangePassword(const NyTP_CHANGEPWD_INFO& info, std::stop_token stop) override;

    std::vector<NyTP_ORDER_RESULT> SendOrders(const NyTP_ORDER_INFO& info, std::stop_token stop) override;

    BrokerReply<std::vector<NyTP_QUERYORDER_RECORD>> QueryOrders(Account account, std::stop_token stop) override;
    BrokerReply<std::vector<NyTP_HOLDING>> QueryHoldings(Account account, std::stop_token stop) override;
    BrokerReply<std::vector<NyTP_TFX_QUERYOI_REC>> QueryPositions(Account account, std::stop_token stop) override;
    BrokerReply<CString> QueryPage(Account account, cstr page, const std::vector<CString>& parameters,
                                   std::stop_token stop) override;

private:
    int GetLotUnits(cstr symbol) override;

    std::vector<NyTP_ORDER_RESULT> PostOrders(OrderAction action, std::span<const NyTP_ORDER_ROW> rows,
                                              std::stop_token stop);

    template <class Given>
    auto Query(Account account, int marketType, int command, Ts::Row row, std::stop_token stop);

    void TellPlugin(const NyTP_LOGIN_INFO& info, const ITSResultLogin& login);
    Ts::AccountEntry EntryOf(Account account) const;
    void KeepPassword(cstr uid, cstr password);

    Ts::ITSObj& m_plugin;
    Guarded<std::map<CString, CString>> m_passwordsByUid;  // every order carries one; wiped at the logout
    CPluginTimer m_timer;
};
