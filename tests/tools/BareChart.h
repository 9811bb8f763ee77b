#pragma once

#include "panekit/framework/PaneWnd.h"
#include "panekit/tools/ToolMgr.h"
#include "panekit/tools/ToolPaneBase.h"
#include "panekit/tools/drawings/DrawingList.h"
#include "platform/testing/WindowTesting.h"

// CBareChart: the simplest possible chart, with daily bars above and an oscillator below. A bar is 10 pixels wide, a
// unit of value 2 pixels high.
class CBareChart : public CToolPaneBase {
public:
    static constexpr CRect PRICES{10, 10, 710, 410}, OSCILLATOR{10, 420, 710, 540};
    static constexpr int BAR_WIDTH = 10, BARS_IN_VIEW = 70;

    explicit CBareChart(CToolMgr& manager);

    void AddBar();
    void ScrollTo(int firstBar);
    // the pixel of a value in the upper area
    CPoint At(int bar, double value) const { return {BarToX(0, bar), ValueToY(0, value)}; }

    PaneKind GetPaneKind() const override { return m_kind; }
    int GetPeriod() const override { return m_period; }
    bool AcceptsTool(int tool) const override { return tool == Tool::TimeSection || CToolPaneBase::AcceptsTool(tool); }
    int GetAreaCount() const override { return 2; }
    CRect GetAreaRect(int area) const override { return area == MAIN_AREA ? PRICES : OSCILLATOR; }
    CRect GetValueAxisRect(int area) const override;
    CRect GetTimeAxisRect() const override { return {PRICES.left, OSCILLATOR.bottom, PRICES.right, 562}; }
    int GetBarCount(int) const override { return static_cast<int>(m_bars.size()); }
    CToolLogicPoint GetBar(int, int bar) const override;
    int BarToX(int, int bar) const override { return PRICES.left + (bar - m_first) * BAR_WIDTH + BAR_WIDTH / 2; }
    int XToBar(int, int x) const override { return m_first + (x - PRICES.left) / BAR_WIDTH; }
    void ScrollToBar(int, int bar) override { ScrollTo(std::clamp(m_first, bar - BARS_IN_VIEW + 1, bar)); }
    int GetBarPixelWidth() const override { return BAR_WIDTH; }
    int ValueToY(int area, double value) const override;
    double YToValue(int area, int y) const override { return (GetAreaRect(area).bottom - y) / 2.0; }
    CString FormatValue(int, double value) const override { return fmt::format("{:.2f}", value); }
    CString FormatBarTime(const ChartPlace& place) const override { return std::to_string(place.point.date); }
    std::vector<InspectorRow> BuildToolTexts(const ChartPlace& place) override;
    bool HasInfoBar() const override { return m_hasInfoBar; }
    void OnInspectPoint(const std::optional<ChartPlace>& place) override { m_inspected = place; }
    CToolMgr* GetToolMgr() const override { return &m_manager; }

    std::vector<CToolLogicPoint> m_bars;
    PaneKind m_kind = PaneKind::Bars;
    int m_period;
    bool m_hasInfoBar = false;
    std::optional<ChartPlace> m_inspected;
    int m_ownClicks = 0;  // number of presses that no drawing tool took

private:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    void OnPaint();
    void OnLButtonDown() { ++m_ownClicks; }

    CToolMgr& m_manager;
    int m_first = 0;
};

// CBareChartPane: a pane with a CBareChart of 2330.TW, in a window of its own. It has the focus.
class CBareChartPane : public CPaneWnd {
public:
    CBareChartPane();

    CCmdUI GetState(UINT command);
    void Run(UINT command);
    void Choose(int tool);
    void Draw(int tool, CPoint from, CPoint to);  // draws with a tool, and chooses the pointer again
    const std::vector<ToolData>& GetDrawings() { return m_chart->GetDrawings().GetAll(); }
    CToolPaneBase* GetToolChild() const override { return m_chart.get(); }

    CTestWindow m_frame{{790, 570}};
    CToolMgr m_tools;
    std::unique_ptr<CBareChart> m_chart = std::make_unique<CBareChart>(m_tools);
};
