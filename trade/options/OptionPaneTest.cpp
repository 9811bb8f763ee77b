/*
 * Drives a real option pane on a test page, with prices and times from a test market, and checks
 * mainly what it paints and stores. OptionPage holds the market, the page and the pane, and its
 * helpers change settings, choose from lists and read cells. Most tests act through commands,
 * clicks, drags or market messages, then compare painted texts, table rows or settings. Painting
 * and notifications go through the message queue, so the helpers pump messages before a result is
 * read.
 */
#include "trade/options/OptionPaneWnd.h"

#include "market/testing/TestMarket.h"
#include "modules/quotes/Quotes.h"
#include "panekit/framework/testing/TestPage.h"
#include "platform/printing/PrintedTable.h"
#include "tests/support/Testing.h"

namespace {

using Pane = COptionPaneWnd;

// The market comes first because the page is created while it exists and is destroyed before it.
// The cast to a reference throws if the page has opened another kind of pane. The constructor
// turns off the cycle mode, which a new pane has on, so that the list does not move on during a
// test.
struct OptionPage {
    CTestMarket market;
    CTestPage page{{1300, 600}};
    Pane& pane = dynamic_cast<Pane&>(*page.AddPane({PaneMode::Option}).GetActivePaneWnd());

    OptionPage()
    {
        market.Do("price TXO00.TF 22210");
        Change([](COptionModeData& settings) { settings.m_cycleMode = false; });
    }

    // Edits a copy and hands it over through ApplyModeData, so that the pane reacts as to any new
    // settings.
    void Change(const std::function<void(COptionModeData&)>& change)
    {
        COptionModeData settings = pane.Settings();
        change(settings);
        pane.ApplyModeData(&settings);
        PumpMessages();
    }

    // Selecting an entry by program sends no notification, hence the explicit CBN_SELENDOK. If the
    // text is not in the list, the index is -1, SetCurSel fails and REQUIRE ends the test. A call
    // thus also proves that the entry is listed.
    void Choose(UINT comboId, cstr text)
    {
        auto& combo = dynamic_cast<CComboBox&>(*pane.GetDlgItem(comboId));
        REQUIRE(combo.SetCurSel(combo.FindStringExact(-1, text)) >= 0);
        combo.SendControlEvent(CBN_SELENDOK);
        PumpMessages();
    }

    COptGrid& Grid(UINT id) { return dynamic_cast<COptGrid&>(*pane.GetDlgItem(id)); }
    CWnd& Strikes() { return *pane.GetDlgItem(Pane::ID_STRIKES); }
    // Divides the height of the painted label by the row height: a centre at 130 with rows of 20
    // gives row 6. The strike window has no header, so nothing is subtracted. The result counts
    // from the first row in view, and a label that is not painted throws.
    int RowOf(cstr label)
    {
        return FindPaintedText(Strikes(), label).value().rect.CenterPoint().y / Grid(Pane::ID_CALL_GRID).GetRowHeight();
    }

    // Returns the text whose centre lies in the cell, or an empty string if the cell shows none.
    CString Cell(UINT gridId, int row, int column)
    {
        PumpMessages();
        for (const PaintedText& painted : GetPaintedTexts(Grid(gridId))) {
            if (Grid(gridId).GetCellRect(row, column).PtInRect(painted.rect.CenterPoint()))
                return painted.text;
        }
        return {};
    }
};

// The column of the last price with the default fields. In a transposed table the same number is
// its row.
constexpr int LAST_COLUMN = 2;

}  // namespace

