#pragma once

#include "news/list/SymbolNewsWnd.h"

class CKBarSeries;

// NewsSourceOf returns the symbol and the days whose news belong to a bar: all days since the bar before it. The newest
// bar also gets the days after it.
CSymbolNewsWnd::Source NewsSourceOf(cstr symbol, const CKBarSeries& bars, int bar);
