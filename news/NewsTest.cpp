/*
 * Tests the news from store to screen: filtered headline lists, the grid and ticker that show
 * them, the pages made from news texts, and the rows made from match reports. Tests of headlines
 * use EmptyStore to fill the shared store, then pass the returned notice to a list as if it had
 * just arrived. Window tests compare painted places before and after an event.
 */
#include "market/testing/TestMarket.h"
#include "news/list/NewsGrid.h"
#include "news/reports/MatchReportRowList.h"
#include "news/reports/ReportChoice.h"
#include "news/store/NewsCage.h"
#include "news/text/NewsPage.h"
#include "news/ticker/MarqNews.h"
#include "platform/testing/WindowTesting.h"
#include "services/MsgSymbol.h"
#include "tests/support/Testing.h"

namespace {

using Row = CMatchReportShowItem;

// GetNewsCage() returns a store that all tests share, so it is emptied before and after each use.
// Otherwise headlines of one test would appear in the next.
struct EmptyStore {
    EmptyStore() { store = {}; }
    ~EmptyStore() { store = {}; }

    // Adds a headline, a minute later than the one before.
    NewsDetail Add(cstr title, std::vector<CString> codes = {}, cstr provider = "A")
    {
        // The first headline gets number 1 and the time 00:01:00. Emptying the store does not
        // reset the count, so a test that empties it between cases never uses a number twice.
        ++count;
        store.Store({provider, 20240612, ToHhmmss(60 * count), count, std::move(codes), title});
        return {provider, 20240612, count, 1};
    }

    CNewsCage& store = GetNewsCage();
    int count = 0;
};

// Joins the titles in list order, newest first: a, b and c stored in turn give "cba".
CString TitlesOf(const CNewsArray& news)
{
    CString titles;
    for (int index = 0; index < news.GetCount(); ++index)
        titles += news.GetItem(index)->title;
    return titles;
}

// The fields have fixed widths: a price of "100" is filled up with spaces on the left to eight
// characters, and the time 90000 becomes "090000".
CString StockRecord(const char* kind, const char* status, const char* price, int time, int sequence = 1)
{
    return fmt::format("10{}0000001A0001{}0B2330  {:>8}00001000{:14}20240612{:06}{:08}", kind, status, price, "", time,
                       sequence);
}

}  // namespace

TEST_CASE_FIXTURE(EmptyStore, "a headline must pass every filter, in a query and when it comes later")
{
    using Codes = CNewsCriteria::Codes;
    // A filter that is not set lets everything pass, while an empty set of providers lets nothing
    // pass. Categories and symbols must both match, so only "a" remains. The last case starts a
    // day after the headlines.
    const struct {
        CNewsCriteria criteria;
        const char* titles;
    } cases[] = {
        {{}, "cba"},
        {{.providers = Codes{"B"}}, "c"},
        {{.providers = Codes{}}, ""},
        {{.categories = Codes{"C1"}}, "ba"},
        {{.categories = Codes{"C1"}, .symbols = Codes{"2330.TW"}}, "a"},
        {{.fromDate = 20240613}, ""},
    };
    for (const auto& c : cases) {
        INFO(c.titles);
        store = {};
        CNewsArray growing, queried;
        growing.QueryNews(c.criteria);
        // The braces are evaluated first, so all four headlines are in the store before the first
        // notice is inserted. "C1 " must match despite its space, and the blank title must never
        // be listed.
        for (const NewsDetail& notice :
             {Add("a", {"C1 ", "2330.TW"}), Add("b", {"C1"}), Add("c", {"2330.TW"}, "B"), Add(" ")}) {
            growing.InsertNews(notice);
            // A repeated notice must not change the list.
            CHECK_FALSE(growing.InsertNews(notice));
        }
        queried.QueryNews(c.criteria);
        CHECK(TitlesOf(growing) == c.titles);
        CHECK(TitlesOf(queried) == c.titles);
    }
}

