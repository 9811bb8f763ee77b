/*
 * Merges two sets of changes to the same pages: those stored in a file since it was opened and
 * those made on screen. MergePageSets first uses ArrangeLike to bring file, found and shown into
 * one arrangement, so that an index means the same part in the three copies. Layouts and window
 * types are settled on the objects, then Merge compares the rest as XML trees. Parts are
 * recognised by partId, which SetPartIds puts back once the merged XML is loaded. By the same
 * numbers, other functions carry active parts and symbols from one set to another.
 */
#include "pages/model/PageMerge.h"

#include "modules/utility/TextUtil.h"
#include "modules/xml/XmlDoc.h"

namespace {

// A missing attribute reads as empty text. `name` must end with a null character, because only its
// data pointer is passed on.
std::string_view ValueOf(pugi::xml_node element, std::string_view name)
{
    return element.attribute(name.data()).value();
}

// Matches by element name and, if `child` has one, by Index. Without an Index the first child of
// that name is taken, so such a name should occur once per parent.
pugi::xml_node FindLike(pugi::xml_node parent, pugi::xml_node child)
{
    const pugi::xml_attribute index = child.attribute("Index");
    return index ? parent.find_child_by_attribute(child.name(), "Index", index.value()) : parent.child(child.name());
}

// Replaces all elements called `name`, such as the indicators of a chart. They get new numbers when the user adds one,
// so they cannot be merged one by one.
void TakeOverList(pugi::xml_node stored, pugi::xml_node shown, const char* name)
{
    // The old elements must go before the copies are appended, or this loop would remove the
    // copies as well.
    while (stored.remove_child(name)) {
    }
    for (const pugi::xml_node child : shown.children(name))
        stored.append_copy(child);
}

// Declared ahead because Merge and MergeTexts call each other: an attribute can itself hold XML.
CString MergeTexts(std::string_view stored, std::string_view found, std::string_view shown);

// Copies what the user has changed into `stored`: everything in which the page as it is `shown` differs from the page
// as he `found` it.
void Merge(pugi::xml_node stored, pugi::xml_node found, pugi::xml_node shown)
{
    // Names that occur just in `stored` are not collected, so attributes added in the file
    // survive. Example: stored a=1 b=5, found a=1 b=2, shown a=3 b=2 gives a=3 b=5.
    std::set<std::string_view> names;
    for (const pugi::xml_node element : {found, shown}) {
        for (const pugi::xml_attribute attribute : element.attributes())
            names.insert(attribute.name());
    }
    for (const std::string_view name : names) {
        const std::string_view before = ValueOf(found, name), now = ValueOf(shown, name);
        if (before == now)
            continue;
        pugi::xml_attribute target = stored.attribute(name.data());
        // Empty text alone does not tell a removed attribute from one that was set to empty, hence
        // the second test.
        if (now.empty() && !shown.attribute(name.data()))
            stored.remove_attribute(target);
        else
            (target ? target : stored.append_attribute(name.data())) = MergeTexts(target.value(), before, now).c_str();
    }

    const bool isOfWindow = shown.name() == std::string_view("Mode");
    for (const pugi::xml_node child : found.children()) {
        // If the file has lost the element too, FindLike returns a null node and remove_child does
        // nothing.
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
            // Reached if the element is new or the file no longer has it. The user's version then
            // goes in whole, replacing one that the file may have gained under the same name and
            // Index.
            stored.remove_child(target);
            stored.append_copy(child);
        }
    }
}

// Returns the new text of an attribute that the user has changed from `found` to `shown`. This is `shown` or, for
// settings stored as XML, `stored` with only his changes.
CString MergeTexts(std::string_view stored, std::string_view found, std::string_view shown)
{
    CXmlDoc merged, before, now;
    // If one of the three texts is not readable as XML, there is nothing to merge by and the
    // user's text wins as a whole.
    if (!shown.starts_with('<') || !merged.LoadString(stored) || !before.LoadString(found) || !now.LoadString(shown))
        return CString(shown);
    Merge(merged.GetRoot(), before.GetRoot(), now.GetRoot());
    return XmlTextOf(merged.GetRoot());
}

