// Tells which symbol types count as an index. Each function accepts all types that the function before it accepts, and
// more.
#pragma once

#include "protocol/feed/Kinds.h"

// True for indexes of Taiwan's stocks. Their volume is an amount of money.
constexpr bool IsStockIndexType(int type)
{
    return type == SymbolType::MarketIndex || type == SymbolType::Index || type == SymbolType::OrderIndex;
}

constexpr bool IsHomeIndexType(int type)
{
    return IsStockIndexType(type) || type == SymbolType::DerivativesIndex || type == SymbolType::QuantityIndex;
}

// True for indexes of the home market, and for foreign ones whose market reports how many of their members rise and
// fall.
constexpr bool IsIndexWithBreadth(int type, int subType)
{
    return IsHomeIndexType(type) || (type == SymbolType::ForeignIndex && (subType == 1 || subType == 2));
}

constexpr bool IsAnyIndexType(int type)
{
    return IsHomeIndexType(type) || type == SymbolType::ForeignIndex;
}
