#include "charts/formulas/Trends.h"

#include "charts/formulas/Steps.h"

using namespace steps;

namespace {

// A stop that follows the trend ever faster, until a bar reaches it and the trend turns.
struct ParabolicStop {
    double stop;
    double acceleration;  // with each bar, the stop moves so many thousandths of its way to `extreme`
    double extreme;
    double direction;  // 1 in a rising trend, -1 in a falling one

    // Takes the next bar's high and low, and returns the stop that applied to that bar.
    double Advance(double high, double low, const TAParams& p)
    {
        const double held = stop += (extreme - stop) * acceleration / 1000;
        const double leading = direction > 0 ? high : low, trailing = direction > 0 ? low : high;
        if ((leading - extreme) * direction > 0) {
            extreme = leading;
            // The last step may lead beyond the limit p[2]. Then the next new extreme sets the acceleration to the
            // limit.
            acceleration = acceleration < p[2] * 100 ? acceleration + p[1] * 10 : p[2] * 100;
        }
        if ((held - trailing) * direction >= 0)
            *this = {extreme, p[0] * 10.0, trailing, -direction};
        return held;
    }
};

// The boxes of a three-line break. Each bar stores which bar has the newest box, so that a search can skip the bars
// without one.
class BreakBoxes {
public:
    explicit BreakBoxes(TALines& lines)
        : m_from(lines[BOX_FROM])
        , m_to(lines[BOX_TO])
        , m_newest(lines[BOX_TREND_BEFORE + 1])
    {
    }

    static constexpr int NONE = -1;
    int NewestBefore(int bar) const { return bar > 0 ? static_cast<int>(m_newest[bar - 1]) : NONE; }

    Extremes Span(int box) const { return Extremes{m_from[box], m_from[box]}.With(m_to[box], m_to[box]); }

    Extremes SpanOfLast(int count, int bar) const
    {
        Extremes span = Span(NewestBefore(bar));
        for (int box = NewestBefore(bar); box != NONE && count > 0; box = NewestBefore(box), --count)
            span = span.With(Span(box).high, Span(box).low);
        return span;
    }

    void Set(int bar, Extremes span, int newest)
    {
        m_from[bar] = span.high;
        m_to[bar] = span.low;
        m_newest[bar] = newest;
    }

private:
    TALine m_from, m_to, m_newest;
};

}  // namespace

void CalcCDP(const TAColumns& bars, TALines& lines, const TAParams&, const TAPass& pass)
{
    const auto pivot = [&](int i) { return WeightedClose(bars, i - 1); };
    const auto range = [&](int i) { return bars.high[i - 1] - bars.low[i - 1]; };
    Fill(lines[0], 1, pass, [&](int i) { return pivot(i) + range(i); });
    Fill(lines[1], 1, pass, [&](int i) { return 2 * pivot(i) - bars.low[i - 1]; });
    Fill(lines[2], 1, pass, pivot);
    Fill(lines[3], 1, pass, [&](int i) { return 2 * pivot(i) - bars.high[i - 1]; });
    Fill(lines[4], 1, pass, [&](int i) { return pivot(i) - range(i); });
}

void CalcSAR(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    if (pass.end < 2 || std::min({p[0], p[1], p[2]}) < 0)
        return;
    const TALine shown = lines[0], stop = lines[1], acceleration = lines[2], extreme = lines[3], direction = lines[4];
    const auto keep = [&](int i, double held, const ParabolicStop& state) {
        shown[i] = held;
        stop[i] = state.stop;
        acceleration[i] = state.acceleration;
        extreme[i] = state.extreme;
        direction[i] = state.direction;
    };

    // At the first bar the trend rises if the second bar has a higher high; otherwise it falls.
    if (pass.start < 2) {
        const bool rises = bars.high[1] > bars.high[0];
        const double first = rises ? bars.low[0] : bars.high[0];
        keep(0, first, {first, p[0] * 10.0, rises ? bars.high[0] : bars.low[0], rises ? 1.0 : -1.0});
    }
    for (int i = std::max(pass.start, 1); i < pass.end; ++i) {
        ParabolicStop state{stop[i - 1], acceleration[i - 1], extreme[i - 1], direction[i - 1]};
        const double held = state.Advance(bars.high[i], bars.low[i], p);
        keep(i, held, state);
    }
}