// Lists the places of the numbers, with null as the end mark of a pane or page. One page 1 with a
// pane 2 and tabs 3 and 4 gives 1, 2, 3, 4, null, null. The marks make a tab that moved to another
// pane visible as a different sequence. The pointers are writable despite the const parameter and
// last as long as the parts.
std::vector<int*> PartIdsIn(const CMultiPageData& pages)
{
    std::vector<int*> ids;
    for (const auto& page : pages.pages) {
        ids.push_back(&page->partId);
        for (const auto& pane : page->panes) {
            ids.push_back(&pane->partId);
            std::ranges::transform(pane->tabs, std::back_inserter(ids), [](auto& tab) { return &tab->partId; });
            ids.push_back(nullptr);
        }
        ids.push_back(nullptr);
    }
    return ids;
}

template <class Part>
using Parts = std::vector<std::shared_ptr<Part>>;

template <class Part>
std::shared_ptr<Part> FindSame(const Parts<Part>& parts, const Part& part)
{
    const auto same = std::ranges::find(parts, part.partId, &Part::partId);
    return same == parts.end() ? nullptr : *same;
}

// The order counts: the same parts in another sequence are not the same, since Active would point
// to a different one.
template <class Part>
bool AreSame(const Parts<Part>& one, const Parts<Part>& other)
{
    return std::ranges::equal(one, other, {}, &Part::partId, &Part::partId);
}

// Gives `whole`, a page set, a page or a pane, the parts of `arranged`. If they are other parts than before, Active is
// copied, too, since it is an index.
template <class Whole, class Part>
void TakeParts(Whole& whole, const Whole& arranged, Parts<Part> Whole::*parts)
{
    // Must be compared before the assignment below, after which both lists are equal.
    if (!AreSame(whole.*parts, arranged.*parts))
        whole.Active = arranged.Active;
    whole.*parts = arranged.*parts;
}

// Translates the index by partId: if `shown` has tabs 5, 6, 7 with Active 2 and `whole` has 7, 5,
// Active becomes 0. Without a match Active stays. `shown` needs a valid Active, so its list must
// not be empty.
template <class Whole, class Part>
void ActivateSame(Whole& whole, const Whole& shown, Parts<Part> Whole::*parts)
{
    const Parts<Part>& there = whole.*parts;
    const auto same = std::ranges::find(there, (shown.*parts)[shown.Active]->partId, &Part::partId);
    if (same != there.end())
        whole.Active = static_cast<int>(same - there.begin());
}

Parts<CMultiPaneDataSet> GetAllPanes(const CMultiPageData& pages)
{
    Parts<CMultiPaneDataSet> panes;
    for (const auto& page : pages.pages)
        std::ranges::copy(page->panes, std::back_inserter(panes));
    return panes;
}

// Returns the pages, panes and tabs of `pattern`, with the settings that they have in `source`.
std::shared_ptr<CMultiPageData> ArrangeLike(const CMultiPageData& pattern, const CMultiPageData& source)
{
    const auto own = source.Clone(), arranged = pattern.Clone();
    // Collected before anything is moved, so that a tab or pane is also found if `pattern` has it
    // on another page.
    const Parts<CPaneData> tabs = GetAllTabs(*own);
    const Parts<CMultiPaneDataSet> panes = GetAllPanes(*own);
    for (auto& page : arranged->pages) {
        const auto ownPage = FindSame(own->pages, *page);
        // A layout belongs to a certain sequence of panes. The source's own layout is kept if its
        // page has the same panes, otherwise that of `pattern` is used. It is read here because
        // the panes are exchanged below.
        const CLayout layout = (ownPage && AreSame(ownPage->panes, page->panes) ? ownPage : page)->GetLayout();
        for (auto& pane : page->panes) {
            for (auto& tab : pane->tabs) {
                // A tab that `source` lacks stays as the clone from `pattern`. In a comparison of
                // two sets arranged alike it therefore shows no difference.
                if (const auto ownTab = FindSame(tabs, *tab))
                    tab = ownTab;
            }
            if (const auto ownPane = FindSame(panes, *pane)) {
                TakeParts(*ownPane, *pane, &CMultiPaneDataSet::tabs);
                pane = ownPane;
            }
        }
        if (ownPage) {
            TakeParts(*ownPage, *page, &CPageData::panes);
            page = ownPage;
        }
        page->SetLayout(layout);
    }
    TakeParts(*own, *arranged, &CMultiPageData::pages);
    return own;
}

