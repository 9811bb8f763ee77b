// The ids of the controls in the dialog templates of all order forms. Each form has only some of them.
#pragma once

namespace FormControl {
enum : int {
    Account = 1100,
    Search = 1101,
    QuoteLine = 1102,
    TradeType = 1103,
    Credit = 1104,
    Offset = 1105,
    Condition = 1106,
    DepthLine = 1107,

    // Ids of the controls for the first leg. OfLeg converts them to those of the second leg.
    Symbol = 1110,
    Name = 1111,
    Buy = 1113,
    Sell = 1114,

    PriceType = 1130,
    Price = 1131,
    PriceStep = 1132,
    PriceTitle = 1133,
    Quantity = 1140,
    QuantityStep = 1141,
    Unit = 1142,
    Amount = 1150,
    Send = 1151,
    ClearAll = 1152,

    ToggleSideBar = 1153,
    HandOver = 1154,
    FirstQuickQuantity = 1160,
    LastQuickQuantity = 1167,
    AboveSideBar = 660,
};

constexpr int legStride = 10;

constexpr int OfLeg(int id, int leg)
{
    return id + leg * legStride;
}

constexpr int LegOf(int id)
{
    return (id - Symbol) / legStride;
}
}  // namespace FormControl
