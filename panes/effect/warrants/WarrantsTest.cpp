/*
 * Checks the chart of returns from its arithmetic up to the finished window. The first cases need
 * only numbers, for rounding, axis marks and value ranges, or a font for the layout of names. The
 * last one needs a test market and loaded color sets, then creates the window in a test page, has
 * it painted and presses on names through messages.
 */
#include "market/testing/TestMarket.h"
#include "panekit/framework/testing/TestPage.h"
#include "panes/effect/warrants/EffectChartWnd.h"
#include "platform/drawing/DC.h"
#include "tests/support/Testing.h"
#include "ui/style/ColorSet.h"

TEST_CASE("values round to steps away from each other")
{
    // The rounding goes by direction and not by size: Upper takes -7 to the greater -5, and Lower
    // takes it to -10.
    CHECK(RoundToStep(-7, 5, RoundTo::Upper) == -5);
    CHECK(RoundToStep(-7, 5, RoundTo::Lower) == -10);
    CHECK(RoundToStep(7, 5, RoundTo::Upper) == 10);
    // A range is written with its maximum first. The last two checks pin the border: a span of 20
    // still has steps of 1, and 21 already has steps of 5.
    CHECK(CalcNumberStep({250, 0}) == 10);
    CHECK(CalcNumberStep({21, 0}) == 5);
    CHECK(CalcNumberStep({20, 0}) == 1);
}

TEST_CASE("the marks of an axis have one at zero when it lies between them")
{
    const struct {
        double min, max;
        std::vector<double> ticks;
    } cases[] = {{-7, 23, {-10, -5, 0, 10, 25}},
                 {-3, 12, {-5, 0, 5, 10, 15}},
                 {-92, 3, {-95, -65, -35, 0, 5}},
                 {10, 10, {9.5, 10, 10.5}}};
    for (const auto& row : cases)
        CHECK(AxisTicks({row.max, row.min}, 5, 5) == row.ticks);
    CHECK(AxisTicks({}, 5, 5).empty());
}

TEST_CASE("lines have an axis of fives, bars one of tens around zero")
{
    CWarrantBar bars;
    // The item without a value leaves the range alone: 12 with a tenth more is 13.2, which rounds
    // up to 20 on both sides of zero.
    bars.SetData({{.value = -3.0}, {.value = 12.0}, {}});
    CHECK(bars.GetValueRange() == TARange{20, -20});

    CWarrantLine lines;
    // Both ranges span all the lines together: the values -3 to 12 widen to -5 and 15, and the
    // times run from 0 to 2.
    lines.SetData({{.points = {{0, 0}, {1, -3}}}, {.points = {{2, 12}}}});
    CHECK(lines.GetValueRange() == TARange{15, -5});
    CHECK(lines.GetTimeRange() == TARange{2, 0});
    lines.SetData({{.points = {{0, 10}, {1, 10}}}});
    CHECK(lines.GetValueRange() == TARange{15, 5});
}

TEST_CASE("names below bars take two rows, then get short, then go")
{
    const CFont font;
    const int width = font.GetTextWidth("台積電群益01購"), height = font.GetHeight();
    // Ten equal names share the room. At 30 widths each has three and one row is enough; at 10
    // each has just one, and the strip starts a row higher; at 5 the names are cut to two
    // characters; at 1 they are left out.
    const auto layOut = [&](int room) {
        CTwoLineLBL names;
        names.LayoutTexts(font, {0, 100, room, 100 + 2 * height}, std::vector<CString>(10, "台積電群益01購"));
        return names;
    };
    CHECK(layOut(30 * width).GetStrip().top == 100);
    CHECK(layOut(10 * width).GetLabels().at(1).text == "台積電群益01購");
    CHECK(layOut(10 * width).GetStrip().top == 100 - height);
    CHECK(layOut(5 * width).GetLabels().at(1).text == "台積");
    CHECK(layOut(width).GetLabels().empty());
}

TEST_CASE("the chart follows its warrants, and a click on a name chooses one")
{
    CTestMarket market;
    LoadColorSets();
    CTestPage page{{700, 400}};
    CEffectChartWnd chart;
    REQUIRE(chart.Create(nullptr, "", WS_CHILD | WS_VISIBLE, page.GetClientRect(), &page, 1));
    // The last id belongs to no symbol and must not get an item, hence the two items below.
    chart.SetWarrants({"030001.TW", "030002.TW", "nothing"});
    // The names get their places when the chart is painted, so this has to come before
    // GetNameRect.
    page.UpdateWindow();

    REQUIRE(chart.GetItems().size() == 2);
    const std::vector<WarrantDataItem::Point> line = chart.GetItems()[0].points;
    CHECK(line.size() > 50);
    // Returns count from the first point of the line, so it starts at 0, and the value of the item
    // is that of its last point.
    CHECK(line.front().y == 0);
    CHECK(chart.GetItems()[0].value == line.back().y);
    KeepPicture(page, "warrant-lines");

    const CPoint name = chart.GetNameRect(1).CenterPoint();
    chart.SendMessage(WM_LBUTTONDOWN, 0, MAKELPARAM(name.x, name.y));
    CHECK(chart.GetChosen() == "030002.TW");

    const CPoint other = chart.GetNameRect(0).CenterPoint();
    chart.SendMessage(WM_RBUTTONDOWN, 0, MAKELPARAM(other.x, other.y));  // a right click chooses the warrant, too
    CHECK(chart.GetChosen() == "030001.TW");

    chart.SetWarrants({});  // until the next paint, the user sees and presses the former names
    chart.SendMessage(WM_LBUTTONDOWN, 0, MAKELPARAM(name.x, name.y));
    CHECK(chart.GetChosen() == "030002.TW");
}
