// CTASubBase: axis, drawing, title and the texts at the cursor.

#include "charts/indicators/TASubBase.h"
#include "modules/records/StockKey.h"
#include "platform/drawing/Scoped.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "ui/marks/DrawFunc.h"
#include "ui/numbers/VolumeTexts.h"
#include "ui/style/Colors.h"

namespace {

constexpr int LOWEST_DRAWN_PLOT = 12;  // pixels
constexpr int AXIS_GAP = 2;

// CalcValueAxis and Draw both take off this row. If just one did, labels and grid lines would be
// placed by another height than the series.
CRect WithoutBottomLine(CRect rect)
{
    --rect.bottom;
    return rect;
}

// The colour in which a line's name is written: the line's own, mixed with the text colour until it is legible.
COLORREF GetTextInk(const ITAChart& chart, COLORREF line)
{
    constexpr double LEAST_CONTRAST = 4;
    constexpr int STEP = 10;
    const COLORREF ground = chart.GetChartColor(Color::ChartBG), ink = chart.GetChartColor(Color::Text);
    COLORREF color = line;
    // Each step mixes from the original colour again, so the shares do not add up. A line that is
    // legible already keeps its colour. The loop ends at 90 percent, even if the contrast is still
    // below the limit, so some of the line's own colour remains.
    for (int percent = STEP; percent < 100 && ContrastRatio(ground, color) < LEAST_CONTRAST; percent += STEP)
        color = MixColors(line, ink, percent);
    return color;
}

const char* MarkOf(TATrend trend)
{
    switch (trend) {
    case TATrend::Up: return "U";
    case TATrend::Down: return "D";
    case TATrend::Even: return "N";
    default: return "";
    }
}

// Returns how many rows were appended, not the size of `rows`, which may hold rows of other
// indicators.
int AddRows(const std::vector<TAReading>& readings, bool withUnit, std::vector<InspectorRow>& rows)
{
    for (const TAReading& reading : readings)
        rows.push_back({reading.label, withUnit ? CString(reading.value + reading.unit) : reading.value, reading.color,
                        MarkOf(reading.trend)});
    return static_cast<int>(readings.size());
}

}  // namespace

// Stores the axis and its labels for the functions that draw, so it has to run before them and
// again when the view, the area or the values change. The returned reference is to the member,
// which the next call overwrites.
const TAValueAxis& CTASubBase::CalcValueAxis(const CStockKey& symbol, int first, int last, const CRect& area,
                                             const CFont& font)
{
    const CRect rows = WithoutBottomLine(area);
    // Must come before the labels: ValueToY and GetTexts both read m_axis.
    m_axis = BuildAxis(symbol, first, last, {rows.Height(), font.GetHeight()});
    // Without marks there are no labels and no grid lines, but the range is kept.
    if (!HasDataInRange(first, last))
        m_axis.marks.clear();

    m_labels.clear();
    for (double mark : m_axis.marks)
        m_labels.push_back({ValueToY(rows, mark), m_axis.logarithmic ? "1" : GetTexts(symbol).FormatAxisLabel(mark)});
    return m_axis;
}

// GetValueRange and GetDrawStyle are virtual, so a derived class can change the range or the style
// and still use this axis.
TAValueAxis CTASubBase::BuildAxis(const CStockKey&, int first, int last, TAAxisRoom room) const
{
    return BuildValueAxis(GetValueRange(first, last), m_spec.axis, room, GetStyleCentreLine(GetDrawStyle()));
}

std::vector<int> CTASubBase::GetAxisLabelRows() const
{
    std::vector<int> rows;
    std::ranges::transform(m_labels, std::back_inserter(rows), &AxisLabel::y);
    return rows;
}

void CTASubBase::DrawAxisLabels(CDC& dc, const CRect& axis, const CFont& font) const
{
    for (const AxisLabel& label : m_labels)
        DrawLabel(dc, axis, label, font);
}

