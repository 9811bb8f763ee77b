/*
 * Matches waiting orders against the quotes of the exchange and records the outcome as events.
 * Match sorts the orders of one product code and gives them to Try in turn, which waits, cancels,
 * releases a pre-order, or goes on to TryInSession or TryAtClose. Recording an event changes the
 * very order that is being tried, so its rest and state are read again after such a step. m_views
 * gives the orders of one pass the same quotes; m_taken remembers across passes how much of a
 * quote is used up, and m_rested at which limit an order has waited.
 */
#include "simulator/broker/Matcher.h"

#include "simulator/broker/Acceptance.h"

#include <algorithm>

namespace Broker {
namespace {

using Kind = Event::Kind;

bool Accepts(const Order& order, Price price)
{
    return order.request.NetSide() == Side::Buy ? price <= order.limit : price >= order.limit;
}

// Sorts ascending: orders with one leg first, then the better limit, for which a buy limit is
// negated, then the older priority.
auto Rank(const Order* order)
{
    const bool buys = order->request.NetSide() == Side::Buy;
    return std::tuple(order->request.HasTwoLegs(), buys ? -order->limit : order->limit, order->priority);
}

// The best price level of the book that is left once orders have used up `taken` units.
Level LeftOf(const Levels& side, Quantity taken)
{
    // With 7 taken, levels of 5 at 100 and 4 at 101 leave 2 at 101.
    for (const Level& level : side) {
        if (taken < level.quantity)
            return {level.price, level.quantity - taken};
        taken -= level.quantity;
    }
    return {};
}

// True when `request` is filled at its own price once it waits in the order book.
bool TradesAtOwnPrice(const OrderRequest& request)
{
    return !request.HasTwoLegs() && !request.IsMarket() && !request.IsOddLot()
           && request.tradeType != TradeType::Emerging;
}

// The part of a fill that pays the lower tax of day trades: shares sold first, and shares bought today and sold again.
Quantity DayTraded(const Account& account, const Order& order, Quantity quantity)
{
    const Leg& leg = order.legs[0];
    if (leg.book != Book::Own || order.request.IsOddLot())
        return 0;
    const Quantity closed = account.ClosedBy(leg, quantity);
    // Of 10 units, let 6 close a position and 4 be day-tradeable: 10 - 6 + 4 = 8.
    return quantity - closed + std::min(closed, account.Against(leg).dayTradeable);
}

}  // namespace

void CMatcher::Match(const std::string& code)
{
    const auto waiting = m_office.ledger.Waiting().find(code);
    if (waiting == m_office.ledger.Waiting().end())
        return;
    // The list is copied, because an order that ends drops out of the ledger's set during the
    // loop. The pointers stay valid, since the ledger holds its orders in a std::map.
    std::vector<const Order*> queue;
    for (const int oid : waiting->second)
        queue.push_back(m_office.ledger.FindOrder(oid));
    std::ranges::sort(queue, {}, Rank);
    m_views.clear();
    for (const Order* order : queue)
        Try(*order);
}

void CMatcher::MatchAll()
{
    // Match can remove codes from the ledger's map, so they are copied first.
    std::vector<std::string> codes;
    for (const auto& [code, oids] : m_office.ledger.Waiting())
        codes.push_back(code);
    for (const std::string& code : codes)
        Match(code);
}

void CMatcher::Try(const Order& order)
{
    // The order waits until its trade date has begun for the account, too. If it were filled earlier, the shares would
    // count as held since yesterday.
    if (order.tradeDate > m_office.ledger.FindAccount(order.request.account)->tradeDate)
        return;

    Views quotes;
    for (std::size_t i = 0; i < order.Legs().size(); ++i) {
        const auto& quote = ViewOf(order.legs[i].product.code, order.request.GetBoard());
        // A quote of a later day means that the order's own day has gone by; one of an earlier day
        // means that it has yet to come, and the order waits.
        if (!quote || quote->tradingDate > order.tradeDate)
            return CancelRest(order, LapseText::DayOver);
        if (quote->tradingDate < order.tradeDate || quote->phase == Phase::BeforeOpen || quote->phase == Phase::Halted)
            return;
        quotes[i] = *quote;
    }

    if (order.state == OrderState::PreOrder)
        Release(order);
    if (!order.IsOpen())
        return;
    // One closed leg is enough to end the day for an order with two. Orders that match at the
    // close wait through the session.
    if (quotes[0].phase == Phase::Closed || quotes[1].phase == Phase::Closed)
        TryAtClose(order, quotes);
    else if (!order.request.MatchesAtClose())
        TryInSession(order, quotes);
}

void CMatcher::Release(const Order& order)
{
    Event event(Kind::Released, order.request.account, order.oid);
    const Account& account = *m_office.ledger.FindAccount(order.request.account);
    const Refusal refusal = CAcceptance(m_office.exchange, m_office.tariff, account).Release(order, event);
    if (refusal != Refusal::None) {
        event.kind = Kind::Rejected;
        event.code = static_cast<int>(refusal);
        event.text = RefusalText(refusal);
    }
    m_office.record(std::move(event));
}

void CMatcher::TryInSession(const Order& order, const Views& quotes)
{
    const auto rested = m_rested.find(order.oid);
    // After a change of price the stored limit no longer fits, so the order gets the offered
    // prices again until it has rested at the new limit.
    const bool hasRested = rested != m_rested.end() && rested->second == order.limit;
    const Condition condition = order.request.condition;
    const std::vector<Offer> offers = OffersFor(order, quotes);
    Quantity offered = 0;
    for (const Offer& offer : offers)
        offered += offer.quantity;

    // The offers never add up to more than the rest, so equality means that all of it can be
    // filled. Otherwise a fill-or-kill order takes nothing.
    if (condition != Condition::FillOrKill || offered == order.Rest()) {
        for (const Offer& offer : offers) {
            for (std::size_t i = 0; i < order.Legs().size(); ++i)
                TakenFrom(order, order.legs[i], quotes[i]) += offer.quantity;
            Fill(order, offer.quantity, hasRested ? std::array{order.limit, Price()} : offer.prices, quotes);
        }
    }
    if (condition != Condition::RestOfDay)
        CancelRest(order, LapseText::NotFilledAtOnce);
    if (order.IsOpen() && TradesAtOwnPrice(order.request))
        m_rested[order.oid] = order.limit;
    else
        m_rested.erase(order.oid);
}

// The offers within the order's limit, the best first.
std::vector<CMatcher::Offer> CMatcher::OffersFor(const Order& order, const Views& quotes)
{
    // A copy, so looking for offers uses nothing up; TryInSession books the quantities when it
    // fills.
    std::array<Quantity, 2> taken{};
    for (std::size_t i = 0; i < order.Legs().size(); ++i)
        taken[i] = TakenFrom(order, order.legs[i], quotes[i]);

    std::vector<Offer> offers;
    for (Quantity rest = order.Rest(); rest > 0; rest -= offers.back().quantity) {
        Offer offer{rest};
        for (std::size_t i = 0; i < order.Legs().size(); ++i) {
            const Level left = LeftOf(order.legs[i].side == Side::Buy ? quotes[i].asks : quotes[i].bids, taken[i]);
            offer.prices[i] = left.price;
            offer.quantity = std::min(offer.quantity, left.quantity);
        }
        // Trades whole units only: 1500 at a unit of 1000 gives 1000. With two legs, the smaller
        // level has set the quantity for both.
        offer.quantity -= offer.quantity % order.Unit();
        if (offer.quantity <= 0 || !Accepts(order, order.request.NetPrice(offer.prices)))
            break;
        for (Quantity& quantity : taken)
            quantity += offer.quantity;
        offers.push_back(offer);
    }
    return offers;
}

// Fills the order at the closing price, and cancels the rest. After-hours orders are filled completely, and so are
// foreign ones, because a foreign day may arrive as a whole. All others share the volume of the closing auction.
void CMatcher::TryAtClose(const Order& order, const Views& quotes)
{
    const MarketView& close = quotes[0];
    if (close.last > 0 && !order.request.HasTwoLegs() && Accepts(order, close.last)) {
        Quantity quantity = order.Rest();
        if (!order.request.MatchesAtClose() && order.request.tradeType != TradeType::SubBrokerage) {
            Quantity& taken = TakenFrom(order, order.legs[0], close);
            // With 50 traded at the close, 30 already taken and 40 wanted, 20 are filled and 20
            // cancelled. Orders with another condition than RestOfDay get nothing here.
            quantity =
                order.request.condition == Condition::RestOfDay ? std::min(quantity, close.lastQuantity - taken) : 0;
            taken += quantity;
        }
        if (quantity > 0)
            Fill(order, quantity, {close.last, 0}, quotes);
    }
    CancelRest(order, LapseText::DayOver);
}

void CMatcher::Fill(const Order& order, Quantity quantity, const std::array<Price, 2>& prices, const Views& quotes)
{
    const Account& account = *m_office.ledger.FindAccount(order.request.account);
    Event event(Kind::Filled, order.request.account, order.oid);
    event.quantity = quantity;
    event.price = order.request.NetPrice(prices);
    event.legPrices = prices;

    // The minimum fee is charged once for an order, however many fills it has.
    Money feeOfOrder = 0;
    for (std::size_t i = 0; i < order.Legs().size(); ++i) {
        const Leg& leg = order.legs[i];
        event.legTies[i] = m_office.tariff.TiePerUnit(leg, prices[i], quotes[i].underlying);
        event.tax += m_office.tariff.Tax(leg, prices[i], quantity, DayTraded(account, order, quantity));
        feeOfOrder += m_office.tariff.Fee(leg.product, order.amount + leg.product.ValueOf(prices[i], quantity),
                                          order.filled + quantity);
    }
    // If the tariff asks 20 for the first fill and 26 for both together, the second pays 6. A
    // total below the fee already charged gives 0, not a refund.
    event.fee = std::max<Money>(feeOfOrder - order.fee, 0);
    if (order.request.HasTwoLegs())
        event.relief = ReliefOfPair(order.legs, prices, event.legTies);
    m_office.record(std::move(event));
}

void CMatcher::CancelRest(const Order& order, const char* why)
{
    if (order.IsOpen())
        m_office.LetLapse(order, why);
}

const std::optional<MarketView>& CMatcher::ViewOf(const std::string& code, Board board)
{
    const auto [entry, isNew] = m_views.try_emplace({code, board});
    // An empty result is kept too, so a missing quote is asked for once per pass.
    if (isNew)
        entry->second = m_office.exchange.QuoteOf(code, board);
    return entry->second;
}

Quantity& CMatcher::TakenFrom(const Order& order, const Leg& leg, const MarketView& quote)
{
    Taken& taken = m_taken[{leg.product.code, order.request.GetBoard()}];
    // A new serial means a new quote, of which nothing is used up yet. Buys and sells are counted
    // apart, because in the session they draw on different sides of the book.
    if (taken.serial != quote.serial)
        taken = {quote.serial, 0, 0};
    return leg.side == Side::Buy ? taken.bought : taken.sold;
}

}  // namespace Broker
