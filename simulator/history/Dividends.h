#pragma once

#include "protocol/feed/Symbols.h"

// On made-up days a company pays a dividend each summer, and every third year in new shares, too.

constexpr double CASH_YIELD = 0.03;      // cash dividend, as a part of the last close before it
constexpr double SHARE_DIVIDEND = 0.05;  // new shares for each old one

// How much dividends lower a price on an average trading day, as a logarithm.
constexpr double DAILY_YIELD = (CASH_YIELD + SHARE_DIVIDEND / 3) / 246;

enum class Dividend { None, Cash, CashAndShares };

// the dividend that the company pays if `date` is its ex-dividend day
Dividend DividendOn(const BaseAttr& attr, int date);

// Returns the factor from the last close to the next reference price, which a dividend lowers.
double PriceFactorOf(Dividend dividend);
