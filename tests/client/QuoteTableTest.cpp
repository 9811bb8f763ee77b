/*
 * Drives the quote table of a running client with clicks and keys, and checks what reaches the
 * rest of the program: the symbol of the tick pane, the order form, the alert marks and the menu
 * of a row. The tests first wait for a visible quote pane, since windows appear while messages are
 * pumped, and find panes by a walk through the window tree. Prices and alerts are brought about by
 * commands to the embedded services.
 */
#include "app/commands/TradeCommands.h"
#include "app/settings/SysParam.h"
#include "modules/trade/logic/StockMgr2.h"
#include "pages/view/VelDoc.h"
#include "panes/quotes/QuotePaneWnd.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"
#include "trade/frame/TradeDesk.h"
#include "ui/alerts/AlertMarks.h"

namespace {

// Finds the first visible pane of a window type; null when there is none.
CPaneWnd* FindPane(CWnd& window, int mode)
{
    if (auto* pane = dynamic_cast<CPaneWnd*>(&window); pane && pane->GetMode() == mode && pane->IsWindowVisible())
        return pane;
    for (const HWND child : window.GetChildren()) {
        if (CPaneWnd* pane = FindPane(*CWnd::FromHandle(child), mode))
            return pane;
    }
    return nullptr;
}

// Gives the symbol of the first visible pane of that mode, or an empty string when there is none.
// A wait for a certain symbol can therefore run while the page is still being built.
CString SymbolOf(CWnd& frame, int mode)
{
    CString id;
    if (const CPaneWnd* pane = FindPane(frame, mode))
        pane->GetSymbol(id);
    return id;
}

}  // namespace

TEST_CASE("a click in the quote table passes its symbol to the group; a typed code opens the trend page")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    REQUIRE(PumpUntil([&] { return FindPane(client.Frame(), PaneMode::Quote); }));
    REQUIRE(ClickText(*FindPane(client.Frame(), PaneMode::Quote), "鴻海"));
    CHECK(SymbolOf(client.Frame(), PaneMode::Tick) == "2317.TW");

    client.Enter("2603");
    CHECK(PumpUntil([&] { return SymbolOf(client.Frame(), PaneMode::Tick) == "2603.TW"; }));
    CHECK_FALSE(FindPane(client.Frame(), PaneMode::Quote));
}

TEST_CASE("the order form follows the page on every way, and an order that is being entered stays")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    REQUIRE(PumpUntil([&] { return FindPane(client.Frame(), PaneMode::Quote); }));
    auto& table = dynamic_cast<CQuotePaneWnd&>(*FindPane(client.Frame(), PaneMode::Quote));
    CTradeBar& bar = *client.Frame().GetTradeDesk()->GetPaneManager().GetOrderBar();
    CTradeBarCtxInterface& form = *bar.GetActiveTradeDlgInterface();
    const auto price = [&](cstr symbol) {
        int column = 0;
        // Looks the column up by its field, so the place of the bid price does not matter. The
        // loop has no other end, so the grid must have such a column.
        while (table.GetGrid(0).GetField(column) != Field::Bid)
            ++column;
        return table.GetGrid(0).GetCellRect(table.GetRows().FindRow(symbol), column).CenterPoint();
    };
    const auto pageSymbol = [&] { return SymbolOf(client.Frame(), PaneMode::Quote); };

    Click(table.GetGrid(0), price("2330.TW"));
    CHECK(form.GetOrder().bs == NyT_BS::Buy);
    CHECK((table.HasFocus() || table.IsChild(CWnd::GetFocus())));
    PressKey(VK_DOWN);
    // Makes sure that the key has moved to another row; otherwise the next check would compare
    // with the symbol that the click had already set.
    REQUIRE(pageSymbol() != "2330.TW");
    CHECK(form.GetOrder().prodId == pageSymbol());
    // A side comes from a click on a price; a symbol that merely follows the marked row arrives
    // without one.
    CHECK(form.GetOrder().bs == NyT_BS::None);
    client.Frame().RunLinkCommand("1504");
    CHECK(form.GetOrder().prodId == "1504.TW");
    PressKey('S', WithAlt);
    CHECK(form.GetOrder().bs == NyT_BS::Sell);
    CHECK(bar.IsChild(CWnd::GetFocus()));
    PressKey(VK_ESCAPE);
    PressKey('1', WithAlt);
    CHECK_FALSE(bar.IsChild(CWnd::GetFocus()));

    DoubleClick(table.GetGrid(0), price("2330.TW"));
    TypeText("3");
    // The typed 3 gives a volume of 3000, so one unit typed counts as 1000 here. From now on the
    // form holds an entry that moving through the table must not replace.
    CHECK(form.GetOrder().vol == 3000);
    table.SetFocus();
    PressKey(VK_DOWN);
    CHECK(form.GetOrder().prodId == "2330.TW");
    CHECK(ShowsText(bar, "輸入中的委託保留"));

    // Empties the entry, so that the form may follow the page again. The table still has the
    // focus, so Enter opens its marked row.
    form.Clear();
    PressKey(VK_RETURN);
    CHECK(PumpUntil([&] { return !FindPane(client.Frame(), PaneMode::Quote); }));
    CHECK(PumpUntil([&] { return form.GetOrder().prodId == SymbolOf(client.Frame(), PaneMode::Tick); }));
}

