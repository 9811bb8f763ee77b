/*
 * Turns bars with ranges and values into pixel rectangles and draws them upright or level.
 * CalcLayout must run before GetBarRect and Draw: it stores the plot, the thickness of the
 * thinnest bar and a label font made to fit it, which the later steps read. The base class maps
 * positions along the axis and loops over the bars; the derived classes decide which way the axis
 * runs and how long a bar becomes. The data is not kept, so layout and drawing must be given the
 * same bars.
 */
#include "charts/bars/BarChart.h"

#include "platform/drawing/Scoped.h"

#include <cmath>

namespace {

// Maps a value linearly to whole pixels. In a range from -60 to 60 over 120 pixels, 30 lies at 90.
// An empty range gives 0 rather than a division by zero.
int Scale(double value, double from, double to, int length)
{
    return to > from ? static_cast<int>(std::lround((value - from) / (to - from) * length)) : 0;
}

}  // namespace

void CBarChartData::AddNextBar(Bar bar)
{
    // The range follows from the count alone: the third bar gets 2 to 3, whatever ranges the bars
    // before it have.
    bar.range = {1.0 * GetCount(), GetCount() + 1.0};
    AddBar(std::move(bar));
}

CBarChartData::Range CBarChartData::GetSpan() const
{
    return m_bars.empty() ? Range{} : Range{m_bars.front().range.from, m_bars.back().range.to};
}

std::vector<double> CBarChartData::GetValues() const
{
    std::vector<double> values;
    for (const Bar& bar : m_bars)
        if (bar.value)
            values.push_back(*bar.value);
    // The largest and smallest element of an empty vector are undefined, so a single 0 is
    // returned.
    return values.empty() ? std::vector{0.0} : values;
}

double CBarChartData::GetMaxValue() const
{
    return std::ranges::max(GetValues());
}

double CBarChartData::GetMinValue() const
{
    return std::ranges::min(GetValues());
}

void CBarChart::CalcLayout(const CDC& dc, const CRect& rect, const CBarChartData& data)
{
    // The plot comes first because GetAxisLength and GetOffset depend on it.
    m_plot = rect;
    m_thinnestBar = GetAxisLength();
    for (const CBarChartData::Bar& bar : data.GetBars())
        m_thinnestBar = std::min(m_thinnestBar, GetOffset(data, bar.range.to) - GetOffset(data, bar.range.from));

    LOGFONT font = dc.GetFont().GetLogFont();
    // A height of 0 would select a default size, so even bars thinner than a pixel get 1.
    font.lfHeight = std::clamp(m_thinnestBar, 1, 2 * dc.GetFont().GetHeight());
    m_labelFont = CFont(font);

    m_widestLabel = 0;
    for (const CBarChartData::Bar& bar : data.GetBars())
        m_widestLabel = std::max(m_widestLabel, m_labelFont.GetTextWidth(bar.label));
}

void CBarChart::Draw(CDC& dc, const CBarChartData& data, BarLabels labels) const
{
    const ScopedState state(dc);
    dc.SetFont(m_labelFont);
    dc.SetBkMode(TRANSPARENT);
    for (const CBarChartData::Bar& bar : data.GetBars()) {
        const CRect rect = GetBarRect(data, bar);
        if (!bar.value || rect.IsRectEmpty() || !IsInPlot(rect))
            continue;
        DrawBar(dc, bar, rect);
        dc.SetTextColor(bar.text);
        if (labels == BarLabels::Shown)
            DrawLabel(dc, bar.label, rect);
    }
}

int CBarChart::GetOffset(const CBarChartData& data, double position) const
{
    return Scale(position, data.GetSpan().from, data.GetSpan().to, GetAxisLength());
}

void CBarBottomUp::SetValueRange(double lower, double upper)
{
    m_lowerBound = lower;
    m_upperBound = upper;
}

std::vector<CString> CBarBottomUp::MakeValueLabels(const CBarChartData& data)
{
    constexpr int STEPS = 4;  // on either side of the base value
    if (data.GetCount() == 0)
        return {};
    const double reach = std::max({data.GetMaxValue() - m_baseValue, m_baseValue - data.GetMinValue(), 0.0});
    // Rounding down and adding 1 makes four steps longer than the reach, as a bar that ends on the
    // plot's edge is not drawn. For a reach of 20 the step is 6 and the axis ends 24 from the
    // base; a step of 5 would end it right at the bar.
    const double step = std::floor(reach / STEPS) + 1;
    SetValueRange(m_baseValue - STEPS * step, m_baseValue + STEPS * step);
    std::vector<CString> labels;
    for (int row = -STEPS; row <= STEPS; ++row)
        labels.push_back(std::to_string(static_cast<std::int64_t>(m_baseValue + row * step)));
    return labels;
}

