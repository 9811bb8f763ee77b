/*
 * Checks the numbers behind the tick chart: places on the time axis, merged trades, price ranges,
 * axis labels, scales and indicator values. Pure calculations get input written by hand and are
 * compared with results that can be worked out on paper. Cases that look up symbols create a
 * CTestMarket first, and some of them drive it with text commands. After such a command the symbol
 * has to be updated before its new values are read.
 */
#include "market/testing/TestMarket.h"
#include "modules/quotes/Directory.h"
#include "panes/tick/chart/AxisValues.h"
#include "panes/tick/chart/ChartDay.h"
#include "platform/core/Calendar.h"
#include "tests/support/Testing.h"

namespace {

// Joins the labels with spaces, so that a whole axis can be compared with one string.
CString LabelsOf(const CTimeAxis& axis)
{
    std::vector<CString> texts;
    for (const CTimeAxis::Label& label : axis.GetLabels())
        texts.push_back(label.text);
    return Join(texts, " ");
}

}  // namespace

TEST_CASE("a time lies at its seconds of trading, across breaks and midnight")
{
    // Sessions are written as opening and closing time: 9:00 to 12:00 and 13:30 to 15:00 here. The
    // 420 is the number of seconds after a close in which trades still count, seven minutes.
    const CTimeAxis withBreak({SessionOfTradeTime(9001200), SessionOfTradeTime(13301500)}, 420);
    const CTimeAxis nightFirst({SessionOfTradeTime(15000500), SessionOfTradeTime(8451345)}, 420);
    CTimeAxis withOddLots({SessionOfTradeTime(9001330)}, 420);
    // Adds the odd lots' sessions to an axis that exists already. The one from 9:10 to 13:30 lies
    // inside its own session; the one from 13:40 to 14:30 makes it longer.
    withOddLots.Include({SessionOfTradeTime(9101330), SessionOfTradeTime(13401430)});
    struct {
        const char* when;
        const CTimeAxis& axis;
        int time, minutes;
        bool isInside;
    } cases[] = {
        {"before the open", withBreak, 83000, 0, false},
        {"in the break", withBreak, 124500, 180, false},
        {"after the break", withBreak, 133100, 181, true},
        {"a late closing trade", withBreak, 150300, 273, true},
        {"after hours", withBreak, 160000, 277, false},
        {"the evening", nightFirst, 160000, 60, true},
        {"after midnight", nightFirst, 10000, 600, true},
        {"the next morning", nightFirst, 84600, 841, true},
        {"before the night", nightFirst, 145000, 0, false},
        {"a late close before the odd lots", withOddLots, 133300, 270, true},
        {"their auction", withOddLots, 143000, 320, true},
    };
    for (const auto& c : cases) {
        INFO(c.when);
        // Places count seconds, while the table has minutes.
        CHECK(c.axis.GetPlace(Hms(c.time)) == c.minutes * 60);
        CHECK(c.axis.Contains(Hms(c.time)) == c.isInside);
    }
    // Close and reopening share one place on the axis, so one label names both.
    CHECK(LabelsOf(withBreak) == "9 10 11 12:00/13:30 14 15");
    CHECK(LabelsOf(CTimeAxis({SessionOfTradeTime(8451345)}, 420)) == "8:45 9 10 11 12 13 13:45");
    const TradeSessions withNight{SessionOfTradeTime(20000500), SessionOfTradeTime(8451345)};
    const TradeSessions index{SessionOfTradeTime(9001330)};
    // The labels must be the same whichever of the two symbols owns the axis and whichever is
    // included later.
    for (const auto& [own, benchmark] : {std::pair(withNight, index), std::pair(index, withNight)}) {
        CTimeAxis compared(own, 420);
        compared.Include(benchmark);
        CHECK(LabelsOf(compared) == "20 21 22 23 24 1 2 3 4 5:00/8:45 9 10 11 12 13 13:45");
    }
    CHECK(LabelsOf(CTimeAxis({SessionOfTradeTime(22000200)}, 0)) == "22 23 24 1 2");
}

TEST_CASE("buckets fold trades the same however they arrive")
{
    const auto trade = [](int time, int price) { return Trade{Hms(time), price, 1, 0, 0, 0, TradeSide::Neither}; };
    const std::vector<Trade> day{trade(90000, 100), trade(90003, 104), trade(90004, 99), trade(90004, 101),
                                 trade(90012, 102)};
    CTickBuckets buckets(5);
    // Feeds the series from empty to complete, one trade longer each time, so the last bucket has
    // to be extended again and again.
    for (std::size_t count = 0; count <= day.size(); ++count)
        buckets.UpdateBuckets(SharedSeries(std::vector(day.begin(), day.begin() + count)), {});
    // The four trades from 9:00:00 to 9:00:04 share a bucket: open 100, high 104, low 99, close
    // 101. The trade at 9:00:12 belongs to the bucket that starts at 9:00:10, and the empty one
    // between them is not stored.
    CHECK(buckets.GetBuckets()
          == std::vector<CChartData>{{Hms(90000), 100, 104, 99, 101}, {Hms(90010), 102, 102, 102, 102}});

    // The trade at index 1, the one at 104, is now to be passed over. A bucket that was finished
    // long ago must be folded again, and its high falls to 101.
    buckets.UpdateBuckets(SharedSeries(day), {1});
    CHECK(buckets.GetBuckets().front().high == 101);

    // The same four and a half hours get coarser buckets when the second number is smaller.
    CHECK(CTickBuckets::ChooseMergeSecs(16200, 1920) == 5);
    CHECK(CTickBuckets::ChooseMergeSecs(16200, 1024) == 15);
    CHECK(CTickBuckets::ChooseMergeSecs(31000, 1000) == 60);
}

