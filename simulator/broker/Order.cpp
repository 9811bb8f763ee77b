/*
 * Derives what the broker needs to know about an order from its stored fields: its kind, its open
 * quantity, the money it ties up and its texts. Nothing here changes the order itself. IsOpen
 * decides whether Rest is above 0, and Reserved builds on Rest, so an order that ends stops
 * reserving money at once.
 */
#include "simulator/broker/Order.h"

#include <fmt/format.h>

namespace Broker {

bool OrderRequest::HasTwoLegs() const
{
    return tradeType == TradeType::OptionCombination || tradeType == TradeType::FutureSpread;
}

bool OrderRequest::IsOddLot() const
{
    return tradeType == TradeType::OddAfterHours || tradeType == TradeType::OddInSession;
}

bool OrderRequest::MatchesAtClose() const
{
    return tradeType == TradeType::OddAfterHours || tradeType == TradeType::FixedPrice
           || (tradeType == TradeType::SubBrokerage && credit == Credit::OverseasAuction);
}

bool OrderRequest::IsMarket() const
{
    return priceType == PriceType::Market || priceType == PriceType::MarketWithRange;
}

Price OrderRequest::NetPrice(const std::array<Price, 2>& legPrices) const
{
    if (!HasTwoLegs())
        return legPrices[0];
    // The result can be negative: with opposite sides, legs at 120 and 100 give -20.
    return side == side2 ? legPrices[1] + legPrices[0] : legPrices[1] - legPrices[0];
}

bool Order::IsOpen() const
{
    return state == OrderState::PreOrder || state == OrderState::Working || state == OrderState::PartlyFilled;
}

Quantity Order::Unit() const
{
    return request.IsOddLot() || request.tradeType == TradeType::Emerging ? 1 : legs[0].product.lotSize;
}

Quantity Order::Rest() const
{
    return IsOpen() ? request.quantity - cancelled - filled : 0;
}

Money Order::Reserved() const
{
    // Units that close a position need no reserve. With 1,000 left, 400 of them closing, and
    // 500,000 (50 NT$) per unit, 600 * 50 = 30,000 is held, plus what fee and tax have left of
    // feeReserve. If no leg needs money, the fee reserve is dropped too.
    Money reserved = 0;
    for (const Leg& leg : Legs())
        reserved += AmountOf(leg.reservePerUnit, Rest() - leg.closing);
    return reserved > 0 ? reserved + std::max<Money>(feeReserve - fee - tax, 0) : 0;
}

std::string Order::OrderNo() const
{
    constexpr int numbersPerLetter = 10'000, letters = 26;
    if (steps.empty() || steps.front().action != Action::New)
        return {};
    // 12,345 becomes B2345. After Z9999 the letters start again, so 260,000 gives A0000, as 0
    // does.
    return fmt::format("{:c}{:04}", 'A' + number / numbersPerLetter % letters, number % numbersPerLetter);
}

Order Order::AsAccepted() const
{
    Order order = *this;
    order.steps.resize(1);
    order.request.price = steps.front().price;
    order.state = OrderState::Working;
    order.cancelled = order.filled = order.priceTimesFilled = 0;
    order.amount = order.fee = order.tax = 0;
    order.codeText.clear();
    return order;
}

const char* StateText(const Order& order)
{
    switch (order.state) {
    case OrderState::Received: return "已收單";
    case OrderState::PreOrder: return "預約單";
    case OrderState::Working: return "委託成功";
    case OrderState::PartlyFilled: return "部分成交";
    case OrderState::Filled: return "完全成交";
    case OrderState::Refused: return "委託失敗";
    case OrderState::Cancelled: return order.codeText.empty() ? "已刪單" : "委託失效";
    }
    return "";
}

}  // namespace Broker