void CTASubBase::DrawLabel(CDC& dc, const CRect& axis, const AxisLabel& label, const CFont& font) const
{
    const ScopedState state(dc);
    dc.SetFont(font);
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(m_owner.GetChartColor(Color::Text));
    // A fraction that is too wide loses its leading zero: "0.25" becomes ".25". Other texts, such
    // as "-0.25", are written in full.
    const bool isTooLong = label.text.starts_with("0.") && font.GetTextWidth(label.text) > axis.Width();
    // label.y is the centre of the text, so half the font height is taken off: with a height of
    // 14, row 50 gives a top of 43.
    dc.TextOut(axis.left, label.y - font.GetHeight() / 2, isTooLong ? CString(label.text.substr(1)) : label.text);
}

void CTASubBase::DrawAxisGridLines(CDC& dc, const CRect& area) const
{
    for (const AxisLabel& label : m_labels)
        DrawGridLine(dc, area, label.y);
}

void CTASubBase::DrawGridLine(CDC& dc, const CRect& area, int y) const
{
    CDrawFunc::DrawArtLine(dc, {area.left + 1, y}, {area.right - 1, y}, CDrawFunc::DOTTED,
                           m_owner.GetChartColor(Color::ChartGrid), m_owner.GetChartColor(Color::BG));
}

// Needs the axis from CalcValueAxis unless the indicator is an overlay. The case without data is
// handled before the height test, so even a very low sub-chart gets its placeholder.
void CTASubBase::Draw(const TADraw& draw) const
{
    if (!HasDataInRange(draw.first, draw.last)) {
        if (m_spec.IsOverlay())
            return;
        const int middle = draw.area.CenterPoint().y;
        DrawGridLine(draw.dc, draw.area, middle);
        // Moves the area to the right by its own width and the gap, so that the label starts
        // beside it: an area from 10 to 310 gives a label at 312.
        return DrawLabel(draw.dc, draw.area + CSize(draw.area.Width() + AXIS_GAP, 0), {middle, GetPlaceholderLabel()},
                         draw.font);
    }
    // RectVisible is false when the area lies outside the clipping region, which saves collecting
    // the points for nothing.
    if (draw.plot.Height() < LOWEST_DRAWN_PLOT || !draw.dc.RectVisible(draw.area))
        return;

    // An overlay shares the price scale of the main chart, including its logarithmic setting, and
    // uses the full plot. A sub-chart uses its own axis.
    const TAScale scale = m_spec.IsOverlay() ? TAScale{draw.plot, draw.prices, m_owner.IsLogScale()}
                                             : GetAxisScale(WithoutBottomLine(draw.plot));
    const ScopedClip clip(draw.dc, {draw.area.left + 1, draw.plot.top, draw.area.right - 1, draw.plot.bottom});
    DrawSeries(draw, CSeriesPainter(draw, m_owner, scale));
}

void CTASubBase::DrawSeries(const TADraw& draw, const CSeriesPainter& painter) const
{
    DrawStyle(GetDrawStyle(), *this, draw, painter);
}

// Colours by position count up from KChartLine1, so series 2 gets KChartLine1 + 2, and the line
// colours must stay consecutive. The series must exist in the spec; a class that adds others has
// to override this.
int CTASubBase::GetSeriesColor(int series) const
{
    const int color = m_spec.series[series].color;
    return color != TASeriesSpec::BY_POSITION ? color : Color::KChartLine1 + series;
}

CString CTASubBase::GetSeriesTitle(int series, bool omitName) const
{
    // A title function in the spec takes precedence and is the one place where `omitName` has an
    // effect.
    if (m_spec.title)
        return m_spec.title(m_spec, m_argument, series, omitName);
    const TASeriesSpec& spec = m_spec.series[series];
    const std::string text = LoadString(spec.text != 0 ? spec.text : m_spec.name);
    const TAParams& p = m_argument.Param;
    // The arguments are named, so a title can use them in any order or leave some out. The format
    // is known only at run time, where a faulty one makes fmt throw.
    return fmt::format(fmt::runtime(spec.title), fmt::arg("text", text), fmt::arg("p0", p[0]), fmt::arg("p1", p[1]),
                       fmt::arg("p2", p[2]), fmt::arg("p3", p[3]));
}

// The texts depend on m_axis, which is why CalcValueAxis has to precede the title and the legend.
CTAValueTexts CTASubBase::GetTexts(const CStockKey& symbol) const
{
    return {symbol, m_owner, m_axis, m_spec.number, m_spec.unit};
}

