/*
 * Drives quote tables in real windows with clicks, keys, timer messages and market commands, and
 * checks the cells, the cursor and the settings that result. Desk gives each test a market of its
 * own, the list MINE and a host window. Stored sends settings through XML, which stands for
 * closing a table and opening it again. Timer messages are sent directly, so no test waits for an
 * interval. Changes that reach a table later, through posted messages, are awaited with PumpUntil
 * before the table is read.
 */
#include "app/QuoteTaker.h"
#include "app/settings/SysParam.h"
#include "market/testing/TestMarket.h"
#include "modules/login/Login.h"
#include "modules/login/TradeBoard.h"
#include "modules/quotes/Connection.h"
#include "modules/xml/XmlDoc.h"
#include "panekit/framework/testing/TestPage.h"
#include "panes/quotes/FQuoteTitle.h"
#include "panes/quotes/QuoteListEditor.h"
#include "panes/quotes/testing/TestQuoteTable.h"
#include "platform/testing/WindowTesting.h"
#include "tests/support/Testing.h"
#include "ui/style/ColorSet.h"

namespace {

using Texts = std::vector<CString>;

// The members are destroyed in reverse order: the host window goes before the market, and the
// tables that a test creates go before both.
struct Desk {
    CTestMarket market;
    CTestWindow host{{1300, 320}};

    Desk()
    {
        // These five entries make four rows: "part:" is a separator and shows as a mark above the
        // next row. So 2412.TW is entry 4 but row 3. GONE.TW has no values and appears with its
        // full id.
        market.m_stocks.GetSymbolListMgr().AddSymbolList("MINE", "mine", "2330.TW,2317.TW,part:,GONE.TW,2412.TW");
        market.Do("price 2330.TW 950");
    }

    static CQuoteModeData Mine() { return CTestQuoteTable::Showing(ListType::User, "MINE"); }
    static CQuoteModeData All() { return CTestQuoteTable::Showing(ListType::AllSymbols, ""); }
    Texts MyEntries() { return market.m_stocks.GetSymbolListMgr().FindList("MINE")->entries; }

    void TradeAtLimit(cstr id, int limitField)
    {
        // The limit is read from the symbol's own quote, so the trade hits it whatever the price
        // level is. The quote is loaded first to give that field a text.
        const auto symbol = market.m_stocks.CreateStockKey(id);
        symbol->LoadQuote();
        market.Do("price " + id + " " + symbol->GetFieldText(limitField));
    }
};

// Writes the settings as a page stores them, and reads them again.
CQuoteModeData Stored(const CQuoteModeData& settings)
{
    CXmlDoc document("Mode");
    const auto set = CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Write);
    settings.Save(*set, PAGE_VERSION);
    // This object starts with the defaults, so a setting that gets lost in Save or Load makes the
    // tests that rely on it fail.
    CQuoteModeData read;
    read.Load(*set, PAGE_VERSION);
    return read;
}

}  // namespace

TEST_CASE_FIXTURE(Desk, "a trade shows in every row of its symbol")
{
    // 2330.TW is listed twice; front and back are its two rows, and one trade must reach both.
    CTestQuoteTable table(host, CTestQuoteTable::Showing(ListType::Symbols, "2330.TW,2317.TW,2330.TW"));
    market.Do("price 2330.TW 930 7");
    const Texts prices = table.ReadColumn(Field::Last);
    CHECK(prices.front() == "930.00");
    CHECK(prices.back() == "930.00");
    CHECK(table.ReadColumn(Field::Volume).back() == "7");
}

TEST_CASE_FIXTURE(Desk, "trades above the user's limits stand out")
{
    // The trade below has a volume of 150. It exceeds a limit of 100 but not one of 150, so the
    // comparison must be strict.
    const struct {
        const char* limits;
        bool standsOut;
    } cases[] = {
        {"1,0,1,100", true},   // the volume is above 100 lots in Taiwan
        {"1,0,1,150", false},  // the volume is exactly the limit
        {"1,0,0,100", false},  // the third number is 0: this limit is switched off
        {"7,0,1,1", false},    // a limit for Hong Kong does not apply to a symbol from Taiwan
        {"1,0,1,150;1,1,1,1", false},
    };
    for (const auto& each : cases) {
        INFO(CString(each.limits));
        CQuoteModeData settings = CTestQuoteTable::Showing(ListType::Symbols, "2330.TW");
        settings.m_conditions = AttrText<AlertConditions>::Read(each.limits).value();
        // The conditions go through Stored, so this also tests that they are saved and read.
        CTestQuoteTable table(host, Stored(settings));
        market.Do("price 2330.TW 930 150");
        REQUIRE(table.ReadColumn(Field::Volume).back() == "150");
        const std::optional<PaintedText> volume = FindPaintedText(table.GetGrid(0), "150");
        REQUIRE(volume);
        // A highlighted volume is painted in the background colour. The REQUIREs before make sure
        // that the volume is there, so a missing cell cannot pass for one that is not highlighted.
        CHECK((volume->color == CColorSet().GetColor(Color::BG)) == each.standsOut);
    }
}

