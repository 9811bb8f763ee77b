/*
 * Keeps a page set in step with its file and its address. Load builds the set from XML and notes
 * in the report what was lost or unknown, and Save writes it back. ApplyUrlParam takes an address
 * apart and passes symbols and lists on to the tabs, while GetShownTabs writes the part that
 * restores the present state. These two depend on walking pages and tabs in the same order.
 */
#include "pages/model/MultiPageData.h"

#include "app/StockMgrUtil.h"
#include "modules/utility/TextUtil.h"
#include "pages/model/PageErrors.h"
#include "pages/model/PageRules.h"
#include "pages/model/PageUrl.h"

namespace {

using Access = CXmlAttrSet::Access;

// Load and Save share this table. A new entry must also be named in the list given to
// m_unknown.Take, or the attribute would count as unknown too.
const SettingsTable<CMultiPageData> settings{
    {"Active", &CMultiPageData::Active},
    {"ShowTab", &CMultiPageData::ShowTab, Optional, WriteIfChanged},
    {"Lock", &CMultiPageData::Lock, Optional, WriteIfChanged},
    {"System", &CMultiPageData::System, Optional, WriteIfChanged},
    {"SyncSymbol", &CMultiPageData::SyncSymbol, Optional, WriteIfChanged},
    {"Rotate", &CMultiPageData::Rotate, Optional, WriteIfChanged},
    {"RotateTimer", &CMultiPageData::RotateTimer, Optional, CMultiPageData::ROTATE_SECS},
};

// Returns `parameter` as "symbol|list", which panes need. If it names only a list, the list's first symbol comes in
// front.
CString WithSymbol(cstr parameter)
{
    CListID list;
    const CString head = GetSubstringBefore(parameter, ";");
    // A head without a comma is taken for a plain symbol and, like one with "|", is returned
    // unchanged.
    if (head.Contains("|") || !head.Contains(",") || !list.FromString(head) || !GetStockMgr())
        return parameter;
    return GetStockMgr()->GetValidSymbolID(&list) + "|" + parameter;
}

constexpr char betweenTabs = '~';

// True if the tab must show the symbol in the page's address. On the user's own pages only the active pane and its
// group do.
bool FollowsAddress(const CPaneData& tab, const CPageData& page, bool isSystem)
{
    const CMultiPaneDataSet& active = *page.GetPane(page.Active);
    const int group = active.GetActiveTab()->GetSyncID();
    // A sync group takes precedence over everything below: even on a built-in page, tabs outside
    // the active tab's group do not follow.
    if (group != CPaneData::NO_SYNC)
        return tab.GetSyncID() == group;
    return isSystem || page.Inherit || &tab == active.GetActiveTab()
           || (active.MultiSync && std::ranges::count(active.tabs, &tab, &std::shared_ptr<CPaneData>::get));
}

void ApplyToActiveGroup(const CPageData& page, CString parameter, bool isSystem)
{
    if (parameter.empty() || page.Content == "SyncType:NoInitParam")
        return;
    const CString symbol = GetSubstringBefore(parameter, "|");
    // The members of the index replace any list in the address, so "X|old list" becomes "X|members
    // of X".
    if (const std::optional<CListID> constituents = GetConstituentsFor(page, symbol))
        parameter = symbol + "|" + constituents->ToString();
    for (CPaneData* tab : page.GetTabs()) {
        if (FollowsAddress(*tab, page, isSystem))
            tab->ApplyInitParam(parameter, TRUE);
    }
}

// Leaves out a list of hundreds of symbols: the address would be stored whole with each visit of the page. The tab then
// comes back with its stored list.
CString SymbolAndListOf(const CPaneData& tab)
{
    constexpr std::size_t longestList = 4000;
    CString symbol;
    CModeData* settings = tab.GetActiveModeData();
    if (settings)
        settings->GetSymbol(symbol);
    const CListID* list = settings ? settings->GetListID() : nullptr;
    const CString listText = list ? list->ToString() : CString();
    const CString text = symbol + "|" + (listText.size() <= longestList ? listText : CString());
    // Either character would break the address apart when it is read again. The empty text makes
    // ShowSymbolAndList leave the tab alone.
    return text.FindOneOf(";~") < 0 ? text : CString();
}

void ShowSymbolAndList(const CPaneData& tab, cstr text)
{
    CModeData* settings = tab.GetActiveModeData();
    // A tab that already shows this symbol and list is not set again.
    if (!settings || text.empty() || SymbolAndListOf(tab) == text)
        return;
    settings->SetInitSymbolParam(text);
    if (CListID list; settings->HasListID() && list.FromString(GetSubstringAfter(text, "|")))
        settings->SetListID(list);
}

// Returns the numbers of the window types in all tabs, such as "4.10.1". An address contains them, too, so that a later
// change of the panes is noticed.
CString WindowTypesOf(const CMultiPageData& set)
{
    std::vector<CString> types;
    for (const auto& page : set.pages) {
        std::ranges::transform(page->GetTabs(), std::back_inserter(types),
                               [](auto* tab) { return CString(std::to_string(tab->GetMode())); });
    }
    return Join(types, ".");
}

}  // namespace

