#pragma once

#include "modules/quotes/QuoteTypes.h"

// Numbers that only servers other than the embedded market fill. A name that ends in 6 begins five levels.
namespace Field {
enum : int {
    StaticFirstCalendarDate = 182,  // among the attributes, for a symbol without a quote
    StaticSecondCalendarDate = 183,
    SecondLast = 268,
    SecondChange = 269,
    SecondChangePercent = 270,
    FurtherPrice = 83,  // with the next two numbers
    BidPrice6 = 231,
    AskPrice6 = 241,
};
}
