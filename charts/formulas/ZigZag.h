#pragma once

// Turning points between which the price moved by at least a threshold.

#include "charts/formulas/Formula.h"

enum class ZigZagUnit { Percent, Points };
enum class ZigZagSource { Open, High, Low, Close };

struct ZigZagPivot {
    enum Kind { High = -1, None = 0, Low = 1 };

    int BarIndex;
    double Price;
    Kind Direction;

    bool operator==(const ZigZagPivot&) const = default;
};

// p: threshold, ZigZagUnit, ZigZagSource. Line 0 is the source price; the turning points are read with GetZigZagPivots.
void CalcZigZag(const TAColumns&, TALines&, const TAParams&, const TAPass&);

// The turning points, oldest first: from the last one before bar `from` to the line's last point at bar `end` - 1.
std::vector<ZigZagPivot> GetZigZagPivots(const TALines& lines, int from, int end);