TEST_CASE_FIXTURE(OptionPage, "a new table shows the first regular month around the money, prints all of it, and ticks")
{
    CHECK(ShowsText(pane, "2024/06"));
    CHECK(ShowsText(pane, "剩餘: 8天"));
    CHECK(RowOf("22200") == Grid(Pane::ID_CALL_GRID).GetVisibleRowCount() / 2);
    // Row 0 is out of view, so it has no quotes until PreparePrint subscribes to the whole table.
    // The missing record afterwards shows that printing has ended that subscription.
    market.Do("price " + pane.GetTable().GetRow(0).call + " 2340");
    CHECK(pane.PreparePrint()->rows.at(0).at(LAST_COLUMN).text == "2340.0");
    CHECK_FALSE(pane.GetTable().GetRecord(0, OptionSide::Call));

    // F4 and R4 mark the call and the put of June 2024.
    market.Do("price TXO22300F4.TF 177");
    market.Do("price TXO22300R4.TF 288");
    CHECK(Cell(Pane::ID_CALL_GRID, RowOf("22300"), LAST_COLUMN) == "177.0");
    CHECK(Cell(Pane::ID_PUT_GRID, RowOf("22300"), LAST_COLUMN) == "288.0");

    const COLORREF atTheMoney = pane.GetColorSet().GetColor(Color::SpreadQuoteLabel);
    // 22251 is 49 away from 22300 but 51 away from 22200, so the mark of the strike at the money
    // moves up by one.
    market.Do("price TXO00.TF 22251");
    CHECK(FindPaintedText(Strikes(), "22300")->color == atTheMoney);
    CHECK(FindPaintedText(Strikes(), "22200")->color != atTheMoney);
}

// Does without the fixture, because that turns off the cycle mode under test.
TEST_CASE("a new window begins at the money, though its pages turn")
{
    CTestMarket market;
    market.Do("price TXO00.TF 22210");
    CTestPage page{{1300, 600}};
    Pane& pane = dynamic_cast<Pane&>(*page.AddPane({PaneMode::Option}).GetActivePaneWnd());
    PumpMessages();
    CHECK(pane.Settings().m_cycleMode);
    CHECK(FindPaintedText(*pane.GetDlgItem(Pane::ID_STRIKES), "22200"));
}

TEST_CASE_FIXTURE(OptionPage, "computed columns follow the underlying alone")
{
    // Intrinsic value is the underlying less the strike for a call: 22210 - 22000 = 210, and 230
    // after the next price. No price of the option itself is sent.
    Change([](COptionModeData& settings) { settings.m_titleID = {Field::IntrinsicValue}; });
    CHECK(Cell(Pane::ID_CALL_GRID, RowOf("22000"), 0) == "210.00");
    market.Do("price TXO00.TF 22230");
    CHECK(Cell(Pane::ID_CALL_GRID, RowOf("22000"), 0) == "230.00");
}

TEST_CASE_FIXTURE(OptionPage, "three clicks on a head sort down, up and back, and the sides stay together")
{
    COptGrid& puts = Grid(Pane::ID_PUT_GRID);
    for (const char* first : {"TXO24200", "TXO20", "TXO20200"}) {
        Click(puts, puts.GetColumn(1).rect.CenterPoint());
        MoveMouse(puts, {0, 0});
        const OptionPair& row = pane.GetTable().GetRow(0);
        CHECK_MESSAGE(row.put.starts_with(first), row.put);
        // The first eight characters, such as TXO24200, are product and strike. They must agree,
        // or sorting has separated a call from its put.
        CHECK(row.call.Left(8) == row.put.Left(8));
        // A sorted table starts at its first row, while the natural order goes back to the strikes
        // around the money.
        CHECK((pane.GetTopRow() == 0) == pane.Settings().GetSortKey().has_value());
    }
    CHECK(pane.Settings().m_ascending == OptionSortState::Natural);
    CHECK(page.m_modifiedLevel == Modified::View);  // sorting has changed the page, which stores the order of the rows
}

