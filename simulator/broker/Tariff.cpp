#include "simulator/broker/Tariff.h"

#include <algorithm>

namespace Broker {
namespace {

// The premium received stays with the broker as well; it is settled when the position is closed.
Price OptionSellerMargin(const Tariff& tariff, const Product& option, Price underlying)
{
    const Price distance = option.kind == ProductKind::Call ? option.strike - underlying : underlying - option.strike;
    const Price outOfTheMoney = underlying > 0 ? std::max<Price>(distance, 0) * option.multiplier : 0;
    return std::max(tariff.marginOptionA * priceScale - outOfTheMoney, tariff.marginOptionB * priceScale);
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
        return AtRate(AmountOf(price * leg.product.multiplier, quantity), futuresTaxRate);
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

}  // namespace Broker
