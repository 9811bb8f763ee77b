#pragma once

#include "platform/core/String.h"
#include "protocol/feed/Fields.h"

#include <array>
#include <span>
#include <vector>

class CStockAttr;
class CStockKey;

// A price of a broker queue with the brokers waiting there.
struct CHKBrokerItem {
    int price = NO_VALUE;
    int quantity = 0;
    int orderCount = 0;        // known for the first five levels only
    std::vector<int> brokers;  // the brokers' numbers, in the order of the queue
    bool operator==(const CHKBrokerItem&) const = default;
};

// The brokers that are waiting at each price of a Hong Kong stock. The server sends them as numbers in one of two
// layouts. If a record is invalid, the object is empty.
class CTickHKBrokerData {
public:
    enum Side { Bids, Asks };

    // The series that may have the queue: the first one in the compact layout, the others in the full one.
    static constexpr int SERIES[] = {9, 29, 30, 31};

    static void FollowQueue(CStockKey* symbol);  // subscribes the broker queue of `symbol`, unless that is null
    bool Load(const CStockKey& symbol);          // reads the first of SERIES that has records
    bool LoadCompact(std::span<const int> run);
    bool LoadFull(std::span<const int> run, const CStockAttr& stock);
    void Reset() { m_sides = {}; }

    // the prices of one side with their brokers, best price first
    const std::vector<CHKBrokerItem>& GetLevels(int side) const { return m_sides[side]; }
    // the number of levels of the longer side
    int GetLevelCount() const;
    // a price with its brokers; empty if there is no such level
    const CHKBrokerItem& GetLevel(int level, int side) const;
    int GetBrokerCount(int level, int side) const { return static_cast<int>(GetLevel(level, side).brokers.size()); }
    int GetOrderCount(int level, int side) const { return GetLevel(level, side).orderCount; }

private:
    std::array<std::vector<CHKBrokerItem>, 2> m_sides;
};

CString FormatBrokerNumber(int number);  // writes the number with at least four digits
CString FindBrokerName(int number);      // the broker's name; empty: unknown
