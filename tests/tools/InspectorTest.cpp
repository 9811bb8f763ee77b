/*
 * Tests the inspector, a window of values tied to a cross-hair in the chart. The first tests drive
 * mouse, keys and bar changes through a CBareChart and read the place that it receives in
 * OnInspectPoint. The later ones need no chart: they check the column layouts and window positions
 * as pure calculations, and the value column in a window of its own.
 */
#include "panekit/tools/inspector/Inspector.h"

#include "panekit/tools/inspector/InspectWnd.h"
#include "tests/support/Testing.h"
#include "tests/tools/BareChart.h"
#include "ui/style/ColorSet.h"

namespace {

struct Fixture {
    // The body runs after all members are built, so every test starts with the inspector open on
    // the newest bar. The window is a reference into the pane's tool manager and lives as long as
    // that.
    Fixture() { pane.Choose(Tool::Inspector); }

    int GetInspectedBar() const { return chart.m_inspected ? chart.m_inspected->point.bar : -1; }
    bool ShowsCrossHairAt(int bar)
    {
        // Samples one pixel near the bottom of the lower area, at y 530, so the vertical hair must
        // cross both areas. BarToX allows for scrolling.
        return GetShownColor(chart, {chart.BarToX(0, bar), 530})
               == chart.GetColors().GetColor(Color::KChartToolValueText);
    }

    CFreshDataFolder folder;
    bool hasColors = LoadColorSets();
    CBareChartPane pane;
    CBareChart& chart = *pane.m_chart;
    CInspector& window = pane.m_tools.GetInspector();
};

}  // namespace

TEST_CASE_FIXTURE(Fixture, "the inspector starts on the newest bar and moves on with the market, but only there")
{
    CHECK(GetInspectedBar() == 59);
    // The new bar has index 60 and starts the fourth block of twenty, hence 20240401.
    chart.AddBar();
    CHECK(GetInspectedBar() == 60);
    CHECK(ShowsText(window, "20240401"));

    // A click on an older bar ends the following: neither a new bar nor a scroll may move the
    // inspector from bar 10.
    Click(chart, chart.At(10, 150));
    chart.AddBar();
    chart.ScrollTo(5);
    CHECK(GetInspectedBar() == 10);
    CHECK(ShowsCrossHairAt(10));
    CHECK(ShowsText(chart, "150.00"));
    CHECK(ShowsText(chart, "20240111"));
    CHECK(chart.HasFocus());
    KeepPicture(chart, "cross-hair");
    KeepPicture(window, "inspector");

    // Bar 10 is now left of the view, so there is no inspected place at all.
    chart.ScrollTo(11);
    CHECK(GetInspectedBar() == -1);
}

TEST_CASE_FIXTURE(Fixture, "in a chart of one day the inspector begins each day anew")
{
    chart.m_kind = PaneKind::Ticks;
    Click(chart, chart.At(10, 150));
    CHECK(ShowsText(window, "20240111"));
    chart.m_bars.clear();
    // Clearing the list tells no one, so the change is reported by hand. The inspector sat on bar
    // 10 before, yet it has to follow the newest bar again once the day starts over.
    chart.OnBarsChanged();
    CHECK_FALSE(ShowsText(window, "20240111"));
    for (const int bar : {0, 1}) {
        chart.AddBar();
        CHECK(GetInspectedBar() == bar);
    }
}

TEST_CASE_FIXTURE(Fixture, "it follows the bare mouse only with Shift or in cross-line mode, and leaves no trace")
{
    MoveMouse(chart, chart.At(20, 100));
    CHECK(GetInspectedBar() == 59);
    MoveMouse(chart, chart.At(21, 100), WithShift);
    CHECK(GetInspectedBar() == 21);

    // With an info bar the mouse leads without Shift. The hairs at the earlier places must be
    // gone, or old lines would pile up.
    chart.m_hasInfoBar = true;
    MoveMouse(chart, chart.At(30, 100));
    CHECK(ShowsCrossHairAt(30));
    CHECK_FALSE(ShowsCrossHairAt(21));
    CHECK_FALSE(ShowsCrossHairAt(59));
}

TEST_CASE_FIXTURE(Fixture, "keys step through bars and areas, and scroll at the edge")
{
    // Bar 45 is now the first in view. The key goes back 20 bars from 59 to 39, so the chart has
    // to scroll until 39 is the first.
    chart.ScrollTo(45);
    PressKey(VK_LEFT, WithControl);
    CHECK(chart.m_inspected == ChartPlace{0, chart.GetBar(0, 39)});
    CHECK(ShowsCrossHairAt(39));

    // The arrow keys must work from the inspector's window as well as from the chart.
    window.SetFocus();
    PressKey(VK_RIGHT);
    CHECK(GetInspectedBar() == 40);
    chart.SetFocus();

    // Value 4 is close to the lower edge of the upper area. The step down changes the area and
    // keeps the bar.
    Click(chart, chart.At(50, 4));
    PressKey(VK_DOWN, WithControl);
    REQUIRE(chart.m_inspected);
    CHECK(chart.m_inspected->area == 1);
    CHECK(GetInspectedBar() == 50);
}

