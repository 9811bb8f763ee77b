#pragma once

#include "modules/quotes/Monitors.h"
#include "ui/grid/QuoteCell.h"

// A field of a single trade. Its colour depends on the reference price and the limits that came with the trade.
QuoteCell MakeMatchCell(const MatchRecord& match, int field, const CColorSet& colors, const QuoteCellOptions& options);
