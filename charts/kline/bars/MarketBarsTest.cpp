/*
 * Loads the bars of six kinds of symbols at each frequency and checks them against the day bars of
 * the same symbol. Both series go through JoinBars, which merges them into the same periods, so
 * that entries with equal keys can be compared. Each series gets its history before its live
 * update.
 */
#include "charts/kline/bars/KBarSeries.h"
#include "market/HistData.h"
#include "market/testing/TestMarket.h"
#include "modules/records/TradeSessions.h"
#include "modules/utility/Frequency.h"
#include "tests/support/Testing.h"

namespace {

// Joins day bars into longer periods, or minute bars into days.
std::map<int, VELHistData> JoinBars(const CKBarSeries& bars, int periodOf)
{
    std::map<int, VELHistData> joined;
    for (int bar = 0; bar < bars.GetCount(); ++bar) {
        const VELHistData& part = bars[bar];
        // emplace leaves a period alone that is already there, so the open stays that of its first
        // bar. That bar has brought its volume along too, and therefore adds 0: parts of 5 and 3
        // give 5 + 0 + 3 = 8.
        const auto [found, isFirst] = joined.emplace(PeriodOf(part.date, periodOf), part);
        VELHistData& whole = found->second;
        whole.high = std::max(whole.high, part.high);
        whole.low = std::min(whole.low, part.low);
        whole.close = part.close;
        whole.volume += isFirst ? 0 : part.volume;
    }
    joined.erase(joined.begin());  // the first period is incomplete when the history begins in its middle
    return joined;
}

}  // namespace

TEST_CASE("the bars of every frequency tell of the same prices and volumes")
{
    CTestMarket market;
    market.Do("step 30");
    const struct {
        const char* kind;
        const char* id;
    } cases[] = {{"stock", "2330.TW"},          {"index", "TSE.TW"},
                 {"futures", "FITXN*1.TF"},     {"futures with a night", "FITXA*1.TF"},
                 {"emerging stock", "7801.TE"}, {"with a lunch break", "0005.HK"}};
    for (const auto& c : cases) {
        CStockKey symbol;
        symbol.Setup(c.id);
        symbol.UpdateQuote();
        const auto load = [&symbol](int frequency) {
            CKBarSeries bars(frequency, GetTradeSessions(&symbol));
            bars.SetHistory(symbol.GetHistData(frequency));
            bars.Update(BarSources::Of(symbol));
            return bars;
        };
        for (const auto& row : CFrequencyUtility::ALL) {
            INFO(c.kind, ", ", CFrequencyUtility::GetKChartString(row.code).c_str());
            const bool isAdjusted = CFrequencyUtility::IsAdjustDWM(row.code);
            const int period = CFrequencyUtility::IsDayOrLonger(row.code) ? int{row.code} : FREQ_DAY;
            // Adjusted prices differ from raw ones, so an adjusted frequency is measured against
            // adjusted days.
            const auto days = JoinBars(load(isAdjusted ? FREQ_ADJUSTED_DAY : FREQ_DAY), period);
            const auto joined = JoinBars(load(row.code), period);
            REQUIRE_FALSE(joined.empty());
            // The loop below walks only `joined`, so a series that lacks the newest period would
            // go unnoticed without this check.
            CHECK(joined.rbegin()->first == days.rbegin()->first);
            for (const auto& [start, bar] : joined) {
                const VELHistData& wanted = days.at(start);
                // Prices must be equal to the last digit, while volumes may be off by less than 1.
                const bool isSame = bar.open == wanted.open && bar.high == wanted.high && bar.low == wanted.low
                                    && bar.close == wanted.close && std::abs(bar.volume - wanted.volume) < 1;
                if (!isSame)
                    FAIL_CHECK(start);
            }
        }
    }
}
