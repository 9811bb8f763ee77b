#include "simulator/broker/Statement.h"

#include <ranges>

namespace Broker {
namespace {

using Holdings = std::map<std::string, Holding>;

Price MarketPrice(const IExchange& exchange, const Position& position)
{
    const auto quote = exchange.QuoteOf(position.product.code);
    return quote ? quote->LastOrReference() : position.AveragePrice();
}

void AddPosition(Holding& holding, const PositionKey& key, const Position& position, Price price)
{
    const int sign = key.side == Side::Buy ? 1 : -1;
    holding.product = position.product;
    holding.price = price;
    holding.cost += sign * position.cost;
    holding.value += sign * AmountOf(price, position.quantity);

    if (key.book == Book::Credit) {
        HoldingGroup& group = holding.groups[key.side == Side::Buy ? Holding::Margin : Holding::Short];
        group.yesterday = position.yesterday;
        group.balance = position.quantity;
        group.cost = position.cost;
        group.tied = position.tied;
        return;
    }
    const int lotSize = position.product.lotSize;
    holding.groups[Holding::Custody].cost += sign * position.cost;
    holding.groups[Holding::Custody].tied += position.tied;
    holding.groups[Holding::Custody].yesterday += sign * (position.yesterday - position.yesterday % lotSize);
    holding.groups[Holding::Custody].balance += sign * (position.quantity - position.quantity % lotSize);
    holding.groups[Holding::Odd].yesterday += sign * (position.yesterday % lotSize);
    holding.groups[Holding::Odd].balance += sign * (position.quantity % lotSize);
}

Holding::Group GroupOf(const Order& order)
{
    const Leg& leg = order.legs[0];
    if (leg.book == Book::Own)
        return order.request.IsOddLot() ? Holding::Odd : Holding::Custody;
    return (leg.side == Side::Buy) != leg.mayClose ? Holding::Margin : Holding::Short;
}

void AddOrder(Holdings& holdings, const Order& order)
{
    const Leg& leg = order.legs[0];
    if (order.filled + order.Rest() == 0 || !leg.product.IsSecurity())
        return;
    Holding& holding = holdings[leg.product.code];
    holding.product = leg.product;
    HoldingGroup& group = holding.groups[GroupOf(order)];
    (leg.side == Side::Buy ? group.buyOrdered : group.sellOrdered) += order.filled + order.Rest();
    (leg.side == Side::Buy ? group.bought : group.sold) += order.filled;
}

std::vector<Settlement> OpenSettlements(const Account& account, const IExchange& exchange)
{
    std::vector<Settlement> settlements;
    for (const auto& [tradeDate, net] : account.netByTradeDate | std::views::reverse) {
        const int payDate = exchange.NextTradingDay(exchange.NextTradingDay(tradeDate));
        if (payDate < account.tradeDate)
            break;
        settlements.insert(settlements.begin(), {tradeDate, payDate, net});
    }
    return settlements;
}

}  // namespace

Statement StatementOf(const Account& account, const CLedger& ledger, const IExchange& exchange)
{
    Statement statement;
    statement.tradeDate = account.tradeDate;
    statement.equity = statement.cash = account.cash;
    statement.reserved = account.reserved;

    Holdings holdings;
    for (const auto& [key, position] : account.positions) {
        const Price price = MarketPrice(exchange, position);
        const Money value = AmountOf(price * position.product.multiplier, position.quantity);
        const Money gain = key.side == Side::Buy ? value - position.cost : position.cost - value;
        statement.equity += position.tied + gain;
        if (position.product.IsSecurity())
            AddPosition(holdings[key.code], key, position, price);
        else if (position.quantity > 0)
            statement.openInterest.push_back({position.product, key.side, position.quantity, position.AveragePrice(),
                                              price, gain, position.tied, position.yesterday});
    }
    if (account.terms->kind != AccountKind::Securities)
        return statement;

    for (const Order& order : ledger.Orders() | std::views::values) {
        if (order.request.account == account.terms->id)
            AddOrder(holdings, order);
    }
    for (Holding& holding : holdings | std::views::values)
        statement.holdings.push_back(std::move(holding));
    statement.settlements = OpenSettlements(account, exchange);
    return statement;
}

}  // namespace Broker
