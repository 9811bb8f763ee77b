/*
 * Turns a day's data and a window size into the pixel positions of the tick chart. A planner
 * object lives for one call and fills one plan in passes that build on each other: heights, value
 * scales with their labels, the left edge that the widest label allows, and at last the time axis.
 * Value scales depend on heights alone, so they can be made while the left edge is still
 * provisional. A window that is too small yields an empty plan.
 */
#include "panes/tick/chart/ChartPlan.h"

#include "panes/tick/chart/AxisValues.h"
#include "panes/tick/chart/ChartDay.h"
#include "ui/style/Colors.h"

namespace {

constexpr int EDGE = 4;
constexpr int LABEL_GAP = 3;
constexpr int REFERENCE_STUB = 10;  // pixels at the left edge in which the curves start from the reference price
constexpr int TICK_ROOM = 5;        // pixels between the frame and the time labels
constexpr int LONE_VOLUME_PERCENT = 33;
// The least height of the price area, in pixels: in a low chart the volume area gets lower instead.
constexpr int READABLE_PRICES = 100;
constexpr int SUB_AREA_PERCENT = 22;
// An option can rise to many times its price, so the room above the reference price is this many times as large as that
// below.
constexpr int OPTION_RISE_TO_FALL = 5;
constexpr int INDICATOR_STEPS = 4;
constexpr int MIN_LINES_FOR_MARKS = 6;
constexpr int MAX_BAR_WIDTH = 4;

// Narrow windows get thinner columns so that more trades fit. The number of columns jumps at the
// steps: 200 pixels hold 100 columns of 2, but 201 pixels only 50 of 4.
int ColumnWidth(int clientWidth)
{
    return clientWidth <= 100 ? 1 : clientWidth <= 200 ? 2 : 4;
}

// The bottom of a CRect is exclusive, so the low value lies on the last row inside, bottom - 1.
ValueScale ScaleOver(const CRect& rect, double low, double high)
{
    return {{low, rect.bottom - 1}, {high, rect.top}};
}

// Computes the plan of one chart step by step: heights determine the labels, whose widths determine the rest.
class CPlanner {
public:
    CPlanner(const CChartDay& day, const CRect& client)
        : m_day(day)
        , m_ranges(day.GetRanges())
        , m_font(GetLabelFont(day.GetSettings()))
        , m_lineHeight(m_font.GetHeight())
        , m_client(client)
    {
    }

    // The order matters: gap bars need the reference line and the volume area, the left edge needs
    // the labels of the value axes, and the time axis needs the final left edge. On failure a
    // fresh plan is returned, since m_plan may already hold a frame.
    ChartPlan Plan()
    {
        if (!StackAreas())
            return {};
        PlanPrices();
        PlanVolumes();
        PlanIndicator();
        PlanGaps();
        if (!MakeRoomForLabels())
            return {};
        if (m_day.IsLightningStyle())
            PlanColumns();
        else
            PlanHours();
        return m_plan;
    }

private:
    bool StackAreas();
    void PlanPrices();
    void LeaveRoomForMarks(ValueScale& scale) const;
    AxisLabel PriceLabel(int price) const;
    void PlanVolumes();
    void PlanIndicator();
    void PlanGaps();
    bool MakeRoomForLabels();
    void PlanHours();
    void PlanColumns();
    AxisLabel TimeLabel(int place, cstr text) const;
    int RightOf(const AxisLabel& label) const { return label.textLeft + m_font.CalcTextSize(label.text).cx; }

