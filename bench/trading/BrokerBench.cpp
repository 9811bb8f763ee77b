/*
 * Times a broker that runs inside the benchmark's own process: once for the answer to a new order,
 * once for a tick, with a chosen number of orders already waiting. Both benchmarks build a Desk
 * outside the timed loop, so starting the services, logging in and placing the waiting orders do
 * not count.
 */
#include "simulator/host/BrokerHost.h"
#include "simulator/host/EmbeddedServices.h"

#include <benchmark/benchmark.h>
#include <unistd.h>

using namespace Broker;

namespace {

// Desk: a broker on a paused market. Its journal lies in the temporary folder.
struct Desk {
    explicit Desk(std::int64_t waitingOrders)
    {
        const Quote quote = services->Market().GetQuote(services->Market().Find("2317.TW"), Lot::Board);
        // A buy at the day's lowest price is the hardest to fill, so the orders go on waiting.
        order.price = ToPrice(quote.limitDown / 100.0);
        broker.Place(key, std::vector(waitingOrders, order));
    }

    ~Desk()
    {
        // The services go first, since they keep their journal in the folder that is removed next.
        services.reset();
        std::filesystem::remove_all(folder);
    }

    // The order of these members matters: the services need the folder, the broker the services,
    // the key the broker.
    const Path folder = std::filesystem::temp_directory_path() / fmt::format("bench-trading-{}", getpid());
    std::shared_ptr<CEmbeddedServices> services = CEmbeddedServices::Start({folder, "Speed = 0"});
    CBroker& broker = services->Trading().Core();
    const std::string key = *broker.LogIn("demo");
    OrderRequest order{.account = accountTerms[0].id,
                       .tradeType = TradeType::OddInSession,
                       .product = "2317",
                       .side = Side::Buy,
                       .quantity = 1};
};

// Measures the time from placing an order to the answer, including the write to the disk.
void PlaceAnOrder(benchmark::State& state)
{
    Desk desk(state.range(0));
    for (auto _ : state) {
        if (desk.broker.Place(desk.key, {&desk.order, 1}).value().at(0).code != 0)
            state.SkipWithError("refused");
    }
}
// The number of passes is fixed because each one places another order and so adds to the load.
BENCHMARK(PlaceAnOrder)->Arg(0)->Arg(1000)->Iterations(100)->UseRealTime()->Unit(benchmark::kMicrosecond);

void TickWithWaitingOrders(benchmark::State& state)
{
    Desk desk(state.range(0));
    for (auto _ : state)
        desk.broker.OnTick(desk.order.product);
}
BENCHMARK(TickWithWaitingOrders)->Arg(10)->Arg(1000)->Unit(benchmark::kMicrosecond);

}  // namespace
