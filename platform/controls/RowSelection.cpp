/*
 * Keeps the selected rows as a sorted set of indices, with a focus and an anchor that are -1 when
 * there is none. Choose applies a click or key, while RowInserted, RowRemoved and KeepBelow must
 * follow each change of the list so that the indices still mean the same records.
 */
#include "platform/controls/RowSelection.h"

#include "platform/windows/Keys.h"

#include <algorithm>
#include <vector>

CRowSelection::Way CRowSelection::WayOfHeldKeys(bool allowsMany)
{
    if (!allowsMany)
        return Way::Only;
    return IsKeyDown(VK_SHIFT) ? Way::Extend : IsKeyDown(VK_CONTROL) ? Way::Toggle : Way::Only;
}

int CRowSelection::GetFirstAfter(int row) const
{
    const auto next = m_rows.upper_bound(row);
    return next == m_rows.end() ? -1 : *next;
}

// With the anchor at 2, Extend to row 5 selects 2 to 5 and leaves the anchor, so a next Extend
// starts from 2 again. Toggle changes one row and keeps the rest. Row -1 with Only empties the
// selection, as Set does not insert negative rows.
void CRowSelection::Choose(int row, Way way)
{
    if (way != Way::Extend || m_anchor < 0 || row < 0)
        m_anchor = row;
    m_focus = row;
    if (way == Way::Toggle)
        return Set(row, !Contains(row));
    m_rows.clear();
    for (int between = std::min(row, m_anchor); between <= std::max(row, m_anchor); ++between)
        Set(between, true);
}

void CRowSelection::Set(int row, bool chosen)
{
    // The hint at the end makes adding rows in rising order fast; the set stays sorted in any
    // case.
    if (chosen && row >= 0)
        m_rows.insert(m_rows.end(), row);
    else
        m_rows.erase(row);
}

void CRowSelection::RowInserted(int row)
{
    Shift(row, 1);
}

void CRowSelection::RowRemoved(int row)
{
    // The row itself must go before the shift, or it would be moved to row - 1. Removing 3 from
    // {3, 5} leaves {4}.
    m_rows.erase(row);
    for (int* mark : {&m_focus, &m_anchor})
        *mark = *mark == row ? -1 : *mark;
    Shift(row, -1);
}

void CRowSelection::KeepBelow(int count)
{
    m_rows.erase(m_rows.lower_bound(count), m_rows.end());
    for (int* mark : {&m_focus, &m_anchor})
        *mark = *mark >= count ? -1 : *mark;
}

void CRowSelection::Shift(int from, int step)
{
    // Elements of a set cannot be changed in place, so the rows are copied, erased and inserted
    // again at their new index.
    const std::vector<int> moved(m_rows.lower_bound(from), m_rows.end());
    m_rows.erase(m_rows.lower_bound(from), m_rows.end());
    for (const int row : moved)
        m_rows.insert(m_rows.end(), row + step);
    for (int* mark : {&m_focus, &m_anchor})
        *mark += *mark >= from ? step : 0;
}