TEST_CASE_FIXTURE(OptionPage, "month, product and strike are chosen from the lists")
{
    Choose(Pane::ID_LIST, "2024/06W2");
    CHECK(ShowsText(pane, "剩餘: 1天"));
    CHECK(pane.Settings().m_activeItem == "1,2024/06W2");

    Choose(Pane::ID_PRODUCT, "小台選擇權");
    CHECK(pane.GetTable().GetRow(0).call.starts_with("MXO"));
    // The pane accepts this symbol but keeps its product, as the next check shows. It refuses an
    // ordinary share.
    CHECK(SendSymbol(pane, "TSE.TW"));
    CHECK(pane.Settings().m_symbolID == "MXO.TF");
    CHECK_FALSE(SendSymbol(pane, "2330.TW"));
    CHECK(SendSymbol(pane, "TXO.TF"));

    page.Run(Pane::ID_BY_STRIKE);
    Choose(Pane::ID_LIST, "22200");
    market.Do("price TXO22200G4.TF 555");
    CHECK(Cell(Pane::ID_CALL_GRID, RowOf("2024/07"), LAST_COLUMN) == "555.0");
    // Turns the table round: months become columns and fields become rows, so the last price of
    // July moves to row LAST_COLUMN of column 2.
    Change([](COptionModeData& settings) { settings.m_fieldType = OptionHeadings::Months; });
    CHECK(Grid(Pane::ID_CALL_GRID).GetColumn(2).title == "2024/07");
    market.Do("price TXO22200G4.TF 560");
    CHECK(Cell(Pane::ID_CALL_GRID, LAST_COLUMN, 2) == "560.0");
}

TEST_CASE_FIXTURE(OptionPage, "each month's arbitrage is against the futures of that month")
{
    Change([](COptionModeData& settings) {
        settings.m_showArbitrage = true;
        settings.m_type = OptionListKind::Strikes;
        settings.m_activeItem = "2,22200";
    });
    CHECK(pane.GetTable().GetFuturesKey(RowOf("2024/08"))->GetID() == "FITXN08.TF");
    CHECK(std::abs(
              pane.GetTable().GetComputedValue(RowOf("2024/08"), OptionSide::Put, OptionField::LongArbitrage).value())
          < 100);
    Choose(Pane::ID_FUTURES, "小台指");
    CHECK(pane.GetTable().GetFuturesKey(RowOf("2024/07"))->GetID() == "FIMTX07.TF");
}

TEST_CASE_FIXTURE(OptionPage, "the spread view pairs strikes by gap and kind")
{
    page.Run(Pane::ID_SHOW_SPREADS);
    Choose(Pane::ID_GAP, "3");
    // Calls are chosen already, so this click gives a bear call spread.
    Click(*pane.GetDlgItem(Pane::ID_BEAR));
    const auto number = [&](int column) { return ToDouble(Cell(Pane::ID_SPREAD_GRID, 0, column)); };
    CHECK(pane.Settings().m_spreadQuoteType == SpreadKind::BearCall);
    // Strikes are 100 apart here, so a gap of 3 makes 300. The sold call has the lower strike and
    // is worth more, hence the positive opening price.
    CHECK(number(SpreadColumn::BoughtStrike) - number(SpreadColumn::SoldStrike) == 300);
    CHECK(number(SpreadColumn::OpeningPrice)
          == doctest::Approx(number(SpreadColumn::SoldBid) - number(SpreadColumn::BoughtAsk)));
    CHECK(number(SpreadColumn::OpeningPrice) > 0);
}

TEST_CASE_FIXTURE(OptionPage, "a strike shows its contracts below, and a marker hands its own on")
{
    Change([](COptionModeData& settings) { settings.m_showQuote = true; });
    auto& strikes = dynamic_cast<CStrikeColumnWnd&>(Strikes());
    Click(strikes, strikes.GetSpotRect({RowOf("22100")}).CenterPoint());
    CHECK(ShowsText(*pane.GetDlgItem(Pane::ID_CALL_QUOTE), "22100C"));
    CHECK(ShowsText(*pane.GetDlgItem(Pane::ID_PUT_QUOTE), "22100P"));
    // The intrinsic value of the 22100 call with the underlying at 22210.
    CHECK(ShowsText(*pane.GetDlgItem(Pane::ID_CONTRACTS), "110.00"));
    CHECK(page.m_pickedSymbol.empty());

    Click(strikes, strikes.GetSpotRect({RowOf("22300"), OptionSide::Put}).CenterPoint());
    CHECK(page.m_pickedSymbol == "TXO22300R4.TF");
}

