// What inspector and tips show about the trades in the tick chart. Each `place` must come from CTickChartWnd::AtTrade,
// so that its bar is the number of the trade.
#pragma once

#include "panekit/tools/ToolTypes.h"
#include "platform/core/Geometry.h"
#include "ui/marks/InspectorRow.h"

class CChartDay;
class CColorSet;
struct ChartPicture;

std::vector<InspectorRow> BuildInspectorRows(const CChartDay& day, const ChartPlace& place, const CColorSet& colors);
CString NameLinesAt(const CChartDay& day, const ChartPicture& picture, CPoint point);  // the price lines, one a row
CString DescribeTrade(const CChartDay& day, int trade);  // describes the trade in one line
CString FormatTradeTime(const CChartDay& day, int trade);
CString FormatAreaValue(const CChartDay& day, int area, double value);

// The value of the area's curve at the trade: the price, the volume of its minute, or the indicator's first line.
double GetValueAtTrade(const CChartDay& day, int area, int trade);