    const CChartDay& m_day;
    const ChartRanges& m_ranges;
    const CFontRef& m_font;
    // Must stay below m_font: members are initialised in the order of declaration, and this one
    // asks the font.
    int m_lineHeight;
    CRect m_client;
    ChartPlan m_plan;
};

// Places the areas one below the other. Neighbours share their border.
bool CPlanner::StackAreas()
{
    const int cdpStrip = m_day.GetCdpLevels().empty() ? 0 : m_font.GetDigitWidth() * 3 / 2;
    m_plan.timeRow = {m_client.left, m_client.bottom - m_lineHeight - TICK_ROOM - 1, m_client.right, m_client.bottom};
    m_plan.frame = {m_client.left, m_client.top + m_lineHeight / 2 + LABEL_GAP, m_client.right - EDGE - cdpStrip,
                    m_plan.timeRow.top};
    if (m_plan.frame.Height() < m_lineHeight)
        return false;

    m_plan.isVolumeOverlaid = m_day.IsVolumeShown() && m_day.GetSettings().m_volume == VolumeDisplay::Overlaid;
    CRect rest = m_plan.frame;
    // Takes a strip off the bottom of `rest`. The + 1 leaves the strip's top row in both parts:
    // from rows 0 to 199 a height of 44 takes 156 to 199, and 0 to 156 remain.
    const auto cutOff = [&](int height) {
        const CRect part(rest.left, rest.bottom - height, rest.right, rest.bottom);
        rest.bottom = part.top + 1;
        return part;
    };
    const int whole = m_plan.frame.Height(), subArea = whole * SUB_AREA_PERCENT / 100;
    // A share of the frame, cut down where the prices would fall under READABLE_PRICES, but not to
    // less than a text line. With 12-pixel lines a frame of 300 gives 99, one of 120 gives 20 and
    // one of 110 gives 12.
    const int loneVolume = std::min(whole * LONE_VOLUME_PERCENT / 100, std::max(whole - READABLE_PRICES, m_lineHeight));
    if (m_day.GetIndicator())
        m_plan.areas[ChartArea::Indicator].rect = cutOff(subArea);
    // Overlaid volumes lie on the lowest third of the price area without cutting it off, so `rest`
    // stays whole.
    if (m_plan.isVolumeOverlaid)
        m_plan.areas[ChartArea::Volume].rect = {rest.left, rest.bottom - rest.Height() / 3, rest.right, rest.bottom};
    else if (m_day.IsVolumeShown())
        m_plan.areas[ChartArea::Volume].rect = cutOff(m_day.GetIndicator() ? subArea : loneVolume);
    m_plan.areas[ChartArea::Price].rect = rest;
    return true;
}

void CPlanner::PlanPrices()
{
    if (m_ranges.reference == NO_VALUE)
        return;
    AreaPlan& area = m_plan.areas[ChartArea::Price];
    const auto [low, high] = m_ranges.price;
    const int reference = m_ranges.reference;
    area.scale = ScaleOver(area.rect, low, high);
    if (m_day.GetSettings().m_showMaxMinPrice)
        LeaveRoomForMarks(area.scale);
    // The knee bends the scale so that the reference price lies a sixth of the height above the
    // bottom. With reference 10, low 8 and high 30, the rise of 20 exceeds 5 * 2; a straight scale
    // would leave the fall 2/22 of the height. Over rows 0 to 299 the knee comes to 299 - 299 / 6
    // = 250. It is computed from the ends of the scale, so LeaveRoomForMarks must have moved them
    // before.
    if (m_day.GetSymbol().GetSymbolType() == SymbolType::Option && low < reference
        && high - reference > 1.0 * OPTION_RISE_TO_FALL * (reference - low))
        area.scale.knee = {1.0 * reference,
                           area.scale.low.y - (area.scale.low.y - area.scale.high.y) / (OPTION_RISE_TO_FALL + 1)};

    m_plan.referenceY = area.scale.ToY(reference);
    for (const int price : BuildPriceLabels(m_day.GetSymbol(), reference, area.scale, m_lineHeight))
        area.labels.push_back(PriceLabel(price));
}

// Leaves room for texts above a high and below a low that come near the frame.
void CPlanner::LeaveRoomForMarks(ValueScale& scale) const
{
    const int room = m_lineHeight + LABEL_GAP;
    if (scale.low.y - scale.high.y < MIN_LINES_FOR_MARKS * room)
        return;
    // Moves the end of the scale, not the area: the same values are squeezed into fewer rows. The
    // test for the low already uses the scale as changed here.
    if (scale.ToY(m_ranges.drawn.high) - scale.high.y < room)
        scale.high.y += room;
    if (scale.low.y - scale.ToY(m_ranges.drawn.low) < room)
        scale.low.y -= room;
}

AxisLabel CPlanner::PriceLabel(int price) const
{
    const int reference = m_ranges.reference;
    AxisLabel label{m_plan.areas[ChartArea::Price].scale.ToY(price), FormatAxisPrice(m_day, price)};
    label.color = m_day.GetSource().GetPriceColor(price, reference);
    label.hasGridLine = price != reference;
    if (m_ranges.limits && price != reference && (price == m_ranges.limits->high || price == m_ranges.limits->low)) {
        label.color = price > reference ? Color::UpLimitText : Color::DownLimitText;
        label.ground = price > reference ? Color::PriceUpLimitBK : Color::PriceDownLimitBK;
    }
    return label;
}

void CPlanner::PlanVolumes()
{
    AreaPlan& area = m_plan.areas[ChartArea::Volume];
    if (!area.IsShown())
        return;
    // The top of the scale rises in steps: else each trade of the busiest minute would redraw all bars.
    const bool isLogarithmic = m_day.GetSettings().m_volumeScale == VolumeScaling::Logarithmic;
    const double highest = std::max(m_ranges.maxVolume, 1.0);
    const double step = std::max(1.0, GetRoundStep(highest, 20));
    // Logarithmic: the next power of ten, at least 10, so 2500 gives 10000 and 1000 stays 1000.
    // Linear: the next multiple of the step above the highest volume; with a step of 50, both 1000
    // and 1040 give 1050.
    const double top = isLogarithmic ? std::pow(10, std::max(1.0, std::ceil(std::log10(highest))))
                                     : (std::floor(highest / step) + 1) * step;
    area.scale = ScaleOver(area.rect, 0, top);
    area.scale.isLogarithmic = isLogarithmic;

    if (m_ranges.maxVolume == 0)
        return;
    std::vector<double> values = BuildVolumeLabels(area.scale, m_lineHeight);
    const ScaleMarks marks{values.size() > 1 ? values[1] : top, top};
    if (m_plan.isVolumeOverlaid)
        values = values.size() > 1 ? std::vector{values.back()} : std::vector<double>();
    for (const double value : values) {
        area.labels.push_back(
            {area.scale.ToY(value), value == 0 ? CString("0") : m_day.GetSource().FormatVolumeLabel(value, marks),
             m_plan.isVolumeOverlaid ? Color::ChartVolumeBar : Color::Text, std::nullopt, !m_plan.isVolumeOverlaid});
    }
}

void CPlanner::PlanIndicator()
{
    AreaPlan& area = m_plan.areas[ChartArea::Indicator];
    const double span = m_ranges.indicatorHigh - m_ranges.indicatorLow;
    // StackAreas shows this area only if there is an indicator, so past this test GetIndicator()
    // can be dereferenced. A range of nothing but zeros gets the scale 0 to 1 and no labels; a
    // constant other than zero goes on.
    if (!area.IsShown() || (span == 0 && m_ranges.indicatorHigh == 0)) {
        area.scale = ScaleOver(area.rect, 0, 1);
        return;
    }
    constexpr double PERCENT_STEP = 25;
    const IndicatorDef& indicator = m_day.GetIndicator()->GetIndicator();
    const IndicatorFormat format = GetIndicatorFormat(indicator.GetUnit(), m_day.GetSymbol());
    const double roundStep = GetRoundStep(span > 0 ? span : std::abs(m_ranges.indicatorHigh), INDICATOR_STEPS);
    // No finer than the last decimal of the labels, or neighbours would read the same: a size of
    // 1000 with one decimal needs steps of at least 100.
    const double step =
        indicator.IsPercentScale() ? PERCENT_STEP : std::max(roundStep, format.size * std::pow(10, -format.decimals));
    // Both ends are widened to multiples of the step: 13 to 87 with step 25 becomes 0 to 100. A
    // constant 50 with step 10 would give an empty scale, so the top is at least one step higher,
    // here 60.
    const double low = std::floor(m_ranges.indicatorLow / step) * step;
    area.scale = ScaleOver(area.rect, low, std::max(std::ceil(m_ranges.indicatorHigh / step) * step, low + step));
    for (const double value : ChooseRoundLabels(area.scale, step, m_lineHeight))
        area.labels.push_back({area.scale.ToY(value),
                               FormatScaleValueByUnit(value, format.size, {step, area.scale.high.value}), Color::Text});
}

// Places the bars of the price gaps. They begin at the top of the volume area, or at the reference price if there is no
// such area.
void CPlanner::PlanGaps()
{
    if (m_ranges.maxGap == 0 || !m_plan.referenceY)
        return;
    const CRect& prices = m_plan.areas[ChartArea::Price].rect;
    const AreaPlan& volumes = m_plan.areas[ChartArea::Volume];
    const bool isOnVolumes = volumes.IsShown() && !m_plan.isVolumeOverlaid;
    const int zero = isOnVolumes ? volumes.rect.top : *m_plan.referenceY;
    // On the volume area the bars reach half its height down and as far up into the prices. On the
    // reference line they reach half the way to the nearer edge, so they stay inside the price
    // area.
    const int reach = (isOnVolumes ? volumes.rect.Height() : std::min(prices.bottom - zero, zero - prices.top)) / 2;
    AreaPlan& area = m_plan.areas[ChartArea::Gap];
    area.rect = {prices.left, zero - reach, prices.right, zero + reach + 1};
    area.scale = ScaleOver(area.rect, -m_ranges.maxGap, m_ranges.maxGap);
}

bool CPlanner::MakeRoomForLabels()
{
    int widest = m_font.CalcTextSize("00.00").cx;
    for (const AreaPlan& area : m_plan.areas) {
        for (const AxisLabel& label : area.labels)
            widest = std::max<int>(widest, m_font.CalcTextSize(label.text).cx);
    }
    m_plan.frame.left = m_client.left + EDGE + widest + LABEL_GAP;
    for (AreaPlan& area : m_plan.areas) {
        if (area.IsShown())
            area.rect.left = m_plan.frame.left;
    }
    return m_plan.frame.Width() > 2 * REFERENCE_STUB;
}

AxisLabel CPlanner::TimeLabel(int place, cstr text) const
{
    AxisLabel label{m_plan.places.ToX(place), text, Color::ChartTimeLabel};
    const int width = m_font.CalcTextSize(text).cx;
    label.textLeft = std::min<int>(label.at - width / 2, m_plan.frame.right - width);
    return label;
}

// Lays out the time axis. The close always has a label, an hour only if it fits.
void CPlanner::PlanHours()
{
    const CTimeAxis& axis = m_day.GetTimeAxis();
    const int left = m_plan.frame.left + REFERENCE_STUB;
    // The axis ends on the last pixel column inside the frame; std::max keeps an empty axis from
    // dividing by zero.
    m_plan.places = {left, 0, (m_plan.frame.right - 1.0 - left) / std::max(axis.GetLength(), 1)};
    m_plan.barWidth = std::clamp(static_cast<int>(60 * m_plan.places.pixelsPerPlace) - 1, 1, MAX_BAR_WIDTH);

    std::vector<AxisLabel>& labels = m_plan.timeLabels;
    for (const CTimeAxis::Label& label : axis.GetLabels())
        labels.push_back(TimeLabel(label.place, label.text));
    int taken = m_client.left;
    // A text stays only if it is clear of the last kept one and of the closing label, which is why
    // all positions are computed first. A rejected label loses its text but stays in the list for
    // its grid line.
    for (AxisLabel& label : labels) {
        const bool isLast = &label == &labels.back();
        if (isLast || (label.textLeft > taken + LABEL_GAP && RightOf(label) + LABEL_GAP < labels.back().textLeft))
            taken = RightOf(label);
        else
            label.text.clear();
    }
}

// Lays out a column for each trade. The first trade of a minute gets a label if it fits.
void CPlanner::PlanColumns()
{
    const SharedSeries<Trade>& trades = m_day.GetTrades();
    // Taken from the whole window, as in CountLightningColumns, so that the narrower frame cannot
    // hold more columns than that function returns.
    const int width = ColumnWidth(m_client.Width());
    const int first = m_day.GetSource().GetFirstColumn(trades.size(), (m_plan.frame.Width() - 3) / width);
    m_plan.places = {m_plan.frame.left + 1, first, 1.0 * width};
    m_plan.barWidth = std::max(1, width / 2);

    std::vector<AxisLabel>& labels = m_plan.timeLabels;
    for (int index = first; index < trades.size(); ++index) {
        const int minute = trades[index].time / 60;
        // The first visible trade gets a label even if its minute began further left.
        if (index > first && minute == trades[index - 1].time / 60)
            continue;
        const AxisLabel label = TimeLabel(index, Format("%02d:%02d", minute / 60, minute % 60));
        // A label that does not fit is dropped together with its grid line, unlike in PlanHours.
        if (labels.empty() || label.textLeft > RightOf(labels.back()) + m_font.GetDigitWidth())
            labels.push_back(label);
    }
}

}  // namespace

