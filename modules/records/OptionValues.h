// What options and warrants are worth, given their underlying. Values are in points or dollars,
// NO_DOUBLE when a price is missing.
#pragma once

#include "modules/records/StockKey.h"

// Delta, Gamma, Theta, Vega, Rho, TheoreticalPrice or ImpliedVolatility (percent), at a volatility in percent.
double GetOptField(const CStockKey& option, int field, const CStockKey& underlying, double volatility);

double GetOptInnerValue(const CStockKey& option, const CStockKey& underlying);
double GetOptTimeValue(const CStockKey& option, const CStockKey& underlying);
