/*
 * Works out which texts, lines and symbols stand in a chart, and where, and returns them as a list
 * of marks. PlaceChartMarks builds a CMarkPlacer for a single call, and its steps append to one
 * shared list. IsFree tests a new text against the marks already in that list, so the order of the
 * steps decides which text wins when room is short. CoversCurve adds the question whether a curve
 * runs behind a text. Sizes come from GetMarkFont, which the drawing code also uses, so a text
 * fits the rectangle that was measured for it.
 */
#include "panes/tick/chart/ChartMarks.h"

#include "panes/tick/chart/ChartDay.h"
#include "panes/tick/chart/OrderMarks.h"
#include "platform/resources/Resources.h"
#include "ui/style/Colors.h"

namespace {

constexpr UINT IDS_LATE_QUOTES = 23278;  // 延遲報價%d分鐘
constexpr UINT IDS_ARROW_LEFT = 39155;   // ←
constexpr UINT IDS_ARROW_RIGHT = 39156;  // →
constexpr UINT IDS_STAR = 39146;         // *
constexpr UINT IDS_ALERT = 47363;        // 警
constexpr UINT IDS_FUTURES_GAP = 63030;  // 即時價差
constexpr UINT IDS_ODD_GAP = 63031;      // 整零價差
constexpr UINT IDS_ODD_LOTS = 63032;     // 零股成交
constexpr UINT IDS_BOARD_LOTS = 23271;   // 整股成交

// Pixels between a title and the edges of its area, and between a point and its figure. Titles in
// one row stand three times as far apart.
constexpr int GAP = 3;
constexpr int LINE_LABEL_GAP = 5;
constexpr int WATERMARK_STEPS = 9;
// If the price area has no room for this many lines of text, no text may cover the price line: most of the line would
// be hidden.
constexpr int LINES_OF_LOW_AREA = 6;

// The side of a point that AddFigure tries first. The other side is still used if the first has no
// room.
enum class Side { Above, Below };

// Keeps references to the day and the plan, and one to an element inside the plan, so both must
// outlive it.
class CMarkPlacer {
public:
    CMarkPlacer(const CChartDay& day, const ChartPlan& plan)
        : m_day(day)
        , m_plan(plan)
        , m_prices(plan.areas[ChartArea::Price])
    {
    }

    std::vector<ChartMark> Place()
    {
        // Must stay the first step: it assigns the whole list instead of appending, so marks added
        // before it would be lost.
        if (m_plan.referenceY)
            m_marks = LayoutOrderMarks(m_day, m_plan);
        AddWatermark();
        AddTitles();
        // Without referenceY, the marks that are placed by price are left out, while watermark,
        // titles and the largest volume do not depend on it.
        if (m_plan.referenceY) {
            AddCdpMarks();
            AddAlertLines();
        }
        // Comes after titles and alerts, so a high or low gives way to them and not the other way
        // round.
        if (m_plan.referenceY && m_day.GetSettings().m_showMaxMinPrice)
            AddHighAndLow();
        if (m_day.IsVolumeShown() && !m_day.IsLightningStyle() && m_day.GetSettings().m_showMaxMinuteVol)
            AddLargestVolume();
        return m_marks;
    }

private:
    CSize Measure(ChartMark::Kind kind, cstr text) const
    {
        return GetMarkFont(m_day.GetSettings(), kind).CalcTextSize(text);
    }
    std::optional<CurveExtremes> FindExtremesInView(CurveName name) const;
    bool IsFree(const CRect& rect, const CRect& area) const;
    bool CoversPrices(const CRect& rect) const { return CoversCurve(m_day, m_plan, rect, CurveName::Price); }

    void AddWatermark();
    void AddTitles();
    void AddTitle(CPoint& at, cstr text, int color);
    std::optional<int> AddPriceLine(int price, int color);
    void AddCdpMarks();
    void AddAlertLines();
    void AddHighAndLow();
    void AddLargestVolume();
    void AddFigure(const AreaPlan& area, int place, double value, cstr text, int color, Side side);

