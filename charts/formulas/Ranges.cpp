/*
 * Computes indicators that set the close or the moves of a bar against its range, often the true
 * range, which also takes in the previous close. Helpers supply the shared measures: FillStrength
 * for AR and BR, Accumulation for ADI and WAD, and DirectionalMoves for DMI and its oscillator.
 * Work lines sit behind the shown ones in `lines` and must be filled first.
 */
#include "charts/formulas/Ranges.h"

#include "charts/formulas/Steps.h"

using namespace steps;

namespace {

// Writes a ratio in percent: how far the highs of the last `period` bars lay above a reference price, divided by how
// far their lows lay below it.
void FillStrength(TALine line, const TAColumns& bars, int period, int firstReference, const TAPass& pass,
                  auto reference)
{
    // Results outside the usual scale: -1 marks a bar with a close of 0, and 1000 stands in when
    // no low lay below the reference.
    constexpr double NO_PRICE = -1, NO_SELLERS = 1000;
    if (period < 1)
        return;
    Fill(line, period - 1, pass, [&](int i) {
        // BR refers to the previous close, which bar 0 lacks, so its first value sums one bar
        // less. With a period of 5, bar 4 sums only bars 1 to 4.
        const int count = std::min(period, i + 1 - firstReference);
        const double above = Sum(i, count, [&](int j) { return bars.high[j] - reference(j); });
        const double below = Sum(i, count, [&](int j) { return reference(j) - bars.low[j]; });
        return bars.close[i] == 0 ? NO_PRICE : Percent(above, below, NO_SELLERS);
    });
}

// A rise counts from the true low up to the close, a fall from the true high down to it, as a
// negative number. After a close of 100, a bar from 102 to 108 closing at 106 has a true low of
// 100 and gives 6.
double Accumulation(const TAColumns& bars, int i)
{
    const double change = CloseChange(bars, i);
    if (change == 0)
        return 0;
    const Extremes range = TrueRange(bars, i);
    return bars.close[i] - (change > 0 ? range.low : range.high);
}

// Smoothed moves up and down and the smoothed true range, in three lines from `firstLine` on.
class DirectionalMoves {
public:
    DirectionalMoves(const TAColumns& bars, TALines& lines, int firstLine, int period, const TAPass& pass)
        : m_up(lines[firstLine])
        , m_down(lines[firstLine + 1])
        , m_range(lines[firstLine + 2])
    {
        const auto rise = [&](int i) { return std::max(bars.high[i] - bars.high[i - 1], 0.0); };
        const auto fall = [&](int i) { return std::max(bars.low[i - 1] - bars.low[i], 0.0); };
        // The range starts at five times the start value of the moves, so Plus and Minus both
        // begin at 20 percent.
        const auto seed = [&] { return std::abs(bars.close[0]) / 10000; };
        const double weight = WilderWeight(period);
        // Only the larger move of a bar counts, and equal moves count for neither side. A rise of
        // 5 with a fall of 2 adds 5 to up and 0 to down.
        Smooth(m_up, 0, pass, weight, seed, [&](int i) { return rise(i) > fall(i) ? rise(i) : 0; });
        Smooth(m_down, 0, pass, weight, seed, [&](int i) { return fall(i) > rise(i) ? fall(i) : 0; });
        Smooth(
            m_range, 0, pass, weight, [&] { return 5 * seed(); }, [&](int i) { return TrueRange(bars, i).Span(); });
    }

    double Plus(int i) const { return Percent(m_up[i], m_range[i], 0); }
    double Minus(int i) const { return Percent(m_down[i], m_range[i], 0); }

private:
    // These refer to lines of the caller, filled by the constructor, which Plus and Minus then
    // read.
    TALine m_up, m_down, m_range;
};

}  // namespace

void CalcAR(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    FillStrength(lines[0], bars, p[0], 0, pass, Of(bars.open));
}

void CalcBR(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    FillStrength(lines[0], bars, p[0], 1, pass, [&](int i) { return bars.close[i - 1]; });
}

void CalcADO(const TAColumns& bars, TALines& lines, const TAParams&, const TAPass& pass)
{
    Fill(lines[0], 0, pass, [&](int i) {
        // Adds the way from open to high and from low to close, hence twice the range as divisor.
        // Open 102, high 110, low 100 and close 108 give 16 / 20, or 80 percent.
        const double buying = bars.high[i] - bars.open[i] + bars.close[i] - bars.low[i];
        return bars.close[i] == 0 ? TA_EMPTY : Percent(buying, 2 * (bars.high[i] - bars.low[i]), 50);
    });
}

void CalcHLO(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    // Starts at bar 1 at the earliest, because the previous close is read.
    Fill(lines[0], std::max(p[0] - 1, 1), pass,
         [&](int i) { return Percent(bars.high[i] - bars.close[i - 1], TrueRange(bars, i).Span(), 0); });
}

void CalcADI(const TAColumns& bars, TALines& lines, const TAParams&, const TAPass& pass)
{
    AccumulateAroundOrigin(lines, pass, pass.ticksPerPoint, [&](int i) { return Accumulation(bars, i); });
}

void CalcWAD(const TAColumns& bars, TALines& lines, const TAParams&, const TAPass& pass)
{
    Accumulate(
        lines[0], pass, [] { return 0.0; }, [&](int i) { return Accumulation(bars, i); });
}

