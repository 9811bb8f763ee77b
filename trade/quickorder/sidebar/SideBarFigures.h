// The figures beside a ladder. No window.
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
    double averagePrice = 0;  // meaningless while both sides are held
    double gain = 0;          // in points
};

PositionFigures SumPositions(std::span<const COrder> positions, double priceNow);

struct HoldingLots {
    int yesterday = 0, today = 0;
};

HoldingLots SumHoldings(std::span<const COrder> holdings, int holdingGroup);
