/*
 * Tests the grouping of the classification, the geometry of the bubbles, and the whole pane as it
 * runs on a test page against a simulated market. Most cases share a Desk, which starts the
 * market, adds the pane to a page and turns on its optional parts. They then send window messages
 * or market commands and read the result from the tables, the page or the painted texts.
 */
#include "market/testing/TestMarket.h"
#include "panekit/framework/testing/TestPage.h"
#include "panes/sectors/SectorPaneWnd.h"

#include <doctest/doctest.h>

namespace {

// The order of the members matters: the market must run before the page creates the pane, and both
// must exist before the references are bound. They are destroyed in reverse, so the market
// outlives the page.
struct Desk {
    explicit Desk(cstr settings = "")
        : market(settings)
    {
        CSectorModeData all = pane.Settings();
        all.m_showIdxInfo = all.m_showScatter = true;
        pane.ApplyModeData(&all);
    }

    CSymbolTableWnd& Table(UINT id) const { return dynamic_cast<CSymbolTableWnd&>(*pane.GetDlgItem(id)); }

    CTestMarket market;
    CTestPage page{{1700, 900}};
    CSectorPaneWnd& pane = dynamic_cast<CSectorPaneWnd&>(*page.AddPane({PaneMode::Sector}).GetActivePaneWnd());
    CSectorGrid& sectors = pane.GetGrid();
};

}  // namespace

TEST_CASE("the classification groups its rows by market and part")
{
    // Five rows make three groups: "1,1", "1,2" and "2,". The short row is skipped. S4 claims to
    // have a part, but S3, the first row of market 2, has "0" there, so both land in one group.
    const std::vector<SectorGroup> groups = ReadSectorGroups({{"A", "1", "1", "x", "1", "S1", "one"},
                                                              {"short", "1", "1", "x"},
                                                              {"A", "1", "1", "y", "2", "S2", "two"},
                                                              {"B", "2", "0", "x", "1", "S3", "three"},
                                                              {"B", "2", "1", "y", "2", "S4", "four"}});
    REQUIRE(groups.size() == 3);
    CHECK(FindSectorGroup(groups, "", "")->key == "1,1");
    CHECK(FindSectorGroup(groups, "2", "")->symbols == std::vector<CString>{"S3", "S4"});
    CHECK(FindSectorGroup(groups, "1", "1,3") == nullptr);
}

TEST_CASE_FIXTURE(Desk, "shares add up, and bubbles and their trails agree with the table")
{
    market.Do("step 60");
    CStockkeyPoolMgr pool;
    const FlowBase base{{pool.AddPoolStockKey("TSE.TW"), pool.AddPoolStockKey("OTC.TW")}};
    double sum = 0;
    // value() throws if a sector has no share, so a missing figure fails the test instead of
    // lowering the sum unnoticed.
    for (int row = 0; row < sectors.GetRowCount(); ++row)
        sum += GetPercent(sectors.GetRowStockKey(row), Field::TurnoverShare).value();
    CHECK(sum < 100);  // funds and warrants have the rest
    CHECK(sum > 90);

    const CStockKey* symbol = pool.AddPoolStockKey("2330.TW");
    const double share = GetPercent(symbol, Field::TurnoverShare).value();
    // The tolerance of doctest grows with the value: at a share of 30, an epsilon of 0.001 allows
    // about 0.03, and the 0.02 for the trail about 0.6.
    CHECK(MakeBubbles({symbol}, base).at(0).at.x == doctest::Approx(share).epsilon(0.001));
    CHECK(BuildTrail(*symbol, base).back().x == doctest::Approx(share).epsilon(0.02));
}

