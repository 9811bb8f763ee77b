#pragma once

class CStockAttr;

// The valid order price that is nearest to a calculated price. If two are equally near, the lower one.
double NearestOnGrid(const CStockAttr& symbol, double price);
