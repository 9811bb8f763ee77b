/*
 * Maps values to rows and back by their share of the range, measured on logarithms if the scale is
 * logarithmic. Both directions use Stretch, so they must change together.
 */
#include "charts/indicators/Scale.h"

#include <cmath>

namespace {

double Stretch(double value, bool logarithmic)
{
    // Zero and negative values have no logarithm and count as the smallest positive normal number.
    return logarithmic ? std::log(std::max(value, std::numeric_limits<double>::min())) : value;
}

}  // namespace

int TAScale::ValueToY(double value) const
{
    // Values far outside the range are drawn at most this far from `rect`, in multiples of its height.
    constexpr double FAR_OUTSIDE = 30;
    const double top = Stretch(range.max, logarithmic), bottom = Stretch(range.min, logarithmic);
    const double share = (top - Stretch(value, logarithmic)) / (top - bottom);
    // A range with equal ends has no finite share.
    if (!std::isfinite(share))
        return rect.CenterPoint().y;
    return rect.top + static_cast<int>(std::lround(rect.Height() * std::clamp(share, -FAR_OUTSIDE, FAR_OUTSIDE)));
}

double TAScale::YToValue(int y) const
{
    const double share = 1.0 * (rect.bottom - y) / std::max(rect.Height(), 1);
    const double value = std::lerp(Stretch(range.min, logarithmic), Stretch(range.max, logarithmic), share);
    return logarithmic ? std::exp(value) : value;
}

int BarToX(const CRect& plot, int bar, int first, int last)
{
    // Whole pixels only: 30 bars on 100 pixels get 3 each, and 10 stay free at the right.
    const int width = plot.Width() / std::max(last - first + 1, 1);
    return plot.left + (bar - first) * width + width / 2;
}