int ChartPlan::GetLabelRight() const
{
    return frame.left - LABEL_GAP;
}

ChartPlan PlanChart(const CChartDay& day, const CRect& client)
{
    return CPlanner(day, client).Plan();
}

int CountLightningColumns(int clientWidth)
{
    return clientWidth / ColumnWidth(clientWidth);
}

const CFontRef& GetLabelFont(const CTickModeData& settings, FontKind kind)
{
    return settings.GetSmallerFont(kind);
}

CString FormatAxisPrice(const CChartDay& day, int price)
{
    const CStockKey& symbol = day.GetSymbol();
    const int reference = day.GetRanges().reference;
    if (day.GetSettings().m_yLabel == PriceLabelMode::Percent && reference > 0)
        return CStockAttr::GetPriceChangeRatioString(price, reference);
    if (!HasIndexLabels(symbol))
        return day.GetSource().FormatPrice(price);
    // Each factor of ten in the label unit drops one decimal: a unit of 10 turns two decimals into
    // one. lround is used because a cast would truncate a logarithm just under a whole number.
    const int droppedDigits = static_cast<int>(std::lround(std::log10(GetLabelUnit(reference))));
    return FormatFixed(symbol.PriceToDouble(price), std::max(0, symbol.GetDecimalPt() - droppedDigits));
}
