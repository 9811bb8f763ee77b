#pragma once

#include "platform/core/Geometry.h"

#include <limits>

// The highest and the lowest of some values. Without any value, max is below min.
struct TARange {
    double max = -std::numeric_limits<double>::infinity();
    double min = std::numeric_limits<double>::infinity();

    bool IsEmpty() const { return max < min; }
    double Span() const { return max - min; }
    TARange With(double value) const { return {std::max(max, value), std::min(min, value)}; }
    TARange With(TARange other) const { return {std::max(max, other.max), std::min(min, other.min)}; }
    TARange AroundZero() const { return {std::max(max, -min), std::min(min, -max)}; }
    bool operator==(const TARange&) const = default;
};

// Converts between values and pixel rows: range.max lies at the top of `rect`, range.min at its bottom.
struct TAScale {
    CRect rect;
    TARange range;
    bool logarithmic = false;

    int ValueToY(double value) const;
    double YToValue(int y) const;
};

// The pixel column at the middle of a bar, when the bars `first` to `last` share the width of `plot`.
int BarToX(const CRect& plot, int bar, int first, int last);
