/*
 * Checks the figure tables and order lists from two sides: through a test pane, by clicking its
 * buttons and reading the texts it shows, and directly on the functions that build the levels,
 * queues and column places. The pane tests read their figures by label through the two helpers
 * below, so they depend on the labels and not on row positions.
 */
#include "panes/tick/board/testing/ShownRows.h"
#include "panes/tick/orders/StatisticsTables.h"
#include "panes/tick/orders/TickBATableWnd.h"
#include "panes/tick/orders/TickData.h"
#include "panes/tick/orders/TickHKBrokerData.h"
#include "tests/support/Testing.h"

namespace {

std::vector<ShownRow> RowsOf(CTestTickPane& pane)
{
    return GetShownRows(*pane.GetShownView(pane.GetShownKind()));
}

// The gap is shown with a plus sign when it is positive, so the comparison of gaps relies on ToInt
// reading a signed text.
int FigureOf(CTestTickPane& pane, cstr label)
{
    return ToInt(GetValueOf(*pane.GetShownView(pane.GetShownKind()), label).text);
}

}  // namespace

TEST_CASE("a market's table follows scope and filter, and its segments add up")
{
    // Declared before the pane, so the market is destroyed after it.
    CTestMarket market;
    CTestTickPane pane("TSE.TW", OnlyKind(TickKind::OrderBook), {500, 600});
    const int ordered = FigureOf(pane, "委買");
    const int traded = FigureOf(pane, "成交");
    CHECK(FigureOf(pane, "買賣差") == ordered - FigureOf(pane, "委賣"));
    CHECK(FigureOf(pane, "開盤成交") < traded);

    int segments = 0;
    // The whole market is left out of this loop, as its figure is the sum that the three segments
    // must reach.
    for (const char* scope : {"股票", "基金", "權證"}) {
        REQUIRE(ClickText(pane, scope));
        segments += FigureOf(pane, "成交");
    }
    CHECK(segments == traded);
    // The loop ends on the warrants, whose table has a block for each warrant group instead of the
    // opening figures.
    CHECK(ShowsText(pane, "認售權證"));
    CHECK_FALSE(ShowsText(pane, "開盤委買"));

    REQUIRE(ClickText(pane, "整體"));
    // The scope must be back at the whole market here, or the figures could not be compared with
    // those read at the start. The filter lowers the orders but leaves the trades as they were.
    REQUIRE(ClickText(pane, "不含漲跌停"));
    CHECK(FigureOf(pane, "委買") < ordered);
    CHECK(FigureOf(pane, "成交") == traded);
    market.Do("step 10");
    CHECK(FigureOf(pane, "成交") > traded);
}

TEST_CASE("each kind of symbol gets its own table")
{
    CTestMarket market;
    const struct {
        const char* symbol;
        int kind;
        const char* shown;
        const char* notShown;
    } cases[] = {
        {"FITXN*1.TF", TickKind::OrderBook, "成筆", "--"},
        {"XVEI.TE", TickKind::OrderBook, "均張", "--"},
        {"7801.TE", TickKind::OrderBook, "自營部", "--"},
        {"AU9901.TE", TickKind::OrderBook, "券商/買進", "自營部"},
        {"0005.HK", TickKind::OrderBook, "經紀名稱", "--"},
        {"600000.SH", TickKind::OrderBook, "買進", "經紀名稱"},
        {"TWD.FX", TickKind::OrderBook, "本商品無委買賣明細", "買進"},
        {"OTC.TW", TickKind::MatchStatistics, "認購權證", "--"},
        {"2330.TW", TickKind::MatchStatistics, "本商品不提供成交統計!", "認購權證"},
    };
    // Each round makes its own pane, so no scope, filter or scroll position carries over from the
    // symbol before.
    for (const auto& c : cases) {
        INFO(std::string(c.symbol));
        CTestTickPane pane(c.symbol, OnlyKind(c.kind), {500, 400});
        CString texts;
        for (const ShownRow& row : RowsOf(pane))
            texts += Join(row);
        CHECK(texts.Contains(c.shown));
        CHECK_FALSE(texts.Contains(c.notShown));
    }
}