TEST_CASE("the price range follows the mode and the kind of symbol")
{
    CTestMarket market;
    using enum PriceRangeMode;
    // The limits lie 10 percent below and above 10000.
    const PriceRange limits{9000, 11000};
    struct {
        const char* what;
        const char* symbol;
        PriceRangeMode mode;
        DayPrices day;
        PriceRange expected;
    } cases[] = {
        {"a stock spans its limits", "2330.TW", BySymbol, {10000, limits, {9900, 10200}}, limits},
        {"tight, with a margin on the grid", "2330.TW", Automatic, {10000, limits, {9900, 10200}}, {9850, 10300}},
        {"never beyond a limit", "2330.TW", Automatic, {10000, limits, {10000, 11000}}, {9950, 11000}},
        {"before the first trade", "2330.TW", Automatic, {10000, limits, {10000, 10000}}, {9940, 10100}},
        {"a fixed band lies inside its percent",
         "2330.TW",
         FixedPercent,
         {10050, limits, {9000, 11000}},
         {9550, 10550}},
        {"centred without limits", "2330.TW", Limits, {10000, {}, {9900, 10200}}, {9650, 10400}},
        {"an index takes steps", "TSE.TW", BySymbol, {2000000, {}, {1990000, 2060000}}, {1890000, 2111000}},
    };
    for (const auto& c : cases) {
        INFO(std::string(c.what));
        const PriceRange range = ComputePriceRange(CStaticKey(c.symbol), c.day, c.mode, 5);
        CHECK(range.low == c.expected.low);
        CHECK(range.high == c.expected.high);
    }
}

TEST_CASE("price labels lie on the grid and never touch, at any height")
{
    CTestMarket market;
    const CStaticKey stock("2330.TW");
    for (int height = 10; height < 900; height += 37) {
        // The lowest price is at the bottom, where y equals the height, and the highest at y = 0.
        const ValueScale scale{{84600, height}, {103000, 0}};
        std::vector<int> labels = BuildPriceLabels(stock, 94000, scale, 16);
        INFO(height);
        // Must be checked before the sort, which loses the order in which the labels were chosen.
        CHECK(labels.front() == 94000);
        // A low chart may have few labels; from 300 pixels on, at least seven are required.
        CHECK((height < 300 || labels.size() >= 7));
        std::ranges::sort(labels);
        for (std::size_t index = 1; index < labels.size(); ++index) {
            CHECK(stock.CheckUpperPrice(labels[index]) == labels[index]);
            // Prices rise along the sorted list while y falls, so the lower price comes first in
            // the subtraction. Neighbours must be more than one line of 16 pixels apart.
            CHECK(scale.ToY(labels[index - 1]) - scale.ToY(labels[index]) > 16);
        }
    }
}

TEST_CASE("the volume axis names a value beside its zero, however low the chart is")
{
    constexpr int lineHeight = 16;
    // Steps of 30 percent give about a hundred ranges, so that round and awkward maxima are both
    // met.
    for (double top = 2; top < 1e12; top *= 1.3) {
        INFO(top);
        for (const int height : {42, 60, 200})
            CHECK(BuildVolumeLabels({{0, height}, {top, 0}}, lineHeight).size() > 1);
    }
}

TEST_CASE("scales give back the value they placed")
{
    // The knee gives the values from 0 to 10 the lowest 100 pixels and the rest the other 500. So
    // 5 is halfway up the first part, at 550, and 505 halfway up the second, at 250.
    const ValueScale withKnee{{0, 600}, {1000, 0}, {{10, 500}}};
    const ValueScale logarithmic{{0, 300}, {1000, 0}, {}, true};
    CHECK(withKnee.ToY(5) == 550);
    CHECK(withKnee.ToY(505) == 250);
    CHECK(withKnee.ToValue(250) == doctest::Approx(505));
    // Each factor of ten takes 100 of the 300 pixels: 100 lies at y = 100 and 10 at y = 200. The
    // bottom stands for 0, which has no logarithm.
    CHECK(logarithmic.ToY(100) == 100);
    CHECK(logarithmic.ToValue(200) == doctest::Approx(10));
    CHECK(logarithmic.ToValue(300) == 0);
}

