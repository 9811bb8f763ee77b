// The order router: lets a sales user follow the orders of customers' accounts. Their reports arrive as trade
// messages, with an entry's name of VELSGetTORInfo as ID and the seven-digit account as key. Main thread only.
#pragma once

#include "platform/windows/Messaging.h"
#include "protocol/broker/OrderRouter.h"

#include <optional>

// Posted to the window of TORProxyInit when a check has ended: wParam is 0, lParam the handle of TORVerify.
constexpr UINT WM_ROUTER_EVENT = WM_USER + 130;

BOOL TORProxyInit(HWND window);
void TORProxyFini();

BOOL TORConnect();     // FALSE unless the user who is logged in has the router
void TORDisConnect();  // harmless without a connection

// The sales ids whose accounts the user may see; none listed means all. Nothing: no account at all.
std::optional<std::vector<CString>> TORGetSalesAuth();

// Checks an account and the user's password. Answers a handle; 0 when no check could be started.
LPARAM TORVerify(const TORParamVerify& request);
int TORGetInterfaceVerify(LPARAM handle);  // a TORStatus
void TORRelease(LPARAM handle);
