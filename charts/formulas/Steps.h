#pragma once

// The few loops of which all formulas are made. Each visits only the bars of the pass, and looks back no further
// than its window. A "value" is a function from a bar's index to a number.

#include "charts/formulas/Formula.h"

#include <algorithm>
#include <cmath>

namespace steps {

inline auto Of(TAColumn column)
{
    return [column](int i) { return column[i]; };
}

inline double Ratio(double numerator, double denominator, double otherwise)
{
    return denominator != 0 ? numerator / denominator : otherwise;
}

inline double Percent(double part, double whole, double otherwise)
{
    return whole != 0 ? part / whole * 100 : otherwise;
}

// Extends `pass` back to the first bar, for formulas whose earlier values change with a later bar.
inline TAPass Whole(TAPass pass)
{
    pass.start = 0;
    return pass;
}

void Fill(TALine line, int from, const TAPass& pass, auto value)
{
    for (int i = std::max(pass.start, from); i < pass.end; ++i)
        line[i] = value(i);
}

// Fills a line whose values depend on the one before: line[from] = seed(); later, line[i] = next(i, line[i - 1]).
void Recur(TALine line, int from, const TAPass& pass, auto seed, auto next)
{
    int i = std::max(pass.start, from);
    if (i >= pass.end)
        return;
    double value = line[i] = i == from ? seed() : next(i, line[i - 1]);
    for (++i; i < pass.end; ++i)
        line[i] = value = next(i, value);
}

// Writes the running total of step(i), which starts with initial() at the pass's origin.
void Accumulate(TALine line, const TAPass& pass, auto initial, auto step)
{
    Recur(line, pass.origin, pass, initial, [&](int i, double total) { return total + step(i); });
}

inline double ExponentialWeight(int period)
{
    return 2.0 / (period + 1);
}

inline double WilderWeight(int period)
{
    return 1.0 / period;
}

// Writes a smoothed line. It starts at seed(), and moves towards each new value by `weight` of the distance.
void Smooth(TALine line, int from, const TAPass& pass, double weight, auto seed, auto value)
{
    Recur(line, from, pass, seed, [&](int i, double average) { return average + weight * (value(i) - average); });
}

// Writes the exponential average of value(i), which starts with the first value.
void SmoothExponentially(TALine line, int from, const TAPass& pass, int period, auto value)
{
    Smooth(
        line, from, pass, ExponentialWeight(period), [&] { return value(from); }, value);
}

// Returns the sum of value(i) over the `count` bars that end with `last`.
double Sum(int last, int count, auto value)
{
    double sum = 0;
    for (int i = last - count + 1; i <= last; ++i)
        sum += value(i);
    return sum;
}

// Writes the mean of the last `period` values, which exist from bar `from` on.
void Average(TALine line, int from, const TAPass& pass, int period, auto value)
{
    const int start = std::max(pass.start, from + period - 1);
    if (period < 1 || start >= pass.end)
        return;
    double sum = Sum(start, period, value);
    line[start] = sum / period;
    for (int i = start + 1; i < pass.end; ++i) {
        sum += value(i) - value(i - period);
        line[i] = sum / period;
    }
}

// Writes the exponential average of value(i), which starts with the mean of the first period.
void AverageExponentially(TALine line, const TAPass& pass, int period, auto value)
{
    if (period < 1)
        return;
    const auto firstMean = [&] { return Sum(period - 1, period, value) / period; };
    Smooth(line, period - 1, pass, ExponentialWeight(period), firstMean, value);
}

struct Extremes {
    double high, low;

    Extremes With(double otherHigh, double otherLow) const
    {
        return {std::max(high, otherHigh), std::min(low, otherLow)};
    }
    double Middle() const { return (high + low) / 2; }
    double Span() const { return high - low; }
};

// Calls use(i, extremes of the `period` bars that end with i). A long period takes no more time than a short one: each
// window consists of the end of one block of bars and the start of the next, whose extremes are known already.
void ForEachWindow(TAColumn high, TAColumn low, int period, const TAPass& pass, auto use)
{
    const int start = std::max(pass.start, period - 1);
    if (period < 1 || start >= pass.end)
        return;
    std::vector<Extremes> behind(period);
    for (int block = start; block < pass.end; block += period) {
        Extremes ahead{high[block], low[block]};
        Extremes back = ahead;
        for (int age = 0; age < period; ++age)
            behind[period - 1 - age] = back = back.With(high[block - age], low[block - age]);
        for (int i = block; i < std::min(block + period, pass.end); ++i) {
            ahead = ahead.With(high[i], low[i]);
            use(i, ahead.With(behind[i - block].high, behind[i - block].low));
        }
    }
}

// The bar's range, extended to include the close of the bar before.
inline Extremes TrueRange(const TAColumns& bars, int i)
{
    const Extremes range{bars.high[i], bars.low[i]};
    return i > 0 ? range.With(bars.close[i - 1], bars.close[i - 1]) : range;
}

// Three times the typical price: a whole number, so that sums of it are exact and equal prices stay equal.
inline double TripleTypicalPrice(const TAColumns& bars, int i)
{
    return bars.high[i] + bars.low[i] + bars.close[i];
}

inline double WeightedClose(const TAColumns& bars, int i)
{
    return (2 * bars.close[i] + bars.high[i] + bars.low[i]) / 4;
}

inline double MedianPrice(const TAColumns& bars, int i)
{
    return (bars.high[i] + bars.low[i]) / 2;
}

inline double CloseChange(const TAColumns& bars, int i)
{
    return bars.close[i] - bars.close[i - 1];
}

// Writes the running total of step(i) / `unit` into line 0, whose value at the pass's origin reads as 0.
void AccumulateAroundOrigin(TALines& lines, const TAPass& pass, double unit, auto step)
{
    const TALine total = lines[0];
    Recur(
        total, 0, pass, [] { return 0.0; }, [&](int i, double before) { return before + step(i) / unit; });
    if (pass.end > 0)
        lines.SetBase(total[std::min(pass.origin, pass.end - 1)]);
}

}  // namespace steps
