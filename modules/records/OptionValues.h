// Computes theoretical values of options and warrants from the price of their underlying. In points or dollars;
// NO_DOUBLE when a price is missing.
#pragma once

#include "modules/records/StockKey.h"

// Returns how much time is left from the underlying's last price to the hour at which options expire, as a part of a
// day.
double GetDaysToClose(const CStockKey& underlying);

// Returns the option's theoretical price, its implied volatility or one of its sensitivities. `field` is Delta, Gamma,
// Theta, Vega, Rho, TheoreticalPrice or ImpliedVolatility. Volatilities are percentages.
double GetOptField(const CStockKey& option, int field, const CStockKey& underlying, double volatility);

double GetOptInnerValue(const CStockKey& option, const CStockKey& underlying);
double GetOptTimeValue(const CStockKey& option, const CStockKey& underlying);

// True for the fields that GetOptValue computes, with the volatility that the market gives for the underlying.
bool IsOptionValue(int field);
double GetOptValue(const CStockKey& option, int field, const CStockKey& underlying);