    const CChartDay& m_day;
    const ChartPlan& m_plan;
    const AreaPlan& m_prices;
    // The marks placed so far. IsFree reads this list while it grows.
    std::vector<ChartMark> m_marks;
};

// Finds the highest and lowest point in view. Curve::extremes has them already, but in the lightning chart it also
// covers points that are out of view.
std::optional<CurveExtremes> CMarkPlacer::FindExtremesInView(CurveName name) const
{
    const Curve* curve = m_day.FindCurve(name);
    if (!curve || !m_day.IsLightningStyle())
        return curve ? curve->extremes : std::nullopt;
    // The points are sorted by place, so a binary search finds the first one in view.
    const std::span<const CurvePoint> points(
        std::ranges::lower_bound(curve->points, m_plan.places.firstPlace, {}, &CurvePoint::place), curve->points.end());
    // The highest and lowest of an empty range are undefined, so this must be checked first.
    if (points.empty())
        return std::nullopt;
    // Among equal values the earliest point wins.
    return CurveExtremes{std::ranges::max(points, {}, &CurvePoint::high),
                         std::ranges::min(points, {}, &CurvePoint::low)};
}

bool CMarkPlacer::IsFree(const CRect& rect, const CRect& area) const
{
    // A text may not touch the one-pixel border of its area.
    CRect inside = area;
    inside.DeflateRect(1, 1);
    // The price area counts as low whichever area the text is meant for. With a text 16 pixels
    // high, it is low below 96 pixels.
    const bool isLow = m_prices.rect.Height() < LINES_OF_LOW_AREA * rect.Height();
    return (rect & inside) == rect && !(isLow && CoversPrices(rect))
           && std::ranges::none_of(m_marks, [&](const ChartMark& mark) {
                  // Watermarks and lines lie behind the texts, so they do not take up room.
                  return mark.kind != ChartMark::Watermark && mark.kind != ChartMark::Line
                         && mark.rect.Intersects(rect);
              });
}

void CMarkPlacer::AddWatermark()
{
    const CChartSource& source = m_day.GetSource();
    const std::optional<TradeStatus> status = source.GetStatus();
    if (status) {
        // A trading status goes before the delay notice: both would fill the same rectangle.
        m_marks.push_back(
            {ChartMark::Watermark, m_prices.rect, LoadString(status->text), Color::SuspendTradeWatermark});
    } else if (const int minutes = source.GetDelayMinutes(); minutes > 0) {
        m_marks.push_back({ChartMark::Watermark, m_prices.rect, Format(LoadString(IDS_LATE_QUOTES), minutes),
                           Color::DelayMinWatermark});
    }
    if (const CString text = source.GetEmptyText(); !status && !text.empty() && m_day.GetTrades().empty()) {
        // Moves the notice up or down if the curve CurveName::OtherLot runs through the middle.
        const CRect middle = m_prices.rect.Centered(Measure(ChartMark::Title, text));
        const int quarter = m_prices.rect.Height() / 4;
        // The middle is preferred, then a quarter of the height up, then down. In an area 200
        // pixels high, the two others are 50 pixels away from it.
        const std::array places{middle, middle + CSize(0, -quarter), middle + CSize(0, quarter)};
        const auto clear = std::ranges::find_if(
            places, [&](const CRect& rect) { return !CoversCurve(m_day, m_plan, rect, CurveName::OtherLot); });
        // The notice is added without asking IsFree. If the curve crosses all three places, it
        // stays in the middle. As a title in the list, it keeps later texts away.
        m_marks.push_back(
            {ChartMark::Title, (clear != places.end() ? *clear : middle) & m_prices.rect, text, Color::BATitle});
    }
}

void CMarkPlacer::AddTitles()
{
    CPoint at = m_prices.rect.TopLeft() + CSize(GAP, GAP);
    if (const Curve* other = m_day.FindCurve(CurveName::OtherLot); other && !other->points.empty())
        AddTitle(at, LoadString(m_day.GetSource().GetOtherLot() == Lot::Odd ? IDS_ODD_LOTS : IDS_BOARD_LOTS),
                 Color::TickChartOddPrice);
    for (const CChartDay::Benchmark& benchmark : m_day.GetBenchmarks())
        AddTitle(at, benchmark.symbol->GetName(), benchmark.color);

    // The title of the price gaps is at the right, because curves get there last.
    if (const AreaPlan& gaps = m_plan.areas[ChartArea::Gap]; gaps.IsShown() && m_plan.referenceY) {
        const bool isOdd = m_day.HasOddGap();
        CString largest = m_day.GetSymbol().FormatField(isOdd ? int{Field::OddPriceGap} : int{Field::MinuteBasis},
                                                        m_day.GetRanges().maxGap);
        // The text gets a ± in front, so a plus sign from the formatted figure would be one sign
        // too many.
        largest.Remove('+');
        const CString title = LoadString(isOdd ? IDS_ODD_GAP : IDS_FUTURES_GAP) + " ±" + largest;
        at = {gaps.rect.right - GAP - Measure(ChartMark::Title, title).cx, gaps.rect.top + GAP};
        AddTitle(at, title, Color::Title);
    }

    if (!m_day.GetIndicator())
        return;
    const IndicatorDef& indicator = m_day.GetIndicator()->GetIndicator();
    // The row starts anew in the indicator's area, because AddTitle has moved `at` along the price
    // area.
    at = m_plan.areas[ChartArea::Indicator].rect.TopLeft() + CSize(GAP, GAP);
    const bool hasValues = std::ranges::any_of(m_day.GetCurves(), [](const Curve& curve) {
        return curve.area == ChartArea::Indicator && !curve.points.empty();
    });
    AddTitle(at, GetIndicatorName(indicator.id), Color::Title);
    if (!hasValues)
        AddTitle(at, NO_VALUE_TEXT, Color::Text);
}

void CMarkPlacer::AddTitle(CPoint& at, cstr text, int color)
{
    const CRect rect(at, Measure(ChartMark::Title, text));
    // The test is against the whole frame, so a long title may reach beyond the area in which it
    // starts.
    if (IsFree(rect, m_plan.frame))
        m_marks.push_back({ChartMark::Title, rect, text, color});
    // Moves on even if the title was dropped, so the others keep their places. A title 40 pixels
    // wide at x = 3 puts the next one at 3 + 40 + 9 = 52.
    at.x = rect.right + 3 * GAP;
}

// AddPriceLine draws a line at `price`, and returns its y position; nullopt if the price is out of view.
std::optional<int> CMarkPlacer::AddPriceLine(int price, int color)
{
    if (!m_day.GetRanges().price.Contains(price))
        return std::nullopt;
    const int y = m_prices.scale.ToY(price);
    // One pixel high, and one pixel short of the area at both ends to spare its border.
    m_marks.push_back({ChartMark::Line, {m_prices.rect.left + 1, y, m_prices.rect.right - 1, y + 1}, {}, color});
    return y;
}

void CMarkPlacer::AddCdpMarks()
{
    for (const CChartDay::Level& level : m_day.GetCdpLevels()) {
        if (const std::optional<int> y = AddPriceLine(level.price, Color::CDPLine)) {
            const CString star = LoadString(IDS_STAR);
            const CSize size = Measure(ChartMark::Star, star);
            // Stars stand to the right of the frame, centred on their line, so they are not tested
            // for free room. The name and price of the level appear in the tip alone.
            m_marks.push_back({ChartMark::Star,
                               {CPoint(m_plan.frame.right + 2, *y - size.cy / 2), size},
                               star,
                               Color::CDPIndicator,
                               level.name + " " + m_day.GetSource().FormatPrice(level.price)});
        }
    }
}

// Adds a line for each price alert, with a text at the right end, above the line if there is room.
void CMarkPlacer::AddAlertLines()
{
    for (const int price : m_day.GetAlertPrices()) {
        const std::optional<int> y = AddPriceLine(price, Color::TickAlertLine);
        if (!y)
            continue;
        const CString word = LoadString(IDS_ALERT);
        const CString figure = m_day.GetSource().FormatPrice(price);
        const CSize wordSize = Measure(ChartMark::Title, word);
        // The figure has its own font but takes the height of the word, so that both share one
        // row.
        const CSize figureSize(Measure(ChartMark::Tag, figure).cx, wordSize.cy);
        // With the line at y = 100 and a text 16 pixels high, the tops are 84 and 101: the text
        // ends just above the line or starts just below it.
        for (const int top : {*y - wordSize.cy, *y + 1}) {
            const CRect figureRect(CPoint(m_prices.rect.right - LINE_LABEL_GAP - figureSize.cx, top), figureSize);
            const CRect wordRect(CPoint(figureRect.left - LINE_LABEL_GAP - wordSize.cx, top), wordSize);
            // Word and figure are tested as one rectangle, so they appear together or not at all.
            // If neither row is free, the line remains without a text.
            if (IsFree(wordRect | figureRect, m_prices.rect)) {
                m_marks.push_back({ChartMark::Title, wordRect, word, Color::TickAlertLine});
                m_marks.push_back({ChartMark::Tag, figureRect, figure, Color::TickAlertLine});
                break;
            }
        }
    }
}

void CMarkPlacer::AddHighAndLow()
{
    const std::optional<CurveExtremes> extremes = FindExtremesInView(CurveName::Price);
    if (!extremes)
        return;
    const auto add = [&](int place, double price, int color, Side side) {
        if (m_day.GetRanges().price.Contains(price))
            AddFigure(m_prices, place, price, m_day.GetSource().FormatPrice(static_cast<int>(price)), color, side);
    };
    auto [highest, lowest] = *extremes;
    // Odd-lot trades can set the high or low of the day's figures when they are the other curve;
    // board lots as the other curve are not counted. On a tie the price curve's own point is kept.
    if (const auto odd = FindExtremesInView(CurveName::OtherLot); odd && m_day.GetSource().GetOtherLot() == Lot::Odd) {
        highest = std::ranges::max(highest, odd->highest, {}, &CurvePoint::high);
        lowest = std::ranges::min(lowest, odd->lowest, {}, &CurvePoint::low);
    }
    add(highest.place, highest.high, Color::TickChartMax, Side::Above);
    // If all prices in view are equal, one figure is enough.
    if (lowest.low != highest.high)
        add(lowest.place, lowest.low, Color::TickChartMin, Side::Below);
}

void CMarkPlacer::AddLargestVolume()
{
    const std::optional<CurveExtremes> extremes = FindExtremesInView(CurveName::Volume);
    if (!extremes)
        return;
    // The point is chosen by its high, but the figure shows and is placed at its close.
    const CurvePoint& largest = extremes->highest;
    AddFigure(m_plan.areas[ChartArea::Volume], largest.place, largest.close,
              m_day.GetSource().FormatVolume(largest.close, largest.close), Color::TickChartMaxVol, Side::Below);
}

// Writes the text beside its point: at the right and on `side` if there is room, and not across the price line if
// possible.
void CMarkPlacer::AddFigure(const AreaPlan& area, int place, double value, cstr text, int color, Side side)
{
    const CPoint point(m_plan.places.ToX(place), area.ClampedY(value));
    // Measured with the left arrow; the text with the right arrow goes into a rectangle of the
    // same size.
    const CSize size = Measure(ChartMark::Figure, LoadString(IDS_ARROW_LEFT) + text);
    const int above = point.y - size.cy - 1;
    const int below = point.y + 2;
    std::vector<CRect> free;  // places without other texts, the preferred one first
    // Tries right before left on the preferred side, then the same on the other side. For a point
    // at (100, 50), a text of 30 by 12 and Side::Above, the tops are 37 and 52 and the left edges
    // 103 and 67.
    for (const int top : side == Side::Above ? std::array{above, below} : std::array{below, above})
        for (const int left : {point.x + GAP, point.x - GAP - static_cast<int>(size.cx)})
            if (const CRect rect(CPoint(left, top), size); IsFree(rect, area.rect))
                free.push_back(rect);

    if (free.empty())
        return;
    // The first free place off the price line wins, even on the less preferred side. If all of
    // them cross the line, the first free one is taken.
    const auto clear = std::ranges::find_if_not(free, [this](const CRect& rect) { return CoversPrices(rect); });
    const CRect rect = clear != free.end() ? *clear : free.front();
    // Price gaps are solid bars: on them the text needs a background.
    m_marks.push_back({m_plan.areas[ChartArea::Gap].IsShown() ? ChartMark::Tag : ChartMark::Figure, rect,
                       rect.left > point.x ? LoadString(IDS_ARROW_LEFT) + text : text + LoadString(IDS_ARROW_RIGHT),
                       color});
}

}  // namespace

