// What the inspector tells about a trade in the chart of odd lots.
#pragma once

#include "panekit/tools/ToolTypes.h"
#include "ui/marks/InspectorRow.h"

class CChartDay;
class CColorSet;
class CStockKey;
struct Trade;

std::vector<InspectorRow> BuildOddInspectorRows(const CChartDay& day, const Trade& trade, const ChartPlace& place,
                                                const CColorSet& colors);
CString DescribeOddTrade(const CStockKey& symbol, const Trade& trade);  // describes the trade in one line
