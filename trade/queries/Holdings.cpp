/*
 * Builds the holdings table for four layouts: its columns, one row for each holding, and the order
 * that a click on a cell prepares. These parts are tied together by item numbers.
 * GetHoldingColumns numbers the columns, the row types add their cells in the same sequence, and
 * PrepareHoldingClose chooses the order from the number of the clicked cell. A column that is
 * added or moved must therefore change in all three places, and in the constants for the first
 * items. Nothing is kept between calls: the figures come from the COrder that is passed in.
 */
#include "trade/queries/Holdings.h"

#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OddShares.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "platform/resources/Resources.h"
#include "trade/queries/QueryCells.h"

namespace {

constexpr UINT IDS_PRODUCT = 59500;      // 商品
constexpr UINT IDS_CUSTODY = 59501;      // 集保
constexpr UINT IDS_MARGIN = 59502;       // 融資
constexpr UINT IDS_SHORT = 59503;        // 融券
constexpr UINT IDS_TODAY = 59506;        // 今餘
constexpr UINT IDS_YESTERDAY = 59510;    // 昨餘, then 委買, 買成, 委賣 and 賣成
constexpr UINT IDS_MARKET = 59520;       // 市場別
constexpr UINT IDS_STOCK_NAME = 51166;   // 股票名稱
constexpr UINT IDS_ORDER_NO = 51126;     // 委託書號
constexpr UINT IDS_CURRENCY = 59556;     // 幣別
constexpr UINT IDS_HOME_MONEY = 62975;   // 台幣
constexpr UINT IDS_OTHER_MONEY = 62976;  // 外幣

// Columns with quantities of shares. They exist once each for shares in custody, bought on margin and sold short; the
// constants are the item numbers of the first column.
enum Cell : int { Yesterday, BuyOrdered, Bought, SellOrdered, Sold, Today, CellCount };
// A group is CellCount = 6 columns wide, so margin begins at 1 + 6 = 7 and short at 7 + 6 = 13.
// The overseas table has two columns before its quantities.
constexpr int custodyItem = 1, marginItem = 7, shortItem = 13, overseasItem = 2;

using Quantities = std::array<int, CellCount>;

Quantities CellsOf(const HoldingSlots& slots)
{
    // The sequence must match Cell, whose constants index the result.
    return {slots.yesterday, slots.buyOrdered, slots.bought, slots.sellOrdered, slots.sold, slots.today};
}

Quantities LotsOf(const COrder& holding, int group)
{
    Quantities lots = CellsOf(holding.holdings[group]);
    for (int& quantity : lots)
        quantity = CTradeFormatUtil::GetTT3(holding, quantity);
    // Today's custody figure is not converted from its slot like the others: CountLotsInCustody
    // works it out from the whole holding.
    if (group == HoldingGroup::Custody)
        lots[Today] = CountLotsInCustody(holding);
    return lots;
}

// Adds up whole lots and odd shares.
Quantities SharesOf(const COrder& holding)
{
    Quantities shares = CellsOf(holding.holdings[HoldingGroup::Custody]);
    std::ranges::transform(shares, CellsOf(holding.holdings[HoldingGroup::Odd]), shares.begin(), std::plus());
    return shares;
}

void AddGroupColumns(std::vector<PelmFieldReport>& fields, UINT groupId = 0)
{
    for (int cell = 0; cell < CellCount; ++cell) {
        // The item number is the count of columns so far, so groups must be appended in the order
        // of their first-item constants. Cells 0 to 4 take the captions from 59510 to 59514, while
        // Today has a number elsewhere. Only the overseas table begins with the market column, so
        // only its quantities can be sorted.
        fields.push_back({.item = static_cast<int>(fields.size()),
                          .captionId = cell == Today ? IDS_TODAY : IDS_YESTERDAY + cell,
                          .alignment = DT_RIGHT,
                          .sortable = fields.front().captionId == IDS_MARKET,
                          .groupId = groupId});
    }
}

// `links` tells which cells can be clicked. Cells that a caller leaves out of the braces are
// false.
void AddGroupCells(CStockTradeRec& row, const Quantities& quantities, const std::array<bool, CellCount>& links)
{
    for (int cell = 0; cell < CellCount; ++cell)
        AddQuantityCell(row, quantities[cell], links[cell]);
}

// Holdings of any other deal type than Securities count as not open to day trading, without asking
// CDealMgr.
CDealMgr::Hedge HedgeOf(const COrder& holding, const NyTP_ACCOUNT_INFO& account)
{
    return holding.dealType == NyT_DEAL::Securities ? CDealMgr::CanHedge(holding.prodId, account)
                                                    : CDealMgr::NoDayTrade;
}

struct CModeViewStockHoldingTT3Rec : CQueryRow {
    CModeViewStockHoldingTT3Rec(const COrder& holding, const NyTP_ACCOUNT_INFO& account)
        : CQueryRow(holding)
    {
        using namespace HoldingGroup;
        const CDealMgr::Hedge hedge = HedgeOf(holding, account);
        // Margin purchases and short sales of today offset each other, and only the larger side
        // gets a link. 3000 bought and 1000 sold give 2000, a link on margin Bought; the reverse
        // gives -2000, a link on short Sold; equal amounts give none.
        const int unmatched = holding.holdings[Margin].bought - holding.holdings[Short].sold;
        AddProductCell(*this, holding);
        AddGroupCells(*this, LotsOf(holding, Custody),
                      {true, false, hedge != CDealMgr::NoDayTrade, false, hedge == CDealMgr::AlsoSellFirst});
        AddGroupCells(*this, LotsOf(holding, Margin), {true, false, unmatched > 0});
        AddGroupCells(*this, LotsOf(holding, Short), {true, false, false, false, unmatched < 0});
    }
};

// A row of odd shares or emerging stocks, which are both traded by the share.
struct CModeViewStockHoldingSharesRec : CQueryRow {
    CModeViewStockHoldingSharesRec(const COrder& holding, const Quantities& shares)
        : CQueryRow(holding)
    {
        AddProductCell(*this, holding);
        // Only Yesterday is a link, the one cell that PrepareHoldingClose handles in both of these
        // layouts.
        AddGroupCells(*this, shares, {true});
    }
};

struct CModeViewHKStockHoldingRec : CQueryRow {
    explicit CModeViewHKStockHoldingRec(const COrder& holding)
        : CQueryRow(holding)
    {
        AddItem<CXTPReportRecordItemText>(holding.exchangeName);
        AddProductCell(*this, holding);
        AddGroupCells(*this, SharesOf(holding), {false, false, false, false, false, true});
        AddItem<CXTPReportRecordItemText>(holding.orderNo);
        const UINT money = holding.currencyCode == "TWD" ? IDS_HOME_MONEY : IDS_OTHER_MONEY;
        // Without a currency code the cell stays blank; otherwise it would be labelled as foreign
        // money.
        AddItem<CXTPReportRecordItemText>(holding.currencyCode.empty() ? CString() : LoadString(money));
    }
};

bool HoldsWholeLots(const COrder& holding)
{
    using namespace HoldingGroup;
    // Looks at the converted lots, so a group counts only if Yesterday or Today is not 0. Orders
    // and fills of today alone do not list a holding.
    return std::ranges::any_of(std::array{Custody, Margin, Short}, [&](int group) {
        const Quantities lots = LotsOf(holding, group);
        return lots[Yesterday] != 0 || lots[Today] != 0;
    });
}

// Fills in the closing order. A negative quantity becomes 0, which means that there is nothing to
// close. The price depends on the trade type, so a caller that changes `tradeType` must do so
// first.
void Close(COrder& order, char side, int shares, int orderType = NyT_OT::Cash)
{
    order.bs = side;
    order.vol = std::max(shares, 0);
    order.orderType = orderType;
    order.price = COrderUtil::GetFitPrice(order.prodId, side, order.tradeType);
}

void PrepareRegularClose(int item, const NyTP_ACCOUNT_INFO& account, COrder& order)
{
    using namespace NyT_BS;
    const HoldingSlots custody = order.holdings[HoldingGroup::Custody], margin = order.holdings[HoldingGroup::Margin],
                       sold = order.holdings[HoldingGroup::Short], odd = order.holdings[HoldingGroup::Odd];
    const bool mayDayTrade = HedgeOf(order, account) != CDealMgr::NoDayTrade;
    // Odd shares that were sold beyond those held: they are taken from whole lots.
    const int fromLots = std::max(odd.sellOrdered - odd.yesterday - odd.bought, 0);
    // Example with a unit of 1000: 5000 from yesterday, 2000 bought, 1000 ordered for sale and 200
    // taken by odd shares leave 5800, rounded down to 5000. Without day trading the 2000 do not
    // count, and 3800 become 3000.
    const int unbroken = custody.yesterday + (mayDayTrade ? custody.bought : 0) - custody.sellOrdered - fromLots;
    const int free = unbroken / order.GetVolUnit() * order.GetVolUnit();
    switch (item) {
    case custodyItem + Yesterday: return Close(order, Sell, std::min(free, custody.yesterday));
    case custodyItem + Bought: return mayDayTrade ? Close(order, Sell, std::min(free, custody.bought)) : void();
    case custodyItem + Sold: {
        // Counts in lots and converts back to shares: 3 lots sold and 1 already ordered to buy
        // leave 2 lots, or 2000 shares with a unit of 1000.
        const Quantities lots = LotsOf(order, HoldingGroup::Custody);
        return Close(order, Buy, (lots[Sold] - lots[BuyOrdered]) * order.GetVolUnit());
    }
    case marginItem + Yesterday: return Close(order, Sell, margin.yesterday - margin.sellOrdered, NyT_OT::Margin);
    // Today's margin purchases are closed by a short sale, and today's short sales by a margin
    // purchase. That is why the orders of the opposite group are subtracted: 3000 bought on margin
    // with 1000 ordered to sell short leave 2000. Positions of yesterday are closed within their
    // own group.
    case marginItem + Bought: return Close(order, Sell, margin.bought - sold.sellOrdered, NyT_OT::Short);
    case shortItem + Yesterday: return Close(order, Buy, sold.yesterday - sold.buyOrdered, NyT_OT::Short);
    case shortItem + Sold: return Close(order, Buy, sold.sold - margin.buyOrdered, NyT_OT::Margin);
    }
}

}  // namespace

