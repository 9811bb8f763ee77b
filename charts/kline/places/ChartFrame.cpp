#include "charts/kline/places/ChartFrame.h"

#include "charts/kline/settings/KChartModeData.h"

#include <numeric>

namespace {

constexpr int MARGIN = 2;
constexpr int FREQUENCY_STRIP_HEIGHT = 20;
// The strip of frequency buttons is shown only if the chart below it keeps at least this many text lines.
constexpr int LEAST_LINES_BESIDE_STRIP = 4;

// Heights in text lines. The first sub-chart may shrink the main chart to LEAST_MAIN_LINES; further ones appear only if
// READABLE_MAIN_LINES remain.
constexpr int LEAST_MAIN_LINES = 5, READABLE_MAIN_LINES = 10, LEAST_SUB_LINES = 4;

// The stored share of each area in the chart's height, from the top.
std::vector<double> GetShares(const KChartLayout& layout, bool withMainChart)
{
    std::vector<double> shares;
    if (withMainChart)
        shares.push_back(layout.main.YRatio);
    for (const int position : layout.GetShownPositions())
        shares.push_back(layout.subs[position].YRatio);
    if (const CKChartSubSetting& news = layout.subs[KChartLayout::NEWS_POSITION]; news.IsShown())
        shares.push_back(news.YRatio);
    return shares;
}

bool MakeAWhole(const std::vector<double>& shares)
{
    constexpr double TOLERANCE = 0.01;
    return std::abs(std::reduce(shares.begin(), shares.end()) - 1) <= TOLERANCE
           && std::ranges::all_of(shares, [](double share) { return share > 0; });
}

// The height of the main chart, as a multiple of another area's height. In a low window the other areas shrink first.
double GetMainShare(int height, int others, int textLine)
{
    const double room = 1.0 * (height - READABLE_MAIN_LINES * textLine) / others;
    const double heightOfOther = std::max({room, 1.0 * LEAST_SUB_LINES * textLine, 1.0});
    return std::max(height / heightOfOther - others, 2.0);
}

}  // namespace

ChartFrame::ChartFrame(const CRect& client, Measures measures)
    : textLine(measures.axisFontHeight)
    , titleInset(measures.titleInset)
{
    const CRect inside = client.Deflated(MARGIN, MARGIN);
    title = {inside.left, inside.top, inside.right, inside.top + measures.titleHeight};
    secondTitle = {inside.left, title.bottom, inside.right,
                   title.bottom + (measures.hasSecondTitle ? title.Height() : 0)};
    const int axisHeight = measures.axisFontHeight * 3 / 2 + MARGIN;
    const int below = inside.bottom - secondTitle.bottom - MARGIN - axisHeight;
    const bool fitsStrip = below - FREQUENCY_STRIP_HEIGHT >= LEAST_LINES_BESIDE_STRIP * measures.axisFontHeight;
    const int left = inside.left + (measures.hasLeftAxis && measures.axisWidth > 0 ? measures.axisWidth + MARGIN : 0);
    frequencyStrip = {left, secondTitle.bottom, inside.right,
                      secondTitle.bottom + (measures.hasFrequencyStrip && fitsStrip ? FREQUENCY_STRIP_HEIGHT : 0)};

    const int top = frequencyStrip.bottom + MARGIN;
    const int right = std::max(inside.right - measures.axisWidth - MARGIN, left);
    const int bottom = std::max(inside.bottom - axisHeight, top);
    chart = {left, top, right, bottom};
    valueAxis = {inside.right - measures.axisWidth, top, inside.right, inside.bottom};
    leftAxis = {inside.left, top, std::max(left - MARGIN, inside.left), inside.bottom};
    timeAxis = {left, bottom, right, inside.bottom};
}

void ChartFrame::SplitAreas(const KChartLayout& layout, bool withMainChart)
{
    std::vector<double> shares = GetShares(layout, withMainChart);
    const bool areChosen = MakeAWhole(shares);
    if (!areChosen)
        std::ranges::fill(shares, 1);
    const bool hasNews = layout.subs[KChartLayout::NEWS_POSITION].IsShown();
    int left = static_cast<int>(shares.size());
    const auto neededLines = [&] {
        const int mainLines = left > 2 ? READABLE_MAIN_LINES : LEAST_MAIN_LINES;
        return (withMainChart ? mainLines - LEAST_SUB_LINES : 0) + left * LEAST_SUB_LINES;
    };
    while (left > 1 + hasNews && neededLines() * textLine > chart.Height())
        shares[--left - hasNews] = 0;
    const int height = std::max(chart.Height() - AREA_GAP * (left - 1), 0);
    if (!areChosen && withMainChart && left > 1)
        shares.front() = GetMainShare(height, left - 1, textLine);
    const double whole = std::reduce(shares.begin(), shares.end());

    areas.assign(withMainChart ? 0 : 1, CRect());
    double above = 0;
    int top = chart.top, gaps = 0;
    for (const double share : shares) {
        if (share == 0) {
            areas.emplace_back();
            continue;
        }
        above += share;
        const int bottom = chart.top + gaps + static_cast<int>(std::lround(height * above / whole));
        areas.emplace_back(chart.left, top, chart.right, bottom);
        top = bottom + AREA_GAP;
        gaps += AREA_GAP;
    }
    news = {};
    if (layout.subs[KChartLayout::NEWS_POSITION].IsShown()) {
        news = areas.back();
        areas.pop_back();
    }
}

// Stores each area's share of the chart's height. A sub-chart without room is stored with the height of the area above
// it, since SplitAreas ignores all shares when one of them is 0.
void ChartFrame::StoreAreaRatios(KChartLayout& layout) const
{
    std::vector<double> heights;
    for (const CRect& area : areas)
        heights.push_back(area.IsRectEmpty() && heights.size() > 1 ? heights.back() : area.Height());
    const double whole = std::reduce(heights.begin(), heights.end(), 1.0 * news.Height());
    if (whole <= 0)
        return;
    layout.main.YRatio = heights[0] / whole;
    for (CKChartSubSetting& sub : layout.subs)
        sub.YRatio = 0;
    for (int area = 1; const int position : layout.GetShownPositions())
        layout.subs[position].YRatio = heights.at(area++) / whole;
    layout.subs[KChartLayout::NEWS_POSITION].YRatio = news.Height() / whole;
}

int ChartFrame::HitTestArea(CPoint point) const
{
    const auto found = std::ranges::find_if(areas, [point](const CRect& area) { return area.PtInRect(point); });
    return found != areas.end() ? static_cast<int>(found - areas.begin()) : -1;
}

// Returns the area above the divider at `point`. The frame lines on both sides count as part of the divider, since the
// gap alone is hard to hit.
int ChartFrame::HitTestDivider(CPoint point) const
{
    for (int upper = 0; upper + (news.IsRectEmpty() ? 1 : 0) < std::ssize(areas); ++upper) {
        const CRect& area = areas[upper];
        if (CRect(area.left, area.bottom - 1, area.right, area.bottom + AREA_GAP + 1).PtInRect(point))
            return upper;
    }
    return -1;
}

void ChartFrame::MoveDivider(int upperArea, int y, int leastHeight)
{
    CRect &upper = areas.at(upperArea), &lower = upperArea + 1 < std::ssize(areas) ? areas[upperArea + 1] : news;
    const int highest = upper.top + leastHeight, lowest = lower.bottom - leastHeight - AREA_GAP;
    if (highest > lowest)
        return;
    upper.bottom = std::clamp(y, highest, lowest);
    lower.top = upper.bottom + AREA_GAP;
}
