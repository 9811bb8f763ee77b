/*
 * Describes each kind of drawing in one constant row and finds the row for a tool number. A row
 * names the function that turns anchors into a figure, and sets just the properties that differ
 * from the defaults in DrawingKind. The rows don't follow the tool numbers: Segment, number 12,
 * stands second, so a number can't serve as an index. No row has a pointCount above 3, the size of
 * the arrays in Anchors. The build function of Correlation adds nothing, but it exists, so build
 * can be called through each row without a test for null.
 */
#include "panekit/tools/drawings/DrawingKinds.h"

#include "panekit/tools/drawings/FigureBuilders.h"
#include "ui/style/Colors.h"

namespace {

using Handles = DrawingKind::Handles;
using RubberBand = DrawingKind::RubberBand;
using Unique = DrawingKind::Unique;

// clang-format off
constexpr DrawingKind KINDS[] = {
    {.tool = Tool::Trend,       .build = BuildTrendLine,   .pointCount = 2, .lineColor = Color::KChartTool2},
    {.tool = Tool::Segment,     .build = BuildSegment,     .pointCount = 2, .lineColor = Color::KChartTool13,
     .reach = 1},
    {.tool = Tool::Vertical,    .build = BuildVertical,    .pointCount = 1, .lineColor = Color::KChartTool3,
     .unique = Unique::Bar, .spansAllAreas = true},
    {.tool = Tool::Horizontal,  .build = BuildHorizontal,  .pointCount = 1, .lineColor = Color::KChartTool4,
     .unique = Unique::Level},
    {.tool = Tool::Parallels,   .build = BuildParallels,   .pointCount = 3, .lineColor = Color::KChartTool5,
     .rubberBand = RubberBand::Line},
    {.tool = Tool::Retracement, .build = BuildRetracement, .pointCount = 2, .lineColor = Color::KChartTool6,
     .rubberBand = RubberBand::Line},
    {.tool = Tool::Gann,        .build = BuildGannAngles,  .pointCount = 2, .lineColor = Color::KChartTool7,
     .reach = 1},
    {.tool = Tool::FibArc,      .build = BuildFibArcs,     .pointCount = 2, .lineColor = Color::KChartTool8,
     .reach = 1},
    {.tool = Tool::FibFan,      .build = BuildFibFan,      .pointCount = 2, .lineColor = Color::KChartTool9,
     .reach = 1},
    {.tool = Tool::FibSection,  .build = BuildFibSections, .pointCount = 1, .lineColor = Color::KChartTool10,
     .handles = Handles::Uprights, .unique = Unique::Bar, .spansAllAreas = true},
    {.tool = Tool::RateBlock,   .build = BuildSpeedLines,  .pointCount = 2, .lineColor = Color::KChartTool11,
     .reach = 1},
    {.tool = Tool::Regression,  .build = BuildRegression,  .pointCount = 2, .lineColor = Color::KChartTool12,
     .rubberBand = RubberBand::Span, .needsPrices = true},
    {.tool = Tool::ArrowUp,     .build = BuildArrow,       .pointCount = 1, .lineColor = Color::KChartTool14,
     .hasStyle = false, .reach = 0},
    {.tool = Tool::ArrowDown,   .build = BuildArrow,       .pointCount = 1, .lineColor = Color::KChartTool15,
     .hasStyle = false, .reach = 0},
    {.tool = Tool::Rectangle,   .build = BuildBox<Figure::Body::Rectangle>, .pointCount = 2,
     .lineColor = Color::KChartTool16, .fillColor = Color::KChartRectBG,
     .handles = Handles::Box, .rubberBand = RubberBand::Box},
    {.tool = Tool::Circle,      .build = BuildBox<Figure::Body::Ellipse>, .pointCount = 2,
     .lineColor = Color::KChartTool17, .fillColor = Color::KChartCircleBG,
     .handles = Handles::Box, .rubberBand = RubberBand::Box, .reach = 0},
    {.tool = Tool::Note,        .build = BuildBox<Figure::Body::Note>, .pointCount = 2,
     .lineColor = Color::KChartTool18, .handles = Handles::Box, .rubberBand = RubberBand::Box, .hasStyle = false},
    {.tool = Tool::TimeSection, .build = BuildSpan,        .pointCount = 2, .lineColor = Color::KChartToolValueText,
     .handles = Handles::None, .needsPrices = true},
    {.tool = Tool::Correlation, .build = [](Figure&, const Anchors&) {}, .pointCount = 2,
     .lineColor = Color::KChartToolValueText, .handles = Handles::None, .rubberBand = RubberBand::Span,
     .needsPrices = true},
};
// clang-format on

}  // namespace

// The result points into the constant table: it stays valid while the program runs, and the caller
// must not delete it.
const DrawingKind* FindDrawingKind(int tool)
{
    // Compares the tool member from the top down, so a number may stand in one row only: a second
    // row with it would never be found.
    const auto kind = std::ranges::find(KINDS, tool, &DrawingKind::tool);
    // Numbers without a row end here, such as Pointer (0), Inspector (13), Eraser (14) or Count
    // (21), so callers must test for null.
    return kind != std::end(KINDS) ? kind : nullptr;
}
