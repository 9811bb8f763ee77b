#pragma once

#include <map>
#include <vector>

// One price, or a band of prices, and what was traded there.
struct CSession {
    int price = 0;  // shown for all prices from lower to upper
    int upper = 0;
    int lower = 0;
    double volume = 0;

    bool Holds(int other) const { return other >= lower && other <= upper; }
    bool operator==(const CSession&) const = default;
};

// Volumes by price.
class CSessionArray {
public:
    void fnReplaceTick(int price, double volume) { fnAddRange({price, price, price, volume}); }  // adds to its level
    void fnAddRange(const CSession& level);
    void fnRemoveAll() { m_levels.clear(); }
    int fnGetSize() const { return static_cast<int>(m_levels.size()); }

    // Highest price first. More levels than `most` are folded into bands of equal width.
    std::vector<CSession> GetLevels(int most) const;

private:
    int GetBandWidth(int most) const;

    std::map<int, CSession> m_levels;  // the levels by price
};

void SortByVolume(std::vector<CSession>& levels);  // largest first; equal ones keep their order
double GetMaxVolume(const std::vector<CSession>& levels);