TEST_CASE_FIXTURE(Desk, "clicks on a head sort down, up and not at all; rows without a value stay last")
{
    TradeAtLimit("2412.TW", Field::LimitUp);
    TradeAtLimit("2317.TW", Field::LimitDown);
    CTestQuoteTable table(host, Mine());
    KeepPicture(table, "quotes-limits");
    // 2412.TW is at its upper limit, 2317.TW at its lower one and 2330.TW between them. GONE.TW
    // has no value and stays last in both directions; the third click brings back the order of the
    // list, where it stands before 2412.TW.
    for (const Texts& expected : {Texts{"2412", "2330", "2317", "GONE.TW"}, Texts{"2317", "2330", "2412", "GONE.TW"},
                                  Texts{"2330", "2317", "GONE.TW", "2412"}}) {
        Click(table.GetGrid(0), table.HeadPoint(Field::ChangePercent));
        CHECK(table.ReadColumn(Field::ID) == expected);
        // The rows move, but the chosen symbol stays the same.
        CHECK(table.GetQuoteSettings().m_symbolID == "2330.TW");
    }
    // Back in list order, the entry "part:" puts its mark above row 2, which is GONE.TW.
    CHECK(table.GetRows().GetSeparatorAbove(2));
}

TEST_CASE_FIXTURE(Desk, "prices with different decimals are sorted by what they are worth")
{
    CTestQuoteTable table(host, CTestQuoteTable::Showing(ListType::Symbols, "TWD.FX,2330.TW,FITXN*1.TF"));
    // The first click on a column of figures sorts from the largest, so FITXN*1.TF must lead and
    // TWD.FX come last.
    Click(table.GetGrid(0), table.HeadPoint(Field::Last));
    CHECK(table.GetRows().GetSymbolID(0) == "FITXN*1.TF");
    CHECK(table.GetRows().GetSymbolID(2) == "TWD.FX");
}

TEST_CASE_FIXTURE(Desk, "volumes that are shown in shares are sorted by them, whatever the lots")
{
    market.Do("price 0388.HK 298 30");  // 30 lots of 100 shares
    market.Do("price 0005.HK 71 20");   // 20 lots of 400 shares
    CTestQuoteTable table(host, CTestQuoteTable::Showing(ListType::Symbols, "0388.HK,0005.HK"));
    Click(table.GetGrid(0), table.HeadPoint(Field::Volume));
    // 20 lots of 400 are 8000 shares and 30 lots of 100 are 3000. Sorted by lots, the two rows
    // would change places.
    CHECK(table.ReadColumn(Field::Volume) == Texts{"8000", "3000"});
}

TEST_CASE_FIXTURE(Desk, "a table that sorts itself leaves the row under the mouse where it is")
{
    // These parameters are not part of Desk, so the test resets them at its end. It uses only
    // CHECK, which goes on after a failure, so the reset is reached.
    GetSysParam().FieldAutoSort = GetSysParam().FixCursorCommodity = true;
    TradeAtLimit("2412.TW", Field::LimitUp);
    TradeAtLimit("2317.TW", Field::LimitDown);
    CTestQuoteTable table(host, Mine());
    Click(table.GetGrid(0), table.HeadPoint(Field::ChangePercent));
    // The two symbols trade places: the one that led falls to its lower limit, and the one below
    // 2330.TW rises to its upper limit.
    TradeAtLimit("2412.TW", Field::LimitDown);
    TradeAtLimit("2317.TW", Field::LimitUp);

    MoveMouse(table.GetGrid(0), table.RowPoint(0));
    table.SendMessage(WM_TIMER, CQuotePaneWnd::SORT_TIMER);
    // The mouse holds 2412 in row 0, though it now has the lowest value. The other rows are sorted
    // around it, which puts the cursor's symbol 2330 in row 2.
    CHECK(table.ReadColumn(Field::ID) == Texts{"2412", "2317", "2330", "GONE.TW"});
    CHECK(table.GetRows().GetCursor() == 2);

    // With the mouse off the grid no row is held, and the next timer message sorts all of them.
    MoveMouse(table.GetTitleBar(), {1, 1});
    table.SendMessage(WM_TIMER, CQuotePaneWnd::SORT_TIMER);
    CHECK(table.ReadColumn(Field::ID) == Texts{"2317", "2330", "2412", "GONE.TW"});
    GetSysParam().ResetToDefaults();
}

