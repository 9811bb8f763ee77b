/*
 * Chooses which values on a chart axis get a label, so that the texts don't overlap. Price labels
 * start at the reference and proceed towards each end in round steps; rates and volumes run from
 * the bottom up. Step sizes are derived from the span and the pixels available, and distances are
 * then checked in pixels through the scale. Y grows downwards, so the low end of a scale has the
 * larger y.
 */
#include "panes/tick/chart/AxisValues.h"

namespace {

constexpr int MAX_STEPS = 3;
constexpr int MAX_RATE_STEPS = 9;

// Returns the distance of axis labels, a multiple of `unit`; 0: `span` is smaller than `unit`.
int ComputeLabelStep(int span, int unit, int rows, int maxSteps)
{
    int step = unit * ((span / unit + rows - 1) / rows);
    // Widens the step until at most `maxSteps` fit. Span 100, unit 1, 20 rows and 3 steps: the
    // step starts at 5, which fits 20 times, the excess is 20 / 3 = 6, and 5 * 6 = 30 fits 3
    // times. A small excess adds one unit instead, to avoid overshooting.
    while (step > 0 && span / step > maxSteps) {
        const int excess = span / step / maxSteps;
        step = excess < MAX_STEPS ? step + unit : step * excess;
    }
    return step;
}

// The smallest of 1, 2, 5, 10, 20 ... that is at least `least` and a multiple of `unit`.
int RoundUpStep(double least, int unit)
{
    constexpr std::int64_t LARGEST = 1'000'000'000;
    for (std::int64_t power = 1; power <= LARGEST; power *= 10)
        for (const int factor : {1, 2, 5})
            if (const std::int64_t round = factor * power; round >= least && round % unit == 0)
                return static_cast<int>(round);
    // Reached when no round number is a multiple of `unit`, as with 3.
    return unit;
}

void AddPricesTowards(int end, std::vector<int>& labels, const CStockAttr& symbol, const ValueScale& scale,
                      int lineHeight)
{
    // spare pixels between labels, so that none is left out when their prices are rounded
    constexpr int CLEARANCE = 3;
    constexpr double NEAREST = 0.6;  // a round step may be smaller than the computed one, down to this fraction of it

    // The reference stays at the front, so the second direction finds it there too, behind which
    // the first has added its labels.
    const int reference = labels.front();
    const int direction = end > reference ? 1 : -1;
    const auto areApart = [&](int a, int b) { return std::abs(scale.ToY(a) - scale.ToY(b)) > lineHeight + 1; };

    const int unit = HasIndexLabels(symbol) ? GetLabelUnit(reference) : symbol.FindSpread(std::max(end, reference));
    const int rows = std::max(1, (std::abs(scale.ToY(end) - scale.ToY(reference)) - lineHeight / 2) / (lineHeight + 1));
    const int span = std::abs(end - reference);
    const int widest = ComputeLabelStep(span, unit, rows, MAX_STEPS);
    const double pixels = std::max(std::abs(scale.ToY(end) - scale.ToY(reference)), 1);
    // The price difference that one line of text plus clearance takes up: with 15 pixels a label
    // and 200 units over 100 pixels, 30.
    const double closest = (lineHeight + CLEARANCE) * span / pixels;
    // With `widest` 30 and `closest` 10 the least step is 18, which is rounded up to 20 for unit
    // 1.
    const int step = widest > 0 ? RoundUpStep(std::max(NEAREST * widest, closest), unit) : 0;
    // Starts at the multiple of `step` at or just behind the reference, seen in the direction of
    // travel. For reference 103 and step 10, going up starts at 100 and labels 110 first; going
    // down starts at 110 and labels 100 first.
    const int start =
        step > 0 ? reference / step * step + (direction < 0 && reference % step != 0 ? step : 0) : reference;

    int previous = reference;
    // One more step than the span holds, because `start` may lie behind the reference.
    for (int count = 1; step > 0 && count <= span / step + 1; ++count) {
        const int exact = start + direction * count * step;
        const int price = direction > 0 ? symbol.CheckUpperPrice(exact) : symbol.CheckLowerPrice(exact);
        // Room is kept for the label of the end itself, which is added last.
        if ((end - price) * direction > 0 && areApart(price, previous) && areApart(price, end))
            labels.push_back(previous = price);
    }
    if (areApart(end, previous))
        labels.push_back(end);
}

// The labels of a rate: round numbers from the bottom up, without regard to the reference price.
std::vector<int> BuildType17Labels(const CStockAttr& symbol, const ValueScale& scale, int lineHeight)
{
    constexpr int ROUND = 10;
    const int unit = symbol.GetDecimalPt() >= 5 ? static_cast<int>(std::pow(10, symbol.GetDecimalPt() - 3)) : ROUND;
    const int low = static_cast<int>(scale.low.value);
    const int high = static_cast<int>(scale.high.value);
    const int rows = std::max(1, (scale.low.y - scale.high.y - lineHeight / 2) / (lineHeight + 1));
    // At least one unit: ComputeLabelStep returns 0 for a small span, and the loop below would
    // never end with that.
    const int step = std::max(unit, ComputeLabelStep(high - low, unit, rows, MAX_RATE_STEPS));
    std::vector<int> labels;
    for (int price = (low + ROUND - 1) / ROUND * ROUND; price <= high; price += step) {
        if (labels.empty() || scale.ToY(labels.back()) - scale.ToY(price) > lineHeight + 1)
            labels.push_back(price);
    }
    return labels;
}

// The distance of volume labels: at most three of them fit below `largest`.
double GetVolumeStep(double largest)
{
    constexpr int STEPS[] = {1, 2, 3, 5, 10, 15, 20, 25};
    const double reach = std::floor(largest * 1.2);
    const double power = std::pow(10, std::max(0.0, std::floor(std::log10(std::max(reach, 1.0))) - 1));
    const int leading = static_cast<int>(reach / power) + (reach < 5);
    // `leading` is below 100, so a quarter of it is at most 24 and a greater entry exists. For
    // `largest` 1000, reach is 1200, power 100 and leading 12; the first entry above 3 is 5, so
    // the step is 500.
    double step = *std::ranges::upper_bound(STEPS, leading / 4) * power;
    while (std::floor(largest / step) > MAX_STEPS)
        step *= 2;
    return step;
}

double RoundNear(double value)
{
    constexpr double ROUND[] = {1, 1.5, 2, 2.5, 3, 4, 5, 6, 8, 10};
    const double power = std::pow(10, std::floor(std::log10(value)));
    // For 370 the power is 100, and 400 is nearer than 300.
    return std::floor(power
                      * std::ranges::min(ROUND, {}, [&](double round) { return std::abs(round * power - value); }));
}

std::vector<double> Thinned(const std::vector<double>& values, const ValueScale& scale, int lineHeight)
{
    std::vector<double> kept;
    for (const double value : values) {
        const int y = scale.ToY(value);
        // Expects ascending values: each is compared only with the last one kept. The first
        // condition leaves a line free at the top.
        if (y - scale.high.y >= lineHeight && (kept.empty() || scale.ToY(kept.back()) - y >= lineHeight))
            kept.push_back(value);
    }
    return kept;
}

}  // namespace

