#pragma once

#include "platform/core/Types.h"

#include <set>

// CRowSelection: the chosen rows of a list, and the row that the keys start from.
class CRowSelection {
public:
    enum class Way { Only, Toggle, Extend };

    // WayOfHeldKeys returns how a click changes the selection. This depends on whether Shift or Control is held.
    static Way WayOfHeldKeys(bool allowsMany);

    bool Contains(int row) const { return m_rows.contains(row); }
    const std::set<int>& GetRows() const { return m_rows; }
    int GetCount() const { return static_cast<int>(m_rows.size()); }
    int GetFirstAfter(int row) const;         // returns the next selected row after `row`; -1: there is none
    int GetFocus() const { return m_focus; }  // -1: none

    void Choose(int row, Way way = Way::Only);  // -1 leaves nothing chosen
    void Set(int row, bool chosen);
    void SetFocus(int row) { m_focus = m_anchor = row; }

    // Keeps the same records selected after rows of the list were inserted or removed.
    void RowInserted(int row);
    void RowRemoved(int row);
    void KeepBelow(int count);

    bool operator==(const CRowSelection&) const = default;

private:
    void Shift(int from, int step);

    std::set<int> m_rows;
    int m_focus = -1;
    int m_anchor = -1;  // row at which a selection with Shift starts
};
