#pragma once

#include "platform/core/String.h"

class CTickHKBrokerData;

// One line of a broker queue: a broker, a text such as "-1s" between two prices, or nothing at a price where nobody
// waits.
struct HKQueueRow {
    CString text;
    CString name = {};  // the broker's name, which may be unknown
    bool isMark = false;
    bool operator==(const HKQueueRow&) const = default;
};

// The queue of one side, best price first. Rows with "-1s", "-2s" ... stand between the prices of the bids, "+1s" ...
// between those of the asks.
std::vector<HKQueueRow> BuildQueueRows(const CTickHKBrokerData& queue, int side);

// The number of rows in each column when all rows are spread over several columns that scroll together.
int CalcQueueStride(int rowCount, int rowsInView, int columns);
