// An option table that fills the screen with all computed columns, at 5,000 trades a second.

#include "bench/support/Measures.h"
#include "market/testing/TestMarket.h"
#include "modules/quotes/Connection.h"
#include "panekit/framework/testing/TestPage.h"
#include "trade/options/OptionPaneWnd.h"

namespace {

using namespace std::chrono_literals;

constexpr auto RUN_TIME = 10s;

struct Desk {
    CTestMarket market{"Clock = 20240612-100000\nTradesPerSecond = 5000"};
    CTestPage page{{3400, 1100}};
    COptionPaneWnd& pane = dynamic_cast<COptionPaneWnd&>(*page.AddPane({PaneMode::Option}).GetActivePaneWnd());

    Desk()
    {
        using namespace Field;
        COptionModeData settings = pane.Settings();
        settings.m_titleID = {Bid,   Ask,  Last, TheoreticalPrice,      ImpliedVolatility, Delta, Gamma,
                              Theta, Vega, Rho,  Field::IntrinsicValue, TimeValue};
        settings.m_showArbitrage = true;
        settings.m_cycleMode = false;
        pane.ApplyModeData(&settings);
        PumpMessages();
    }
};

// Measures how busy the windows' thread is, and the gaps between two paints. The aims: below a quarter of a core, and
// no gap above 50 ms. To measure the gaps, the grid is repainted at every frame, because the market reports only in
// bursts.
void Watch(benchmark::State& state)
{
    Desk desk;
    CWnd& grid = *desk.pane.GetDlgItem(COptionPaneWnd::ID_PUT_GRID);
    std::optional<Clock::time_point> lastPaint;
    std::vector<double> gaps;
    const CMessageObserver paints(WM_PAINT, [&](const MSG& message) {
        if (message.hwnd != grid.m_hWnd)
            return;
        if (const auto before = std::exchange(lastPaint, Clock::now()))
            gaps.push_back(MillisecondsSince(*before));
        grid.InvalidateRect(CRect(0, 0, 1, 1));
    });
    ReportLoad(state, [&] {
        for (auto _ : state) {
            desk.market.Do("run");
            RunLoopUntil([] { return false; }, RUN_TIME);
            desk.market.Do("pause");
        }
    });
    Report(state, "paint_gap", gaps);
}

// Chooses another entry in a combo box, and paints the table. The aim: below 50 ms.
void Choose(benchmark::State& state, UINT comboId)
{
    Desk desk;
    auto& combo = dynamic_cast<CComboBox&>(*desk.pane.GetDlgItem(comboId));
    for (auto _ : state) {
        combo.SetCurSel((combo.GetCurSel() + 1) % combo.GetCount());
        combo.SendControlEvent(CBN_SELENDOK);
        desk.pane.UpdateWindow();
    }
}

BENCHMARK(Watch)->Unit(benchmark::kSecond)->Iterations(1);
BENCHMARK_CAPTURE(Choose, month, COptionPaneWnd::ID_LIST)->Unit(benchmark::kMillisecond)->Iterations(40);
BENCHMARK_CAPTURE(Choose, product, COptionPaneWnd::ID_PRODUCT)->Unit(benchmark::kMillisecond)->Iterations(40);

}  // namespace
