// Sample statistics. Each gives nothing where it is not defined: too few values, lists of unequal length, no spread.
#pragma once

#include <optional>
#include <span>

std::optional<double> Mean(std::span<const double> values);
std::optional<double> Covariance(std::span<const double> xs, std::span<const double> ys);
std::optional<double> StandardDeviation(std::span<const double> values);
std::optional<double> Correlation(std::span<const double> xs, std::span<const double> ys);  // -1 to 1
