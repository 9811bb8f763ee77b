/*
 * Computes momentum indicators bar by bar: the Calc functions read prices from `bars` and periods
 * from `p`, and write the shown lines first in `lines`, with work lines behind them. Averages and
 * smoothed lines are filled before the lines that read them, so the order of the steps matters.
 * The stochastic functions form a chain from RSV to K to D to J.
 */
#include "charts/formulas/Momentum.h"

#include "charts/formulas/Steps.h"

using namespace steps;

namespace {

constexpr double NEUTRAL = 50;

// Percentage of the way from the lowest to the highest price of the period at which each bar closes.
void FillStochastic(TALine line, const TAColumns& bars, int period, const TAPass& pass, double whenFlat)
{
    ForEachWindow(bars.high, bars.low, period, pass,
                  [&](int i, Extremes range) { line[i] = Percent(bars.close[i] - range.low, range.Span(), whenFlat); });
}

// Writes the start value 50 of a stochastic line, one bar before the first full period.
void StartNeutral(TALine line, int period, const TAPass& pass)
{
    // With a period of 9 this is bar 7, as the first full period ends at bar 8. A period of 1 has
    // no bar before it.
    if (period >= 2 && period - 2 < pass.end)
        line[period - 2] = NEUTRAL;
}

// Smooths `source` from bar period - 1 on, as if the value before had been 50. With a weight of
// 1/3 and a source of 80, the first value is 50 + 30 / 3 = 60.
void SmoothStochastic(TALine line, TAColumn source, int period, int smoothing, const TAPass& pass)
{
    const double weight = WilderWeight(smoothing);
    StartNeutral(line, period, pass);
    Smooth(
        line, period - 1, pass, weight, [&] { return NEUTRAL + weight * (source[period - 1] - NEUTRAL); }, Of(source));
}

// K is smoothed from RSV and D from K, so an unusable period for K leaves out D as well, while one
// for D still leaves K.
void FillKD(TALine k, TALine d, TALine rsv, const TAColumns& bars, const TAParams& p, const TAPass& pass)
{
    FillStochastic(rsv, bars, p[0], pass, NEUTRAL);
    if (p[0] < 1 || p[1] < 1)
        return;
    SmoothStochastic(k, rsv, p[0], p[1], pass);
    if (p[2] >= 1)
        SmoothStochastic(d, k, p[0], p[2], pass);
}

// Gives the distance of the close from its average in percent of the average: 110 against 100
// gives 10. Bars before the first full period give TA_EMPTY, which CalcBiasOsc tests for.
double Bias(const TAColumns& bars, int i, int period)
{
    if (period < 1 || i < period - 1)
        return TA_EMPTY;
    const double average = Sum(i, period, Of(bars.close)) / period;
    return Percent(bars.close[i] - average, average, TA_EMPTY);
}

}  // namespace

void CalcRSV(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    // Nothing is smoothed from this line, so a flat period may be TA_EMPTY. Where K follows, 50 is
    // used to keep the marker out of the smoothing.
    FillStochastic(lines[0], bars, p[0], pass, TA_EMPTY);
}

void CalcKD(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    FillKD(lines[0], lines[1], lines[2], bars, p, pass);
}

void CalcKDRSV(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    FillStochastic(lines[0], bars, p[0], pass, NEUTRAL);
    StartNeutral(lines[0], p[0], pass);
    if (p[0] >= 1 && p[1] >= 1)
        SmoothStochastic(lines[1], lines[0], p[0], p[1], pass);
}

void CalcKDJ(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    const TALine k = lines[0], d = lines[1];
    FillKD(k, d, lines[3], bars, p, pass);
    const auto fillJ = [&](TALine thrice, TALine twice) {
        // D is filled after K and from the same bar on, so testing D covers both. With K at 80 and
        // D at 70, J is 3 * 80 - 2 * 70 = 100 in the first form and 3 * 70 - 2 * 80 = 50 in the
        // second.
        Fill(lines[2], 0, pass, [&](int i) { return d[i] == TA_EMPTY ? TA_EMPTY : 3 * thrice[i] - 2 * twice[i]; });
    };
    switch (JForm{p[3]}) {
    case JForm::ThreeKLessTwoD: return fillJ(k, d);
    case JForm::ThreeDLessTwoK: return fillJ(d, k);
    }
}

