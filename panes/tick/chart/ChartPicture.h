#pragma once

#include "panes/tick/chart/ChartMarks.h"

class CColorSet;
class CDC;

// All that the tick chart paints. Two of them tell what a change in the market has to repaint.
struct ChartPicture {
    ChartPlan plan;
    std::vector<Curve> curves;
    std::vector<ChartMark> marks;
};

// Draws what meets the clip box.
void DrawChartPicture(CDC& dc, const ChartPicture& picture, const CTickModeData& settings, const CColorSet& colors);

// Both must be of the same CChartDay.
std::vector<CRect> FindChangedRects(const ChartPicture& before, const ChartPicture& after, const CRect& client);
