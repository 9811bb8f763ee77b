#pragma once

#include "modules/quotes/Monitors.h"
#include "ui/grid/QuoteCell.h"

// A field of a single trade, coloured against the reference and the limits that it came with.
QuoteCell MakeMatchCell(const MatchRecord& match, int field, const CColorSet& colors, const QuoteCellOptions& options);
