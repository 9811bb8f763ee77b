#pragma once

#include "panes/tick/chart/ChartMarks.h"

class CColorSet;
class CDC;

// All that the tick chart paints. Comparing two pictures tells what must be repainted after a change in the market.
struct ChartPicture {
    // The last points of a curve, which could still change after this picture was made.
    struct CurveEnd {
        int edition = 0;
        std::size_t first = 0;
        std::vector<CurvePoint> points;
    };

    void SetCurves(std::span<const Curve> ofDay);
    bool HasLineAt(const Curve& curve, CPoint point) const;  // true: the curve's line runs through `point` or beside it

    ChartPlan plan;
    std::span<const Curve> curves;  // the curves of a CChartDay, which goes on adding points to them
    std::vector<CurveEnd> curveEnds;
    std::vector<ChartMark> marks;
};

// Draws all parts that lie in the clip box.
void DrawChartPicture(CDC& dc, const ChartPicture& picture, const CTickModeData& settings, const CColorSet& colors);

// Returns what to repaint when `after` replaces `before`. Both must belong to the same CChartDay, and `after` must be
// its newest picture.
std::vector<CRect> FindChangedRects(const ChartPicture& before, const ChartPicture& after, const CRect& client);
