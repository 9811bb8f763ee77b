#pragma once

#include "platform/core/String.h"

class CTickHKBrokerData;

// One line of a broker queue: a broker, the mark between two prices, or nothing at a price where nobody waits.
struct HKQueueRow {
    CString text;
    CString name = {};  // the broker's name, which may be unknown
    bool isMark = false;
    bool operator==(const HKQueueRow&) const = default;
};

// One side, best price first, with "-1s", "-2s" ... between the prices of the bids and "+1s" ... of the asks.
std::vector<HKQueueRow> BuildQueueRows(const CTickHKBrokerData& queue, int side);

// Rows that stand in several columns scroll together. This is how far each column begins behind the one before, and
// the number of rows to scroll through.
int CalcQueueStride(int rowCount, int rowsInView, int columns);
