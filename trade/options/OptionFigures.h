// The figures that the option table calculates from quotes, all in points. A result is empty when a price is missing.
#pragma once

#include "trade/options/OptionChain.h"

class CStockKey;

using Points = std::optional<double>;

// Columns that exist only in the option table, by the numbers stored in page files.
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

// Returns the best bid and ask. Market orders in the book are skipped, because they have no price.
BidAsk GetBidAsk(const CStockKey* symbol);

// Calculates the value in an arbitrage column. `field`: an OptionField.
Points CalcArbitrageCell(int field, double strike, const BidAsk& call, const BidAsk& put, const BidAsk& futures);

// Returns a figure of the option model, such as delta. `field`: one for which IsOptionValue() is true. Such figures
// also change with the underlying's price.
Points GetOptionValue(const CStockKey* option, int field, const CStockKey* underlying);

// The four vertical spreads. Page files contain their numbers.
enum class SpreadKind { BullCall = 1, BearCall, BullPut, BearPut };

SpreadKind MakeSpreadKind(OptionSide side, bool isBull);
OptionSide SideOf(SpreadKind kind);
bool IsBull(SpreadKind kind);  // true: the spread buys the lower strike and sells the upper one

// SpreadFigures: results of a spread. Money that the user pays is negative.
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

// Returns the days from `today` to the last trading day, counting both: 1 on the last trading day. Dates are yyyymmdd;
// invalid ones give 0.
int GetDaysToExpiry(int today, int lastTradingDate);