TEST_CASE("a table that sorts itself leaves the order that a click has given")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    REQUIRE(PumpUntil([&] { return FindPane(client.Frame(), PaneMode::Quote); }));
    GetSysParam().FieldAutoSort = true;
    auto& table = dynamic_cast<CQuotePaneWnd&>(*FindPane(client.Frame(), PaneMode::Quote));
    const auto headOrCell = [&](int field, std::optional<int> row) {
        int column = 0;
        while (table.GetGrid(0).GetField(column) != field)
            ++column;
        return (row ? table.GetGrid(0).GetCellRect(*row, column) : table.GetGrid(0).GetColumn(column).rect)
            .CenterPoint();
    };
    Click(table.GetGrid(0), headOrCell(Field::ChangePercent, std::nullopt));
    Click(table.GetGrid(0), headOrCell(Field::Bid, 0));
    const CString clicked = table.GetRows().GetSymbolID(0), other = table.GetRows().GetSymbolID(1);
    // The highest price of the day gives the second row a rise that takes it to the top: the order
    // "clicked, other" becomes "other, clicked".
    const auto limit = CStockMgr2::GetNewStockKey(other)->GetFieldText(Field::LimitUp);
    CEmbeddedServices::Shared()->Do("price " + other + " " + limit);
    MoveMouse(table.GetTitleBar(), {1, 1});
    REQUIRE(PumpUntil([&] {
        // Sends the timer message by hand in each round of the wait, so the test does not depend
        // on the timer's real interval.
        table.SendMessage(WM_TIMER, CQuotePaneWnd::SORT_TIMER);
        return table.GetRows().GetSymbolID(0) == other;
    }));

    CvelDoc& document = *client.Frame().GetWorkspaces().GetActiveDoc();
    document.SetModifiedLevel(Modified::Settings);
    document.SetModifiedLevel(0);
    client.Command(TradeCommand::ToggleReportBar);
    PumpMessages();
    const auto& bar = *client.Frame().GetTradeDesk()->GetPaneManager().GetOrderBar();
    CHECK(bar.GetActiveTradeDlgInterface()->GetOrder().prodId == clicked);
    CHECK(bar.GetActiveTradeDlgInterface()->GetOrder().bs == NyT_BS::Buy);

    // Row 0 has stayed marked while its symbol has changed, so the page and the order really do
    // name different symbols at this point.
    table.SetFocus();
    PressKey(VK_RETURN);  // Enter opens the row that is marked
    CHECK(PumpUntil([&] { return SymbolOf(client.Frame(), PaneMode::Tick) == other; }));
}

TEST_CASE("a symbol with an alert has a mark beside its name in the quote table, also after a sort")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    REQUIRE(PumpUntil([&] { return FindPane(client.Frame(), PaneMode::Quote); }));
    auto& table = dynamic_cast<CQuotePaneWnd&>(*FindPane(client.Frame(), PaneMode::Quote));
    CQuoteGrid& grid = table.GetGrid(0);
    const auto hasMark = [&](cstr symbol) {
        const CRect name = grid.GetCellRect(table.GetRows().FindRow(symbol), 1);
        // Tests a point half a row height in from the right edge of the name cell: with a right
        // edge of 100 and a height of 20, that is x = 90.
        return IsOverAlertMark(grid, {name.right - name.Height() / 2, name.CenterPoint().y});
    };
    REQUIRE(CEmbeddedServices::Shared()->Do("alert 2317.TW").starts_with("ok"));
    CHECK(PumpUntil([&] { return hasMark("2317.TW"); }));
    CHECK(!hasMark("2330.TW"));

    const int row = table.GetRows().FindRow("2317.TW");
    Click(grid, grid.GetColumn(0).rect.CenterPoint());
    // The row has to have moved, or a mark that stays at its old place would pass the next check.
    REQUIRE(table.GetRows().FindRow("2317.TW") != row);
    CHECK(PumpUntil([&] { return hasMark("2317.TW"); }));
    CHECK(!hasMark("2330.TW"));
}

TEST_CASE("the menu of a row goes on meaning its symbol when that leaves the list")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    REQUIRE(PumpUntil([&] { return FindPane(client.Frame(), PaneMode::Quote); }));
    auto& table = dynamic_cast<CQuotePaneWnd&>(*FindPane(client.Frame(), PaneMode::Quote));
    const int row = table.GetRows().FindRow("2317.TW");
    bool isMeant = false;
    WhenModal([&](CWnd& menu) {
        CVELSymbolListMgr& lists = GetStockMgr()->GetSymbolListMgr();
        // Takes the symbol out while its menu is open. The row number serves as the index in the
        // first list, which holds as long as the table shows that list unsorted.
        REQUIRE(lists.DeleteSymbolList(lists.GetLists().front().id, row));
        lists.SaveSymbolList();
        REQUIRE(PumpUntil([&] { return table.GetRows().FindRow("2317.TW") != row; }));
        WhenModal([&](CWnd& dialog) {
            // The row no longer holds this symbol, so the text shows that the menu has kept the
            // symbol and not the row number.
            isMeant = ShowsText(dialog, "2317 鴻海");
            dialog.PostMessage(WM_COMMAND, IDCANCEL);
        });
        CHECK(ClickText(menu, "警示設定..."));
    });
    RightClick(table.GetGrid(0), table.GetGrid(0).GetCellRect(row, 1).CenterPoint());
    CHECK(PumpUntil([&] { return isMeant; }));
}
