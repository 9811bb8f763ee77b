#pragma once

#include "platform/core/String.h"

#include <cstdint>
#include <optional>
#include <vector>

// The rates between currencies. A cell says how much of the column's currency one unit of the row's currency buys.
class CFXTableBuf {
public:
    using Rate = std::optional<double>;  // how many units of a currency one dollar buys; nothing: unknown

    void Reset(std::vector<Rate> rates);
    // stores a new rate; cells whose text it changes count as changed at the time `now`, in seconds
    void UpdateRate(int currency, Rate rate, std::int64_t now);
    // forgets changes that are no longer highlighted; true: some cell must be redrawn
    bool ExpireChanges(std::int64_t now);

    int GetSize() const { return static_cast<int>(m_rates.size()); }
    // the rate that a cell shows; "--" when one of the two currencies' rates is unknown
    CString GetText(int row, int column) const;
    bool IsChanged(int row, int column) const { return m_changeTimes[row * GetSize() + column] != 0; }

private:
    std::vector<Rate> m_rates;
    // For each cell, row after row: when its text changed last, in seconds; 0: long ago.
    std::vector<std::int64_t> m_changeTimes;
};
