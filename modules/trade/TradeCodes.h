// The numbers by which the trading side names things. They stand in files and travel to the broker.
#pragma once

namespace AccountKind {
enum : int { Any = -1, Securities = 1, Futures = 2, SubBrokerage = 3, Emerging = 4 };
}

// What a service or an account can trade; for accounts Futures stands for options too.
namespace SupportTrade {
enum : int {
    Securities = 0x01,
    Futures = 0x02,
    Options = 0x04,
    OptionCombination = 0x08,
    SubBrokerage = 0x10,
    Emerging = 0x20
};
}

namespace NyT_DEAL {
enum : int {
    Securities = 0,
    Futures = 1,
    Options = 2,
    OptionCombination = 3,
    SubBrokerage = 4,
    Emerging = 5,
    FuturesCombination = 6,
    NotTradable = 99,
};
}

// Trade types of orders and views.
namespace NyT_TT {
enum : int {
    WholeLots = 0,
    OddAfterHours = 1,
    FixedPrice = 2,
    AllWholeLots = 3,
    AllSecurities = 4,
    Futures = 5,
    Options = 6,
    AllDerivatives = 7,
    OptionCombination = 8,
    Emerging = 9,
    FuturesSpread = 10,
    OddInSession = 11,
    SubBrokerageQuery = 99,
    SubBrokerage = 100,
    None = 999,
};
}

// Trade types of the proxy's records: those of NyT_TT but for these two. COrderUtil::Transform turns one into the
// other.
namespace NyTP_TTType {
enum : int { OptionCombination = 7, AllDerivatives = 8 };
}

namespace NyT_BS {
enum : char { Buy = 'B', Sell = 'S', None = 'N' };
}

// Sides in the proxy's records.
namespace NyTP_Side {
enum : int { None = 0, Buy = 1, Sell = 2 };
}

// Order types: how a purchase or sale of shares is paid for.
namespace NyT_OT {
enum : int {
    Cash = 0,
    AgencyMargin = 1,
    AgencyShort = 2,
    OwnMargin = 3,
    OwnShort = 4,
    Margin = 5,
    Short = 6,
    SellFirst = 16
};
}

namespace NyT_PT {
enum : int { Limit = 0, LimitUp = 1, LimitDown = 2, Flat = 3, Market = 4, LongLivedLimit = 5, MarketWithRange = 24 };
}

namespace NyT_COND {
enum : char { RestOfDay = 'R', ImmediateOrCancel = 'I', FillOrKill = 'F' };
}

namespace NyT_OFFSET {
enum : int { Open = 0, Close = 1, Automatic = 2, DayTrade = 3 };
}

namespace OrderState {
enum : int { Received = 10, PreOrder = 20, Working = 30, PartlyFilled = 50, Filled = 60, Refused = 91, Cancelled = 97 };
}

// What can still be done to an order.
namespace ActionFlag {
enum : int { Cancel = 0x01, ChangeQuantity = 0x02, ChangePrice = 0x04, CancelOverseas = 0x08, Failed = 0x80 };
}

// Lines of an order's history.
namespace DetailAction {
enum : int { New = 0, Fill = 1, Quantity = 3, Cancel = 4, Price = 5, Refused = 9 };
}

// Of pushed reports.
namespace ReportCode {
enum : int { Accepted = 1, RefusedLater = 2, Changed = 3, Cancelled = 4, Filled = 5 };
}

namespace TDateKind {
enum : int { Securities = 0, Derivatives = 3, SubBrokerage = 100 };
}

// Result codes that arise on our side of the line; the broker has its own.
namespace TradeError {
enum : int { Failed = 8000, BadRequest = 8001, NotOffered = 8003, NoConnection = 8200 };
}

// How a sending ended. An order in state Unknown may be live: it is looked up, never sent again by the program.
enum class SendState { NotSent, Refused, Accepted, Unknown };
