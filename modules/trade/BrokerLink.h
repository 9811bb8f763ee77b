#pragma once

#include "modules/trade/TradeProxy.h"

// IBrokerLink: the one way from the trade proxy to a broker. Calls come from several threads at once and block until
// the answer is there, the link's time-out has passed, or `stop` is asked for.
class IBrokerLink {
public:
    virtual ~IBrokerLink() = default;  // no event comes after it

    virtual ITSConfig Config() const = 0;
    virtual void Start(IBrokerEvents& events) = 0;

    // Session
    virtual BrokerReply<ITSResultLogin> LogIn(const NyTP_LOGIN_INFO& info, std::stop_token stop) = 0;
    virtual void LogOut(const NyTP_LOGOUT_INFO& info) = 0;
    virtual BrokerReply<ITSResultChangePwd> ChangePassword(const NyTP_CHANGEPWD_INFO& info, std::stop_token stop) = 0;
    virtual BrokerReply<ITSResultTDate> QueryDates(std::stop_token stop) = 0;

    // Sends exactly once; the rows are of one account. One result a row. NotSent only when it is certain that
    // nothing left this machine; Refused and Accepted only on the broker's word; Unknown in every other case.
    virtual std::vector<NyTP_ORDER_RESULT> TransmitOrders(const NyTP_ORDER_INFO& info, std::stop_token stop) = 0;

    // Queries. Orders come with their details, which include the fills.
    using Account = const NyTP_ACCOUNT_INFO&;
    virtual BrokerReply<std::vector<NyTP_QUERYORDER_RECORD>> QueryOrders(Account account, std::stop_token stop) = 0;
    virtual BrokerReply<std::vector<NyTP_HOLDING>> QueryHoldings(Account account, std::stop_token stop) = 0;
    virtual BrokerReply<std::vector<NyTP_TFX_QUERYOI_REC>> QueryPositions(Account account, std::stop_token stop) = 0;
    virtual BrokerReply<CString> QueryPage(Account account, cstr page, const std::vector<CString>& parameters,
                                           std::stop_token stop) = 0;

    virtual BrokerReply<CString> QueryContact(Account, std::stop_token) { return BrokerError{TradeError::NotOffered}; }

    // Certificates, for a broker whose logins bring them. A check answers the broker's complaint, if it has one.
    virtual ICAPlugin* GetCAObject(cstr /*pluginId*/) { return nullptr; }
    virtual BrokerReply<CertificateState> FetchCertificate(const CAInfo&, std::stop_token)
    {
        return BrokerError{TradeError::NotOffered};
    }
    virtual BrokerReply<CString> CheckSignature(const NyTP_CASIGNCHECK&, std::stop_token)
    {
        return BrokerError{TradeError::NotOffered};
    }
};
