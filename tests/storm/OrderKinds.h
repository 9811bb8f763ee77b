#pragma once

#include "modules/trade/logic/Order.h"

#include <random>

using Random = std::mt19937;

int Pick(Random& random, int count);  // a number from 0 to below `count`

// Makes an order of any kind that the broker takes, mostly far from the market.
COrder AnyOrder(Random& random);

// Makes an order for odd shares: no two numbers give the same stock and quantity.
COrder NumberedOrder(int number);
constexpr int mostNumberedOrders = 8 * 999;

CString KeyOf(cstr tradeCode, int quantity);
CString KeyOf(const COrder& order);
