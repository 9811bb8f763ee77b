/*
 * Builds a chart of predictable bars and hosts it in a window, so that a test can work out the
 * pixel, value and date of a bar by hand. CBareChart maps bar numbers and values to pixels for the
 * tool code it inherits, and reports new bars and scrolling through OnBarsChanged. CBareChartPane
 * sends tool commands through the pane services that its constructor installs, and Draw makes a
 * whole stroke of a tool and two points.
 */
#include "tests/tools/BareChart.h"

#include "modules/utility/Frequency.h"
#include "panekit/framework/PaneServices.h"
#include "panekit/tools/PaneTools.h"
#include "platform/windows/WindowDC.h"
#include "ui/style/ColorSet.h"

const MessageMap CBareChart::s_messages{&CToolPaneBase::s_messages,
                                        {
                                            {WM_PAINT, &CBareChart::OnPaint},
                                            {WM_LBUTTONDOWN, &CBareChart::OnLButtonDown},
                                        }};

CBareChart::CBareChart(CToolMgr& manager)
    : m_period(FREQ_DAY)
    , m_manager(manager)
{
    for (int i = 0; i < 60; ++i)
        AddBar();
}

void CBareChart::AddBar()
{
    // The count is taken before the bar goes in, so it is the new bar's index. Bar 25 gets
    // 20240101 + 100 + 5 = 20240206; tests spell out such dates.
    constexpr int daysAMonth = 20;
    const int count = GetBarCount(MAIN_AREA);
    const double close = std::round(70 + count + 25 * std::sin(count / 5.0));
    const double open = m_bars.empty() ? close : m_bars.back().close;
    m_bars.push_back({.value = close,
                      .date = 20240101 + count / daysAMonth * 100 + count % daysAMonth,
                      .open = open,
                      .high = std::max(open, close) + 4,
                      .low = std::min(open, close) - 3,
                      .close = close});
    Invalidate();
    OnBarsChanged();
}

void CBareChart::ScrollTo(int firstBar)
{
    m_first = firstBar;
    Invalidate();
    OnBarsChanged();
}

CRect CBareChart::GetValueAxisRect(int area) const
{
    const CRect rect = GetAreaRect(area);
    return {rect.right, rect.top, rect.right + 70, rect.bottom};
}

CToolLogicPoint CBareChart::GetBar(int, int bar) const
{
    // Stored bars carry no index, so it is filled in on the copy; at() throws for a bar that does
    // not exist.
    CToolLogicPoint point = m_bars.at(bar);
    point.bar = bar;
    return point;
}

int CBareChart::ValueToY(int area, double value) const
{
    return GetAreaRect(area).bottom - static_cast<int>(std::lround(value * 2));
}

std::vector<InspectorRow> CBareChart::BuildToolTexts(const ChartPlace& place)
{
    const COLORREF ink = GetColors().GetColor(Color::Text);
    const CToolLogicPoint& bar = place.point;
    return {{"日期", FormatBarTime(place), ink, ""},
            {"最高", FormatValue(0, bar.high), ink, "U"},
            {"最低", FormatValue(0, bar.low), ink, "D"},
            {"收盤", FormatValue(0, bar.close), ink, "N"}};
}

void CBareChart::OnPaint()
{
    CPaintDC dc(this);
    const CColorSet& colors = GetColors();
    dc.FillSolidRect(GetClientRect(), colors.GetColor(Color::BG));
    dc.FrameSolidRect(PRICES, colors.GetColor(Color::ChartBorder));
    dc.FrameSolidRect(OSCILLATOR, colors.GetColor(Color::ChartBorder));
    DrawShapeDrawings(dc);
    // The index must advance for bars out of view too, hence the i++ before the test. Shapes are
    // painted before the bars and lines after them, so bars cover shapes but not lines.
    for (int i = 0; const CToolLogicPoint& bar : m_bars)
        if (const int index = i++; IsBarInView(MAIN_AREA, index))
            dc.FillSolidRect(CRect(At(index, bar.high), At(index, bar.low)).Inflated(2, 0),
                             colors.GetColor(bar.close < bar.open ? Color::ChartPriceDown : Color::ChartPriceUp));
    DrawLineDrawings(dc);
    DrawToolFeedback(dc);
}

CBareChartPane::CBareChartPane()
{
    // The services must be installed before any command is sent, because GetState and Run go
    // through them.
    InstallPaneTools();
    m_tools.Create(&m_frame);
    Create(&m_frame, m_frame.GetClientRect(), std::make_shared<CPaneData>());
    ShowWindow(SW_SHOW);
    m_chart->Create(nullptr, "", WS_CHILD | WS_VISIBLE, GetClientRect(), this, 1);
    m_chart->SetToolSymbol("2330.TW");
    m_chart->SetFocus();
}

CCmdUI CBareChartPane::GetState(UINT command)
{
    CCmdUI state(command);
    GetPaneServices().tools->OnToolCommand(*this, command, CN_UPDATE_COMMAND_UI, &state, nullptr);
    return state;
}

void CBareChartPane::Run(UINT command)
{
    GetPaneServices().tools->OnToolCommand(*this, command, CN_COMMAND, nullptr, nullptr);
}

void CBareChartPane::Choose(int tool)
{
    Run(ID_TOOL_FIRST + tool);
}

void CBareChartPane::Draw(int tool, CPoint from, CPoint to)
{
    Choose(tool);
    Drag(*m_chart, from, to);
    // Back to the pointer, because choosing the current tool again puts it away: a second Draw
    // with the same tool would otherwise draw nothing.
    Choose(Tool::Pointer);
}