void CalcRSI(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    // Both averages start from the close of the last bar of the first period. While that bar can still change, all bars
    // are calculated anew.
    const int longest = std::max(p[0], p[1]);
    // The seed reads the close of bar period - 1, so the longer period must fit into the bars
    // before either line is calculated.
    if (pass.end < longest)
        return;
    const TAPass redone = pass.start < longest ? Whole(pass) : pass;
    for (int line : {0, 1}) {
        const int period = p[line];
        if (period < 1)
            continue;
        const TALine up = lines[2 + line], down = lines[4 + line];
        // Up and down start from the same value, which puts the start in balance between rises and
        // falls.
        const auto seed = [&] { return std::abs(bars.close[period - 1]) / 400; };
        const auto move = [&](int i) { return std::abs(CloseChange(bars, i)); };
        // Size plus change, halved, keeps only rises; size less change keeps only falls. A change
        // of -3 gives (3 - 3) / 2 = 0 for up and (3 + 3) / 2 = 3 for down.
        Smooth(up, 0, redone, WilderWeight(period), seed, [&](int i) { return (move(i) + CloseChange(bars, i)) / 2; });
        Smooth(down, 0, redone, WilderWeight(period), seed,
               [&](int i) { return (move(i) - CloseChange(bars, i)) / 2; });
        Fill(lines[line], period, redone, [&](int i) { return Percent(up[i], up[i] + down[i], 0); });
    }
}

void CalcTRIX(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    constexpr int SMOOTHINGS = 3;
    for (int line : {0, 1}) {
        if (p[line] < 1)
            continue;
        TAColumn source = bars.close;
        for (int round = 0; round < SMOOTHINGS; ++round) {
            const TALine smoothed = lines[2 + line * SMOOTHINGS + round];
            SmoothExponentially(smoothed, 0, pass, p[line], Of(source));
            source = smoothed;
        }
        Fill(lines[line], p[line], pass,
             [&](int i) { return Percent(source[i] - source[i - 1], source[i - 1], TA_EMPTY); });
    }
}

void CalcPsy(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    // Averaging 100 and 0 gives the share of rising bars: 9 rises in 12 bars make 75. A zero close
    // on either bar counts as no rise.
    const auto hundredIfRisen = [&](int i) {
        return bars.close[i] != 0 && bars.close[i - 1] != 0 && CloseChange(bars, i) > 0 ? 100.0 : 0.0;
    };
    for (int line : {0, 1})
        Average(lines[line], 1, pass, p[line], hundredIfRisen);
}

void CalcMACD(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    if (std::min({p[0], p[1], p[2]}) < 1)
        return;
    const TALine fast = lines[3], slow = lines[4], signal = lines[5];
    const auto price = [&](int i) { return WeightedClose(bars, i); };
    const auto difference = [&](int i) { return fast[i] - slow[i]; };
    SmoothExponentially(fast, 0, pass, p[0], price);
    SmoothExponentially(slow, 0, pass, p[1], price);
    SmoothExponentially(signal, 0, pass, p[2], difference);

    // Smoothing runs from bar 0, but the lines are shown only once the longer period has passed:
    // from bar 26 for periods 12 and 26.
    const int shownFrom = std::max(p[0], p[1]);
    Fill(lines[0], shownFrom, pass, difference);
    Fill(lines[1], shownFrom, pass, Of(signal));
    Fill(lines[2], shownFrom, pass, [&](int i) { return difference(i) - signal[i]; });
}

void CalcBias(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    for (int line : {0, 1, 2})
        Fill(lines[line], 0, pass, [&](int i) { return Bias(bars, i, p[line]); });
}

void CalcBiasOsc(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    Fill(lines[0], 0, pass, [&](int i) {
        const double first = Bias(bars, i, p[0]), second = Bias(bars, i, p[1]);
        // TA_EMPTY is an ordinary number to the subtraction, so it must be caught before it yields
        // a false difference.
        return first == TA_EMPTY || second == TA_EMPTY ? TA_EMPTY : first - second;
    });
}

