#pragma once

#include "modules/trade/TradeProxy.h"

constexpr int unknownSession = -1;  // of an order for futures if the broker's answer leaves it out; his lists tell it

// The only way from the trade proxy to a broker. Several threads may call at once. A call blocks until the answer is
// there, the time is up or `stop` is requested.
class IBrokerLink {
public:
    virtual ~IBrokerLink() = default;  // no event comes after the destructor

    virtual ITSConfig Config() const = 0;
    virtual void Start(IBrokerEvents& events) = 0;

    // Logins, passwords and trading dates
    virtual BrokerReply<ITSResultLogin> LogIn(const NyTP_LOGIN_INFO& info, std::stop_token stop) = 0;
    virtual void LogOut(const NyTP_LOGOUT_INFO& info) = 0;
    virtual BrokerReply<ITSResultChangePwd> ChangePassword(const NyTP_CHANGEPWD_INFO& info, std::stop_token stop) = 0;
    virtual BrokerReply<ITSResultTDate> QueryDates(std::stop_token stop) = 0;

    // Sends the rows, which belong to one account, exactly once. Returns one result for each row: NotSent only if
    // certainly nothing has left this machine, Accepted and Refused only if the broker has said so, else Unknown.
    virtual std::vector<NyTP_ORDER_RESULT> TransmitOrders(const NyTP_ORDER_INFO& info, std::stop_token stop) = 0;

    // Queries. Orders come with their details, which include the fills.
    using Account = const NyTP_ACCOUNT_INFO&;
    virtual BrokerReply<std::vector<NyTP_QUERYORDER_RECORD>> QueryOrders(Account account, std::stop_token stop) = 0;
    virtual BrokerReply<std::vector<NyTP_HOLDING>> QueryHoldings(Account account, std::stop_token stop) = 0;
    virtual BrokerReply<std::vector<NyTP_TFX_QUERYOI_REC>> QueryPositions(Account account, std::stop_token stop) = 0;
    virtual BrokerReply<CString> QueryPage(Account account, cstr page, const std::vector<CString>& parameters,
                                           std::stop_token stop) = 0;

    virtual BrokerReply<CString> QueryContact(Account, std::stop_token) { return BrokerError{TradeError::NotOffered}; }

    // Functions for brokers that require signed orders. CheckSignature returns why the broker refuses a signature, or
    // an empty text.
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