TEST_CASE("a bubble stays within the plot, however large its share")
{
    const std::vector<Bubble> bubbles = {{"", "", {99, -0.2}, 99}, {"", "", {0.5, 1}, 0.5}};
    const CRect plot(40, 10, 940, 170);
    const BubbleScale scale = BubbleScale::Fit(bubbles, {}, plot);
    const CRect large = scale.GetBubbleRect(bubbles[0].at, 0.99, 2),
                small = scale.GetBubbleRect(bubbles[1].at, 0.005, 2);
    // The union equals the plot only if the bubble sticks out nowhere. An empty rectangle would
    // pass too, which the check of the width rules out.
    CHECK((plot | large) == plot);
    CHECK(large.Width() > 100);
    CHECK(small.Width() >= 4);
}

TEST_CASE_FIXTURE(Desk, "members follow the chosen sector, which stays chosen through three sorts")
{
    const CString member = Table(CSectorPaneWnd::ID_MEMBERS).GetActiveSymbolID();
    // Cleared so that the check below sees only what the key press changes.
    page.m_modifiedLevel = 0;
    pane.SendMessage(WM_KEYDOWN, VK_DOWN);
    CHECK(page.m_modifiedLevel == Modified::View);
    const CString chosen = sectors.GetRowSymbolID(1);
    CHECK(page.m_pickedSymbol == chosen);
    CHECK(Table(CSectorPaneWnd::ID_MEMBERS).GetActiveSymbolID() != member);
    CHECK(Table(CSectorPaneWnd::ID_PEERS).GetRowCount() > 0);

    // Reads the grid anew at each call, so the same lambda checks the order after every click.
    // Equal changes side by side count as sorted in both directions.
    const auto changeOf = [&](int row) { return sectors.GetRowStockKey(row)->GetField(Field::ChangePercent); };
    const auto rows = std::views::iota(0, sectors.GetRowCount());
    REQUIRE(ClickText(sectors, "漲幅%"));
    CHECK(std::ranges::is_sorted(rows, std::greater(), changeOf));
    ClickText(sectors, "漲幅%");
    CHECK(std::ranges::is_sorted(rows, std::less(), changeOf));
    ClickText(sectors, "漲幅%");
    CHECK(sectors.GetRowSymbolID(1) == chosen);
    CHECK(sectors.GetActiveSymbolID() == chosen);
}

TEST_CASE_FIXTURE(Desk, "the header and the triangles go on command, and come back")
{
    // Pending messages are handled first, so that the texts are those painted after the command.
    const auto texts = [&] {
        PumpMessages();
        std::vector<CString> shown;
        for (const PaintedText& text : GetPaintedTexts(pane))
            shown.push_back(text.text);
        return shown;
    };
    for (const UINT command : {CSectorPaneWnd::ID_SHOW_HEADER, CSectorPaneWnd::ID_SHOW_TRIANGLES}) {
        CAPTURE(command);
        const std::vector<CString> before = texts();
        pane.SendMessage(WM_COMMAND, command);
        CHECK(texts() != before);
        pane.SendMessage(WM_COMMAND, command);
        CHECK(texts() == before);
    }
}

TEST_CASE_FIXTURE(Desk, "before the next open there are no shares and no bubbles")
{
    market.Do("time 20240613-084600");
    CHECK_FALSE(pane.CanShow(Field::TurnoverShare));
    CHECK(PumpUntil([&] { return ShowsText(*pane.GetDlgItem(CSectorPaneWnd::ID_BUBBLES), "尚無資料"); }));
    CHECK(ShowsText(*pane.GetDlgItem(CSectorPaneWnd::ID_CHART), "尚無資料"));
}

// Makes its own Desk instead of using the fixture, because the delay must be in force before the
// pane asks for data. Peers depend on a chosen member, so rows there show that the members have
// come as well.
TEST_CASE("a classification and members that come late fill the pane")
{
    Desk desk("Do = delay data 60000");
    for (const UINT table : {CSectorPaneWnd::ID_MEMBERS, CSectorPaneWnd::ID_PEERS})
        CHECK(ShowsText(*desk.pane.GetDlgItem(table), "資料讀取中"));
    desk.market.Do("delay data 0");
    CHECK(PumpUntil([&] { return desk.Table(CSectorPaneWnd::ID_PEERS).GetRowCount() > 0; }));
}
