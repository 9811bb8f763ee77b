#pragma once

#include "protocol/feed/Symbols.h"

// On the days that are made up a company pays each summer, and every third year in shares too.

constexpr double CASH_YIELD = 0.03;      // part of the close before
constexpr double SHARE_DIVIDEND = 0.05;  // new shares for each old one

// Part of the price that dividends take on an average trading day, as a logarithm.
constexpr double DAILY_YIELD = (CASH_YIELD + SHARE_DIVIDEND / 3) / 246;

enum class Dividend { None, Cash, CashAndShares };

Dividend DividendOn(const BaseAttr& attr, int date);  // the company's dividend for its ex-dividend day

// The reference price of that day against the close before it.
double PriceFactorOf(Dividend dividend);
