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
    DefaultPages = 1700,  // lists the first page of each work-space, in the order of their numbers
    General = 1877,
    Favorites = 2000,  // the first folder of favourites; the others take the numbers up to LastFavorites
    LastFavorites = 4999,
    News = 5000,
    NewsAndInformation = 7000,
};
}

struct CNode {
    CString name;
    CString url;  // a command string, or the path of a page file
    CString description{};
    int code = -1;             // number by which the user can open the page; -1: none
    int orderRouterKinds = 0;  // bits for the kinds of order router whose users see the link; 0: all users see it
};

struct CVELMap {
    int id = 0;
    CString name;
    int columns = 2;
    CString description{};
    std::vector<CNode> nodes{};
};

// Reads the Map elements below a section. Leaves out maps and nodes that lack a required attribute.
std::vector<CVELMap> ReadMaps(pugi::xml_node section);

// Makes a map of the pages in `folder` and in each of its subfolders, numbered from MapId::Favorites on.
std::vector<CVELMap> BuildFolderMaps(const Path& folder, cstr rootName);

// Makes a map with a link for each news provider. `urlFormat` is an address with a %s for the provider's ID.
CVELMap BuildNewsMap(cstr urlFormat, const std::vector<NewsProviderInfo>& providers);

// Makes the address of a map from its number, such as "module://5?1001". ParseMapUrl returns the number.
CString MakeMapUrl(int id);
std::optional<int> ParseMapUrl(cstr url);