CString SymbolOf(const CPaneData& tab)
{
    CString symbol;
    return tab.GetActiveModeData() && tab.GetActiveModeData()->GetSymbol(symbol) ? symbol : CString();
}

// If either tab has no settings for its window type, only the type itself is compared.
bool HasChanged(const CPaneData& before, const CPaneData& now)
{
    const CModeData *was = before.GetActiveModeData(), *is = now.GetActiveModeData();
    return before.GetMode() != now.GetMode() || (was && is && !was->HasSameSettings(*is));
}

// True when the user's changes can be merged into the file. Panes that were added or removed there may prevent this.
bool HasPlaceFor(const CMultiPageData& file, const CMultiPageData& found, const CMultiPageData& shown)
{
    const std::vector<int> ids = GetPartIds(found);
    // The same numbers in any order mean that no part was added to or removed from the file, so
    // each change finds its target.
    if (std::ranges::is_permutation(GetPartIds(file), ids))
        return true;
    const Parts<CPaneData> tabs = GetAllTabs(file);
    // Otherwise the user must have left arrangement and layouts alone, and each tab he changed
    // must still exist in the file.
    return GetPartIds(shown) == ids
           && std::ranges::equal(found.pages, shown.pages, {}, &CPageData::GetLayout, &CPageData::GetLayout)
           && std::ranges::equal(GetAllTabs(found), GetAllTabs(shown), [&](const auto& before, const auto& now) {
                  return !HasChanged(*before, *now) || FindSame(tabs, *now);
              });
}

// TakeOverType copies the user's settings into the tabs whose window type has changed, here or in the file. Only a
// symbol that the user has not changed stays as stored.
void TakeOverType(CMultiPageData& stored, CMultiPageData& found, const CMultiPageData& shown)
{
    // The three lists are walked by one index, which needs sets that ArrangeLike has built from
    // the same pattern.
    const auto storedTabs = GetAllTabs(stored), foundTabs = GetAllTabs(found), shownTabs = GetAllTabs(shown);
    for (std::size_t index = 0; index < shownTabs.size(); ++index) {
        CPaneData &target = *storedTabs[index], &before = *foundTabs[index], &now = *shownTabs[index];
        // Makes this command equal in both copies, so that it can't count as a change by the user
        // and the file's value stays.
        for (CPaneData* tab : {&before, &now})
            tab->SetToolDataCommand(target.GetToolDataCommand());
        CModeData *was = before.GetActiveModeData(), *is = now.GetActiveModeData();
        CModeData* own = target.GetActiveModeData();
        // If the user has just locked the pane to its symbol, that symbol is saved, too.
        if (was && is && own && !was->IsSymbolLocked() && is->IsSymbolLocked()) {
            own->SetSymbol(SymbolOf(now), TRUE);
            if (is->HasListID())
                own->SetListID(*is->GetListID());
        }
        // If the window type is the same in all three, the XML merge can handle the settings one
        // by one.
        if (!HasChanged(before, now) || (before.GetMode() == now.GetMode() && before.GetMode() == target.GetMode()))
            continue;
        // Read before the loop below replaces the settings. With found A, shown A and stored B, B
        // is kept; with shown C, the text is empty and C arrives with the cloned settings.
        const CString symbol = SymbolOf(before) == SymbolOf(now) ? SymbolOf(target) : CString();
        // `before` is changed too, so that Merge sees no difference between it and `now` and
        // leaves the new settings in `target` alone.
        for (CPaneData* tab : {&target, &before}) {
            tab->SetMode(now.GetMode());
            if (is)
                tab->AddModeData(is->Clone());
        }
        // Asks for the settings again, since `own` was fetched before they were replaced.
        if (is && !symbol.empty())
            target.GetActiveModeData()->SetSymbol(symbol);
    }
}

}  // namespace

std::vector<int> GetPartIds(const CMultiPageData& pages)
{
    std::vector<int> ids;
    std::ranges::transform(PartIdsIn(pages), std::back_inserter(ids), [](const int* id) { return id ? *id : 0; });
    return ids;
}

