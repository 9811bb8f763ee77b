#pragma once

#include "platform/core/Files.h"
#include "platform/settings/RegConfig.h"

class CPageUrl;

// The pages that one main frame showed last, newest first. Each is a link file in the user's folder of recent pages,
// named by the page's title.
class CRecentFileMgr {
public:
    static constexpr size_t CAPACITY = 8;

    void Load(const CRegConfig& reg, cstr section);
    void Save(const CRegConfig& reg, cstr section) const;

    void Add(const CPageUrl& url, cstr title);
    // updates the link of a changed page, if the page is among the recent ones
    void Update(const CPageUrl& url, cstr title);
    // renames the link of a page file that was renamed; the link must already lead to `to`
    void Rename(const Path& from, const Path& to);
    void Remove(const Path& link) { std::erase(m_links, link); }
    const std::vector<Path>& GetLinks() const { return m_links; }

private:
    std::vector<Path> m_links;
};
