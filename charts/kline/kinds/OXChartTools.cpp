// COXChartWnd: functions for the drawing tools and the inspector.
#include "charts/kline/kinds/OXChartWnd.h"
#include "charts/kline/model/BarTexts.h"
#include "charts/kline/model/BarWords.h"
#include "modules/utility/Frequency.h"
#include "platform/resources/Resources.h"
#include "ui/numbers/NumberTexts.h"

namespace {

constexpr UINT IDS_COLUMN_SUMMARY = 43752;  // %s %s 開:%s 高:%s 低:%s 收:%s

}  // namespace

// Presents a column as a bar. An index out of range gives a blank point. The second value is the
// end at which the column grows: the top if it rises, otherwise the bottom.
CToolLogicPoint COXChartWnd::GetBar(int area, int bar) const
{
    if (bar < 0 || bar >= GetBarCount(area))
        return {};
    const OXColumn& column = m_data.GetColumns()[bar];
    const auto top = static_cast<double>(column.top), bottom = static_cast<double>(column.bottom);
    return {
        bar,    column.isRising ? top : bottom,   column.date, column.sequence, static_cast<double>(column.open), top,
        bottom, static_cast<double>(column.close)};
}

int COXChartWnd::ValueToY(int, double value) const
{
    constexpr double FAR_OUT = 1e6;
    const double rows = (m_places.prices.range.max - value) / static_cast<double>(m_data.GetBoxSize());
    // Limited before the cast, as a double beyond the range of int has no defined result. With a
    // cell size of 8, a value three boxes below the maximum lies 24 pixels under the top.
    return m_places.prices.rect.top + static_cast<int>(std::clamp(rows * GetCellSize(), -FAR_OUT, FAR_OUT));
}

double COXChartWnd::YToValue(int area, int y) const
{
    // Whole steps only: with cells of 8 pixels, a point 29 pixels below the top is 3 steps down.
    // Points above the chart count as its top.
    return StepValue(area, m_places.prices.range.max, std::max(y - m_places.prices.rect.top, 0) / GetCellSize());
}

double COXChartWnd::StepValue(int, double value, int stepsDown) const
{
    return value - static_cast<double>(stepsDown * m_data.GetBoxSize());
}

CString COXChartWnd::FormatValue(int, double value) const
{
    // Chart values are prices multiplied by OX_ONE, which is divided out here.
    return GetStockKey() ? FormatFixed(value / OX_ONE, GetStockKey()->GetDecimalPt()) : CString();
}

CString COXChartWnd::FormatPointText(const ChartPlace& place) const
{
    if (!CanDescribe(place))
        return {};
    const OXColumn& column = m_data.GetColumns()[place.point.bar];
    return Format(LoadString(IDS_COLUMN_SUMMARY), GetStockKey()->GetName(),
                  FormatBarDate(m_model.GetBars()[column.startBar], FREQ_DAY), FormatPrice(column.open),
                  FormatPrice(column.high), FormatPrice(column.low), FormatPrice(column.close));
}

std::vector<InspectorRow> COXChartWnd::BuildToolTexts(const ChartPlace& place)
{
    if (!CanDescribe(place))
        return {};
    const OXColumn& column = m_data.GetColumns()[place.point.bar];
    // A column starts at a single bar, so its time is shown as a day for weeks and longer periods
    // too.
    const int frequency = CFrequencyUtility::IsDayOrLonger(m_model.GetFrequency()) ? FREQ_DAY : m_model.GetFrequency();
    std::vector rows =
        MakeTimeRows(IDS_BAR_TIME, m_model.GetBars()[column.startBar], frequency, m_model.GetChartColor(Color::Text));
    rows.push_back(MakeRow(IDS_BAR_SYMBOL, GetStockKey()->GetName()));
    // Relies on the label ids following one another in the order open, high, low, close.
    for (UINT label = IDS_BAR_OPEN; const OXPrice price : {column.open, column.high, column.low, column.close})
        rows.push_back(MakeRow(label++, FormatPrice(price)));
    rows.push_back(MakeRow(IDS_BAR_CURSOR, FormatValue(MAIN_AREA, place.point.value)));
    return rows;
}

// Formats a price with as many decimals as the symbol's smallest price step.
CString COXChartWnd::FormatPrice(OXPrice price) const
{
    // Reads the symbol without a test, so CanDescribe has to come first, as it does in both
    // callers above.
    const CStockKey& symbol = *GetStockKey();
    return FormatFixed(static_cast<double>(price) / OX_ONE, CountDecimals(symbol.PriceToDouble(symbol.FindSpread(1))));
}
