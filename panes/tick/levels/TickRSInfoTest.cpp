/*
 * Checks the order of the support and resistance list, and how it follows the current price, by
 * reading the rows that the view has drawn.
 */
#include "panes/tick/board/testing/ShownRows.h"
#include "tests/support/Testing.h"

TEST_CASE("support and resistance go from the highest down, and the price moves between them")
{
    CTestMarket market;
    CTestTickPane pane("2330.TW", OnlyKind(TickKind::SupportAndResistance), {300, 300});
    CWnd& view = *pane.GetShownView(TickKind::SupportAndResistance);
    const auto rowOf = [&](const char* label) {
        const std::vector<ShownRow> rows = GetShownRows(view);
        // The label is the last text of a row. If no row has it, the result is the number of rows.
        return std::ranges::find_if(rows, [&](const ShownRow& row) { return row.back().text == label; }) - rows.begin();
    };
    CHECK(rowOf("近高值(NH)") == 2);
    CHECK(rowOf("最低值(AL)") > rowOf("近低值(NL)"));

    market.Do("price 2330.TW 1030 1");
    // Row 0 is the heading, so 1 is the highest price in the list.
    CHECK(rowOf("現價") == 1);
    market.Do("price 2330.TW 850 1");
    CHECK(rowOf("現價") == 5);
}

TEST_CASE("a low list of support and resistance follows the price until the user scrolls, and again at his wish")
{
    CTestMarket market;
    CTestTickPane pane("2330.TW", OnlyKind(TickKind::SupportAndResistance), {300, 80});
    CWnd& view = *pane.GetShownView(TickKind::SupportAndResistance);
    market.Do("price 2330.TW 850 1");
    CHECK(ShowsText(view, "現價"));
    for (int line = 0; line < 4; ++line)
        view.SendMessage(WM_VSCROLL, SB_LINEUP);
    // The new price makes the view compose again, which would bring the current price back if the
    // list were still following.
    market.Do("price 2330.TW 851 1");
    CHECK_FALSE(ShowsText(view, "現價"));
    // This is CPriceListWnd::ID_FOLLOW, the button that resumes following.
    view.SendMessage(WM_COMMAND, 7608);
    CHECK(ShowsText(view, "現價"));
}