HoldingColumns GetHoldingColumns(HoldingLayout layout)
{
    std::vector<PelmFieldReport> fields{{.item = 0, .captionId = IDS_PRODUCT}};
    switch (layout) {
    case HoldingLayout::Regular:
        for (const UINT group : {IDS_CUSTODY, IDS_MARGIN, IDS_SHORT})
            AddGroupColumns(fields, group);
        return {fields,
                {0, custodyItem, custodyItem + Today, marginItem, marginItem + Today, shortItem, shortItem + Today}};
    case HoldingLayout::OddShares: AddGroupColumns(fields); return {fields};
    case HoldingLayout::Emerging: AddGroupColumns(fields); return {fields, {0, custodyItem, custodyItem + Today}};
    default:
        // Replaces the product column by two, so that the quantities begin at overseasItem. The
        // order number and currency follow them as items 8 and 9.
        fields = {{.item = 0, .captionId = IDS_MARKET}, {.item = 1, .captionId = IDS_STOCK_NAME}};
        AddGroupColumns(fields);
        fields.push_back({.item = overseasItem + CellCount, .captionId = IDS_ORDER_NO, .alignment = DT_CENTER});
        fields.push_back({.item = overseasItem + CellCount + 1, .captionId = IDS_CURRENCY, .alignment = DT_CENTER});
        return {fields, {1, 2, 3, 4, 5, 6, 7}};
    }
}

