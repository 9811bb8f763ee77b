// A map is a titled list of links: shown as a navigation page, as a menu or as a tool bar.
#pragma once

#include "platform/core/Files.h"

#include <pugixml.hpp>

struct NewsProviderInfo;

namespace MapId {
enum : int {
    Information = 1000,
    CommonPages = 1104,
    Reports = 1500,
    ReportsWithoutPassword = 1505,
    DefaultPages = 1700,  // node n: the first page of work-space n
    General = 1877,
    Favorites = 2000,  // folders of favourites follow, up to LastFavorites
    LastFavorites = 4999,
    News = 5000,
    NewsAndInformation = 7000,
};
}

struct CNode {
    CString name;
    CString url;  // a command string, or the path of a page file
    CString description{};
    int code = -1;             // page number
    int orderRouterKinds = 0;  // the kinds of order router whose users see it; 0: everybody
};

struct CVELMap {
    int id = 0;
    CString name;
    int columns = 2;
    CString description{};
    std::vector<CNode> nodes{};
};

// The Map elements below a section; maps and nodes that lack a required attribute are left out.
std::vector<CVELMap> ReadMaps(pugi::xml_node section);

// One map for each folder of a tree, numbered from MapId::Favorites in the order of a walk; folders before pages.
std::vector<CVELMap> BuildFolderMaps(const Path& folder, cstr rootName);

// `urlFormat` takes a provider's id.
CVELMap BuildNewsMap(cstr urlFormat, const std::vector<NewsProviderInfo>& providers);

// "module://5?1001" and back
CString MakeMapUrl(int id);
std::optional<int> ParseMapUrl(cstr url);
