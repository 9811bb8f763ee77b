#pragma once

#include "modules/quotes/Monitors.h"
#include "ui/grid/QuoteCell.h"

// MakeMatchCell returns the cell for one field of a trade. Prices are coloured by the reference price and the limits
// that came with the trade.
QuoteCell MakeMatchCell(const MatchRecord& match, int field, const CColorSet& colors, const QuoteCellOptions& options);
