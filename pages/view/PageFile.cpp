/*
 * Keeps one shared object for each page file, so that the open copies of a page have the same
 * drawings, revision and part numbers. Open and OnWritten pass through Note, which stores the
 * file's drawings in m_stored and brings m_shown up to date. TakeDrawings changes m_shown from one
 * copy, and Draw puts drawings into another. Drawings are matched by partId, which is why Open and
 * Read give a loaded page the numbers already known.
 */
#include "pages/view/PageFile.h"

#include "app/UrlMacros.h"
#include "pages/model/PageMerge.h"

std::map<CString, CPageFile>& CPageFile::All()
{
    static std::map<CString, CPageFile> files;
    return files;
}

CString CPageFile::KeyOf(cstr path)
{
    const CString systemName = GetRcFileName(path);
    return systemName.empty() ? CString(ResolvePath(ExpandUrlMacros(path)).string()) : systemName;
}

// Creates an empty object at the first call for a file. The reference stays valid until ForgetAll,
// since a map does not move its elements.
CPageFile& CPageFile::Of(cstr path)
{
    CPageFile& file = All()[KeyOf(path)];
    file.m_path = path;
    return file;
}

void CPageFile::OnMoved(cstr from, cstr to)
{
    if (!Of(from).m_partIds.empty())
        All()[KeyOf(to)] = std::exchange(Of(from), {});
}

void CPageFile::ForgetAll()
{
    All().clear();
}

Result<LoadedPage> CPageFile::Read() const
{
    Result<LoadedPage> file = LoadPage(ExpandUrlMacros(m_path), CarriedLists::Leave);
    if (file)
        SetPartIds(*file->pages, m_partIds);
    return file;
}

Result<LoadedPage> CPageFile::Open(CarriedLists lists)
{
    Result<LoadedPage> file = LoadPage(ExpandUrlMacros(m_path), lists);
    if (file) {
        SetPartIds(*file->pages, m_partIds);
        Note(*file->pages);
    }
    return file;
}

void CPageFile::OnWritten(const CMultiPageData& pages, Drawings drawings)
{
    m_hasWriteFailed = false;
    if (drawings == Drawings::Save)
        m_shown.clear();
    Note(pages);
}

// Unsaved drawings survive, because insert does not replace existing entries. With stored {1:a,
// 2:b} and shown {1:x, 2:b}, a file that now holds {1:c, 3:d} gives shown {1:x, 3:d}. If nothing
// was unsaved, m_shown is cleared first and takes over the file's drawings.
void CPageFile::Note(const CMultiPageData& pages)
{
    m_partIds = ::GetPartIds(pages);
    if (m_shown == m_stored)
        m_shown.clear();
    m_stored.clear();
    for (const auto& tab : GetAllTabs(pages))
        m_stored[tab->partId] = tab->GetToolDataCommand();
    std::erase_if(m_shown, [this](const auto& unsaved) { return !m_stored.contains(unsaved.first); });
    m_shown.insert(m_stored.begin(), m_stored.end());
}

// Takes over the drawings in `pages`, one open copy of the page, so that all copies show them. Tabs that are not in the
// file yet are left out.
bool CPageFile::TakeDrawings(const CMultiPageData& pages)
{
    const DrawingsByTab before = m_shown;
    for (const auto& tab : GetAllTabs(pages)) {
        if (const auto own = m_shown.find(tab->partId); own != m_shown.end())
            own->second = tab->GetToolDataCommand();
    }
    if (m_shown == before)
        return false;
    // A refusal applies to the drawings that the user was asked about, so newer ones lift it.
    m_areRefused = false;
    return true;
}

std::vector<CPaneData*> CPageFile::Draw(const DrawingsByTab& drawings, const CMultiPageData& pages)
{
    std::vector<CPaneData*> changed;
    for (const auto& tab : GetAllTabs(pages)) {
        const auto own = drawings.find(tab->partId);
        if (own == drawings.end() || own->second == tab->GetToolDataCommand())
            continue;
        tab->SetToolDataCommand(own->second);
        changed.push_back(tab.get());
    }
    return changed;
}

void CPageFile::ForgetRefusals()
{
    for (auto& [key, file] : All())
        file.m_areRefused = false;
}

void CPageFile::DropAllUnsavedDrawings()
{
    for (auto& [key, file] : All())
        file.DropUnsavedDrawings();
}
