#include "modules/trade/logic/OrderUtil.h"
#include "tests/client/TestClient.h"
#include "tests/support/folder/FreshDataFolder.h"
#include "trade/frame/SendOrders.h"
#include "trade/frame/TradeDesk.h"

#include <benchmark/benchmark.h>

namespace {

using Clock = std::chrono::steady_clock;

double SecondsSince(Clock::time_point start)
{
    return std::chrono::duration<double>(Clock::now() - start).count();
}

// Measures the time from Enter in the first login until the order bar can send. The aim: below 1 s.
void LoginToOrderBar(benchmark::State& state)
{
    for (auto _ : state) {
        const CFreshDataFolder folder;
        Clock::time_point entered;
        const CMessageHook loginEnds([&](MSG& message) {
            if (message.message == WM_COMMAND && message.wParam == IDOK && entered == Clock::time_point())
                entered = Clock::now();
            return false;
        });
        const CTestClient client;
        const CTradeBar& bar = *client.Frame().GetTradeDesk()->GetPaneManager().GetOrderBar();
        if (!bar.GetActiveTradeDlgDealHelper()->CanDeal())
            state.SkipWithError("the order bar is not live");
        state.SetIterationTime(SecondsSince(entered));
    }
}
BENCHMARK(LoginToOrderBar)->Iterations(5)->UseManualTime()->Unit(benchmark::kMillisecond);

// Measures the time from sending an order, without a confirmation, to the broker's answer, which comes once the order
// is in his journal. The aim: a median below 5 ms.
void SendToJournal(benchmark::State& state)
{
    const CFreshDataFolder folder;
    const CTestClient client;
    GetOrderEntry()->PlaceSideOrder(
        "2330.TW", NyT_BS::Buy, COrderUtil::GetExpectedPrice({.priceType = NyT_PT::LimitDown, .prodId = "2330.TW"}));
    COrder entered =
        client.Frame().GetTradeDesk()->GetPaneManager().GetOrderBar()->GetActiveTradeDlgInterface()->GetOrder();
    entered.tradeType = NyT_TT::OddInSession;  // buys a single share each time, so that the account's money lasts
    entered.vol = 1;
    std::vector<double> times;
    for (auto _ : state) {
        COrder order = entered;
        const Clock::time_point start = Clock::now();
        if (SendTradeOrders(
                *COrderGate::Admit(client.Frame(), {&order}, AUTH_OPTION::New, {}, COrderGate::Asks::InDoubt), nullptr)
                .accepted
            != 1)
            state.SkipWithError("the order was not accepted");
        state.SetIterationTime(times.emplace_back(SecondsSince(start)));
        PumpMessages();
    }
    std::ranges::sort(times);
    state.counters["median_ms"] = times[times.size() / 2] * 1000;
}
BENCHMARK(SendToJournal)->Iterations(101)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
