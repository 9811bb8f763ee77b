// COrder: checks an order before it is sent. The broker checks again, but this way the user learns of a mistake at
// once.
#include "modules/quotes/Directory.h"
#include "modules/quotes/Quotes.h"
#include "modules/trade/logic/Order.h"
#include "modules/trade/logic/OrderUtil.h"

#include <cmath>

namespace {

// Counted in units of GetVolUnit: lots for stocks, contracts for futures and options.
constexpr int maxLots = 499, maxFutures = 100, maxOptions = 200;

ORDER_CHECK_ERROR Unless(bool fine, ORDER_CHECK_ERROR error)
{
    return fine ? ORDER_VALID : error;
}

// A trade type that is not listed suits nothing, so a new one must be added here before such
// orders can pass. The comparison with SubType::Fund relies on the order of the SubType values.
bool Suits(int tradeType, const BaseAttr& attr)
{
    switch (tradeType) {
    case NyT_TT::WholeLots:
    case NyT_TT::FixedPrice: return attr.type == SymbolType::Stock;
    case NyT_TT::OddAfterHours:
    case NyT_TT::OddInSession: return attr.type == SymbolType::Stock && attr.subType <= SubType::Fund;
    case NyT_TT::Emerging: return attr.type == SymbolType::EmergingStock;
    case NyT_TT::Futures:
    case NyT_TT::FuturesSpread: return attr.type == SymbolType::Futures;
    case NyT_TT::Options:
    case NyT_TT::OptionCombination: return attr.type == SymbolType::Option;
    case NyT_TT::SubBrokerage: return attr.type == SymbolType::ForeignStock;
    default: return false;
    }
}

ORDER_CHECK_ERROR CheckSides(const COrder& order)
{
    const auto isChosen = [](char side) { return side == NyT_BS::Buy || side == NyT_BS::Sell; };
    // Asks for the effective sides, so a futures spread passes with `bs` alone. Testing `bs2`
    // directly would refuse it.
    const auto [side, side2] = order.GetLegSides();
    return Unless(isChosen(side) && (isChosen(side2) || !order.HasTwoLegs()), ORDER_NO_SIDE);
}

ORDER_CHECK_ERROR CheckProducts(const COrder& order)
{
    const SharedAttr first = NyDGetTradeSymbolInfo2(order.prodId);
    // A single product stands in for the second leg too, so the tests below need no separate case
    // for it.
    const SharedAttr second = order.HasTwoLegs() ? NyDGetTradeSymbolInfo2(order.prodId2) : first;
    if (!first || !second)
        return ORDER_BAD_PRODUCT;
    if (order.HasEnded())
        return ORDER_ENDED;
    const int tradeType = order.GetTradeType();
    // The deal type must be the one that belongs to the trade type; a mismatch is refused even if
    // the product would suit.
    return Unless(COrderUtil::Convert(tradeType) == order.dealType && Suits(tradeType, *first)
                      && Suits(tradeType, *second),
                  ORDER_BAD_TRADE_TYPE);
}

// For these orders GetVolUnit is 1 share, and GetMaxVol stays one share below a whole lot.
bool IsOddEmerging(const COrder& order)
{
    return order.dealType == NyT_DEAL::Emerging && order.emergingType != 0;
}

// Checks that the quantity is in whole lots. Only emerging stocks can also be ordered in less than one lot.
ORDER_CHECK_ERROR CheckUnit(const COrder& order)
{
    // With a lot of 1000, an order for 2500 shares leaves a rest of 500 and is refused. An
    // emerging stock passes with 500 but not with 1500.
    const int unit = order.GetVolUnit();
    return Unless(order.vol % unit == 0 || (order.dealType == NyT_DEAL::Emerging && order.vol < unit),
                  ORDER_BROKEN_UNIT);
}

ORDER_CHECK_ERROR CheckQuantity(const COrder& order)
{
    // Compares whole units, so with lots of 1000 and a maximum of 499, an order for 499500 shares
    // gets past this line. CheckUnit then refuses it for its broken lot.
    if (order.vol <= 0 || order.vol / order.GetVolUnit() > order.GetMaxVol())
        return ORDER_BAD_QUANTITY;
    return CheckUnit(order);
}

// Checks the sign of a price that is the difference between two options. Of two calls the one with the lower strike
// costs more, of two puts the one with the higher strike. With the wrong sign the order would never be filled, or would
// give money away.
bool HasPossibleSign(const COrder& order)
{
    const SharedAttr first = NyDGetTradeSymbolInfo2(order.prodId), second = NyDGetTradeSymbolInfo2(order.prodId2);
    // The rule holds only for two calls or two puts on the same underlying with the same last
    // trading day. For any other pair it says nothing, so the price is let through.
    if (!first || !second || first->type != SymbolType::Option || first->isCall != second->isCall
        || first->spotId != second->spotId || first->lastTradingDate != second->lastTradingDate)
        return true;
    // Take strikes 17000 and 17200. For calls this is false == true, so the second is cheaper and
    // the price, second minus first, must not be above 0. For puts it is false == false, so the
    // price must not be below 0.
    const bool isSecondDearer = (second->strike < first->strike) == first->isCall;
    return isSecondDearer ? order.price >= 0 : order.price <= 0;
}

// The difference between two legs can be 0 or negative. Whether it is a valid price step is checked by the broker only.
ORDER_CHECK_ERROR CheckLimitPrice(const COrder& order)
{
    constexpr double beyondAnyMarket = 1e6, tolerance = 1e-4;
    const auto [side, side2] = order.GetLegSides();
    // Legs on equal sides are priced as a sum, which must be positive like any single price.
    const bool isDifference = order.HasTwoLegs() && side != side2;
    // Written as a negation so that NAN is refused too, since every comparison with it is false.
    if (!(std::abs(order.price) < beyondAnyMarket) || (order.price <= 0 && !isDifference))
        return ORDER_NO_PRICE;
    if (isDifference && !HasPossibleSign(order))
        return ORDER_WRONG_SIGN;
    const QuoteSnapshot market = NyDGetQuote(NyDGetSymbol(order.prodId));
    if (order.HasTwoLegs() || !market.attr)
        return ORDER_VALID;

    // Grid and limits are compared in whole units of the last decimal: with two decimals, 12.34
    // becomes 1234. A price of 12.345 misses the nearest whole number by 0.5 and is refused, while
    // the tolerance forgives the rounding of binary fractions.
    const int decimals = market.attr->decimals;
    const int price = COrderUtil::Double2Long(order.price, decimals);
    if (std::abs(order.price * std::pow(10, decimals) - price) > tolerance || !market.attr->spreadRule->IsOnGrid(price))
        return ORDER_OFF_GRID;

    // Limits count only if both are known and the product is not closed; otherwise the price
    // passes here.
    const Quote& quote = market.quote;
    const bool limitsHold =
        quote.state != TradingState::Closed && quote.limitUp != NO_VALUE && quote.limitDown != NO_VALUE;
    return Unless(!limitsHold || (price >= quote.limitDown && price <= quote.limitUp), ORDER_OUTSIDE_LIMITS);
}

ORDER_CHECK_ERROR CheckPrice(const COrder& order)
{
    const bool isLimit = order.priceType == NyT_PT::Limit || order.priceType == NyT_PT::LongLivedLimit;
    // Other price types carry no limit to check, and a fixed-price order is filled at the closing
    // price.
    return isLimit && order.tradeType != NyT_TT::FixedPrice ? CheckLimitPrice(order) : ORDER_VALID;
}

ORDER_CHECK_ERROR CheckCondition(const COrder& order)
{
    // A blank condition counts as resting. Odd-lot and fixed-price orders must rest, and odd lots
    // cannot be at the market. For futures and options it is the reverse: an order at the market
    // must not rest.
    const bool rests = order.cond == NyT_COND::RestOfDay || order.cond == ' ';
    if (order.IsOddLot() || order.tradeType == NyT_TT::FixedPrice)
        return Unless(rests && !(order.IsOddLot() && order.IsMarket()), ORDER_BAD_CONDITION);
    const bool isDerivative = COrderUtil::AccountKindOf(order.dealType) == AccountKind::Futures;
    return Unless(!(isDerivative && order.IsMarket() && rests), ORDER_BAD_CONDITION);
}

ORDER_CHECK_ERROR CheckNew(const COrder& order)
{
    // Comes before all other checks, because sending such an order again could place it twice.
    if (order.sendState == SendState::Unknown)
        return ORDER_UNANSWERED;
    // The first failed check decides which error the user sees, so the sequence matters: an
    // unknown product is reported before a quantity or price that depends on it.
    for (const auto check : {CheckSides, CheckProducts, CheckQuantity, CheckPrice, CheckCondition}) {
        if (const ORDER_CHECK_ERROR result = check(order); result != ORDER_VALID)
            return result;
    }
    return ORDER_VALID;
}

}  // namespace

