#pragma once

#include "platform/core/String.h"

#include <array>

// A column shows up to three fields in turn.
constexpr int TITLE_LEVELS = 3;

// The fields that a column shows in turn; 0: none.
using VELTitleField = std::array<int, TITLE_LEVELS>;

// A column set: the fields that a quote table shows.
class CVELTitle {
public:
    static constexpr int DEFAULT_CYCLE_SECS = 10;

    CVELTitle() = default;
    // Cuts a name that is too long.
    CVELTitle(cstr id, cstr name, int cycleSecs, cstr fieldList, bool system = false);

    cstr GetID() const { return m_id; }
    cstr GetName() const { return m_name; }
    CString GetDispName() const;  // the name; with "(系統)" behind it for column sets that came with the program
    int GetCycleTime() const { return m_cycleSecs; }
    bool IsSystem() const { return m_system; }

    int GetCount() const { return static_cast<int>(m_columns.size()); }
    const std::vector<VELTitleField>& GetColumns() const { return m_columns; }
    // Returns the field that a column shows first, second or third (`level` 0 to 2). A column with fewer fields returns
    // its last one.
    int GetField(int level, int column) const;
    int GetLevelCount() const;
    bool HasField(int field) const;
    // The columns as text: "," separates columns, "/" the fields of one column, as in "1,2,48,78/79".
    CString GetFieldList() const;

    void SetCycleTime(int secs) { m_cycleSecs = secs > 0 ? secs : DEFAULT_CYCLE_SECS; }
    void SetColumns(std::vector<VELTitleField> columns) { m_columns = std::move(columns); }

    bool operator==(const CVELTitle&) const = default;

private:
    CString m_id;
    CString m_name;
    int m_cycleSecs = DEFAULT_CYCLE_SECS;  // seconds before a column shows its next field
    bool m_system = false;
    std::vector<VELTitleField> m_columns;
};

// Returns `name` with "(系統)" behind it, which marks lists and column sets that came with the program.
CString WithSystemMark(cstr name);
