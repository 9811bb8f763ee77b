// The whole client, with the trade book open at the holdings, while orders are filled and reported.
#include "app/commands/TradeCommands.h"
#include "bench/support/Measures.h"
#include "modules/trade/logic/OrderUtil.h"
#include "simulator/host/BrokerHost.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/TestClient.h"
#include "tests/support/folder/FreshDataFolder.h"
#include "trade/messages/ActReportWnd.h"
#include "trade/messages/ReportOptions.h"

namespace {

struct Day : CFreshDataFolder, CTestClient {
    Day() { Command(TradeCommand::OpenBook); }

    static Broker::OrderRequest Request(Broker::Side side, int priceType)
    {
        const double price = COrderUtil::GetExpectedPrice({.priceType = priceType, .prodId = "2317.TW"});
        return {.account = "SIM0-0000001",
                .product = "2317",
                .side = side,
                .price = Broker::ToPrice(price),
                .quantity = 1000};
    }

    // Buys and sells in turn, so that the account does not run out of money.
    void Trade() { broker.Place(key, std::vector{++trades % 2 == 1 ? buy : sell}); }

    Broker::CBroker& broker = CEmbeddedServices::Shared()->Trading().Core();
    const std::string key = *broker.LogIn("demo");
    const Broker::OrderRequest buy = Request(Broker::Side::Buy, NyT_PT::LimitUp);
    const Broker::OrderRequest sell = Request(Broker::Side::Sell, NyT_PT::LimitDown);
    int trades = 0;
};

// Measures the time from when the broker takes an order until the pop-up about its fill is painted. The aim: below 50
// ms.
void TellAFill(benchmark::State& state)
{
    Day day;
    CActPopups& popups = CActReportWnd::Get()->GetPopups();
    for (auto _ : state) {
        popups.CloseAll();
        day.Trade();
        if (!PumpUntil([&] { return popups.GetShown().size() == 2; }))
            return state.SkipWithError("no fill");
        popups.GetShown().back()->UpdateWindow();
    }
}

// Measures how long a key press would have to wait during a hundred fills a second. The argument: 0 reports them in
// pop-ups, 1 in the message centre. The aim: below 50 ms.
void HundredFillsASecond(benchmark::State& state)
{
    Day day;
    ReportOptions{.usesCentre = state.range(0) == 1}.Store();
    for (auto _ : state)
        ReportWaits(state, [&] { day.Trade(); });
}

BENCHMARK(TellAFill)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(30);
BENCHMARK(HundredFillsASecond)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(1);

}  // namespace
