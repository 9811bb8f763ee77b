/*
 * Supplies what an order's row adds to a plain report record: its background, the lists of its
 * price and volume cells, and their steps. FillData and GetTableValue first ask IsPriceCell which
 * kind of cell it is, and treat all others as volumes. Prices come from FindNextPrice and
 * StepPrice, so the list and the steps follow the same grid and limits.
 */
#include "ui/trade/StockTradeRec.h"

#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "platform/drawing/Theme.h"
#include "platform/report/ReportControl.h"
#include "ui/trade/OrderCells.h"
#include "ui/trade/PriceEntry.h"

#include <deque>

namespace {

constexpr int sideTintPercent = 10;  // more, and red text on the white style's ground falls below a contrast of 3
// The list has up to 11 prices: the middle one and five on each side.
constexpr int pricesEachWay = 5;
constexpr int usualVolumes[] = {1, 2, 3, 4, 5, 10, 20, 50, 100, 200, 500};

}  // namespace

CString CStockTradeRec::GetEntryProblem() const
{
    // Cells without a typed number are skipped. The first problem from the left is returned.
    for (int item = 0; item < GetItemCount(); ++item) {
        const auto* number = dynamic_cast<const CVeltRecItemComboSpin*>(GetItem(item));
        if (const CString problem = number ? number->GetProblem() : CString(); !problem.empty())
            return problem;
    }
    return {};
}

void CStockTradeRec::ShowEndedOrders(CXTPReportControl& report)
{
    for (const auto& record : *report.GetRecords()) {
        // The cast is unchecked, so the report may contain only records of this class.
        if (static_cast<const CStockTradeRec&>(*record).GetOrder().HasEnded())
            record->SetPreviewText(COrderUtil::OrderCheckErrorString(ORDER_ENDED));
    }
    report.RedrawControl();
}

CString CStockTradeRec::GetFormat(int decimals)
{
    // 2 gives "%.2f"; a negative number leaves the decimals to printf's default.
    return decimals < 0 ? "%f" : fmt::format("%.{}f", decimals);
}

CString CStockTradeRec::GetPriceString(const COrder& order)
{
    return CTradeFormatUtil::FormatPrice(order);
}

CString CStockTradeRec::GetItemString(const CXTPReportRow&, int item) const
{
    return GetItem(item) ? GetItem(item)->GetCaption() : CString();
}

void CStockTradeRec::GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics)
{
    // A colour that is already set wins, then the side's, then that of EvenOddMode. If both give
    // CLR_NONE, the report's own ground remains.
    if (metrics->clrBackground == CLR_NONE)
        metrics->clrBackground = BuySellMode() != CLR_NONE ? BuySellMode() : EvenOddMode(args->pRow->GetIndex());
}

void CStockTradeRec::FillData(int item, CVeltPicker& picker) const
{
    if (!IsPriceCell(item))
        return AddVolumes(picker);
    AddPriceTypes(picker);
    const double price = static_cast<const CVeltRecItemPrice*>(GetItem(item))->GetValue();
    // The middle of the list. For a single product 0 means that there is no price yet, so a
    // fitting one is taken. For two legs 0 is a real price, as their difference can be zero or
    // negative.
    AddPricesAround(price != CVeltRecItemPrice::none && (price != 0 || m_order.HasTwoLegs())
                        ? price
                        : COrderUtil::GetFitPrice(m_order.prodId, m_order.bs, m_order.tradeType),
                    picker);
}

double CStockTradeRec::GetTableValue(int item, double value, int stepsUp) const
{
    // Volumes are capped at the most allowed: with a maximum of 499, one step up from 499 stays at
    // 499.
    return IsPriceCell(item) ? StepPrice(m_order, value, stepsUp)
                             : std::min<double>(value + stepsUp, m_order.GetMaxVol());
}

COLORREF CStockTradeRec::BuySellMode() const
{
    return TintOf(m_order.bs);
}

COLORREF CStockTradeRec::TintOf(char side)
{
    // CLR_NONE for an order without a side lets GetItemMetrics go on to EvenOddMode.
    return side == NyT_BS::None ? CLR_NONE : MixColors(GetTheme().ground, GetSideColor(side), sideTintPercent);
}

std::vector<int> CStockTradeRec::GetPriceTypes() const
{
    using namespace NyT_PT;
    // Two legs have no limits of the day, so the types that refer to these are left out. Odd lots
    // do not get the market price.
    if (m_order.HasTwoLegs())
        return {Market};
    return m_order.IsOddLot() ? std::vector<int>{LimitUp, Flat, LimitDown}
                              : std::vector<int>{LimitUp, Flat, LimitDown, Market};
}

bool CStockTradeRec::IsPriceCell(int item) const
{
    return dynamic_cast<const CVeltRecItemPrice*>(GetItem(item)) != nullptr;
}

COrder CStockTradeRec::WithPriceType(int priceType) const
{
    // Works on a copy, so that naming a type for the list does not change the row's order.
    COrder order = m_order;
    order.priceType = priceType;
    return order;
}

void CStockTradeRec::AddPriceTypes(CVeltPicker& picker) const
{
    for (const int type : GetPriceTypes())
        picker.Add({.text = CTradeFormatUtil::FormatPrice(WithPriceType(type)), .kind = type});
}

void CStockTradeRec::AddPricesAround(double price, CVeltPicker& picker) const
{
    // Grows at both ends, each step starting from the outermost price so far. From 900 with a tick
    // of 1, the first round gives 901, 900, 899 and the last 905 to 895. At a limit that side
    // stops growing while the other goes on, so the highest price of the day is listed with only
    // the five below it.
    std::deque<double> prices{price};  // the prices for the list, from high to low
    for (int count = 0; count < pricesEachWay; ++count) {
        if (const auto above = FindNextPrice(m_order, prices.front(), true))
            prices.push_front(*above);
        if (const auto below = FindNextPrice(m_order, prices.back(), false))
            prices.push_back(*below);
    }
    for (const double listed : prices)
        picker.Add({PriceText(listed), listed});
}

void CStockTradeRec::AddVolumes(CVeltPicker& picker) const
{
    for (const int volume : usualVolumes) {
        // With a maximum of 499 the list ends at 200.
        if (volume <= m_order.GetMaxVol())
            picker.Add({std::to_string(volume), static_cast<double>(volume)});
    }
}
