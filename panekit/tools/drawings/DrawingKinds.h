// The table of drawing kinds: everything in which they differ.
#pragma once

#include "panekit/tools/drawings/Figure.h"

class CToolPaneBase;

// Anchors: the points that the user has set for a drawing, as bars and pixels of one chart area.
struct Anchors {
    const CToolPaneBase& chart;
    const ToolData& drawing;
    int area;
    std::array<int, 3> bars;
    std::array<CPoint, 3> points;
};

struct DrawingKind {
    enum class Handles { None, Points, Uprights, Box };
    // RubberBand: what the user sees while he places a drawing: only the drawing itself, also a line between its
    // points, the box between them, or the bars between them.
    enum class RubberBand { Figure, Line, Box, Span };
    // Unique: whether a chart accepts only one drawing of this kind for each price (Level) or for each bar (Bar).
    enum class Unique { No, Level, Bar };

    int tool;
    void (*build)(Figure& figure, const Anchors& anchors);
    int pointCount;
    int lineColor;                   // number of the colour in the colour set
    std::optional<int> fillColor{};  // set for filled shapes, which are drawn under the bars
    Handles handles = Handles::Points;
    RubberBand rubberBand = RubberBand::Figure;
    Unique unique = Unique::No;
    bool spansAllAreas = false;
    bool needsPrices = false;  // true: only possible in the main area
    bool hasStyle = true;      // the user may choose colour and line
    int reach = 2;             // distance in pixels at which a click still hits a line
};

const DrawingKind* FindDrawingKind(int tool);  // null for tools that draw nothing
