// A bubble chart of symbols: to the right their share of the market's turnover, upwards their change, both in percent.
#pragma once

#include "platform/core/Geometry.h"
#include "platform/core/String.h"

class CStockKey;

struct FlowPoint {
    double x = 0;
    double y = 0;
};

struct Bubble {
    CString id;
    CString name;
    FlowPoint at;
    double turnover = 0;  // dollars
};

// What a symbol's share is measured against: the turnover of all `indices` together. isAgainstAverage: the symbol's
// average share is subtracted from its share.
struct FlowBase {
    std::vector<const CStockKey*> indices;
    bool isAgainstAverage = false;

    double GetTurnover() const;
};

// Bubbles of the symbols that have traded, the largest first. There are none before the market itself has traded.
std::vector<Bubble> MakeBubbles(const std::vector<const CStockKey*>& symbols, const FlowBase& base);
// Where a symbol's bubble was at the end of each minute, and where it is now.
std::vector<FlowPoint> BuildTrail(const CStockKey& symbol, const FlowBase& base);

struct BubbleScale {
    CRect plot;
    FlowPoint low;
    FlowPoint high;

    static BubbleScale Fit(const std::vector<Bubble>& bubbles, const FlowBase& base, const CRect& plot);
    CPoint ToPixel(FlowPoint point) const;
    // Where the bubble is drawn. It stays within the plot, however large its share.
    CRect GetBubbleRect(FlowPoint at, double shareOfWhole, int widening) const;
};
