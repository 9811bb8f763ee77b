#pragma once

#include "modules/quotes/QuoteTypes.h"

#include <set>

// The trades of a few seconds, as one point of the microscope chart.
struct CChartData {
    int time = 0;  // when the bucket begins, in seconds since midnight
    int open = 0;
    int high = 0;
    int low = 0;
    int close = 0;
    bool operator==(const CChartData&) const = default;
};

// Merges a day's trades into the points of the microscope chart. A whole day takes less time than painting, so no
// worker thread is needed.
class CTickBuckets {
public:
    explicit CTickBuckets(int mergeSecs)
        : m_mergeSecs(mergeSecs)
    {
    }

    // ChooseMergeSecs returns the length of a bucket in seconds, so that there is about one bucket for each pixel of
    // the screen. 60: draw the minutes instead.
    static int ChooseMergeSecs(int tradingSecs, int screenWidth);

    // `trades` is the whole day so far; only new trades are read.
    void UpdateBuckets(const SharedSeries<Trade>& trades, const std::set<int>& skipped);

    int GetMergeSecs() const { return m_mergeSecs; }
    const std::vector<CChartData>& GetBuckets() const { return m_buckets; }

private:
    int m_mergeSecs;
    int m_tradesRead = 0;
    std::size_t m_skippedCount = 0;
    std::vector<CChartData> m_buckets;  // only buckets that have trades
};
