#include "charts/kline/places/PriceAxis.h"

#include "modules/records/StockAttr.h"
#include "ui/numbers/NumberTexts.h"

#include <numeric>

namespace {

// So that these many text lines lie above and below the range.
TARange WithTextRoom(TARange range, TAAxisRoom room, double linesAbove, double linesBelow)
{
    const double freeHeight = room.height - (linesAbove + linesBelow) * room.fontHeight;
    const double perLine = freeHeight > 0 ? range.Span() * room.fontHeight / freeHeight : 0;
    return {range.max + linesAbove * perLine, range.min - linesBelow * perLine};
}

TARange WithOverlays(TARange range, TARange overlays)
{
    constexpr double MOST_ABOVE = 0.1, MOST_BELOW = 0.08;
    const TARange all = range.With(overlays);
    return {std::min(all.max, range.max + MOST_ABOVE * range.Span()),
            std::max(all.min, range.min - MOST_BELOW * range.Span())};
}

// The smallest of 1, 2, 5, 10, 20, 25 ... that is a multiple of the tick size and not below `least`.
double RoundStep(double least, int tickSize)
{
    for (double decade = 1; decade < 1e12; decade *= 10)
        for (const double digit : {1.0, 2.0, 2.5, 5.0})
            if (const double step = digit * decade; step >= least && std::fmod(step, tickSize) == 0)
                return step;
    return tickSize * std::ceil(least / tickSize);
}

}  // namespace

TARange CalcPriceRange(const PriceSpread& spread, TAAxisRoom room, bool logarithmic, int tickSize)
{
    constexpr double MARGIN = 0.03;
    constexpr int FEWEST_TICKS = 2;

    const auto stretch = [logarithmic](TARange range) {
        if (!logarithmic || range.IsEmpty())
            return range;
        return TARange{std::log(std::max(range.max, 1.0)), std::log(std::max(range.min, 0.5))};
    };
    const double missing = std::max(FEWEST_TICKS * tickSize - spread.bars.Span(), 0.0);
    TARange range = stretch({spread.bars.max + missing / 2, spread.bars.min - missing / 2});

    const double titleLines = std::min(spread.titleHeight, room.height / 3) / (1.0 * room.fontHeight);
    const double backMarkLines = spread.overlays ? 0.5 : 0, labelLines = spread.withLabels ? 1 : 0;
    range = WithOverlays(range, stretch(spread.overlays.value_or(TARange())));
    range = WithTextRoom(range, room, titleLines + labelLines, backMarkLines + labelLines);
    range = {range.max + MARGIN * range.Span(), range.min - MARGIN * range.Span()};
    return logarithmic ? TARange{std::exp(range.max), std::exp(range.min)} : range;
}

std::vector<PriceLabel> CalcPriceAxisLabels(const CStockAttr& symbol, const TAScale& scale, int fontHeight)
{
    constexpr int LABEL_GAP = 4;

    const auto oneLineBelow = [&](double price) {
        return scale.YToValue(scale.ValueToY(price) + fontHeight + LABEL_GAP);
    };
    // On a wide logarithmic scale the steps shrink on the way down, and are finer to keep the labels near each other.
    const bool shrinks = scale.logarithmic && scale.range.max > 2 * scale.range.min;
    const auto stepAt = [&](double price) {
        const double line = scale.YToValue(scale.ValueToY(price)) - oneLineBelow(price);
        return RoundStep(shrinks ? line / 2 : line, symbol.FindSpread(ToFieldValue(price)));
    };
    const double highest = scale.YToValue(scale.rect.top + fontHeight / 2);
    const double lowest = scale.YToValue(scale.rect.bottom - fontHeight / 2);
    if (!(highest > lowest))
        return {};

    std::vector<double> prices;
    double step = stepAt(highest);
    for (double ceiling = highest; std::ssize(prices) * fontHeight < scale.rect.Height();) {
        step = shrinks ? stepAt(ceiling) : step;
        const double price = std::floor(ceiling / step) * step;
        if (price < lowest || (price <= 0 && !symbol.IsSpread()))
            break;
        prices.push_back(price);
        ceiling = shrinks ? oneLineBelow(price) : price - step;
    }
    if (prices.empty())
        prices.push_back(symbol.CheckLowerPrice(ToFieldValue(std::midpoint(highest, lowest))));

    int decimals = 0;
    for (const double price : prices)
        decimals = std::max(decimals, CountDecimals(symbol.PriceToDouble(ToFieldValue(price))));
    std::vector<PriceLabel> labels;
    for (const double price : prices)
        labels.push_back({scale.ValueToY(price), FormatFixed(symbol.PriceToDouble(ToFieldValue(price)), decimals)});
    return labels;
}
