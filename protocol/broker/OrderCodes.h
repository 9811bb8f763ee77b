// The codes that client and broker use for the properties of an order. Files and the journal store them: never change
// one.
#pragma once

namespace OrderCodes {

namespace Side {
enum Code : int { None = 0, Buy = 1, Sell = 2 };
}

// How a purchase or sale of shares is paid for.
namespace Credit {
enum Code : int {
    Cash = 0,
    AgencyMargin = 1,
    AgencyShort = 2,
    OwnMargin = 3,
    OwnShort = 4,
    Margin = 5,
    Short = 6,
    // an auction order for foreign shares: sub-brokerage stores its order type in place of a Credit
    OverseasAuction = 10,
    OverseasLimit = 12,
    SellFirst = 16,
};
}

// The currency in which a trade of foreign shares is settled.
namespace Settlement {
enum Code : int { ForeignMoney = 0, HomeMoney = 1 };
}

namespace PriceType {
enum Code : int {
    Limit = 0,
    LimitUp = 1,
    LimitDown = 2,
    Flat = 3,
    Market = 4,
    LongLivedLimit = 5,
    MarketWithRange = 24,
};
}

namespace Condition {
enum Code : char { RestOfDay = 'R', ImmediateOrCancel = 'I', FillOrKill = 'F' };
}

namespace Offset {
enum Code : int { Open = 0, Close = 1, Automatic = 2, DayTrade = 3 };
}

namespace State {
enum Code : int {
    Received = 10,
    PreOrder = 20,
    Working = 30,
    PartlyFilled = 50,
    Filled = 60,
    Refused = 91,
    Cancelled = 97,
};
}

// The kinds of entries in an order's history.
namespace Action {
enum Code : int { New = 0, Fill = 1, Quantity = 3, Cancel = 4, Price = 5, Refused = 9 };
}

}  // namespace OrderCodes
