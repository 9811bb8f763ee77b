#include "simulator/broker/Tariff.h"

#include <algorithm>

namespace Broker {
namespace {

// The margin for a sold option. The broker also keeps the premium until the position is closed.
Price OptionSellerMargin(const Tariff& tariff, const Product& option, Price underlying)
{
    const Price distance = option.kind == ProductKind::Call ? option.strike - underlying : underlying - option.strike;
    const Price outOfTheMoney = underlying > 0 ? std::max<Price>(distance, 0) * option.multiplier : 0;
    return std::max(tariff.marginOptionA * priceScale - outOfTheMoney, tariff.marginOptionB * priceScale);
}

// Returns how much less money a sold call and a sold put tie up as a pair. Only one of them can lose, so the pair needs
// only the margin of the contract that needs more.
Price ReliefOfSoldPair(const std::array<Leg, 2>& legs, const std::array<Price, 2>& prices,
                       const std::array<Price, 2>& ties)
{
    const Product &first = legs[0].product, &second = legs[1].product;
    if (first.kind == second.kind || first.lastTradingDate != second.lastTradingDate)
        return 0;
    const auto needOf = [&](std::size_t i) { return ties[i] + prices[i] * legs[i].product.multiplier; };
    return needOf(0) < needOf(1) ? ties[0] : ties[1];
}

}  // namespace

Money Tariff::Fee(const Product& product, Money amount, Quantity quantity) const
{
    if (product.kind == ProductKind::ForeignStock)
        return std::max(AtRate(amount, foreignFeeRate), foreignFeeMin);
    return product.IsSecurity() ? std::max(AtRate(amount, feeRate), feeMin) : feeMin * quantity;
}

Money Tariff::Tax(const Leg& leg, Price price, Quantity quantity, Quantity dayTraded) const
{
    if (!leg.product.IsSecurity())
        return AtRate(AmountOf(price * leg.product.multiplier, quantity),
                      leg.product.IsOption() ? optionTaxRate : futuresTaxRate);
    if (leg.product.kind == ProductKind::ForeignStock)
        return leg.product.currency == Currency::HKD ? AtRate(leg.product.ValueOf(price, quantity), hongKongStampRate)
                                                     : 0;
    if (leg.side == Side::Buy)
        return 0;
    if (leg.product.kind == ProductKind::EmergingStock)
        return AtRate(AmountOf(price, quantity), taxRate);
    if (leg.product.kind != ProductKind::Stock)
        return AtRate(AmountOf(price, quantity), fundTaxRate);
    return AtRate(AmountOf(price, dayTraded), dayTradeTaxRate) + AtRate(AmountOf(price, quantity - dayTraded), taxRate);
}

// Returns the fee and the tax. Options, too, are taxed on the value of the whole contract, not on their premium.
std::pair<Money, Money> Tariff::SettlementCharges(const Product& contract, Price index, Quantity quantity) const
{
    if (contract.FinalPrice(index) == 0)
        return {};
    return {Fee(contract, 0, quantity), AtRate(AmountOf(index * contract.multiplier, quantity), futuresTaxRate)};
}

Price Tariff::TiePerUnit(const Leg& leg, Price price, Price underlying) const
{
    const Product& product = leg.product;
    if (product.IsFuture())
        return (product.kind == ProductKind::MiniFuture ? marginMini : marginFuture) * priceScale;
    if (product.IsOption() && leg.side == Side::Sell)
        return OptionSellerMargin(*this, product, underlying);
    if (leg.book == Book::Credit)
        return AtRate(price, leg.side == Side::Buy ? ownShareOfMarginPurchase : depositOfShortSale);
    return price * product.multiplier;
}

bool Covers(const Product& bought, const Product& sold)
{
    return sold.IsOption() && bought.kind == sold.kind && bought.lastTradingDate >= sold.lastTradingDate;
}

// How much less money a pair ties up than its two contracts alone. A covered sale cannot lose more than the gap between
// the strikes.
Price ReliefOfPair(const std::array<Leg, 2>& legs, const std::array<Price, 2>& prices, const std::array<Price, 2>& ties)
{
    if (legs[0].product.IsFuture())
        return legs[0].side != legs[1].side ? std::min(ties[0], ties[1]) : 0;
    if (legs[0].side == legs[1].side)
        return legs[0].side == Side::Sell ? ReliefOfSoldPair(legs, prices, ties) : 0;

    const std::size_t soldLeg = legs[0].side == Side::Sell ? 0 : 1, boughtLeg = 1 - soldLeg;
    const Product &sold = legs[soldLeg].product, &bought = legs[boughtLeg].product;
    if (!Covers(bought, sold))
        return 0;
    const Price gap = sold.kind == ProductKind::Call ? bought.strike - sold.strike : sold.strike - bought.strike;
    const Price need = (std::max<Price>(gap, 0) + prices[boughtLeg] - prices[soldLeg]) * sold.multiplier;
    return std::max<Price>(ties[0] + ties[1] - std::max<Price>(need, 0), 0);
}

}  // namespace Broker
