#include "trade/queries/Positions.h"

#include "modules/quotes/Directory.h"
#include "modules/records/StockKey.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "platform/drawing/Theme.h"
#include "trade/queries/QueryCells.h"
#include "ui/trade/ReportColors.h"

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

// An average lies between the ticks; with fewer decimals the gain could not be checked by hand.
constexpr int leastAverageDecimals = 2;

enum ColorId : int { Gain = 3, Loss = 4, BuySide = 58, SellSide = 59 };

COLORREF ColorOf(ColorId id)
{
    const COLORREF ground = GetTheme().ground;
    const bool isLight = ContrastRatio(ground, RGB(0, 0, 0)) > ContrastRatio(ground, RGB(255, 255, 255));
    return GetReportColor(isLight ? ReportGround::Light : ReportGround::Dark, id);
}

// After the close the settlement price counts.
double PriceNow(const CStockKey& quote)
{
    const bool isClosed = quote.GetField(Field::State) == TradingState::Closed;
    const double settlement = isClosed ? CStockMgr2::StkFieldDouble(quote, Field::Settlement) : 0;
    return settlement > 0 ? settlement : CStockMgr2::GetPriceNow(quote);
}

auto KeyOf(const COrder& position)
{
    return std::tie(position.tradeType, position.bs, position.prodId, position.currencyCode, position.offset);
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
        if (position.vol < 1)
            continue;
        const auto same = std::ranges::find(merged, KeyOf(position), KeyOf);
        if (same == merged.end()) {
            merged.push_back(position);
            continue;
        }
        const double points = same->matchPrice * same->vol + position.matchPrice * position.vol;
        same->vol += position.vol;
        same->matchPrice = points / same->vol;
        same->gain += position.gain;
        same->deposit += position.deposit;
    }
    return merged;
}

void PreparePositionClose(COrder& position)
{
    position.bs = COrderUtil::Opposite(position.bs);
    position.price = COrderUtil::GetFitPrice(position.prodId, position.bs, position.tradeType);
    position.offset = NyT_OFFSET::Close;
}

CModeViewFutOptOIRec::CModeViewFutOptOIRec(const COrder& position)
    : CStockTradeRec(position)
{
    const SharedAttr contract = NyDGetBaseAttr(position.prodId);
    const int decimals = contract ? contract->decimals : 4;
    m_moneyPerPoint = contract ? contract->multiplier : 0;

    AddProductCell(*this, position);
    m_sideCell = AddItem<CXTPReportRecordItemText>(CTradeFormatUtil::GetSideString(position.bs));
    AddQuantityCell(*this, position.vol, true);
    AddItem<CReportRecordItemNumber>(position.matchPrice, std::max(decimals, leastAverageDecimals));
    m_gainCell = AddItem<CReportRecordItemNumber>(position.gain, decimals);
    AddItem<CXTPReportRecordItemText>(position.currencyName);
    UpdateProfitLoss();
}

bool CModeViewFutOptOIRec::UpdateProfitLoss()
{
    const COrder& position = GetOrder();
    const CStockKey* quote = StockMgr()->GetPoolStockKey(position.prodId);
    const double price = quote ? PriceNow(*quote) : 0;
    if (price <= 0 || m_moneyPerPoint == 0)
        return false;
    const double points = position.bs == NyT_BS::Sell ? position.matchPrice - price : price - position.matchPrice;
    const double gain = points * m_moneyPerPoint * position.vol;
    const bool hasChanged = gain != m_gainCell->GetValue();
    m_gainCell->SetValue(gain);
    return hasChanged;
}

void CModeViewFutOptOIRec::GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics)
{
    if (args->pItem == m_sideCell)
        metrics->clrForeground = ColorOf(GetOrder().bs == NyT_BS::Buy ? BuySide : SellSide);
    else if (args->pItem == m_gainCell && m_gainCell->GetValue() != 0)
        metrics->clrForeground = ColorOf(m_gainCell->GetValue() > 0 ? Gain : Loss);
    CStockTradeRec::GetItemMetrics(args, metrics);
}