TEST_CASE_FIXTURE(Fixture, "cross-hair and window go together")
{
    REQUIRE(window.IsWindowVisible());
    SUBCASE("closed")
    {
        window.SendMessage(WM_CLOSE);
        CHECK(pane.m_tools.GetCurrentToolID() == Tool::Pointer);
        CHECK_FALSE(ShowsCrossHairAt(59));
    }
    SUBCASE("its pane is left and comes back")
    {
        pane.ActivateDrawTools(FALSE);
        CHECK(GetInspectedBar() == -1);
        pane.ActivateDrawTools(TRUE);
        CHECK(GetInspectedBar() == 59);
        pane.Run(ID_TOOL_TOGGLE_INSPECTOR);
    }
    SUBCASE("its chart goes in the middle of a drag")
    {
        PressMouse(chart, {100, 100});
        // The chart is destroyed with the button down, so the release goes to the pane, and the
        // manager must have forgotten the chart. The fixture's chart reference is dead from here
        // on; only the window may be used below.
        pane.m_chart.reset();
        ReleaseMouse(pane, {100, 100});
        CHECK(pane.m_tools.GetActivePane() == nullptr);
    }
    // All three ways of leaving end here, with the window hidden.
    CHECK_FALSE(window.IsWindowVisible());
}

TEST_CASE("the inspector's rows spread over as many columns as the screen needs")
{
    const auto rowsPerColumn = [](CSize room) {
        std::vector<int> counts;
        for (const InspectorLayout& layout : BuildInspectorLayouts(std::vector(10, 100), 20, room))
            counts.push_back(layout.rowsPerColumn);
        return counts;
    };
    // Ten rows in 1, 2, 3, 4, 5 and 10 columns give these heights; 6 to 9 columns would only
    // repeat 2 rows. In the second case one column needs 10 * 20 = 200 pixels of height and has
    // 150. When nothing fits, one column is still offered.
    CHECK(rowsPerColumn({2000, 1000}) == std::vector{10, 5, 4, 3, 2, 1});
    CHECK(rowsPerColumn({400, 150}) == std::vector{5, 4});
    CHECK(rowsPerColumn({10, 10}) == std::vector{10});
}

TEST_CASE("the inspector stands next to the chart, else away from the cross-hair")
{
    // An inspector of 100 by 200 goes beside or above the chart if it can: left of x 300 it starts
    // at 200, above y 300 at 100. On a full screen it takes the left corner, unless the cursor at
    // 105 is too near; then it starts at 1000 - 100 = 900.
    const CRect screen(0, 0, 1000, 800);
    struct {
        const char* when;
        CRect chart;
        int x;
        CPoint corner;
    } cases[] = {
        {"room at the left", {300, 100, 1000, 800}, 500, {200, 100}},
        {"room at the right", {0, 100, 700, 800}, 500, {700, 100}},
        {"room above", {0, 300, 1000, 800}, 500, {0, 100}},
        {"no room", screen, 500, {0, 0}},
        {"no room, cursor at left", screen, 105, {900, 0}},
    };
    for (const auto& c : cases) {
        INFO(std::string(c.when));
        CHECK(PlaceInspector({100, 200}, {c.chart, c.chart, screen, screen, screen, c.x}) == c.corner);
    }
}

TEST_CASE("the inspector leaves menus and order bar free, but not the desktop beside the window")
{
    const CRect screen(0, 0, 1000, 800), page(0, 250, 800, 550), window(0, 0, 800, 800);
    // The strip beside the window is 200 wide, which is enough for 100 but not for 300. The wide
    // one goes inside the page, to the side away from the cursor: x 0, or 800 - 300 = 500.
    CHECK(PlaceInspector({100, 200}, {page, page, page, window, screen, 700}) == CPoint(800, 250));
    CHECK(PlaceInspector({300, 200}, {page, page, page, window, screen, 700}) == CPoint(0, 250));
    CHECK(PlaceInspector({300, 200}, {page, page, page, window, screen, 100}) == CPoint(500, 250));
}

TEST_CASE("the value column puts each group level with its area")
{
    const CFreshDataFolder folder;
    LoadColorSets();
    CTestWindow host({160, 420});
    CInspectWnd column;
    column.Create(&host, 1);
    column.MoveWindow(host.GetClientRect());
    // Only top and bottom matter here: the upper area ends at 260 and the lower one at 370, which
    // the checks below use as limits.
    column.SetAreas({{0, 26, 0, 260}, {0, 260, 0, 370}});
    const auto row = [](const char* label, const char* value, const char* mark = "") {
        return InspectorRow{label, value, RGB(200, 200, 200), mark};
    };
    // The first group holds the prices and the other two belong to one area each. The change and
    // the unlabelled percentage are painted as one text, below both areas.
    column.SetRows({{row("", "2024/06/12"), row("開", "940"), row("高", "955"), row("低", "938"), row("收", "950"),
                     row("漲跌", "+10"), row("量", "31K"), row("", "1.06%")},
                    {row("MA5", "941.20", "U"), row("a label far too long", "902.10", "d")},
                    {row("KD", ""), row("K", "71.5", "N")}});
    KeepPicture(column, "value-column");

    const auto topOf = [&](const char* text) { return FindPaintedText(column, text).value().rect.top; };
    CHECK(topOf("MA5") < topOf("開"));
    CHECK(topOf("收") < 260);
    CHECK(topOf("KD") >= 260);
    CHECK(topOf("+10 (1.06%)") >= 370);
    CHECK(ShowsText(column, "902.10"));
    CHECK(ShowsText(column, "a label"));

    // Without the main area its rows disappear, and the lower group moves to the top.
    column.SetMainAreaFlag(false);
    CHECK(topOf("KD") < 60);
    CHECK_FALSE(ShowsText(column, "MA5"));
}