std::vector<ChartMark> PlaceChartMarks(const CChartDay& day, const ChartPlan& plan)
{
    return plan.frame.IsRectEmpty() ? std::vector<ChartMark>() : CMarkPlacer(day, plan).Place();
}

bool CoversCurve(const CChartDay& day, const ChartPlan& plan, const CRect& rect, CurveName name)
{
    const AreaPlan& prices = plan.areas[ChartArea::Price];
    const Curve* curve = day.FindCurve(name);
    if (!curve || !rect.Intersects(prices.rect))
        return false;
    const auto xOf = [&](const CurvePoint& point) { return plan.places.ToX(point.place); };
    // Finds the first point at or right of the left edge, then steps back one, because the line
    // that enters the rectangle starts at the point before it.
    auto point = std::ranges::lower_bound(curve->points, rect.left, {}, xOf);
    if (point != curve->points.begin())
        --point;
    // `before` is the close from which the line comes. After the step back, the iterator can be at
    // the end only if the curve has no points, and then the loop does not run.
    for (double before = point == curve->points.end() ? 0 : point->close; point != curve->points.end(); ++point) {
        // The line to a point covers the previous close as well as the point's own high and low:
        // from 100 to a point between 102 and 104, it spans 100 to 104. Larger values have smaller
        // y.
        const int top = prices.ClampedY(std::max(point->high, before));
        const int bottom = prices.ClampedY(std::min(point->low, before));
        if (xOf(*point) >= rect.left && top < rect.bottom && bottom >= rect.top)
            return true;
        // The first point at or beyond the right edge is still tested above, since the line to it
        // crosses the rectangle. Later points cannot matter.
        if (xOf(*point) >= rect.right)
            break;
        before = point->close;
    }
    return false;
}

const CFontRef& GetMarkFont(const CTickModeData& settings, ChartMark::Kind kind)
{
    if (kind == ChartMark::Watermark)
        return settings.m_font.GetLargerFont(FontKind::Text, WATERMARK_STEPS);
    return GetLabelFont(settings, kind == ChartMark::Title ? FontKind::Text : FontKind::Digits);
}
