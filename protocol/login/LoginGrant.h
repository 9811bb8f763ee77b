// What a login service tells the client: events, results of a login, and the rights that the login grants.
#pragma once

#include "platform/core/Calendar.h"

#include <array>
#include <map>

namespace VelsNotify {
enum : int {
    Invalid = -1,
    Connection = 0,  // a login has succeeded or failed, or the user was logged out; `code` is the VelsResult
    DuplicateUser = 1,
    RightsChanged = 2,
    Call = 3,  // the server asks the client to do something: `code` is a VelsCall, `text` its parameter
    Configuration = 4,
    Version = 5,
    SystemMessages = 6,
    KeyWrong = 7,
    TradeStatus = 8,  // the user has logged in to the broker `tsid`, or out of it, as isLoggedIn tells
    // the holdings of an account have changed; VELS_NOTIFY names it in tsid, accountId and accountKind
    Holdings = 9,
    Offline = 11,
};
}

namespace VelsResult {
enum : int {
    Accepted = 0,
    WrongUserOrPassword = 1,
    RightsExpired = 2,
    Duplicate = 3,
    RightsChanged = 4,
    KeyWrong = 5,
    SessionKeyRenewed = 6,
    Maintenance = 10,
    UpdateRequired = 17,
    AutomaticLogout = 50,
    NoRight = 98,
    ServerError = 99,
    NetworkError = 100,
    LoggedOut = 999,
};
}

namespace LoginItem {
enum : int {
    Exchanges = 0,  // exchange numbers, joined with ","
    NewsProviders = 1,
    Applications = 2,
    RightsChangedAt = 3,
    DataKey = 4,
    DefaultExchanges = 6,
    PushExchanges = 7,
    MessageSequence = 8,
    FullUserId = 9,
    PullFrequencies = 10,
    OwnMenus = 11,
    KeyTime = 12,
    ServerTime = 13,  // "yyyymmdd-hhmmss"
    AutoLogoutTime = 14,
    UserName = 16,
    AutoTrade = 18,
    ReportFlags = 19,
    ReportKinds = 20,
    ReportLight = 21,
    ReportSound = 22,
    HelpAddress = 23,  // web address of the help; there is one for each application ID
    BrokerValue = 24,  // what the broker says about his services; there is an item for each name, such as "Source"
    DetectSeconds = 27,
    SubstituteExchange = 28,  // the exchange that stands in for another one; there is an item for each exchange number
    ServerGroupId = 29,
    ServerGroupName = 30,
    Products = 31,
    SelfClosingPopups = 33,
    AllServerGroupIds = 34,
    AllServerGroupNames = 35,
};
}

struct LoginServerEntry {
    CString name, address, path, extra;
    bool isBackup = false;
};

struct QuoteServers {
    CString html, database, push, pull;
    int port = 0;
};

enum class RightKind { Exchange = 0, News = 1, Application = 2 };

struct LoginRight {
    CString id;  // for an exchange: its number
    CString startDate, endDate;
    bool isInForce = false;
    CString substitute, exchangeTitle, realExchange;
};

// The user's access to the order router. All members are empty for a user without it.
struct TORInfo {
    struct Entry {
        CString name;  // name of the channel on which the order router sends its reports
        int code = 0;  // 1 securities, 2 futures and options
        CString host;
        int port = 0;
    };

    CString brokerId, secondId;
    int kind = 0;
    CString salesIds;
    CString address;
    std::vector<Entry> entries;
};

struct UpdateGroup {
    CString name;
    std::vector<std::array<CString, 4>> entries;
};

// LoginGrant: the rights and values of a login.
struct LoginGrant {
    // values of the login by LoginItem and, for an item with several values, by a further key
    std::map<std::pair<int, CString>, CString> items;
    std::map<CString, CString, LessNoCase> values;  // further values by name
    std::map<RightKind, std::vector<LoginRight>> rights;
    QuoteServers servers;
    std::map<CString, QuoteServers>
        groupServers;  // by ServerGroupId; a group that is not listed has those of `servers`
    TORInfo router;
};

struct VELS_TSINFO {
    CString tsid, name;
};

struct DemoLogin {
    CString user, password;
};
