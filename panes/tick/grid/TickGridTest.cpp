/*
 * Drives the symbol list views of a tick pane with simulated clicks, keys, timer messages and
 * market commands, and checks what the grid then shows. Each case sets up its own test market
 * before it creates a pane, because the view loads its symbols from there. Steps within a case
 * build on each other: a click on a column head continues from the sort left by the click before.
 * Some cases replace the loaded symbols by four fixed ones, so that the expected order is known.
 */
#include "app/settings/SysParam.h"
#include "modules/alerts/AlertData.h"
#include "modules/alerts/VelAlertMgr.h"
#include "panes/tick/board/testing/ShownRows.h"
#include "panes/tick/grid/TickSymbolListWnd.h"
#include "platform/core/ScopeExit.h"
#include "tests/support/Testing.h"
#include "ui/alerts/AlertMarks.h"

#include <ranges>

namespace {

// Positions in the field list of CTickSymbolListWnd::GetColumns, counted from 0. They do not fit
// the related futures, whose list has other fields from position 3 on.
constexpr int NAME_COLUMN = 1, PRICE_COLUMN = 2, PERCENT_COLUMN = 4;

// The cast is unchecked, so the pane must be showing one of the symbol list views.
CTickGrid& GridOf(CTestTickPane& pane)
{
    return static_cast<CTickSymbolListWnd*>(pane.GetShownView(pane.GetShownKind()))->GetGrid();
}

// Replaces the symbols that the view has loaded. They last until the view loads its list again,
// for example when the pane's symbol changes.
CTickGrid& GridWithFourSymbols(CTestTickPane& pane)
{
    GridOf(pane).SetSymbolKeys({"2317.TW", "NONE.TW", "2330.TW", "FITXN06.TF"});
    return GridOf(pane);
}

// The first four characters of each code, in the order shown.
CString ShownOrder(CWnd& grid)
{
    CString order;
    // Row 0 has the column titles and is skipped. A blank follows every code, so expected texts
    // end with one too.
    for (const ShownRow& row : GetShownRows(grid) | std::views::drop(1))
        order += row[0].text.substr(0, 4) + " ";
    return order;
}

}  // namespace

TEST_CASE("clicks on a head sort down, up and back, and the cursor keeps its symbol")
{
    CTestMarket market;
    CTestTickPane pane("2330.TW", OnlyKind(TickKind::ComparedSymbols));
    CTickGrid& grid = GridWithFourSymbols(pane);
    // Selects 2330.TW, the third symbol, through its price. A click on the name would also pass
    // the symbol to the page.
    Click(grid, grid.GetCellRect(2, PRICE_COLUMN).CenterPoint());

    // A sort by the stored integers would fail here: FITX has the highest price, but not the highest integer, because
    // its prices have no decimals.
    for (const char* order : {"FITX 2330 2317 NONE ", "NONE 2317 2330 FITX ", "2317 NONE 2330 FITX "}) {
        Click(grid, grid.GetColumn(PRICE_COLUMN).rect.CenterPoint());
        CHECK(ShownOrder(grid) == order);
        // The symbol moves from row 2 to row 1 with the first click and back to row 2 with the
        // second, so a cursor that kept its row would fail.
        CHECK(grid.GetSelectedSymbol() == "2330.TW");
    }
    // The column stays stored after the third click, although the rows are back in their given
    // order. The other view's setting is untouched, which shows that the two do not share a sort.
    CHECK(pane.GetTickSettings().m_compareGridSortedCol == 2);
    CHECK(pane.GetTickSettings().m_derivedGridSortedCol == -1);
}

