// The codes and structures of the login module.
#pragma once

#include "platform/core/Calendar.h"
#include "platform/windows/Messaging.h"
#include "protocol/login/LoginGrant.h"

// Posted by the login module: wParam is a VelsNotify type; lParam a result code for VelsNotify::Connection, else a
// handle for VELSGetNotify. The stock manager then sends the message to every registered window, with a const
// VELS_NOTIFY* as lParam.
constexpr UINT WM_LOGIN_EVENT = WM_USER + 110;

struct VELS_NOTIFY {
    int kind = VelsNotify::Invalid;
    int code = 0;
    CString text;
    CString tsid;
    bool isLoggedIn = false;
    CString accountId;
    int accountKind = 0;
};

// The codes that VELSCall sends to all parts of the program.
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
    ConnectionState = 18,  // a login or connection has changed; text: its new state; of a trade service: "2 KORVAN"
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

// State of the login, and of each trade service.
namespace ConnState {
enum : int { Out = 0, UnderWay = 1, In = 2 };
}

namespace AppInitState {
enum : int { None = 0, Refreshing = 1, Done = 2, Failed = 3 };
}

struct VELS_ACCOUNTINFO {
    int kind = 0;
    CString accountId, text, uid, displayUid;
    CString holdings;  // symbols with commas; set by VELSSetAccountHolding
};

struct VELS_TDATE {
    CTime date;  // the trading date, at 0:00; `dateLast` is the one before, `dateNext` the one after
    int value = 0;
    CTime dateLast;
    int subKey = 0;
    CTime timeNext;
    CTime dateNext;
};
