#pragma once

#include "simulator/broker/Order.h"

namespace Broker {

constexpr Rate ownShareOfMarginPurchase = 40 * ratePerPercent;
constexpr Rate depositOfShortSale = 90 * ratePerPercent;

// Fees, taxes and margins.
struct Tariff {
    Rate feeRate = 142'500;
    Money feeMin = 20;  // minimum for an order of securities, or for a contract of futures and options
    Rate taxRate = 300'000;
    Rate dayTradeTaxRate = 150'000;
    Rate fundTaxRate = 100'000;  // tax rate of funds and warrants
    Rate futuresTaxRate = 2'000;
    Rate optionTaxRate = 100'000;  // charged on the option's premium
    Rate foreignFeeRate = 250'000;
    Money foreignFeeMin = 15'00;
    Rate hongKongStampRate = 100'000;  // stamp duty in Hong Kong, for purchases and sales
    Money marginFuture = 184'000;
    Money marginMini = 46'000;
    Money marginOptionA = 46'000;
    Money marginOptionB = 23'000;

    // The fee for all that one order has traded.
    Money Fee(const Product& product, Money amount, Quantity quantity) const;

    // The tax on a fill. `dayTraded`: the part of its quantity that was bought and sold on the same day.
    Money Tax(const Leg& leg, Price price, Quantity quantity, Quantity dayTraded) const;

    // Fee and tax when an expired contract is settled and the index closed at `index`. An option that ends worthless
    // pays nothing.
    std::pair<Money, Money> SettlementCharges(const Product& contract, Price index, Quantity quantity) const;

    // The customer's own money that each share or contract ties up when it is bought or sold at this price.
    Price TiePerUnit(const Leg& leg, Price price, Price underlying) const;
};

// True when the bought option limits what the sold one can lose.
bool Covers(const Product& bought, const Product& sold);

// How much less money two contracts tie up when they are opened together. `ties`: what each ties up alone.
Price ReliefOfPair(const std::array<Leg, 2>& legs, const std::array<Price, 2>& prices,
                   const std::array<Price, 2>& ties);

}  // namespace Broker