TEST_CASE_FIXTURE(EmptyStore, "a full list drops its oldest row, and a corrected headline replaces the first")
{
    CNewsArray news;
    const NewsDetail first = Add("a");
    Add("b");
    news.QueryNews({}, 2);
    Add("c");
    // The list held "ba"; with room for two, "c" pushes out "a" and the query reports a change.
    CHECK(news.QueryNews({}, 2));
    // Stores number 2 again with a new title and the time 12:00:00. That is later than "c" at
    // 00:03:00, so the list becomes "Bc", while the store still holds three headlines.
    store.Store({first.provider, first.date, 120000, 2, {}, "B"});
    CHECK(news.InsertNews({first.provider, first.date, 2, 1}));
    CHECK(TitlesOf(news) == "Bc");
    CHECK(store.GetItems().size() == 3);
}

TEST_CASE_FIXTURE(EmptyStore, "a list that was scrolled back stays where it is; one at the top follows the newest")
{
    for (int number = 0; number < 50; ++number)
        Add(fmt::format("item {}.", number));
    CNewsArray news;
    news.QueryNews({});
    CTestWindow host({400, 100});
    CNewsGrid list(news, {});
    list.Create(&host, 1);
    list.MoveWindow(host.GetClientRect());
    // Does what the news bar does for a new headline: store it, insert it into the list, bring the
    // grid up to date.
    const auto arrive = [&](cstr title, bool keepsSelected = false) {
        news.InsertNews(Add(title));
        list.Resync(keepsSelected);
    };

    // The title looks like markup and has an ampersand, yet must be painted letter by letter.
    arrive("<b>&first");
    CHECK(list.GetSelectedItem()->title == "<b>&first");
    CHECK(ShowsText(list, "<b>&first"));

    // Scrolls away from the newest row. The next headline must then move neither the visible rows
    // nor the selection.
    TurnWheel(list, {50, 50}, -10);
    const CRect place = FindPaintedText(list, "item 40.").value().rect;
    arrive("second");
    CHECK(FindPaintedText(list, "item 40.").value().rect == place);
    CHECK(list.GetSelectedItem()->title == "<b>&first");

    // Back to the top, where "second" is now the newest and selected. With keepsSelected it stays
    // selected although "third" appears above it.
    list.Reset();
    arrive("third", true);
    CHECK(list.GetSelectedItem()->title == "second");
    CHECK(ShowsText(list, "third"));
}

TEST_CASE_FIXTURE(EmptyStore, "a ticker repeats the latest headlines, shows a new one next, and waits under the mouse")
{
    Add("old");
    CNewsArray news;
    news.QueryNews({});
    CTestWindow host({300, 40});
    CMarqNews ticker;
    ticker.Create(&host, 1);
    ticker.MoveWindow(host.GetClientRect());
    ticker.ShowWindow(SW_SHOW);
    MoveMouse(host, {0, 39});
    ticker.ReplaceNews(news);
    // Drives the ticker by hand, so the test does not depend on real time.
    const auto run = [&](int ticks) {
        while (ticks-- > 0)
            ticker.Tick();
    };

    // After so many steps "old" can only be visible if it is repeated.
    run(2000);
    CHECK(ShowsText(ticker, "old"));
    news.InsertNews(Add("new"));
    ticker.AddNews(news);
    // The new headline must come into view within 75 steps. With the mouse on it, ten more steps
    // must not move it.
    run(75);
    const CRect place = FindPaintedText(ticker, "new").value().rect;
    MoveMouse(ticker, place.CenterPoint());
    run(10);
    CHECK(FindPaintedText(ticker, "new").value().rect == place);
}

TEST_CASE("a text is copied without its markup, and a saved one cannot run its scripts")
{
    // The end of a paragraph and <br> become line breaks, a script disappears with its contents,
    // and an unclosed tag is dropped. The escaped &lt;b&gt; is text, not a tag, and must remain.
    CHECK(PlainTextOf("<P>a &lt;b&gt;</P><SCRIPT>if (1 > 0) x()</SCRIPT>c<br>d<unclosed") == "a <b>\nc\nd");
    // The title tries to close its own element and open a script. It must be escaped, and the page
    // must also forbid scripts.
    const CString file = MakeNewsFile(*CNewsItem::Make({"A", 20240612, 0, 1, {}, "</title><script>"}), "text");
    CHECK(file.Contains("script-src 'none'"));
    CHECK_FALSE(file.Contains("<script>"));
}

