/*
 * Prices a European option and its sensitivities in closed form, with a sign of 1 or -1 letting
 * one set of formulas serve calls and puts. Expired or otherwise degenerate terms give the
 * intrinsic value instead.
 */
#include "protocol/feed/OptionMath.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

// erfc stays precise far in the lower tail, where 1 + erf would cancel to 0.
double NormalDistribution(double x)
{
    return std::erfc(-x / std::numbers::sqrt2) / 2;
}

double NormalDensity(double x)
{
    return std::exp(-x * x / 2) * std::numbers::inv_sqrtpi / std::numbers::sqrt2;
}

}  // namespace

double IntrinsicValue(const OptionTerms& terms)
{
    return std::max(0.0, terms.isCall ? terms.underlying - terms.strike : terms.strike - terms.underlying);
}

OptionValues ValueOption(const OptionTerms& terms)
{
    const double sign = terms.isCall ? 1 : -1;
    // Such terms would make the code below divide by zero or take an invalid logarithm or root. A
    // call with underlying 100 and strike 90 then gets price 10 and delta 1.
    if (terms.years <= 0 || terms.volatility <= 0 || terms.underlying <= 0 || terms.strike <= 0) {
        const double price = IntrinsicValue(terms);
        return {.price = price, .delta = price > 0 ? sign : 0, .exerciseChance = price > 0 ? 1.0 : 0.0};
    }

    const double deviation = terms.volatility * std::sqrt(terms.years);
    const double presentStrike = terms.strike * std::exp(-terms.rate * terms.years);
    const double d1 = std::log(terms.underlying / presentStrike) / deviation + deviation / 2;
    const double density = NormalDensity(d1);

    OptionValues values;
    values.exerciseChance = NormalDistribution(sign * (d1 - deviation));
    values.delta = sign * NormalDistribution(sign * d1);
    // Negative for a put, so subtracting it adds the strike's present value to the price.
    const double borrowed = sign * presentStrike * values.exerciseChance;
    values.price = terms.underlying * values.delta - borrowed;
    values.gamma = density / (terms.underlying * deviation);
    values.theta = (-terms.underlying * density * deviation / (2 * terms.years) - terms.rate * borrowed) / 365;
    values.vega = terms.underlying * density * std::sqrt(terms.years) / 100;
    values.rho = terms.years * borrowed / 100;
    return values;
}
