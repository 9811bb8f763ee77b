/*
 * Loads good and unusable rows into a CKSignalSet, then checks that the placed signs stay inside
 * the plot, do not cover each other, and vanish when no bar is in view.
 */
#include "charts/kline/places/KSignalSet.h"

#include "charts/kline/bars/KBarSeries.h"
#include "charts/kline/testing/TestKChart.h"

#include <doctest/doctest.h>

TEST_CASE("signals of one day stand below each other, those of neighbours clear of them")
{
    CTestMarket market;
    CTestKChart chart("2330.TW");
    const CKBarSeries& bars = chart.GetBars();
    const int last = bars.GetCount() - 1;
    const auto day = [&](int back) { return std::to_string(bars[last - back].date); };
    CKSignalSet signals;
    signals.LoadKSignals({{0, {day(2), "999", "0", "1", "1"}},
                          {0, {day(1), "1", "-1", "900.5", "901"}},
                          {0, {day(0), "7", "-999", "1", "2"}},
                          {0, {day(0), "7", "-999", "1"}},
                          {0, {"20200101", "1", "1", "1", "1"}},
                          {0, {"x", "1", "1", "1", "1"}}},
                         bars);
    // The first row gives one signal, the second two and the third one, as 0 and 7 are no codes.
    // The fourth is too short to replace the third, and the last two match no bar.
    REQUIRE(signals.GetSignals().size() == 4);

    const CRect plot(0, 0, 200, 200);
    // Bars 6 pixels apart are narrower than a sign, so neighbours must also move below each other.
    signals.Place(plot, [&](int slot) { return std::optional(100 + 6 * (slot - last)); });
    for (const KSignal& signal : signals.GetSignals()) {
        CHECK(signals.HitTest(signal.rect.CenterPoint()) == &signal);
        CHECK((signal.rect & plot) == signal.rect);
    }
    CHECK(signals.GetSignals()[1].GetText().Contains("900.50"));
    // All four signs disappear, and each reports the place it has left.
    CHECK(signals.Place(plot, [](int) { return std::nullopt; }).size() == 4);
    CHECK(signals.HitTest({100, 40}) == nullptr);
}
