#pragma once

#include "panes/tick/chart/ChartMarks.h"

class CColorSet;
class CDC;

// All that the tick chart paints. Two of them tell what a change in the market has to repaint.
struct ChartPicture {
    // The part of a curve that could still change when the picture was made.
    struct CurveEnd {
        int edition = 0;
        std::size_t first = 0;
        std::vector<CurvePoint> points;
    };

    void SetCurves(std::span<const Curve> ofDay);

    ChartPlan plan;
    std::span<const Curve> curves;  // the curves of the CChartDay itself, which go on growing
    std::vector<CurveEnd> curveEnds;
    std::vector<ChartMark> marks;
};

// Draws what meets the clip box.
void DrawChartPicture(CDC& dc, const ChartPicture& picture, const CTickModeData& settings, const CColorSet& colors);

// `before` and `after` must be of one CChartDay, and `after` its newest picture.
std::vector<CRect> FindChangedRects(const ChartPicture& before, const ChartPicture& after, const CRect& client);
