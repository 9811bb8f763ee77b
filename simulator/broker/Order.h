#pragma once

#include "protocol/broker/OrderCodes.h"
#include "simulator/broker/Exchange.h"

#include <array>
#include <span>
#include <string>
#include <vector>

// The journal and the broker's answers hold the numbers of these enumerations: never change one.
namespace Broker {

using Side = OrderCodes::Side::Code;
using Credit = OrderCodes::Credit::Code;
using PriceType = OrderCodes::PriceType::Code;
using Condition = OrderCodes::Condition::Code;
using Offset = OrderCodes::Offset::Code;
using OrderState = OrderCodes::State::Code;
using Action = OrderCodes::Action::Code;

enum class TradeType {
    WholeLots = 0,
    OddAfterHours = 1,
    FixedPrice = 2,
    Future = 5,
    Option = 6,
    OptionCombination = 7,
    Emerging = 9,
    FutureSpread = 10,
    OddInSession = 11,
    SubBrokerage = 99,
};

// Book: whether shares are paid in full (Own), or bought on margin or sold short (Credit).
enum class Book { Own = 0, Credit = 1 };

constexpr Side Opposite(Side side)
{
    return side == Side::Buy ? Side::Sell : Side::Buy;
}

// An order as the client words it; nothing in it is checked yet.
struct OrderRequest {
    std::string account;
    std::string cid;     // ID that the client gives to each order it sends
    std::string source;  // code that tells from where the order was sent, such as by a touch order
    TradeType tradeType = TradeType::WholeLots;
    Credit credit = Credit::Cash;
    std::string product, product2;
    Side side = Side::None, side2 = Side::None;
    PriceType priceType = PriceType::Limit;
    // For two legs: the sum of their prices when the sides are alike, else the second price minus the first.
    Price price = 0;
    Quantity quantity = 0;
    Condition condition = Condition::RestOfDay;
    Offset offset = Offset::Automatic;
    std::string marketMaker;  // code of the market maker; for emerging stocks only
    int payType = 0;          // how emerging stocks are paid; for foreign stocks an OrderCodes::Settlement

    bool HasTwoLegs() const;
    bool IsOddLot() const;
    bool MatchesAtClose() const;
    bool IsMarket() const;
    Price NetPrice(const std::array<Price, 2>& legPrices) const;
    Board GetBoard() const { return tradeType == TradeType::OddInSession ? Board::OddLots : Board::Main; }
    // the side to which `price` belongs: with two legs, that of the second
    Side NetSide() const { return HasTwoLegs() ? side2 : side; }

    bool operator==(const OrderRequest&) const = default;
};

struct ChangeRequest {
    std::string account;
    int oid = 0;
    Action action = Action::Cancel;  // the change: Cancel, Quantity or Price
    Quantity quantity = 0;           // the new total, including what is filled
    Price price = 0;
    // how much was filled when the customer typed the new total; later fills are added to it
    std::optional<Quantity> filled = {};
};

struct SubscriptionRequest {
    std::string account, product, cid;
};

// Leg: one product of an accepted order, with the position or the money that covers it.
struct Leg {
    Product product;
    Side side = Side::None;
    Book book = Book::Own;
    bool mayClose = false;     // true: fills first close an opposite position
    Quantity closing = 0;      // how many of the unfilled units will close an opposite position
    Price reservePerUnit = 0;  // money reserved for each unfilled unit that will open a position
};

// Opening: a fill that opened a position in futures or options. When only a part of it is closed, this part bears its
// share of the fee and the tax.
struct Opening {
    Quantity quantity = 0;
    Price price = 0;
    int tradeDate = 0;
    std::string orderNo, cid, source;
    std::size_t step = 0;  // index of the fill among the order's steps
    Money fee = 0, tax = 0;
};

// Closing: the part of a fill that closes an opposite position. The gain counts from that position's average price.
struct Closing {
    Quantity quantity = 0;
    Money cost = 0, gain = 0;
    std::vector<Opening> openings;  // the openings that were closed, oldest first
};

// OrderStep: a line of an order's history.
struct OrderStep {
    Action action = Action::New;
    Moment when;
    Quantity quantity = 0;  // quantity that was ordered, filled or cancelled
    Price price = 0;
    std::array<Price, 2> legPrices{};  // prices of the two legs; set by fills only
    std::array<Closing, 2> closings{};
    Money amount = 0, fee = 0, tax = 0;
    Money net = 0;                                 // change of the customer's cash by this step; negative: he pays
    PriceType formerPriceType = PriceType::Limit;  // price type before this step, if the step changes the price
};

struct Order {
    OrderRequest request;
    int oid = 0;
    int number = 0;  // by which customers know the order: its OID, unless Habit::NumbersAnew is on
    int plan = 0;    // number of the plan that has released the order; 0: none
    int tradeDate = 0;
    OrderState state = OrderState::Working;
    std::array<Leg, 2> legs;
    Price limit = 0;  // the worst price at which the order may be filled; the broker sets one for market orders, too
    Money feeReserve = 0;
    Quantity cancelled = 0, filled = 0;
    Money amount = 0, fee = 0, tax = 0;  // money, fee and tax of all fills together
    Price priceTimesFilled = 0;
    std::int64_t priority = 0;  // of orders with the same price, the one with the lowest number is filled first
    int code = 0;               // number of the reason why the order was refused
    std::string codeText;       // reason of the refusal in words, or why the order lapsed
    std::vector<OrderStep> steps;

    std::span<const Leg> Legs() const { return {legs.data(), request.HasTwoLegs() ? 2U : 1U}; }
    std::span<Leg> Legs() { return {legs.data(), request.HasTwoLegs() ? 2U : 1U}; }

    bool IsOpen() const;
    Quantity Unit() const;  // smallest quantity that can be filled or cancelled
    Currency GetCurrency() const { return legs[0].product.currency; }
    Quantity Rest() const;
    Money Reserved() const;
    Price AveragePrice() const { return filled > 0 ? priceTimesFilled / filled : 0; }
    std::string OrderNo() const;  // a letter and four digits; empty when it was never accepted
    Order AsAccepted() const;     // the order as it stood when it was accepted
};

struct Answer {
    int code = 0;  // number of the reason why the order was refused; 0: accepted
    std::string text;
    int oid = 0;
    std::string orderNo;

    bool operator==(const Answer&) const = default;
};

const char* StateText(const Order& order);

// Texts for orders that have ended without being cancelled by the customer.
namespace LapseText {
constexpr const char *NotFilledAtOnce = "未能立即成交", *DayOver = "收盤未成交", *ContractExpired = "商品已到期";
}

}  // namespace Broker
