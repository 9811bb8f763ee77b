#pragma once

#include "panes/tick/chart/ChartMarks.h"

// For each side an arrow at its first order, and beside it a row for every order: buys above, sales below.
std::vector<ChartMark> LayoutOrderMarks(const CChartDay& day, const ChartPlan& plan);
