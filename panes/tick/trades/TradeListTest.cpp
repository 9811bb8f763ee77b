/*
 * Tests the trade list from the outside: a test market is moved on by text commands, and the rows
 * that the pane shows are compared with the trades in the market's own quote. Row 0 of the shown
 * rows holds the titles, so the entries begin at row 1. One test leaves out the window and checks
 * directly how CTickIndex orders trades and special trades.
 */
#include "market/testing/TestMarket.h"
#include "modules/quotes/Directory.h"
#include "modules/quotes/Quotes.h"
#include "panes/tick/board/testing/ShownRows.h"
#include "panes/tick/trades/TickIndex.h"
#include "panes/tick/trades/TickTSWnd.h"
#include "tests/support/Testing.h"

namespace {

constexpr CSize LIST_SIZE{380, 400};

// The tests call this again after each market command, so that the expected row includes the trade
// that has just come in.
SharedSeries<Trade> MarketTrades(cstr id)
{
    return NyDGetQuote(NyDGetBaseAttr(id)->handle).trades;
}

CString RowText(const Trade& trade)
{
    // Prices are whole hundredths: 95050 becomes "950.50". The order of the texts has to match the
    // six columns of a stock, so the list under test must be wide enough to show them all.
    const auto price = [](int value) { return value == NO_VALUE ? CString("--") : Format("%.2f", value / 100.0); };
    return Format("%s %s %s %s %d %d", TimeText(trade.time), price(trade.bid), price(trade.ask), price(trade.price),
                  trade.volume, trade.totalVolume);
}

CString FirstRow(CWnd& list)
{
    return Join(GetShownRows(list).at(1));
}

CString LastRow(CWnd& list)
{
    return Join(GetShownRows(list).back());
}

}  // namespace

TEST_CASE("after a whole day the list holds the market's trades, and starts anew with the next")
{
    CTestMarket market;
    market.Do("time 20240613-084600");
    CTestTickPane pane("1504.TW", OnlyKind(TickKind::Trades), {380, 1000});
    CHECK(Join(GetShownRows(pane).at(1)) == "尚無成交資料");
    RunToTheClose(market, pane);
    const SharedSeries<Trade> trades = MarketTrades("1504.TW");
    // Stops the test if the day brought too few trades: the loop below starts one page before the
    // end and would otherwise begin at a negative index.
    REQUIRE(trades.size() > 200);

    // Reads the list page by page, from the close back to the open.
    const int page = static_cast<int>(GetShownRows(pane).size()) - 1;
    // A page step moves by one row less than a page, so neighbouring pages share a row. With 250
    // trades and 40 rows, the pages begin at 210, 171, 132, 93, 54, 15 and 0.
    for (int first = trades.size() - page;; first = std::max(first - page + 1, 0)) {
        const std::vector<ShownRow> rows = GetShownRows(pane);
        for (int row = 0; row < page; ++row)
            REQUIRE(Join(rows.at(row + 1)) == RowText(trades[first + row]));
        if (first == 0)
            break;
        // SendMessage returns after the key has been handled, so the next turn reads the scrolled
        // list.
        pane.GetShownView(TickKind::Trades)->SendMessage(WM_KEYDOWN, VK_PRIOR);
    }

    market.Do("time 20240614-090500");
    CHECK(LastRow(pane) == RowText(MarketTrades("1504.TW").back()));
}

TEST_CASE("the list follows the newest trade unless the user has scrolled away")
{
    for (const bool latestOnTop : {false, true}) {
        INFO(latestOnTop);
        CTestMarket market;
        CTestTickPane pane("2330.TW", OnlyKind(TickKind::Trades), LIST_SIZE);
        CWnd& list = *pane.GetShownView(TickKind::Trades);
        const auto newestRow = latestOnTop ? FirstRow : LastRow;
        // The wheel direction that leads to older trades, which lie below if the newest is on top
        // and above if it is at the bottom.
        const int back = latestOnTop ? -1 : 1;
        pane.UpdateWindow();
        if (latestOnTop)
            Click(*list.GetDlgItem(CTickTSWnd::ID_TOGGLE_ORDER));
        // Without the click this also checks that a new pane has the newest trade at the bottom.
        CHECK(pane.GetTickSettings().m_latestAtTop == latestOnTop);

        market.Do("price 2330.TW 950 7");
        CHECK(newestRow(list) == RowText(MarketTrades("2330.TW").back()));

        TurnWheel(list, {100, 100}, back);
        const CString held = newestRow(list);
        // the fourth-last trade is the newest in view: the wheel has scrolled three rows
        CHECK(held == RowText(MarketTrades("2330.TW").end()[-4]));
        // A trade that arrives while the user looks at older ones must not move the rows in view.
        market.Do("price 2330.TW 951 8");
        CHECK(newestRow(list) == held);

        // Four newer trades are out of view now, the three from the wheel and the one that came
        // since. One notch of three rows would not reach the end, so it takes two.
        TurnWheel(list, {100, 100}, -2 * back);
        market.Do("price 2330.TW 1030 9");
        CHECK(newestRow(list) == RowText(MarketTrades("2330.TW").back()));
        KeepPicture(pane, "trades");
    }
}

