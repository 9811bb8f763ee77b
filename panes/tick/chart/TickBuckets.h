#pragma once

#include "modules/quotes/QuoteTypes.h"

#include <set>

// The trades of a few seconds.
struct CChartData {
    int time = 0;  // the first second of the bucket
    int open = 0;
    int high = 0;
    int low = 0;
    int close = 0;
    bool operator==(const CChartData&) const = default;
};

// Folds a day's trades into the points of the microscope chart. A whole day takes less than a paint, so it needs no
// worker.
class CTickBuckets {
public:
    explicit CTickBuckets(int mergeSecs)
        : m_mergeSecs(mergeSecs)
    {
    }

    // About one bucket for each pixel of the screen; 60: the minutes are as fine.
    static int ChooseMergeSecs(int tradingSecs, int screenWidth);

    // `trades` is the whole day so far; only what is new is read.
    void UpdateBuckets(const SharedSeries<Trade>& trades, const std::set<int>& skipped);

    int GetMergeSecs() const { return m_mergeSecs; }
    const std::vector<CChartData>& GetBuckets() const { return m_buckets; }

private:
    int m_mergeSecs;
    int m_tradesRead = 0;
    std::size_t m_skippedCount = 0;
    std::vector<CChartData> m_buckets;  // the buckets with trades
};
