/*
 * Builds a snapshot of one account, valued at current prices. StatementOf goes through the
 * positions once: securities are merged by product code into holdings, while futures and options
 * become open interest. ListInterest then cuts the combinations out of a copy of the open
 * interest, and the lowered margins are written back from that list, so this order of steps
 * matters. Accounts other than futures accounts also get today's orders and open payments.
 * Withdrawable and CoveredCallsOf work on the finished statements and do not look at the ledger
 * again.
 */
#include "simulator/broker/Statement.h"

#include "simulator/broker/Tariff.h"

#include <ranges>

namespace Broker {
namespace {

using Holdings = std::map<std::string, Holding>;

constexpr std::string_view indexFund = "0050";

// Returns the price at which a position is valued: the settlement price, else the last trade, the best bid, the best
// ask or the reference, as in the client's lists.
Price MarketPrice(const IExchange& exchange, const Position& position)
{
    const auto quote = exchange.QuoteOf(position.product.code);
    if (!quote)
        return position.AveragePrice();
    // The order sets the priority, and 0 means that there is no such price. With no settlement
    // price, no last trade and a best bid of 101, the result is 101. The reference is returned as
    // it is, even if it is 0.
    const std::array prices = {quote->settlement, quote->last, quote->bids[0].price, quote->asks[0].price};
    const auto known = std::ranges::find_if(prices, [](Price price) { return price != 0; });
    return known != prices.end() ? *known : quote->reference;
}

// The cost is what the position was opened for. If it is 1,000 and the value now is 1,200, a
// bought position gains 200 and a sold one loses 200.
Money GainOf(Side side, const Position& position, Price price)
{
    const Money value = AmountOf(price * position.product.multiplier, position.quantity);
    return side == Side::Buy ? value - position.cost : position.cost - value;
}

// An empty position adds no line. AddCarriedInterest relies on this: a position that was opened
// today has a `yesterday` of 0 and so is left out.
void AddInterest(std::vector<OpenInterest>& list, Side side, const Position& position, Price price)
{
    if (position.quantity == 0)
        return;
    list.push_back({position.product, side, position.quantity, position.AveragePrice(), price,
                    GainOf(side, position, price), position.tied, position.yesterday, position.cost,
                    position.openings.empty() ? Opening() : position.openings.back()});
}

// Rebuilds the position as it stood when the day began, from the fields that keep yesterday's
// quantity, cost and margin. The openings are not copied, so newestOpening stays at its default.
void AddCarriedInterest(std::vector<OpenInterest>& list, Side side, const Position& now, const IExchange& exchange)
{
    const Position then{.product = now.product,
                        .quantity = now.yesterday,
                        .yesterday = now.yesterday,
                        .cost = now.yesterdayCost,
                        .tied = now.yesterdayTied};
    const auto quote = exchange.QuoteOf(now.product.code);
    AddInterest(list, side, then, quote ? quote->reference : then.AveragePrice());
}

// Can run several times for one product, once for each of its positions, so the totals are added
// up. Cost and value count as negative for a sold position. Equity needs no sign, because GainOf
// already allows for the side.
void AddPosition(Holding& holding, const PositionKey& key, const Position& position, Price price)
{
    const int sign = key.side == Side::Buy ? 1 : -1;
    holding.product = position.product;
    holding.price = price;
    holding.cost += sign * position.cost;
    holding.value += sign * position.product.ValueOf(price, position.quantity);
    holding.equity += position.tied + GainOf(key.side, position, price);

    if (key.book == Book::Credit) {
        // These fields are assigned, not added, so a product may have only one credit position on
        // each side.
        HoldingGroup& group = holding.groups[key.side == Side::Buy ? Holding::Margin : Holding::Short];
        group.yesterday = position.yesterday;
        group.balance = position.quantity;
        group.cost = position.cost;
        group.tied = position.tied;
        return;
    }
    // Splits shares into whole lots and the odd rest, separately for yesterday and now. With lots
    // of 1,000, a position that grew from 900 to 1,100 shares has 0 and then 1,000 in Custody, and
    // 900 and then 100 in Odd.
    const int lotSize = position.product.lotSize;
    holding.groups[Holding::Custody].cost += sign * position.cost;
    holding.groups[Holding::Custody].tied += position.tied;
    holding.groups[Holding::Custody].yesterday += sign * (position.yesterday - position.yesterday % lotSize);
    holding.groups[Holding::Custody].balance += sign * (position.quantity - position.quantity % lotSize);
    holding.groups[Holding::Odd].yesterday += sign * (position.yesterday % lotSize);
    holding.groups[Holding::Odd].balance += sign * (position.quantity % lotSize);
}

// Takes `quantity` contracts out of a position, with their share of its gain, margin and cost.
OpenInterest TakeFrom(OpenInterest& position, Quantity quantity)
{
    // Yesterday's contracts leave first. Taking 1 of 3 contracts with a margin of 90 returns a
    // part with 30 and leaves 60 on the other 2. What remains is found by subtraction, so rounding
    // loses no money. The quantity is lowered only after the loop, because Portion needs the full
    // one.
    OpenInterest part = position;
    part.quantity = quantity;
    part.yesterday = std::min(quantity, position.yesterday);
    for (Money OpenInterest::*sum : {&OpenInterest::gain, &OpenInterest::margin, &OpenInterest::cost}) {
        part.*sum = Portion(position.*sum, quantity, position.quantity);
        position.*sum -= part.*sum;
    }
    position.quantity -= part.quantity;
    position.yesterday -= part.yesterday;
    return part;
}

// Relieve lowers the margins of a pair of contracts by `relief`. It begins with the contract that was sold, or with the
// smaller margin if both were sold.
void Relieve(OpenInterest& first, OpenInterest& second, Money relief)
{
    // If both contracts were sold, with margins of 50 and 30, the second comes first; equal
    // margins choose the first.
    const bool isFirst = first.side == Side::Sell && (second.side != Side::Sell || first.margin <= second.margin);
    TakeRelief((isFirst ? first : second).margin, (isFirst ? second : first).margin, relief);
}

// A contract can be spread over several pairs and a single line, so its margin is the sum over all
// matching legs. The unused second leg of a single line has a margin of 0.
Money MarginIn(const std::vector<ListedInterest>& listed, const OpenInterest& position)
{
    Money margin = 0;
    for (const ListedInterest& entry : listed) {
        for (const OpenInterest* leg : {&entry.first, &entry.second})
            margin += leg->product.code == position.product.code && leg->side == position.side ? leg->margin : 0;
    }
    return margin;
}

// Takes the positions by value, because TakeFrom reduces them. From 5 contracts and a combination
// of 2 come a pair of 2 and a single line of 3.
std::vector<ListedInterest> ListInterest(const Account& account, std::vector<OpenInterest> positions)
{
    std::vector<ListedInterest> combined, listed;
    for (const Combination& combination : account.combinations) {
        std::array<OpenInterest, 2> legs;
        std::ranges::transform(combination.contracts, legs.begin(), [&](const PositionKey& contract) {
            // The search result is used unchecked: both contracts of a combination must be among
            // the positions, with enough quantity for all combinations that use them.
            return TakeFrom(*std::ranges::find_if(positions,
                                                  [&](const OpenInterest& position) {
                                                      return position.product.code == contract.code
                                                             && position.side == contract.side;
                                                  }),
                            combination.quantity);
        });
        Relieve(legs[0], legs[1], combination.relief);
        combined.push_back({legs[0], legs[1]});
    }
    for (const OpenInterest& position : positions) {
        if (position.quantity > 0)
            listed.push_back({position});
    }
    std::ranges::copy(combined, std::back_inserter(listed));
    return listed;
}

Holding::Group GroupOf(const Order& order)
{
    const Leg& leg = order.legs[0];
    if (leg.book == Book::Own)
        return order.request.IsOddLot() ? Holding::Odd : Holding::Custody;
    // On credit, opening a purchase and closing by a sale belong to Margin; opening a sale and
    // closing by a purchase belong to Short.
    return (leg.side == Side::Buy) != leg.mayClose ? Holding::Margin : Holding::Short;
}

void AddOrder(Holdings& holdings, const Order& order)
{
    const Leg& leg = order.legs[0];
    // Leaving here keeps the lookup below from creating an empty holding for an order that has
    // neither fills nor a rest.
    if (order.filled + order.Rest() == 0 || !leg.product.IsSecurity())
        return;
    // An order for a product that the account does not hold creates a holding whose price and
    // value stay 0.
    Holding& holding = holdings[leg.product.code];
    holding.product = leg.product;
    HoldingGroup& group = holding.groups[GroupOf(order)];
    (leg.side == Side::Buy ? group.buyOrdered : group.sellOrdered) += order.filled + order.Rest();
    (leg.side == Side::Buy ? group.bought : group.sold) += order.filled;
}

void AddOpenSettlements(std::vector<Settlement>& settlements, const Account& account, Currency currency,
                        const IExchange& exchange)
{
    // Goes from the newest trade date back and stops at the first payment that is already past.
    // Inserting at the front restores ascending dates.
    for (const auto& [tradeDate, net] : account.In(currency).netByTradeDate | std::views::reverse) {
        const int payDate = PayDateOf(tradeDate, exchange);
        if (payDate < account.tradeDate)
            break;
        int age = 0;
        // Counts trading days, not calendar days: from a Friday to the next Tuesday the age is 2
        // if Monday and Tuesday are trading days.
        for (int date = tradeDate; date < account.tradeDate; date = exchange.NextTradingDay(date))
            ++age;
        settlements.insert(settlements.begin(), {tradeDate, payDate, net, age, currency});
    }
}

}  // namespace

TradeType ListedInterest::GetTradeType() const
{
    if (first.product.IsFuture())
        return HasTwoLegs() ? TradeType::FutureSpread : TradeType::Future;
    return HasTwoLegs() ? TradeType::OptionCombination : TradeType::Option;
}

bool ListedInterest::IsPaidInFull() const
{
    if (!first.product.IsOption())
        return false;
    if (!HasTwoLegs() || first.side == second.side)
        return first.side == Side::Buy;
    // Covers expects the bought contract first, so the legs are swapped if the first one was sold.
    return first.side == Side::Buy ? Covers(first.product, second.product) : Covers(second.product, first.product);
}

// The two legs of a pair offset each other, but a gain on one line does not reduce the loss on
// another. With 100 available, 30 still to be received and a pair at +10 and -25, 55 remains.
Money Statement::Withdrawable(Currency currency) const
{
    Money free = purses.contains(currency) ? purses.at(currency).Available() : 0;
    for (const Settlement& day : settlements)
        free -= day.currency == currency ? std::max<Money>(day.net, 0) : 0;
    for (const ListedInterest& position : listedInterest)
        free += position.IsPaidInFull() ? 0 : std::min<Money>(position.first.gain + position.second.gain, 0);
    return std::max<Money>(free, 0);
}

std::vector<CoveredCall> CoveredCallsOf(const Statement& securities, const Statement& derivatives)
{
    const auto fund = std::ranges::find(securities.holdings, indexFund,
                                        [](const Holding& holding) { return std::string_view(holding.product.code); });
    // The price is 0 if the fund is listed only because of an order; stopping here also avoids a
    // division by zero below.
    if (fund == securities.holdings.end() || fund->price <= 0)
        return {};
    const HoldingGroup& custody = fund->groups[Holding::Custody];
    const Quantity held = custody.balance + fund->groups[Holding::Odd].balance;

    std::vector<CoveredCall> covered;
    Quantity free = held;
    for (const OpenInterest& sold : derivatives.openInterest) {
        if (sold.product.kind != ProductKind::Call || sold.side != Side::Sell)
            continue;
        // Rounds up, so that the shares are worth at least the strike value of one contract: a
        // value of 1,000 at a price of 300 needs 4 shares, and 900 needs 3.
        const Quantity sharesEach = (sold.product.strike * sold.product.multiplier - 1) / fund->price + 1;
        const Quantity contracts = std::min(sold.quantity, free / sharesEach), shares = contracts * sharesEach;
        // Later calls are still tried, since one with a lower strike may need fewer shares.
        if (contracts <= 0)
            continue;
        covered.push_back({sold.product, fund->product, contracts, shares, Portion(custody.cost, shares, held)});
        free -= shares;
    }
    return covered;
}

Statement StatementOf(const Account& account, const CLedger& ledger, const IExchange& exchange)
{
    Statement statement;
    statement.tradeDate = account.tradeDate;
    statement.equity = statement.cash = account.In(Currency::TWD).cash;
    statement.reserved = account.In(Currency::TWD).reserved;
    // The index becomes the Currency, so the purses must be in the order of that enum.
    for (std::size_t i = 0; i < account.purses.size(); ++i) {
        if (account.purses[i].isOpened)
            statement.purses[Currency(i)] = account.purses[i];
    }

    Holdings holdings;
    for (const auto& [key, position] : account.positions) {
        const Price price = MarketPrice(exchange, position);
        if (position.product.currency == Currency::TWD)
            statement.equity += position.tied + GainOf(key.side, position, price);
        if (position.product.IsSecurity()) {
            AddPosition(holdings[key.code], key, position, price);
        } else {
            AddInterest(statement.openInterest, key.side, position, price);
            AddCarriedInterest(statement.carriedInterest, key.side, position, exchange);
        }
    }
    statement.listedInterest = ListInterest(account, statement.openInterest);
    for (OpenInterest& position : statement.openInterest)
        position.margin = MarginIn(statement.listedInterest, position);
    // The loop above added the full margin of each position, so the relief of each pair is taken
    // off once here.
    for (const Combination& combination : account.combinations)
        statement.equity -= combination.relief;
    std::ranges::copy_if(ledger.Plans() | std::views::values, std::back_inserter(statement.plans),
                         [&](const Plan& plan) { return plan.order.account == account.terms->id; });
    statement.finalSettlements = account.finalSettlements;
    std::ranges::copy(account.subscriptions | std::views::values, std::back_inserter(statement.subscriptions));
    std::ranges::copy(account.withdrawals | std::views::values, std::back_inserter(statement.withdrawals));
    statement.notedCosts = account.notedCosts;
    // A futures account ends here, with no holdings and no settlements.
    if (account.terms->kind == AccountKind::Futures)
        return statement;

    for (const Order& order : ledger.Orders() | std::views::values) {
        if (order.request.account == account.terms->id)
            AddOrder(holdings, order);
    }
    for (Holding& holding : holdings | std::views::values)
        statement.holdings.push_back(std::move(holding));
    for (const Currency currency : statement.purses | std::views::keys)
        AddOpenSettlements(statement.settlements, account, currency, exchange);
    return statement;
}

}  // namespace Broker
