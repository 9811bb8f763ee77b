/*
 * Builds the orders that a random test trader sends. Each kind has a small maker that starts from
 * Limit, which makes a buy order and derives deal type and order type from the trade type; the
 * maker then changes what differs. AnyOrder picks a maker and adds an account where the maker set
 * none. NumberedOrder turns a counter into a stock and a quantity instead, and KeyOf joins these
 * two into a text by which such an order can be found without its CID.
 */
#include "tests/storm/OrderKinds.h"

#include "modules/quotes/Directory.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "trade/orderentry/OrderEdits.h"

namespace {

constexpr const char* stocks[] = {"1504.TW", "2303.TW", "2317.TW", "2330.TW",
                                  "2412.TW", "2882.TW", "1301.TW", "2002.TW"};

double PriceOf(cstr id, int priceType)
{
    return COrderUtil::GetExpectedPrice({.priceType = priceType, .prodId = id});
}

COrder Limit(cstr id, int tradeType, int quantity, double price)
{
    const int dealType = COrderUtil::Convert(tradeType);
    COrder order{.dealType = dealType,
                 .tradeType = tradeType,
                 .bs = NyT_BS::Buy,
                 .orderType = COrderUtil::GetTradeSetOT(dealType),
                 .price = price,
                 .vol = quantity,
                 .prodId = id};
    return order;
}

COrder Lots(Random& random)
{
    const CString id = stocks[Pick(random, std::size(stocks))];
    // One order in eight bids at the upper price limit, where it can meet sellers. The others bid
    // at the lower limit and tend to stay open.
    const bool fills = Pick(random, 8) == 0;
    return Limit(id, NyT_TT::WholeLots, 1000, PriceOf(id, fills ? NyT_PT::LimitUp : NyT_PT::LimitDown));
}

// Makes an order for odd shares. Its stocks are not those of NumberedOrder, which must stay unique.
COrder Odd(Random& random)
{
    const CString id = Pick(random, 2) ? "1216.TW" : "2308.TW";
    return Limit(id, NyT_TT::OddInSession, 1 + Pick(random, 50), PriceOf(id, NyT_PT::LimitDown));
}

COrder Future(Random& random)
{
    COrder order = Limit("FITXN*1.TF", NyT_TT::Futures, 1, PriceOf("FITXN*1.TF", NyT_PT::LimitDown));
    // A sale goes to the upper limit and a purchase to the lower one, so both stay away from the
    // market.
    if (Pick(random, 2)) {
        order.bs = NyT_BS::Sell;
        order.price = PriceOf(order.prodId, NyT_PT::LimitUp);
    }
    return order;
}

COptSymbolList Pair()
{
    const auto futures = CStockMgr2::GetNewStockKey("FITXN*1.TF");
    return TradeHub()
        ->arrOption()
        .LookupFromTargetID("TXO00.TF")
        ->GetNearestStrikeList(CStockMgr2::GetPriceNow(*futures));
}

COrder Option(Random& random)
{
    const CString id = Pair().at(Pick(random, 2)).id;
    // Keeps the price at 1 or more when the lower limit is below that.
    return Limit(id, NyT_TT::Options, 1, std::max(PriceOf(id, NyT_PT::LimitDown), 1.0));
}

COrder OptionCombination(Random& random)
{
    const COptSymbolList pair = Pair();
    COrder order = Limit(pair.at(0).id, NyT_TT::OptionCombination, 1, 0);
    order.prodId2 = pair.at(1).id;
    order.bs2 = NyT_BS::Buy;
    order.cond = NyT_COND::ImmediateOrCancel;
    order.price = Pick(random, 2) ? OrderEdits::GetFitPrice(order) : 2;
    return order;
}

COrder FuturesSpread(Random&)
{
    COrder order = Limit("FITXN*1.TF", NyT_TT::FuturesSpread, 1, 0);
    order.prodId2 = "FITXN*2.TF";
    order.bs = NyT_BS::Sell;
    order.bs2 = NyT_BS::Buy;
    order.price = OrderEdits::GetFitPrice(order) - 50;
    return order;
}

COrder Overseas(Random& random)
{
    const CString id = Pick(random, 2) ? "0005.HK" : "AAPL.US";
    COrder order = Limit(id, NyT_TT::SubBrokerage, NyDGetBaseAttr(id)->tradingUnit, id == "0005.HK" ? 10 : 20);
    order.orderType = OverseasOrderType::Limit;
    order.accountId = "SIM0-2000001";
    return order;
}

COrder Emerging(Random& random)
{
    COrder order = Limit("7801.TE", NyT_TT::Emerging, 1 + Pick(random, 9), 200);
    order.brokerId = "9100";
    return order;
}

}  // namespace

int Pick(Random& random, int count)
{
    return std::uniform_int_distribution(0, count - 1)(random);
}

COrder AnyOrder(Random& random)
{
    using Make = COrder (*)(Random&);
    // Lots stands twice among nine entries, so it is picked in two cases of nine.
    constexpr Make kinds[] = {Lots, Lots, Odd, Future, Option, OptionCombination, FuturesSpread, Overseas, Emerging};
    COrder order = kinds[Pick(random, std::size(kinds))](random);
    const bool isOfContracts = order.dealType == NyT_DEAL::Futures || order.dealType == NyT_DEAL::Options
                               || order.dealType == NyT_DEAL::OptionCombination
                               || order.dealType == NyT_DEAL::FuturesCombination;
    // Overseas has set its own account by now, which must not be replaced.
    if (order.accountId.empty())
        order.accountId = isOfContracts ? "SIM0-1000001" : "SIM0-0000001";
    return order;
}

COrder NumberedOrder(int number)
{
    // The remainder picks the stock and the quotient the quantity: 17 gives stocks[1] and 1 + 2 =
    // 3 shares. From 7992 on, which is 8 * 999, the pairs repeat.
    const CString id = stocks[number % std::size(stocks)];
    COrder order = Limit(id, NyT_TT::OddInSession, 1 + number / static_cast<int>(std::size(stocks)) % 999,
                         PriceOf(id, NyT_PT::LimitDown));
    order.accountId = "SIM0-0000001";
    return order;
}

CString KeyOf(cstr tradeCode, int quantity)
{
    return fmt::format("{}/{}", tradeCode, quantity);
}

CString KeyOf(const COrder& order)
{
    // Uses the trade code and not prodId, so that the key equals one made from an order in the
    // broker's books.
    return KeyOf(NyDGetTradeID(order.prodId), order.vol);
}
