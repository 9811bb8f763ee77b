/*
 * Tests the strategy history through real files in a fresh folder, and the merging of legs and the
 * judging of profits through plain values. Each store is built anew from the path, so the checks
 * see what the file holds and not what is left in memory.
 */
#include "trade/strategy/StrategyMgr.h"

#include "platform/settings/FileProblems.h"
#include "tests/support/Testing.h"
#include "trade/strategy/views/TrackRows.h"

TEST_CASE_FIXTURE(CFreshDataFolder, "tracked strategies come back from their file")
{
    CStrategyMgr store(GetPath());
    store.FindOrAddStrategy("a", 20250303).units = {{"TXO18000C5.TF", -2, 123.4567}};
    // The second call finds the strategy again, so its date must stay 20250303 although another
    // one is passed.
    store.FindOrAddStrategy("a", 20250304).profit = 5000;
    REQUIRE(store.Save());
    CHECK(CStrategyMgr(GetPath()).GetRecords()
          == std::vector<CStrategyHistoryRec>{{"a", 20250303, 5000, 0, {{"TXO18000C5.TF", -2, 123.457}}}});
}

TEST_CASE_FIXTURE(CFreshDataFolder, "a damaged history is kept aside and reported")
{
    // The first text is broken XML; the second can be parsed but has the wrong root. These take
    // different paths in the constructor.
    for (const char* text : {"<V3Strategys><V3Strategy Key='a'", "<Other/>"}) {
        REQUIRE(WriteFileAtomically(GetPath() / "StrategyHistory.xml", text));
        CHECK(CStrategyMgr(GetPath()).GetRecords().empty());
        const std::vector<FileProblem> problems = TakeFileProblems();
        // One problem per round also shows that TakeFileProblems removes what it returns.
        REQUIRE(problems.size() == 1);
        CHECK(ReadFile(problems[0].file).value_or("") == text);
    }
}

// Without merging, a thousand tracked strategies would block the window for a while at every click.
TEST_CASE("legs of one contract and side are analysed as one, at their average cost")
{
    std::vector<COrder> legs;
    const auto add = [&](const char* contract, char side, int volume, double price) {
        COrder leg;
        leg.prodId = contract;
        leg.bs = side;
        leg.vol = volume;
        leg.price = price;
        legs.push_back(leg);
    };
    for (int strategy = 0; strategy < 1000; ++strategy) {
        add("TXO22000A7.TF", NyT_BS::Buy, 1, 100);
        add("TXO22100A7.TF", NyT_BS::Sell, 1, 80);
    }
    add("TXO22000A7.TF", NyT_BS::Buy, 1000, 200);
    add("TXO22000A7.TF", NyT_BS::Sell, 1, 200);
    add("TXO22000A7.TF", NyT_BS::Buy, 1, 0);  // a leg without a price
    const std::vector<COrder> merged = MergeLegs(legs);
    // The four are: bought 22000, sold 22100, sold 22000, and the bought leg without a price,
    // which stays separate.
    REQUIRE(merged.size() == 4);
    CHECK(merged[0].vol == 2000);
    // 1000 single contracts at 100 and one leg of 1000 at 200 give (100000 + 200000) / 2000 = 150.
    CHECK(merged[0].price == doctest::Approx(150));
}

TEST_CASE("a profit is told from four fifths of a level on")
{
    using enum ProfitAlert;
    const struct {
        double profit, target, stop;
        ProfitAlert alert;
    } cases[] = {{9000, 0, 0, NotSet},          {7999, 10000, 0, None},  {8000, 10000, 0, NearTarget},
                 {10000, 10000, 500, AtTarget}, {-9000, 10000, 0, None}, {-400, 10000, 500, NearStop},
                 {-500, 0, 500, AtStop}};
    for (const auto& c : cases)
        CHECK(JudgeProfit(c.profit, c.target, c.stop) == c.alert);
}
