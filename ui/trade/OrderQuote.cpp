/*
 * Collects the quotes for an order and turns them into cells or single prices. MarketOf chooses
 * the source: the product itself, a spread that the exchange lists, or two legs combined into one
 * Market; the public functions pick and format what they need from it. Prices stay integers in the
 * product's scale until CellOf or FindMarketPrice converts them, and NO_VALUE marks a missing one.
 * Quotes are fetched anew on every call, so two calls can see different prices.
 */
#include "ui/trade/OrderQuote.h"

#include "modules/quotes/Directory.h"
#include "modules/quotes/Quotes.h"
#include "modules/records/ExchAuthUtil.h"
#include "modules/records/StockAttr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "platform/resources/Resources.h"
#include "ui/trade/PriceEntry.h"

namespace {

constexpr UINT IDS_LAST = 39001;        // 成交
constexpr UINT IDS_CHANGE = 40001;      // 漲跌
constexpr UINT IDS_BID = 39011;         // 委買
constexpr UINT IDS_ASK = 39012;         // 委賣
constexpr UINT IDS_LIMIT_UP = 37226;    // 漲停
constexpr UINT IDS_LIMIT_DOWN = 37227;  // 跌停
constexpr UINT IDS_FIRST_LEG = 45639;   // 第一腳
constexpr UINT IDS_SECOND_LEG = 45640;  // 第二腳
constexpr UINT IDS_LATE_LAST = 45644;   // 遲%d分

// A product with the quote to show. For two combined legs the product is that of the first leg,
// whose scale then formats the net prices.
struct Market {
    CStockAttr product;
    Quote quote;
    int delayMinutes = 0;  // minutes by which this user's quotes are late; 0: live

    OrderQuoteCell CellOf(cstr title, int price) const
    {
        if (price == NO_VALUE)
            return {title, NO_VALUE_TEXT};
        // MARKET_PRICE is a marker and no amount, so no change against the reference is worked out
        // from it.
        if (price == MARKET_PRICE)
            return {title, product.GetPriceString(price), 0, MARKET_PRICE};
        return {title, product.GetPriceString(price), quote.reference == NO_VALUE ? 0 : price - quote.reference,
                product.PriceToDouble(price)};
    }

    OrderQuoteCell ChangeCell() const
    {
        if (!quote.HasTraded() || quote.reference == NO_VALUE)
            return {LoadString(IDS_CHANGE), NO_VALUE_TEXT};
        const int change = quote.last - quote.reference;
        const char* mark = change > 0 ? "▲" : change < 0 ? "▼" : "";
        // The mark shows the direction, so the number goes without its sign. The price stays
        // unset, because a click must not put a difference into the order.
        return {LoadString(IDS_CHANGE), mark + product.GetPriceString(std::abs(change)), change};
    }

    OrderQuoteCell LevelCell(UINT titleId, const BookLevel& level, char side) const
    {
        OrderQuoteCell cell = CellOf(LoadString(titleId), level.price);
        cell.side = side;
        // Tests whether there is a price, not whether it is 0. A level without one keeps the text
        // for no value and gets no volume.
        if (cell.price)
            cell.text =
                fmt::format("{}×{}", cell.price == MARKET_PRICE ? cell.text : PriceText(*cell.price), level.volume);
        return cell;
    }
};

int DelayOf(const QuoteSnapshot& now)
{
    const double entitlement = now.FurtherField(Field::Entitlement), minutes = now.FurtherField(Field::DelayMinutes);
    // While either field is missing, the quotes count as live.
    const bool isLate = entitlement != NO_DOUBLE && minutes != NO_DOUBLE
                        && CExchAuthUtil::IsDelay(now.attr->exchange, static_cast<int>(entitlement));
    return isLate ? static_cast<int>(minutes) : 0;
}

Market MarketOfLeg(cstr id, int tradeType)
{
    const QuoteSnapshot now = NyDGetQuote(NyDGetSymbol(id));
    if (!now.attr)
        return {};
    // Without a quote from the odd-lot market, the regular one stands in.
    const bool isOdd = tradeType == NyT_TT::OddInSession && now.oddQuote;
    return {CStockAttr(now.attr), isOdd ? *now.oddQuote : now.quote, DelayOf(now)};
}

Market MarketOf(const COrder& order)
{
    const Market first = MarketOfLeg(order.prodId, order.tradeType);
    if (!order.HasTwoLegs())
        return first;

    if (const CString listed = FindListedSpread(order); !listed.empty())
        return MarketOfLeg(listed, order.tradeType);

    // The side of both legs decides whether their prices are added or subtracted.
    const auto [side, side2] = order.GetLegSides();
    // A futures spread is a difference by definition, so its sides are not needed. For other pairs
    // a missing side leaves the sign open, and the result is an empty Market.
    const bool isSpread = order.tradeType == NyT_TT::FuturesSpread;
    if (!isSpread && (side == NyT_BS::None || side2 == NyT_BS::None))
        return {};
    const bool adds = !isSpread && side == side2;
    // Legs at 100 and 130 give 230 if added and 30 if not. One missing price makes the whole
    // result missing.
    const auto net = [&](int one, int two) {
        return one != NO_VALUE && two != NO_VALUE ? two + (adds ? one : -one) : NO_VALUE;
    };
    // Only `one` is a reference. `two` is a copy, because the Market that it comes from is gone
    // after this statement.
    const Quote &one = first.quote, two = MarketOfLeg(order.prodId2, order.tradeType).quote;
    Market both{first.product};
    both.quote.last = net(one.LastOrReference(), two.LastOrReference());
    // Selling a difference means selling the second leg at its bid and buying the first at its
    // ask. With quotes of 100/101 and 130/132 the bid is 130 - 101 = 29 and the ask 132 - 100 =
    // 32.
    both.quote.bids[0].price = net(FindBestPrice(adds ? one.bids : one.asks), FindBestPrice(two.bids));
    both.quote.asks[0].price = net(FindBestPrice(adds ? one.asks : one.bids), FindBestPrice(two.asks));
    return both;
}

std::vector<OrderQuoteCell> CellsOfLegs(const COrder& order)
{
    std::vector<OrderQuoteCell> cells;
    for (const auto& [titleId, id] : {std::pair(IDS_FIRST_LEG, order.prodId), {IDS_SECOND_LEG, order.prodId2}}) {
        const Market leg = MarketOfLeg(id, order.tradeType);
        cells.push_back(leg.CellOf(LoadString(titleId), leg.quote.last));
        cells.push_back(leg.LevelCell(IDS_BID, leg.quote.bids[0], NyT_BS::Buy));
        cells.push_back(leg.LevelCell(IDS_ASK, leg.quote.asks[0], NyT_BS::Sell));
    }
    for (OrderQuoteCell& cell : cells)
        // A click must not take over the price of a single leg, because the order's price is for both.
        cell.price.reset();
    return cells;
}

}  // namespace

