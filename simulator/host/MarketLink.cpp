/*
 * Translates the market's symbols and integer quotes into the products, prices and phases that the
 * broker works with. AttrOf looks up a trade code, KindOf decides whether the broker deals in the
 * symbol, and PriceOf brings prices to the broker's scale, with 0 where the market has no value.
 * QuoteOf also enters the symbol in m_watched, where NoteTick counts later changes, so ticks
 * before a symbol's first QuoteOf go uncounted. A view carries the count as its serial.
 */
#include "simulator/host/MarketLink.h"

#include "simulator/catalog/Listing.h"
#include "simulator/clock/TradingDays.h"
#include "simulator/history/PastDays.h"

namespace Broker {
namespace {

constexpr int fullFutureMultiplier = 200;

// The value of one unit of the market's integer prices.
Price UnitOf(int decimals)
{
    // Each decimal takes a tenth: at two decimals a market price of 94000 means 940, and its unit
    // is priceScale / 100. The decimals must not bring the unit down to 0, since StepAt divides by
    // it.
    Price unit = priceScale;
    for (int i = 0; i < decimals; ++i)
        unit /= 10;
    return unit;
}

Price PriceOf(int value, const BaseAttr& attr)
{
    return value == NO_VALUE ? 0 : value * UnitOf(attr.decimals);
}

// The broker's kind of product; nothing for a symbol that he does not trade. A spread is traded as its two legs.
std::optional<ProductKind> KindOf(const BaseAttr& attr)
{
    if (attr.type == SymbolType::Option)
        return attr.isCall ? ProductKind::Call : ProductKind::Put;
    if (attr.type == SymbolType::Futures && attr.subType != SubType::Spread)
        return attr.multiplier < fullFutureMultiplier ? ProductKind::MiniFuture : ProductKind::Future;
    if (attr.type == SymbolType::EmergingStock)
        return ProductKind::EmergingStock;
    if (attr.type == SymbolType::ForeignStock && FindCurrency(attr.currency).value_or(Currency::TWD) != Currency::TWD)
        return ProductKind::ForeignStock;
    // Spreads end up here too, as do foreign stocks priced in TWD or in an unknown currency, since
    // no branch above took them.
    if (attr.type != SymbolType::Stock)
        return std::nullopt;
    if (attr.subType == SubType::Common)
        return ProductKind::Stock;
    return attr.subType == SubType::Fund ? ProductKind::Fund : ProductKind::Warrant;
}

// Returns the phase for the symbol's trading state. During the closing auction orders are taken, so it counts as open,
// but nothing is matched against the order book.
Phase PhaseOf(char state)
{
    switch (state) {
    case TradingState::Closed: return Phase::Closed;
    case TradingState::Halted: return Phase::Halted;
    case TradingState::BeforeOpen:
    case TradingState::OpeningAuction:
    case TradingState::OpenDeferred: return Phase::BeforeOpen;
    default: return Phase::Open;
    }
}

}  // namespace

CMarketLink::CMarketLink(const ITradingMarket& market, const CPastDays& history, const CClock& clock)
    : m_market(market)
    , m_history(history)
    , m_clock(clock)
{
}

Moment CMarketLink::Now() const
{
    const CTime now = m_clock.Now();
    return {now.GetDate(), now.GetHhmmss()};
}

bool CMarketLink::IsTradingDay(int date) const
{
    // The leading colons choose the free function; without them the member would call itself
    // without end.
    return ::IsTradingDay(date);
}

int CMarketLink::NextTradingDay(int date) const
{
    return ::NextTradingDay(date);
}

std::optional<Product> CMarketLink::FindProduct(const std::string& code) const
{
    const SharedAttr attr = AttrOf(code);
    const auto kind = attr ? KindOf(*attr) : std::nullopt;
    if (!kind)
        return std::nullopt;
    Product product{attr->tradeCode, attr->name, *kind};
    if (product.IsSecurity()) {
        product.lotSize = attr->tradingUnit;
    } else {
        product.multiplier = attr->multiplier;
        product.lastTradingDate = attr->lastTradingDate;
    }
    if (product.kind == ProductKind::ForeignStock) {
        // KindOf gives ForeignStock only if FindCurrency knows the currency, so there is a value
        // to take.
        product.currency = *FindCurrency(attr->currency);
        product.multiplier = UnitsOf(product.currency);
    }
    // Unlike the quotes, the strike is kept in whole price units, so it is scaled without regard
    // to the symbol's decimals.
    product.strike = attr->strike * priceScale;
    return product;
}

std::optional<MarketView> CMarketLink::QuoteOf(const std::string& code, Board board) const
{
    const SharedAttr attr = AttrOf(code);
    if (!attr)
        return std::nullopt;
    // Without an odd-lot quote, recognised by a trading date of 0, the board-lot quote and its
    // counter stand in.
    const bool isOdd = board == Board::OddLots && m_market.GetQuote(attr->handle, Lot::Odd).tradingDate != 0;
    const Quote quote = m_market.GetQuote(attr->handle, isOdd ? Lot::Odd : Lot::Board);
    // A first request starts both counters at 0. A later one leaves the entry as it is, since
    // try_emplace does not overwrite.
    const Watched& watched = m_watched.try_emplace(attr->handle, Watched{attr->tradeCode}).first->second;

    MarketView view{quote.tradingDate, PhaseOf(quote.state)};
    view.reference = PriceOf(quote.reference, *attr);
    view.limitUp = PriceOf(quote.limitUp, *attr);
    view.limitDown = PriceOf(quote.limitDown, *attr);
    view.last = PriceOf(quote.last, *attr);
    view.settlement = PriceOf(quote.settlement, *attr);
    view.underlying = attr->type == SymbolType::Option ? UnderlyingOf(*attr) : 0;
    view.serial = isOdd ? watched.oddTicks : watched.boardTicks;
    // Board volumes count lots: 3 lots with a trading unit of 1000 give 3000. Odd lots, futures
    // and options are counted singly.
    const Quantity unit =
        isOdd || attr->type == SymbolType::Futures || attr->type == SymbolType::Option ? 1 : attr->tradingUnit;
    view.lastQuantity = std::max(quote.volume, 0) * unit;
    // In other states, the closing auction among them, the view's book stays empty although the
    // phase may be Open.
    if (quote.state == TradingState::Open) {
        const auto read = [&](const BookLevel& level) {
            const bool isThere = level.price != NO_VALUE && level.volume > 0;
            return isThere ? Level{PriceOf(level.price, *attr), level.volume * unit} : Level();
        };
        std::ranges::transform(quote.bids, view.bids.begin(), read);
        std::ranges::transform(quote.asks, view.asks.begin(), read);
        // A session opens a moment before its first quotes. Until they come, orders have to wait.
        if (view.bids[0].quantity == 0 && view.asks[0].quantity == 0)
            view.phase = Phase::BeforeOpen;
    }
    return view;
}

Price CMarketLink::StepAt(const std::string& code, Price price) const
{
    const SharedAttr attr = AttrOf(code);
    if (!attr)
        return 0;
    const Price unit = UnitOf(attr->spreadRule->decimals);
    // The rule works in whole units of its own decimals, so the price is divided by the unit and
    // the step multiplied back. A negative price takes the step of its absolute amount.
    return attr->spreadRule->StepAt(static_cast<int>(std::abs(price) / unit)) * unit;
}

int CMarketLink::LastTradingDateOf(const std::string& code, int listedOn) const
{
    return ExpiryOfContract(code, listedOn);
}

std::optional<Price> CMarketLink::IndexCloseOn(int date) const
{
    const SharedAttr index = m_market.Attr(m_market.Find(MARKET_INDEX_ID));
    // If the quote is of the date asked for, it counts only once the index has closed. Until then
    // there is no close to give, and the history is not searched.
    if (const Quote quote = m_market.GetQuote(index->handle, Lot::Board); quote.tradingDate == date) {
        const bool isClosed = quote.state == TradingState::Closed;
        return isClosed ? std::optional(PriceOf(quote.LastOrReference(), *index)) : std::nullopt;
    }
    const SharedSeries<VELHistData> days = m_history.IndexDays();
    const auto day = std::ranges::find(days, date, &VELHistData::date);
    return day != days.end() ? std::optional(PriceOf(day->close, *index)) : std::nullopt;
}

// The market quotes currencies against the US dollar, so other rates follow from two quotes.
Price CMarketLink::RateOf(Currency currency) const
{
    const auto costOfDollar = [this](const char* id) {
        const SharedAttr attr = m_market.Attr(m_market.Find(id));
        return attr ? PriceOf(m_market.GetQuote(attr->handle, Lot::Board).LastOrReference(), *attr) : 0;
    };
    if (currency == Currency::TWD)
        return priceScale;
    const Price usDollar = costOfDollar("TWD.FX");
    if (currency == Currency::USD)
        return usDollar;
    // Currencies other than TWD and USD are reckoned through HKD.FX: with a dollar at 32 TWD and
    // at 8 HKD, one HKD costs 4 TWD. Without that quote the rate is 0.
    const Price hongKongDollars = costOfDollar("HKD.FX");
    return hongKongDollars > 0 ? Portion(usDollar, priceScale, hongKongDollars) : 0;
}

const std::string* CMarketLink::NoteTick(SymbolHandle symbol, Lot lot)
{
    const auto found = m_watched.find(symbol);
    if (found == m_watched.end())
        return nullptr;
    ++(lot == Lot::Odd ? found->second.oddTicks : found->second.boardTicks);
    // The pointer leads into the map's entry, which stays in place when the map grows.
    return &found->second.code;
}

SharedAttr CMarketLink::AttrOf(const std::string& code) const
{
    return m_market.Attr(m_market.FindByTradeCode(code));
}

Price CMarketLink::UnderlyingOf(const BaseAttr& option) const
{
    const SharedAttr spot = m_market.Attr(m_market.Find(option.spotId));
    return spot ? PriceOf(m_market.GetQuote(spot->handle, Lot::Board).LastOrReference(), *spot) : 0;
}

}  // namespace Broker
