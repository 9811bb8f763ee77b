/*
 * Calculates moving averages and the lines built on them, one pass at a time. The weighted average
 * and the deviation rebuild their sums from the prices at the first bar of a pass and then slide
 * them along. CalcBandB and CalcAlligator keep their raw averages in lines behind the shown ones,
 * from which a later pass can continue.
 */
#include "charts/formulas/Averages.h"

#include "charts/formulas/Steps.h"

using namespace steps;

namespace {

// Calls `use` with a function that returns the chosen price of a bar: the choice is made once and not at every bar.
void WithPriceSource(const TAColumns& bars, PriceSource source, auto use)
{
    switch (source) {
    case PriceSource::Close: return use(Of(bars.close));
    case PriceSource::High: return use(Of(bars.high));
    case PriceSource::Low: return use(Of(bars.low));
    case PriceSource::Typical: return use([&](int i) { return TripleTypicalPrice(bars, i) / 3; });
    case PriceSource::WeightedClose: return use([&](int i) { return WeightedClose(bars, i); });
    case PriceSource::Mean: return use([&](int i) { return (bars.open[i] + TripleTypicalPrice(bars, i)) / 4; });
    }
}

// Writes the weighted average of the last `period` prices. The newest price has the weight `period`, the oldest the
// weight 1.
void AverageByWeight(TALine line, const TAPass& pass, int period, auto price)
{
    const int start = std::max(pass.start, period - 1);
    if (period < 1 || start >= pass.end)
        return;
    const double weights = period * (period + 1.0) / 2;
    double sum = Sum(start, period, price);
    double weighted = Sum(start, period, [&](int i) { return (period - start + i) * price(i); });
    line[start] = weighted / weights;
    for (int i = start + 1; i < pass.end; ++i) {
        // Moving on by one bar lowers each old weight by 1, which takes off the old sum, so `sum`
        // may change only afterwards. For a period of 3 and the prices 1, 2, 3, 4 the weighted sum
        // goes from 14 to 14 + 3 x 4 - 6 = 20, which is 2 + 6 + 12.
        weighted += period * price(i) - sum;
        sum += price(i) - price(i - period);
        line[i] = weighted / weights;
    }
}

// Calls use(i, mean, standard deviation) of the last `period` closes.
void ForEachDeviation(TAColumn close, int period, const TAPass& pass, auto use)
{
    const int start = std::max(pass.start, period - 1);
    if (period < 1 || start >= pass.end)
        return;
    // Distances from the first close stay small enough for the sum of their squares to be exact.
    const auto distance = [&](int i) { return close[i] - close[0]; };
    const auto square = [&](int i) { return distance(i) * distance(i); };
    // The sums start one bar short of a full period. Each turn of the loop adds the newest bar,
    // uses the full window and then drops the oldest.
    double sum = Sum(start - 1, period - 1, distance);
    double squares = Sum(start - 1, period - 1, square);
    for (int i = start; i < pass.end; ++i) {
        sum += distance(i);
        squares += square(i);
        const double mean = sum / period;
        // The division is by the period, not by one less: the distances 0 and 2 give the sum 2,
        // the squares 4 and the mean 1, hence a deviation of 1. Rounding can leave the difference
        // just below 0, whose root would be NaN.
        use(i, close[0] + mean, std::sqrt(std::max(squares - sum * mean, 0.0) / period));
        sum -= distance(i - period + 1);
        squares -= square(i - period + 1);
    }
}

// Writes the lines of bands or of a channel on both sides of their middle line.
class Bands {
public:
    Bands(TALines& lines, const TAParams& p)
        : m_count(2 * GetBandsPerSide(p) + 1)
    {
        for (int line = 0; line < m_count; ++line) {
            // With two lines on each side `above` runs 2, 1, 0, -1, -2. Steps of 150 and 200 then
            // give the offsets 3, 1.5, 0, -2 and -4.
            const int above = m_count / 2 - line;
            m_lines[line] = lines[line];
            m_offsets[line] = above / 100.0 * (above > 0 ? p[1] : p[2]);
        }
    }

    void Set(int i, double middle, double unit) const
    {
        for (int line = 0; line < m_count; ++line)
            m_lines[line][i] = middle + m_offsets[line] * unit;
    }

private:
    int m_count;
    std::array<TALine, 2 * MAX_BANDS_PER_SIDE + 1> m_lines;
    std::array<double, 2 * MAX_BANDS_PER_SIDE + 1> m_offsets{};
};

}  // namespace

void CalcMA(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    const TALine line = lines[0];
    WithPriceSource(bars, PriceSource{p[2]}, [&](auto price) {
        switch (AverageType{p[1]}) {
        case AverageType::Simple: return Average(line, 0, pass, p[0], price);
        case AverageType::Exponential: return AverageExponentially(line, pass, p[0], price);
        case AverageType::Weighted: return AverageByWeight(line, pass, p[0], price);
        }
    });
}

int GetBandsPerSide(const TAParams& p)
{
    return std::clamp(p[3], 0, MAX_BANDS_PER_SIDE);
}

void CalcBBands(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    const Bands bands(lines, p);
    ForEachDeviation(bars.close, p[0], pass,
                     [&](int i, double mean, double deviation) { bands.Set(i, mean, deviation); });
}

void CalcMAChannel(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    // The loop below would otherwise offset empty middle values as if they were prices.
    if (p[0] < 1)
        return;
    const Bands bands(lines, p);
    const TALine middle = lines[GetBandsPerSide(p)];
    Average(middle, 0, pass, p[0], Of(bars.close));
    // The middle value is its own unit, so a step of 3 puts the next line at 1.03 times the
    // average. The middle line has the offset 0 and is written back unchanged.
    for (int i = std::max(pass.start, p[0] - 1); i < pass.end; ++i)
        bands.Set(i, middle[i], middle[i]);
}

void CalcBandB(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass)
{
    const TALine width = lines[0], shownAverage = lines[1], place = lines[2], average = lines[3];
    ForEachDeviation(bars.close, p[0], pass, [&](int i, double mean, double deviation) {
        const double lower = mean - p[2] / 100.0 * deviation;
        const double span = (p[1] + p[2]) / 100.0 * deviation;
        width[i] = Percent(span, mean, TA_EMPTY);
        // Equal closes have a deviation of 0, so the span is 0 and the place has no value.
        place[i] = Percent(bars.close[i] - lower, span, TA_EMPTY);
    });
    // The average counts each width cut to three decimals, and a bar without a width as 0.
    AverageExponentially(average, pass, p[3],
                         [&](int i) { return width[i] == TA_EMPTY ? 0 : std::trunc(width[i] * 1000) / 1000; });
    // The full average stays in its own line because the next pass continues from it; the shown
    // one has gaps where the width has.
    Fill(shownAverage, 0, pass, [&](int i) { return width[i] == TA_EMPTY ? TA_EMPTY : average[i]; });
}

void CalcAlligator(const TAColumns& bars, TALines& lines, const TAParams&, const TAPass& pass)
{
    constexpr struct {
        int period, shift;
    } parts[] = {{13, 8}, {8, 5}, {5, 3}};
    const auto median = [&](int i) { return MedianPrice(bars, i); };
    for (int line = 0; const auto& part : parts) {
        const TALine smoothed = lines[line + std::ssize(parts)];
        Smooth(
            smoothed, 0, pass, WilderWeight(part.period), [&] { return median(0); }, median);
        // The first shown value needs a full period and then the shift: bar 12 + 8 = 20 for the
        // first line.
        Fill(lines[line++], part.period - 1 + part.shift, pass, [&](int i) { return smoothed[i - part.shift]; });
    }
}