TEST_CASE_FIXTURE(Desk, "a table that turns its pages by itself stays while the mouse is over it")
{
    CTestQuoteTable table(host, CTestQuoteTable::Showing(ListType::AllSymbols, "", "DAY"));
    MoveMouse(table.GetGrid(0), table.RowPoint(0));
    table.SendMessage(WM_TIMER, CQuotePaneWnd::PAGE_TIMER);
    CHECK(table.GetRows().GetTopRow() == 0);
    MoveMouse(table.GetTitleBar(), {1, 1});
    table.SendMessage(WM_TIMER, CQuotePaneWnd::PAGE_TIMER);
    CHECK(table.GetRows().GetTopRow() == table.GetRows().GetPageSize());
}

TEST_CASE_FIXTURE(Desk, "the chosen row stays in view in a table that gets lower, and in one that opens so")
{
    const CRect low(0, 0, 1300, 160);
    CTestQuoteTable table(host, All());
    const CQuoteRows& rows = table.GetRows();
    const auto isCursorInView = [](const CQuoteRows& shown) {
        return shown.GetCursor() >= shown.GetTopRow() && shown.GetCursor() < shown.GetTopRow() + shown.GetPageSize();
    };
    // This leads the cursor to the last row of the first page without scrolling, so it is the row
    // that a lower window would cut off.
    for (int row = 1; row < rows.GetPageSize(); ++row)
        PressKey(VK_DOWN);
    table.MoveWindow(low);
    CHECK(rows.GetTopRow() > 0);
    CHECK(isCursorInView(rows));

    // The second table is low from the start, so it must find the stored symbol's row without
    // having been resized.
    CTestQuoteTable second(host, Stored(table.GetQuoteSettings()), low);
    CHECK(isCursorInView(second.GetRows()));
    // At full height the first page reaches the cursor's row again, so the table must scroll back
    // to the top.
    second.MoveWindow(host.GetClientRect());
    CHECK(second.GetRows().GetTopRow() == 0);
}

TEST_CASE_FIXTURE(Desk, "a long table follows only the rows around its page, and catches up when they come")
{
    CTestQuoteTable table(host, All());
    const int row = table.GetRows().FindRow("2330.TW");
    // This goes to the end of the list that is farther from 2330.TW. Near it, the symbol could be
    // among the rows around the page, which are followed too.
    PressKey(row < table.GetRows().GetCount() / 2 ? VK_END : VK_HOME);
    table.SendMessage(WM_TIMER, CQuotePaneWnd::SUBSCRIBE_TIMER);
    int events = 0;
    const CMessageObserver counter(WM_QUOTE_EVENT, [&](const MSG& message) {
        // Only events for this table and this symbol count, as others may arrive at the same time.
        events += message.hwnd == table.m_hWnd && FromParam<const NyDNotify>(message.lParam)->symbol == "2330.TW";
    });
    market.Do("price 2330.TW 931");
    CHECK(events == 0);

    const auto shownPrice = [&] { return table.ReadColumn(Field::Last).at(row - table.GetRows().GetTopRow()); };
    // The price of 931 came while the row was not followed, so the table has to catch up when the
    // row comes into view.
    REQUIRE(SendSymbol(table, "2330.TW"));
    CHECK(shownPrice() == "931.00");
    // The subscription follows later than the scrolling; without this wait, the next price could
    // come too early to be noticed.
    CHECK(PumpUntil([&] { return table.GetRows().IsPageSubscribed(); }));
    market.Do("price 2330.TW 932");
    CHECK(shownPrice() == "932.00");

    // A table in a hidden tab receives no events, and shows the price it has missed once the tab
    // is active again.
    table.SetTabActive(FALSE);
    events = 0;
    market.Do("price 2330.TW 933");
    CHECK(events == 0);
    table.SetTabActive(TRUE);
    CHECK(shownPrice() == "933.00");
}

