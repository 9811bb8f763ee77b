/*
 * Finds where a stored drawing lies in a chart now, and paints it. Find looks up the bar of each
 * point and converts bar and value to pixels; the constructor then lets the builder of the
 * drawing's kind fill the figure. Colours and pens are not part of the figure: GetLook works them
 * out anew for each painting.
 */
#include "panekit/tools/drawings/ShownDrawing.h"

#include "panekit/tools/ToolPaneBase.h"
#include "panekit/tools/drawings/FigureBuilders.h"
#include "ui/style/ColorSet.h"
#include "ui/style/FontMgr.h"

namespace {

// True if `area` is the one in which the drawing was made. A drawing that spans all areas belongs to the main area if
// its own one no longer exists.
bool BelongsTo(const CToolPaneBase& chart, int area, const ToolData& drawing, const DrawingKind& kind)
{
    if (drawing.Period != chart.GetPeriod() || chart.GetAreaRect(area).IsRectEmpty())
        return false;
    const int own = chart.FindAreaByKey(drawing.AreaKey);
    // This is a single area even for a kind that spans all; such a drawing reaches the others
    // through its bounds, which the constructor sets to the whole plot.
    return area == (kind.spansAllAreas ? std::max(own, CToolPaneBase::MAIN_AREA) : own);
}

// Returns the bar to which a point of the drawing belongs. For a horizontal line whose bar is out of view, returns the
// middle bar, where the user can still drag the line.
std::optional<int> FindAnchorBar(const CToolPaneBase& chart, int area, const ToolPoint& point, const DrawingKind& kind)
{
    const auto bar = chart.FindBar(area, point.Date, point.Time);
    // A horizontal line passes on here even if its bar wasn't found, since its position depends on
    // the value alone.
    if (kind.tool != Tool::Horizontal || (bar && chart.IsBarInView(area, *bar)))
        return bar;
    const auto middle = chart.PointToLogical(area, chart.GetAreaRect(area).CenterPoint());
    return middle ? std::optional(middle->point.bar) : std::nullopt;
}

}  // namespace

std::optional<CShownDrawing> CShownDrawing::Find(const CToolPaneBase& chart, int area, const ToolData& drawing)
{
    const DrawingKind* kind = FindDrawingKind(drawing.ToolID);
    if (!kind || !BelongsTo(chart, area, drawing, *kind))
        return std::nullopt;

    // Entries from pointCount onwards keep their initial values, so a builder must not use more
    // points than its kind declares.
    Anchors anchors{chart, drawing, area, {}, {}};
    for (int i = 0; i < kind->pointCount; ++i) {
        const auto bar = FindAnchorBar(chart, area, drawing.Points[i], *kind);
        // One missing bar rejects the whole drawing; otherwise the builder would work with a point
        // that was never set.
        if (!bar)
            return std::nullopt;
        anchors.bars[i] = *bar;
        anchors.points[i] = chart.LogicalToPoint({area, {.bar = *bar, .value = drawing.Points[i].Value}});
    }
    return CShownDrawing(*kind, anchors);
}

std::vector<CShownDrawing> CShownDrawing::FindAll(const CToolPaneBase& chart, const ToolData& drawing)
{
    std::vector<CShownDrawing> all;
    for (int area = 0; area < chart.GetAreaCount(); ++area)
        if (auto shown = Find(chart, area, drawing))
            all.push_back(std::move(*shown));
    return all;
}

CShownDrawing::CShownDrawing(const DrawingKind& kind, const Anchors& anchors)
    : m_kind(kind)
    , m_anchors(anchors)
{
    // Must come before build, because the Add functions of the figure clip to these bounds.
    m_figure.bounds = kind.spansAllAreas ? anchors.chart.GetPlotRect() : anchors.chart.GetAreaRect(anchors.area);
    m_figure.reach = kind.reach;
    kind.build(m_figure, anchors);
}

void CShownDrawing::DrawRubberBand(CDC& dc) const
{
    const CPoint first = m_anchors.points[0], second = m_anchors.points[1];
    // Box and Span start with nothing but the bounds, so the lines of the drawing itself don't
    // appear. Figure and Line replace this by a copy of the finished figure.
    Figure band;
    band.bounds = m_figure.bounds;
    switch (m_kind.rubberBand) {
    case DrawingKind::RubberBand::Figure: band = m_figure; break;
    case DrawingKind::RubberBand::Line:
        band = m_figure;
        band.AddSegment(first, second);
        break;
    case DrawingKind::RubberBand::Box: band.AddFrame(first, second); break;
    case DrawingKind::RubberBand::Span: BuildSpan(band, m_anchors); break;
    }
    band.Draw(dc, GetLook());
}

Figure::Look CShownDrawing::GetLook() const
{
    const CColorSet& colors = m_anchors.chart.GetColors();
    // A kind without a style ignores what is stored and gets a solid line of width 1 in the tool
    // colours.
    const StyleInfo style = m_kind.hasStyle ? m_anchors.drawing.Style : StyleInfo();
    const COLORREF ground = colors.GetColor(Color::BG);
    // A line in the background colour would be invisible, so it gets the colour of the tool
    // instead. A fill may have that colour.
    const bool hasOwnLine = style.LineColor != StyleInfo::TOOL_COLOR && style.LineColor != ground;
    const bool hasOwnFill = style.FillColor != StyleInfo::TOOL_COLOR;

    NoteInfo note = m_anchors.drawing.Note;
    // Changes only the copy; the stored note keeps the colour that the user chose.
    note.TextColor = colors.ReadableOn(ground, note.TextColor);
    // The stored numbers may be out of range: a width of 0 becomes 1, and 9 becomes 5.
    return {
        .pen = {std::clamp(style.LineStyle, PS_SOLID, PS_DASHDOTDOT),
                std::clamp(style.LineWidth, 1, StyleInfo::MAX_WIDTH),
                hasOwnLine ? style.LineColor : colors.GetColor(m_kind.lineColor)},
        .fill = hasOwnFill ? style.FillColor : colors.GetColor(m_kind.fillColor.value_or(Color::BG)),
        .ground = ground,
        .labelFont = m_anchors.chart.GetToolFont().GetFont(),
        .note = std::move(note),
    };
}