TEST_CASE("a stock's order detail and a queue begin with the book of the quote")
{
    CTestMarket market;
    CStockKey symbol;
    REQUIRE(symbol.Setup("2317.TW"));
    symbol.UpdateTick(TickSeries::BookEntries);
    const OrderLevels detail = BuildOrderDetail(symbol);
    REQUIRE(detail.RowCount() > 5);
    // The comparison covers lengths too, so it also requires that the quote has exactly five
    // levels on each side.
    CHECK(std::ranges::equal(std::span(detail.sides[0]).first(5), symbol.GetQuote().bids));
    CHECK(std::ranges::equal(std::span(detail.sides[1]).first(5), symbol.GetQuote().asks));

    REQUIRE(symbol.Setup("0005.HK"));
    symbol.UpdateTick(TickSeries::BrokerQuotes);
    CTickHKBrokerData queue;
    REQUIRE(queue.Load(symbol));
    const CHKBrokerItem& second = queue.GetLevel(1, CTickHKBrokerData::Asks);
    CHECK(BookLevel{second.price, second.quantity} == symbol.GetQuote().asks[1]);
    CHECK(second.orderCount == std::ssize(second.brokers));
    CHECK(!FindBrokerName(second.brokers.at(0)).empty());
}

TEST_CASE("both layouts of a queue give the same levels, and a damaged run gives none")
{
    // The full run does not contain 499, so LoadFull has to work out the second price itself,
    // while the compact run states it.
    const std::vector<CHKBrokerItem> bids = {{500, 30, 2, {12, 34}}, {499, 40, 1, {56}}};
    const std::vector compact = {2, 0, 500, 30, 2, 499, 40, 1, 12, 34, 56, 2, 1};
    const std::vector full = {0, 2, 0, 500, 30, 2, 40, 1, 2, 1, 12, 34, 56};
    CTickHKBrokerData queue;
    CHECK(queue.LoadCompact(compact));
    CHECK(queue.GetLevels(CTickHKBrokerData::Bids) == bids);
    CHECK(queue.LoadFull(full, CStockAttr()));
    CHECK(queue.GetLevels(CTickHKBrokerData::Bids) == bids);
    CHECK(queue.GetBrokerCount(0, CTickHKBrokerData::Asks) == 0);

    // The first run stops after 10 of its 13 values, and the others announce far more entries than
    // follow. The queue still holds good levels before the first of them, so a failed load must
    // also drop what was loaded earlier.
    for (const std::vector<int>& damaged :
         {std::vector(compact.begin(), compact.begin() + 10), {2'000'000'000, 1}, {1, 0, 500, 30, 2'000'000'000}}) {
        CHECK_FALSE(queue.LoadCompact(damaged));
        CHECK(queue.GetLevelCount() == 0);
    }
}

TEST_CASE("columns are equal where that fits, else keep their widths, and are cut at the edge")
{
    using Columns = std::vector<std::pair<int, int>>;
    // Three columns of 30 and two gaps of 5 fill 100 exactly. In 70, equal columns would be 20
    // wide, too narrow for the 30, so each keeps its own width. In 35 the gap shrinks to 1, the
    // second column is cut and the third is left empty.
    CHECK(LayoutColumns({10, 30, 20}, 0, 100) == Columns{{0, 30}, {35, 65}, {70, 100}});
    CHECK(LayoutColumns({10, 30, 20}, 0, 70) == Columns{{0, 10}, {15, 45}, {50, 70}});
    CHECK(LayoutColumns({10, 30, 20}, 0, 35) == Columns{{0, 10}, {11, 35}, {35, 35}});
    CHECK(FormatAmount(123456789) == "12346");
    CHECK(FormatAmount(999) == "0.0999");
}
