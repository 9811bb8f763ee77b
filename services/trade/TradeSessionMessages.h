#pragma once

#include "platform/core/String.h"
#include "platform/windows/Messaging.h"

// Sent to every main frame before and after another login ID becomes the active one; lParam: const ActiveUIDChange*.
constexpr UINT WM_ACTIVE_UID_CHANGING = WM_USER + 434;
constexpr UINT WM_ACTIVE_UID_CHANGED = WM_USER + 435;

struct ActiveUIDChange {
    CString tsid, uid;
};

// The commands of the application manager that concern the trade login. Their dialogs are in trade/accounts.
namespace TradeSessionCommand {
enum : UINT {
    IdSetup = 1935,
    FuturesPasswordPage = 1936,
    LogInFirst = 1950,  // + the number of the service
    LogOutFirst = 1975,
    LogOutLast = 1999,
    ReLoginOtherAccount = 6422,
    LoginFuturesAccount = 11069,
    MultiAccount = 11075,
};
}
