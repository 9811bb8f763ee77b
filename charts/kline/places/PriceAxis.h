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
    std::optional<TARange> overlays{};  // empty: a chart without overlays, titles and back marks
    TARange limits{};                   // today's
    int titleRows = 1;
    bool withLabels = false;  // the highest and the lowest price are written beside their bars
    TARange held{};           // the range in use, which stays for as long as all fits into it
};

// All bars with room for the texts around them; lines far from the bars may leave the chart.
TARange CalcMainChartLabelHighLow(const CStockAttr& symbol, const PriceSpread& spread, TAAxisRoom room,
                                  bool logarithmic);

// Prices that the symbol can have, from the top down, a text line apart at least.
std::vector<PriceLabel> CalcPriceAxisLabels(const CStockAttr& symbol, const TAScale& scale, int fontHeight);
// The decimals of the axis's labels.
int GetPriceAxisDecimals(const CStockAttr& symbol, TARange range);

CString FormatAxisPrice(const CStockAttr& symbol, double price, int decimals);
