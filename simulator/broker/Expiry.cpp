#include "simulator/broker/Expiry.h"

namespace Broker {
namespace {

Price FinalPriceOf(const Product& contract, Price index)
{
    if (contract.IsFuture())
        return index;
    return std::max<Price>(contract.kind == ProductKind::Call ? index - contract.strike : contract.strike - index, 0);
}

// They may hold a part of the position.
void CancelOrdersFor(const Office& office, const std::string& code)
{
    const CLedger::WaitingOrders& waiting = office.ledger.Waiting();
    while (waiting.contains(code)) {
        const Order& order = *office.ledger.FindOrder(*waiting.at(code).begin());
        office.record(Event(Event::Kind::Cancelled, order.request.account, order.oid));
    }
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
        event.legs[0] = {contract, Opposite(key.side)};
        event.quantity = position.quantity;
        event.price = FinalPriceOf(contract, *index);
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
