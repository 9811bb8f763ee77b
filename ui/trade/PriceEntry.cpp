/*
 * Steps prices by one tick, and reads and writes the text of a price. StepPrice repeats
 * FindNextPrice, and ReadPrice checks the text by the limits of PriceRuleOf.
 */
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
    // A combination moves by plain addition, so it can pass through 0: if FindSpread gives 5, one
    // step down from 0 leads to -5. No daily limit is applied to it here.
    if (order.HasTwoLegs())
        return product.PriceToDouble(scaled + (up ? 1 : -1) * product.FindSpread(scaled));
    const double next = product.PriceToDouble(up ? product.FindUpperPrice(scaled) : product.FindLowerPrice(scaled));
    const double limit =
        COrderUtil::GetExpectedPrice({.priceType = up ? NyT_PT::LimitUp : NyT_PT::LimitDown, .prodId = order.prodId});
    // A limit of 0 counts as none, so the step is allowed.
    const bool isBeyond = limit > 0 && (up ? next > limit : next < limit);
    return isBeyond || next == price ? std::nullopt : std::optional(next);
}

double StepPrice(const COrder& order, double price, int stepsUp)
{
    // A price of 0 means that there is none yet. The result is then a fitting start price,
    // whatever the number of steps.
    if (price == 0 && !order.HasTwoLegs())
        return COrderUtil::GetFitPrice(order.prodId, order.bs, order.tradeType);
    // Where no further step exists, the price stays as it is.
    for (int step = 0; step < std::abs(stepsUp); ++step)
        price = FindNextPrice(order, price, stepsUp > 0).value_or(price);
    return price;
}

// The price of a combination may be 0 or negative.
NumberRule PriceRuleOf(const COrder& order)
{
    constexpr int mostPriceDecimals = 4;
    constexpr double mostPrice = 999'999;
    return {.mostDecimals = mostPriceDecimals,
            .most = mostPrice,
            .canZero = order.HasTwoLegs(),
            .canMinus = order.HasTwoLegs()};
}

Result<double, EntryFault> ReadPrice(cstr text, const COrder& order)
{
    return ReadTypedNumber(text, PriceRuleOf(order));
}

CString PriceText(double price)
{
    return CTradeFormatUtil::FormatPrice({.price = price});
}