TEST_CASE_FIXTURE(OptionPage, "a hidden table follows nothing, and catches up with a new listing when shown")
{
    Choose(Pane::ID_LIST, "2024/06W2");
    pane.SetTabActive(FALSE);
    CHECK_FALSE(pane.GetTable().GetSpot());
    // Moves the clock past the end of 2024/06W2 while the pane is hidden. Once shown, it falls
    // back to the regular month, and 2024/06W4 can be chosen.
    market.Do("time 20240613-100000");
    pane.SetTabActive(TRUE);
    CHECK(pane.Settings().m_activeItem == "1,2024/06");
    CHECK(ShowsText(pane, "剩餘: 7天"));
    Choose(Pane::ID_LIST, "2024/06W4");
}

TEST_CASE_FIXTURE(OptionPage, "a table in view keeps its month after that has ended, until the user chooses another")
{
    Choose(Pane::ID_LIST, "2024/06W2");
    const CString first = pane.GetTable().GetRow(0).call;
    market.Do("time 20240613-100000");
    market.Do("time 20240614-100000");
    auto& months = dynamic_cast<CComboBox&>(*pane.GetDlgItem(Pane::ID_LIST));
    CHECK(months.GetWindowText() == "2024/06W2");
    CHECK(pane.GetTable().GetRow(0).call == first);
    KeepPicture(pane, "options-ended");
    Choose(Pane::ID_LIST, "2024/06");
    CHECK(ShowsText(pane, "剩餘: 6天"));
    CHECK(months.FindStringExact(-1, "2024/06W2") < 0);
}

TEST_CASE_FIXTURE(OptionPage,
                  "an open list of months stands still when a trading day begins, and is renewed once closed")
{
    auto& months = dynamic_cast<CComboBox&>(*pane.GetDlgItem(Pane::ID_LIST));
    REQUIRE(months.GetLBText(0) == "2024/06W2");
    Click(months);
    market.Do("time 20240613-100000");
    CHECK(months.GetLBText(0) == "2024/06W2");
    // Picks from the list as it was opened. Had the entries moved meanwhile, the click could land
    // on another month.
    REQUIRE(ClickText(months.GetListBox(), "2024/07"));
    CHECK(pane.Settings().m_activeItem == "1,2024/07");
    CHECK(months.GetLBText(0) != "2024/06W2");
    CHECK(months.GetWindowText() == "2024/07");
}

TEST_CASE_FIXTURE(OptionPage, "a table that was scrolled keeps its place when it was higher for a while")
{
    pane.SendMessage(WM_VSCROLL, SB_BOTTOM);
    const int top = pane.GetTopRow();
    REQUIRE(top > 0);
    CWnd& frame = *pane.GetPaneFrame();
    const CRect place = frame.GetRectInParent();
    // A higher pane shows more rows, so the last possible top row is smaller for a while.
    frame.MoveWindow({place.TopLeft(), place.Size() + CSize(0, 600)});
    CHECK(pane.GetTopRow() < top);
    frame.MoveWindow(place);
    CHECK(pane.GetTopRow() == top);
}

