/*
 * Checks an order against the exchange, the tariff and the account, and writes the outcome into an
 * event. The public methods share one working order, m_order, and the quotes of its legs,
 * m_quotes; Run or Take has to fill these before prices and reserves can be worked out. Checks run
 * in a fixed order and stop at the first refusal, since later ones rely on what earlier ones
 * stored. Run sets only the request and the trade date of the working order, so Accept and
 * AcceptTerms count on a newly constructed object.
 */
#include "simulator/broker/Acceptance.h"

#include <algorithm>

namespace Broker {
namespace {

// In lots, unlike the limit for foreign shares: with a lot size of 1,000 it allows 499,000 shares.
constexpr Quantity maxLots = 499;
constexpr Quantity maxFutures = 100;
constexpr Quantity maxOptions = 200;
constexpr Rate marketRange = 1 * ratePerPercent;
constexpr Quantity maxForeignShares = 1'000'000;
constexpr Rate rangeWithoutLimits = 10 * ratePerPercent;
constexpr Price smallestStep = priceScale / 10;  // the smallest price step of any future or option

Refusal Unless(bool fine, Refusal refusal)
{
    return fine ? Refusal::None : refusal;
}

// Compares kinds by their order in the enumeration, so a new kind placed before Warrant would also
// trade in whole and odd lots.
bool Fits(TradeType tradeType, const Product& product)
{
    switch (tradeType) {
    case TradeType::WholeLots:
    case TradeType::FixedPrice: return product.kind <= ProductKind::Warrant;
    case TradeType::OddAfterHours:
    case TradeType::OddInSession: return product.kind < ProductKind::Warrant;
    case TradeType::Future:
    case TradeType::FutureSpread: return product.IsFuture();
    case TradeType::Option:
    case TradeType::OptionCombination: return product.IsOption();
    case TradeType::Emerging: return product.kind == ProductKind::EmergingStock;
    case TradeType::SubBrokerage: return product.kind == ProductKind::ForeignStock;
    }
    return false;
}

// Foreign stock counts as a security too, so it has to be tested first.
AccountKind AccountKindOf(const Product& product)
{
    if (product.kind == ProductKind::ForeignStock)
        return AccountKind::SubBrokerage;
    return product.IsSecurity() ? AccountKind::Securities : AccountKind::Futures;
}

// A fixed-price order does not count even if its price type is Limit: ResolvePrice sets its price
// to 0.
bool HasOwnPrice(const OrderRequest& request)
{
    return request.priceType == PriceType::Limit && request.tradeType != TradeType::FixedPrice;
}

// RangeOf returns how far from the last price an order of type "market with range" may fill.
Price RangeOf(const MarketView& quote)
{
    // Takes the underlying's price where there is one: for an option at 50 on an index at 20,000
    // the range is 200, not 0.5.
    return AtRate(quote.underlying > 0 ? quote.underlying : quote.LastOrReference(), marketRange);
}

bool IsMarginPurchase(Credit credit)
{
    return credit == Credit::Margin || credit == Credit::AgencyMargin || credit == Credit::OwnMargin;
}

bool IsShortSale(Credit credit)
{
    return credit == Credit::Short || credit == Credit::AgencyShort || credit == Credit::OwnShort;
}

}  // namespace

CAcceptance::CAcceptance(const IExchange& exchange, const Tariff& tariff, const Account& account)
    : m_exchange(exchange)
    , m_tariff(tariff)
    , m_account(account)
{
}

Refusal CAcceptance::Accept(Event& event)
{
    // CheckProducts comes first because it fills the legs and quotes. CheckCover comes last: its
    // reserves need the limit from CheckPrice, and closing depends on the book that CheckCredit
    // sets.
    const Refusal refusal = Run({&CAcceptance::CheckProducts, &CAcceptance::CheckTradeType, &CAcceptance::CheckSides,
                                 &CAcceptance::CheckQuantity, &CAcceptance::CheckPrice, &CAcceptance::CheckCondition,
                                 &CAcceptance::CheckCredit, &CAcceptance::CheckCover},
                                event);
    // The request is copied back because ResolvePrice may have put a price into it, such as the
    // upper limit.
    event.request = m_order.request;
    event.state = m_order.state;
    event.limit = m_order.limit;
    event.fee = m_order.feeReserve;
    return refusal;
}

Refusal CAcceptance::AcceptTerms(Event& event)
{
    // CheckGrid stands in for CheckPrice, so no price is resolved, and without CheckCover the legs
    // get no closing quantities or reserves.
    return Run({&CAcceptance::CheckProducts, &CAcceptance::CheckTradeType, &CAcceptance::CheckSides,
                &CAcceptance::CheckQuantity, &CAcceptance::CheckGrid, &CAcceptance::CheckCondition,
                &CAcceptance::CheckCredit},
               event);
}

Refusal CAcceptance::Reprice(const Order& order, Event& event)
{
    if (order.request.IsMarket() || order.request.tradeType == TradeType::FixedPrice)
        return Refusal::BadPriceType;
    m_order = order;
    // An order placed at the upper limit becomes an ordinary limit order; otherwise ResolvePrice
    // would overwrite the new price.
    m_order.request.priceType = PriceType::Limit;
    m_order.request.price = event.price;
    if (const Refusal refusal = CheckProducts(); refusal != Refusal::None)
        return refusal;
    // CheckProducts may have moved the date to the next trading day, but a repriced order keeps
    // its own.
    m_order.tradeDate = order.tradeDate;
    if (const Refusal refusal = CheckPrice(); refusal != Refusal::None)
        return refusal;

    PriceReserves();
    event.legs = m_order.legs;
    event.fee = m_order.feeReserve;
    // What the order already reserves counts as paid: raising the reserve from 100,000 to 101,000
    // takes only 1,000 of available money.
    return CheckMoney(order.Reserved());
}

void CAcceptance::Reduce(const Order& order, Event& event)
{
    Take(order);
    // Adds to earlier reductions: an order for 10 with 2 cancelled, reduced by 3 more, is priced
    // for 5.
    m_order.cancelled += event.quantity;
    PriceReserves();
    event.fee = m_order.feeReserve;
}

void CAcceptance::Take(const Order& order)
{
    m_order = order;
    // A missing quote becomes an empty view here, whereas CheckProducts would refuse the order.
    for (std::size_t i = 0; i < order.Legs().size(); ++i)
        m_quotes[i] = m_exchange.QuoteOf(order.legs[i].product.code).value_or(MarketView());
}

Refusal CAcceptance::Release(const Order& order, Event& event)
{
    Take(order);
    // The customer's price is already settled, so only the day's limits, unknown when the order
    // was accepted, remain to be checked. Other price types are resolved against the new day's
    // quotes, which can change the reserve.
    if (HasOwnPrice(order.request))
        return Unless(IsInsideLimits(), Refusal::OutsideLimits);

    if (const Refusal refusal = ResolvePrice(); refusal != Refusal::None)
        return refusal;
    PriceReserves();
    event.price = m_order.request.price;
    event.limit = m_order.limit;
    event.legs = m_order.legs;
    event.fee = m_order.feeReserve;
    return CheckMoney(order.Reserved());
}

Refusal CAcceptance::Run(std::initializer_list<Check> checks, Event& event)
{
    m_order.request = event.request;
    m_order.tradeDate = m_account.tradeDate;

    Refusal refusal = Refusal::None;
    for (const Check check : checks) {
        if (refusal == Refusal::None)
            refusal = (this->*check)();
    }
    // Written after a refusal too, with whatever the checks had filled in by then.
    event.tradeDate = m_order.tradeDate;
    event.legs = m_order.legs;
    return refusal;
}

Refusal CAcceptance::CheckProducts()
{
    const OrderRequest& request = m_order.request;
    for (std::size_t i = 0; i < m_order.Legs().size(); ++i) {
        const std::string& code = i == 0 ? request.product : request.product2;
        const auto product = m_exchange.FindProduct(code);
        const auto quote = m_exchange.QuoteOf(code);
        if (!product || !quote)
            return Refusal::UnknownProduct;
        m_order.legs[i].product = *product;
        m_order.legs[i].side = i == 0 ? request.side : request.side2;
        m_quotes[i] = *quote;
        if (quote->phase == Phase::Halted)
            return Refusal::Halted;
    }

    // The first leg's quote alone decides the day and the state of the whole order.
    const MarketView& quote = m_quotes[0];
    // Once the session of the trade date is over, an order moves to the next trading day, unless
    // it is of a kind that matches at the close.
    const bool isOver = quote.phase == Phase::Closed && quote.tradingDate == m_order.tradeDate;
    if (isOver && !request.MatchesAtClose())
        m_order.tradeDate = m_exchange.NextTradingDay(m_order.tradeDate);
    if (IsForLaterDay() || quote.phase == Phase::BeforeOpen)
        m_order.state = OrderState::PreOrder;
    // Tested after the date may have moved: a future that expires today is refused after the
    // close, because the order would be for the next day.
    const auto hasExpired = [&](const Leg& leg) { return leg.product.ExpiresBefore(m_order.tradeDate); };
    return Unless(std::ranges::none_of(m_order.Legs(), hasExpired), Refusal::Expired);
}

Refusal CAcceptance::CheckTradeType()
{
    const auto fits = [&](const Leg& leg) {
        return Fits(m_order.request.tradeType, leg.product) && AccountKindOf(leg.product) == m_account.terms->kind;
    };
    // The two legs must be different products with equal multipliers; for a single leg this is
    // ignored.
    const auto& [first, second] = m_order.legs;
    const bool isPair =
        first.product.code != second.product.code && first.product.multiplier == second.product.multiplier;
    return Unless(std::ranges::all_of(m_order.Legs(), fits) && (isPair || !m_order.request.HasTwoLegs()),
                  Refusal::WrongTradeType);
}

Refusal CAcceptance::CheckSides()
{
    const OrderRequest& request = m_order.request;
    const auto hasSide = [](const Leg& leg) { return leg.side == Side::Buy || leg.side == Side::Sell; };
    // A future spread has to buy one leg and sell the other, whereas an option combination may
    // have the same side twice.
    const bool isNoSpread = request.tradeType == TradeType::FutureSpread && request.side == request.side2;
    return Unless(std::ranges::all_of(m_order.Legs(), hasSide) && !isNoSpread, Refusal::NoSide);
}

Refusal CAcceptance::CheckQuantity()
{
    const Product& product = m_order.legs[0].product;
    const Quantity quantity = m_order.request.quantity;
    // With a lot size of 1,000, odd lots run from 1 to 999 and whole lots go in steps of 1,000, so
    // 1,500 is refused.
    Quantity unit = 1, most = product.IsOption() ? maxOptions : maxFutures;
    if (m_order.request.IsOddLot()) {
        most = product.lotSize - 1;
    } else if (product.IsSecurity()) {
        // Emerging stock may be ordered in any quantity below one lot, but in whole lots from
        // there on: 300 passes, 1,300 does not.
        unit = product.kind == ProductKind::EmergingStock && quantity < product.lotSize ? 1 : product.lotSize;
        most = product.kind == ProductKind::ForeignStock ? maxForeignShares : maxLots * product.lotSize;
    }
    return Unless(quantity > 0 && quantity <= most && quantity % unit == 0, Refusal::BadQuantity);
}

Refusal CAcceptance::CheckPrice()
{
    // Comes first because it sets the limit that IsInsideLimits compares.
    if (const Refusal refusal = ResolvePrice(); refusal != Refusal::None)
        return refusal;
    const OrderRequest& request = m_order.request;
    if (request.IsMarket() || request.tradeType == TradeType::FixedPrice)
        return Refusal::None;
    if (const Refusal refusal = CheckGrid(); refusal != Refusal::None)
        return refusal;
    // The price limits of a later day are not known yet: an order for it is checked when it is released.
    return Unless(IsForLaterDay() || IsInsideLimits(), Refusal::OutsideLimits);
}

// True if the order's limit lies within the day's price limits. There are none for an order of two legs, whose price is
// a difference or a sum.
bool CAcceptance::IsInsideLimits() const
{
    const MarketView& quote = m_quotes[0];
    return m_order.request.HasTwoLegs() || !quote.HasLimits()
           || (m_order.limit >= quote.limitDown && m_order.limit <= quote.limitUp);
}

// Checks that the customer's limit price fits the exchange's price steps. Other price types need no check: their prices
// come from the exchange.
Refusal CAcceptance::CheckGrid()
{
    const OrderRequest& request = m_order.request;
    if (!HasOwnPrice(request))
        return Refusal::None;
    // The price of two legs may be zero or negative. Its size must stay below highestPrice, which
    // ReserveForPair takes to mean that there is no limit.
    if (std::abs(request.price) >= highestPrice || (request.price <= 0 && !request.HasTwoLegs()))
        return Refusal::OutsideLimits;

    const Price step = request.tradeType == TradeType::OptionCombination
                           ? smallestStep
                           : m_exchange.StepAt(request.product, request.price);
    // A step of 0 or less accepts any price and also keeps the division from failing. With a step
    // of 5, a price of 102 leaves 2 and is refused.
    return Unless(step <= 0 || request.price % step == 0, Refusal::OffGrid);
}

// Works out the order's price, and the worst price at which it may fill, from its price type. An order for a later day
// keeps today's prices until it is released.
Refusal CAcceptance::ResolvePrice()
{
    OrderRequest& request = m_order.request;
    const MarketView& quote = m_quotes[0];
    const bool buys = request.NetSide() == Side::Buy;
    const Price dayLimit = DayLimit(0, request.NetSide());
    if (request.tradeType == TradeType::FixedPrice) {
        request.price = 0;
        m_order.limit = dayLimit;
        return Refusal::None;
    }
    if (!HasOwnPrice(request) && request.HasTwoLegs())
        return ResolvePairPrice();
    // Emerging stock takes only limit prices of the customer's own, and an order at the upper or
    // lower limit needs a quote that has limits.
    const bool namesLimit = request.priceType == PriceType::LimitUp || request.priceType == PriceType::LimitDown;
    if (!HasOwnPrice(request) && (request.tradeType == TradeType::Emerging || (namesLimit && !quote.HasLimits())))
        return Refusal::BadPriceType;

    switch (request.priceType) {
    case PriceType::Limit: break;
    case PriceType::LimitUp: request.price = quote.limitUp; break;
    case PriceType::LimitDown: request.price = quote.limitDown; break;
    case PriceType::Flat: request.price = quote.reference; break;
    case PriceType::Market:
        // A price of 0 stands for no price of its own; the limit still records the worst fill,
        // from which the reserve is worked out.
        request.price = 0;
        m_order.limit = dayLimit;
        return Unless(!request.IsOddLot(), Refusal::BadPriceType);
    case PriceType::MarketWithRange: {
        // With a last price and an underlying of 20,000 the range is 200: a buyer's limit is
        // 20,200 and a seller's 19,800, unless the day's limit is tighter.
        const Price last = quote.LastOrReference(), range = RangeOf(quote);
        request.price = 0;
        m_order.limit = buys ? std::min(last + range, dayLimit) : std::max(last - range, dayLimit);
        return Unless(!m_order.legs[0].product.IsSecurity(), Refusal::BadPriceType);
    }
    default: return Refusal::BadPriceType;
    }
    m_order.limit = request.price;
    return Refusal::None;
}

// Sets the worst price at which an order of two legs may fill. It has no price limits and no reference price: it trades
// at the market, or within a range of the legs' last prices.
Refusal CAcceptance::ResolvePairPrice()
{
    OrderRequest& request = m_order.request;
    // Buying makes the worst price higher, selling lower. With a net price of 50 and a range of
    // 200, the limit is 250 for a buyer and -150 for a seller.
    const int sign = request.NetSide() == Side::Buy ? 1 : -1;
    const Price last = request.NetPrice({m_quotes[0].LastOrReference(), m_quotes[1].LastOrReference()});
    request.price = 0;
    m_order.limit = request.priceType == PriceType::Market ? sign * highestPrice : last + sign * RangeOf(m_quotes[0]);
    return Unless(request.IsMarket(), Refusal::BadPriceType);
}

// Returns the highest price that a buyer may bid today, or the lowest that a seller may ask. Where the exchange sets no
// limits, the broker does.
Price CAcceptance::DayLimit(std::size_t leg, Side side) const
{
    // Without limits from the exchange, a last price of 200 gives 220 for a buyer and 180 for a
    // seller.
    const MarketView& quote = m_quotes[leg];
    if (quote.HasLimits())
        return side == Side::Buy ? quote.limitUp : quote.limitDown;
    const Price last = quote.LastOrReference();
    return last + (side == Side::Buy ? 1 : -1) * AtRate(last, rangeWithoutLimits);
}

Refusal CAcceptance::CheckCondition()
{
    const OrderRequest& request = m_order.request;
    switch (request.condition) {
    case Condition::RestOfDay:
        // Market orders for futures and options cannot rest in the book, so they need one of the
        // two immediate conditions.
        return Unless(!request.IsMarket() || m_order.legs[0].product.IsSecurity(), Refusal::BadCondition);
    case Condition::ImmediateOrCancel:
    case Condition::FillOrKill: return Unless(!request.IsOddLot() && !request.MatchesAtClose(), Refusal::BadCondition);
    }
    return Refusal::BadCondition;
}

Refusal CAcceptance::CheckCredit()
{
    const OrderRequest& request = m_order.request;
    Leg& leg = m_order.legs[0];
    // Futures and options have an offset instead of a credit type. The range test relies on Open
    // and DayTrade being the first and last values allowed.
    if (!leg.product.IsSecurity())
        return Unless(request.offset >= Offset::Open && request.offset <= Offset::DayTrade, Refusal::BadCredit);
    if (leg.product.kind == ProductKind::ForeignStock && request.payType != OrderCodes::Settlement::ForeignMoney)
        return Refusal::NotInHomeMoney;
    if (request.credit == Credit::Cash)
        return Refusal::None;
    if (leg.product.kind == ProductKind::ForeignStock)
        return Unless(request.credit == Credit::OverseasLimit || request.credit == Credit::OverseasAuction,
                      Refusal::BadCredit);
    if (request.IsOddLot() || !leg.product.AllowsCredit())
        return Refusal::BadCredit;
    // Returns before the book is changed, so selling first is not entered in the credit book.
    if (request.credit == Credit::SellFirst)
        return Unless(request.side == Side::Sell, Refusal::BadCredit);
    // MayClose reads the book in CheckCover, and lets credit orders close only where they must.
    leg.book = Book::Credit;
    return Unless(IsMarginPurchase(request.credit) || IsShortSale(request.credit), Refusal::BadCredit);
}

Refusal CAcceptance::CheckCover()
{
    const Quantity quantity = m_order.request.quantity;
    // ClosedBy receives the leg, so mayClose is set before the call. An order that must close is
    // refused if too little is held: selling 5 with 3 to close fails.
    for (Leg& leg : m_order.Legs()) {
        leg.mayClose = MayClose();
        leg.closing = m_account.ClosedBy(leg, quantity);
        if (MustClose() && leg.closing < quantity)
            return Refusal::NotEnoughHeld;
    }
    // Closing one leg can itself call for money. A negative balance counts as 0, so a closing
    // order that needs nothing passes even then.
    if (!m_order.request.HasTwoLegs()
        && m_account.NeededToPart(m_order.legs[0], m_order.legs[0].closing)
               > std::max<Money>(m_account.In(m_order.GetCurrency()).Available(), 0))
        return Refusal::NotEnoughMargin;
    PriceReserves();
    // A new order has nothing reserved yet, so its whole reserve must be available.
    return CheckMoney(0);
}

// Sets the money to reserve for each leg: enough for the highest price at which it can fill.
void CAcceptance::PriceReserves()
{
    // Starts from zero, because the reserve is worked out anew for each change of the order.
    m_order.feeReserve = 0;
    for (std::size_t i = 0; i < m_order.Legs().size(); ++i) {
        Leg& leg = m_order.legs[i];
        // Only a single buy order is capped by its limit. A sell order can fill above its limit,
        // and the limit of a pair says nothing about either leg alone, so both use the day's
        // highest price.
        const bool isCapped = leg.side == Side::Buy && !m_order.request.HasTwoLegs();
        const Price dearest = isCapped ? m_order.limit : DayLimit(i, Side::Buy);
        const Quantity quantity = m_order.request.quantity - m_order.cancelled;
        leg.reservePerUnit = m_tariff.TiePerUnit(leg, dearest, m_quotes[i].underlying);
        m_order.feeReserve += m_tariff.Fee(leg.product, leg.product.ValueOf(dearest, quantity), quantity)
                              + m_tariff.Tax(leg, dearest, quantity, 0);
    }
    // The joint reserve applies only if neither leg closes anything; otherwise each leg keeps its
    // own.
    const auto opens = [](const Leg& leg) { return leg.closing == 0; };
    if (m_order.request.HasTwoLegs() && std::ranges::all_of(m_order.legs, opens))
        ReserveForPair();
}

// Reserves the most money that an order of two legs can tie up. The reserve of the first leg covers both.
void CAcceptance::ReserveForPair()
{
    // Returns what both legs tie up at the given prices, less the relief for holding them
    // together, and whether there is any relief.
    const auto tieAt = [&](const std::array<Price, 2>& prices) {
        std::array<Price, 2> ties{};
        for (std::size_t i = 0; i < ties.size(); ++i)
            ties[i] = m_tariff.TiePerUnit(m_order.legs[i], prices[i], m_quotes[i].underlying);
        const Price relief = ReliefOfPair(m_order.legs, prices, ties);
        return std::pair(ties[0] + ties[1] - relief, relief > 0);
    };
    const auto& [first, second] = m_order.legs;
    const bool hasLimit = std::abs(m_order.limit) < highestPrice;
    Price tie = tieAt({DayLimit(0, Side::Buy), DayLimit(1, Side::Buy)}).first;
    // For two bought options the limit caps the sum of both prices. With a limit of 80, pricing
    // the legs at 80 and 0 gives that sum, however it is later split.
    if (hasLimit && first.product.IsOption() && first.side == Side::Buy && second.side == Side::Buy)
        tie = tieAt({m_order.limit, 0}).first;
    // When a bought option covers a sold one, the pair ties up money by the difference of both prices. This difference
    // is the order's limit.
    if (hasLimit && first.product.IsOption() && first.side != second.side) {
        // Only the difference matters, so one leg is priced at 0. The limit is read as second
        // price minus first: with the first leg sold and a limit of 30 the prices are 0 and 30;
        // with the first leg bought, a limit of -30 gives 30 and 0.
        const auto [covered, isCovered] =
            first.side == Side::Buy ? tieAt({-m_order.limit, 0}) : tieAt({0, m_order.limit});
        // Without relief the sold option is not covered, and the tie at the day's highest prices
        // stands.
        tie = isCovered ? covered : tie;
    }
    m_order.legs[0].reservePerUnit = tie;
    m_order.legs[1].reservePerUnit = 0;
}

Refusal CAcceptance::CheckMoney(Money reservedSoFar) const
{
    // An order whose reserve stays equal or falls passes even when no money is available.
    const Money more = m_order.Reserved() - reservedSoFar;
    return Unless(more <= 0 || more <= m_account.In(m_order.GetCurrency()).Available(),
                  m_order.legs[0].product.IsSecurity() ? Refusal::NotEnoughCash : Refusal::NotEnoughMargin);
}

bool CAcceptance::MustClose() const
{
    const OrderRequest& request = m_order.request;
    if (!m_order.legs[0].product.IsSecurity())
        return request.offset == Offset::Close;
    // A short sale is closed by buying back. With other credit types selling closes, except for
    // SellFirst, which sells what is not yet held.
    if (IsShortSale(request.credit))
        return request.side == Side::Buy;
    return request.side == Side::Sell && request.credit != Credit::SellFirst;
}

bool CAcceptance::MayClose() const
{
    const Leg& leg = m_order.legs[0];
    // With futures and options, any offset but Open may close a position, while only Close has to.
    if (!leg.product.IsSecurity())
        return m_order.request.offset != Offset::Open;
    return leg.book == Book::Own || MustClose();
}

}  // namespace Broker
