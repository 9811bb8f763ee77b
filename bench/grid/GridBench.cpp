#include "market/testing/TestMarket.h"
#include "modules/lists/SymbolTableMgr.h"
#include "modules/records/StockKey.h"
#include "panekit/framework/testing/TestPage.h"
#include "platform/resources/StyleColors.h"
#include "ui/grid/QuoteDraw.h"

#include <benchmark/benchmark.h>
#include <random>

namespace {

constexpr int ROWS = 60;
constexpr int SYMBOLS = 600;
constexpr int FRAMES_PER_SEC = 30;

// CBenchGrid shows real records. Each change gives a row another record, so that all its cells differ: the worst case.
class CBenchGrid : public CQuoteDraw {
public:
    CBenchGrid()
    {
        for (const SharedAttr& symbol : GetStockMgr()->GetSymbolTableMgr().Search({"2"})) {
            if (m_symbols.size() < SYMBOLS)
                m_symbols.emplace_back(GetStockMgr()->CreateStockKey(symbol->id))->LoadQuote();
        }
    }

    void Change(int item)
    {
        ++m_changes[item];
        OnItemChanged(item);
    }

private:
    int GetItemCount() const override { return SYMBOLS; }
    QuoteCell MakeCell(int item, int field) const override
    {
        const CStockKey& symbol = *m_symbols[(item + (IsTextField(field) ? 0 : m_changes[item])) % m_symbols.size()];
        return MakeQuoteCell(symbol.GetID(), &symbol, field, GetColorSet());
    }

    std::vector<std::unique_ptr<CStockKey>> m_symbols;
    std::array<int, SYMBOLS> m_changes{};
};

struct BenchData : CModeDataOf<BenchData, PaneMode::Quote> {
    static inline const SettingsTable<BenchData> s_settings{};
};

class CBenchPane : public CPaneWnd {
public:
    void InitialUpdate() override
    {
        using namespace Field;
        m_grid.Create(this, GetClientRect(), 1);
        m_grid.SetFields(
            {ID,          Name,          Last,          Change,      ChangePercent, Volume,         TotalVolume,
             Bid,         Ask,           Open,          High,        Low,           Reference,      Average,
             Time,        BestBidVolume, BestAskVolume, InnerVolume, OuterVolume,   PreviousVolume, Amplitude,
             TradedValue, InnerShare,    LimitUp,       LimitDown});
        m_grid.MoveWindow(0, 0, GetClientRect().right, m_grid.GetHeaderHeight() + ROWS * m_grid.GetRowHeight());
        CPaneWnd::InitialUpdate();
    }

    CBenchGrid m_grid;
};

const WindowType<BenchData, CBenchPane> windowType(36005);

struct Scene {
    CTestMarket market;
    CTestPage page{{2200, 1450}};
    CPaneFrame& frame = page.AddPane({PaneMode::Quote, PaneMode::Quote});
    CBenchGrid& grid = static_cast<CBenchPane*>(frame.GetActivePaneWnd())->m_grid;
};

// Measures a frame of 60 rows by 25 columns. The argument is the number of changes a second. The aims: half a core (16
// ms) at 100,000, and 30 frames (33 ms) at a million.
void FrameUnderChanges(benchmark::State& state)
{
    Scene scene;
    std::minstd_rand random;
    for (auto _ : state) {
        for (int change = 0; change < state.range(0) / FRAMES_PER_SEC; ++change)
            scene.grid.Change(random() % ROWS);
        PumpMessages();
        scene.page.UpdateWindow();
    }
    KeepPicture(scene.page, "bench-grid");
}
BENCHMARK(FrameUnderChanges)->Arg(300)->Arg(100'000)->Arg(1'000'000)->Unit(benchmark::kMillisecond);

// Scrolls the table by a page. The aim: below 15 ms.
void ScrollByPage(benchmark::State& state)
{
    Scene scene;
    for (auto _ : state) {
        scene.grid.SetTopItem((scene.grid.GetTopItem() + ROWS) % SYMBOLS);
        scene.page.UpdateWindow();
    }
}
BENCHMARK(ScrollByPage)->Unit(benchmark::kMillisecond);

// Switches to the other tab, and paints the page. The aim: below 50 ms.
void SwitchTab(benchmark::State& state)
{
    Scene scene;
    for (auto _ : state) {
        scene.frame.SelectTab(1 - scene.frame.GetActiveTabIndex());
        scene.page.UpdateWindow();
    }
}
BENCHMARK(SwitchTab)->Unit(benchmark::kMillisecond);

// Changes the colour style of the page, and paints it. The aim: below 50 ms.
void SwitchStyle(benchmark::State& state)
{
    Scene scene;
    for (int style = 0; auto _ : state) {
        scene.page.SetStyle(++style % colorStyleCount);
        scene.page.UpdateWindow();
    }
}
BENCHMARK(SwitchStyle)->Unit(benchmark::kMillisecond);

}  // namespace
