// A plan is an order that the broker keeps, and releases as ordinary orders when its trigger says so.
#pragma once

#include "simulator/broker/Order.h"

namespace Broker {

// The client lists conditional and sliced orders apart. Sliced orders wait for no price.
enum class PlanKind { Conditional = 0, Sliced = 1 };
enum class Reach { AtOrAbove = 0, AtOrBelow = 1 };

// Trigger: when a plan releases its orders. A value of 0 sets no condition.
struct Trigger {
    // First and last day on which the plan may place orders. 0: the trade date of an order that is sent now.
    int firstDate = 0, lastDate = 0;
    int time = 0;  // time of day (hhmmss) from which on the trigger can fire
    Reach reach = Reach::AtOrAbove;
    Price price = 0;      // price that a trade of the first leg must reach
    Quantity volume = 0;  // least volume of the trade that reaches `price`
    Quantity slice = 0;   // how much a sliced order buys or sells at a time
    int pauseSecs = 0;    // pause between two slices

    bool operator==(const Trigger&) const = default;
};

struct PlanRequest {
    PlanKind kind = PlanKind::Conditional;
    OrderRequest order;
    Trigger trigger;
};

enum class PlanState { Waiting, Releasing, Released, Cancelled, Failed };

struct Plan : PlanRequest {
    int id = 0;
    int tradeDate = 0;
    PlanState state = PlanState::Waiting;
    std::array<Leg, 2> legs;
    Quantity released = 0;
    Moment created, updated;
    Moment firstRelease, lastRelease;  // when the plan placed its first and its latest order; date 0: none yet
    int code = 0;                      // why the plan, or one of its orders, was refused
    std::string codeText;

    bool IsOpen() const { return state == PlanState::Waiting || state == PlanState::Releasing; }
    Quantity Unreleased() const { return order.quantity - released; }
};

}  // namespace Broker
