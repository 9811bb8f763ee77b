// Sample statistics. nullopt where a result is undefined: too few values, lists of unequal length, or all values equal.
#pragma once

#include <optional>
#include <span>

std::optional<double> Mean(std::span<const double> values);
std::optional<double> Covariance(std::span<const double> xs, std::span<const double> ys);
std::optional<double> StandardDeviation(std::span<const double> values);
std::optional<double> Correlation(std::span<const double> xs, std::span<const double> ys);  // -1 to 1