TEST_CASE_FIXTURE(OptionPage, "before the open the title says so, and no arbitrage is shown")
{
    Change([](COptionModeData& settings) { settings.m_showArbitrage = true; });
    const auto arbitrage = [&] {
        return pane.GetTable().GetComputedValue(pane.GetTopRow(), OptionSide::Put, OptionField::SyntheticLong);
    };
    // The embedded market service opens the contracts at once, so this one is set back to its state before the opening.
    CStockKey& call = *pane.GetTable().GetRecord(pane.GetTable().GetAtTheMoneyRow(), OptionSide::Call);
    // Puts one contract back to the state before the opening. The price of the underlying then
    // makes the pane look at it again, and a trade in the contract ends the state.
    QuoteSnapshot early = NyDGetQuote(call.GetBaseAttr().handle);
    early.quote.state = TradingState::BeforeOpen;
    call.SetQuoteData(early);
    market.Do("price TXO00.TF 22211");
    CHECK(ShowsText(pane, "[盤前模擬時段]"));
    CHECK_FALSE(arbitrage());
    market.Do("price TXO22200F4.TF 230");
    CHECK_FALSE(ShowsText(pane, "[盤前模擬時段]"));
    CHECK(arbitrage());
}

TEST_CASE_FIXTURE(OptionPage, "every display type survives any size and colour style")
{
    Change([](COptionModeData& settings) { settings.m_showQuote = settings.m_showArbitrage = true; });
    page.SetStyle(2);
    for (UINT display = Pane::ID_SHOW_BOTH; display <= Pane::ID_SHOW_SPREADS; ++display) {
        page.Run(display);
        // The smallest size leaves no room for any control, so the layout has to cope with empty
        // rectangles. The last one is large enough for the texts checked below.
        for (const CSize size : {CSize(3, 3), CSize(90, 70), CSize(560, 420)}) {
            pane.MoveWindow(CRect(CPoint(), size));
            PumpMessages();
        }
        CHECK(ShowsText(pane, display == Pane::ID_SHOW_SPREADS ? "損益兩平點" : "22200"));
        KeepPicture(pane, fmt::format("options-{}", display));
    }
}

TEST_CASE_FIXTURE(OptionPage, "strikes get the room that the contracts below cannot fill")
{
    Change([](COptionModeData& settings) { settings.m_showQuote = true; });
    pane.MoveWindow({0, 0, 1900, 900});
    PumpMessages();
    // Half of the height would be 450. An edge below 550 shows that the lower area takes no more
    // than it needs, and the texts checked next show that nothing is cut off.
    CHECK(Strikes().GetWindowRect().bottom > pane.GetWindowRect().top + 550);
    for (const char* last : {"時間價值", "均價"})
        CHECK(ShowsText(pane, last));
}

TEST_CASE_FIXTURE(OptionPage, "a column sized on one side is as wide on the other, until the widths are fitted again")
{
    COptGrid &calls = Grid(Pane::ID_CALL_GRID), &puts = Grid(Pane::ID_PUT_GRID);
    const int width = puts.GetColumn(0).width;
    Drag(puts, {width, 5}, {width + 40, 5});
    CHECK(calls.GetColumn(0).width == width + 40);
    std::vector<int> own(calls.GetColumnCount());  // width 0: the column is as wide as the font size requires
    own[0] = width + 40;
    CHECK(pane.Settings().m_callGridColWidth == own);
    page.Run(Pane::ID_FIT_COLUMNS);
    CHECK(calls.GetColumn(0).width == width);

    const auto widen = [](COptGrid& grid, int column) {
        // Both values are read before the drag, which changes them.
        const int border = grid.GetColumn(column).rect.right, before = grid.GetColumn(column).width;
        Drag(grid, {border, 5}, {border + 20, 5});
        return grid.GetColumn(column).width == before + 20;
    };
    Change([](COptionModeData& settings) { settings.m_showArbitrage = true; });
    pane.MoveWindow({0, 0, 1900, 900});
    PumpMessages();
    // The number of call columns is also the index of the first column that the calls lack, so
    // this width has no counterpart to follow.
    CHECK(widen(puts, calls.GetColumnCount()));  // a column that only the puts have
    Change([](COptionModeData& settings) { settings.m_showType = OptionDisplay::Calls; });
    CHECK(widen(calls, 1));
}
