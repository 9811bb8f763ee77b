#include "pages/model/PageMerge.h"

#include "modules/utility/TextUtil.h"
#include "modules/xml/XmlDoc.h"

namespace {

constexpr std::string_view drawingsName = "ToolDataCommand";

std::map<CString, CString> SplitDrawings(cstr store)
{
    std::map<CString, CString> drawings;  // by share
    for (cstr section : Split(store, '[', EmptyParts::Skip))
        drawings[GetSubstringBefore(section, "]")] = GetSubstringAfter(section, "]");
    return drawings;
}

// Of one share
CString MergeEachDrawing(cstr stored, cstr found, cstr shown)
{
    const std::vector<CString> before = Split(found, '|', EmptyParts::Skip), now = Split(shown, '|', EmptyParts::Skip);
    const auto isIn = [](const std::vector<CString>& drawings, cstr drawing) {
        return std::ranges::find(drawings, drawing) != drawings.end();
    };
    std::vector<CString> merged = Split(stored, '|', EmptyParts::Skip);
    std::erase_if(merged, [&](cstr drawing) { return isIn(before, drawing) && !isIn(now, drawing); });
    for (cstr drawing : now) {
        if (!isIn(before, drawing) && !isIn(merged, drawing))
            merged.push_back(drawing);
    }
    return Join(merged, "|");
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

// The indicators of a chart change their numbers when one comes or goes, so only all of them together have a meaning.
void TakeOverList(pugi::xml_node stored, pugi::xml_node shown, const char* name)
{
    while (stored.remove_child(name)) {
    }
    for (const pugi::xml_node child : shown.children(name))
        stored.append_copy(child);
}

// All three hold the same panes.
void Merge(pugi::xml_node stored, pugi::xml_node found, pugi::xml_node shown)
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
        const CString value = name == drawingsName ? MergeDrawings(ValueOf(stored, name), before, now) : CString(now);
        pugi::xml_attribute target = stored.attribute(name.data());
        if (value.empty() && !shown.attribute(name.data()))
            stored.remove_attribute(target);
        else
            (target ? target : stored.append_attribute(name.data())) = value.c_str();
    }

    const bool isOfWindow = shown.name() == std::string_view("Mode");
    for (const pugi::xml_node child : found.children()) {
        if (!FindLike(shown, child))
            stored.remove_child(FindLike(stored, child));
    }
    for (const pugi::xml_node child : shown.children()) {
        const pugi::xml_node before = FindLike(found, child), target = FindLike(stored, child);
        if (before && XmlTextOf(before) == XmlTextOf(child))
            continue;
        if (isOfWindow && child.attribute("Index")) {
            TakeOverList(stored, shown, child.name());
        } else if (before && target) {
            Merge(target, before, child);
        } else {
            stored.remove_child(target);
            stored.append_copy(child);
        }
    }
}

std::vector<std::vector<int>> CountTabs(const CMultiPageData& pages)
{
    std::vector<std::vector<int>> counts;
    for (const auto& page : pages.pages) {
        std::vector<int>& ofPage = counts.emplace_back();
        std::ranges::transform(page->panes, std::back_inserter(ofPage), &CMultiPaneDataSet::GetTabCount);
    }
    return counts;
}

// For each page of `other` the one of `one` with its name, or else one that is left: pages are moved and renamed.
// None when their panes are others.
std::vector<int> MatchPages(const CMultiPageData& one, const CMultiPageData& other)
{
    const std::vector<CString> names = one.GetPageNames(), wanted = other.GetPageNames();
    if (names.size() != wanted.size())
        return {};
    std::vector<int> places(names.size());
    std::iota(places.begin(), places.end(), 0);
    const auto isRight = [&](std::size_t page) { return names[places[page]] == wanted[page]; };
    for (std::size_t page = 0; page < places.size(); ++page) {
        for (std::size_t from = 0; from < places.size() && !isRight(page); ++from) {
            if (names[places[from]] == wanted[page] && !isRight(from))
                std::swap(places[page], places[from]);
        }
    }
    const std::vector<std::vector<int>> counts = CountTabs(one);
    const auto countsAt = [&](int place) { return counts[place]; };
    return std::ranges::equal(places, CountTabs(other), {}, countsAt) ? places : std::vector<int>();
}

// The same pages, in the order of `places`
CMultiPageData InOrder(const CMultiPageData& source, const std::vector<int>& places)
{
    CMultiPageData ordered = source;
    std::ranges::transform(places, ordered.pages.begin(), [&](int place) { return source.pages[place]; });
    ordered.Active = static_cast<int>(std::ranges::find(places, source.Active) - places.begin());
    return ordered;
}

// The panes of `shown`, with those tabs of `source` that are among them.
std::shared_ptr<CMultiPageData> ArrangeLike(const CMultiPageData& shown, const CMultiPageData& source,
                                            const std::vector<int>& places)
{
    auto arranged = std::make_shared<CMultiPageData>(source);
    arranged->pages = shown.Clone()->pages;
    arranged->Active = shown.Active;
    const std::vector<std::shared_ptr<CPaneData>> tabs = GetAllTabs(source);
    for (std::size_t index = 0; const auto& page : arranged->pages) {
        for (const auto& pane : page->panes) {
            for (auto& tab : pane->tabs) {
                const int place = places.at(index++);
                if (place < 0)
                    continue;
                const CRect rect = tab->GetRect();
                tab = std::make_shared<CPaneData>(*tabs.at(place));
                tab->SetRect(rect);
            }
        }
    }
    return arranged;
}