TEST_CASE_FIXTURE(Desk, "grids side by side go on where the one before ends")
{
    CQuoteModeData settings = All();
    settings.m_gridCount = 2;
    CTestQuoteTable table(host, settings);
    const int rows = table.GetGrid(0).GetVisibleRowCount();
    TurnWheel(table.GetGrid(0), table.RowPoint(0), -1);
    Click(table.GetGrid(1), table.RowPoint(1));
    // One notch of the wheel turns a page, which is 2 * rows with two grids. The second grid then
    // starts at row 3 * rows, and its row 1 is the one clicked.
    CHECK(table.GetRows().GetCursor() == 3 * rows + 1);
    KeepPicture(table, "quotes-two-grids");
}

TEST_CASE_FIXTURE(Desk, "width, sort and cursor follow a column that is moved, and are there at the next start")
{
    CTestQuoteTable table(host, Mine());
    CQuoteGrid& grid = table.GetGrid(0);
    const CRect head = grid.GetColumn(table.ColumnOf(Field::Last)).rect;
    Drag(grid, {head.right, 5}, {head.right + 40, 5});
    CHECK(grid.GetColumn(table.ColumnOf(Field::Last)).rect.right == head.right + 40);
    Click(grid, table.HeadPoint(Field::Last));
    // These settings are stored before the column moves. The column's number in them is out of
    // date afterwards, so the last check passes only if the sort column is found by its field.
    const CQuoteModeData closedMeanwhile = Stored(table.GetQuoteSettings());
    // The drop on the head of TotalVolume puts the column behind it. The order is kept in the
    // column set, so `again` has it too.
    Drag(grid, table.HeadPoint(Field::Last), table.HeadPoint(Field::TotalVolume));
    Click(grid, table.RowPoint(1));

    CTestQuoteTable again(host, Stored(table.GetQuoteSettings()));
    const int column = again.ColumnOf(Field::Last);
    CHECK(column == again.ColumnOf(Field::TotalVolume) + 1);
    CHECK(again.GetGrid(0).GetColumn(column).width == head.Width() + 40);
    // The first click on a price column sorts from the largest, hence false for ascending.
    CHECK(again.GetRows().GetSortKey() == SortKey{Field::Last, false});
    CHECK(again.GetRows().GetCursor() == 1);
    CHECK(CTestQuoteTable(host, closedMeanwhile).GetRows().GetSortKey() == SortKey{Field::Last, false});
}

TEST_CASE_FIXTURE(Desk, "the chooser changes the column set only with OK; columns with levels take turns")
{
    market.m_stocks.GetTitleMgr().SetTitle({"T", "turns", 5, "2,48/6"});
    CTestQuoteTable table(host, Mine());
    // The check at the start of the second round shows that Cancel has left the column set
    // unchanged.
    for (const int button : {IDCANCEL, IDOK}) {
        CHECK(table.ColumnOf(Field::ID) == 0);
        // Sending the command returns only after the dialog has closed, so the steps inside the
        // dialog are set up before it.
        WhenModal([&](CWnd& dialog) {
            dialog.GetDlgItem(CFQuoteTitle::IDC_SETS)->SetFocus();
            PressKey(VK_END);
            CHECK(ShowsText(dialog, "昨收"));
            KeepPicture(dialog, "quotes-chooser");
            Click(*dialog.GetDlgItem(button));
        });
        table.SendMessage(WM_COMMAND, CQuotePaneWnd::ID_COLUMN_SETTINGS);
    }
    // After OK the set "T" has two columns. The second has two levels: it shows 950.00 first and
    // 940.00 after the timer message.
    CHECK(table.ReadCells().front() == Texts{"台積電(2330)", "950.00"});
    table.SendMessage(WM_TIMER, CQuotePaneWnd::LEVEL_TIMER);
    CHECK(table.ReadCells().front() == Texts{"台積電(2330)", "940.00"});
}

