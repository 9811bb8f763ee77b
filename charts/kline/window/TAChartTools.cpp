// CTAChartWnd: functions for the drawing tools and the inspector.
#include "charts/kline/model/BarTexts.h"
#include "charts/kline/settings/KChartModeData.h"
#include "charts/kline/window/TAChartWnd.h"

namespace {

// Returns the pixel rows for an indicator's values. The lowest value lies on the last row of its plot.
CRect ValueRowsOf(CRect plot)
{
    // The bottom of a CRect lies one row past its last row, so without this step the lowest value
    // would fall just below the plot.
    --plot.bottom;
    return plot;
}

}  // namespace

// Builds the key from the indicator, its first three arguments and the area, so a change of any of
// them gives another key. Id 1001 with arguments 6, 12 and 0 in area 2 gives "1001,6,12,0,2". An
// area without an indicator takes the base class's key.
CString CTAChartWnd::GetAreaKey(int area) const
{
    constexpr int ECONOMIC_FIGURE = 38;

    const CTASubBase* indicator = m_model.GetSubChart(area);
    if (!indicator)
        return CTABaseWnd::GetAreaKey(area);
    // This indicator is told apart by its argument text, which takes the place of the first
    // number.
    const std::string first = indicator->GetId() == ECONOMIC_FIGURE ? indicator->GetArgumentText()
                                                                    : CString(std::to_string(indicator->GetParam(0)));
    return fmt::format("{},{},{},{},{}", indicator->GetId(), first, indicator->GetParam(1), indicator->GetParam(2),
                       area);
}

// A bar outside the series gives a default point. In the price area the value is the close; in a
// sub-chart it is the indicator's first series.
CToolLogicPoint CTAChartWnd::GetBar(int area, int bar) const
{
    if (bar < 0 || bar >= m_model.GetBarCount())
        return {};
    const VELHistData& record = m_model.GetBars()[bar];
    const BarStamp stamp = m_model.GetBars().GetStamp(bar);
    CToolLogicPoint point{bar,
                          1.0 * record.close,
                          stamp.date,
                          stamp.time,
                          1.0 * record.open,
                          1.0 * record.high,
                          1.0 * record.low,
                          1.0 * record.close};
    if (const CTASubBase* indicator = m_model.GetSubChart(area)) {
        // Series are indexed by place, not by bar. Where the series is still empty, the axis
        // minimum keeps the point at a height that can be drawn.
        const double value = indicator->GetValue(0, m_model.SlotToPlace(bar));
        point.value = value != TA_EMPTY ? value : indicator->GetAxisRange().min;
    }
    return point;
}

std::optional<int> CTAChartWnd::FindBar(int, int date, int time) const
{
    return m_model.GetBars().Find({date, time});
}

bool CTAChartWnd::ShowsClosesOnly() const
{
    return m_look.mainType == MainChart::CloseLine || m_look.mainType == MainChart::DualAxis;
}

// Must use the same rows as YToValue, or a point dragged by a tool would shift when converted
// back.
int CTAChartWnd::ValueToY(int area, double value) const
{
    const CTASubBase* indicator = m_model.GetSubChart(area);
    return indicator ? indicator->ValueToY(ValueRowsOf(m_places.areas.at(area).plot), value)
                     : m_places.prices.ValueToY(value);
}

double CTAChartWnd::YToValue(int area, int y) const
{
    const CTASubBase* indicator = m_model.GetSubChart(area);
    return indicator ? indicator->YToValue(ValueRowsOf(m_places.areas.at(area).plot), y) : m_places.prices.YToValue(y);
}

CString CTAChartWnd::FormatValue(int area, double value) const
{
    return GetStockKey() ? GetTexts().FormatValue(area, value) : CString();
}

CString CTAChartWnd::FormatBarTime(const ChartPlace& place) const
{
    return CanDescribe(place) ? FormatCursorTime(m_model.GetBars()[place.point.bar], m_model.GetFrequency())
                              : CString();
}

CString CTAChartWnd::FormatPointText(const ChartPlace& place) const
{
    return CanDescribe(place) ? GetTexts().FormatPointText(place.point.bar) : CString();
}

std::vector<InspectorRow> CTAChartWnd::BuildToolTexts(const ChartPlace& place)
{
    return CanDescribe(place) ? GetTexts().BuildToolTexts(place) : std::vector<InspectorRow>();
}

void CTAChartWnd::OnInspectPoint(const std::optional<ChartPlace>& place)
{
    UpdateInspector(place);
    UpdateNewsDate(place);
}

CBarTexts CTAChartWnd::GetTexts() const
{
    return {m_model, *GetStockKey(), m_places.priceDecimals};
}

// Guards GetTexts, which dereferences the symbol, and the index into the bars: with 100 bars, 99
// passes and 100 does not.
bool CTAChartWnd::CanDescribe(const ChartPlace& place) const
{
    return GetStockKey() && place.point.bar >= 0 && place.point.bar < m_model.GetBarCount();
}
