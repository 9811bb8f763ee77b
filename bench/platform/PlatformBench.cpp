// Painting and posted messages under load. If $DISPLAY is set, the windows are real ones.
#include "platform/drawing/Theme.h"
#include "platform/windows/MessageLoop.h"
#include "platform/windows/WinApp.h"
#include "platform/windows/WindowDC.h"
#include "platform/windows/Wnd.h"
#include "platform/windows/internal/Loop.h"

#include <benchmark/benchmark.h>
#include <random>

using namespace std::chrono_literals;

namespace {

// Measures how the window's thread keeps up with painting and with messages that another thread
// posts to a grid of 60 * 25 cells. The poster and the window share only the message queue and the
// atomic count of handled messages, from which the benchmarks work out rates and backlog. Two more
// benchmarks draw without a second thread: one repaints the whole grid, the other draws a long
// line into a bitmap.
constexpr UINT WM_CELL_CHANGED = WM_USER + 1, WM_COUNTED = WM_USER + 2;
constexpr int ROWS = 60, COLUMNS = 25;
constexpr CSize CELL{76, 16};

double Milliseconds(Clock::duration time)
{
    return std::chrono::duration<double, std::milli>(time).count();
}

double ThreadSeconds()
{
    timespec used{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &used);
    return static_cast<double>(used.tv_sec) + static_cast<double>(used.tv_nsec) / 1e9;
}

void RunFor(std::chrono::milliseconds time)
{
    // The condition is never true, so the loop handles messages until the time is over.
    RunLoopUntil([] { return false; }, time);
}

class CGridWnd : public CWnd {
public:
    CGridWnd()
    {
        StartPlatform(std::getenv("DISPLAY") ? DisplayKind::Desktop : DisplayKind::Offscreen);
        CreateEx(0, nullptr, "", WS_POPUP | WS_VISIBLE, {0, 0, COLUMNS * CELL.cx, ROWS * CELL.cy}, nullptr);
        std::ranges::fill(m_texts, "1234.50");
        RunFor(500ms);  // waits until the fonts are loaded and the window is on the screen, which must not be measured
        // The first paint is compared with a zero m_lastPaint, which gives a huge gap. Both values
        // are therefore set anew once the window has settled.
        m_longestGap = {};
        m_lastPaint = Clock::now();
    }

