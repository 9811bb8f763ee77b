#pragma once

// European options in the lognormal model. Rates and volatilities are fractions a year.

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
    double theta = 0;           // a calendar day
    double vega = 0;            // a percentage point
    double rho = 0;             // a percentage point
    double exerciseChance = 0;  // 0 to 1
};

double IntrinsicValue(const OptionTerms& terms);
OptionValues ValueOption(const OptionTerms& terms);
