// Symbol types that count as an index. Each function takes in the types of the one before.
#pragma once

#include "protocol/feed/Kinds.h"

// Of Taiwan's stocks; its volume is money.
constexpr bool IsStockIndexType(int type)
{
    return type == SymbolType::MarketIndex || type == SymbolType::Index || type == SymbolType::OrderIndex;
}

constexpr bool IsHomeIndexType(int type)
{
    return IsStockIndexType(type) || type == SymbolType::DerivativesIndex || type == SymbolType::QuantityIndex;
}

// True, too, for foreign indexes whose market tells how many of their members rise and fall.
constexpr bool IsIndexWithBreadth(int type, int subType)
{
    return IsHomeIndexType(type) || (type == SymbolType::ForeignIndex && (subType == 1 || subType == 2));
}

constexpr bool IsAnyIndexType(int type)
{
    return IsHomeIndexType(type) || type == SymbolType::ForeignIndex;
}
