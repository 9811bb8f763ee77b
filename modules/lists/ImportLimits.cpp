#include "modules/lists/ImportLimits.h"

#include "modules/xml/XmlDoc.h"

namespace {

constexpr std::size_t MAX_ATTRIBUTE_BYTES = 4096;  // room for a column set that names every field several times
constexpr std::size_t MAX_ENTRY_BYTES = 1000;
// Every edit writes the file anew, and the user's own lists must still fit into CXmlDoc::MOST_FILE_BYTES.
constexpr std::size_t MAX_IMPORTED_BYTES = 4 << 20;

bool IsWithinLimits(pugi::xml_node list)
{
    const std::vector<CString> entries = Split(list.child_value(), ',');
    return entries.size() <= MAX_IMPORTED_ENTRIES
           && std::ranges::all_of(entries, [](cstr entry) { return entry.size() <= MAX_ENTRY_BYTES; })
           && std::ranges::all_of(list.attributes(), [](const pugi::xml_attribute& attribute) {
                  return std::string_view(attribute.value()).size() <= MAX_ATTRIBUTE_BYTES;
              });
}

}  // namespace

bool IsWithinImportLimits(pugi::xml_node root)
{
    return std::cmp_less_equal(std::ranges::distance(root.children()), MAX_IMPORTED_LISTS)
           && std::ranges::all_of(root.children(), IsWithinLimits) && XmlFileBytesOf(root).size() <= MAX_IMPORTED_BYTES;
}

bool IsWithinAlertLimits(pugi::xml_node root)
{
    return std::cmp_less_equal(std::ranges::distance(root.children()), MAX_IMPORTED_ALERTS)
           && XmlFileBytesOf(root).size() <= MAX_IMPORTED_BYTES;
}
