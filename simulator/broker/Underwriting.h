// New shares. Each week one listed company offers some at a discount; an account may subscribe to one lot,
// and is allotted it on the first trading day of the next week.
#pragma once

#include "simulator/broker/Office.h"

namespace Broker {

struct Offer {
    Product product;
    Price price = 0;  // price of a new share for those who subscribe today
    int firstDate = 0, lastDate = 0, allotDate = 0;
};

std::optional<Offer> OfferOn(const IExchange& exchange, int tradeDate);

// Reserves the price and takes the fee at once. The answer carries the subscription's id in place of an OID. A request
// whose CID was used before gets its first answer again.
Answer Subscribe(const Office& office, const SubscriptionRequest& request);

// Cancels a subscription before its allotment, and pays back the fee.
Answer CancelSubscription(const Office& office, const std::string& account, int id);

void AllotSubscriptions(const Office& office, const std::string& account, int newTradeDate);

}  // namespace Broker
