#include "ui/trade/PriceEntry.h"

#include "modules/records/StockAttr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/TradeFormatUtil.h"

std::optional<double> FindNextPrice(const COrder& order, double price, bool up)
{
    const CStaticKey product(order.prodId);
    const int scaled = product.PriceFromDouble(price);
    if (!product.IsKnown() || scaled == NO_VALUE)
        return std::nullopt;
    if (order.HasTwoLegs())
        return product.PriceToDouble(scaled + (up ? 1 : -1) * product.FindSpread(scaled));
    const double next = product.PriceToDouble(up ? product.FindUpperPrice(scaled) : product.FindLowerPrice(scaled));
    const double limit =
        COrderUtil::GetExpectedPrice({.priceType = up ? NyT_PT::LimitUp : NyT_PT::LimitDown, .prodId = order.prodId});
    const bool isBeyond = limit > 0 && (up ? next > limit : next < limit);
    return isBeyond || next == price ? std::nullopt : std::optional(next);
}

std::optional<double> ParsePrice(cstr text)
{
    const CString number = Trimmed(text);
    return number.find_first_not_of("-.0123456789") == CString::npos ? ParseNumber<double>(number) : std::nullopt;
}

CString PriceText(double price)
{
    return CTradeFormatUtil::FormatPrice({.price = price});
}