TEST_CASE("an indicator that was followed all along equals one that is worked out at once")
{
    CTestMarket market;
    for (const char* id : {"2330.TW", "TSE.TW", "FITXN*1.TF"}) {
        CStockKey symbol;
        REQUIRE(symbol.Setup(id));
        symbol.UpdateQuote();
        market.m_onEvent = [&](const NyDNotify& notice) { symbol.OnNyDSDataNotify(notice.event, &notice); };

        std::vector<CIndValue> followed;
        // Takes the values before the market moves on, so that the later update has to continue
        // from them.
        for (const int indicator : GetOfferedIndicators(symbol))
            followed.emplace_back(*FindIndicator(indicator, symbol), symbol).Update(symbol);
        market.Do("step 90");
        symbol.UpdateQuote();
        for (CIndValue& values : followed) {
            INFO(std::string(id), " ", values.GetIndicator().id);
            CIndValue fresh(*FindIndicator(values.GetIndicator().id, symbol), symbol);
            fresh.Update(symbol);
            values.Update(symbol);
            // Compares the figures of the items alone.
            CHECK(std::ranges::equal(values.GetItems(), fresh.GetItems(), {}, &IndValueItem::figures,
                                     &IndValueItem::figures));
        }
        // The handler refers to `symbol`, which ends with this pass of the loop, so it must be
        // removed first.
        market.m_onEvent = {};
    }
}

TEST_CASE("every indicator that is offered has values")
{
    CTestMarket market;
    const CString option = NyDGetSymbolRelationID(NyDGetSymbol("TXO.TF"), Relation::Contracts).at(40);
    for (cstr id : std::vector<CString>{"2330.TW", "0050.TW", "030001.TW", "TSE.TW", "OTC.TW", "TSE23.TW", "TW50.TW",
                                        "XVEI.TE", "HSI.HK", "FITXN*1.TF", "HSI*1.HK", option}) {
        CStockKey symbol;
        REQUIRE(symbol.Setup(id));
        symbol.UpdateQuote();
        for (const int indicator : GetOfferedIndicators(symbol)) {
            CIndValue values(*FindIndicator(indicator, symbol), symbol);
            values.Update(symbol);
            const int count = static_cast<int>(values.GetItems().size());
            // The count is tested first, so that the newest item is not read from an empty list.
            // The newest item needs a value in every line.
            for (int line = 0; line < values.GetIndicator().GetLineCount(); ++line)
                CHECK_MESSAGE((count > 1 && values.GetValue(count - 1, line) != NO_DOUBLE), id, " ", indicator);
        }
    }
}

TEST_CASE("indicators say what the quote says")
{
    CTestMarket market;
    const auto newest = [](CStockKey& symbol, int id, int line = 0) {
        CIndValue values(*FindIndicator(id, symbol), symbol);
        values.Update(symbol);
        // Without any items the index below would be -1.
        REQUIRE(!values.GetItems().empty());
        return values.GetValue(static_cast<int>(values.GetItems().size()) - 1, line);
    };
    CStockKey symbol, index;
    symbol.Setup("2330.TW");
    symbol.UpdateQuote();
    const Quote& quote = symbol.GetQuote();
    CHECK(newest(symbol, 1, 0) == quote.outerVolume);
    CHECK(newest(symbol, 1, 1) == quote.innerVolume);
    CHECK(newest(symbol, 2) == doctest::Approx(100.0 * quote.outerVolume / (quote.outerVolume + quote.innerVolume)));

    const double rising = newest(symbol, 7, 0);
    market.Do("price 2330.TW 1000 9");
    symbol.UpdateQuote();
    // The 9 at the end of the command must be added in full, which shows that the value follows
    // new trades.
    CHECK(newest(symbol, 7, 0) == rising + 9);

    index.Setup("TSE.TW");
    index.UpdateQuote();
    CHECK(newest(index, 15) == newest(index, 13, 0) - newest(index, 13, 1));
    // For this index, 2 resolves to 9 at first. Once 31 is remembered, the same request gives 31.
    CHECK(ResolveIndicator(2, index) == 9);
    RememberIndicator(31, index);
    CHECK(ResolveIndicator(2, index) == 31);
}

TEST_CASE("the lightning chart passes over the trades at special prices")
{
    CTestMarket market;
    market.Do("time 20240612-120000");
    CStockKey symbol;
    REQUIRE(symbol.Setup("00700.HK"));
    symbol.UpdateQuote();
    CTickModeData settings;
    settings.m_chart = TickChartStyle::Lightning;
    CChartDay day(std::make_unique<CChartSource>(symbol), settings, 1920);
    day.Update(symbol.GetTrades().size());

    int marked = 0;
    for (int index = 0; index < symbol.GetTickCurrentIndex(TickSeries::SpecialTrades); ++index)
        marked += symbol.GetTickField(TickSeries::SpecialTrades, index, Field::TradeCode) == '*';
    // Without a marked trade the next check would prove nothing about passing over.
    CHECK(marked > 0);
    // The curve must have one point for each trade that is not marked.
    CHECK(std::ssize(day.FindCurve(CurveName::Price)->points) == symbol.GetTrades().size() - marked);
}