TEST_CASE("a text that is still to come is not taken for an empty one")
{
    const NewsItemPtr item = CNewsItem::Make({"A", 20240612, 0, 1, {}, "title"});
    // An empty string means that the text has not arrived yet. Markup with nothing but a space has
    // arrived and has no content.
    CHECK(MakeNewsPage(*item, "", {}).Contains("資料讀取中"));
    CHECK(MakeNewsPage(*item, "<P>&nbsp;</P>", {}).Contains("(無內文)"));
}

TEST_CASE("the embedded news reach a month back and cover Hong Kong")
{
    const CTestMarket market;
    // Must come before RefreshProviders, because emptying the store afterwards would discard what
    // was loaded.
    const EmptyStore guard;
    GetNewsCage().RefreshProviders();
    for (const char* symbol : {"TSE.TW", "2330.TW", "HSI.HK"}) {
        INFO(symbol);
        CVELNewsArray news;
        news.QuerySymbolNews(symbol, 20240513, 20240611);
        CHECK(news.GetCount() >= 20);
    }
}

TEST_CASE("report records become rows; damaged ones are dropped and the rest is still read")
{
    const CTestMarket market;
    // One record with two legs: buy AAA at 100000, sell BBB at 102500. It gives two rows.
    const CString spread = fmt::format("11F880000001B0001BLR0{:10}B{:010}{:10}S{:010}0002{:5}2024061209310000000001",
                                       "AAA", 100000, "BBB", 102500, "");
    CMsgSymbol stream{"R1", "0000001"};
    // Only the first, the sixth and the last record yield rows. Between them stand an unknown
    // status, an unknown kind, a price that is no number and a record cut short; the seventh
    // repeats the sixth.
    stream.rows = {StockRecord("01", "0", "0", 90000),
                   StockRecord("01", "X", "100", 90100),
                   StockRecord("77", "0", "100", 90200),
                   StockRecord("01", "0", "1x0", 90300),
                   StockRecord("01", "0", "100", 90400).Left(60),
                   StockRecord("88", "2", "85000", 93005),
                   StockRecord("88", "2", "85000", 93005),
                   spread};
    stream.MarkAllChanged();
    CMatchReportRowList rows;
    rows.AddFromMessage(stream);
    // Adding the same message again must not add rows.
    rows.AddFromMessage(stream);

    // One order, one fill and two legs, newest first: the legs are rows 0 and 1, the fill is row
    // 2, the order is row 3.
    REQUIRE(rows.GetCount() == 4);
    CHECK(rows.GetRow(0).texts[Row::Product] == "AAA");
    CHECK(rows.GetRow(0).texts[Row::BuyOrSell] == "買進(新 ROD)");
    CHECK(rows.GetRow(1).isContinuation);
    const auto& fill = rows.GetRow(2).texts;
    // The first column is left out. The price 85000 has two implied decimals and becomes 850.00.
    CHECK(Join({fill.begin() + 1, fill.end()}, "|") == "09:30:05|A0001|0000001|成|台積電(2330)|買進(現)|850.00|@1,000");
    CHECK(rows.GetRow(3).texts[Row::Price] == "市價");

    // The ticker joins both legs into one item. Its price is the difference, 102500 - 100000 =
    // 2500, with three implied decimals: 2.5.
    const Row combined = rows.NextTickerItem().value();
    CHECK(combined.texts[Row::Product] == "AAA買/BBB賣");
    CHECK(combined.texts[Row::Price] == "2.5");

    rows.RemoveStream("R1", "0000001");
    CHECK(rows.GetCount() == 0);
    CHECK_FALSE(rows.NextTickerItem());
}

TEST_CASE("stored accounts carry their broker, and those of another are dropped")
{
    ReportChoice choice{"ABCD"};
    // An account of the same broker is kept, one of another is dropped, one without a broker gets
    // "ABCD", and an empty entry disappears.
    choice.SetStoredAccounts({"ABCD1234567", "WXYZ7654321", "0000001", ""});
    CHECK(Join(choice.GetStoredAccounts(), ",") == "ABCD1234567,ABCD0000001");
}
