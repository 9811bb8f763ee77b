#include "charts/kline/places/PriceAxis.h"

#include "modules/records/StockAttr.h"
#include "ui/numbers/NumberTexts.h"

#include <numeric>

namespace {

constexpr double RATE_UNIT = 10;  // the labels of exchange rates are multiples of 10 in their last decimal

bool IsExchangeRate(const CStockAttr& symbol)
{
    return symbol.GetSymbolType() == SymbolType::Rate;
}

TARange Logarithms(TARange range)
{
    return range.IsEmpty() ? range : TARange{std::log(std::max(range.max, 1.0)), std::log(std::max(range.min, 1.0))};
}

TARange Powers(TARange range)
{
    return {std::exp(range.max), std::exp(range.min)};
}

// `range`, widened so that the given number of text lines fits above and below.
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
    range.max = std::min(all.max, range.max + MOST_ABOVE * range.Span());
    range.min = std::max(all.min, range.min - MOST_BELOW * range.Span());
    return range;
}

// The part of the price range that stays free above and below. A narrow range gets more.
double GetMarginShare(double span)
{
    return span < 10 ? 0.5 : span < 40 ? 0.1 : 0.03;
}

TARange WithMargins(const CStockAttr& symbol, TARange range, bool logarithmic)
{
    constexpr double NO_SPAN = 1e-8;

    if (IsExchangeRate(symbol))
        range = {std::ceil(range.max / RATE_UNIT) * RATE_UNIT, std::floor(range.min / RATE_UNIT) * RATE_UNIT};
    if (range.Span() <= NO_SPAN)
        return {range.max + symbol.FindSpread(1), range.min - symbol.FindSpread(1)};

    const TARange even = logarithmic ? Logarithms(range) : range;
    const double margin = even.Span() * GetMarginShare(range.Span());
    const TARange wider{even.max + margin, even.min - margin};
    if (logarithmic)
        return Powers(wider);
    return wider.min > 0 || symbol.IsSpread() ? wider : range;
}

// Returns the step of which all labels are multiples: a tick, or a much larger step where ticks are too fine for the
// price.
double GetLabelUnit(const CStockAttr& symbol, TARange range)
{
    constexpr double MANY_TICKS = 10000, MANY_POINTS = 1000;

    if (IsExchangeRate(symbol))
        return symbol.FindSpread(1);
    const double tick = symbol.FindSpread(ToFieldValue(range.max)), point = std::pow(10, symbol.GetDecimalPt());
    const bool isTooFine = symbol.GetSymbolType() != SymbolType::Futures && range.min / tick >= MANY_TICKS
                           && range.min / point > MANY_POINTS;
    return isTooFine ? tick * point : tick;
}

double RoundUp(double value, double unit)
{
    return std::ceil(value / unit) * unit;
}

}  // namespace

TARange CalcMainChartLabelHighLow(const CStockAttr& symbol, const PriceSpread& spread, TAAxisRoom room,
                                  bool logarithmic)
{
    constexpr double BACK_MARK_LINES = 0.5;
    // a chart with fewer text lines leaves out the price limits, to give the bars enough height
    constexpr int LEAST_LINES_FOR_LIMITS = 12;

    const auto stretch = [logarithmic](TARange range) { return logarithmic ? Logarithms(range) : range; };
    const auto withRoom = [&](TARange prices, int titleRows) {
        const TARange range = spread.withLabels ? WithTextRoom(stretch(prices), room, 1, 1) : stretch(prices);
        if (!spread.overlays)
            return range;
        return WithTextRoom(WithOverlays(range, stretch(*spread.overlays)), room, titleRows, BACK_MARK_LINES);
    };
    // Titles in several rows may cover the price limits, but not the bars. They get up to a third of the height.
    const bool hasRoomForLimits = room.height >= LEAST_LINES_FOR_LIMITS * room.fontHeight;
    TARange range = withRoom(hasRoomForLimits ? spread.bars.With(spread.limits) : spread.bars, 1);
    if (const int rows = std::min(spread.titleRows, room.height / 3 / room.fontHeight); rows > 1)
        range = range.With(withRoom(spread.bars, rows));
    range = logarithmic ? Powers(range) : range;

    const bool fitsHeld = spread.held.max > range.max && spread.held.min < range.min;
    return fitsHeld ? spread.held : WithMargins(symbol, range, logarithmic);
}

std::vector<PriceLabel> CalcPriceAxisLabels(const CStockAttr& symbol, const TAScale& scale, int fontHeight)
{
    constexpr int LABEL_GAP = 4;

    const double highest = scale.YToValue(scale.rect.top + fontHeight / 2);
    const double lowest = scale.YToValue(scale.rect.bottom - fontHeight / 2);
    if (!(highest > lowest))
        return {};

    const double unit = GetLabelUnit(symbol, scale.range);
    double step = RoundPriceStep((fontHeight + LABEL_GAP) * scale.range.Span() / scale.rect.Height(), unit);
    if (IsExchangeRate(symbol))
        step = RoundUp(step, RATE_UNIT);
    // Equal steps would leave the lower part of a wide logarithmic scale without labels.
    const bool isWide = scale.logarithmic && scale.range.max > 2 * scale.range.min;
    if (isWide)
        step = unit;

    const int decimals = GetPriceAxisDecimals(symbol, scale.range);
    std::vector<PriceLabel> labels;
    for (double price = std::floor(highest / step) * step; price >= lowest;) {
        const int y = scale.ValueToY(price);
        labels.push_back({y, FormatAxisPrice(symbol, price, decimals)});
        const double oneLineBelow = scale.YToValue(y + fontHeight + (isWide ? LABEL_GAP : 0));
        price = std::min(price - step, std::floor(oneLineBelow / step) * step);
    }
    if (labels.empty()) {
        const double middle = std::round(std::midpoint(highest, lowest) / unit) * unit;
        labels.push_back({scale.ValueToY(middle), FormatAxisPrice(symbol, middle, decimals)});
    }
    return labels;
}

int GetPriceAxisDecimals(const CStockAttr& symbol, TARange range)
{
    return CountDecimals(symbol.PriceToDouble(ToFieldValue(GetLabelUnit(symbol, range))));
}

CString FormatAxisPrice(const CStockAttr& symbol, double price, int decimals)
{
    return FormatFixed(price / std::pow(10, symbol.GetDecimalPt()), decimals);
}
