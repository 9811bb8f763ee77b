// The prices that the main chart spans, and those that its axis names.
#pragma once

#include "charts/indicators/ValueAxis.h"
#include "platform/core/String.h"

class CStockAttr;

struct PriceLabel {
    int y = 0;
    CString text;

    bool operator==(const PriceLabel&) const = default;
};

// PriceSpread: the prices that the main chart has to hold.
struct PriceSpread {
    TARange bars;
    // the range of the overlays; nothing: the chart shows neither overlays nor titles
    std::optional<TARange> overlays{};
    TARange limits{};  // today's price limits
    int titleRows = 1;
    // true: leaves room for the highest and the lowest price, which are written beside their bars
    bool withLabels = false;
    TARange held{};  // the present range, which is kept as long as all prices fit into it
};

// The price range of the main chart: all bars, with room for the texts around them. Overlays far from the bars are cut
// off.
TARange CalcMainChartLabelHighLow(const CStockAttr& symbol, const PriceSpread& spread, TAAxisRoom room,
                                  bool logarithmic);

// Prices that the symbol can really have, from the top down, at least a line of text apart.
std::vector<PriceLabel> CalcPriceAxisLabels(const CStockAttr& symbol, const TAScale& scale, int fontHeight);
int GetPriceAxisDecimals(const CStockAttr& symbol, TARange range);

CString FormatAxisPrice(const CStockAttr& symbol, double price, int decimals);
