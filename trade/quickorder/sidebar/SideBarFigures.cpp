/*
 * Adds up orders and positions for the side bars, in plain functions that keep no state and return
 * zeros for empty input.
 */
#include "trade/quickorder/sidebar/SideBarFigures.h"

#include "modules/trade/logic/OddShares.h"

DayFigures SumTodayOrders(std::span<const COrder> orders, char side)
{
    DayFigures sum;
    for (const COrder& order : orders) {
        if (order.bs != side)
            continue;
        // Each order is converted on its own and loses its remainder: with a unit of 1000, 1500
        // shares count as 1.
        const int unit = order.GetVolUnit();
        sum.ordered += order.vol / unit;
        sum.cancelled += order.cancelVol / unit;
        sum.filled += order.matchVol / unit;
        if (order.stateClass == StateClass::Failed)
            sum.failed += (order.vol - order.cancelVol) / unit;
    }
    // What is left over: of 5 ordered, 2 cancelled and 3 filled, nothing is unfilled.
    sum.unfilled = sum.ordered - sum.cancelled - sum.filled - sum.failed;
    return sum;
}

PositionFigures SumPositions(std::span<const COrder> positions, double priceNow)
{
    PositionFigures sum;
    double cost = 0;
    for (const COrder& position : positions) {
        const bool isLong = position.bs == NyT_BS::Buy;
        (isLong ? sum.bought : sum.sold) += position.vol;
        // Weights prices by quantity: 1 at 100 and 2 at 103 cost 306, on average 102.
        cost += position.price * position.vol;
        sum.gain += (isLong ? priceNow - position.price : position.price - priceNow) * position.vol;
    }
    // Without a quantity, the average stays 0 instead of dividing by zero.
    if (const int quantity = sum.bought + sum.sold; quantity > 0)
        sum.averagePrice = cost / quantity;
    return sum;
}

HoldingLots SumHoldings(std::span<const COrder> holdings, int holdingGroup)
{
    HoldingLots sum;
    for (const COrder& holding : holdings) {
        // The group is used as an index, so it must be a valid HoldingGroup.
        const HoldingSlots& shares = holding.holdings[holdingGroup];
        sum.yesterday += shares.yesterday / holding.GetVolUnit();
        sum.today +=
            holdingGroup == HoldingGroup::Custody ? CountLotsInCustody(holding) : shares.today / holding.GetVolUnit();
    }
    return sum;
}
