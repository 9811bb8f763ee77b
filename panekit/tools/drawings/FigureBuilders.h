// Functions that fill a figure, whose bounds are already set, from a drawing's points. Unsuitable points leave it
// empty.
#pragma once

#include "panekit/tools/drawings/DrawingKinds.h"

// LineFigures.cpp
void BuildTrendLine(Figure& figure, const Anchors& anchors);
void BuildSegment(Figure& figure, const Anchors& anchors);
void BuildVertical(Figure& figure, const Anchors& anchors);
void BuildHorizontal(Figure& figure, const Anchors& anchors);
void BuildParallels(Figure& figure, const Anchors& anchors);
// Fits closing prices in pixels, so it needs the loaded bars between the first two anchors as well
// as their points.
void BuildRegression(Figure& figure, const Anchors& anchors);
void BuildArrow(Figure& figure, const Anchors& anchors);
// Takes only the x of the first two points; the height comes from the bounds.
void BuildSpan(Figure& figure, const Anchors& anchors);

// RatioFigures.cpp
void BuildRetracement(Figure& figure, const Anchors& anchors);
void BuildFibArcs(Figure& figure, const Anchors& anchors);
void BuildFibFan(Figure& figure, const Anchors& anchors);
void BuildFibSections(Figure& figure, const Anchors& anchors);
void BuildSpeedLines(Figure& figure, const Anchors& anchors);
void BuildGannAngles(Figure& figure, const Anchors& anchors);

// The shape is a template argument, so that each instance has the same signature as the other
// builders.
template <Figure::Body body>
void BuildBox(Figure& figure, const Anchors& anchors)
{
    figure.box = BoxBetween(anchors.points[0], anchors.points[1]);
    // A box that is partly outside is kept whole; one that misses the bounds altogether leaves the
    // figure empty.
    figure.body = figure.box.Intersects(figure.bounds) ? body : Figure::Body::None;
}
