/*
 * Merges open positions, turns a position into its closing order and shows positions as report
 * rows. The row of a first leg holds the gain cell and, for a spread, adds a child row made by the
 * same constructor for the second leg. The gain starts as the broker's figure; UpdateProfitLoss
 * replaces it as soon as there is a price for each leg. The child has no gain cell, and GetKey and
 * the colouring rely on that to tell the two kinds of row apart.
 */
#include "trade/queries/Positions.h"

#include "modules/quotes/Directory.h"
#include "modules/records/StockKey.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "ui/trade/OrderCells.h"
#include "ui/trade/OrderQuote.h"

namespace {

constexpr UINT IDS_PRODUCT = 59550;   // 商品
constexpr UINT IDS_SIDE = 59551;      // 買賣
constexpr UINT IDS_OPEN = 59553;      // 未平倉
constexpr UINT IDS_AVERAGE = 59554;   // 均價
constexpr UINT IDS_GAIN = 59555;      // 損益
constexpr UINT IDS_CURRENCY = 59556;  // 幣別

constexpr PelmFieldReport FutOptOIReportFields[] = {
    {.item = 0, .captionId = IDS_PRODUCT},
    {.item = 1, .captionId = IDS_SIDE, .alignment = DT_CENTER},
    {.item = 2, .captionId = IDS_OPEN, .alignment = DT_RIGHT},
    {.item = 3, .captionId = IDS_AVERAGE, .alignment = DT_RIGHT},
    {.item = 4, .captionId = IDS_GAIN, .alignment = DT_RIGHT},
    {.item = 5, .captionId = IDS_CURRENCY, .alignment = DT_RIGHT},
};

// Decimals of an average price. It may lie between two price steps, and with fewer decimals the user could not check
// the profit.
constexpr int leastAverageDecimals = 2;

// Returns the current price; after the close that is the settlement price.
double PriceNow(const CStockKey& quote)
{
    const Quote& now = quote.GetQuote();
    // After the close, the current price is still used until a settlement price has come in.
    const bool isSettled = now.state == TradingState::Closed && now.settlement != NO_VALUE && now.settlement > 0;
    return isSettled ? quote.PriceToDouble(now.settlement) : CStockMgr2::GetPriceNow(quote);
}

// Profit of a position; nullopt without a price.
std::optional<double> GainOf(cstr id, char side, double average, int contracts)
{
    const CStockKey* quote = TradeHub()->GetPoolStockKey(id);
    const double price = quote ? PriceNow(*quote) : 0;
    const SharedAttr contract = NyDGetBaseAttr(id);
    // An unknown quote has been given the price 0 above, so this one test covers it too.
    if (price <= 0 || !contract || contract->multiplier == 0)
        return std::nullopt;
    // Two contracts sold at 20,000 with a multiplier of 200 gain (20,000 - 19,900) * 200 * 2 =
    // 40,000 at a price of 19,900.
    return (side == NyT_BS::Sell ? average - price : price - average) * contract->multiplier * contracts;
}

int DecimalsOf(cstr id)
{
    constexpr int ofUnknownContract = 4;
    const SharedAttr contract = NyDGetBaseAttr(id);
    return contract ? contract->decimals : ofUnknownContract;
}

auto KeyOf(const COrder& position)
{
    // The key consists of references into the order, so it must not outlive it. Legs, sides,
    // currency and trade type all count, which keeps a spread apart from a single position in its
    // first contract.
    return std::tie(position.tradeType, position.bs, position.prodId, position.bs2, position.prodId2,
                    position.currencyCode, position.offset);
}

}  // namespace

std::span<const PelmFieldReport> GetPositionColumns()
{
    return FutOptOIReportFields;
}

