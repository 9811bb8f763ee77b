/*
 * Converts a column set between its text form and columns of up to three fields, and finds the
 * field that a column shows at a level. Unused levels hold 0, and a column's level count reaches
 * to its last field above 0. The constructor drops columns without a field.
 */
#include "modules/lists/Title.h"

#include "modules/lists/SymbolListMgr.h"
#include "platform/core/Encoding.h"
#include "platform/resources/Resources.h"

#include <algorithm>
#include <fmt/ranges.h>

namespace {

constexpr UINT IDS_SYSTEM_MARK = 59382;  // (系統)

VELTitleField ParseColumn(cstr text)
{
    VELTitleField column{};
    const std::vector<CString> levels = Split(text, '/');
    // "78/79" becomes 78,79,0. Parts after the third are ignored, and negative numbers become 0.
    for (std::size_t level = 0; level < std::min(levels.size(), column.size()); ++level)
        column[level] = std::max(ToInt(levels[level]), 0);
    return column;
}

int LevelCountOf(const VELTitleField& column)
{
    int count = TITLE_LEVELS;
    // Counts from the end, so a gap is included: 78,0,79 has three levels.
    while (count > 0 && column[count - 1] <= 0)
        --count;
    return count;
}

}  // namespace

CString WithSystemMark(cstr name)
{
    return name + LoadString(IDS_SYSTEM_MARK);
}

CVELTitle::CVELTitle(cstr id, cstr name, int cycleSecs, cstr fieldList, bool system)
    : m_id(id)
    , m_name(CutToBig5Length(name, CSymbolList::MAX_NAME_LENGTH))
    , m_system(system)
{
    SetCycleTime(cycleSecs);
    for (cstr text : Split(fieldList, ',')) {
        if (const VELTitleField column = ParseColumn(text); LevelCountOf(column) > 0)
            m_columns.push_back(column);
    }
}

CString CVELTitle::GetDispName() const
{
    return m_system ? WithSystemMark(m_name) : m_name;
}

int CVELTitle::GetField(int level, int column) const
{
    if (column < 0 || column >= GetCount())
        return 0;
    // Goes back from the wanted level to the nearest field: 78,79,0 gives 79 for level 2. The
    // level is capped first, so a larger one cannot read past the array.
    for (level = std::min(level, TITLE_LEVELS - 1); level >= 0; --level) {
        if (m_columns[column][level] > 0)
            return m_columns[column][level];
    }
    return 0;
}

int CVELTitle::GetLevelCount() const
{
    int count = 0;
    for (const VELTitleField& column : m_columns)
        count = std::max(count, LevelCountOf(column));
    return count;
}

bool CVELTitle::HasField(int field) const
{
    // 0 marks unused levels and would be found in nearly any column, so it is refused as a field.
    return field > 0
           && std::ranges::any_of(m_columns, [&](const auto& column) { return std::ranges::count(column, field); });
}

CString CVELTitle::GetFieldList() const
{
    std::vector<CString> columns;
    // Unused levels at the end are left out, but a gap is written as 0, as in "78/0/79", so that
    // reading the text gives the same column again.
    for (const VELTitleField& column : m_columns)
        columns.push_back(fmt::format("{}", fmt::join(column.begin(), column.begin() + LevelCountOf(column), "/")));
    return Join(columns, ",");
}
