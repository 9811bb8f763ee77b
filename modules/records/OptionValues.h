// Theoretical values of options and warrants, given their underlying. In points or dollars, NO_DOUBLE when a price is
// missing.
#pragma once

#include "modules/records/StockKey.h"

// The part of a day from the moment of the underlying's price to the hour at which options expire.
double GetDaysToClose(const CStockKey& underlying);

// Delta, Gamma, Theta, Vega, Rho, TheoreticalPrice or ImpliedVolatility (percent), at a volatility in percent.
double GetOptField(const CStockKey& option, int field, const CStockKey& underlying, double volatility);

double GetOptInnerValue(const CStockKey& option, const CStockKey& underlying);
double GetOptTimeValue(const CStockKey& option, const CStockKey& underlying);

// Values by field, at the volatility that the market states for the underlying.
bool IsOptionValue(int field);
double GetOptValue(const CStockKey& option, int field, const CStockKey& underlying);