std::vector<int> BuildPriceLabels(const CStockAttr& symbol, int reference, const ValueScale& scale, int lineHeight)
{
    if (symbol.GetSymbolType() == SymbolType::Rate)
        return BuildType17Labels(symbol, scale, lineHeight);
    std::vector<int> labels{reference};
    // The result isn't sorted: the reference comes first, then the prices above it, then those
    // below.
    for (const double end : {scale.high.value, scale.low.value})
        AddPricesTowards(static_cast<int>(end), labels, symbol, scale, lineHeight);
    return labels;
}

std::vector<double> BuildVolumeLabels(const ValueScale& scale, int lineHeight)
{
    if (!scale.isLogarithmic) {
        std::vector<double> steps = ChooseRoundLabels(scale, GetVolumeStep(scale.high.value), lineHeight);
        // If fewer than two round labels remain, zero and a round value near half the height are
        // tried instead.
        return steps.size() > 1 ? steps : Thinned({0, RoundNear(scale.high.value / 2)}, scale, lineHeight);
    }
    std::vector<double> values{0};
    // A top of 2500 gives 0, 10, 100 and 1000 before thinning.
    for (double value = 10; value < scale.high.value; value *= 10)
        values.push_back(value);
    return Thinned(values, scale, lineHeight);
}

std::vector<double> ChooseRoundLabels(const ValueScale& scale, double step, int lineHeight)
{
    std::vector<double> values;
    // The small tolerance keeps a lowest value that is a multiple of `step` despite rounding
    // errors. Multiplying a count avoids the error that repeated addition would build up.
    for (double count = std::ceil(scale.low.value / step - 1e-9); count * step <= scale.high.value; ++count)
        values.push_back(count * step);
    return Thinned(values, scale, lineHeight);
}

double GetRoundStep(double span, int parts)
{
    // The logarithm below needs a positive span.
    if (span <= 0)
        return 1;
    const double power = std::pow(10, std::floor(std::log10(span / parts)));
    // Span 70 in 4 parts: the power is 10, 4 * 10 is too short and 4 * 20 is enough, so the step
    // is 20. Span 230 isn't covered by 4 * 50 and gets 100.
    for (const int factor : {1, 2, 5}) {
        if (factor * power * parts >= span)
            return factor * power;
    }
    return 10 * power;
}
