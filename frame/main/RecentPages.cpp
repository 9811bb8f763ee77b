#include "frame/main/RecentPages.h"

#include "app/UrlMacros.h"
#include "app/settings/Config.h"
#include "modules/utility/FileUtil.h"
#include "pages/model/PageFile.h"

namespace fs = std::filesystem;

namespace {

constexpr size_t mostLinkFiles = 100;  // how many link files the folder of recent pages keeps, for all frames together

CString ValueName(size_t index)
{
    return fmt::format("Recent{}", index);
}

void PruneFolder()
{
    std::error_code ignored;
    std::vector<std::pair<fs::file_time_type, Path>> links;
    for (const fs::directory_entry& entry : fs::directory_iterator(GetConfig().GetRecentFolder(), ignored)) {
        if (entry.path().extension() == ".vell")
            links.emplace_back(entry.last_write_time(ignored), entry.path());
    }
    std::ranges::sort(links, std::greater());
    for (size_t index = mostLinkFiles; index < links.size(); ++index)
        fs::remove(links[index].second, ignored);
}

}  // namespace

// Loads the links to the recent pages. Only the file name of a stored link is used, since the user's folder may have
// moved. Links without a file are left out: a new user gets them from the shared settings.
void CRecentFileMgr::Load(const CRegConfig& reg, cstr section)
{
    m_links.clear();
    for (size_t index = 0; index < std::min<size_t>(reg.Load(section, "Count", 0), CAPACITY); ++index) {
        const CString stored = reg.Load(section, ValueName(index), "");
        const CString name = stored.substr(stored.find_last_of("/\\") + 1);
        if (const Path link = GetConfig().GetRecentFolder() / name.c_str(); IsValidFileName(name) && FileExists(link))
            m_links.push_back(link);
    }
}

void CRecentFileMgr::Save(const CRegConfig& reg, cstr section) const
{
    for (size_t index = 0; index < m_links.size(); ++index)
        reg.Save(section, ValueName(index), m_links[index].filename().string());
    reg.Save(section, "Count", static_cast<int>(m_links.size()));
}

void CRecentFileMgr::Update(const CPageUrl& url, cstr title)
{
    if (const Path link = GetConfig().GetRecentFolder() / (title + ".vell"); std::ranges::count(m_links, link) > 0)
        std::ignore = SaveLinkFile(link, url);
}

void CRecentFileMgr::Rename(const Path& from, const Path& to)
{
    const Path link = GetConfig().GetRecentFolder() / (from.stem().string() + ".vell");
    const Path renamed = GetConfig().GetRecentFolder() / (to.stem().string() + ".vell");
    if (link == renamed || std::ranges::count(m_links, link) == 0)
        return;
    if (FileExists(link)) {  // false: another frame has already renamed the link
        const Result<CString> url = GetDocOriUrlFromFile(link.string());
        if (!url || !ExpandUrlMacros(*url).Contains(to.string()))
            return;  // `link` opens another page that has the same title, so it keeps its name
        std::error_code ignored;
        fs::rename(link, renamed, ignored);
    }
    Remove(renamed);
    std::ranges::replace(m_links, link, renamed);
}

void CRecentFileMgr::Add(const CPageUrl& url, cstr title)
{
    const CString name = MakeFileName(title);
    const Path link = GetConfig().GetRecentFolder() / (name + ".vell");
    if (!IsValidFileName(name) || !SaveLinkFile(link, url))
        return;
    Remove(link);
    m_links.insert(m_links.begin(), link);
    m_links.resize(std::min(m_links.size(), CAPACITY));
    PruneFolder();
}
