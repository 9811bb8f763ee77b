// The order router: lets a sales user follow the orders of his customers. Their reports arrive as trade messages, whose
// message ID is the name of a TORInfo::Entry and whose key is the seven-digit account number. For the main thread only.
#pragma once

#include "platform/windows/Messaging.h"
#include "protocol/broker/OrderRouter.h"

#include <optional>

// Posted to the window of TORProxyInit when TORVerify has its result: wParam is 0, lParam the handle that TORVerify
// returned.
constexpr UINT WM_ROUTER_EVENT = WM_USER + 130;

BOOL TORProxyInit(HWND window);
void TORProxyFini();

BOOL TORConnect();     // FALSE when the logged-in user has no access to the order router
void TORDisConnect();  // harmless without a connection

// The sales IDs whose accounts the user may see. An empty list means all accounts, nullopt none.
std::optional<std::vector<CString>> TORGetSalesAuth();

// Checks an account with the user's password. Returns a handle for the result; 0 when the check could not start.
LPARAM TORVerify(const TORParamVerify& request);
int TORGetInterfaceVerify(LPARAM handle);  // the result of TORVerify, as a TORStatus
void TORRelease(LPARAM handle);
