// The codes of the trading part: kinds of accounts, trades, orders and errors. Files store them and brokers receive
// them: never change one.
#pragma once

#include "protocol/broker/OrderCodes.h"

namespace NyTP_Side = OrderCodes::Side;  // buying or selling, in the trade proxy's records
namespace NyT_OT = OrderCodes::Credit;
namespace NyT_PAY = OrderCodes::Settlement;
namespace NyT_PT = OrderCodes::PriceType;
namespace NyT_COND = OrderCodes::Condition;
namespace NyT_OFFSET = OrderCodes::Offset;
namespace OrderState = OrderCodes::State;
namespace DetailAction = OrderCodes::Action;

namespace AccountKind {
enum : int { Any = -1, Securities = 1, Futures = 2, SubBrokerage = 3, Emerging = 4 };
}

// What a trade service or an account can trade. For an account, Futures includes options.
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

// The trade types in the trade proxy's records that differ from NyT_TT. COrderUtil::Transform converts between the two.
namespace NyTP_TTType {
enum : int { OptionCombination = 7, AllDerivatives = 8, SubBrokerage = 99 };
}

// Kinds of order bar.
namespace TRADE_TYPE {
enum : int {
    Securities = 0,
    Futures = 1,
    Options = 2,
    OptionCombination = 3,
    FuturesSpread = 4,
    Emerging = 5,
    SubBrokerage = 6,
    OddShares = 7,
};
}

namespace NyT_BS {
enum : char { Buy = 'B', Sell = 'S', None = 'N' };
}

// The order types of sub-brokerage. They are stored where other orders have a NyT_OT.
namespace OverseasOrderType {
enum : int { Auction = NyT_OT::OverseasAuction, Limit = NyT_OT::OverseasLimit };
}

// OrderSource: the sender of an order or a request.
namespace OrderSource {
constexpr const char* ByHand = "5";
constexpr const char* OtherModule = "4";
constexpr const char* TouchOrder = "K";
}  // namespace OrderSource

// ActionFlag: changes that an order still allows.
namespace ActionFlag {
enum : int { Cancel = 0x01, ChangeQuantity = 0x02, ChangePrice = 0x04, CancelOverseas = 0x08, Failed = 0x80 };
}

// What a report from the broker says about an order.
namespace ReportCode {
enum : int { Accepted = 1, RefusedLater = 2, Changed = 3, Cancelled = 4, Filled = 5 };
}

namespace TDateKind {
enum : int { Securities = 0, Derivatives = 3, SubBrokerage = 100 };
}

// Errors that the client itself finds. The broker's errors have other codes.
namespace TradeError {
enum : int { Failed = 8000, BadRequest = 8001, NotOffered = 8003, NoConnection = 8200 };
}

// How the sending of an order ended. Unknown: the order may be live. Look it up, and never send it again automatically.
// Missing: the broker doesn't list the order so far. It may still come, so the user is asked before it is sent again.
enum class SendState { NotSent, Refused, Accepted, Unknown, Missing };

constexpr bool IsUnanswered(SendState state)
{
    return state == SendState::Unknown || state == SendState::Missing;
}
