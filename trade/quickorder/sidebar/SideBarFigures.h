// Calculates the figures in a ladder's side bar. Uses no windows.
#pragma once

#include "modules/trade/logic/Order.h"

#include <span>

// DayFigures: the day's orders of one side, in lots or contracts.
struct DayFigures {
    int ordered = 0, cancelled = 0, unfilled = 0, filled = 0, failed = 0;

    bool operator==(const DayFigures&) const = default;
};

DayFigures SumTodayOrders(std::span<const COrder> orders, char side);

struct PositionFigures {
    int bought = 0, sold = 0;
    double averagePrice = 0;  // average price of the position; not valid if the account holds both sides
    double gain = 0;          // profit of the open position, in points
};

PositionFigures SumPositions(std::span<const COrder> positions, double priceNow);

struct HoldingLots {
    int yesterday = 0, today = 0;
};

HoldingLots SumHoldings(std::span<const COrder> holdings, int holdingGroup);
