// A broker's services beside its pages: logins, trading dates and pushed reports.
#pragma once

#include "platform/core/Result.h"
#include "protocol/broker/OrderRecords.h"

#include <stop_token>

// ITSConfig: a broker's facts about itself, known before any login.
struct ITSConfig {
    CString tsid, name;
    CString host, path;
    CString homePage;
    int supportTrade = 0;
    int tradeBarType = 0;          // others than 0: he takes orders on his web pages
    std::vector<CString> markets;  // suffixes of the symbols it trades
    int shortestPassword = 0, longestPassword = 0;
    int marginFuture = 0, marginMini = 0, marginOptionA = 0, marginOptionB = 0;  // NT$ a contract
    double ownShareOfMarginPurchase = 1, depositOfShortSale = 1;                 // fractions of the traded value

    struct Branch {
        CString code, name;
        int accountKind = 0;
    };
    std::vector<Branch> branches;
    std::map<int, CString> messages;  // HTML by number, in place of those in his configuration

    // From the broker's plug-in; empty without one.
    enum ResourceXml : int { Windows = 0, Colors = 1, TradeBook = 2, ViewSets = 3, ResourceXmlCount };
    std::array<CString, ResourceXmlCount> resourceXml;  // UTF-8, whatever they declare: for CXmlDoc::LoadString
    std::string logo;                                   // PNG
};

struct BrokerError {
    int code = TradeError::Failed;  // never 0
    CString errorCode, message;     // the broker's own words, if any
};

template <class T>
using BrokerReply = Result<T, BrokerError>;

struct OrderUpdate {
    NyTP_QUERYORDER_RECORD order;
    std::size_t firstNewDetail = 0;
};

struct AccountUpdate {
    NyTP_ACCOUNT_INFO account;  // without its secrets
    bool isWholeDay = false;    // replaces all that is known, and is no news to the user
    std::vector<OrderUpdate> orders;
    std::vector<NyTP_TFX_QUERYOI_REC> positions;  // all positions
};

// IBrokerEvents: pushed by a broker, one call at a time, on a thread of its own. Must not call back.
class IBrokerEvents {
public:
    // After a login and after the line has come back, the whole day of each account comes first; only how orders of
    // earlier days ended meanwhile comes before it.
    virtual void OnAccountUpdate(const AccountUpdate& update) = 0;
    virtual void OnLineChanged(bool isUp) = 0;

protected:
    ~IBrokerEvents() = default;
};

// Calls come from several threads at once, and block until the answer is there, the time is up or `stop` is asked for.
class IBrokerSession {
public:
    virtual ~IBrokerSession() = default;  // logs all out; no event comes after it

    virtual ITSConfig Config() const = 0;
    // address to which the plug-in posts orders and queries; ends in "/". Empty: there is none
    virtual CString PagesUrl() const = 0;
    virtual void Start(IBrokerEvents& events) = 0;

    virtual BrokerReply<ITSResultLogin> LogIn(const NyTP_LOGIN_INFO& info, std::stop_token stop) = 0;
    virtual void LogOut(const NyTP_LOGOUT_INFO& info) = 0;
    virtual BrokerReply<ITSResultChangePwd> ChangePassword(const NyTP_CHANGEPWD_INFO& info, std::stop_token stop) = 0;
    virtual BrokerReply<ITSResultTDate> QueryDates(std::stop_token stop) = 0;

    // For an ID that is logged in. Request and certificate are PEM; the key stays with the client.
    virtual BrokerReply<CString> IssueCertificate(cstr uid, cstr request, std::stop_token stop) = 0;

    virtual bool IsLineOff() const = 0;  // known to be cut: nothing can leave
    virtual void RepeatWholeDay() = 0;   // pushes each account anew, if anybody is logged in
};
