#pragma once

class CStockAttr;

// Returns the number by which the symbol's volume is multiplied on the screen. For foreign and emerging stocks, whose
// volume is shown in shares, this is the size of a lot; else 1.
int GetSharesPerCountedUnit(const CStockAttr& symbol);
