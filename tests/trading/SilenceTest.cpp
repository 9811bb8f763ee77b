// Orders and queries whose answer does not come.
#include "simulator/host/EmbeddedServices.h"
#include "simulator/host/LoginHost.h"
#include "tests/trading/Trading.h"

using namespace std::chrono_literals;

namespace {

// A client whose line gives up after 50 ms, so that a missing answer is noticed quickly.
struct Impatient : Trading {
    Impatient() { services->Login().Line().SetTimeOut(50ms); }

    // Waits for the first result told after Send has returned; a test that needs a second one must
    // count for itself.
    COrder LateResult()
    {
        REQUIRE(PumpUntil([&] { return !lateResults.orders.empty(); }));
        return lateResults.orders.at(0);
    }
};

}  // namespace

TEST_CASE_FIXTURE(Impatient, "on a silent line an order stays unknown and locked, and a query fails")
{
    COrder order = FarBelow();
    Do("line silent");
    CHECK(!Send(order));
    CHECK(order.sendState == SendState::Unknown);
    // Neither accepted nor refused: without an answer the status stays unset.
    CHECK(order.status == 0);

    COrder late = LateResult();
    CHECK(late.sendState == SendState::Unknown);
    CHECK(late.status == 0);
    CHECK(failures.orders.size() == 1);
    CHECK(Ask(NyTPRequest_QueryAll(service))->GetResultCode() != 0);

    Do("line on");
    // The order is still locked, so this does not place it. The client learns instead that the
    // broker does not have it, and the books stay empty.
    CHECK(!Send(late));
    REQUIRE(PumpUntil([&] { return lateResults.orders.size() == 2; }));
    CHECK(lateResults.orders.at(1).sendState == SendState::Missing);
    CHECK(Books()["orders"].empty());
}

TEST_CASE_FIXTURE(Impatient, "an order whose answer comes after the time-out is found, and is there once")
{
    COrder order = FarBelow();
    // The delay is far longer than the time-out, so Send returns without the answer.
    Do("delay order 60000");
    CHECK(!Send(order));
    CHECK(order.sendState == SendState::Unknown);
    CHECK(LateResult().status == OrderStatus::Accepted);
    CHECK(Books()["orders"].size() == 1);
}

TEST_CASE_FIXTURE(Impatient, "a cancel on a silent line is not called done")
{
    COrder order = FarBelow();
    REQUIRE(Send(order));
    Do("line silent");
    CHECK(!Send(order, AUTH_OPTION::Cancel));
    CHECK(order.status == 0);
    CHECK(failures.orders.size() == 1);
    Do("line on");
    // Nothing reached the broker, so the order must still be at work there.
    CHECK(Orders().at(0).state == OrderState::Working);
}
