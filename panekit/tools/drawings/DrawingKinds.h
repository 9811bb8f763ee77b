// All that tells one kind of drawing from another.
#pragma once

#include "panekit/tools/drawings/Figure.h"

class CToolPaneBase;

// A drawing's points, found in one area of a chart.
struct Anchors {
    const CToolPaneBase& chart;
    const ToolData& drawing;
    int area;
    std::array<int, 3> bars;
    std::array<CPoint, 3> points;
};

struct DrawingKind {
    enum class Handles { None, Points, Uprights, Box };
    // RubberBand shows while a drawing is placed: the figure, the figure with a line between the points, their box, or
    // the bars between them.
    enum class RubberBand { Figure, Line, Box, Span };
    // No second drawing of the kind is stored on the same level, or on the same bar.
    enum class Unique { No, Level, Bar };

    int tool;
    void (*build)(Figure& figure, const Anchors& anchors);
    int pointCount;
    int lineColor;                   // a number of the colour set
    std::optional<int> fillColor{};  // filled ones lie under the bars
    Handles handles = Handles::Points;
    RubberBand rubberBand = RubberBand::Figure;
    Unique unique = Unique::No;
    bool spansAllAreas = false;
    bool needsPrices = false;  // true: for the main area only
    bool hasStyle = true;      // the user may choose colour and line
    int reach = 2;             // pixels beside its lines within which the mouse hits it
};

const DrawingKind* FindDrawingKind(int tool);  // null for tools that draw nothing
