// CDealMgr: estimates what an order costs. The broker calculates the actual amounts.
#include "modules/quotes/Directory.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"

namespace {

constexpr int fullFutureMultiplier = 200;

// One of two options in a combination, with the amounts for a single contract.
struct PairLeg {
    SharedAttr attr;
    char side = NyT_BS::None;
    double price = 0;
    double margin = 0;  // money that is needed to sell this option alone, with its premium

    double Premium() const { return price * attr->multiplier; }
};

// The money for a sold option and a bought one of the same kind. If the bought one does not expire earlier, the loss
// cannot exceed the gap between the strikes.
double CoveredSaleMoney(const PairLeg& sold, const PairLeg& bought)
{
    if (sold.attr->isCall != bought.attr->isCall || bought.attr->lastTradingDate < sold.attr->lastTradingDate)
        return bought.Premium() + sold.margin;
    const double gap =
        sold.attr->isCall ? bought.attr->strike - sold.attr->strike : sold.attr->strike - bought.attr->strike;
    return std::min(std::max(gap, 0.0) * sold.attr->multiplier, sold.margin)
           + std::max(bought.Premium() - sold.Premium(), 0.0);
}

// The money for two sold options. With a call and a put of the same month only one side can lose, so only the higher
// margin is needed.
double SoldPairMoney(const PairLeg& first, const PairLeg& second)
{
    if (first.attr->isCall == second.attr->isCall || first.attr->lastTradingDate != second.attr->lastTradingDate)
        return first.margin + second.margin;
    return first.margin < second.margin ? second.margin + first.Premium() : first.margin + second.Premium();
}

double MoneyOfPair(const CDealMgr& manager, const std::array<CString, 2>& ids, const std::array<char, 2>& sides,
                   const std::array<double, 2>& prices)
{
    std::array<PairLeg, 2> legs;
    for (std::size_t i = 0; i < legs.size(); ++i) {
        const SharedAttr attr = NyDGetBaseAttr(ids[i]);
        if (!attr || attr->type != SymbolType::Option)
            return 0;
        legs[i] = {attr, sides[i], prices[i], manager.CalcGuaranteeMoneyOption(ids[i], NyT_BS::Sell, prices[i], 1)};
    }
    const auto& [first, second] = legs;
    if (first.side != second.side)
        return first.side == NyT_BS::Sell ? CoveredSaleMoney(first, second) : CoveredSaleMoney(second, first);
    return first.side == NyT_BS::Sell ? SoldPairMoney(first, second) : first.Premium() + second.Premium();
}

// Returns how many of the order's contracts would close an opposite position. Positions that other open orders will
// already close don't count.
int CountClosed(ITSObject* service, const COrder& order, cstr product, char side)
{
    const NyTP_ACCOUNT_INFO account{AccountKind::Futures, order.accountId};
    const CString contract = NyDGetTradeID(product);
    const auto isAgainst = [&](const NyTP_TFX_QUERYOI_REC& position) {
        return position.product == contract && COrderUtil::SideOf(position.side) == COrderUtil::Opposite(side);
    };
    int held = 0;
    for (const NyTP_TFX_QUERYOI_REC& position :
         LegsOf(NyTPGet_TFXQueryOI(service, account).value_or(ITSResultTFXQueryOI())))
        held += isAgainst(position) ? position.quantity : 0;
    for (const NyTP_QUERYORDER_RECORD& other : NyTPGet_QueryAll(service, account, {contract})) {
        const int otherSide = other.product == contract ? other.side : other.side2;
        if (other.key != order.orderKey && other.offset != NyT_OFFSET::Open && StageOf(other) != OrderStage::Refused
            && COrderUtil::SideOf(otherSide) == side)
            held -= other.qtyOrdered - other.qtyCancelled - other.qtyMatched;
    }
    return std::clamp(held, 0, order.vol);
}

// A combination closes only as many pairs as both of its contracts have open positions for.
int CountClosed(ITSObject* service, const COrder& order)
{
    if (order.offset == NyT_OFFSET::Close)
        return order.vol;
    if (order.offset == NyT_OFFSET::Open || COrderUtil::AccountKindOf(order.dealType) != AccountKind::Futures)
        return 0;
    const auto [side, side2] = order.GetLegSides();
    const int closed = CountClosed(service, order, order.prodId, side);
    return order.HasTwoLegs() ? std::min(closed, CountClosed(service, order, order.prodId2, side2)) : closed;
}

double OwnMoneyIn(const COrder& order, const ITSConfig& broker)
{
    const double value = COrderUtil::GetExpectedPrice(order) * order.vol;
    if (COrderUtil::IsMarginPurchase(order))
        return value * broker.ownShareOfMarginPurchase;
    return COrderUtil::IsShortSale(order) ? value * broker.depositOfShortSale : value;
}

}  // namespace

