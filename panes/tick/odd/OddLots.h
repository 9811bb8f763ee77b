// What the views of odd lots share.
#pragma once

#include "ui/grid/QuoteCell.h"

class CStockAttr;

bool IsCommonStock(const CStockAttr& symbol);  // only common stocks trade in odd lots

// A field of the quote. The prices of odd lots are coloured against their own reference and limits.
QuoteCell MakeOddQuoteCell(const CStockKey& symbol, int field, const CColorSet& colors);

int FindBoardLotIndex(const CStockKey& symbol, int time);  // the last trade of board lots up to `time`; -1: none

CString FormatShares(double shares);  // "12,345"
