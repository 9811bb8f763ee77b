#pragma once

#include "modules/trade/BrokerLink.h"
#include "simulator/broker/Broker.h"

class CEmbeddedServices;
class CLine;
struct LoginUser;

// The link to the broker in our own process. One that sends orders and queries by another way
// can derive from it and keep its session and its pushes.
class CEmbeddedLink : public IBrokerLink, private Broker::IBrokerListener {
public:
    explicit CEmbeddedLink(CString applicationId);
    ~CEmbeddedLink() override;

    ITSConfig Config() const override;
    void Start(IBrokerEvents& events) override;

    BrokerReply<ITSResultLogin> LogIn(const NyTP_LOGIN_INFO& info, std::stop_token stop) override;
    void LogOut(const NyTP_LOGOUT_INFO& info) override;
    BrokerReply<ITSResultChangePwd> ChangePassword(const NyTP_CHANGEPWD_INFO& info, std::stop_token stop) override;
    BrokerReply<ITSResultTDate> QueryDates(std::stop_token stop) override;

    std::vector<NyTP_ORDER_RESULT> SendOrders(const NyTP_ORDER_INFO& info, std::stop_token stop) override;

    BrokerReply<std::vector<NyTP_QUERYORDER_RECORD>> QueryOrders(Account account, std::stop_token stop) override;
    BrokerReply<std::vector<NyTP_HOLDING>> QueryHoldings(Account account, std::stop_token stop) override;
    BrokerReply<std::vector<NyTP_TFX_QUERYOI_REC>> QueryPositions(Account account, std::stop_token stop) override;
    BrokerReply<CString> QueryPage(Account account, cstr page, const std::vector<CString>& parameters,
                                   std::stop_token stop) override;

protected:
    bool IsLineOff() const;
    bool HasSession() const;
    void RepeatWholeDay();  // pushes each account anew, if anybody is logged in

private:
    void OnAccountNews(const Broker::AccountNews& news) override;
    void OnLineChanged(bool isUp);

    Result<CString, Broker::Refusal> OpenSession(cstr uid);
    ITSResultLogin LoginResultOf(const LoginUser& user, cstr tradeKey) const;
    ITSResultTDate Dates() const;
    Broker::CBroker::Answers Deliver(const NyTP_ORDER_INFO& info);
    std::optional<BrokerError> Admit(Account account, std::stop_token stop) const;

    const std::shared_ptr<CEmbeddedServices> m_services;
    const CString m_applicationId;
    Broker::CBroker& m_broker;
    CLine& m_line;
    IBrokerEvents* m_events = nullptr;
    std::map<CString, CString> m_tradeKeysByUid;  // under the services' lock
};