TEST_CASE_FIXTURE(Desk, "a list edited in one table changes in the others, which keep their cursor")
{
    CTestQuoteTable other(host, Mine());
    PressKey(VK_DOWN);
    CTestQuoteTable table(host, Mine());
    // The list changes step by step: 2330 moves below 2317, 2454 is added after it and takes the
    // cursor, and the cursor goes down to GONE.TW, which is deleted. The separator before GONE.TW
    // remains.
    WhenModal([&](CWnd& dialog) {
        Click(*dialog.GetDlgItem(CSymbolEditDlg::IDC_MOVE_DOWN));
        dialog.SetDlgItemText(CSymbolEditDlg::IDC_INPUT, "2454");
        Click(*dialog.GetDlgItem(CSymbolEditDlg::IDC_ADD_AFTER));
        Click(*dialog.GetDlgItem(CSymbolEditDlg::IDC_CURSOR_DOWN));
        Click(*dialog.GetDlgItem(CSymbolEditDlg::IDC_DELETE));
        dialog.SendMessage(WM_CLOSE);
    });
    table.SendMessage(WM_COMMAND, CQuotePaneWnd::ID_EDIT_SYMBOLS);

    CHECK(MyEntries() == Texts{"2317.TW", "2330.TW", "2454.TW", "part:", "2412.TW"});
    CHECK(table.ReadColumn(Field::ID) == Texts{"2317", "2330", "2454", "2412"});
    REQUIRE(PumpUntil([&] { return other.GetRows().FindRow("2454.TW") == 2; }));
    CHECK(other.ReadCells() == table.ReadCells());
    // The cursor of the other table was on 2317 in row 1; it follows the symbol to row 0.
    CHECK(other.GetRows().GetCursor() == 0);
}

TEST_CASE_FIXTURE(Desk, "a double click takes the price that it hits, though another pane has led the cursor elsewhere")
{
    // The taker is the parent window of the table, where FindAncestor finds it. It returns true,
    // so a double click does not open the symbol's page.
    struct CTaker : CTestWindow, IQuoteTaker {
        using CTestWindow::CTestWindow;
        bool TakeQuote(CStockKey* symbol, int, OrderClick click) override
        {
            // Moving the mouse over a cell offers its quote as well, so hovering is left out of
            // the record.
            if (click != OrderClick::Hover)
                taken.emplace_back(symbol->GetID());
            return true;
        }
        Texts taken;
    } taker{{1300, 320}};
    CTestQuoteTable table(taker, Mine());
    Click(table.GetGrid(0), table.RowPoint(0));
    table.SendMessage(WM_SHOW_SYMBOL, ToParam("2412.TW"));
    REQUIRE(table.GetRows().GetCursor() != 0);
    // The message is sent alone, without the click that normally comes first and would bring the
    // cursor back to this row.
    table.GetGrid(0).SendMessage(WM_LBUTTONDBLCLK, MK_LBUTTON, PackPoint(table.RowPoint(0)));
    // The first entry comes from the click and the second from the double click, which must use
    // the row that was hit and not the cursor's 2412.TW.
    CHECK(taker.taken == Texts{"2330.TW", "2330.TW"});
    CHECK(table.GetRows().GetCursor() == 0);
}

TEST_CASE_FIXTURE(Desk, "no row is marked while the page shows a symbol that the list lacks")
{
    CTestQuoteTable table(host, Mine());
    const auto markedRow = [&] { return table.GetGrid(0).GetCursorItem(); };
    table.SendMessage(WM_SHOW_SYMBOL, ToParam("2454.TW"));
    CHECK(markedRow() == -1);
    // Position 1 in the list is also row 1, since the separator comes later. The change is
    // announced by hand in the next line, and the table marks the symbol once it is there.
    market.m_stocks.GetSymbolListMgr().InsertSymbolList("MINE", 1, "2454.TW");
    VELSCall("", -1, VelsCall::SymbolListsChanged, "");
    CHECK(PumpUntil([&] { return markedRow() == 1; }));

    // This symbol is not in the list either, so the mark goes away until a key chooses a row.
    table.SendMessage(WM_SHOW_SYMBOL, ToParam("2308.TW"));
    PressKey(VK_HOME);
    CHECK(markedRow() == 0);
}

