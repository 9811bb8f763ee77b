// The monitor pane in real time: 2,000 symbols with 20,000 trades a second in all.

#include "bench/support/Measures.h"
#include "panes/monitor/DUZPaneWnd.h"
#include "platform/testing/WindowTesting.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/TestClient.h"
#include "tests/support/folder/FreshDataFolder.h"

#include <fstream>

namespace {

using namespace std::chrono_literals;

constexpr int SECONDS = 10;

// BusyMarket: sets the market to 20,000 trades a second. The client reads these settings when it starts, so this object
// must be made first.
struct BusyMarket {
    BusyMarket()
    {
        std::filesystem::create_directories(DataFolder() / "embedded");
        std::ofstream(DataFolder() / "embedded" / "embedded.ini") << "Symbols = 2000\nTradesPerSecond = 20000\n";
    }
};

struct Desk {
    CFreshDataFolder folder;
    BusyMarket market;
    CTestClient client;
};

DUZPaneWnd* FindMonitor(const CWnd& parent)
{
    for (const HWND handle : parent.GetChildren()) {
        CWnd& child = *CWnd::FromHandle(handle);
        auto* pane = dynamic_cast<DUZPaneWnd*>(&child);
        const bool showsTrades = pane && pane->IsWindowVisible()
                                 && pane->GetSettings<DUZModeData>().m_uiType == DUZModeData::Matches
                                 && pane->GetSettings<DUZModeData>().m_matchForm == DUZModeData::Grids;
        if (DUZPaneWnd* found = showsTrades ? pane : FindMonitor(child))
            return found;
    }
    return nullptr;
}

// Measures how busy this thread is, and the gaps between two paints. The aims: less than half a core, and no gap above
// 50 ms.
void Watch(benchmark::State& state)
{
    const Desk desk;
    desk.client.Frame().ExecuteCommandString("page://[PELM.RCFILE]\\即時監控", 0);
    PumpMessages();
    DUZPaneWnd* const pane = FindMonitor(desk.client.Frame());
    if (!pane)
        return state.SkipWithError("the page has no monitor");
    DUZModeData settings = pane->GetSettings<DUZModeData>();
    settings.m_listID = CListID(ListType::AllSymbols, "");
    settings.m_gridCount = 3;
    pane->ApplyModeData(&settings);

    std::vector<double> gaps;
    std::optional<Clock::time_point> lastPaint;
    const CMessageObserver paints(WM_PAINT, [&](const MSG& message) {
        if (message.hwnd != pane->m_hWnd)
            return;
        if (const auto before = std::exchange(lastPaint, Clock::now()))
            gaps.push_back(MillisecondsSince(*before));
        pane->InvalidateRect(CRect(0, 0, 1, 1));
    });
    pane->Invalidate();
    CEmbeddedServices& services = *CEmbeddedServices::Shared();
    ReportLoad(state, [&] {
        for (auto _ : state) {
            services.Do("speed 1");
            services.Do("run");
            for (const auto end = Clock::now() + SECONDS * 1s; Clock::now() < end;)
                RunLoopUntil([] { return false; }, 50ms);
            services.Do("pause");
        }
    });
    Report(state, "paint_gap", gaps);
    KeepPicture(desk.client.Frame(), "bench-monitor");
}
BENCHMARK(Watch)->Unit(benchmark::kSecond)->Iterations(1);

}  // namespace
