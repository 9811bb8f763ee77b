#pragma once

class CStockAttr;

// How many shares one unit of a trade's volume has, if the symbol's volumes are shown in shares; else 1.
int GetSharesPerCountedUnit(const CStockAttr& symbol);