void SetPartIds(const CMultiPageData& pages, const std::vector<int>& ids)
{
    const std::vector<int*> own = PartIdsIn(pages);
    // Length and end marks must agree. A part number of 0 would be taken for a mark, so the whole
    // list would be refused.
    if (!std::ranges::equal(own, ids, [](const int* place, int id) { return (place != nullptr) == (id != 0); }))
        return;
    for (std::size_t index = 0; index < ids.size(); ++index) {
        if (own[index])
            *own[index] = ids[index];
    }
}

void ActivateSameParts(CMultiPageData& pages, const CMultiPageData& shown)
{
    ActivateSame(pages, shown, &CMultiPageData::pages);
    for (const auto& page : pages.pages) {
        if (const auto same = FindSame(shown.pages, *page))
            ActivateSame(*page, *same, &CPageData::panes);
    }
    const Parts<CMultiPaneDataSet> shownPanes = GetAllPanes(shown);
    // Panes are searched across all pages, so one that has moved still gets its active tab.
    for (const auto& pane : GetAllPanes(pages)) {
        if (const auto same = FindSame(shownPanes, *pane))
            ActivateSame(*pane, *same, &CMultiPaneDataSet::tabs);
    }
}

void ShowSameSymbols(const CMultiPageData& pages, const CMultiPageData& shown)
{
    for (const auto& [tab, same] : PairTabs(pages, shown)) {
        CModeData *settings = tab->GetActiveModeData(), *own = same->GetActiveModeData();
        // A tab locked to its symbol keeps it.
        if (tab->GetMode() != same->GetMode() || !settings || !own || settings->IsSymbolLocked())
            continue;
        settings->SetSymbol(SymbolOf(*same), TRUE);
        if (const CListID* list = own->GetListID())
            settings->SetListID(*list);
    }
}

std::shared_ptr<CMultiPageData> MergePageSets(const CMultiPageData& file, const CMultiPageData& found,
                                              const CMultiPageData& shown)
{
    if (!HasPlaceFor(file, found, shown))
        return nullptr;
    // If the user has rearranged parts, HasPlaceFor has made sure that the file still has the same
    // ones, so following `shown` drops nothing that was added there.
    const CMultiPageData& pattern = GetPartIds(shown) == GetPartIds(found) ? file : shown;
    const auto target = ArrangeLike(pattern, file), before = ArrangeLike(pattern, found);
    const auto after = ArrangeLike(pattern, shown);
    for (int index = 0; index < after->GetPageCount(); ++index) {
        CPageData& page = *target->GetPage(index);
        const CPageData &was = *before->GetPage(index), &is = *after->GetPage(index);
        if (is.GetLayout() != was.GetLayout())  // if the user has changed the layout, takes it over as a whole
            page.SetLayout(is.GetLayout());
        // Both values are taken together, even if just one has changed.
        if (is.Active != was.Active || is.Zoom != was.Zoom) {
            page.Active = is.Active;
            page.Zoom = is.Zoom;
        }
    }
    // Has to precede Save, because the XML merge compares settings of the same window type.
    TakeOverType(*target, *before, *after);

    const CXmlDoc merged("Page"), old("Page"), now("Page");
    if (!target->Save(merged.GetRoot()) || !before->Save(old.GetRoot()) || !after->Save(now.GetRoot()))
        return nullptr;
    Merge(merged.GetRoot(), old.GetRoot(), now.GetRoot());
    ReadReport report;
    const auto pages = CMultiPageData::Load(merged.GetRoot(), PAGE_VERSION, report);
    // A merged page that can't be read back without loss is given up rather than returned
    // incomplete.
    if (!pages || !report.lost.empty())
        return nullptr;
    SetPartIds(**pages, GetPartIds(*target));
    return *pages;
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

// The pairs follow the order of `other`. Their pointers own nothing, so both sets must outlive
// them.
std::vector<std::pair<CPaneData*, CPaneData*>> PairTabs(const CMultiPageData& one, const CMultiPageData& other)
{
    std::vector<std::pair<CPaneData*, CPaneData*>> pairs;
    for (const auto& tab : GetAllTabs(other)) {
        if (const auto same = FindSame(GetAllTabs(one), *tab))
            pairs.emplace_back(same.get(), tab.get());
    }
    return pairs;
}
