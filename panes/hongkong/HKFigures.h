// The figures in the quote list of the Hong Kong page, row by row.
#pragma once

#include "panes/tick/board/Tables.h"

// The average of the last `days` closes. Today's price counts as the newest one until the history has today.
std::optional<double> CalcDayAverage(const CStockKey& symbol, int days);

std::vector<LabelledCell> MakeHKQuoteRows(const CStockKey& symbol, const CColorSet& colors);