TEST_CASE("rows follow their symbols, and a name has a tip")
{
    CTestMarket market;
    CTestTickPane pane("2317.TW", OnlyKind(TickKind::ComparedSymbols));
    CTickGrid& grid = GridWithFourSymbols(pane);
    pane.UpdateWindow();
    market.Do("price 2330.TW 987");
    CHECK(GetValueOf(grid, "台積電").text == "987.00");
    KeepPicture(grid, "tick-grid");

    TOOLINFO tip;
    // A price cell has no tip, although it belongs to the same symbol.
    CHECK(grid.OnToolHitTest(grid.GetCellRect(2, PRICE_COLUMN).CenterPoint(), &tip) == -1);
    CHECK(grid.OnToolHitTest(grid.GetCellRect(2, NAME_COLUMN).CenterPoint(), &tip) >= 0);
    // The tip is built at the moment of the hit test, so it has the price set above.
    CHECK(tip.lpszText.find("現價　　 ： 987.00") != CString::npos);
}

TEST_CASE("views say that their tables or past days are on their way")
{
    for (const int kind : {TickKind::ComparedSymbols, TickKind::SupportAndResistance, TickKind::OpeningOrders}) {
        INFO(kind);
        CTestMarket market;
        // Set before the pane is created, because a view asks for its data as soon as it is shown.
        market.Do("delay data 60000");
        CTestTickPane pane("2330.TW", OnlyKind(kind));
        CHECK(ShowsText(pane, "資料讀取中"));
        market.Do("delay data 0");
        CHECK_FALSE(ShowsText(pane, "資料讀取中"));
    }
}

TEST_CASE("each view lists its own products and follows the pane's symbol")
{
    CTestMarket market;
    CTestTickPane compared("2330.TW", OnlyKind(TickKind::ComparedSymbols));
    CHECK(Join(GetShownRows(compared).at(0)) == "代碼 商品 成交 漲跌 漲幅% 單量 總量 時間");
    CHECK(ShowsText(compared, "加權指數"));
    CHECK(ShowsText(compared, "聯發科"));

    CTestTickPane related("030001.TW", OnlyKind(TickKind::RelatedSymbols));
    // A new pane symbol puts the cursor on the first row, so the selected symbol tells which one
    // heads the list.
    CHECK(GridOf(related).GetSelectedSymbol() == related.GetStockKey()->GetSpotID());
    related.Change([](CTickModeData& settings) { settings.m_symbolID = "FITXN06.TF"; });
    CHECK(GridOf(related).GetSelectedSymbol() == "TSE.TW");
    CHECK(ShownOrder(related).starts_with("TSE FITX "));
}

TEST_CASE("columns give way in their order, and name and price stay")
{
    CTestMarket market;
    // At 440 only the code is gone. At 270 time, change and single volume have followed it, and at
    // 150 total volume and percentage as well, which is the hiding order of GetColumns.
    const std::pair<int, CString> cases[] = {
        {440, "商品 成交 漲跌 漲幅% 單量 總量 時間"}, {270, "商品 成交 漲幅% 總量"}, {150, "商品 成交"}};
    for (const auto& [width, titles] : cases) {
        CTestTickPane pane("2330.TW", OnlyKind(TickKind::ComparedSymbols), {width, 300});
        GridWithFourSymbols(pane);
        CHECK(Join(GetShownRows(pane).at(0)) == titles);
    }
}

TEST_CASE("keys move the cursor and scroll a long list")
{
    CTestMarket market;
    CTestTickPane pane("2330.TW", OnlyKind(TickKind::ComparedSymbols), {600, 100});
    const CTickGrid& grid = GridOf(pane);
    const int page = grid.GetVisibleRowCount();
    // With two full pages or more, a page down can bring row `page` to the top. In a shorter list
    // the last page would stop it earlier.
    REQUIRE(grid.GetItemCount() > 2 * page);
    const auto press = [&](UINT key) {
        pane.SendMessage(WM_KEYDOWN, key);
        return std::pair(grid.GetCursorItem(), grid.GetTopItem());
    };
    // With a page of 5 rows the pairs of cursor and top row are (0, 0), (5, 5), (4, 4) and (5, 4).
    // The last step does not scroll, because row 5 is already in view.
    CHECK(press(VK_UP) == std::pair(0, 0));
    CHECK(press(VK_NEXT) == std::pair(page, page));
    CHECK(press(VK_UP) == std::pair(page - 1, page - 1));
    CHECK(press(VK_DOWN) == std::pair(page, page - 1));
}