TEST_CASE_FIXTURE(Desk, "a table opens with the page's symbol, and tells the page of another one if that has expired")
{
    const struct {
        const char *stored, *shown;
        // 2454.TW is not in MINE but still valid, so it stays the page's symbol and no row is
        // marked. The expired contract gives way to 2330.TW, the first row of MINE.
        int markedRow;
    } cases[] = {{"2454.TW", "2454.TW", -1}, {"TX520200L6.TF", "2330.TW", 0}};
    for (const auto& each : cases) {
        INFO(CString(each.stored));
        CTestPage page;
        const auto open = [&](CQuoteModeData settings) -> CQuotePaneWnd& {
            settings.m_symbolID = each.stored;
            auto pane = std::make_shared<CMultiPaneDataSet>();
            CPaneData& tab = *pane->tabs.emplace_back(std::make_shared<CPaneData>());
            tab.SetMode(PaneMode::Quote);
            // Both panes have the same sync id, so the symbol of one reaches the other.
            tab.SetSyncID(1);
            tab.AddModeData(settings.Clone());
            return dynamic_cast<CQuotePaneWnd&>(*page.AddPane(pane).GetActivePaneWnd());
        };
        // The list of the follower begins with 2317.TW. That it ends up with 2330.TW shows that
        // the symbol came from the other table and was not its own choice.
        const CQuotePaneWnd& follower = open(CTestQuoteTable::Showing(ListType::Symbols, "2317.TW,2330.TW,2454.TW"));
        const CQuotePaneWnd& table = open(Mine());
        CString symbol;
        CHECK(follower.GetSymbol(symbol));
        CHECK(symbol == each.shown);
        CHECK(table.GetSymbol(symbol));
        CHECK(symbol == each.shown);
        CHECK(table.GetGrid(0).GetCursorItem() == each.markedRow);
    }
}

TEST_CASE_FIXTURE(Desk, "holdings come when the trade service tells them, with the cursor where it was")
{
    CQuoteModeData settings = CTestQuoteTable::Showing(ListType::Holdings, ALL_HOLDINGS_LIST_ID);
    settings.m_symbolID = "2317.TW";
    CTestQuoteTable table(host, settings);
    VELSCall("", -1, VelsCall::SymbolListsChanged, "");
    PumpMessages();
    CHECK(table.ReadColumn(Field::ID).empty());

    VELSAddTS({"S", "service"});
    VELSAddTSAccount("S", {.kind = 1, .accountId = "001"});
    VELSSetTSStatus("S", TRUE);
    VELSSetAccountHolding("S", "001", 1, "2330.TW,2412.TW,2317.TW");
    const auto hasHoldings = [&] { return table.ReadColumn(Field::ID) == Texts{"2330", "2412", "2317"}; };
    REQUIRE(PumpUntil(hasHoldings));
    // The stored symbol is the last holding, so the cursor finds it in row 2 though the table
    // opened empty.
    CHECK(table.GetRows().GetCursor() == 2);

    PressKey(VK_UP);
    VELSSetTSStatus("S", FALSE);
    REQUIRE(PumpUntil([&] { return table.ReadColumn(Field::ID).empty(); }));
    VELSSetTSStatus("S", TRUE);
    VELSSetAccountHolding("S", "001", 1, "2330.TW,2412.TW,2317.TW");
    REQUIRE(PumpUntil(hasHoldings));
    // 2412.TW was chosen with the Up key before the service went off. The cursor returns to it
    // when the holdings are back.
    CHECK(table.GetRows().GetCursor() == 1);
    VELSSetTSStatus("S", FALSE);
}

TEST_CASE_FIXTURE(Desk, "the morning after an expiry has the new contracts, whether or not the line was there at night")
{
    CTestQuoteTable table(host, CTestQuoteTable::Showing(ListType::Group, "G00040,G10040010"));
    const struct {
        // The cases run on one table and build on each other: the second starts with the contract
        // that the first ended with.
        const char *line, *before, *morning, *after;
    } nights[] = {{"line on", "台指06", "20240620", "台指07"}, {"line off", "台指07", "20240718", "台指08"}};
    for (const auto& night : nights) {
        CAPTURE(night.line);
        REQUIRE(table.ReadColumn(Field::Name).front() == night.before);
        market.Do(night.line);
        market.Do(fmt::format("time {}-090000", night.morning));
        // In the second case the line returns only now, after the time has moved past the expiry,
        // so the table has to learn of the new contract late.
        market.Do("line on");
        CHECK(table.ReadColumn(Field::Name).front() == night.after);
    }
}

