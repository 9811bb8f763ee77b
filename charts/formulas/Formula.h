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
    std::array<TAColumn, 4> extra;  // up to four values of a data series; TA_EMPTY where a bar lacks them
};

// The bars for which a formula calculates values: all of them, or after a tick only the last ones.
struct TAPass {
    int start = 0;
    int end = 0;               // one past the last bar to calculate
    int origin = 0;            // the bar at which running totals begin
    double ticksPerPoint = 1;  // how many ticks make a price of 1: 10^decimals
};

// The lines that a formula writes. The first ones are shown; the others hold what the formula needs to continue from a
// later bar.
class TALines {
public:
    explicit TALines(int places = 0)
        : m_places(places)
    {
    }

    // Empties all lines from bar `start` on, and gives them room for `places` bars in all.
    void EmptyFrom(int start, int places);

    // Returns the line with this number. If there is none yet, adds it as an empty line.
    TALine operator[](int line);

    // `base` is subtracted from each value that Get returns for line 0. So a total can start at another bar without
    // being calculated anew.
    void SetBase(double base) { m_base = base; }

    // Returns the value of a line at a bar; TA_EMPTY if there is no such line or bar.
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

// Calculates an indicator's lines for the bars of `pass`. Before pass.start the lines still hold their earlier values,
// and from there on they are empty. A formula writes only where it has a value; a period below 1 leaves its line empty.
using TAFormula = void (*)(const TAColumns& bars, TALines& lines, const TAParams& p, const TAPass& pass);
