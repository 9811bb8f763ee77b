/*
 * Turns the day's turnover and trades of symbols into chart points, and chart points into pixels.
 * MakeBubbles gives each symbol's present place, BuildTrail the places it had minute by minute;
 * both take x from GetAcross, so that a trail and its bubble use one measure. BubbleScale::Fit
 * derives the value range from the bubbles, and ToPixel and GetBubbleRect map into the plot with
 * it.
 */
#include "panes/sectors/Bubbles.h"

#include "panes/sectors/SectorTable.h"

#include <cmath>
#include <numbers>

namespace {

constexpr int MINUTES_OF_DAY = 24 * 60;

// Until the last loop of GetMinuteEnds, `turnover` holds the weight of that one minute.
struct MinuteEnd {
    double turnover = 0;  // the turnover since the open
    int price = 0;        // 0: no trade in that minute
};

// GetMinuteEnds returns the turnover and the price at the end of each minute. It spreads the day's turnover over the
// minutes in proportion to the trades, because their volumes may have any unit.
std::vector<MinuteEnd> GetMinuteEnds(const CStockKey& symbol)
{
    std::vector<MinuteEnd> minutes(MINUTES_OF_DAY);
    double whole = 0;
    const bool countsTurnover = symbol.IsIndex();
    for (const Trade& trade : symbol.GetTrades()) {
        const double weight = std::max(trade.volume, 0) * (countsTurnover ? 1.0 : trade.price);
        // Times count in seconds: 32430 falls into minute 540. Times outside the day go to the
        // first or last minute, so the index stays valid.
        MinuteEnd& minute = minutes[std::clamp(trade.time / 60, 0, MINUTES_OF_DAY - 1)];
        minute = {minute.turnover + weight, trade.price};
        whole += weight;
    }
    // Weights of 200 and 300 with a turnover of 1000 give a unit of 2, so their minutes end at 400
    // and 1000. A minute without trades keeps the sum before it, with price 0.
    const double unit = whole > 0 ? symbol.GetStockValue().value_or(0) / whole : 0;
    for (double sum = 0; MinuteEnd & minute : minutes)
        minute.turnover = sum += minute.turnover * unit;
    return minutes;
}

double GetAcross(const CStockKey& symbol, double turnover, double whole, const FlowBase& base)
{
    // Callers make sure that `whole` is above 0. A share of 3 with an average of 2.5 gives 0.5; an
    // unknown average gives 0.
    const double share = 100 * turnover / whole;
    return base.isAgainstAverage ? share - GetPercent(&symbol, Field::AverageTurnoverShare).value_or(share) : share;
}

}  // namespace

double FlowBase::GetTurnover() const
{
    double sum = 0;
    for (const CStockKey* index : indices)
        sum += index->GetStockValue().value_or(0);
    return sum;
}

std::vector<Bubble> MakeBubbles(const std::vector<const CStockKey*>& symbols, const FlowBase& base)
{
    std::vector<Bubble> bubbles;
    const double whole = base.GetTurnover();
    for (const CStockKey* symbol : symbols) {
        const double turnover = symbol->GetStockValue().value_or(0);
        // The second test also keeps GetAcross from dividing by 0.
        if (turnover > 0 && turnover < whole)
            bubbles.push_back(
                {symbol->GetID(),
                 symbol->GetName(),
                 {GetAcross(*symbol, turnover, whole, base), GetPercent(symbol, Field::ChangePercent).value_or(0)},
                 turnover});
    }
    std::ranges::stable_sort(bubbles, std::greater(), &Bubble::turnover);
    return bubbles;
}

std::vector<FlowPoint> BuildTrail(const CStockKey& symbol, const FlowBase& base)
{
    std::vector<double> wholes(MINUTES_OF_DAY);
    for (const CStockKey* index : base.indices)
        std::ranges::transform(wholes, GetMinuteEnds(*index), wholes.begin(), std::plus(), {}, &MinuteEnd::turnover);

    std::vector<FlowPoint> trail;
    const int reference = symbol.GetField(Field::Reference);
    for (int minute = 0; const auto [turnover, price] : GetMinuteEnds(symbol)) {
        // The counter moves on before the test, so that it stays in step when a minute is skipped.
        if (const double whole = wholes[minute++]; price > 0 && reference > 0 && turnover > 0 && turnover < whole)
            trail.push_back({GetAcross(symbol, turnover, whole, base), 100.0 * (price - reference) / reference});
    }
    return trail;
}

BubbleScale BubbleScale::Fit(const std::vector<Bubble>& bubbles, const FlowBase& base, const CRect& plot)
{
    // These start values keep 0 inside the range and the range from being empty when there are no
    // bubbles. Shares up to 4 and changes from -2 to 6 give x from 0 to 6 and y from -3 to 7.
    FlowPoint low{base.isAgainstAverage ? -1.0 : 0.0, -1}, high{1, 1};
    for (const Bubble& bubble : bubbles) {
        low = {std::min(low.x, bubble.at.x), std::min(low.y, bubble.at.y)};
        high = {std::max(high.x, bubble.at.x), std::max(high.y, bubble.at.y)};
    }
    const double room = std::max(1.0, (high.y - low.y) / 8);  // room for the bubbles at the edge
    return {plot, {low.x * 1.5, low.y - room}, {high.x * 1.5, high.y + room}};
}

CPoint BubbleScale::ToPixel(FlowPoint point) const
{
    return {plot.left + static_cast<int>((point.x - low.x) / (high.x - low.x) * plot.Width()),
            plot.top + static_cast<int>((high.y - point.y) / (high.y - low.y) * plot.Height())};
}

// A bubble's area is its share of the market times a part of the plot. The part is smaller in a plot that is far from
// square.
CRect BubbleScale::GetBubbleRect(FlowPoint at, double shareOfWhole, int widening) const
{
    constexpr int SMALLEST = 2;
    constexpr std::pair<double, int> PARTS_BELOW_ASPECT[] = {{0.5, 48}, {0.6, 36}, {0.7, 30}, {0.8, 24},
                                                             {1.0, 12}, {1.5, 16}, {2.0, 20}, {HUGE_VAL, 24}};
    const double aspect = 1.0 * plot.Width() / std::max(plot.Height(), 1);
    // An aspect of 1.5 takes the entry of 2.0, hence 20 parts: in a plot of 300 by 200 a share of
    // 0.1 gets 300 square pixels, a radius of 10. HUGE_VAL makes sure that an entry is found.
    const int parts = std::ranges::upper_bound(PARTS_BELOW_ASPECT, aspect, {}, &std::pair<double, int>::first)->second;
    const double area = shareOfWhole * plot.Width() * plot.Height() / parts;
    const int radius = widening * std::max(static_cast<int>(std::lround(std::sqrt(area / std::numbers::pi))), SMALLEST);

    const CPoint middle = ToPixel(at);
    const int room =
        std::min({middle.x - plot.left, plot.right - middle.x, middle.y - plot.top, plot.bottom - middle.y});
    // A bubble near an edge shrinks to the room it has, but not below SMALLEST.
    const int fitting = std::min(radius, std::max(room, SMALLEST));
    return CRect(middle, middle).Inflated(fitting, fitting);
}
