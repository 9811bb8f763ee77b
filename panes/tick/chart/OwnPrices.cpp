/*
 * Turns the orders of the trade module and the prices of the alert module into the integer prices
 * of the chart. Order marks of all accounts are merged and sorted by time, then reduced to fills
 * and waiting orders.
 */
#include "panes/tick/chart/OwnPrices.h"

#include "modules/alerts/AlertMgrInterface.h"
#include "modules/records/StockKey.h"
#include "modules/trade/logic/DealMgr.h"

namespace {

// Orders at a limit or at the reference take their price from the quote. Other types give nullopt,
// which the layout replaces by the last price.
std::optional<int> PriceOf(const OrderMark& mark, const CStockKey& symbol)
{
    switch (mark.priceType) {
    case NyT_PT::Limit:
    case NyT_PT::LongLivedLimit: return symbol.PriceFromDouble(mark.price);
    case NyT_PT::LimitUp: return symbol.GetQuote().limitUp;
    case NyT_PT::LimitDown: return symbol.GetQuote().limitDown;
    case NyT_PT::Flat: return symbol.GetQuote().reference;
    default: return std::nullopt;
    }
}

}  // namespace

std::vector<ChartOrder> LoadOrderMarks(const CStockKey& symbol)
{
    std::vector<OrderMark> marks;
    for (const auto& [account, ofAccount] : DealMgr()->GetTradeCenter().GetOrderMarks(symbol.GetID()))
        marks.insert(marks.end(), ofAccount.begin(), ofAccount.end());
    // The marks arrive grouped by account. Whoever drops the oldest orders from the front needs
    // them in order of time; equal times keep the order of the accounts.
    std::ranges::stable_sort(marks, {}, &OrderMark::time);

    std::vector<ChartOrder> orders;
    for (const OrderMark& mark : marks) {
        const bool isFilled = mark.status == OrderMark::Fill;
        if (isFilled || mark.IsWaiting())
            orders.push_back({mark.side == NyT_BS::Buy, isFilled, mark.time.GetSecondsOfDay(), PriceOf(mark, symbol)});
    }
    return orders;
}

std::vector<int> LoadAlertMarks(const CStockKey& symbol)
{
    std::vector<int> prices;
    if (const IAlertMgr* alerts = GetAlertMgr()) {
        for (const double price : alerts->GetAlertPrices(symbol.GetID()))
            prices.push_back(symbol.PriceFromDouble(price));
    }
    return prices;
}
