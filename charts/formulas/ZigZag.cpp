#include "charts/formulas/ZigZag.h"

#include "charts/formulas/Steps.h"

using namespace steps;

namespace {

// Lines of the formula. Each bar stores the two newest turning points that are known at that bar, so that a new bar
// never changes the values of earlier ones.
enum Line { PRICE, NEWEST_BAR, NEWEST_KIND, EARLIER_BAR };
constexpr int NO_BAR = -1;

TAColumn SourceColumn(const TAColumns& bars, ZigZagSource source)
{
    switch (source) {
    case ZigZagSource::Open: return bars.open;
    case ZigZagSource::High: return bars.high;
    case ZigZagSource::Low: return bars.low;
    default: return bars.close;
    }
}

struct Turns {
    int newest = NO_BAR;
    ZigZagPivot::Kind kind = ZigZagPivot::None;
    int earlier = NO_BAR;

    static Turns At(const TALines& lines, int bar)
    {
        const auto number = [&](Line line) { return static_cast<int>(lines.Get(line, bar)); };
        return {number(NEWEST_BAR), static_cast<ZigZagPivot::Kind>(number(NEWEST_KIND)), number(EARLIER_BAR)};
    }

    // Makes a peak or trough at `bar` the newest turning point. It replaces a less extreme one of its own kind; one of
    // the other kind must differ from it by at least `threshold`.
    bool TryTurn(TAColumn price, int bar, ZigZagPivot::Kind candidate, double threshold)
    {
        const auto beyond = [&](int other) { return (price[other] - price[bar]) * static_cast<int>(candidate); };
        if (beyond(bar - 1) < 0 || beyond(bar + 1) < 0
            || beyond(std::max(newest, 0)) < (candidate == kind ? 0 : threshold))
            return false;
        *this = {bar, candidate, candidate == kind ? earlier : newest};
        return true;
    }
};

}  // namespace

void CalcZigZag(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    const TAColumn price = SourceColumn(bars, ZigZagSource{p[2]});
    const TALine newest = lines[NEWEST_BAR], kind = lines[NEWEST_KIND], earlier = lines[EARLIER_BAR];
    Fill(lines[PRICE], 0, pass, Of(price));

    Turns turns = pass.start > 0 ? Turns::At(lines, pass.start - 1) : Turns{};
    for (int i = pass.start; i < pass.end; ++i) {
        const double unit = ZigZagUnit{p[1]} == ZigZagUnit::Percent ? std::abs(price[std::max(turns.newest, 0)]) / 100
                                                                    : pass.ticksPerPoint;
        const double threshold = std::trunc(unit * p[0]);
        if (i >= 2 && !turns.TryTurn(price, i - 1, ZigZagPivot::High, threshold))
            turns.TryTurn(price, i - 1, ZigZagPivot::Low, threshold);
        newest[i] = turns.newest;
        kind[i] = turns.kind;
        earlier[i] = turns.earlier;
    }
}

std::vector<ZigZagPivot> GetZigZagPivots(const TALines& lines, int from, int end)
{
    std::vector<ZigZagPivot> pivots;
    if (lines.Get(PRICE, end - 1) == TA_EMPTY)
        return pivots;
    // The bar after each turning point stores where the turning point before it lies.
    for (int bar = Turns::At(lines, end - 1).newest; bar != NO_BAR;) {
        const Turns turns = Turns::At(lines, bar + 1);
        pivots.push_back({bar, lines.Get(PRICE, bar), turns.kind});
        // Collects at least two turning points, since the line's last point may replace the newest one.
        bar = bar < from && pivots.size() > 1 ? NO_BAR : turns.earlier;
    }
    if (pivots.empty())
        return pivots;
    std::ranges::reverse(pivots);

    // The last bar either ends a new leg or, when its price passes the newest turning point, replaces that one.
    const ZigZagPivot newest = pivots.back();
    const double price = lines.Get(PRICE, end - 1);
    if (newest.Direction == ZigZagPivot::High ? price <= newest.Price : price >= newest.Price)
        pivots.push_back(
            {end - 1, price, newest.Direction == ZigZagPivot::High ? ZigZagPivot::Low : ZigZagPivot::High});
    else
        pivots.back() = {end - 1, price, newest.Direction};
    return pivots;
}
