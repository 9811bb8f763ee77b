/*
 * Spreads traded volume over equal price bands: the first pass over the bars finds their range,
 * the second adds each bar's volume to the bin of its close.
 */
#include "charts/formulas/PriceBins.h"

#include "charts/formulas/Steps.h"

std::vector<PriceBin> CalcPriceBins(const TAColumns& bars, int from, int end, int count)
{
    if (from >= end || count < 1)
        return {};
    steps::Extremes range{bars.high[from], bars.low[from]};
    for (int i = from + 1; i < end; ++i)
        range = range.With(bars.high[i], bars.low[i]);
    if (range.Span() <= 0)
        return {};

    std::vector<PriceBin> bins;
    // Neighbouring bins share the same computed boundary, so no gap opens between them.
    const auto boundary = [&](int bin) { return range.low + range.Span() * bin / count; };
    for (int bin = 0; bin < count; ++bin)
        bins.push_back({boundary(bin), boundary(bin + 1), 0});
    for (int i = from; i < end; ++i)
        if (const int bin = FindPriceBin(bins, bars.close[i]); bin >= 0)
            bins[bin].Volume += bars.volume[i];
    return bins;
}

int FindPriceBin(std::span<const PriceBin> bins, double price)
{
    if (bins.empty() || price > bins.back().High)
        return -1;
    // Needs bins sorted by Low. For bins from 100 and 110, a price of 110 gives 1 and one of 99
    // gives -1.
    return static_cast<int>(std::ranges::upper_bound(bins, price, {}, &PriceBin::Low) - bins.begin()) - 1;
}
