#pragma once

#include "panes/signals/SignalItem.h"
#include "ui/grid/QuoteCell.h"

// MakeSignalCell returns the cell for one quote field of a signal, such as its time, symbol or price. Prices are
// coloured by the limits of the signal's day.
QuoteCell MakeSignalCell(const CSignalItem& signal, int field, const CColorSet& colors);

// the text with its triangle, such as "▲1.50", for places where none is drawn
CString GetTextWithMark(const QuoteCell& cell);

// The colour of rising or falling prices, depending on which of them the alert list reports.
COLORREF GetTrendColor(cstr alertKey, const CColorSet& colors);
