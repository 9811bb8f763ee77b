#pragma once

#include <array>
#include <span>
#include <vector>

// "No value" in every line, range and data record of the technical analysis.
constexpr double TA_EMPTY = -2147483648.0;

using TAColumn = std::span<const double>;
using TALine = std::span<double>;
using TAParams = std::array<int, 4>;

// What a formula reads, oldest bar first. Prices are in ticks (price x 10^decimals) and have no gaps.
struct TAColumns {
    TAColumn open, high, low, close, volume;
    std::array<TAColumn, 4> extra;  // the bar's record of a data series; TA_EMPTY where it has none
};

// The bars that a formula works out: all of them, or after a tick only the last ones.
struct TAPass {
    int start = 0;
    int end = 0;               // end of the bars to fill: one past the last
    int origin = 0;            // the bar from which running totals count
    double ticksPerPoint = 1;  // 10^decimals
};

// What a formula writes: first the lines that are shown, then those that only let it resume at a later bar.
class TALines {
public:
    explicit TALines(int places = 0)
        : m_places(places)
    {
    }

    // Keeps the values before `start`; the lines get `places` places.
    void EmptyFrom(int start, int places);

    // A line comes into being, empty, when it is first asked for.
    TALine operator[](int line);

    // Get answers the values of the first line less this: a total can count from another bar without being redone.
    void SetBase(double base) { m_base = base; }

    // TA_EMPTY outside the lines.
    double Get(int line, int bar) const
    {
        if (line < 0 || line >= GetCount() || bar < 0 || bar >= m_places)
            return TA_EMPTY;
        const double value = m_lines[line][bar];
        return line == 0 && value != TA_EMPTY ? value - m_base : value;
    }
    int GetCount() const { return static_cast<int>(m_lines.size()); }

private:
    std::vector<std::vector<double>> m_lines;
    int m_places;
    double m_base = 0;
};

// Before pass.start the lines hold what earlier passes wrote, from there on they are empty. A formula writes only
// where it has a value; a period below 1 leaves its line empty.
using TAFormula = void (*)(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass);
