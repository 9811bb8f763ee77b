// Functions that add and remove areas of a K-line chart. They change the layout of the current frequency in the chart's
// settings.
#pragma once

#include "charts/kline/settings/KChartModeData.h"
#include "platform/core/Result.h"

// The main charts in the order in which menus and lists offer them.
constexpr std::array<int, MainChart::Count> OFFERED_MAIN_CHARTS{
    MainChart::CloseLine, MainChart::Candles,   MainChart::OhlcBars, MainChart::PointAndFigure,
    MainChart::DualAxis,  MainChart::LineBreak, MainChart::None};

// The pages of the settings sheet, as indices into m_showPan. A page whose entry there is 0 is hidden.
namespace ChartPage {
enum : int { General, MainChart, Overlays, SubCharts };
}

bool CanShowMainChart(const CKChartModeData& settings, int mainChart);

// The position of the sub-chart that has the focus; CKChartModeData::MAIN_CHART when none has.
int GetFocusedPosition(const CKChartModeData& settings);

// Inserts a sub-chart below the focused area and gives it the focus. Returns its position.
Result<int> InsertSubChart(CKChartModeData& settings);
Result<> RemoveFocusedArea(CKChartModeData& settings);
void SliceIntoAreas(CKChartModeData& settings, int count);  // shows `count` areas: candles and the first sub-charts
