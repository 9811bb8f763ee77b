#pragma once

#include "panes/signals/SignalItem.h"
#include "ui/grid/QuoteCell.h"

// What table and ticker write of a signal: its time, symbol and trade, by quote field. Limits are those of its day.
QuoteCell MakeSignalCell(const CSignalItem& signal, int field, const CColorSet& colors);

CString GetTextWithMark(const QuoteCell& cell);  // "▲1.50", where there is no room for a drawn triangle

// The colour of rising or falling prices, as an alert list's signals point.
COLORREF GetTrendColor(cstr alertKey, const CColorSet& colors);