CMultiPageData::CMultiPageData(const CLayout& layout)
    : pages{std::make_shared<CPageData>(layout)}
{
}

std::shared_ptr<CMultiPageData> CMultiPageData::Clone() const
{
    // Copying the set copies only the pointers to its pages. Without the loop, a change to the
    // copy's pages would show in the original.
    auto copy = std::make_shared<CMultiPageData>(*this);
    for (auto& page : copy->pages)
        page = page->Clone();
    return copy;
}

CPageData* CMultiPageData::GetPage(int index) const
{
    return index >= 0 && index < GetPageCount() ? pages[index].get() : nullptr;
}

std::vector<CString> CMultiPageData::GetPageNames() const
{
    std::vector<CString> names;
    for (const auto& page : pages)
        names.push_back(page->Name);
    return names;
}

bool CMultiPageData::HasPageName(cstr name) const
{
    return std::ranges::any_of(pages, [&](const auto& page) { return page->Name == name; });
}

CString CMultiPageData::MakeUniquePageName(cstr name) const
{
    CString unique = name;
    // The number is always appended to the given name, so suffixes do not pile up: if "A" and
    // "A(1)" are taken, the result is "A(2)".
    for (int number = 1; HasPageName(unique); ++number)
        unique = fmt::format("{}({})", name, number);
    return unique;
}

void CMultiPageData::BecomeOwn()
{
    // A set that is the user's own already returns here and keeps its lock.
    if (!std::exchange(System, false))
        return;
    Lock = false;
    for (const auto& page : pages)
        page->Inherit = false;  // the user's own page keeps its symbols when it is opened
}

int CMultiPageData::GetTabCount() const
{
    int count = 0;
    for (const auto& page : pages)
        count += page->GetTabCount();
    return count;
}

bool CMultiPageData::IsEmpty() const
{
    return std::ranges::all_of(pages, &CPageData::IsEmpty);
}

void CMultiPageData::ApplyUrlParam(CString query)
{
    // What follows ";PG," describes the previous page. It is cut off first, so that the parameters
    // extracted below come from this page's part alone.
    const CString inherited = GetSubstringAfter(query, ";PG,");
    query = GetSubstringBefore(query, ";PG,");
    ExtractUrlParam(query, "FitMonitor");
    const std::vector<CString> shown = Split(ExtractUrlParam(query, "Tabs,"), betweenTabs);
    const std::optional<int> pageTab = ParseNumber<int>(ExtractUrlParam(query, "PageTab,"));
    const std::optional<int> paneTab = ParseNumber<int>(ExtractUrlParam(query, "PaneTab,"));
    // One of the two parameters is enough: "PaneTab,2" alone opens page 0 with tab 2, and
    // "PageTab,1" alone assigns tab -1. Both are ignored if the page does not exist.
    if ((pageTab || paneTab) && GetPage(pageTab.value_or(0))) {
        Active = pageTab.value_or(0);
        GetActivePage()->SetAssignedTab(paneTab.value_or(-1));
    }
    // Inherit: the page shows the symbol of the previous page, unless its own address names one.
    if (GetActivePage()->Inherit && GetSubstringBefore(query, ";").empty())
        query = inherited + query;
    query = WithSymbol(query);
    for (const auto& page : pages) {
        if (SyncSymbol || page.get() == GetActivePage())
            ApplyToActiveGroup(*page, query, System);
    }
    // The parts are the position, the window types and one text for each tab, so three tabs need
    // five parts. The length is tested first, which makes shown[1] valid. If the panes have
    // changed since, the whole text is ignored.
    if (std::ssize(shown) != GetTabCount() + 2 || shown[1] != WindowTypesOf(*this))
        return;
    if (const int page = ToInt(GetSubstringBefore(shown[0], ".")); GetPage(page))
        Active = page;
    GetActivePage()->SetAssignedTab(ToInt(GetSubstringAfter(shown[0], ".")));
    // The index is raised before it is used, so the first tab reads shown[2]. This runs after
    // ApplyToActiveGroup, so a tab's own text prevails over the symbol of the address.
    for (std::size_t index = 1; const auto& page : pages) {
        for (const CPaneData* tab : page->GetTabs())
            ShowSymbolAndList(*tab, shown[++index]);
    }
}

