// The services that a broker offers besides his web pages: logins, trading dates and pushed reports.
#pragma once

#include "platform/core/Result.h"
#include "protocol/broker/OrderRecords.h"

#include <stop_token>

// The settings of a broker, known before any login.
struct ITSConfig {
    CString tsid, name;
    CString host, path;
    CString homePage;
    int supportTrade = 0;
    int tradeBarType = 0;          // 0: orders go through the program's order bar; else through the broker's web pages
    std::vector<CString> markets;  // suffixes of the exchanges whose symbols the broker trades
    int shortestPassword = 0, longestPassword = 0;
    // deposit for one contract, in NT$; for options the amounts A and B of the exchange's formula
    int marginFuture = 0, marginMini = 0, marginOptionA = 0, marginOptionB = 0;
    // the part of a trade's value that the customer must pay himself
    double ownShareOfMarginPurchase = 1, depositOfShortSale = 1;

    struct Branch {
        CString code, name;
        int accountKind = 0;
    };
    std::vector<Branch> branches;
    std::map<int, CString> messages;  // HTML by message number; replaces the text in the broker's configuration

    // ResourceXml: the XML files that a broker's plug-in brings along. Without a plug-in their texts are empty.
    enum ResourceXml : int { Windows = 0, Colors = 1, TradeBook = 2, ViewSets = 3, ResourceXmlCount };
    // Always UTF-8, whatever the XML declares: read with CXmlDoc::LoadString
    std::array<CString, ResourceXmlCount> resourceXml;
    std::string logo;  // PNG
};

struct BrokerError {
    int code = TradeError::Failed;  // number of the error, such as a TradeError; never 0
    CString errorCode, message;     // the broker's own words, if any
};

template <class T>
using BrokerReply = Result<T, BrokerError>;

struct OrderUpdate {
    NyTP_QUERYORDER_RECORD order;
    std::size_t firstNewDetail = 0;
};

struct AccountUpdate {
    NyTP_ACCOUNT_INFO account;  // the account that the update is about, without password and keys
    // true: the update holds the whole day and replaces all earlier ones, without notifying the user
    bool isWholeDay = false;
    std::vector<OrderUpdate> orders;
    std::vector<NyTP_TFX_QUERYOI_REC> positions;  // all open positions of the account
};

enum class BrokerLine {
    Up,
    Lost,
    Silent  // connected, but the broker answers nothing
};

// Receives what a broker pushes: one call at a time, on a thread of its own. An implementation must not call the
// IBrokerSession back.
class IBrokerEvents {
public:
    // Called with new reports of an account. The first update after a login or a lost connection has the reports of the
    // whole day. Only the results of orders from earlier days can come before that update.
    virtual void OnAccountUpdate(const AccountUpdate& update) = 0;
    virtual void OnLineChanged(BrokerLine line) = 0;

protected:
    ~IBrokerEvents() = default;
};

// A connection to one broker. Several threads may call at once. A request blocks until the answer is there, the time is
// up or `stop` is requested.
class IBrokerSession {
public:
    virtual ~IBrokerSession() = default;  // logs all users out; no event comes after the destructor

    virtual ITSConfig Config() const = 0;
    // The address to which the plug-in posts orders and queries. Ends in "/"; empty when the broker has none.
    virtual CString PagesUrl() const = 0;
    virtual void Start(IBrokerEvents& events) = 0;

    virtual BrokerReply<ITSResultLogin> LogIn(const NyTP_LOGIN_INFO& info, std::stop_token stop) = 0;
    virtual void LogOut(const NyTP_LOGOUT_INFO& info) = 0;
    virtual BrokerReply<ITSResultChangePwd> ChangePassword(const NyTP_CHANGEPWD_INFO& info, std::stop_token stop) = 0;
    virtual BrokerReply<ITSResultTDate> QueryDates(std::stop_token stop) = 0;

    // Requests a certificate from the broker for the user `uid`, who must be logged in. Request and certificate are
    // PEM; the private key stays with the client.
    virtual BrokerReply<CString> IssueCertificate(cstr uid, cstr request, std::stop_token stop) = 0;

    virtual bool IsLineOff() const = 0;  // true: the connection is known to be down, so nothing can be sent
    virtual void RepeatWholeDay() = 0;   // makes the broker push the whole day of each logged-in account again
};