TEST_CASE("the grid sorts itself again only where the user's parameters allow it")
{
    CTestMarket market;
    CTestTickPane pane("2330.TW", OnlyKind(TickKind::ComparedSymbols));
    CTickGrid& grid = GridWithFourSymbols(pane);
    market.Do("price 2330.TW 1030");
    // Sorts down while 2330.TW is in front. The lower price that follows costs it that place, but
    // only a new sort can show this.
    Click(grid, grid.GetColumn(PERCENT_COLUMN).rect.CenterPoint());
    market.Do("price 2330.TW 850");
    GetSysParam().SetRealTimeSortEnabled(true);
    // The forbidden case must run first: after a permitted sort, 2330.TW would no longer be in
    // front for the other check.
    for (const bool isAllowed : {false, true}) {
        GetSysParam().FieldAutoSort = isAllowed;
        // Sent directly, so that the test need not wait for the interval.
        grid.SendMessage(WM_TIMER, CTickGrid::SORT_TIMER);
        CHECK(ShownOrder(grid).starts_with("2330") != isAllowed);
    }
    // The parameters are reached through a global function and outlive this case, so the switch is
    // turned off again.
    GetSysParam().FieldAutoSort = false;
}

TEST_CASE("an alert mark shows once there is an alert, and stays with its symbol through a sort")
{
    CTestMarket market;
    CVelAlertMgr alerts;
    alerts.Init(DataFolder(), {});
    InitKeloSymbolAlertData(alerts);
    IKeloSymbolAlertData& store = *GetIKeloSymbolAlertData();
    store.SetLogin([](cstr) { return true; });
    store.SetOnline(true);
    InitKeloSymbolAlertMgr(store);
    // Runs after the pane is destroyed and before `alerts` is, since locals end in reverse order.
    // The manager was set up on the store and is ended before it.
    const ScopeExit end([] {
        FiniKeloSymbolAlertMgr();
        FinitKeloSymbolAlertData();
    });

    CTestTickPane pane("2330.TW", OnlyKind(TickKind::ComparedSymbols));
    CTickGrid& grid = GridWithFourSymbols(pane);
    const auto hasMark = [&](int row) {
        // Handles waiting messages first, so that a change in the store can reach the grid.
        PumpMessages();
        const CRect name = grid.GetCellRect(row, NAME_COLUMN);
        // The centre of a square at the right end of the name cell: in a cell 20 high that ends at
        // 200, x is 190.
        return IsOverAlertMark(grid, {name.right - name.Height() / 2, name.CenterPoint().y});
    };
    CHECK(!hasMark(2));
    store.AddRecord({.symbol = "2330.TW", .direction = AlertDirection::Short});
    CHECK(hasMark(2));
    KeepPicture(grid, "tick-grid-mark");

    Click(grid, grid.GetColumn(PRICE_COLUMN).rect.CenterPoint());
    // Sorted down by price, FITX comes first and 2330.TW second, so the mark has to move from row
    // 2 to row 1.
    CHECK(hasMark(1));
    CHECK(!hasMark(2));
}

TEST_CASE("the related futures are listed with their open interest, and a symbol without any says so")
{
    CTestMarket market;
    // Wide enough for the open interest columns, which are among the first to be hidden.
    CTestTickPane pane("2330.TW", OnlyKind(TickKind::RelatedFutures), {1200, 300});
    CHECK(GridOf(pane).GetItemCount() == 2);
    CHECK(ShowsText(pane, "未平倉變化"));
    CHECK(ShowsText(pane, "FICDF*1"));
    CTestTickPane other("1101.TW", OnlyKind(TickKind::RelatedFutures));
    CHECK(ShowsText(other, "本商品不提供相關期貨"));
}
