#pragma once

#include "platform/core/String.h"

#include <cstdint>
#include <optional>
#include <vector>

// The rates between currencies. A cell says how much of the column's currency one unit of the row's currency buys.
class CFXTableBuf {
public:
    using Rate = std::optional<double>;  // units for one dollar; nothing: unknown

    void Reset(std::vector<Rate> rates);
    void UpdateRate(int currency, Rate rate, std::int64_t now);  // `now` is in seconds
    // forgets changes that are no longer highlighted; true: some cell must be redrawn
    bool ExpireChanges(std::int64_t now);

    int GetSize() const { return static_cast<int>(m_rates.size()); }
    CString GetText(int row, int column) const;  // "--" when one of the rates is unknown
    bool IsChanged(int row, int column) const { return m_changeTimes[row * GetSize() + column] != 0; }

private:
    std::vector<Rate> m_rates;
    // For each cell, row after row: when its text changed last, in seconds; 0: long ago.
    std::vector<std::int64_t> m_changeTimes;
};
