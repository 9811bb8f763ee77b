#pragma once

class CStockAttr;

// Shares in one unit of a trade's volume, where the screen has shares; else 1.
int GetSharesPerCountedUnit(const CStockAttr& symbol);
