/*
 * Resizes and adds lines so that they all have the same number of places, with TA_EMPTY where
 * nothing is written.
 */
#include "charts/formulas/Formula.h"

#include <algorithm>

void TALines::EmptyFrom(int start, int places)
{
    m_places = places;
    for (std::vector<double>& line : m_lines) {
        // Cutting the line first lets the second resize write TA_EMPTY from `start` on.
        line.resize(std::clamp(start, 0, static_cast<int>(line.size())));
        line.resize(places, TA_EMPTY);
    }
}

TALine TALines::operator[](int line)
{
    // Adding a line does not move the values of the others in memory, so spans handed out earlier
    // stay valid.
    while (GetCount() <= line)
        m_lines.emplace_back(m_places, TA_EMPTY);
    return m_lines[line];
}
