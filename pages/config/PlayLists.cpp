/*
 * Reads and writes the play lists as one XML file in the user's data folder, with the items nested
 * in the element of their list. Saving builds a new document from the given vector, so callers
 * must pass all lists and not just a changed one. The order of lists and items is kept both ways.
 */
#include "pages/config/PlayLists.h"

#include "app/settings/Config.h"
#include "modules/xml/XmlDoc.h"

#include <random>

namespace {

Path PlayListFile()
{
    return GetConfig().GetUserDataFolder() / "AutoPlayList.xml";
}

}  // namespace

std::vector<CPlayList> LoadPlayLists()
{
    CXmlDoc document;
    document.LoadSettingsFile(PlayListFile());
    std::vector<CPlayList> lists;
    for (const pugi::xml_node list : document.GetRoot().children()) {
        if (list.type() != pugi::node_element)
            continue;
        lists.push_back({list.attribute("Name").value(), list.attribute("ID").value(), {}});
        for (const pugi::xml_node item : list.children()) {
            // Items without an address are dropped. A missing Time reads as 0.
            if (const CString url = item.attribute("Url").value(); !url.empty())
                lists.back().items.push_back({item.attribute("Name").value(), url, item.attribute("Time").as_int()});
        }
    }
    return lists;
}

Result<> SavePlayLists(const std::vector<CPlayList>& lists)
{
    CXmlDoc document("AutoPlayList");
    for (const CPlayList& list : lists) {
        pugi::xml_node listElement = document.GetRoot().append_child("List");
        listElement.append_attribute("Name") = list.name.c_str();
        listElement.append_attribute("ID") = list.id.c_str();
        for (const CPlayItem& item : list.items) {
            pugi::xml_node itemElement = listElement.append_child("Item");
            itemElement.append_attribute("Name") = item.name.c_str();
            itemElement.append_attribute("Url") = item.url.c_str();
            itemElement.append_attribute("Time") = item.seconds;
        }
    }
    return document.SaveFile(PlayListFile());
}

CString NewPlayListId()
{
    // The groups have 8, 4, 4, 4 and 12 hex digits, 128 random bits in all. The cast in word keeps
    // 16 bits, so that a group cannot grow beyond four digits.
    std::random_device random;
    const auto word = [&] { return static_cast<std::uint16_t>(random()); };
    return fmt::format("{:08X}-{:04X}-{:04x}-{:04X}-{:04X}{:08X}", random(), word(), word(), word(), word(), random());
}
