// What the inspector shows about a trade in the tick chart. Each `place` must come from CTickChartWnd::AtTrade, so that
// its bar is the number of the trade.
#pragma once

#include "panekit/tools/ToolTypes.h"
#include "ui/marks/InspectorRow.h"

class CChartDay;
class CColorSet;

std::vector<InspectorRow> BuildInspectorRows(const CChartDay& day, const ChartPlace& place, const CColorSet& colors);
CString DescribeTrade(const CChartDay& day, int trade);  // describes the trade in one line
CString FormatTradeTime(const CChartDay& day, int trade);
CString FormatAreaValue(const CChartDay& day, int area, double value);

// The value of the area's curve at the trade: the price, the volume of its minute, or the indicator's first line.
double GetValueAtTrade(const CChartDay& day, int area, int trade);
