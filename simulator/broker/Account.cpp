/*
 * Keeps the books of one account: the cash, margin and contracts that trades tie up, free or hold
 * back. Positions are keyed by code, book and side, so a leg opens under its own side and closes
 * what lies under the opposite one. Open takes money out of cash, Close returns it with the gain,
 * and Combine credits the relief of a pair to cash without lowering the tied money of its
 * positions. Pairs must be split down to the contracts still held before BeginDay, which looks up
 * both contracts of every pair.
 */
#include "simulator/broker/Account.h"

#include <algorithm>
#include <ranges>

namespace Broker {
namespace {

PositionKey KeyAgainst(const Leg& leg)
{
    return {leg.product.code, leg.book, Opposite(leg.side)};
}

PositionKey KeyOf(const Leg& leg)
{
    return {leg.product.code, leg.book, leg.side};
}

// Finds the pair of these two contracts, whichever of them the order named first.
auto FindCombination(std::vector<Combination>& combinations, const std::array<PositionKey, 2>& contracts)
{
    return std::ranges::find_if(combinations, [&](const Combination& combination) {
        return std::ranges::is_permutation(combination.contracts, contracts);
    });
}

// Shares sold first and not bought back by the end of the day become a short position.
void TurnUncoveredSalesShort(std::map<PositionKey, Position>& positions)
{
    // Inserting into a std::map leaves its iterators valid, so the loop may add short positions
    // while it runs. They are in the credit book and are skipped if it reaches them.
    for (auto& [key, sold] : positions) {
        if (!sold.product.IsSecurity() || key.book != Book::Own || key.side != Side::Sell || sold.Free() == 0)
            continue;
        Position& shortSale = positions[{key.code, Book::Credit, Side::Sell}];
        const Money cost = Portion(sold.cost, sold.Free(), sold.quantity);
        const Money tied = Portion(sold.tied, sold.Free(), sold.quantity);
        shortSale.product = sold.product;
        shortSale.quantity += sold.Free();
        shortSale.cost += cost;
        shortSale.tied += tied;
        // Must follow the lines that use Free() or the old quantity. Of 1,000 shares sold with 200
        // reserved, 800 move to the short position with their share of the cost, and 200 stay.
        sold.quantity = sold.reserved;
        sold.cost -= cost;
        sold.tied -= tied;
    }
}

std::vector<Opening> TakeOldest(std::deque<Opening>& openings, Quantity quantity)
{
    std::vector<Opening> taken;
    while (quantity > 0 && !openings.empty()) {
        Opening& oldest = openings.front();
        Opening& part = taken.emplace_back(oldest);
        part.quantity = std::min(quantity, oldest.quantity);
        part.fee = Portion(oldest.fee, part.quantity, oldest.quantity);
        part.tax = Portion(oldest.tax, part.quantity, oldest.quantity);
        // What a part takes leaves the remainder, so rounding loses nothing. With openings of 3
        // (fee 30) and 2 (fee 20), taking 4 yields 3 with fee 30 and 1 with fee 10, and leaves 1
        // with fee 10.
        oldest.fee -= part.fee;
        oldest.tax -= part.tax;
        oldest.quantity -= part.quantity;
        quantity -= part.quantity;
        if (oldest.quantity == 0)
            openings.pop_front();
    }
    return taken;
}

}  // namespace

void TakeRelief(Money& sold, Money& other, Money relief)
{
    const Money part = std::min(relief, sold);
    sold -= part;
    other -= relief - part;
}

bool AccountTerms::IsOf(std::string_view user) const
{
    // A user named as owner anywhere in the table gets none of the rows without an owner: demo2
    // has only the demo2 rows.
    return owner.empty() ? std::ranges::count(accountTerms, user, &AccountTerms::owner) == 0 : owner == user;
}

int TradeDateOf(const AccountTerms& account, const IExchange& exchange)
{
    const Moment now = exchange.Now();
    const bool isToday = exchange.IsTradingDay(now.date) && now.time < account.rollOverTime;
    return isToday ? now.date : exchange.NextTradingDay(now.date);
}

int PayDateOf(int tradeDate, const IExchange& exchange)
{
    return exchange.NextTradingDay(exchange.NextTradingDay(tradeDate));
}

Price Position::AveragePrice() const
{
    return quantity > 0 ? Portion(cost, priceScale, quantity * product.multiplier) : 0;
}

const Position& Account::Against(const Leg& leg) const
{
    static const Position none;
    const auto found = positions.find(KeyAgainst(leg));
    return found != positions.end() ? found->second : none;
}

Quantity Account::ClosedBy(const Leg& leg, Quantity quantity) const
{
    // Free() excludes what this leg itself has reserved, so that is added back. With 5 held, 2
    // reserved by this leg and 1 by another order, 2 + 2 = 4 can be closed; a fill of 5 then opens
    // 1.
    return leg.mayClose ? std::min(quantity, leg.closing + Against(leg).Free()) : 0;
}

// A sign of 1 holds money and contracts back, -1 releases them. Both calls must see the same
// amounts in the order, or a remainder stays reserved.
void Account::Reserve(const Order& order, int sign)
{
    In(order.GetCurrency()).reserved += sign * order.Reserved();
    for (const Leg& leg : order.Legs()) {
        if (leg.closing > 0)
            positions[KeyAgainst(leg)].reserved += sign * leg.closing;
    }
}

void Account::Open(const Leg& leg, const Opening& opening, Price tiePerUnit)
{
    const Quantity quantity = opening.quantity;
    if (quantity == 0)
        return;
    Position& position = positions[{leg.product.code, leg.book, leg.side}];
    const Money tied = AmountOf(tiePerUnit, quantity);
    position.product = leg.product;
    position.quantity += quantity;
    position.dayTradeable += quantity;
    position.cost += AmountOf(opening.price * leg.product.multiplier, quantity);
    position.tied += tied;
    In(leg.product.currency).cash -= tied;
    if (!leg.product.IsSecurity())
        position.openings.push_back(opening);
}

Money Account::NeededToPart(const Leg& leg, Quantity closed) const
{
    const Position& position = Against(leg);
    Quantity single = position.quantity;
    for (const Combination& combination : combinations)
        single -= std::ranges::count(combination.contracts, KeyAgainst(leg)) * combination.quantity;

    Money needed = 0;
    Quantity parted = std::max<Quantity>(closed - single, 0);
    if (parted == 0)
        return 0;
    // Newest first, in line with SplitBrokenCombinations, which keeps the oldest pairs whole.
    for (const Combination& combination : combinations | std::views::reverse) {
        if (std::ranges::count(combination.contracts, KeyAgainst(leg)) == 0)
            continue;
        const Quantity part = std::min(parted, combination.quantity);
        needed += Portion(combination.relief, part, combination.quantity);
        parted -= part;
    }
    // Negative when closing frees more than the lost relief. Of 5 contracts that tie up 1,000,
    // with 3 in a pair of relief 300, closing 4 parts 2: 200 - 800 = -600.
    return needed - Portion(position.tied, closed, position.quantity);
}

Closing Account::Close(const Leg& leg, Quantity quantity, Price price)
{
    if (quantity == 0)
        return {};
    Position& position = positions.at(KeyAgainst(leg));
    const Money value = AmountOf(price * leg.product.multiplier, quantity);
    const Money cost = Portion(position.cost, quantity, position.quantity);
    const Money tied = Portion(position.tied, quantity, position.quantity);
    position.quantity -= quantity;
    position.dayTradeable -= std::min(quantity, position.dayTradeable);
    position.cost -= cost;
    position.tied -= tied;
    // Closing 400 of 1,000 shares that cost and tied up 50,000, for 24,000, gains 24,000 - 20,000
    // = 4,000 and adds 24,000 to cash. A short position gains when the value is below the cost.
    const Money gain = leg.side == Side::Sell ? value - cost : cost - value;
    In(leg.product.currency).cash += tied + gain;
    return {quantity, cost, gain, TakeOldest(position.openings, quantity)};
}

void Account::Combine(const std::array<Leg, 2>& legs, Quantity filled, const std::array<Closing, 2>& closings,
                      Price relief)
{
    // A pair is closed only where both legs closed, and opened only where neither did. With 5
    // filled and closings of 2 and 3, up to 2 pairs are parted and 5 - 3 = 2 are opened.
    const auto [closedTogether, closedAtAll] = std::minmax(closings[0].quantity, closings[1].quantity);
    const auto closed = FindCombination(combinations, {KeyAgainst(legs[0]), KeyAgainst(legs[1])});
    if (closed != combinations.end())
        Part(*closed, std::min(closedTogether, closed->quantity));

    const Quantity opened = filled - closedAtAll;
    if (opened == 0)
        return;
    const std::array contracts = {KeyOf(legs[0]), KeyOf(legs[1])};
    auto known = FindCombination(combinations, contracts);
    if (known == combinations.end())
        known = combinations.insert(known, Combination{contracts});
    known->quantity += opened;
    known->relief += AmountOf(relief, opened);
    In(legs[0].product.currency).cash += AmountOf(relief, opened);
}

// Splits `quantity` pairs into single contracts, which tie up their full money again.
void Account::Part(Combination& combination, Quantity quantity)
{
    if (quantity == 0)
        return;
    const Money relief = Portion(combination.relief, quantity, combination.quantity);
    combination.quantity -= quantity;
    combination.relief -= relief;
    In(Currency::TWD).cash -= relief;
}

void Account::SplitBrokenCombinations()
{
    std::map<PositionKey, Quantity> left;
    for (Combination& combination : combinations) {
        Quantity whole = combination.quantity;
        for (const PositionKey& contract : combination.contracts) {
            const auto position = positions.find(contract);
            // The first pair to name a contract brings in the quantity held; later pairs see what
            // older ones left. With 3 held and two pairs of 2 sharing them, the older keeps 2 and
            // the newer 1.
            const auto held = left.try_emplace(contract, position != positions.end() ? position->second.quantity : 0);
            whole = std::min(whole, held.first->second);
        }
        Part(combination, combination.quantity - whole);
        for (const PositionKey& contract : combination.contracts)
            left.at(contract) -= combination.quantity;
    }
    std::erase_if(combinations, [](const Combination& combination) { return combination.quantity == 0; });
}

void Account::BeginDay(int date)
{
    tradeDate = date;
    // Must run first: sales that move entirely to the short side are left with quantity 0 and
    // erased next, and the short positions then get their figures for yesterday.
    TurnUncoveredSalesShort(positions);
    std::erase_if(positions, [](const auto& entry) { return entry.second.quantity == 0; });
    for (auto& [key, position] : positions) {
        position.yesterday = position.quantity;
        position.yesterdayCost = position.cost;
        position.yesterdayTied = position.tied;
        position.dayTradeable = 0;
    }
    for (const Combination& combination : combinations) {
        Position &first = positions.at(combination.contracts[0]), &second = positions.at(combination.contracts[1]);
        const bool isFirst = combination.contracts[0].side == Side::Sell;
        // Only yesterday's figure is lowered. `tied` keeps the full margin, since Close frees that
        // amount and Part takes the relief back separately.
        TakeRelief((isFirst ? first : second).yesterdayTied, (isFirst ? second : first).yesterdayTied,
                   combination.relief);
    }
}

}  // namespace Broker
