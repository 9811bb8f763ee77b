// Figures that the option table works out from quotes. All in points; empty when a price is missing.
#pragma once

#include "trade/options/OptionChain.h"

class CStockKey;

using Points = std::optional<double>;

// The columns that only the option table has. The numbers stand in page files.
namespace OptionField {
enum : int { SyntheticLong = 1000, LongArbitrage, SyntheticShort, ShortArbitrage };
constexpr int ARBITRAGE[] = {SyntheticLong, LongArbitrage, SyntheticShort, ShortArbitrage};
}  // namespace OptionField

constexpr bool IsArbitrageField(int field)
{
    return field >= OptionField::SyntheticLong && field <= OptionField::ShortArbitrage;
}

struct BidAsk {
    Points bid;
    Points ask;
};

// Bid and ask; an order at the market has no price to reckon with, and is left out.
BidAsk GetBidAsk(const CStockKey* symbol);

// `field`: an OptionField.
Points CalcArbitrageCell(int field, double strike, const BidAsk& call, const BidAsk& put, const BidAsk& futures);

// `field`: one for which IsOptionValue() is true. Such values move with the underlying, too.
Points GetOptionValue(const CStockKey* option, int field, const CStockKey* underlying);

// The numbers stand in page files.
enum class SpreadKind { BullCall = 1, BearCall, BullPut, BearPut };

SpreadKind MakeSpreadKind(OptionSide side, bool isBull);
OptionSide SideOf(SpreadKind kind);
bool IsBull(SpreadKind kind);  // true: the spread buys the lower strike and sells the upper one

// SpreadFigures: money that is paid is negative.
struct SpreadFigures {
    Points maximumLoss;
    Points maximumProfit;
    Points rewardToRisk;
    Points breakEven;
    Points closingValue;
    Points openingPrice;
};

SpreadFigures CalcSpread(SpreadKind kind, double lowerStrike, double upperStrike, const BidAsk& lower,
                         const BidAsk& upper);

// Counts both days, so the last day has one left. 0 for dates that cannot be right. Dates are yyyymmdd.
int GetDaysToExpiry(int today, int lastTradingDate);