CString CMultiPageData::GetShownTabs() const
{
    std::vector<CString> shown{fmt::format("{}.{}", Active, GetActivePage()->GetAssignedTab()), WindowTypesOf(*this)};
    for (const auto& page : pages)
        std::ranges::transform(page->GetTabs(), std::back_inserter(shown),
                               [](auto* tab) { return SymbolAndListOf(*tab); });
    return ";Tabs," + Join(shown, {&betweenTabs, 1});
}

Result<std::shared_ptr<CMultiPageData>> CMultiPageData::Load(pugi::xml_node root, int version, ReadReport& report)
{
    const auto attributes = CXmlAttrSet::Create(root, Access::Read);
    const bool isOldestForm = !root.attribute("PageNo");
    // An unreadable PageNo counts as 0, which leads to the error for a set without pages below.
    const int count = isOldestForm ? 1 : attributes->Get<int>("PageNo").value_or(0);
    if (count > MAX_PAGES)
        return Error{IDS_PAGE_TOO_LARGE, fmt::format("PageNo {}", count)};

    auto set = std::make_shared<CMultiPageData>();
    settings.Load(*set, *attributes);
    // The stored number refers to the file, and positions shift when damaged pages are left out.
    // Active therefore starts at 0 and stays there if the page it meant is lost.
    const int storedActive = std::exchange(set->Active, 0);
    // The constructor has put in one default page, which must not stay among the loaded ones.
    set->pages.clear();
    for (int index = 0; index < count; ++index) {
        const auto element =
            isOldestForm ? root : root.find_child_by_attribute("Pages", "Index", std::to_string(index).c_str());
        auto page = CPageData::Load(element, version, report);
        if (!page) {
            report.lost.push_back(fmt::format("Pages {}", index));
            continue;
        }
        // Before the page is added, the page count equals the index it will get: if page 1 of
        // three is lost, a stored 2 becomes 1.
        if (index == storedActive)
            set->Active = set->GetPageCount();
        // The page is added before the tabs are counted, so that its own are included. Loading
        // stops above 128 tabs, twice MAX_TABS.
        set->pages.push_back(std::move(page));
        // Refuses a file with far too many tabs, which must be damaged or forged: each tab would become a window.
        if (set->GetTabCount() > 2 * MAX_TABS)
            return Error{IDS_PAGE_TOO_LARGE, fmt::format("{} tabs", set->GetTabCount())};
    }
    if (set->pages.empty())
        return Error{IDS_BAD_PAGE, Join(report.lost, ", ")};
    // Elements beyond PageNo are not loaded. They are reported as one loss under the first surplus
    // number: three elements with a PageNo of 2 give "Pages 2".
    if (std::ssize(attributes->GetChildren("Pages")) > count)
        report.lost.push_back(fmt::format("Pages {}", count));

    set->m_unknown.Take(root,
                        {"Version", "FileDate", "PageNo", "Active", "ShowTab", "Lock", "System", "SyncSymbol", "Rotate",
                         "RotateTimer", "CheckSum"},
                        {"Pages", "Param", "PageRule", "Pane", "SymbolList", "TitleList"});
    std::ranges::move(set->m_unknown.GetChildNames(), std::back_inserter(report.unknown));
    return set;
}

BOOL CMultiPageData::Save(pugi::xml_node root) const
{
    const auto attributes = CXmlAttrSet::Create(root, Access::Write);
    attributes->Set("Version", PAGE_VERSION);
    attributes->Set("PageNo", GetPageCount());
    settings.Save(*this, *attributes);
    for (int index = 0; index < GetPageCount(); ++index) {
        pugi::xml_node element = root.append_child("Pages");
        // Load finds pages by this number, not by their position in the file.
        element.append_attribute("Index") = index;
        // On failure the root is left partly written, so the caller must not use it.
        if (!pages[index]->Save(element))
            return FALSE;
    }
    // Writes back what Load did not recognise, so that it survives loading and saving.
    m_unknown.WriteTo(root);
    return TRUE;
}

std::optional<CListID> GetConstituentsFor(const CPageData& page, cstr symbol)
{
    if (page.Content != "SyncType:componentstocks")
        return std::nullopt;
    const CString group = GetConstituentsGroup(symbol);
    // Without a group there is no result, and ApplyToActiveGroup then keeps the list from the
    // address.
    return group.empty() ? std::nullopt : std::optional(CListID(ListType::Group, group));
}
