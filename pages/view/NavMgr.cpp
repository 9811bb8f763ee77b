#include "pages/view/NavMgr.h"

#include "app/TempFileStore.h"
#include "app/settings/Config.h"

#include <utility>

void CNavRecord::KeepCopy(std::string_view pageFile)
{
    if (m_cacheKey.empty())
        m_cacheKey = GetConfig().NewTempFileName().string();
    GetTempFileStore().SaveFile(m_cacheKey, pageFile);
}

std::optional<std::string> CNavRecord::LoadCopy() const
{
    return m_cacheKey.empty() ? std::nullopt : GetTempFileStore().LoadFile(m_cacheKey);
}

void CNavRecord::DropCopy()
{
    if (!m_cacheKey.empty())
        GetTempFileStore().DeleteFile(std::exchange(m_cacheKey, {}));
}

CNavRecord& CNavMgr::AddVisit()
{
    m_records.resize(m_current + 1);
    if (std::ssize(m_records) == CAPACITY)
        m_records.pop_front();
    m_current = static_cast<int>(m_records.size());
    return *m_records.emplace_back(std::make_unique<CNavRecord>());
}

CNavRecord* CNavMgr::GetRecord(int offset) const
{
    const int index = m_current + offset;
    return index >= 0 && index < std::ssize(m_records) ? m_records[index].get() : nullptr;
}

void CNavMgr::Remove(int offset)
{
    m_records.erase(m_records.begin() + m_current + offset);
    if (offset <= 0)
        --m_current;
}

void CNavMgr::DropSavedCopiesOf(cstr path)
{
    for (const auto& record : m_records) {
        if (record->url.GetPath() == path && record->modifiedLevel == 0)
            record->DropCopy();
    }
}

std::vector<CString> CNavMgr::GetTitles(int direction) const
{
    std::vector<CString> titles;
    for (int steps = 1; steps <= LIST_LENGTH && GetRecord(steps * direction); ++steps)
        titles.push_back(GetRecord(steps * direction)->title);
    return titles;
}
