#pragma once

// Values European options with the lognormal model. Rates and volatilities are fractions per year.

struct OptionTerms {
    bool isCall = true;
    double underlying = 0;
    double strike = 0;
    double years = 0;
    double volatility = 0;
    double rate = 0;
};

struct OptionValues {
    double price = 0;
    double delta = 0;
    double gamma = 0;
    double theta = 0;           // per calendar day
    double vega = 0;            // per percentage point of volatility
    double rho = 0;             // per percentage point of the interest rate
    double exerciseChance = 0;  // probability from 0 to 1
};

double IntrinsicValue(const OptionTerms& terms);
OptionValues ValueOption(const OptionTerms& terms);