double CDealMgr::CalcGuaranteeMoneyFutures(cstr product, int quantity) const
{
    const SharedAttr attr = NyDGetBaseAttr(product);
    if (!attr || attr->type != SymbolType::Futures)
        return 0;
    const ITSConfig& config = GetConfigObject();
    return static_cast<double>(attr->multiplier < fullFutureMultiplier ? config.marginMini : config.marginFuture)
           * quantity;
}

double CDealMgr::CalcGuaranteeMoneyFuturesM(cstr nearId, cstr farId, int quantity) const
{
    return std::max(CalcGuaranteeMoneyFutures(nearId, quantity), CalcGuaranteeMoneyFutures(farId, quantity));
}

double CDealMgr::CalcGuaranteeMoneyOption(cstr product, char side, double price, int quantity) const
{
    const SharedAttr attr = NyDGetBaseAttr(product);
    if (!attr || attr->type != SymbolType::Option)
        return 0;
    const double premium = price * attr->multiplier;
    if (side == NyT_BS::Buy)
        return premium * quantity;

    const ITSConfig& config = GetConfigObject();
    const double spot = COrderUtil::GetFitPrice(attr->spotId, NyT_BS::None);
    const double distance = attr->isCall ? attr->strike - spot : spot - attr->strike;
    const double outOfTheMoney = spot > 0 ? std::max(distance, 0.0) * attr->multiplier : 0;
    return (premium + std::max<double>(config.marginOptionA - outOfTheMoney, config.marginOptionB)) * quantity;
}

double CDealMgr::CalcGuaranteeMoneyOptionM(cstr product, char side, cstr product2, char side2, int quantity) const
{
    return MoneyOfPair(*this, {product, product2}, {side, side2},
                       {COrderUtil::GetFitPrice(product, side), COrderUtil::GetFitPrice(product2, side2)})
           * quantity;
}

double CDealMgr::EstimateAmount(const COrder& order) const
{
    if (COrderUtil::AccountKindOf(order.dealType) != AccountKind::Futures)
        return OwnMoneyIn(order, GetConfigObject(order.serviceId));
    const int closed = CountClosed(GetTSObject(order.serviceId), order);
    return PremiumOfClosing(order) * closed + MoneyOfOpening(order) * (order.vol - closed);
}

// The premium that is paid or received for closing one contract. Closing needs no margin.
double CDealMgr::PremiumOfClosing(const COrder& order) const
{
    const auto premiumAt = [&](double price) { return CalcGuaranteeMoneyOption(order.prodId, NyT_BS::Buy, price, 1); };
    if (order.dealType == NyT_DEAL::Options)
        return premiumAt(COrderUtil::GetExpectedPrice(order));
    if (order.dealType != NyT_DEAL::OptionCombination)
        return 0;
    const auto [side, side2] = order.GetLegSides();
    const double first = COrderUtil::GetFitPrice(order.prodId, side),
                 second = COrderUtil::GetFitPrice(order.prodId2, side2);
    return premiumAt(std::abs(!order.IsMarket() ? order.price : side == side2 ? second + first : second - first));
}

double CDealMgr::MoneyOfOpening(const COrder& order) const
{
    const auto [side, side2] = order.GetLegSides();
    switch (order.dealType) {
    case NyT_DEAL::Futures: return CalcGuaranteeMoneyFutures(order.prodId, 1);
    case NyT_DEAL::FuturesCombination: return CalcGuaranteeMoneyFuturesM(order.prodId, order.prodId2, 1);
    case NyT_DEAL::Options: return CalcGuaranteeMoneyOption(order.prodId, side, COrderUtil::GetExpectedPrice(order), 1);
    default: break;
    }
    if (order.IsMarket())
        return CalcGuaranteeMoneyOptionM(order.prodId, side, order.prodId2, side2, 1);
    if (side == NyT_BS::Buy && side2 == NyT_BS::Buy)
        return PremiumOfClosing(order);
    // A combination's price gives only the sum or difference of its legs, so the first leg's price is taken from the
    // market.
    const double first = COrderUtil::GetFitPrice(order.prodId, side);
    const double second = side == side2 ? order.price - first : order.price + first;
    return MoneyOfPair(*this, {order.prodId, order.prodId2}, {side, side2}, {first, second});
}
