// The report bar, with orders and fills side by side, on a day of 10,000 orders.
#define DOCTEST_CONFIG_IMPLEMENT  // CTradingClient, written for tests, needs doctest's REQUIRE

#include "bench/support/Measures.h"
#include "modules/trade/logic/StockMgr2.h"
#include "simulator/host/BrokerHost.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/support/folder/FreshDataFolder.h"
#include "tests/trading/TradingClient.h"
#include "trade/reports/TradeReportPane.h"

#include <doctest/doctest.h>

namespace {

constexpr int ordersOfTheDay = 10'000;

// Lets doctest's assertions run outside a test case. It must be the first base of Day, so that it
// is in place when the constructors of the other bases run.
struct Checks : doctest::Context {
    Checks() { setAsDefaultForAssertsOutOfTestCases(); }
};

// A trading client whose day already holds all the waiting orders. The order of the bases matters:
// the client's constructor takes the path of the folder, which must exist by then.
struct Day : Checks, CFreshDataFolder, CTradingClient {
    Day()
        : CTradingClient(GetPath())
    {
        // Buys at the lowest price of the day, so the orders stay in the book and the report has a
        // steady number of rows.
        Broker::OrderRequest waiting = Request(NyT_PT::LimitDown);
        waiting.tradeType = Broker::TradeType::OddInSession;
        waiting.quantity = 1;
        broker.Place(key, std::vector(ordersOfTheDay, waiting));
        (void)PumpUntil([&] {
            return NyTPGet_QueryAll(service, {AccountKind::Securities, stocks}).size() == ordersOfTheDay;
        });
        // Handles the messages that are still queued from placing the orders, so that they do not
        // fall into a measurement.
        PumpMessages();
    }

    static Broker::OrderRequest Request(int priceType)
    {
        return {.account = stocks,
                .product = "2317",
                .side = Broker::Side::Buy,
                .price = Broker::ToPrice(PriceOf("2317.TW", priceType)),
                .quantity = 1000};
    }

    // Returns once the orders have their rows and are painted. The pane is a child of `host`, so
    // callers declare it after the Day, and it is destroyed first.
    std::unique_ptr<CTradeReportPane> Open()
    {
        auto pane = std::make_unique<CTradeReportPane>(settings);
        pane->Create(&host);
        pane->MoveWindow(host.GetClientRect());
        pane->ShowWindow(SW_SHOW);
        pane->UpdateWindow();
        (void)PumpUntil([&] { return pane->GetReport(ReportSide::Orders).GetRowCount() >= ordersOfTheDay; });
        // The first paint may have come before the rows did, so the filled report is painted here,
        // within the time that OpenTheReport measures.
        pane->UpdateWindow();
        return pane;
    }

    // Buys and sells in turn, so that the account does not run out of money.
    void Trade()
    {
        // The count is raised first, so trade 1 buys, trade 2 sells. Buying at the upper limit and
        // selling at the lower one accepts any price of the day.
        const bool buys = ++trades % 2 == 1;
        Broker::OrderRequest request = buys ? buy : sell;
        request.side = buys ? Broker::Side::Buy : Broker::Side::Sell;
        broker.Place(key, std::vector{request});
    }

    Broker::CBroker& broker = services->Trading().Core();
    // Needs `broker`, so it must be declared after it.
    const std::string key = *broker.LogIn("demo");
    const Broker::OrderRequest buy = Request(NyT_PT::LimitUp), sell = Request(NyT_PT::LimitDown);
    int trades = 0;
    CTestWindow host{{1600, 600}};
    CTradeReportModeData settings{ReportLayout::Horizontal};
};

void OpenTheReport(benchmark::State& state)
{
    Day day;
    for (auto _ : state) {
        const auto start = Clock::now();
        const auto pane = day.Open();
        // The time is taken before the pane is destroyed at the end of the round, so closing is
        // not measured. The library expects seconds.
        state.SetIterationTime(MillisecondsSince(start) / 1000);
    }
}

void TakeANotice(benchmark::State& state)
{
    Day day;
    const auto pane = day.Open();
    // The pane no longer gets notices by itself. Otherwise it would handle this one during the
    // wait, before the clock starts.
    TradeHub()->RemoveNotifyWnd(pane->GetSafeHwnd());
    for (auto _ : state) {
        // Without this, the wait would end at once with the notice of an earlier round.
        day.notices.clear();
        day.Trade();
        (void)PumpUntil([&] { return !day.notices.empty(); });
        const auto start = Clock::now();
        pane->SendMessage(WM_TRADE_NOTICE, day.notices[0].kind, ToParam(&day.notices[0]));
        state.SetIterationTime(MillisecondsSince(start) / 1000);
    }
}

// Measures how long the report pane takes to handle a notice about 1,000 orders. One row has the focus, and must keep
// it.
void TakeNewsOfManyOrders(benchmark::State& state)
{
    Day day;
    const auto pane = day.Open();
    CAuthMatchReportCtrl& orders = pane->GetReport(ReportSide::Orders);
    orders.SetFocusedRow(orders.GetRow(0));
    TradeNotice news{TradeNotice::Several, day.service->GetConfig().tsid, Day::stocks, AccountKind::Securities};
    for (const auto& order : NyTPGet_QueryAll(day.service, {AccountKind::Securities, Day::stocks}))
        news.list.push_back({.key = order.key});
    // Keeps the first 1,000 of the 10,000 keys. The list is built once, outside the measured loop.
    news.list.resize(1000);
    for (auto _ : state)
        pane->SendMessage(WM_TRADE_NOTICE, news.kind, ToParam(&news));
}

// Measures the time from when the broker takes the order until its row is painted.
void ShowAFill(benchmark::State& state)
{
    Day day;
    const auto pane = day.Open();
    CAuthMatchReportCtrl& fills = pane->GetReport(ReportSide::Fills);
    for (auto _ : state) {
        // Fills add up over the rounds, so each round compares with its own starting count.
        const int before = fills.GetRowCount();
        day.Trade();
        if (!PumpUntil([&] { return fills.GetRowCount() > before; }))
            return state.SkipWithError("no fill");
        pane->UpdateWindow();
    }
}

void HundredFillsASecond(benchmark::State& state)
{
    Day day;
    const auto pane = day.Open();
    // `Trade` runs on the thread that ReportWaits starts, while this thread handles the messages.
    // In 3 seconds at 10 ms each, that makes about 300 orders.
    for (auto _ : state)
        ReportWaits(state, [&] { day.Trade(); });
    state.counters["fills"] = pane->GetReport(ReportSide::Fills).GetRowCount();
}

BENCHMARK(OpenTheReport)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(5);
BENCHMARK(TakeANotice)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(50);
BENCHMARK(TakeNewsOfManyOrders)->Unit(benchmark::kMillisecond)->Iterations(5);
// Real time is used because the wait for the broker would hardly show in this thread's processor
// time.
BENCHMARK(ShowAFill)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(50);
BENCHMARK(HundredFillsASecond)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(1);

}  // namespace