ORDER_CHECK_ERROR COrder::IsValid(int auth) const
{
    const auto action = COrderUtil::ActionOf(auth);
    if (action == OrderAction::New)
        return CheckNew(*this);
    // A `curVol` of 0 means that the quantity in force is not known, so the order does not count
    // as filled.
    const bool isFilled = curVol > 0 && curVol <= matchVol;
    if (!action || oid.empty() || (action == OrderAction::Price && isFilled))
        return ORDER_NOT_CHANGEABLE;
    // `vol` is the new total, filled part included. With 1000 filled, 3000 leaves 2000 open, and
    // less than 1000 is impossible.
    if (action == OrderAction::Quantity)
        return vol < matchVol ? ORDER_BAD_QUANTITY : CheckUnit(*this);
    return action == OrderAction::Price ? CheckLimitPrice(*this) : ORDER_VALID;
}

bool COrder::CheckVolValid() const
{
    return CheckQuantity(*this) == ORDER_VALID;
}

int COrder::GetVolUnit() const
{
    return IsOddEmerging(*this) ? 1 : COrderUtil::GetVolUnit(dealType, tradeType, prodId);
}

int COrder::GetVolStep() const
{
    const int unit = GetVolUnit();
    // If an order has 2500 shares left and a lot is 1000, the step is 1 share, so that the odd
    // part can be changed. A new order has 0 in both fields and gets the full unit.
    return curVol % unit == 0 && matchVol % unit == 0 ? unit : 1;
}

int COrder::GetMaxVol() const
{
    // Asks for the unit of whole lots, since the order's own unit may be 1 share. A lot of 1000
    // allows up to 999.
    if (IsOddLot() || IsOddEmerging(*this))
        return COrderUtil::GetVolUnit(dealType, NyT_TT::WholeLots, prodId) - 1;
    if (dealType == NyT_DEAL::Options || dealType == NyT_DEAL::OptionCombination)
        return maxOptions;
    // Where shares are counted singly, the limit in lots is converted: 499 × 1000 = 499000 shares.
    if (constexpr int usualLot = 1000; dealType == NyT_DEAL::SubBrokerage && GetVolUnit() == 1)
        return maxLots * usualLot;
    return COrderUtil::AccountKindOf(dealType) == AccountKind::Futures ? maxFutures : maxLots;
}