void CalcIKH(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    const TALine conversion = lines[IKH_CONVERSION], base = lines[IKH_BASE], lagging = lines[IKH_LAGGING];
    const TALine firstSpan = lines[IKH_FIRST_SPAN], secondSpan = lines[IKH_SECOND_SPAN];
    ForEachWindow(bars.high, bars.low, p[0], pass, [&](int i, Extremes range) { conversion[i] = range.Middle(); });
    ForEachWindow(bars.high, bars.low, p[1], pass, [&](int i, Extremes range) { base[i] = range.Middle(); });

    const int shift = p[1];
    if (shift < 1)
        return;
    for (int i = std::max(pass.start, shift); i < pass.end; ++i)
        lagging[i - shift] = bars.close[i];

    const TAPass leading{.start = pass.start - shift,
                         .end = std::min(pass.end, static_cast<int>(firstSpan.size()) - shift)};
    if (p[0] >= 1)
        for (int i = std::max(leading.start, std::max(p[0], p[1]) - 1); i < leading.end; ++i)
            firstSpan[i + shift] = (conversion[i] + base[i]) / 2;
    ForEachWindow(bars.high, bars.low, p[2], leading,
                  [&](int i, Extremes range) { secondSpan[i + shift] = range.Middle(); });
}

void CalcTWR(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    const int period = p[0];
    if (period < 1)
        return;
    const TALine from = lines[BOX_FROM], trend = lines[BOX_TREND];
    Fill(from, 0, pass, [&](int i) { return bars.close[i < period ? i : i - 1]; });
    Fill(lines[BOX_TO], 0, pass, Of(bars.close));
    Recur(
        trend, 0, pass, [] { return double{TREND_NONE}; },
        [&](int i, double before) -> double {
            if (i < period)
                return TREND_NONE;
            Extremes towers{from[i - period], from[i - period]};
            for (int j = i - period; j < i; ++j)
                towers = towers.With(bars.close[j], bars.close[j]);
            if (bars.close[i] > towers.high)
                return TREND_RISING;
            return bars.close[i] < towers.low ? double{TREND_FALLING} : before;
        });
    Fill(lines[BOX_TREND_BEFORE], 0, pass, [&](int i) { return i > 0 ? trend[i - 1] : double{TREND_NONE}; });
}

void CalcTLB(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    if (p[0] < 1)
        return;
    BreakBoxes boxes(lines);
    const TALine trend = lines[BOX_TREND], trendBefore = lines[BOX_TREND_BEFORE];
    for (int i = pass.start; i < pass.end; ++i) {
        const double close = bars.close[i];
        const int newest = boxes.NewestBefore(i);
        const bool hasBox = newest != BreakBoxes::NONE;
        const Extremes last = hasBox ? boxes.Span(newest) : Extremes{bars.close[0], bars.close[0]};
        const Extremes recent = hasBox ? boxes.SpanOfLast(p[0], i) : last;
        trendBefore[i] = hasBox ? trend[newest] : double{TREND_NONE};

        // A trend goes on when the close passes the last box, and turns when it passes all the recent boxes.
        const bool wasRising = trendBefore[i] == double{TREND_RISING};
        if (close > (wasRising ? last.high : recent.high)) {
            trend[i] = TREND_RISING;
            boxes.Set(i, {close, last.high}, i);
        } else if (close < (wasRising ? recent.low : last.low)) {
            trend[i] = TREND_FALLING;
            boxes.Set(i, {last.low, close}, i);
        } else {
            const double level = wasRising ? last.high : last.low;
            trend[i] = TREND_NONE;
            boxes.Set(i, {level, level}, newest);
        }
    }
}
