#pragma once

#include "platform/core/String.h"

#include <array>

// A column shows up to three fields in turn.
constexpr int TITLE_LEVELS = 3;

// Field numbers by display level; 0: not set.
using VELTitleField = std::array<int, TITLE_LEVELS>;

// A column set: the fields that a quote table shows.
class CVELTitle {
public:
    static constexpr int DEFAULT_CYCLE_SECS = 10;

    CVELTitle() = default;
    CVELTitle(cstr id, cstr name, int cycleSecs, cstr fieldList, bool system = false);

    cstr GetID() const { return m_id; }
    cstr GetName() const { return m_name; }
    CString GetDispName() const;  // tells system sets from the user's
    int GetCycleTime() const { return m_cycleSecs; }
    bool IsSystem() const { return m_system; }

    int GetCount() const { return static_cast<int>(m_columns.size()); }
    const std::vector<VELTitleField>& GetColumns() const { return m_columns; }
    // Without a field at that level, the one of the next lower level; 0 outside the set.
    int GetField(int level, int column) const;
    int GetLevelCount() const;
    bool HasField(int field) const;
    // Columns are parted by ",", the levels of one by "/": "1,2,48,78/79".
    CString GetFieldList() const;

    void SetCycleTime(int secs) { m_cycleSecs = secs > 0 ? secs : DEFAULT_CYCLE_SECS; }
    void SetColumns(std::vector<VELTitleField> columns) { m_columns = std::move(columns); }

    bool operator==(const CVELTitle&) const = default;

private:
    CString m_id;
    CString m_name;
    int m_cycleSecs = DEFAULT_CYCLE_SECS;  // how long each level stays
    bool m_system = false;
    std::vector<VELTitleField> m_columns;
};

// A name with the mark of what came with the program.
CString WithSystemMark(cstr name);