CString FindListedSpread(const COrder& order)
{
    CString id;
    if (order.tradeType == NyT_TT::FuturesSpread)
        COrderUtil::MakeFutureMProdID(order.prodId, order.prodId2, id);
    return id;
}

bool HasMarketOfItsOwn(const COrder& order)
{
    return !order.HasTwoLegs() || !FindListedSpread(order).empty();
}

std::optional<double> FindMarketPrice(const COrder& order, char side)
{
    const Market market = MarketOf(order);
    const Quote& quote = market.quote;
    const int best = FindBestPrice(side == NyT_BS::Buy ? quote.asks : quote.bids);
    // The last price is also the answer for separate legs if no side is given; there it is the net
    // that MarketOf has worked out.
    const int price = side != NyT_BS::None && best != NO_VALUE           ? best
                      : side == NyT_BS::None || HasMarketOfItsOwn(order) ? quote.LastOrReference()
                                                                         : NO_VALUE;
    return price != NO_VALUE ? std::optional(market.product.PriceToDouble(price)) : std::nullopt;
}

std::optional<double> FindLastPrice(const COrder& order)
{
    const Market market = MarketOf(order);
    return market.CellOf({}, market.quote.last).price;
}

std::vector<OrderQuoteCell> SummaryCellsOf(const COrder& order)
{
    const Market market = MarketOf(order);
    const Quote& quote = market.quote;
    const auto cell = [&](UINT titleId, int price) { return market.CellOf(LoadString(titleId), price); };
    OrderQuoteCell last = cell(IDS_LAST, quote.last);
    if (market.delayMinutes > 0)
        last.title = Format(LoadString(IDS_LATE_LAST), market.delayMinutes);
    OrderQuoteCell bid = cell(IDS_BID, quote.bids[0].price), ask = cell(IDS_ASK, quote.asks[0].price);
    bid.side = NyT_BS::Buy;
    ask.side = NyT_BS::Sell;
    if (order.HasTwoLegs())
        return {bid, ask, last};
    return {
        last, market.ChangeCell(), bid, ask, cell(IDS_LIMIT_UP, quote.limitUp), cell(IDS_LIMIT_DOWN, quote.limitDown)};
}

std::vector<OrderQuoteCell> DepthCellsOf(const COrder& order)
{
    if (order.HasTwoLegs())
        return CellsOfLegs(order);
    constexpr UINT IDS_BID_SHORT = 37201, IDS_ASK_SHORT = 37202;  // 買, 賣
    const Market market = MarketOf(order);
    std::vector<OrderQuoteCell> cells;
    // The book holds the best level first, so the bids run backwards to put the best one next to
    // the best ask.
    for (const BookLevel& bid : market.quote.bids | std::views::reverse)
        cells.push_back(market.LevelCell(IDS_BID_SHORT, bid, NyT_BS::Buy));
    for (const BookLevel& ask : market.quote.asks)
        cells.push_back(market.LevelCell(IDS_ASK_SHORT, ask, NyT_BS::Sell));
    return cells;
}
