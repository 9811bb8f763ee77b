// Where everything of the tick chart lies in its window.
#pragma once

#include "panes/tick/chart/ChartCurves.h"
#include "panes/tick/chart/ChartScales.h"
#include "platform/core/Geometry.h"

class CChartDay;

struct AxisLabel {
    int at = 0;  // the label's y position; on the time axis its x position
    CString text;
    int color = 0;
    std::optional<int> ground{};
    bool hasGridLine = true;
    int textLeft = 0;  // on the time axis: where the text begins. A label without room has only its grid line

    bool operator==(const AxisLabel&) const = default;
};

struct AreaPlan {
    CRect rect;  // where the area lies; empty: it is not shown
    ValueScale scale;
    std::vector<AxisLabel> labels;

    bool IsShown() const { return !rect.IsRectEmpty(); }
    int ClampedY(double value) const { return std::clamp<int>(scale.ToY(value), rect.top, rect.bottom - 1); }
    bool operator==(const AreaPlan&) const = default;
};

struct ChartPlan {
    CRect frame;  // around all areas; empty: the window is too small
    CRect timeRow;
    PlaceScale places;
    std::array<AreaPlan, ChartArea::Count> areas;
    std::vector<AxisLabel> timeLabels;
    std::optional<int> referenceY;
    bool isVolumeOverlaid = false;
    int barWidth = 1;

    int GetLabelRight() const;  // the pixel column at which the labels of the value axis end
};

ChartPlan PlanChart(const CChartDay& day, const CRect& client);

// Returns the largest number of trades that the lightning chart can show.
int CountLightningColumns(int clientWidth);

const CFontRef& GetLabelFont(const CTickModeData& settings, FontKind kind = FontKind::Digits);

// The price as text, in the format of the axis labels.
CString FormatAxisPrice(const CChartDay& day, int price);