TAReading CTASubBase::ReadSeries(const CStockKey& symbol, int series, int bar, Reader reader) const
{
    const CTAValueTexts texts = GetTexts(symbol);
    const double value = GetValue(series, bar), before = GetValue(series, bar - 1);
    TAReading reading{GetSeriesTitle(series, reader == Reader::LegendWithoutName),
                      reader == Reader::Table ? texts.FormatNumber(value, series) : texts.FormatValue(value, series),
                      {},
                      GetTextInk(m_owner, m_owner.GetChartColor(GetSeriesColor(series)))};
    // Table values are plain numbers, so the unit moves into the label.
    if (reader == Reader::Table)
        reading.label = WithUnit(reading.label, texts.GetNumberUnit(series));
    // An unknown value keeps its label, text and colour but gets neither unit nor trend.
    if (!texts.IsKnown(value))
        return reading;
    reading.unit = texts.GetUnitText(series);

    // The trend compares the shown texts, so that equal texts count as unchanged. The bars of the lending indicators
    // are changes already, and have no trend.
    const bool isChange = series > 0 && (GetDrawStyle() == TAStyle::Lending || GetDrawStyle() == TAStyle::LendingSales);
    if (texts.IsKnown(before) && !isChange)
        reading.trend = reading.value == texts.FormatValue(before, series) ? TATrend::Even
                        : value > before                                   ? TATrend::Up
                                                                           : TATrend::Down;
    return reading;
}

// Title, legend and table rows all come from here. Hidden series are skipped, so there may be
// fewer readings than series.
std::vector<TAReading> CTASubBase::GetReadings(const CStockKey& symbol, int bar, Reader reader) const
{
    std::vector<TAReading> readings;
    for (int series = 0; series < GetSeriesCount(); ++series)
        if (IsSeriesShown(series))
            readings.push_back(ReadSeries(symbol, series, bar, reader));
    return readings;
}

// Stores the layout in m_title, which DrawTitle then paints; a new bar under the cursor needs a
// new layout first.
CRect CTASubBase::LayoutTitle(const CStockKey& symbol, const TATitleFonts& fonts, const CRect& row, int bar)
{
    return m_title.Layout(GetReadings(symbol, bar, Reader::Title), fonts, row);
}

int CTASubBase::AddExtraLegendItems(std::vector<InspectorRow>& rows) const
{
    // Overlays get no caption, with ControllerCost as the exception.
    if (m_spec.IsOverlay() && m_spec.id != IndicatorId::ControllerCost)
        return 0;
    rows.push_back({LoadString(m_spec.name), {}, m_owner.GetChartColor(Color::Text), {}});
    return 1;
}

int CTASubBase::GetLegendItems(const CStockKey& symbol, int bar, std::vector<InspectorRow>& rows,
                               TALegendOptions options) const
{
    const Reader reader = options.omitName ? Reader::LegendWithoutName : Reader::Legend;
    return AddRows(GetReadings(symbol, bar, reader), options.withUnit || m_spec.legendUnit == TALegendUnit::Always,
                   rows);
}

int CTASubBase::GetVolumeLegendItems(const CStockKey& symbol, int bar, std::vector<InspectorRow>& rows) const
{
    // No unit is added to the values, because ReadSeries has put it into the labels.
    return AddRows(GetReadings(symbol, bar, Reader::Table), false, rows);
}

CString CTASubBase::FormatAxisValue(const CStockKey& symbol, double value, TAScaling scaling) const
{
    // Both tests are needed: CalcValueAxis clears the marks when there is no data but keeps the
    // range, and such an axis can still format a value.
    const bool hasNoAxis = m_axis.range == TAValueAxis{}.range && m_axis.marks.empty();
    return hasNoAxis ? GetNoValueText() : GetTexts(symbol).FormatAxisValue(value, scaling);
}

CString CTASubBase::GetUnitTextForCursor(const CStockKey& symbol) const
{
    // With TwoScales the axis belongs to the last series, so the cursor shows that unit: series 2
    // of three. Otherwise series 0 decides.
    return GetTexts(symbol).GetUnitText(GetDrawStyle() == TAStyle::TwoScales ? GetSeriesCount() - 1 : 0);
}
