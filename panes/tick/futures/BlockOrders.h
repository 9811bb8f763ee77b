#pragma once

#include "panes/tick/board/Tables.h"

// The block orders of one side so far. NO_VALUE: not known.
struct BlockOrderTotals {
    int lots = NO_VALUE;
    int orders = NO_VALUE;
};

// Lots, orders and lots per order: of the bids, of the asks, and what the bids have more.
HeadedTable MakeBlockOrderTable(BlockOrderTotals bids, BlockOrderTotals asks, const CColorSet& colors);
