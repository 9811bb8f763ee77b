#pragma once

class CStockAttr;

// Of one in a trade's volume, where the screen has shares; else 1.
int GetSharesPerCountedUnit(const CStockAttr& symbol);