void CalcMAOsc(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    if (p[0] < 1 || p[1] < 1)
        return;
    const TALine first = lines[1], second = lines[2];
    Average(first, 0, pass, p[0], Of(bars.close));
    Average(second, 0, pass, p[1], Of(bars.close));
    Fill(lines[0], std::max(p[0], p[1]) - 1, pass, [&](int i) { return (first[i] - second[i]) / pass.ticksPerPoint; });
}

void CalcDPO(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    if (p[0] < 1)
        return;
    const TALine average = lines[1];
    // The close is compared with an older average. For a period of 20 the lag is 11, and the first
    // value is at bar 30, which reads the first full average at bar 19.
    const int lag = p[0] / 2 + 1;
    Average(average, 0, pass, p[0], Of(bars.close));
    Fill(lines[0], p[0] - 1 + lag, pass, [&](int i) { return bars.close[i] - average[i - lag]; });
}

void CalcMTM(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    if (p[0] < 1)
        return;
    Fill(lines[0], p[0], pass, [&](int i) { return bars.close[i] - bars.close[i - p[0]]; });
    // Must follow the line above, as it averages the momentum, which has no values before bar
    // p[0].
    Average(lines[1], p[0], pass, p[0], Of(lines[0]));
}

void CalcACC(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    // This is the latest change over p[0] bars less the change before it: closes of 100, 104 and
    // 110 give 6 - 4 = 2.
    if (p[0] >= 1)
        Fill(lines[0], 2 * p[0], pass,
             [&](int i) { return bars.close[i] - 2 * bars.close[i - p[0]] + bars.close[i - 2 * p[0]]; });
}

void CalcMO(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    if (p[0] >= 1)
        Fill(lines[0], p[0], pass, [&](int i) { return Percent(bars.close[i], bars.close[i - p[0]], 1); });
}

void CalcRC(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    if (p[0] < 1)
        return;
    const TALine rate = lines[0], average = lines[2];
    Fill(rate, p[0], pass, [&](int i) { return Ratio(bars.close[i] - bars.close[i - p[0]], bars.close[i - p[0]], 0); });
    if (p[1] < 1)
        return;
    SmoothExponentially(average, p[0], pass, p[1], Of(rate));
    Fill(lines[1], p[0] + p[1], pass, Of(average));
}

void CalcMAM(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    if (p[0] < 1 || p[1] < 1)
        return;
    const TALine average = lines[1];
    Average(average, 0, pass, p[0], Of(bars.close));
    // For periods 5 and 3 the first bar is 7, where average[4] is the first one over a full
    // period.
    Fill(lines[0], p[0] - 1 + p[1], pass, [&](int i) { return average[i] - average[i - p[1]]; });
}

void CalcDKX(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    constexpr int SPAN = 20;
    // The sum of the weights 1 to 20, which is 210.
    constexpr double WEIGHTS = SPAN * (SPAN + 1) / 2;
    if (p[0] < 1)
        return;
    const TALine dkx = lines[3];
    const auto middle = [&](int i) { return (3 * bars.close[i] + bars.open[i] + bars.high[i] + bars.low[i]) / 6; };
    // The weights fall from 20 to 2; weight 1 belongs to the bar 20 back, not 19.
    Fill(dkx, SPAN, pass, [&](int i) {
        const double weighted = Sum(i, SPAN - 1, [&](int j) { return (SPAN - i + j) * middle(j); }) + middle(i - SPAN);
        return weighted / WEIGHTS / pass.ticksPerPoint;
    });

    const int shownFrom = SPAN + 2 * p[0];
    Fill(lines[0], shownFrom, pass, Of(dkx));
    // The average covers the p[0] bars before bar i and leaves out bar i itself.
    Fill(lines[1], shownFrom, pass, [&](int i) { return Sum(i - 1, p[0], Of(dkx)) / p[0]; });
    Fill(lines[2], shownFrom, pass, [&](int i) { return bars.close[i] / pass.ticksPerPoint; });
}
