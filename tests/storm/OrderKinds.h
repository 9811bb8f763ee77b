#pragma once

#include "modules/trade/logic/Order.h"

#include <random>

using Random = std::mt19937;

int Pick(Random& random, int count);  // a random number from 0 to `count` - 1

// Makes a random order that the broker accepts. Its price is mostly far from the market.
COrder AnyOrder(Random& random);

// Makes an order for odd shares. Each number gives another stock or quantity.
COrder NumberedOrder(int number);
constexpr int mostNumberedOrders = 8 * 999;

CString KeyOf(cstr tradeCode, int quantity);
CString KeyOf(const COrder& order);