CBarBottomUp::Strips CBarBottomUp::CalcLayout(const CDC& dc, const CRect& rect, const CBarChartData& data,
                                              const std::vector<CString>& valueLabels,
                                              const std::vector<CString>& itemLabels)
{
    const CFont& font = dc.GetFont();
    int valueWidth = 0;
    // The extra digit leaves a gap between the labels and the plot.
    for (const CString& label : valueLabels)
        valueWidth = std::max(valueWidth, font.GetTextWidth(label + "9"));
    CRect plot = rect;
    plot.left += valueWidth;
    plot.top += valueLabels.empty() ? 0 : font.GetHeight() / 2;  // room for the upper half of the highest label
    plot.bottom -= itemLabels.empty() ? 0 : font.GetHeight();
    CalcLayout(dc, plot, data);
    return {{rect.left, rect.top, plot.left, plot.bottom}, {plot.left, plot.bottom, plot.right, rect.bottom}};
}

CRect CBarBottomUp::GetBarRect(const CBarChartData& data, const CBarChartData::Bar& bar) const
{
    const double lowest = std::min(m_lowerBound, data.GetMinValue()),
                 highest = std::max(m_upperBound, data.GetMaxValue());
    const auto rowOf = [&](double value) { return m_plot.bottom - Scale(value, lowest, highest, m_plot.Height()); };
    const double value = bar.value.value_or(m_baseValue);
    const int base = rowOf(m_baseValue);
    // A value equal to the base gets the shortest length too, and stands above the base.
    const int length = std::max(std::abs(rowOf(value) - base), SHORTEST_BAR);
    const int top = value < m_baseValue ? base : base - length;
    return {m_plot.left + GetOffset(data, bar.range.from), top, m_plot.left + GetOffset(data, bar.range.to),
            top + length};
}

void CBarBottomUp::DrawBar(CDC& dc, const CBarChartData::Bar& bar, const CRect& rect) const
{
    dc.FillSolidRect(rect, bar.fill);
}

void CBarBottomUp::DrawLabel(CDC& dc, cstr label, const CRect& barRect) const
{
    const CRect place(barRect.left, m_plot.top + 1, barRect.left + m_labelFont.GetTextWidth(label), barRect.top - 2);
    dc.DrawText(label, place, DT_SINGLELINE | DT_BOTTOM | DT_CENTER | DT_NOPREFIX);
}

CRect CBarLeftOdr::GetBarRect(const CBarChartData& data, const CBarChartData::Bar& bar) const
{
    // The longest bar stops short of the right edge by the widest label and its gap, so that its
    // label fits.
    const int room = m_plot.Width() - m_widestLabel - GetLabelGap();
    const double value = bar.value.value_or(0);
    // A missing, zero or negative value gives an empty rectangle, which Draw skips together with
    // its label.
    const int length = value > 0 && room > 0 ? std::max(Scale(value, 0, data.GetMaxValue(), room), SHORTEST_BAR) : 0;
    // The added pixel keeps neighbouring bars apart.
    return {m_plot.left, m_plot.bottom - GetOffset(data, bar.range.to) + 1, m_plot.left + length,
            m_plot.bottom - GetOffset(data, bar.range.from)};
}

void CBarLeftOdr::DrawBar(CDC& dc, const CBarChartData::Bar& bar, const CRect& rect) const
{
    constexpr int THINNEST_WITH_BORDER = 4;
    dc.FillSolidRect(rect, bar.fill);
    if (m_thinnestBar >= THINNEST_WITH_BORDER)
        dc.FrameSolidRect(rect, bar.border);
}

void CBarLeftOdr::DrawLabel(CDC& dc, cstr label, const CRect& barRect) const
{
    const CRect place(barRect.right + GetLabelGap(), barRect.top - 1, m_plot.right, barRect.bottom);
    dc.DrawText(label, place, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
}
