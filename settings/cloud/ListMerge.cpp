/*
 * Merges two XML lists entry by entry, matching them by ID and comparing each with the version
 * both came from. The list of this side is changed in place: a first pass lets its unchanged
 * entries follow the other side, a second appends what only the other side has added or changed,
 * and the root's attributes come last.
 */
#include "settings/cloud/ListMerge.h"

#include "modules/xml/XmlDoc.h"

namespace {

using Entries = std::map<std::string_view, pugi::xml_node>;  // by ID

// The keys point into the document's own text, so the document must outlive the map. Of entries
// with the same ID, the first counts.
Entries EntriesOf(const CXmlDoc& list)
{
    Entries entries;
    for (const pugi::xml_node entry : list.GetRoot().children())
        entries.emplace(entry.attribute("ID").value(), entry);
    return entries;
}

pugi::xml_node EntryOf(const Entries& list, pugi::xml_node entry)
{
    const auto found = list.find(entry.attribute("ID").value());
    return found == list.end() ? pugi::xml_node() : found->second;
}

bool IsSame(pugi::xml_node first, pugi::xml_node second)
{
    return XmlTextOf(first) == XmlTextOf(second);
}

// Called for an alert that is in both lists. Gives both entries the later of the days on which it went off.
void TakeLaterTrigger(pugi::xml_node ours, pugi::xml_node theirs)
{
    // A missing attribute reads as 0 and is not created by set_value. From 20250304 and 20250303,
    // both entries get 20250304.
    const int day = std::max(ours.attribute("Triggered").as_int(), theirs.attribute("Triggered").as_int());
    for (const pugi::xml_node alert : {ours, theirs})
        alert.attribute("Triggered").set_value(day);
}

}  // namespace

std::optional<std::string> MergeLists(std::string_view common, std::string_view ours, std::string_view theirs,
                                      std::optional<ListVersion> winner)
{
    CXmlDoc before, merged, other;
    // May be empty if there has been no common version; each entry then counts as added.
    std::ignore = before.LoadStringA(common);
    if (!merged.LoadStringA(ours) || !other.LoadStringA(theirs) || merged.GetRootNodeName() != other.GetRootNodeName())
        return std::nullopt;

    const Entries entriesBefore = EntriesOf(before), entriesThere = EntriesOf(other);
    pugi::xml_node root = merged.GetRoot();
    for (pugi::xml_node entry = root.first_child(); entry;) {
        // The next entry is fetched first, since this one may be removed below.
        const pugi::xml_node next = entry.next_sibling(), old = EntryOf(entriesBefore, entry),
                             there = EntryOf(entriesThere, entry);
        const bool isUnchanged = old && IsSame(entry, old);
        // Must come before the check for a contest, so that alerts differing only in this day are
        // equal by then.
        if (there && !isUnchanged && !IsSame(there, old))
            TakeLaterTrigger(entry, there);
        const bool isContested = there && !IsSame(entry, there) && !isUnchanged && !IsSame(there, old);
        if (isContested && !winner)
            return std::nullopt;
        const bool givesWay = isUnchanged || (isContested && winner == ListVersion::Theirs);
        // An unchanged entry that is gone there was deleted there, so it is removed without a
        // replacement.
        if (there && givesWay)
            root.insert_copy_before(there, entry);
        if (givesWay)
            root.remove_child(entry);
        entry = next;
    }
    // Built anew, because the first pass has removed and replaced nodes.
    Entries entriesHere = EntriesOf(merged);
    for (const pugi::xml_node entry : other.GetRoot().children()) {
        const pugi::xml_node old = EntryOf(entriesBefore, entry);
        // An entry deleted here but changed there comes back. For an ID that is still here,
        // emplace fails, so nothing is added twice.
        if (!(old && IsSame(entry, old)) && entriesHere.emplace(entry.attribute("ID").value(), entry).second)
            root.append_copy(entry);
    }
    for (const pugi::xml_attribute setting : other.GetRoot().attributes()) {
        const auto valueIn = [&](const CXmlDoc& list) {
            return CString(list.GetRoot().attribute(setting.name()).value());
        };
        // If both sides changed a setting, the value here stays; this is no conflict.
        if (valueIn(merged) == valueIn(before) && root.attribute(setting.name()))
            root.attribute(setting.name()) = setting.value();
    }
    return merged.ToFileBytes();
}
