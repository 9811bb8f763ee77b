#pragma once

#include <map>
#include <vector>

// A price or a band of prices, with the volume that was traded there.
struct CSession {
    int price = 0;  // the price that is shown for all prices from `lower` to `upper`
    int upper = 0;
    int lower = 0;
    double volume = 0;

    bool Holds(int other) const { return other >= lower && other <= upper; }
    bool operator==(const CSession&) const = default;
};

// The traded volume at each price.
class CSessionArray {
public:
    // Adds to the volume at `price`.
    void fnReplaceTick(int price, double volume) { fnAddRange({price, price, price, volume}); }
    void fnAddRange(const CSession& level);
    void fnRemoveAll() { m_levels.clear(); }
    int fnGetSize() const { return static_cast<int>(m_levels.size()); }

    // Highest price first. If there are more than `most` levels, they are merged into bands of equal width.
    std::vector<CSession> GetLevels(int most) const;

private:
    int GetBandWidth(int most) const;

    std::map<int, CSession> m_levels;  // the levels by price
};

void SortByVolume(std::vector<CSession>& levels);  // largest first; equal ones keep their order
double GetMaxVolume(const std::vector<CSession>& levels);
