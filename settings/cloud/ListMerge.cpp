#include "settings/cloud/ListMerge.h"

#include "modules/xml/XmlDoc.h"

namespace {

pugi::xml_node EntryOf(const CXmlDoc& list, pugi::xml_node entry)
{
    return list.GetRoot().find_child_by_attribute("ID", entry.attribute("ID").value());
}

bool IsSame(pugi::xml_node first, pugi::xml_node second)
{
    return XmlTextOf(first) == XmlTextOf(second);
}

// Called for an alert that is in both lists. Gives both entries the later of the days on which it went off.
void TakeLaterTrigger(pugi::xml_node ours, pugi::xml_node theirs)
{
    const int day = std::max(ours.attribute("Triggered").as_int(), theirs.attribute("Triggered").as_int());
    for (const pugi::xml_node alert : {ours, theirs})
        alert.attribute("Triggered").set_value(day);
}

}  // namespace

std::optional<std::string> MergeLists(std::string_view common, std::string_view ours, std::string_view theirs,
                                      std::optional<ListVersion> winner)
{
    CXmlDoc before, merged, other;
    std::ignore = before.LoadStringA(common);
    if (!merged.LoadStringA(ours) || !other.LoadStringA(theirs) || merged.GetRootNodeName() != other.GetRootNodeName())
        return std::nullopt;

    pugi::xml_node root = merged.GetRoot();
    for (pugi::xml_node entry = root.first_child(); entry;) {
        const pugi::xml_node next = entry.next_sibling(), old = EntryOf(before, entry), there = EntryOf(other, entry);
        const bool isUnchanged = old && IsSame(entry, old);
        if (there && !isUnchanged && !IsSame(there, old))
            TakeLaterTrigger(entry, there);
        const bool isContested = there && !IsSame(entry, there) && !isUnchanged && !IsSame(there, old);
        if (isContested && !winner)
            return std::nullopt;
        const bool givesWay = isUnchanged || (isContested && winner == ListVersion::Theirs);
        if (there && givesWay)
            root.insert_copy_before(there, entry);
        if (givesWay)
            root.remove_child(entry);
        entry = next;
    }
    for (const pugi::xml_node entry : other.GetRoot().children()) {
        const pugi::xml_node old = EntryOf(before, entry);
        if (!EntryOf(merged, entry) && !(old && IsSame(entry, old)))
            root.append_copy(entry);
    }
    for (const pugi::xml_attribute setting : other.GetRoot().attributes()) {
        const auto valueIn = [&](const CXmlDoc& list) {
            return CString(list.GetRoot().attribute(setting.name()).value());
        };
        if (valueIn(merged) == valueIn(before) && root.attribute(setting.name()))
            root.attribute(setting.name()) = setting.value();
    }
    return merged.ToFileBytes();
}
