#include "ui/trade/StockTradeRec.h"

#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "platform/drawing/Theme.h"
#include "platform/report/ReportRow.h"
#include "ui/trade/OrderCells.h"
#include "ui/trade/PriceEntry.h"

#include <deque>

namespace {

constexpr int sideTintPercent = 12;
constexpr int pricesEachWay = 5;
constexpr int usualVolumes[] = {1, 2, 3, 4, 5, 10, 20, 50, 100, 200, 500};

}  // namespace

void CStockTradeRec::GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics)
{
    if (metrics->clrBackground == CLR_NONE && !args->pRow->IsSelected())
        metrics->clrBackground = m_isSignal ? GetTheme().flash : BuySellMode();
}

void CStockTradeRec::FillData(int item, CVeltPicker& picker) const
{
    if (!IsPriceCell(item))
        return AddVolumes(picker);
    AddPriceTypes(picker);
    const double price = static_cast<const CVeltRecItemPrice*>(GetItem(item))->GetValue();
    AddPricesAround(price != 0 || m_order.HasTwoLegs()
                        ? price
                        : COrderUtil::GetFitPrice(m_order.prodId, m_order.bs, m_order.tradeType),
                    picker);
}

double CStockTradeRec::GetSteppedValue(int item, double value, bool up) const
{
    if (!IsPriceCell(item))
        return std::min<double>(value + (up ? 1 : -1), m_order.GetMaxVol());
    if (value == 0 && !m_order.HasTwoLegs())
        return COrderUtil::GetFitPrice(m_order.prodId, m_order.bs, m_order.tradeType);
    return FindNextPrice(m_order, value, up).value_or(value);
}

COLORREF CStockTradeRec::BuySellMode() const
{
    return m_order.bs == NyT_BS::None ? CLR_NONE
                                      : MixColors(GetTheme().ground, GetSideColor(m_order.bs), sideTintPercent);
}

bool CStockTradeRec::IsPriceCell(int item) const
{
    return dynamic_cast<const CVeltRecItemPrice*>(GetItem(item)) != nullptr;
}

COrder CStockTradeRec::WithPriceType(int priceType) const
{
    COrder order = m_order;
    order.priceType = priceType;
    return order;
}

void CStockTradeRec::AddPriceTypes(CVeltPicker& picker) const
{
    using namespace NyT_PT;
    for (const int type : {LimitUp, Flat, LimitDown, Market}) {
        if (type == Market ? !m_order.IsOddLot() : !m_order.HasTwoLegs())
            picker.Add({.text = CTradeFormatUtil::FormatPrice(WithPriceType(type)), .kind = type});
    }
}

void CStockTradeRec::AddPricesAround(double price, CVeltPicker& picker) const
{
    std::deque<double> prices{price};  // falling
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
        if (volume <= m_order.GetMaxVol())
            picker.Add({std::to_string(volume), static_cast<double>(volume)});
    }
}
