#include "pages/config/Maps.h"

#include "modules/quotes/News.h"
#include "platform/resources/Resources.h"

#include <algorithm>

namespace {

constexpr UINT IDS_NEWS = 36012;      // 即時新聞
constexpr UINT IDS_ALL_NEWS = 43692;  // 全部新聞
constexpr std::string_view mapUrlStart = "module://5?";

bool IsPageOrLink(const Path& file)
{
    return EqualsNoCase(file.extension().string(), ".vell") || EqualsNoCase(file.extension().string(), ".velp");
}

void AddFolderMap(std::vector<CVELMap>& maps, const Path& folder, cstr name)
{
    const size_t own = maps.size();
    maps.push_back({MapId::Favorites + static_cast<int>(own), name});

    std::error_code ignored;
    std::vector<std::filesystem::directory_entry> entries(std::filesystem::directory_iterator(folder, ignored), {});
    std::ranges::sort(entries);
    for (const auto& entry : entries) {
        const int next = MapId::Favorites + static_cast<int>(maps.size());
        if (entry.is_directory(ignored) && !entry.is_symlink(ignored) && next <= MapId::LastFavorites) {
            maps[own].nodes.push_back({entry.path().filename().string(), MakeMapUrl(next)});
            AddFolderMap(maps, entry.path(), entry.path().filename().string());
        }
    }
    for (const auto& entry : entries) {
        if (entry.is_regular_file(ignored) && IsPageOrLink(entry.path()))
            maps[own].nodes.push_back({entry.path().stem().string(), entry.path().string()});
    }
}

}  // namespace

std::vector<CVELMap> ReadMaps(pugi::xml_node section)
{
    std::vector<CVELMap> maps;
    for (const pugi::xml_node element : section.children("Map")) {
        const auto id = ParseNumber<int>(element.attribute("ID").value());
        const auto columns = ParseNumber<int>(element.attribute("Col").value());
        if (!id || !columns || !element.attribute("Name"))
            continue;
        CVELMap& map = maps.emplace_back(
            CVELMap{*id, element.attribute("Name").value(), *columns, element.attribute("Desc").value()});
        for (const pugi::xml_node node : element.children("Node")) {
            if (node.attribute("Name") && node.attribute("Url"))
                map.nodes.push_back({node.attribute("Name").value(), node.attribute("Url").value(),
                                     node.attribute("Desc").value(), node.attribute("Code").as_int(-1),
                                     node.attribute("AccFlag").as_int()});
        }
    }
    return maps;
}

std::vector<CVELMap> BuildFolderMaps(const Path& folder, cstr rootName)
{
    std::vector<CVELMap> maps;
    AddFolderMap(maps, folder, rootName);
    return maps;
}

CVELMap BuildNewsMap(cstr urlFormat, const std::vector<NewsProviderInfo>& providers)
{
    CVELMap map{MapId::News, LoadString(IDS_NEWS)};
    map.nodes.push_back({LoadString(IDS_ALL_NEWS), Format(urlFormat, "")});
    if (providers.size() > 1) {
        for (const NewsProviderInfo& provider : providers)
            map.nodes.push_back({provider.name, Format(urlFormat, provider.id)});
    }
    return map;
}

CString MakeMapUrl(int id)
{
    return fmt::format("{}{}", mapUrlStart, id);
}

std::optional<int> ParseMapUrl(cstr url)
{
    const size_t at = url.find(mapUrlStart);
    return at == CString::npos ? std::nullopt : std::optional(ToInt(url.substr(at + mapUrlStart.size())));
}
