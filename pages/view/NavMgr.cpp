/*
 * Keeps the history of visited pages for one work-space, with copies of the pages as the user left
 * them. The current visit is an index into one list, and AddVisit, MoveBy and Remove change it;
 * before the first visit it is -1, and GetRecord() returns null. DropCopy clears everything that
 * hasWork looks at, so that RemoveNext and the limit in AddVisit may then remove the record.
 */
#include "pages/view/NavMgr.h"

#include "app/TempFileStore.h"
#include "app/settings/Config.h"

#include <utility>

namespace {

// hasWork: the visit holds what no file has, the user's changes or a web page as he has left it. Without it, both would
// go when he steps back and opens another page.
constexpr auto hasWork = [](const auto& record) {
    return record->isUnsaved || !record->leftWindows.empty() || record->leftRoot;
};

}  // namespace

CKeptPage::~CKeptPage()
{
    // With an error code, remove does not throw when the file is gone or locked. An exception that
    // left this destructor would end the program.
    std::error_code ignored;
    std::filesystem::remove(m_file, ignored);
}

void CNavRecord::KeepCopy(std::string_view pageFile)
{
    if (m_cacheKey.empty())
        m_cacheKey = GetConfig().NewTempFileName().string();
    // An older copy in memory must go first, because LoadCopy prefers memory to the file. If
    // saving fails, the new copy in memory takes precedence over what the file may still hold.
    m_copyInMemory.reset();
    if (!GetTempFileStore().SaveFile(m_cacheKey, pageFile))
        m_copyInMemory = pageFile;
}

std::optional<std::string> CNavRecord::LoadCopy() const
{
    return m_copyInMemory || m_cacheKey.empty() ? m_copyInMemory : GetTempFileStore().LoadFile(m_cacheKey);
}

void CNavRecord::DropCopy()
{
    isUnsaved = false;
    kept.reset();
    leftWindows.clear();
    leftRoot.reset();
    m_copyInMemory.reset();
    if (!m_cacheKey.empty())
        GetTempFileStore().DeleteFile(std::exchange(m_cacheKey, {}));
}

void CNavMgr::RemoveNext()
{
    const auto ahead = m_records.begin() + (m_current + 1);
    m_records.erase(std::stable_partition(ahead, m_records.end(), hasWork), m_records.end());
}

// Example, where * marks work: from A, B, C*, D with B current, D is removed, B moves behind C*,
// and the new visit N follows, which gives A, C*, B, N.
CNavRecord& CNavMgr::AddVisit()
{
    RemoveNext();
    // moves the page that the user leaves to the end of the history, so that one step back leads to it
    if (m_current >= 0)
        std::rotate(m_records.begin() + m_current, m_records.begin() + m_current + 1, m_records.end());
    // At 100 visits, the oldest one without work makes room. If all have work, none is removed and
    // the list grows beyond CAPACITY.
    if (const auto oldest = std::ranges::find_if_not(m_records, hasWork);
        std::ssize(m_records) >= CAPACITY && oldest != m_records.end())
        m_records.erase(oldest);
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
    // Removing an earlier visit shifts the current one down by one. Removing the current visit
    // makes the one before it current, or leaves -1 if it was the first.
    if (offset <= 0)
        --m_current;
}

void CNavMgr::DropCopies()
{
    for (const auto& record : m_records) {
        if (record->url.GetKind() == UrlKind::Page && !record->url.GetPath().empty())
            record->DropCopy();
    }
}

void CNavMgr::OnPagesMoved(const Path& from, const Path& to)
{
    for (const auto& record : m_records) {
        record->urlToComeBack.FollowMove(from, to);
        if (record->url.FollowMove(from, to))
            record->title = Path(record->url.GetPath().c_str()).stem().string();
    }
}

std::vector<const CNavRecord*> CNavMgr::GetUnsavedVisits() const
{
    std::vector<const CNavRecord*> visits;
    for (const auto& record : m_records) {
        if (record->isUnsaved && record.get() != GetRecord())
            visits.push_back(record.get());
    }
    return visits;
}

std::optional<int> CNavMgr::FindOffset(const CNavRecord* visit) const
{
    const auto found = std::ranges::find(m_records, visit, &std::unique_ptr<CNavRecord>::get);
    if (found == m_records.end())
        return std::nullopt;
    return static_cast<int>(found - m_records.begin()) - m_current;
}

std::vector<CString> CNavMgr::GetTitles(int direction) const
{
    std::vector<CString> titles;
    for (int steps = 1; steps <= LIST_LENGTH && GetRecord(steps * direction); ++steps)
        titles.push_back(GetRecord(steps * direction)->title);
    return titles;
}
