/*
 * Computes sample statistics that build on each other: Covariance uses Mean, StandardDeviation is
 * the root of a list's covariance with itself, and Correlation divides a covariance by two
 * deviations. A nullopt from Covariance is passed on by the functions above it.
 */
#include "panekit/tools/drawings/Statistics.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace {

// True if all values are equal. StandardDeviation can't tell: rounding may give equal values a tiny deviation from
// their mean.
bool IsConstant(std::span<const double> values)
{
    // Searches for two neighbours that differ; an empty list or a single value counts as constant.
    return std::ranges::adjacent_find(values, std::not_equal_to()) == values.end();
}

}  // namespace

std::optional<double> Mean(std::span<const double> values)
{
    if (values.empty())
        return std::nullopt;
    return std::accumulate(values.begin(), values.end(), 0.0) / static_cast<double>(values.size());
}

std::optional<double> Covariance(std::span<const double> xs, std::span<const double> ys)
{
    if (xs.size() != ys.size() || xs.size() < 2)
        return std::nullopt;
    const double meanX = *Mean(xs), meanY = *Mean(ys);
    double sum = 0;
    for (std::size_t i = 0; i < xs.size(); ++i)
        sum += (xs[i] - meanX) * (ys[i] - meanY);
    // Divides by n - 1, as for a sample: 1 to 5 give 10 / 4 = 2.5 as their variance.
    return sum / static_cast<double>(xs.size() - 1);
}

std::optional<double> StandardDeviation(std::span<const double> values)
{
    const auto variance = Covariance(values, values);
    return variance ? std::optional(std::sqrt(*variance)) : std::nullopt;
}

std::optional<double> Correlation(std::span<const double> xs, std::span<const double> ys)
{
    const auto covariance = Covariance(xs, ys);
    // Equal values must be refused before the division, as their deviation is zero or mere
    // rounding noise.
    if (!covariance || IsConstant(xs) || IsConstant(ys))
        return std::nullopt;
    // clamp: rounding may give slightly more than 1.
    return std::clamp(*covariance / (*StandardDeviation(xs) * *StandardDeviation(ys)), -1.0, 1.0);
}
