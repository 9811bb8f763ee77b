// What CDealMgr expects an order to cost. The broker's own reckoning is the one that counts.
#include "modules/quotes/Directory.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"

namespace {

constexpr int fullFutureMultiplier = 200;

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
    return CalcGuaranteeMoneyFutures(nearId, quantity) + CalcGuaranteeMoneyFutures(farId, quantity);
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
    return CalcGuaranteeMoneyOption(product, side, COrderUtil::GetFitPrice(product, side), quantity)
           + CalcGuaranteeMoneyOption(product2, side2, COrderUtil::GetFitPrice(product2, side2), quantity);
}

double CDealMgr::EstimateAmount(const COrder& order) const
{
    const auto [side, side2] = order.GetLegSides();
    // What closes a position ties no margin.
    const bool closes = order.offset == NyT_OFFSET::Close;
    const int opened = closes ? 0 : order.vol;
    const auto premiumAt = [&](double price) {
        return CalcGuaranteeMoneyOption(order.prodId, NyT_BS::Buy, price, order.vol);
    };
    switch (order.dealType) {
    case NyT_DEAL::Futures: return CalcGuaranteeMoneyFutures(order.prodId, opened);
    case NyT_DEAL::FuturesCombination: return CalcGuaranteeMoneyFuturesM(order.prodId, order.prodId2, opened);
    case NyT_DEAL::Options:
        if (closes)
            return premiumAt(COrderUtil::GetExpectedPrice(order));
        return CalcGuaranteeMoneyOption(order.prodId, side, COrderUtil::GetExpectedPrice(order), order.vol);
    case NyT_DEAL::OptionCombination:
        if (!order.IsMarket() && (closes || (side == NyT_BS::Buy && side2 == NyT_BS::Buy)))
            return premiumAt(std::abs(order.price));
        return CalcGuaranteeMoneyOptionM(order.prodId, side, order.prodId2, side2, order.vol);
    default: return COrderUtil::GetExpectedPrice(order) * order.vol;
    }
}
