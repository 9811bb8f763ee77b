#pragma once

#include "protocol/broker/BrokerSession.h"
#include "simulator/broker/Broker.h"

class CEmbeddedServices;
class CLine;
struct LoginUser;

// The connection of a client to the embedded broker: its logins, and what the broker pushes to it.
class CEmbeddedSession : public IBrokerSession, private Broker::IBrokerListener {
public:
    CEmbeddedSession(std::shared_ptr<CEmbeddedServices> services, CString applicationId);
    ~CEmbeddedSession() override;

    ITSConfig Config() const override;
    CString PagesUrl() const override;
    void Start(IBrokerEvents& events) override;

    BrokerReply<ITSResultLogin> LogIn(const NyTP_LOGIN_INFO& info, std::stop_token stop) override;
    void LogOut(const NyTP_LOGOUT_INFO& info) override;
    BrokerReply<ITSResultChangePwd> ChangePassword(const NyTP_CHANGEPWD_INFO& info, std::stop_token stop) override;
    BrokerReply<ITSResultTDate> QueryDates(std::stop_token stop) override;
    BrokerReply<CString> IssueCertificate(cstr uid, cstr request, std::stop_token stop) override;

    bool IsLineOff() const override;
    void RepeatWholeDay() override;

private:
    void OnAccountNews(const Broker::AccountNews& news) override;
    void OnLineChanged(BrokerLine line);
    void TellOfEarlierDays();

    Result<CString, Broker::Refusal> OpenSession(cstr uid);
    ITSResultLogin LoginResultOf(const LoginUser& user, cstr tradeKey) const;
    ITSResultTDate Dates() const;

    const std::shared_ptr<CEmbeddedServices> m_services;
    const CString m_applicationId;
    Broker::CBroker& m_broker;
    CLine& m_line;
    IBrokerEvents* m_events = nullptr;
    // The trade key of each user who is logged in; guarded by the services' lock.
    std::map<CString, CString, LessNoCase> m_tradeKeysByUid;
    std::optional<Broker::Moment> m_lostSince;  // when the connection was lost
};
