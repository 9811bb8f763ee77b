#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderPrompts.h"
#include "platform/windows/MessageLoop.h"
#include "tests/client/TestClient.h"
#include "tests/support/folder/FreshDataFolder.h"
#include "trade/bucket/BucketTabItem.h"
#include "trade/frame/TradeCodeMaps.h"
#include "trade/frame/TradeDesk.h"
#include "trade/orderentry/ViewTradeM.h"

#include <benchmark/benchmark.h>

namespace {

using Clock = std::chrono::steady_clock;

struct AlwaysYes : IOrderPrompts {
    void Confirm(const OrderArray&, OrderAction, CWnd*, std::stop_token, const std::function<void()>& send) override
    {
        send();
    }
    void ShowProblem(cstr, CWnd*) override {}
};

// CPulse: measures the longest time in which the program handled no message, and so did not react to the user.
struct CPulse : CWnd {
    CPulse()
    {
        CreateMessageWindow();
        SetTimer(1, 5);
    }

    void Beat() { longest = std::max(longest, Clock::now() - std::exchange(last, Clock::now())); }

    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override
    {
        Beat();
        return CWnd::WindowProc(message, wParam, lParam);
    }

    Clock::time_point last = Clock::now();
    Clock::duration longest{};
};

// Measures the time from the click that sends a full list of orders until the last row has left it. The aim: below 2 s,
// while the window still reacts.
void SendFullGrid(benchmark::State& state)
{
    const CFreshDataFolder folder;
    const CTestClient client;
    DealMgr()->SetPrompts(std::make_shared<AlwaysYes>());
    auto& view = dynamic_cast<CViewTradeM&>(
        *client.Frame().GetTradeDesk()->OpenTradeView(GroupKind::Securities, TradeViewKind::OrderBucket));
    COrder order{.tradeType = NyT_TT::OddInSession,
                 .bs = NyT_BS::Buy,
                 .priceType = NyT_PT::LimitDown,
                 .vol = 1,
                 .prodId = "2317.TW"};
    for (auto _ : state) {
        OrderArray orders;
        std::fill_n(std::back_inserter(orders), CBucketTabItem::mostOrders, &order);
        view.AddOrderRows(orders);
        RunLoopUntil([] { return false; }, std::chrono::milliseconds(300));  // the first painting is not measured
        CPulse pulse;
        const Clock::time_point start = Clock::now();
        if (!view.SendCheckedOrders() || !view.GetRows().empty())
            state.SkipWithError("not all rows were accepted");
        pulse.Beat();
        state.SetIterationTime(std::chrono::duration<double>(Clock::now() - start).count());
        state.counters["longest_stall_ms"] = std::chrono::duration<double, std::milli>(pulse.longest).count();
    }
}
BENCHMARK(SendFullGrid)->Iterations(1)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
