/*
 * Sums up volume by price in an ordered map and, if there are too many prices for the display,
 * merges neighbours into bands on a grid that starts at the lowest price.
 */
#include "panes/tick/volumes/SessionArray.h"

#include <algorithm>
#include <numeric>

namespace {

void Merge(CSession& into, const CSession& level)
{
    into.upper = std::max(into.upper, level.upper);
    into.lower = std::min(into.lower, level.lower);
    into.volume += level.volume;
}

}  // namespace

void CSessionArray::fnAddRange(const CSession& level)
{
    if (const auto [place, isNew] = m_levels.try_emplace(level.price, level); !isNew)
        Merge(place->second, level);
}

std::vector<CSession> CSessionArray::GetLevels(int most) const
{
    const int width = fnGetSize() > most ? GetBandWidth(most) : 1;
    std::vector<CSession> bands;
    for (auto first = m_levels.begin(); first != m_levels.end();) {
        const int intoBand = (first->first - m_levels.begin()->first) % width;
        // With the lowest price 100 and width 3, a band that starts with 104 ends before 106, as
        // its grid cell is 103 to 105.
        const auto end = m_levels.lower_bound(first->first - intoBand + width);
        CSession band = first->second;
        // A price that was really traded: the middle one, or the lower of two.
        band.price = std::next(first, (std::distance(first, end) - 1) / 2)->first;
        while (++first != end)
            Merge(band, first->second);
        bands.push_back(band);
    }
    std::ranges::reverse(bands);
    return bands;
}

// The width of a price band, a whole number of price steps: else some bands would have one price more than others, and
// show false peaks.
int CSessionArray::GetBandWidth(int most) const
{
    const int lowest = m_levels.begin()->first;
    int step = 0;
    for (const auto& [price, level] : m_levels)
        step = std::gcd(step, price - lowest);
    // Prices 100 to 109 in steps of 1 with `most` 4 give 9 / 4 + 1 = 3, hence four bands.
    return ((m_levels.rbegin()->first - lowest) / step / most + 1) * step;
}

void SortByVolume(std::vector<CSession>& levels)
{
    std::ranges::stable_sort(levels, std::greater(), &CSession::volume);
}

double GetMaxVolume(const std::vector<CSession>& levels)
{
    return levels.empty() ? 0 : std::ranges::max(levels, {}, &CSession::volume).volume;
}
