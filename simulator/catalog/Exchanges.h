/*
 * Declares the lookups for exchanges, price grids and symbol IDs.
 */
#pragma once

#include "protocol/feed/Symbols.h"

/* Starts at 1; RuleOf relies on that and on this order. */
enum class PriceGrid {
    Stocks = 1,
    Funds,
    Warrants,
    WholePoints,
    Options,
    Hundredths,
    Thousandths,
    HongKong,
    TenThousandths,
    BillRates
};

const std::vector<ExchangeInfo>& AllExchanges();

const SpreadRule& RuleOf(PriceGrid grid);
CString SymbolIdOf(const CString& code, int exchange);
