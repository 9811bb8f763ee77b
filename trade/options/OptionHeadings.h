// The columns of the option table's grids. A grid that is not shown has none, and so costs nothing.
#pragma once

#include "trade/options/OptGrid.h"
#include "trade/options/OptionModeData.h"

class COptionTable;

struct GridHeadings {
    std::vector<COptGrid::Heading> columns;
    int sortColumn = -1;  // -1: not sorted by one of these columns
};

GridHeadings MakeOptionHeadings(const COptionModeData& settings, const COptionTable& table, OptionSide side);
std::vector<COptGrid::Heading> MakeSpreadHeadings(const COptionModeData& settings);