void CalcATR(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    Average(lines[0], 0, pass, p[0], [&](int i) { return TrueRange(bars, i).Span(); });
}

void CalcVHF(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    const TALine line = lines[0];
    // Passing the closes as both highs and lows yields the range of the closes.
    ForEachWindow(bars.close, bars.close, p[0], pass, [&](int i, Extremes closes) {
        // Bar p[0] is the first whose window has a previous close for every change. For closes 10,
        // 12, 11, 14 and a period of 3, the span is 3 and the changes add up to 6, giving 0.5.
        if (i >= p[0])
            line[i] = Ratio(closes.Span(), Sum(i, p[0], [&](int j) { return std::abs(CloseChange(bars, j)); }), 1);
    });
}

void CalcMI(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    if (p[0] < 1 || p[1] < 1)
        return;
    const TALine once = lines[1], twice = lines[2], ratio = lines[3];
    SmoothExponentially(once, 0, pass, p[0], [&](int i) { return bars.high[i] - bars.low[i]; });
    SmoothExponentially(twice, 0, pass, p[0], Of(once));
    Fill(ratio, 0, pass, [&](int i) { return Ratio(once[i], twice[i], 0); });
    // With an even bar range both smoothings agree and each ratio is 1, so the sum lies near p[1].
    // It rises when ranges widen.
    Fill(lines[0], p[0] + p[1] - 1, pass, [&](int i) { return Sum(i, p[1], Of(ratio)); });
}

void CalcDMI(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    if (p[0] < 1)
        return;
    const TALine trend = lines[3];
    const DirectionalMoves moves(bars, lines, 4, p[0], pass);
    // Smooths how one-sided the moves are, starting from 20: Plus at 30 and Minus at 10 give 20 /
    // 40, or 50 percent. `moves` must be complete before this.
    Smooth(
        trend, 0, pass, WilderWeight(p[0]), [] { return 20.0; },
        [&](int i) { return Percent(std::abs(moves.Plus(i) - moves.Minus(i)), moves.Plus(i) + moves.Minus(i), 0); });

    // Even a period of 1 hides bar 0, which holds nothing but start values.
    const int shownFrom = std::max(p[0] - 1, 1);
    Fill(lines[0], shownFrom, pass, [&](int i) { return moves.Plus(i); });
    Fill(lines[1], shownFrom, pass, [&](int i) { return moves.Minus(i); });
    Fill(lines[2], shownFrom, pass, Of(trend));
}

void CalcDMIOsc(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    if (p[0] < 1)
        return;
    const DirectionalMoves moves(bars, lines, 1, p[0], pass);
    Fill(lines[0], std::max(p[0] - 1, 1), pass, [&](int i) { return moves.Plus(i) - moves.Minus(i); });
}

void CalcCCI(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    const auto price = [&](int i) { return TripleTypicalPrice(bars, i); };
    for (int line : {0, 1, 2}) {
        const int period = p[line];
        if (period < 1)
            continue;
        const TALine average = lines[3 + line];
        Average(average, 0, pass, period, price);
        // CCI measures each bar against the average at that bar, not against the newest one.
        Fill(lines[line], 2 * period - 2, pass, [&](int i) {
            // Each averaged bar needs a full average of its own, so the first value comes at bar 2
            // * period - 2. For a period of 5 that is bar 8, reading averages 4 to 8.
            const double deviation = Sum(i, period, [&](int j) { return std::abs(price(j) - average[j]); }) / period;
            // A constant factor in `price` cancels out here. A price 9 above its average with a
            // mean deviation of 6 gives 9 / 0.09 = 100.
            return Ratio(price(i) - average[i], 0.015 * deviation, 0);
        });
    }
}

void CalcWil(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    for (int index : {0, 1, 2}) {
        const TALine line = lines[index];
        // The scale runs from -100 at the lowest price to 0 at the highest, with -50 for a flat
        // period. A close of 105 in a range from 90 to 110 gives -25.
        ForEachWindow(bars.high, bars.low, p[index], pass,
                      [&](int i, Extremes range) { line[i] = Percent(bars.close[i] - range.high, range.Span(), -50); });
    }
}

void CalcOscillator(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    if (std::ranges::min(p) < 1)
        return;
    const auto pressure = [&](int i, int period) {
        // Buying is the way from the true low up to the close, set against the whole true range
        // over the same bars.
        const double buying = Sum(i, period, [&](int j) { return bars.close[j] - TrueRange(bars, j).low; });
        return Percent(buying, Sum(i, period, [&](int j) { return TrueRange(bars, j).Span(); }), 0);
    };
    // The shorter the period, the more it weighs.
    const double weights = 1.0 / p[0] + 1.0 / p[1] + 1.0 / p[2];
    // Starting at the longest period keeps bar 0, which has no previous close, out of all three
    // sums. Dividing by the sum of the weights keeps the percent scale: periods 7, 14 and 28 have
    // weights adding up to 0.25, so pressures of 70, 35 and 28 give 13.5 / 0.25 = 54 before
    // smoothing.
    SmoothExponentially(lines[0], std::max({p[0], p[1], p[2]}), pass, p[3], [&](int i) {
        return (pressure(i, p[0]) / p[0] + pressure(i, p[1]) / p[1] + pressure(i, p[2]) / p[2]) / weights;
    });
}