CString SymbolOf(const CPaneData& tab)
{
    CString symbol;
    return tab.GetActiveModeData() && tab.GetActiveModeData()->GetSymbol(symbol) ? symbol : CString();
}

// The settings of two window types have nothing in common: the newer ones count, but for a symbol that was not changed.
void TakeOverType(CMultiPageData& stored, CMultiPageData& found, const CMultiPageData& shown)
{
    const auto storedTabs = GetAllTabs(stored), foundTabs = GetAllTabs(found), shownTabs = GetAllTabs(shown);
    for (std::size_t index = 0; index < shownTabs.size(); ++index) {
        CPaneData &target = *storedTabs[index], &before = *foundTabs[index], &now = *shownTabs[index];
        const CModeData *was = before.GetActiveModeData(), *is = now.GetActiveModeData();
        const bool hasChanged = before.GetMode() != now.GetMode() || (was && is && !was->HasSameSettings(*is));
        if (!hasChanged || (before.GetMode() == now.GetMode() && before.GetMode() == target.GetMode()))
            continue;
        const CString symbol = SymbolOf(before) == SymbolOf(now) ? SymbolOf(target) : CString();
        for (CPaneData* tab : {&target, &before}) {
            tab->SetMode(now.GetMode());
            if (is)
                tab->AddModeData(is->Clone());
        }
        if (is && !symbol.empty())
            target.GetActiveModeData()->SetSymbol(symbol);
    }
}

}  // namespace

CString MergeDrawings(cstr stored, cstr found, cstr shown)
{
    std::map<CString, CString> merged = SplitDrawings(stored), before = SplitDrawings(found);
    std::map<CString, CString> now = SplitDrawings(shown);
    for (const auto& [share, drawings] : before)
        now.try_emplace(share);
    for (const auto& [share, drawings] : now)
        merged[share] = MergeEachDrawing(merged[share], before[share], drawings);
    CString text;
    for (const auto& [share, drawings] : merged)
        text += drawings.empty() ? CString() : CString('[' + share + ']' + drawings);
    return text;
}

std::shared_ptr<CMultiPageData> MergePageSets(const CMultiPageData& file, const CMultiPageData& found,
                                              const CMultiPageData& shown, const std::vector<int>& places)
{
    const std::vector<int> order = MatchPages(file, found);
    if (order.empty())
        return nullptr;
    const CMultiPageData stored = InOrder(file, order);
    const bool isArrangedAnew =
        CountTabs(found) != CountTabs(shown) || !std::ranges::equal(places, std::views::iota(0, found.GetTabCount()));
    const auto target = isArrangedAnew ? ArrangeLike(shown, stored, places) : stored.Clone();
    const auto before = isArrangedAnew ? ArrangeLike(shown, found, places) : found.Clone();
    for (int index = 0; index < shown.GetPageCount(); ++index) {  // a layout is one whole
        const CLayout layout = shown.GetPage(index)->GetLayout();
        if (layout != before->GetPage(index)->GetLayout())
            target->GetPage(index)->SetLayout(layout);
    }
    TakeOverType(*target, *before, shown);

    const CXmlDoc merged("Page"), old("Page"), now("Page");
    if (!target->Save(merged.GetRoot()) || !before->Save(old.GetRoot()) || !shown.Save(now.GetRoot()))
        return nullptr;
    Merge(merged.GetRoot(), old.GetRoot(), now.GetRoot());
    ReadReport report;
    const auto pages = CMultiPageData::Load(merged.GetRoot(), PAGE_VERSION, report);
    if (!pages || !report.lost.empty())
        return nullptr;
    if (isArrangedAnew)
        return *pages;
    std::vector<int> back(order.size());
    for (std::size_t page = 0; page < order.size(); ++page)
        back[order[page]] = static_cast<int>(page);
    return std::make_shared<CMultiPageData>(InOrder(**pages, back));
}

std::vector<std::shared_ptr<CPaneData>> GetAllTabs(const CMultiPageData& pages)
{
    std::vector<std::shared_ptr<CPaneData>> tabs;
    for (const auto& page : pages.pages) {
        for (const auto& pane : page->panes)
            std::ranges::copy(pane->tabs, std::back_inserter(tabs));
    }
    return tabs;
}

std::vector<std::pair<CPaneData*, CPaneData*>> PairTabs(const CMultiPageData& one, const CMultiPageData& other)
{
    std::vector<std::pair<CPaneData*, CPaneData*>> pairs;
    if (const std::vector<int> order = MatchPages(one, other); !order.empty())
        std::ranges::transform(GetAllTabs(InOrder(one, order)), GetAllTabs(other), std::back_inserter(pairs),
                               [](const auto& a, const auto& b) { return std::pair(a.get(), b.get()); });
    return pairs;
}