TEST_CASE("the list goes to the trade under the chart's inspector, and back")
{
    CTestMarket market;
    CTestTickPane pane("2330.TW", OnlyKind(TickKind::Trades), LIST_SIZE);
    CTickChildWnd& list = *pane.GetShownView(TickKind::Trades);
    pane.UpdateWindow();
    // Trades are numbered from 0, and the chosen one goes to the top row. With -1 the list returns
    // to the newest trade.
    list.SyncCursorTick(17);
    CHECK(FirstRow(list) == RowText(MarketTrades("2330.TW")[17]));
    list.SyncCursorTick(-1);
    CHECK(LastRow(list) == RowText(MarketTrades("2330.TW").back()));
}

TEST_CASE("the columns suit the symbol and the width")
{
    CTestMarket market;
    // The widths for 2330.TW shrink so that each step loses the next columns in order: the total
    // volume, bid and ask together, the volume, and the time last. The other two symbols check the
    // sets for an index and a rate.
    const struct {
        const char* id;
        int width;
        const char* titles;
    } cases[] = {
        {"2330.TW", 310, "時間 買進 賣出 成交 單量 總量"},
        {"2330.TW", 270, "時間 買進 賣出 成交 單量"},
        {"2330.TW", 200, "時間 成交 單量"},
        {"2330.TW", 140, "時間 成交"},
        {"2330.TW", 90, "成交"},
        {"TSE.TW", 380, "時間 指數 單量 總量"},
        {"TWD.FX", 380, "時間 買進 賣出 銀行"},
    };
    for (const auto& c : cases) {
        CTestTickPane pane(c.id, OnlyKind(TickKind::Trades), {c.width, 300});
        CHECK(Join(GetShownRows(pane).at(0)) == c.titles);
    }
}

TEST_CASE("special trades mark a trade or stand before it")
{
    const auto at = [](int time) { return Trade{time, 100, 1, 1, 100, 100, TradeSide::Neither}; };
    CTickIndex index;
    index.TakeTrades(SharedSeries(std::vector{at(1), at(0), at(2), at(86400), at(86401)}));
    for (const SpecialTrade special :
         {SpecialTrade{'D', 2, 5}, {'*', 3, 5}, {'U', 3, 5}, {'M', 2, 5}, {'P', 99, 5}, {'D', 0, 0}, {'U', 0, 5}})
        index.TakeSpecialTrade(special);

    // Writes each entry with its mark, and '!' where there is none: that character sorts below '*'
    // and the letters, so a real mark wins.
    CString shown;
    for (int place = 0; place < index.size(); ++place)
        shown += Format("%d%c ", index[place], std::max(index.GetMark(index[place]), '!'));
    // Trades 1 and 4, with the times 0 and 86401, are left out, while 86400 still counts. Special
    // trades 0, 3 and 4 have rows of their own as -1, -4 and -5, and the last of them, with 99,
    // goes to the end. Trade 3 keeps its '*' although a 'U' follows.
    CHECK(shown == "0U -1D -4M 2! 3* -5P ");
}

TEST_CASE("a Hong Kong stock shows its marks behind the prices")
{
    CTestMarket market;
    // The great height brings many rows into view, because only some trades have a mark.
    CTestTickPane pane("00700.HK", OnlyKind(TickKind::Trades), {480, 3000});
    // In a marked row the mark is a text of its own after time, bid, ask and price, hence 4.
    const auto isMarked = [](const ShownRow& row) { return CString("*UDMP").Contains(row.at(4).text); };
    CHECK(std::ranges::any_of(GetShownRows(pane), isMarked));
}
