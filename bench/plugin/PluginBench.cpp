// The plug-in and the embedded broker. The journal lies in the temporary folder: with TMPDIR=/dev/shm the time of
// orders is measured without the disk.
#include "platform/core/Encoding.h"
#include "simulator/host/BrokerHost.h"
#include "simulator/host/EmbeddedServices.h"
#include "simulator/pages/PageServer.h"
#include "tests/plugin/PluginCaller.h"
#include "tests/plugin/ScriptedServer.h"
#include "tests/support/folder/FreshDataFolder.h"

#include <benchmark/benchmark.h>

using namespace Ts;

namespace {

constexpr int orderCommand = 1, ordersQuery = 3;

// Measures the time from sending an order to its answer. The argument is the number of queries that are waiting
// meanwhile.
void OrderOverLoopback(benchmark::State& state)
{
    const CFreshDataFolder folder;
    const auto services = CEmbeddedServices::Start({folder.GetPath(), "Speed = 0\nDo = delay query 25000"});
    const CString account = Broker::accountTerms[0].id;
    const CPluginCaller caller(services->Pages()->BaseUrl(),
                               {account, "demo", *services->Trading().Core().LogIn("demo"), "demo1234"});
    // The broker refuses orders with another time than the one that he has told at the login.
    const CTime now = services->Context().clock.Now();
    services->Pages()->ExpectClock(now);
    caller.plugin.SetTimeOffset(static_cast<int>(CTime::GetCurrentTime() - now));

    std::vector<std::jthread> queries;
    while (std::ssize(queries) < state.range(0))
        queries.emplace_back([&](std::stop_token stop) { caller.Ask(Market::Securities, ordersQuery, {{""}}, stop); });

    std::vector<double> times;
    for (auto _ : state) {
        const Row oneShare{account, "7", "0", "1", "2317", "1", "2", "", "0", std::to_string(times.size())};
        const auto start = std::chrono::steady_clock::now();
        if (caller.Ask(Market::Securities, orderCommand, {oneShare}).holder.DeliveryOf(0) != Delivery::Accepted)
            state.SkipWithError("not accepted");
        times.push_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    }
    std::ranges::sort(times);
    state.counters["median_ms"] = times[times.size() / 2];
}
BENCHMARK(OrderOverLoopback)->Arg(0)->Arg(200)->Iterations(300)->UseRealTime()->Unit(benchmark::kMillisecond);

// Measures the time of a query whose answer has 10,000 orders, from sending it until the result XML and the records are
// made.
void TenThousandOrderRows(benchmark::State& state)
{
    std::string rows;
    for (int i = 0; i < 10'000; ++i) {
        rows += fmt::format(
            "<Row TDate='20250303' TT='0' StockID='2330' BS='B' OT='0' PriceType='0' Price='940' Qoriginal='2000' "
            "OrderNo='A{0:04}' IsPreOrder='N' Qmatched='1000' Qnext='2000' Qcurrent='2000' CanCancel='Y' CanModify='Y' "
            "CanHigh='Y' CreateTime='20250303 100000' UpdateTime='20250303 100001' ConfirmTime='20250303 100000' "
            "State='50' "
            "StateMsg='部分成交' Code='0' OID='{0:08}' AID='SIM0-0000001' Source='5' CID='{0:016}' AvgPrice='940' "
            "Amt='940000' Cond='R' Closed='N'/>",
            i);
    }
    const CFreshDataFolder folder;
    CScriptedServer server;
    server.Say(CScriptedServer::Http(ToBig5Xml("<Result><Data>" + rows + "</Data></Result>")));
    const CPluginCaller caller(server.Url(), {});

    for (Reply reply; auto _ : state) {
        reply = caller.Ask(Market::Securities, ordersQuery, {{""}});
        state.PauseTiming();
        if (std::exchange(reply, {}).holder.records.size() != 10'000)
            state.SkipWithError("rows are missing");
        state.ResumeTiming();
    }
}
BENCHMARK(TenThousandOrderRows)->Iterations(20)->Unit(benchmark::kMillisecond);

}  // namespace
