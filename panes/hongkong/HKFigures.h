// The figures of the quote list, row by row.
#pragma once

#include "panes/tick/board/Tables.h"

// The average of the last closes. Today's price counts as one while the table of finished days lacks today.
std::optional<double> CalcDayAverage(const CStockKey& symbol, int days);

std::vector<LabelledCell> MakeHKQuoteRows(const CStockKey& symbol, const CColorSet& colors);
