// What the tick chart says about the place under the cross-hair. Its bar is a trade of the day.
#pragma once

#include "panekit/tools/ToolTypes.h"
#include "ui/marks/InspectorRow.h"

class CChartDay;
class CColorSet;

std::vector<InspectorRow> BuildInspectorRows(const CChartDay& day, const ChartPlace& place, const CColorSet& colors);
CString DescribeTrade(const CChartDay& day, int trade);  // in one line
CString FormatTradeTime(const CChartDay& day, int trade);
CString FormatAreaValue(const CChartDay& day, int area, double value);

// The height of that area's curve at the trade: its price, its minute's volume, the indicator's first line.
double GetValueAtTrade(const CChartDay& day, int area, int trade);