TEST_CASE_FIXTURE(Desk, "a list can be emptied and filled again")
{
    CListID id(ListType::User, "MINE");
    const auto rows = std::make_shared<CQuoteRows>(market.m_stocks);
    rows->Open(id);
    // The rows are sorted, so their order may differ from the list's, and each deletion must go by
    // the position in the list.
    rows->Sort(SortKey{Field::Last, true});
    CQuoteListEditor editor(rows, [] {});
    // There is one call for each entry, the separator included, though only four entries are rows.
    for (int left = 5; left > 0; --left)
        editor.DeleteCursorSymbol();
    CHECK(editor.GetCursor().symbol == "");
    editor.InsertSymbolAfter("2454.TW");
    CHECK(editor.GetCursor().symbol == "2454.TW");
}

TEST_CASE_FIXTURE(Desk, "locks decide which lists a table takes")
{
    CListID group;
    REQUIRE(market.m_stocks.GetDefaultGroupListID(group));
    const CListID sibling(ListType::User, FIRST_SYSTEM_LIST_ID);
    struct {
        bool lockList, lockCategory, takesSibling, takesGroup;
    } cases[] = {{false, false, true, true}, {false, true, true, false}, {true, false, false, false}};
    for (const auto& c : cases) {
        CQuoteModeData settings = Mine();
        settings.m_lockSymbol = c.lockList;
        settings.m_lockGroup = c.lockCategory;
        CTestQuoteTable table(host, settings);
        CHECK(SendList(table, sibling) == c.takesSibling);
        CHECK(SendList(table, group) == c.takesGroup);
        // The group is sent last, so the table holds it exactly when it was accepted.
        CHECK((table.GetStockList()->GetListID() == group) == c.takesGroup);
    }
}

TEST_CASE_FIXTURE(Desk, "an order handed on by a page is taken as far as it is sound")
{
    CTestQuoteTable table(host, All());
    SendList(table, {ListType::User, "MINE"}, "sort:2317.TW,99,2,0;Idxs:3,77,-1,3,1");
    // In the order 3,77,-1,3,1 the numbers 77 and -1 fit no row and the second 3 is a repetition,
    // so 3 and 1 remain: 2412 and 2317. The symbols not named follow in list order. The separator
    // is not counted, or 3 would be GONE.TW.
    CHECK(table.ReadColumn(Field::ID) == Texts{"2412", "2317", "2330", "GONE.TW"});
    CHECK(table.GetRows().GetCursor() == 1);
}

TEST_CASE_FIXTURE(Desk, "an address brings its symbols and the column that sorts them")
{
    CQuoteModeData settings = Mine();
    settings.SetInitParam(";SortColumn:2-IDs:2412.TW,2330.TW", FALSE);
    CHECK(*settings.GetListID() == CListID(ListType::Symbols, "2412.TW,2330.TW"));
    CHECK(settings.m_sortColumn == 2);
}

TEST_CASE_FIXTURE(Desk,
                  "a long list waits for the quotes of its hidden rows before it is sorted, unless that is cancelled")
{
    CTestQuoteTable table(host, All());
    const Texts before = table.ReadColumn(Field::ID);
    // The long delay keeps the progress at 0% until the dialog is cancelled.
    market.Do("delay data 60000");
    WhenModal([](CWnd& dialog) {
        CHECK(ShowsText(dialog, "目前進度: 0%"));
        dialog.SendMessage(WM_COMMAND, IDCANCEL);
    });
    Click(table.GetGrid(0), table.HeadPoint(Field::Last));
    CHECK(table.ReadColumn(Field::ID) == before);
    // OnHeaderClicked fetches the quotes before it touches the settings, so cancelling leaves no
    // trace of the click.
    CHECK(table.GetQuoteSettings().m_sortColumn == CQuoteModeData::NO_SORT);

    market.Do("delay data 400");
    bool wasSeen = false;
    // This only notes that the dialog appeared. Nobody presses a button, so it has to close by
    // itself once the quotes are there.
    WhenModal([&](CWnd&) { wasSeen = true; });
    Click(table.GetGrid(0), table.HeadPoint(Field::Last));
    CHECK(wasSeen);
    CHECK(table.GetRows().GetSortKey().has_value());
    CHECK(table.ReadColumn(Field::ID) != before);
}
