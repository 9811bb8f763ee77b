/*
 * Runs the drawing tools and the inspector on a real K-line chart instead of the bare one.
 * CChartWithTools takes the place of the host's chart and supplies the tool manager and the
 * drawing store. The one test keeps six drawings throughout and checks after each change of
 * frequency or tool that they are shown or hidden as a whole.
 */
#include "charts/kline/testing/TestKChart.h"
#include "panekit/framework/PaneData.h"
#include "panekit/tools/ToolMgr.h"
#include "panekit/tools/drawings/DrawingList.h"
#include "panekit/tools/drawings/ShownDrawing.h"
#include "panekit/tools/inspector/Inspector.h"
#include "tests/support/Testing.h"

namespace {

// CChartWithTools replaces the chart of CTestKChart, which has neither tools nor a tab.
class CChartWithTools : public CTAChartWnd {
public:
    explicit CChartWithTools(CTestKChart& host)
        : CTAChartWnd(host)
    {
        // The host's own chart is hidden so that this one can fill the window. The manager is
        // created before the chart window, which hands it out through GetToolMgr.
        host.m_chart.ShowWindow(SW_HIDE);
        m_tools.Create(&host);
        Create(&host, 2);
        MoveWindow(host.GetClientRect());
        OnSymbolChanged();
        SetFocus();
    }

    CToolMgr* GetToolMgr() const override { return &m_tools; }
    CPaneData* GetToolDataOwner() const override { return &m_tab; }

    // Mutable, because the const getters above hand out pointers that allow changes.
    mutable CToolMgr m_tools;
    mutable CPaneData m_tab;
};

}  // namespace

TEST_CASE("on a K-line chart drawings come back with their frequency, and the inspector steps through the days")
{
    CTestMarket market;
    CTestKChart host("2330.TW", FREQ_DAY, {1200, 760});
    CChartWithTools window(host);
    CToolPaneBase& chart = window;
    // Points are given in percent of an area, so the strokes do not depend on the layout.
    const auto at = [&](int area, int percentRight, int percentDown) {
        const CRect rect = chart.GetAreaRect(area);
        return rect.TopLeft() + CSize(rect.Width() * percentRight / 100, rect.Height() * percentDown / 100);
    };
    const auto countShown = [&] {
        // Counts only drawings that the chart shows in exactly one place; a drawing can be stored
        // without being shown.
        return std::ranges::count_if(chart.GetDrawings().GetAll(), [&](const ToolData& drawing) {
            return CShownDrawing::FindAll(chart, drawing).size() == 1;
        });
    };

    struct {
        int tool, area;
        CPoint from, to;
    } strokes[] = {
        {Tool::Retracement, 0, {20, 80}, {60, 25}}, {Tool::Regression, 0, {60, 50}, {85, 50}},
        {Tool::Circle, 0, {35, 20}, {55, 70}},      {Tool::Vertical, 1, {30, 50}, {30, 50}},
        {Tool::Segment, 2, {20, 80}, {60, 40}},     {Tool::Horizontal, 3, {50, 60}, {50, 60}},
    };
    for (const auto& [tool, area, from, to] : strokes) {
        window.m_tools.ChooseTool(tool, chart);
        Drag(chart, at(area, from.x, from.y), at(area, to.x, to.y));
    }
    CHECK(countShown() == 6);

    window.m_tools.ChooseTool(Tool::Inspector, chart);
    // One step back from the newest day, 20240612.
    PressKey(VK_LEFT);
    REQUIRE(chart.GetInspectedPlace());
    CHECK(chart.GetInspectedPlace()->point.date == 20240611);
    CHECK(ShowsText(window.m_tools.GetInspector(), "06/11"));
    KeepPicture(chart, "kline-tools");
    KeepPicture(window.m_tools.GetInspector(), "kline-inspector");

    // At five minutes none of the six daily drawings shows, but they stay stored and all return
    // with the daily frequency. The inspector does not keep the 11th; each change puts it on the
    // newest day.
    for (const auto& [frequency, shown] : {std::pair(FREQ_5_MIN, 0), std::pair(FREQ_DAY, 6)}) {
        host.m_settings.m_freq = frequency;
        window.OnFrequencyChanged();
        CHECK(countShown() == shown);
        REQUIRE(chart.GetInspectedPlace());
        CHECK(chart.GetInspectedPlace()->point.date == 20240612);
    }

    // A drawing that waits for its third point does not take a click on a menu as that point.
    window.m_tools.ChooseTool(Tool::Parallels, chart);
    Drag(chart, at(0, 20, 20), at(0, 60, 30));
    CHECK(chart.GetTracking());
    // The point lies above the chart, at y -20. The press has to end the tracking without storing
    // the unfinished parallels, so the count stays at six.
    chart.SendMessage(WM_LBUTTONDOWN, 0, PackPoint({40, -20}));
    CHECK_FALSE(chart.GetTracking());
    CHECK(countShown() == 6);

    // An empty viewer is enough to make the time section tool available. Leaving the daily
    // frequency must then put the tool away, back to the pointer.
    window.m_tools.SetSectionViewer([](cstr, cstr, cstr) {});
    window.m_tools.ChooseTool(Tool::TimeSection, chart);
    CHECK(chart.GetCurrentToolID() == Tool::TimeSection);
    host.m_settings.m_freq = FREQ_5_MIN;
    window.OnFrequencyChanged();
    CHECK(chart.GetCurrentToolID() == Tool::Pointer);
}
