// The steps of a trade login, and orders for the accounts that can trade after it.
#pragma once

#include "modules/trade/logic/Order.h"
#include "tests/client/Steps.h"

constexpr const char* STOCKS = "SIM0-0000001";  // account of the user "demo"
constexpr const char* SECOND_STOCKS = "SIM0-0000002";

constexpr int IDC_LOGIN_ID = 1124, IDC_LOGIN_PASSWORD = 1123;

Step LoginAs(cstr user, cstr password = "demo1234");
void Choose(UINT command, std::deque<Step> steps);
void LogInAgain(std::deque<Step> steps);

void Force(cstr command);  // sends a command, such as "price 2330.TW 941", to the embedded market and broker

CString AccountIds();  // IDs of the accounts that can trade now, with a space between them
COrder Send(COrder order, int auth = 0);
COrder Buy(cstr account, cstr symbol = "2317.TW", int priceType = NyT_PT::LimitUp);
