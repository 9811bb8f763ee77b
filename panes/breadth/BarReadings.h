// The indicator bars: which there are, and what each reads from the statistics of its index.
#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

#include <array>
#include <cstdint>

class CStockKey;

// An id names a market by its hundreds, and one of that market's kinds by the rest.
std::vector<int> GetAllBarIDs();
CString GetBarSymbol(int id);
UINT GetBarNameID(int id);
int GetBarTickKind(int id);  // -1: no such bar

// Selling and buying side; or limit-down, other falling, unchanged, other rising, limit-up.
using BarRow = std::array<std::int64_t, 5>;

struct BarReading {
    enum class Pairing {
        Window,    // the whole day against its last 15 minutes
        Snapshot,  // now against 15 minutes ago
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

// Zeros without a record, and before its first statistics. `id` has a tick kind.
BarReading ReadBar(int id, const CStockKey* index);

// The shares in hundredths of a percent. Of five, the second and the fourth include their limit, and the inner three
// make 100 %.
std::array<int, 5> GetShares(const BarRow& row, int segmentCount);
// Where each segment ends, in hundredths of a percent.
std::array<int, 5> GetSegmentEnds(const BarRow& row, int segmentCount);

CString DescribeBar(cstr name, const BarReading& reading);
