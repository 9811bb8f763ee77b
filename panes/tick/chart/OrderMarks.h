#pragma once

#include "panes/tick/chart/ChartMarks.h"

// Marks the user's orders: for each side an arrow at its first order, and beside it a row for each order, buys above
// and sales below.
std::vector<ChartMark> LayoutOrderMarks(const CChartDay& day, const ChartPlan& plan);
