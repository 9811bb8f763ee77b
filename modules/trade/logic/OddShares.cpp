/*
 * Splits large odd-lot orders into pieces that each keep to the order's maximum quantity, and
 * counts the whole lots of a holding.
 */
#include "modules/trade/logic/OddShares.h"

#include "modules/trade/logic/DealMgr.h"

namespace {
constexpr int mostPieces = 20;
}

bool TradesOddShares(const BaseAttr& symbol)
{
    return symbol.oddSessions[0] != -1;
}

std::vector<COrder> SplitOddShares(const COrder& entered)
{
    const CTradePriceSetting* settings = DealMgr()->GetTradeSetting();
    const int most = entered.GetMaxVol();
    if (!settings || !settings->splitsOddLots || !entered.IsOddLot() || entered.vol <= most
        || entered.vol > most * mostPieces)
        return {entered};
    std::vector<COrder> pieces;
    // With a maximum of 999, a quantity of 2500 becomes 999, 999 and 502.
    for (int left = entered.vol; left > 0; left -= most)
        pieces.emplace_back(entered).vol = std::min(left, most);
    return pieces;
}

int CountLotsInCustody(const COrder& holding)
{
    const HoldingSlots &whole = holding.holdings[HoldingGroup::Custody], &odd = holding.holdings[HoldingGroup::Odd];
    const int lot = holding.GetVolUnit();
    // Each group is rounded down by itself: with lots of 1000, 1500 and 700 shares give 1 + 0, not
    // 2.
    return (whole.yesterday + whole.bought - whole.sold) / lot
           + (odd.yesterday + odd.bought - odd.sold - odd.today) / lot;
}
