/*
 * Checks bar rectangles, drawn pixels and axis labels, with plots whose sizes give simple scales:
 * 120 pixels for the values from -60 to 60 is one pixel per unit.
 */
#include "charts/bars/BarChart.h"
#include "platform/drawing/DC.h"
#include "tests/support/Testing.h"

namespace {

std::vector<CRect> LayOut(CBarChart& chart, std::initializer_list<double> values)
{
    CBarChartData data;
    for (double value : values)
        data.AddNextBar({{}, value, {}});
    chart.CalcLayout(CDC(), {0, 0, 120, 120}, data);
    std::vector<CRect> rects;
    for (const CBarChartData::Bar& bar : data.GetBars())
        rects.push_back(chart.GetBarRect(data, bar));
    return rects;
}

}  // namespace

TEST_CASE("upright bars grow both ways from the base, five pixels at least")
{
    CBarBottomUp chart;
    chart.SetValueRange(-60, 60);
    // The base lies at 60, in the middle. The bar of 30 reaches up to 30, that of -20 down to 80,
    // and that of 1 is stretched from one pixel to five.
    CHECK(LayOut(chart, {30, -20, 1}) == std::vector<CRect>{{0, 30, 40, 60}, {40, 60, 80, 80}, {80, 55, 120, 60}});
}

TEST_CASE("an upright bar that reaches the plot's edge is not drawn")
{
    constexpr COLORREF fill = RGB(1, 2, 3);
    CBarChartData data;
    for (const double value : {59, 60, -60})
        data.AddNextBar({.range = {}, .value = value, .label = {}, .fill = fill});
    CBarBottomUp chart;
    chart.SetValueRange(-60, 60);
    CBitmapDC dc(CSize(120, 140));
    chart.CalcLayout(dc, {0, 10, 120, 130}, data);
    chart.Draw(dc, data, BarLabels::Hidden);
    // The plot runs from 10 to 130 with the base at 70. The bar of 59 ends at 11, inside the plot,
    // while 60 and -60 end exactly at 10 and 130.
    CHECK(dc.GetPixel({20, 50}) == fill);
    CHECK(dc.GetPixel({60, 50}) != fill);
    CHECK(dc.GetPixel({100, 90}) != fill);
}

TEST_CASE("the value axis ends beyond the longest bar on both sides of the base, and its labels have a strip beside it")
{
    CBarChartData data;
    for (const double value : {95, 120})
        data.AddNextBar({.range = {}, .value = value, .label = {}});
    CBarBottomUp chart;
    chart.SetBaseValue(100);
    const std::vector<CString> labels = chart.MakeValueLabels(data);
    CHECK(Join(labels, " ") == "76 82 88 94 100 106 112 118 124");

    const CDC dc;
    const auto strips = chart.CalcLayout(dc, {0, 0, 300, 300}, data, labels, {"a", "b"});
    const CRect lower = chart.GetBarRect(data, data.GetBars()[0]), upper = chart.GetBarRect(data, data.GetBars()[1]);
    CHECK(strips.values.right == lower.left);
    CHECK(strips.items.top == 300 - dc.GetFont().GetHeight());
    // The bar of 95 hangs from the base and that of 120 stands on it, so the two meet there.
    CHECK(upper.bottom == lower.top);
}

TEST_CASE("level bars stand above each other, the longest as wide as the plot")
{
    CBarLeftOdr chart;
    // The bar of 1000 fills the width, as there are no labels to leave room for. A value of 0
    // gives an empty rectangle, and 1 would be 0.12 pixels long but gets 5.
    CHECK(LayOut(chart, {1000, 0, 1}) == std::vector<CRect>{{0, 81, 120, 120}, {0, 41, 0, 80}, {0, 1, 5, 40}});
}
