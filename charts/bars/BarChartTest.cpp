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
    CHECK(LayOut(chart, {30, -20, 1}) == std::vector<CRect>{{0, 30, 40, 60}, {40, 60, 80, 80}, {80, 55, 120, 60}});
}

TEST_CASE("level bars stand above each other, the longest as wide as the plot")
{
    CBarLeftOdr chart;
    CHECK(LayOut(chart, {1000, 0, 1}) == std::vector<CRect>{{0, 81, 120, 120}, {0, 41, 0, 80}, {0, 1, 5, 40}});
}
