#include "app/commands/FrameCommands.h"
#include "platform/dialogs/DialogIds.h"
#include "services/Session.h"
#include "tests/client/TestClient.h"
#include "tests/support/folder/FreshDataFolder.h"

#include <benchmark/benchmark.h>

namespace {

// Measures one step while the user drags the window's corner: layout and painting. The aim: 30 frames a second (33 ms).
void Resize(benchmark::State& state)
{
    const CFreshDataFolder folder;
    const CTestClient client;
    for (int step = 0; auto _ : state) {
        const int change = ++step % 50 * 4;
        client.Frame().MoveWindow(0, 0, 1600 - change, 900 - change);
        PumpMessages();
        client.Frame().UpdateWindow();
    }
}
BENCHMARK(Resize)->Iterations(100)->Unit(benchmark::kMillisecond);

void SwitchWorkspace(benchmark::State& state)
{
    const CFreshDataFolder folder;
    const CTestClient client;
    for (int step = 0; auto _ : state) {
        client.Command(FrameCommand::FirstWorkspace + ++step % 2);
        client.Frame().UpdateWindow();
    }
}
BENCHMARK(SwitchWorkspace)->Iterations(100)->Unit(benchmark::kMillisecond);

// Measures the time from Enter in the brokerage login until the accounts are there and the order bar can send. The aim:
// below 1 s.
void TradeLogin(benchmark::State& state)
{
    const CFreshDataFolder folder;
    const CTestClient client;
    for (auto _ : state) {
        state.PauseTiming();
        Logout();
        PumpMessages();
        WhenModal([&](CWnd& login) {
            state.ResumeTiming();
            login.PostMessage(WM_COMMAND, IDOK);
        });
        LoginOrLogout();
        if (!PumpUntil(IsSessionLive))
            state.SkipWithError("no login");
    }
}
BENCHMARK(TradeLogin)->Iterations(10)->UseRealTime()->Unit(benchmark::kMillisecond);

}  // namespace