std::vector<COrder> MergePositions(const std::vector<COrder>& positions)
{
    std::vector<COrder> merged;
    for (const COrder& position : positions) {
        // This also keeps the division below valid: two merged positions have at least 2
        // contracts.
        if (position.vol < 1)
            continue;
        const auto same = std::ranges::find(merged, KeyOf(position), KeyOf);
        if (same == merged.end()) {
            merged.push_back(position);
            continue;
        }
        const int contracts = same->vol + position.vol;
        // The averages are weighted with the old quantity, so same->vol may change only
        // afterwards. One contract at 100 and three at 104 give (100 + 312) / 4 = 103.
        for (double COrder::*average : {&COrder::matchPrice, &COrder::price2})
            (*same).*average = ((*same).*average * same->vol + position.*average * position.vol) / contracts;
        same->vol = contracts;
        same->gain += position.gain;
        same->deposit += position.deposit;
    }
    return merged;
}

void PreparePositionClose(COrder& position)
{
    position.bs = COrderUtil::Opposite(position.bs);
    if (position.HasTwoLegs())
        position.bs2 = COrderUtil::Opposite(position.bs2);
    // The net side is asked for after the sides were reversed, so it is that of the closing order.
    // Without a market price, the price is 0.
    position.price = FindMarketPrice(position, position.GetNetSide()).value_or(0);
    position.offset = NyT_OFFSET::Close;
}

// Cells are added in the order of the item numbers in FutOptOIReportFields. A second leg gets an
// empty quantity cell, so that its average still lands in column 3.
CModeViewFutOptOIRec::CModeViewFutOptOIRec(const COrder& position, Leg leg)
    : CQueryRow(position)
    , m_side(leg == First ? position.bs : position.bs2)
{
    const auto& [id, name] =
        leg == First ? std::tie(position.prodId, position.prodName) : std::tie(position.prodId2, position.prodName2);
    const CString indent = leg == Second ? "　" : "";
    AddItem<CReportRecordItemProdID>(indent + COrderUtil::FormatSymbolString(id, name), id);
    m_sideCell = AddItem<CXTPReportRecordItemText>(CTradeFormatUtil::GetSideString(m_side));
    if (leg == First)
        AddQuantityCell(*this, position.vol, true);
    else
        AddItem<CXTPReportRecordItemText>("");
    AddItem<CReportRecordItemNumber>(leg == First ? position.matchPrice : position.price2,
                                     std::max(DecimalsOf(id), leastAverageDecimals));
    if (leg == First)
        AddSums();
}

void CModeViewFutOptOIRec::AddSums()
{
    const COrder& position = GetOrder();
    m_gainCell = AddItem<CReportRecordItemNumber>(position.gain, DecimalsOf(position.prodId));
    AddItem<CXTPReportRecordItemText>(position.currencyName);
    if (position.HasTwoLegs()) {
        // The child is built with Second and so never gets here itself, which ends the recursion.
        GetChilds()->Add(std::make_unique<CModeViewFutOptOIRec>(position, Second));
        SetExpanded(true);
    }
    UpdateProfitLoss();
}

bool CModeViewFutOptOIRec::UpdateProfitLoss()
{
    const COrder& position = GetOrder();
    const auto gain = GainOf(position.prodId, position.bs, position.matchPrice, position.vol);
    // A missing second leg counts as a gain of 0, but a leg without a price makes the whole sum
    // unknown, and the old figure stays. Call this only for the row of a first leg, as the other
    // has no gain cell.
    const auto gain2 = position.HasTwoLegs() ? GainOf(position.prodId2, position.bs2, position.price2, position.vol)
                                             : std::optional(0.0);
    if (!gain || !gain2 || *gain + *gain2 == m_gainCell->GetValue())
        return false;
    m_gainCell->SetValue(*gain + *gain2);
    return true;
}

void CModeViewFutOptOIRec::GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics)
{
    if (args->pItem == m_sideCell)
        metrics->clrForeground = GetSideColor(m_side);
    else if (m_gainCell && args->pItem == m_gainCell && m_gainCell->GetValue() != 0)
        metrics->clrForeground = GetTrendColor(m_gainCell->GetValue());
    CQueryRow::GetItemMetrics(args, metrics);
}
