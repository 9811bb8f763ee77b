#include "pages/model/PageMerge.h"

#include "modules/utility/TextUtil.h"
#include "modules/xml/XmlDoc.h"

namespace {

constexpr std::string_view drawingsName = "ToolDataCommand";
constexpr std::string_view countNames[] = {"PageNo", "PaneNo", "ModeNo"};

std::map<CString, CString> SplitDrawings(cstr store)
{
    std::map<CString, CString> drawings;  // by share
    for (cstr section : Split(store, '[', EmptyParts::Skip))
        drawings[GetSubstringBefore(section, "]")] = GetSubstringAfter(section, "]");
    return drawings;
}

std::string_view ValueOf(pugi::xml_node element, std::string_view name)
{
    return element.attribute(name.data()).value();
}

pugi::xml_node FindLike(pugi::xml_node parent, pugi::xml_node child)
{
    const pugi::xml_attribute index = child.attribute("Index");
    return index ? parent.find_child_by_attribute(child.name(), "Index", index.value()) : parent.child(child.name());
}

auto CountLike(pugi::xml_node parent, pugi::xml_node child)
{
    return std::ranges::distance(parent.children(child.name()));
}

void ReplaceChildren(pugi::xml_node element, pugi::xml_node source)
{
    element.remove_children();
    for (const pugi::xml_node child : source.children())
        element.append_copy(child);
}

bool Merge(pugi::xml_node stored, pugi::xml_node found, pugi::xml_node shown)
{
    std::set<std::string_view> names;
    for (const pugi::xml_node element : {found, shown}) {
        for (const pugi::xml_attribute attribute : element.attributes())
            names.insert(attribute.name());
    }
    for (const std::string_view name : names) {
        const std::string_view before = ValueOf(found, name), now = ValueOf(shown, name);
        if (before == now)
            continue;
        if (std::ranges::count(countNames, name) && ValueOf(stored, name) != before)
            return false;
        const CString value = name == drawingsName ? MergeDrawings(ValueOf(stored, name), before, now) : CString(now);
        pugi::xml_attribute target = stored.attribute(name.data());
        if (value.empty() && !shown.attribute(name.data()))
            stored.remove_attribute(target);
        else
            (target ? target : stored.append_attribute(name.data())) = value.c_str();
    }

    if (shown.name() == std::string_view("Mode")) {  // the settings of a window type: only it knows their parts
        const auto partsOf = [](pugi::xml_node element) {
            CString text;
            for (const pugi::xml_node child : element.children())
                text += XmlTextOf(child);
            return text;
        };
        if (partsOf(found) != partsOf(shown))
            ReplaceChildren(stored, shown);
        return true;
    }
    for (const pugi::xml_node child : found.children()) {
        if (!FindLike(shown, child))
            stored.remove_child(FindLike(stored, child));
    }
    for (const pugi::xml_node child : shown.children()) {
        const pugi::xml_node before = FindLike(found, child), target = FindLike(stored, child);
        if (before && XmlTextOf(before) == XmlTextOf(child))
            continue;
        if (CountLike(stored, child) != CountLike(found, child))
            return false;  // the number of a pane may be another one's by now
        if (!before) {
            stored.remove_child(target);
            stored.append_copy(child);
        } else if (!target || !Merge(target, before, child)) {
            return false;
        }
    }
    return true;
}

}  // namespace

CString MergeDrawings(cstr stored, cstr found, cstr shown)
{
    std::map<CString, CString> merged = SplitDrawings(stored), before = SplitDrawings(found);
    std::map<CString, CString> now = SplitDrawings(shown);
    for (const auto& [share, drawings] : before)
        now.try_emplace(share);
    for (const auto& [share, drawings] : now) {
        if (drawings != before[share])
            merged[share] = drawings;
    }
    CString text;
    for (const auto& [share, drawings] : merged)
        text += drawings.empty() ? CString() : CString('[' + share + ']' + drawings);
    return text;
}

std::shared_ptr<CMultiPageData> MergePageSets(const CMultiPageData& stored, const CMultiPageData& found,
                                              const CMultiPageData& shown)
{
    const CXmlDoc target("Page"), before("Page"), now("Page");
    if (!stored.Save(target.GetRoot()) || !found.Save(before.GetRoot()) || !shown.Save(now.GetRoot())
        || !Merge(target.GetRoot(), before.GetRoot(), now.GetRoot()))
        return nullptr;
    ReadReport report;
    const auto merged = CMultiPageData::Load(target.GetRoot(), PAGE_VERSION, report);
    return merged && report.lost.empty() ? *merged : nullptr;
}

std::vector<std::pair<CPaneData*, CPaneData*>> PairTabs(const CMultiPageData& one, const CMultiPageData& other)
{
    const auto tabsOf = [](const CMultiPageData& pages) {
        std::vector<CPaneData*> tabs;
        for (const auto& page : pages.pages)
            std::ranges::copy(page->GetTabs(), std::back_inserter(tabs));
        return tabs;
    };
    const std::vector<CPaneData*> ours = tabsOf(one), theirs = tabsOf(other);
    std::vector<std::pair<CPaneData*, CPaneData*>> pairs;
    if (std::ranges::equal(ours, theirs, {}, &CPaneData::GetMode, &CPaneData::GetMode))
        std::ranges::transform(ours, theirs, std::back_inserter(pairs),
                               [](auto* a, auto* b) { return std::pair(a, b); });
    return pairs;
}
