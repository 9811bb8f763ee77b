// The bars of CBarPaneWnd, the market's indicator lights: their ids and names, and the values that each shows from the
// statistics of its index.
#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

#include <array>
#include <cstdint>

class CStockKey;

// Returns the ids of all bars. In an id, the hundreds stand for the market, the rest for the kind of bar.
std::vector<int> GetAllBarIDs();
CString GetBarSymbol(int id);
UINT GetBarNameID(int id);
int GetBarTickKind(int id);  // the TickSeries from which the bar `id` takes its values; -1: no such bar

// The values of a bar's segments: two (selling, buying) or five (limit-down, other falling, unchanged, other rising,
// limit-up).
using BarRow = std::array<std::int64_t, 5>;

struct BarReading {
    enum class Pairing {
        Window,    // compares the whole day with its last 15 minutes
        Snapshot,  // compares now with 15 minutes ago
    };

    BarRow main = {};
    BarRow reference = {};
    int segmentCount = 2;
    Pairing pairing = Pairing::Window;
    bool isInHundredths = false;
    UINT leftLabelId = 0;
    UINT rightLabelId = 0;
    CString time = {};
};

// Reads the values of the bar `id`, for which GetBarTickKind must not return -1. All are zero if `index` is null or has
// no statistics.
BarReading ReadBar(int id, const CStockKey* index);

// The segments' shares in hundredths of a percent. Of five shares, the second includes the first, and the fourth
// includes the fifth, so the inner three make 100 %.
std::array<int, 5> GetShares(const BarRow& row, int segmentCount);
// Where each segment ends, in hundredths of a percent.
std::array<int, 5> GetSegmentEnds(const BarRow& row, int segmentCount);

CString DescribeBar(cstr name, const BarReading& reading);
