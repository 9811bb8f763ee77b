// Numbers and records of the login module.
#pragma once

#include "platform/core/Calendar.h"
#include "platform/windows/Messaging.h"

#include <array>
#include <map>

// Posted by the module: wParam is a VelsNotify type, lParam a result code (Connection) or a handle for VELSGetNotify.
// Sent on from there to every registered window with lParam = const VELS_NOTIFY*.
constexpr UINT WM_LOGIN_EVENT = WM_USER + 110;

namespace VelsNotify {
enum : int {
    Invalid = -1,
    Connection = 0,  // code: a VelsResult
    DuplicateUser = 1,
    RightsChanged = 2,
    Call = 3,  // code: a VelsCall; text
    Configuration = 4,
    Version = 5,
    SystemMessages = 6,
    KeyWrong = 7,
    TradeStatus = 8,  // tsid, isLoggedIn
    Holdings = 9,     // tsid, accountId, accountKind
    Offline = 11,
};
}

struct VELS_NOTIFY {
    int kind = VelsNotify::Invalid;
    int code = 0;
    CString text;
    CString tsid;
    bool isLoggedIn = false;
    CString accountId;
    int accountKind = 0;
};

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

// Codes of VELSCall.
namespace VelsCall {
enum : int {
    CloseOthers = 0,
    CancelClose = 1,
    AskClose = 2,
    ShowLogin = 3,
    SymbolListsChanged = 4,
    ColumnSetsChanged = 5,
    AlertSettings = 6,
    AlertPrompts = 7,
    SystemNotices = 8,
    CommunicationStatus = 9,
    UserDetails = 10,
    ChangePassword = 11,
    SystemParametersChanged = 12,
    PageNumbersChanged = 13,
    PaneDefaultsChanged = 14,
    ConnectionState = 18,  // text: the state, a blank, the trade service's id if it is one
    ConfigurationFileChanged = 19,
    AppInitState = 20,
    VersionUpdate = 21,
    ReinstallCompanion = 22,
    ToComponent = 23,
    FontsChanged = 24,
    ColorsChanged = 25,
    DefaultExchangesChanged = 26,
    DockingChanged = 27,
    GridLinesChanged = 28,
    UpdateBackgroundChanged = 29,
    IndexKDataChanged = 31,
    SimulatedQuotesChanged = 32,
    ReportSettings = 34,
    PasswordChangeDemanded = 35,
    ReportFlags = 36,
    NewPassword = 37,
    AlertParametersChanged = 39,
    SymbolListsImported = 40,
};
}

// Of the login, and of each trade service.
namespace ConnState {
enum : int { Out = 0, UnderWay = 1, In = 2 };
}

namespace AppInitState {
enum : int { None = 0, Refreshing = 1, Done = 2, Failed = 3 };
}

namespace LoginItem {
enum : int {
    Exchanges = 0,  // numbers with commas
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
    HelpAddress = 23,  // key: application id
    BrokerValue = 24,  // key: "Source", "FeeRate", "TaxRate", "ChangePwd"
    DetectSeconds = 27,
    SubstituteExchange = 28,  // key: exchange number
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
    CString id;  // of an exchange: its number
    CString startDate, endDate;
    bool isInForce = false;
    CString substitute, exchangeTitle, realExchange;
};

// All empty for a user without the order router.
struct TORInfo {
    struct Entry {
        CString name;  // a message ID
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

// What a login entitles to.
struct LoginGrant {
    std::map<std::pair<int, CString>, CString> items;  // by LoginItem and key
    std::map<CString, CString, LessNoCase> values;     // named extra values
    std::map<RightKind, std::vector<LoginRight>> rights;
    QuoteServers servers;
    TORInfo router;
};

struct VELS_TSINFO {
    CString tsid, name;
};

struct VELS_ACCOUNTINFO {
    int kind = 0;
    CString accountId, text, uid, displayUid;
    CString holdings;  // symbols with commas; set by VELSSetAccountHolding
};

struct VELS_TDATE {
    CTime date;  // its midnight, as is dateLast
    int value = 0;
    CTime dateLast;
    int subKey = 0;
    CTime timeNext;
};
