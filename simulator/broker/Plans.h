// Takes, releases and ends plans. A plan reserves no money: cover is checked for each order that it releases, and the
// first refusal ends the plan.
#pragma once

#include "simulator/broker/Office.h"

namespace Broker {

// Stores a plan, if its terms are valid. The answer has the plan's id in place of an OID. A request whose CID was used
// before gets its first answer again.
Answer SetPlan(const Office& office, const PlanRequest& request);
Answer CancelPlan(const Office& office, const std::string& account, PlanKind kind, int id);

// Releases a waiting conditional order at once, whatever its trigger says. Returns the broker's answer to the order
// that this places.
Answer ExecutePlan(const Office& office, const std::string& account, int id);

// Places the orders of plans that are due, for one product or for all. The caller has to match them.
void ReleasePlans(const Office& office, const std::optional<std::string>& onlyCode = {});

// Cancels the plans whose last day is over.
void ExpirePlans(const Office& office, const std::string& account, int newTradeDate);

}  // namespace Broker
