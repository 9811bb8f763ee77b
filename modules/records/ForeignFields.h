#pragma once

#include "modules/quotes/QuoteTypes.h"

// Numbers that only servers other than the embedded market fill. A name that ends in 1 or 6 begins five levels.
namespace Field {
enum : int {
    StaticFirstCalendarDate = 182,  // among the attributes, for a symbol without a quote
    StaticSecondCalendarDate = 183,
    SecondLast = 268,
    SecondChange = 269,
    SecondChangePercent = 270,
    FurtherPrice = 83,  // and the next two

    // Further books
    DerivedBid = 193,
    DerivedAsk = 195,
    BidPrice6 = 231,
    AskPrice6 = 241,
    BlockBidPrice1 = 397,
    BlockAskPrice1 = 407,

    // Emerging stocks: a volume is whole units, and odd shares in a field of their own
    EmergingBidPrice1 = 670,
    EmergingBidVolume1 = 675,
    EmergingAskPrice1 = 680,
    EmergingAskVolume1 = 685,
    EmergingBidShares1 = 690,
    EmergingAskShares1 = 695,
    TotalOddShares = 1001,
    BidOddShares = 1002,
    AskOddShares = 1003,

    // Hong Kong
    AuctionReference = 520,  // then its lower and upper limit, then the indicative price
    ImbalanceDirection = 526,
    CoolingOffStart = 527,      // then its end
    CoolingOffReference = 529,  // then its lower and upper limit
};
}
