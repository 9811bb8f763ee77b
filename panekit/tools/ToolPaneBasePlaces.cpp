// CToolPaneBase: converts between pixels and chart places, and has the default implementations.
#include "panekit/tools/ToolPaneBase.h"
#include "ui/style/FontMgr.h"

namespace {

constexpr int TOOL_FONT_SIZE = 12, CROSS_HAIR_FONT_SIZE = 14;

// Returns the indicator and its first two parameters from an area's key. Areas that agree in these count as the same.
std::string_view SignificantPart(std::string_view key)
{
    constexpr int significantFields = 3;
    int commas = 0;
    const auto end =
        std::ranges::find_if(key, [&](char letter) { return letter == ',' && ++commas == significantFields; });
    return {key.begin(), end};
}

}  // namespace

CString CToolPaneBase::GetAreaKey(int area) const
{
    return area == MAIN_AREA ? "2" : fmt::format("0,{},0,0", area);
}

std::optional<int> CToolPaneBase::FindBar(int area, int date, int time) const
{
    const auto momentOf = [&](int bar) {
        const CToolLogicPoint point = GetBar(area, bar);
        return std::pair(point.date, point.time);
    };
    const auto bars = std::views::iota(0, GetBarCount(area));
    const auto found = std::ranges::lower_bound(bars, std::pair(date, time), {}, momentOf);
    return found != bars.end() && momentOf(*found) == std::pair(date, time) ? std::optional(*found) : std::nullopt;
}

double CToolPaneBase::StepValue(int area, double value, int stepsDown) const
{
    // Looks for the next pixel that has another value, since several pixels may have the same one.
    const int from = ValueToY(area, value), direction = stepsDown > 0 ? 1 : -1;
    const CRect rect = GetAreaRect(area);
    int y = from + stepsDown;
    while (y > rect.top && y < rect.bottom && ValueToY(area, YToValue(area, y)) == from)
        y += direction;
    return YToValue(area, y);
}

CString CToolPaneBase::FormatPointText(const ChartPlace& place) const
{
    return Trimmed(FormatBarTime(place) + "  " + FormatValue(place.area, place.point.value));
}

const CFontRef& CToolPaneBase::GetToolFont() const
{
    return GetFontMgr().GetFont(FontKind::Digits, TOOL_FONT_SIZE);
}

const CFontRef& CToolPaneBase::GetCrossHairFont() const
{
    return GetFontMgr().GetFont(FontKind::BoldDigits, CROSS_HAIR_FONT_SIZE);
}

CRect CToolPaneBase::GetPlotRect() const
{
    CRect all;
    for (int area = 0; area < GetAreaCount(); ++area)
        all |= GetAreaRect(area);
    return all;
}

std::vector<CRect> CToolPaneBase::FindValueLabelsUnder(int area, const CRect& tag) const
{
    std::vector<CRect> labels = GetValueLabelRects(area);
    std::erase_if(labels, [&](const CRect& label) { return !label.Intersects(tag); });
    return labels;
}

int CToolPaneBase::HitTestArea(CPoint point) const
{
    for (int area = 0; area < GetAreaCount(); ++area)
        if (GetAreaRect(area).PtInRect(point))
            return area;
    return NO_AREA;
}

// Returns the visible area that has this key, or else one with the same indicator and the same first two parameters.
int CToolPaneBase::FindAreaByKey(cstr key) const
{
    for (int area = 0; area < GetAreaCount(); ++area)
        if (!GetAreaRect(area).IsRectEmpty() && EqualsNoCase(GetAreaKey(area), key))
            return area;
    for (int area = 0; area < GetAreaCount(); ++area)
        if (!GetAreaRect(area).IsRectEmpty() && AreaHasKey(area, key))
            return area;
    return NO_AREA;
}

bool CToolPaneBase::AreaHasKey(int area, cstr key) const
{
    return EqualsNoCase(SignificantPart(GetAreaKey(area)), SignificantPart(key));
}

std::optional<ChartPlace> CToolPaneBase::PointToLogical(int area, CPoint point) const
{
    const CRect rect = area >= 0 && area < GetAreaCount() ? GetAreaRect(area) : CRect();
    if (rect.IsRectEmpty() || GetBarCount(area) == 0)
        return std::nullopt;

    int bar = std::clamp(XToBar(area, std::clamp(point.x, rect.left, rect.right - 1)), 0, GetBarCount(area) - 1);
    if (bar > 0 && BarToX(area, bar) > rect.right)
        --bar;  // the middle of this bar is beyond the right edge: take the bar before
    ChartPlace place{area, GetBar(area, bar)};
    place.point.value = YToValue(area, std::clamp(point.y, rect.top, rect.bottom - 1));
    return place;
}

CPoint CToolPaneBase::LogicalToPoint(const ChartPlace& place) const
{
    // Limits the coordinates of points far outside the chart, with which calculations could overflow.
    constexpr int farthest = 10'000'000;
    return {std::clamp(BarToX(place.area, place.point.bar), -farthest, farthest),
            std::clamp(ValueToY(place.area, place.point.value), -farthest, farthest)};
}

bool CToolPaneBase::IsBarInView(int area, int bar) const
{
    const CRect rect = area >= 0 && area < GetAreaCount() ? GetAreaRect(area) : CRect();
    if (rect.IsRectEmpty() || bar < 0 || bar >= GetBarCount(area))
        return false;
    const int x = BarToX(area, bar);
    return x >= rect.left && x <= rect.right;
}
