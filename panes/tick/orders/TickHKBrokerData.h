#pragma once

#include "platform/core/String.h"
#include "protocol/feed/Fields.h"

#include <array>
#include <span>
#include <vector>

class CStockAttr;
class CStockKey;

// One price of a broker queue.
struct CHKBrokerItem {
    int price = NO_VALUE;
    int quantity = 0;
    int orderCount = 0;        // known for the first five levels only
    std::vector<int> brokers;  // the brokers' numbers, in the order of the queue
    bool operator==(const CHKBrokerItem&) const = default;
};

// Which brokers wait at which price for a Hong Kong stock. The feed sends it as a run of numbers in one of two layouts.
// A load fills it wholly or leaves it empty.
class CTickHKBrokerData {
public:
    enum Side { Bids, Asks };

    // The series in which a queue may come: the first in the compact layout, the others in the full one.
    static constexpr int SERIES[] = {9, 29, 30, 31};

    static void FollowQueue(CStockKey* symbol);  // null: nothing to follow
    bool Load(const CStockKey& symbol);          // reads the first of SERIES that has records
    bool LoadCompact(std::span<const int> run);
    bool LoadFull(std::span<const int> run, const CStockAttr& stock);
    void Reset() { m_sides = {}; }

    const std::vector<CHKBrokerItem>& GetLevels(int side) const { return m_sides[side]; }  // best first
    // the levels of the longer side
    int GetLevelCount() const;
    const CHKBrokerItem& GetLevel(int level, int side) const;  // empty beyond the last
    int GetBrokerCount(int level, int side) const { return static_cast<int>(GetLevel(level, side).brokers.size()); }
    int GetOrderCount(int level, int side) const { return GetLevel(level, side).orderCount; }

private:
    std::array<std::vector<CHKBrokerItem>, 2> m_sides;
};

CString FormatBrokerNumber(int number);  // at least four digits
CString FindBrokerName(int number);      // empty: unknown
