#include "panes/tick/chart/AxisValues.h"

namespace {

constexpr int MAX_STEPS = 3;

// A multiple of `unit`; 0: there is no room for any.
int PriceStep(int span, int unit, int rows)
{
    int step = unit * ((span / unit + rows - 1) / rows);
    while (step > 0 && span / step > MAX_STEPS) {
        const int excess = span / step / MAX_STEPS;
        step = excess < MAX_STEPS ? step + unit : step * excess;
    }
    return step;
}

void AddPricesTowards(int end, std::vector<int>& labels, const CStockAttr& symbol, const ValueScale& scale,
                      int lineHeight)
{
    const int reference = labels.front();
    const int direction = end > reference ? 1 : -1;
    const auto areApart = [&](int a, int b) { return std::abs(scale.ToY(a) - scale.ToY(b)) > lineHeight + 1; };

    const int unit =
        HasIndexLabels(symbol) ? GetIndexLabelUnit(reference) : symbol.FindSpread(std::max(end, reference));
    const int rows = std::max(1, (std::abs(scale.ToY(end) - scale.ToY(reference)) - lineHeight / 2) / (lineHeight + 1));
    const int span = std::abs(end - reference);
    const int step = PriceStep(span, unit, rows);
    const int start = HasIndexLabels(symbol) ? (reference + unit / 2) / unit * unit : reference;

    int previous = reference;
    for (int count = 1; step > 0 && count <= span / step; ++count) {
        const int exact = start + direction * count * step;
        const int price = direction > 0 ? symbol.CheckUpperPrice(exact) : symbol.CheckLowerPrice(exact);
        if ((end - price) * direction > 0 && areApart(price, previous) && areApart(price, end))
            labels.push_back(previous = price);
    }
    if (areApart(end, previous))
        labels.push_back(end);
}

std::vector<double> Thinned(const std::vector<double>& values, const ValueScale& scale, int lineHeight)
{
    std::vector<double> kept;
    for (const double value : values) {
        const int y = scale.ToY(value);
        if (y - scale.high.y >= lineHeight && (kept.empty() || scale.ToY(kept.back()) - y >= lineHeight))
            kept.push_back(value);
    }
    return kept;
}

}  // namespace

std::vector<int> ChoosePriceLabels(const CStockAttr& symbol, int reference, const ValueScale& scale, int lineHeight)
{
    std::vector<int> labels{reference};
    for (const double end : {scale.high.value, scale.low.value})
        AddPricesTowards(static_cast<int>(end), labels, symbol, scale, lineHeight);
    return labels;
}

std::vector<double> ChooseVolumeLabels(const ValueScale& scale, int lineHeight)
{
    if (!scale.isLogarithmic)
        return ChooseRoundLabels(scale, std::max(1.0, GetRoundStep(scale.high.value, MAX_STEPS + 1)), lineHeight);
    std::vector<double> values{0};
    for (double value = 10; value < scale.high.value; value *= 10)
        values.push_back(value);
    return Thinned(values, scale, lineHeight);
}

std::vector<double> ChooseRoundLabels(const ValueScale& scale, double step, int lineHeight)
{
    std::vector<double> values;
    for (double count = std::ceil(scale.low.value / step - 1e-9); count * step <= scale.high.value; ++count)
        values.push_back(count * step);
    return Thinned(values, scale, lineHeight);
}

double GetRoundStep(double span, int parts)
{
    if (span <= 0)
        return 1;
    const double power = std::pow(10, std::floor(std::log10(span / parts)));
    for (const int factor : {1, 2, 5}) {
        if (factor * power * parts >= span)
            return factor * power;
    }
    return 10 * power;
}
