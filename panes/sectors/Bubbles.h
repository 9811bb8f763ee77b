// Symbols by their share of the market's turnover (across) and their change (upwards), both in percent.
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

// The indices whose turnovers make the whole, and whether a symbol's average share is taken off its share.
struct FlowBase {
    std::vector<const CStockKey*> indices;
    bool isAgainstAverage = false;

    double GetTurnover() const;
};

// The largest first. Symbols that have not traded have none, and none has one before the market has traded.
std::vector<Bubble> MakeBubbles(const std::vector<const CStockKey*>& symbols, const FlowBase& base);
// Where a symbol's bubble stood at the end of each minute, and where it stands.
std::vector<FlowPoint> BuildTrail(const CStockKey& symbol, const FlowBase& base);

struct BubbleScale {
    CRect plot;
    FlowPoint low;
    FlowPoint high;

    static BubbleScale Fit(const std::vector<Bubble>& bubbles, const FlowBase& base, const CRect& plot);
    CPoint ToPixel(FlowPoint point) const;
    // The bubble's place: within the plot, however large the share.
    CRect GetBubbleRect(FlowPoint at, double shareOfWhole, int widening) const;
};
