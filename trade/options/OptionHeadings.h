// The columns of the grids in an option table. A grid that isn't shown gets no columns, so it costs no time.
#pragma once

#include "trade/options/OptGrid.h"
#include "trade/options/OptionModeData.h"

class COptionTable;

struct GridHeadings {
    std::vector<COptGrid::Heading> columns;
    int sortColumn = -1;  // the column by which the rows are sorted; -1: none of this grid
};

GridHeadings MakeOptionHeadings(const COptionModeData& settings, const COptionTable& table, OptionSide side);
std::vector<COptGrid::Heading> MakeSpreadHeadings(const COptionModeData& settings);
