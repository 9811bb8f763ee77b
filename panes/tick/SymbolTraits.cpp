#include "panes/tick/SymbolTraits.h"

#include "protocol/feed/Kinds.h"

namespace {

struct TypesAlike {
    unsigned traits;
    std::vector<int> types;
};

using namespace SymbolType;

// The types that are given as plain numbers are traded only on foreign markets.
const TypesAlike table[] = {
    {HasTradingDay | HasVolume | HasVolumeAtPrice | HasPriceAnalysis,
     {Stock, Futures, Option, EmergingStock, 13, ForeignStock, Rate, 18, TextPage, BrokerQuoted}},
    {HasTradingDay | HasVolume | HasVolumeAtPrice,
     {MarketIndex, Index, OrderIndex, QuantityIndex, ForeignIndex, QuantityQuote}},
    {HasTradingDay | HasVolume, {BillRate, BillTrades}},
    {HasTradingDay | HasVolumeAtPrice, {7, 10, 14, 19}},
    {HasTradingDay, {23, 24, 28, 29, 30}},
    {0, {5, DerivativesIndex, 21, 22, 25}},
};

}  // namespace

bool TypeHas(int symbolType, SymbolTrait trait)
{
    const auto alike = std::ranges::find_if(
        table, [&](const TypesAlike& row) { return std::ranges::count(row.types, symbolType) > 0; });
    // While there is no symbol yet, the pane offers what suits one with a trading day and volumes.
    const unsigned traits = alike != std::end(table) ? alike->traits : HasTradingDay | HasVolume;
    return traits & trait;
}
