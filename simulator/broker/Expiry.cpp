/*
 * Turns expired futures and options into Settled events, and fills in last trading dates where an
 * event has none. SettleExpired goes through the positions of one account; for each contract to
 * settle it first ends the waiting orders, then records the event that CLedger::Settle books.
 */
#include "simulator/broker/Expiry.h"

namespace Broker {
namespace {

// Cancels the open orders for an expired contract, because they may reserve a part of the position that has to be
// settled.
void CancelOrdersFor(const Office& office, const std::string& code)
{
    const CLedger::WaitingOrders& waiting = office.ledger.Waiting();
    // Each lapse takes an order out of this set, and the last one removes the entry of the code,
    // so the first order is looked up anew instead of iterating.
    while (waiting.contains(code))
        office.LetLapse(*office.ledger.FindOrder(*waiting.at(code).begin()), LapseText::ContractExpired);
}

}  // namespace

void SettleExpired(const Office& office, const std::string& account, int tradeDate)
{
    for (const auto& [key, position] : office.ledger.FindAccount(account)->positions) {
        const Product& contract = position.product;
        if (position.quantity == 0 || !contract.ExpiresBefore(tradeDate))
            continue;
        const std::optional<Price> index = office.exchange.IndexCloseOn(contract.lastTradingDate);
        if (!index)
            continue;
        CancelOrdersFor(office, contract.code);

        Event event(Event::Kind::Settled, account);
        // The leg names the closing side, so a bought position is settled by a sell.
        event.legs[0] = {contract, Opposite(key.side)};
        event.quantity = position.quantity;
        event.price = contract.FinalPrice(*index);
        std::tie(event.fee, event.tax) = office.tariff.SettlementCharges(contract, *index, position.quantity);
        office.record(std::move(event));
    }
}

Event WithLastTradingDates(Event event, const IExchange& exchange)
{
    for (Leg& leg : event.legs) {
        if (Product& product = leg.product; !product.IsSecurity() && product.lastTradingDate == 0)
            product.lastTradingDate = exchange.LastTradingDateOf(product.code, event.when.date);
    }
    return event;
}

}  // namespace Broker
