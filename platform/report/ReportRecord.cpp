#include "platform/report/ReportRecord.h"

void CXTPReportRecords::RemoveAt(int index)
{
    if (GetAt(index))
        m_records.erase(m_records.begin() + index);
}

int CXTPReportRecords::IndexOf(const CXTPReportRecord* record) const
{
    const auto found = std::ranges::find_if(m_records, [&](const auto& own) { return own.get() == record; });
    return found == m_records.end() ? -1 : static_cast<int>(found - m_records.begin());
}