    std::atomic<std::int64_t> m_handled = 0;
    Clock::duration m_longestGap{};

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Cells are numbered row by row: cell 27 is in column 2 of row 1, so its corner is at (152,
    // 16).
    static CRect RectOf(int cell) { return {CPoint(cell % COLUMNS * CELL.cx, cell / COLUMNS * CELL.cy), CELL}; }

    // A separate load and store are enough here, because only the window's thread writes the
    // count. Other threads just read it, and may see a slightly old value.
    void OnCounted() { m_handled.store(m_handled.load(std::memory_order_relaxed) + 1, std::memory_order_relaxed); }

    void OnCellChanged(int cell, int cents)
    {
        // Turns 905 into "9.05". The cell must be below ROWS * COLUMNS, which the poster ensures
        // with its remainder.
        m_texts[cell] = fmt::format("{}.{:02}", cents / 100, cents % 100);
        InvalidateRect(RectOf(cell), FALSE);
        OnCounted();
    }

    void OnPaint()
    {
        const Clock::time_point now = Clock::now();
        m_longestGap = std::max(m_longestGap, now - std::exchange(m_lastPaint, now));
        CPaintDC dc(this);
        dc.SetFont(m_font);
        dc.SetBkMode(TRANSPARENT);
        for (int cell = 0; cell < ROWS * COLUMNS; ++cell) {
            // Skips the cells outside the area to be painted, so that a few changed cells don't
            // cost a full repaint.
            if (!dc.RectVisible(RectOf(cell)))
                continue;
            // The fill must come before the text, which is drawn with a transparent background and
            // would otherwise lie over the old figures.
            dc.FillSolidRect(RectOf(cell), GetTheme().stripe);
            dc.SetTextColor(cell % 2 ? GetTheme().up : GetTheme().down);
            dc.DrawText(m_texts[cell], RectOf(cell), DT_SINGLELINE | DT_VCENTER | DT_RIGHT);
        }
    }

    CFont m_font{FACE_FIGURES, 12, FW_BOLD};
    std::array<CString, ROWS * COLUMNS> m_texts;
    Clock::time_point m_lastPaint;
};

const MessageMap CGridWnd::s_messages{&CWnd::s_messages,
                                      {
                                          {WM_PAINT, &CGridWnd::OnPaint},
                                          {WM_CELL_CHANGED, &CGridWnd::OnCellChanged},
                                          {WM_COUNTED, &CGridWnd::OnCounted},
                                      }};

void BusyGrid(benchmark::State& state)
{
    constexpr int changesPerMillisecond = 100;
    constexpr auto time = 3s;
    CGridWnd grid;
    std::atomic<std::int64_t> posted = 0;
    // Declared after the grid and the counter, so at the end the thread is stopped and joined
    // before they are destroyed.
    const std::jthread market([&, hwnd = grid.m_hWnd](std::stop_token stop) {
        std::minstd_rand random;
        // The next time is counted from the last due time, not from now, so a late wake-up is made
        // up for and the average stays at 100,000 changes a second.
        for (auto due = Clock::now(); !stop.stop_requested(); std::this_thread::sleep_until(due += 1ms))
            for (int i = 0; i < changesPerMillisecond; ++i, ++posted)
                PostMessage(hwnd, WM_CELL_CHANGED, static_cast<int>(random() % (ROWS * COLUMNS)),
                            static_cast<int>(random() % 1'000'000));
    });

    const double before = ThreadSeconds();
    for (auto _ : state)
        RunFor(time);
    state.counters["changes_per_s"] = static_cast<double>(grid.m_handled / time.count());
    state.counters["cores"] = (ThreadSeconds() - before) / time.count();
    // Messages that were posted but not yet handled. The poster is still running at this point.
    state.counters["backlog"] = static_cast<double>(posted - grid.m_handled);
    state.counters["longest_gap_ms"] = Milliseconds(grid.m_longestGap);
}

void PostedMessages(benchmark::State& state)
{
    constexpr int mostWaiting = 100'000;
    constexpr auto time = 3s;
    CGridWnd grid;
    const std::jthread poster([&, hwnd = grid.m_hWnd](std::stop_token stop) {
        for (std::int64_t posted = 0; !stop.stop_requested();)
            for (int i = posted - grid.m_handled < mostWaiting ? 1000 : 0; i > 0; --i, ++posted)
                PostMessage(hwnd, WM_COUNTED);
    });

    // longestWait: the longest time between two inputs. The message loop serves one input in each round.
    Clock::duration longestWait{};
    Clock::time_point lastServed = Clock::now();
    StartTimer({grid.m_hWnd, WM_KEYDOWN}, 1ms, [&] {
        QueueInput(
            [&] { longestWait = std::max(longestWait, Clock::now() - std::exchange(lastServed, Clock::now())); });
    });
    for (auto _ : state)
        RunFor(time);
    state.counters["messages_per_s"] = static_cast<double>(grid.m_handled / time.count());
    state.counters["longest_input_wait_ms"] = Milliseconds(longestWait);
    // The timer's callback and the inputs that it queues refer to local variables, so both are
    // dealt with before the function returns.
    StopTimersOf(grid.m_hWnd);
    PumpMessages();
}

void FullRepaint(benchmark::State& state)
{
    CGridWnd grid;
    for (auto _ : state)
        grid.RedrawWindow();
}

void Polyline(benchmark::State& state)
{
    constexpr CSize size{1920, 1000};
    constexpr int count = 10'000;
    std::minstd_rand random;
    std::vector<CPoint> points{{0, size.cy / 2}};
    for (int i = 1; i < count; ++i)
        points.emplace_back(i * size.cx / count,
                            std::clamp(points.back().y + static_cast<int>(random() % 19) - 9, 0, size.cy));

    CBitmapDC dc(size);
    dc.SetPen({PS_SOLID, static_cast<int>(state.range(0)), GetTheme().ink});
    for (auto _ : state)
        dc.Polyline(points);
}

BENCHMARK(BusyGrid)->Iterations(1)->Unit(benchmark::kSecond);
BENCHMARK(PostedMessages)->Iterations(1)->Unit(benchmark::kSecond);
BENCHMARK(FullRepaint)->Unit(benchmark::kMillisecond);
// The argument is the width of the pen.
BENCHMARK(Polyline)->Arg(1)->Arg(2)->Unit(benchmark::kMillisecond);

}  // namespace
