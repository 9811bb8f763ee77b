/*
 * Converts between values and y positions by interpolating between two anchors, and a knee, if
 * set, splits the scale into two parts with slopes of their own.
 */
#include "panes/tick/chart/ChartScales.h"

int ValueScale::ToY(double value) const
{
    // The bound keeps the result within the range of int: with anchors 300 pixels apart, y moves
    // at most 300,000 pixels from its anchor.
    constexpr double FAR_OUTSIDE = 1000;
    const auto measure = [this](double v) { return isLogarithmic ? std::log10(std::max(v, 1.0)) : v; };
    const Anchor& from = knee && value > knee->value ? *knee : low;
    const Anchor& to = knee && value <= knee->value ? *knee : high;
    const double span = measure(to.value) - measure(from.value);
    const double share =
        span > 0 ? std::clamp((measure(value) - measure(from.value)) / span, -FAR_OUTSIDE, FAR_OUTSIDE) : 0;
    return from.y + static_cast<int>(std::lround(share * (to.y - from.y)));
}

double ValueScale::ToValue(int y) const
{
    const Anchor& from = knee && y < knee->y ? *knee : low;
    const Anchor& to = knee && y >= knee->y ? *knee : high;
    if (from.y == to.y || y == from.y)
        return from.value;
    const double share = 1.0 * (y - from.y) / (to.y - from.y);
    return isLogarithmic ? std::pow(to.value, share) : from.value + share * (to.value - from.value);
}
