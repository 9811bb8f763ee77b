// Functions for the views of odd lots.
#pragma once

#include "ui/grid/QuoteCell.h"

class CStockAttr;

bool IsCommonStock(const CStockAttr& symbol);  // only common stocks trade in odd lots

// A cell with a field of the quote. Odd lots have a reference price and limits of their own, which determine the
// colours.
QuoteCell MakeOddQuoteCell(const CStockKey& symbol, int field, const CColorSet& colors);

// The last trade of board lots not later than `time`; -1: none.
int FindBoardLotIndex(const CStockKey& symbol, int time);

CString FormatShares(double shares);  // such as "12,345"
