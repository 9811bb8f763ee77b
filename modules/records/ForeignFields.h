#pragma once

#include "modules/quotes/QuoteTypes.h"

// Fields that only real servers send, not the embedded market. A name that ends in 6 is the first of five levels.
namespace Field {
enum : int {
    StaticFirstCalendarDate = 182,  // from the symbol's attributes, for symbols without a quote
    StaticSecondCalendarDate = 183,
    SecondLast = 268,
    SecondChange = 269,
    SecondChangePercent = 270,
    FurtherPrice = 83,  // the first of three prices with consecutive numbers
    BidPrice6 = 231,
    AskPrice6 = 241,
};
}
