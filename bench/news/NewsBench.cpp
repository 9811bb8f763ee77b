// The cost of filtering 100,000 headlines, of adding one more, and of moving a ticker.

#include "bench/support/Measures.h"
#include "news/store/NewsCage.h"
#include "news/ticker/MarqNews.h"
#include "platform/core/Calendar.h"
#include "platform/testing/WindowTesting.h"
#include "ui/style/ColorSet.h"

#include <ctime>

namespace {

// Fills the global news store with 25 * 4000 = 100,000 made-up headlines, then measures a query
// over all of them, the arrival of one more, and the steps of a ticker. Each benchmark fills the
// store anew and reads it through its own CNewsArray.
constexpr int DAYS = 25, HEADLINES_A_DAY = 4000, SYMBOLS = 2000, LIST_LENGTH = 100;
constexpr int LAST_DATE = 20240612;

NewsDetail AddHeadline(int date, int sequence)
{
    // All fields follow from the sequence number: 7 gives provider A, the codes C2 and 7.TW, and a
    // time seven seconds after midnight.
    const CString provider = sequence % 2 ? "A" : "B";
    GetNewsCage().Store({provider,
                         date,
                         ToHhmmss(sequence % SECONDS_PER_DAY),
                         sequence,
                         {fmt::format("C{}", sequence % 5), fmt::format("{}.TW", sequence % SYMBOLS)},
                         "《半導體》台積電(2330)買盤進駐走高，報1025元"});
    return {provider, date, sequence, 1};
}

void FillStore()
{
    // Empties the store first, because it outlives a benchmark and TakeInOne adds headlines to it.
    GetNewsCage() = {};
    for (int day = 0; day < DAYS; ++day) {
        for (int sequence = 1; sequence <= HEADLINES_A_DAY; ++sequence)
            AddHeadline(AddDays(LAST_DATE, -day), sequence);
    }
}

void Filter(benchmark::State& state)
{
    FillStore();
    using Codes = CNewsCriteria::Codes;
    CNewsCriteria criteria{Codes{"A", "B"}, Codes{"C0", "C1", "C2"}, Codes{}};
    for (int symbol = 0; symbol < LIST_LENGTH; ++symbol)
        criteria.symbols->insert(fmt::format("{}.TW", symbol));
    CNewsArray news;
    for (auto _ : state)
        news.QueryNews(criteria);
}
BENCHMARK(Filter)->Unit(benchmark::kMillisecond);

void TakeInOne(benchmark::State& state)
{
    FillStore();
    CNewsArray news;
    news.QueryNews({});
    // FillStore used the numbers up to HEADLINES_A_DAY, so the first new headline gets 4001.
    // Storing it is part of the measured time.
    for (int sequence = HEADLINES_A_DAY; auto _ : state)
        news.InsertNews(AddHeadline(LAST_DATE, ++sequence));
}
BENCHMARK(TakeInOne)->Unit(benchmark::kMillisecond)->Iterations(200);

// Measures which part of a processor core a news ticker needs to move its headlines. Copying the picture to the screen
// is not included.
void Ticker(benchmark::State& state)
{
    constexpr double STEPS_PER_SECOND = 1000.0 / 30;
    FillStore();
    LoadColorSets();
    CNewsArray news;
    news.QueryNews({});
    CTestWindow host({1900, 60});
    CMarqNews ticker;
    ticker.Create(&host, 1);
    ticker.MoveWindow(host.GetClientRect());
    ticker.ShowWindow(SW_SHOW);
    ticker.ReplaceNews(news);
    for (int tick = 0; tick < 1000; ++tick)
        ticker.Tick();
    const std::clock_t start = std::clock();
    for (auto _ : state) {
        ticker.Tick();
        PumpMessages();
    }
    // std::clock counts processor time, not time spent waiting. At 0.3 ms a step, 33.3 steps a
    // second take 1 percent of a core.
    const double secondsPerStep = static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC / state.iterations();
    state.counters["percent_of_core"] = 100 * secondsPerStep * STEPS_PER_SECOND;
}
BENCHMARK(Ticker)->Unit(benchmark::kMillisecond);

}  // namespace
