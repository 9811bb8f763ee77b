#pragma once

#include "modules/lists/Title.h"

#include <map>

// The columns of a quote table: which field each shows now, and how wide it is.
class CQuoteColumns {
public:
    static constexpr int NONE = -1;

    void SetColumnSet(const CVELTitle& set);
    const CVELTitle& GetColumnSet() const { return m_set; }
    CVELTitle WithColumnMoved(int from, int to) const;
    int GetCount() const { return m_set.GetCount(); }

    // Shows the next field in each column that has several.
    void ShowNextLevel();
    bool HasLevels(int column) const;
    int GetField(int column) const { return m_set.GetField(m_level, column); }
    std::vector<int> GetFields() const;

    // GetMainField returns the field that identifies a column, wherever the user has moved it. If the column shows
    // several fields in turn, this is the first of them.
    int GetMainField(int column) const { return m_set.GetField(0, column); }
    int FindColumn(int mainField) const;

    // Widths that the user has set, stored as field, pixels, field, pixels ... Widths from HoldWidth are stored as
    // negative numbers.
    void LoadOwnWidths(const std::vector<int>& stored);
    std::vector<int> SaveOwnWidths() const;
    void SetOwnWidth(int column, int width) { m_ownWidths[GetMainField(column)] = width; }
    void DropOwnWidth(int column) { m_ownWidths.erase(GetMainField(column)); }
    // HoldWidth keeps the column at `width` as long as the others leave enough room. If the user has set a width, that
    // one stays.
    void HoldWidth(int column, int width)
    {
        if (!HasOwnWidth(column))
            m_ownWidths[GetMainField(column)] = -width;
    }

    // Stores the width that the contents need. It only grows until it is forgotten, so that columns do not jitter.
    void NoteNeededWidth(int column, int width);
    void ForgetNeededWidths() { m_neededWidths.assign(GetCount(), 0); }

    // Returns how many columns stay in view while the others scroll sideways: code and name.
    int GetFixedCount() const;
    int GetFirstScrolled() const { return GetFixedCount() + m_scrolledOut; }
    void ScrollBy(int columns) { m_scrolledOut = std::max(m_scrolledOut + columns, 0); }

    // Returns the widths of the columns in a table of width `room`. Columns keep a width that the user has set; the
    // others get what they need, and share the rest. Columns that were scrolled out come back if there is room.
    std::vector<int> FitWidths(int room);

private:
    int GetStoredWidth(int column) const
    {
        const auto found = m_ownWidths.find(GetMainField(column));
        return found == m_ownWidths.end() ? 0 : found->second;
    }
    bool HasOwnWidth(int column) const { return GetStoredWidth(column) > 0; }
    int GetHeldWidth(int column) const { return std::max(-GetStoredWidth(column), 0); }

    CVELTitle m_set;
    int m_level = 0;
    int m_scrolledOut = 0;           // the number of columns scrolled out of view
    std::map<int, int> m_ownWidths;  // the user's column widths in pixels, by main field; negative: set by HoldWidth
    std::vector<int> m_neededWidths;
};