std::unique_ptr<CStockTradeRec> MakeHoldingRow(HoldingLayout layout, const COrder& holding,
                                               const NyTP_ACCOUNT_INFO& account)
{
    // Emerging stocks appear in their own layout and in no other.
    if ((holding.tradeType == NyT_TT::Emerging) != (layout == HoldingLayout::Emerging))
        return nullptr;
    switch (layout) {
    case HoldingLayout::Regular:
        return HoldsWholeLots(holding) ? std::make_unique<CModeViewStockHoldingTT3Rec>(holding, account) : nullptr;
    case HoldingLayout::OddShares: {
        const Quantities odd = CellsOf(holding.holdings[HoldingGroup::Odd]);
        // One positive cell is enough here, even if it is only an order.
        return std::ranges::max(odd) > 0 ? std::make_unique<CModeViewStockHoldingSharesRec>(holding, odd) : nullptr;
    }
    case HoldingLayout::Emerging: return std::make_unique<CModeViewStockHoldingSharesRec>(holding, SharesOf(holding));
    default: return std::make_unique<CModeViewHKStockHoldingRec>(holding);
    }
}

void PrepareHoldingClose(HoldingLayout layout, int item, const NyTP_ACCOUNT_INFO& account, COrder& order)
{
    switch (layout) {
    case HoldingLayout::Regular: return PrepareRegularClose(item, account, order);
    case HoldingLayout::OddShares:
        order.tradeType = NyT_TT::OddInSession;
        // Only the unfilled part of the sell orders is taken off: with 300 today, 200 ordered for
        // sale and 50 sold, 300 - (200 - 50) = 150 remain.
        if (const HoldingSlots odd = order.holdings[HoldingGroup::Odd]; item == custodyItem + Yesterday)
            // Sells only odd shares: selling more would break up a whole lot.
            Close(order, NyT_BS::Sell, odd.today - (odd.sellOrdered - odd.sold));
        return;
    case HoldingLayout::Emerging:
        if (const Quantities shares = SharesOf(order); item == custodyItem + Yesterday) {
            // With a unit of 1000, 2300 free shares give an order for 2000, and 300 give an order
            // for all 300 with `emergingType` set.
            const int free = shares[Yesterday] - shares[SellOrdered], lot = order.GetVolUnit();
            Close(order, NyT_BS::Sell, free >= lot ? free / lot * lot : free);
            order.emergingType = free < lot;
        }
        return;
    case HoldingLayout::HongKong:
        if (item == overseasItem + Today)
            Close(order, NyT_BS::Sell, GetAvailableShares(order), OverseasOrderType::Limit);
    }
}

int GetAvailableShares(const COrder& holding)
{
    const Quantities shares = SharesOf(holding);
    // Subtracts sales when they are ordered, not when they are filled: 1000 + 500 bought - 300
    // ordered for sale = 1200. The result can be negative; Close turns that into 0.
    return shares[Yesterday] + shares[Bought] - shares[SellOrdered];
}
