#pragma once

#include "news/list/SymbolNewsWnd.h"

class CKBarSeries;

// The days whose news belong to a bar: all since the bar before it. The newest bar also gets the days after it.
CSymbolNewsWnd::Source NewsSourceOf(cstr symbol, const CKBarSeries& bars, int bar);
