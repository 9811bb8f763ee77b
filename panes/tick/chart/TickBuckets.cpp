/*
 * Merges trades into buckets of a fixed length, reading on from where the last call stopped.
 * Trades must come in order of time, as a trade is compared with the last bucket only.
 */
#include "panes/tick/chart/TickBuckets.h"

int CTickBuckets::ChooseMergeSecs(int tradingSecs, int screenWidth)
{
    struct Choice {
        int upToSecsPerPixel;
        int mergeSecs;
    };
    // A session of 16200 seconds on 1920 pixels gives 8 seconds per pixel, hence buckets of 5
    // seconds.
    constexpr Choice CHOICES[] = {{8, 5}, {13, 10}, {18, 15}, {27, 20}, {30, 30}};
    for (const Choice& choice : CHOICES) {
        if (tradingSecs / std::max(screenWidth, 1) <= choice.upToSecsPerPixel)
            return choice.mergeSecs;
    }
    return 60;
}

void CTickBuckets::UpdateBuckets(const SharedSeries<Trade>& trades, const std::set<int>& skipped)
{
    // A merged trade cannot be taken out of its bucket, so a shorter series, as on a new day, or
    // another number of skipped trades starts over.
    if (trades.size() < m_tradesRead || skipped.size() != m_skippedCount)
        *this = CTickBuckets(m_mergeSecs);
    m_skippedCount = skipped.size();
    for (; m_tradesRead < trades.size(); ++m_tradesRead) {
        if (skipped.contains(m_tradesRead))
            continue;
        const Trade& trade = trades[m_tradesRead];
        const int start = trade.time - trade.time % m_mergeSecs;
        if (m_buckets.empty() || m_buckets.back().time != start)
            m_buckets.push_back({start, trade.price, trade.price, trade.price, trade.price});
        CChartData& bucket = m_buckets.back();
        bucket.high = std::max(bucket.high, trade.price);
        bucket.low = std::min(bucket.low, trade.price);
        bucket.close = trade.price;
    }
}
