/*
 * Lets page files carry the user's own lists and column sets. On saving, WriteCarriedLists stores
 * with each page what its tabs show. On import, Gather may run for several files and collects what
 * the user lacks, and AddToOwn then hands everything to the managers together. Without a stock
 * manager these functions do nothing.
 */
#include "pages/model/CarriedLists.h"

#include "app/StockMgrUtil.h"
#include "modules/lists/SymbolListMgr.h"
#include "modules/lists/TitleMgr.h"
#include "pages/model/MultiPageData.h"

namespace {

std::unique_ptr<IAttrSet> Append(pugi::xml_node page, const char* name, std::size_t index)
{
    auto element = CXmlAttrSet::Create(page.append_child(name), CXmlAttrSet::Access::Write);
    element->Set("Index", index);
    return element;
}

void WriteListsOfPage(const CPageData& page, pugi::xml_node element)
{
    // The sets last for one page: a list shown in three of its tabs is written once, but a list on
    // two pages is written with both.
    std::set<CString> lists, titles;
    for (const CPaneData* tab : page.GetTabs()) {
        CModeData* settings = tab->GetActiveModeData();
        if (!settings)
            continue;
        const CListID* shown = settings->GetListID();
        if (shown && shown->GetType() == ListType::User && lists.insert(shown->GetID()).second) {
            // If the user has deleted the list, saves the copy that came with the page file. Otherwise the file would
            // get an empty list.
            const auto carried = std::ranges::find(page.carriedLists, *shown);
            CListID list = carried != page.carriedLists.end() ? *carried : *shown;
            list.SetNameAndList(GetStockMgr()->GetSymbolListMgr());
            // The ID is in the set by now, so size() - 1 numbers the elements from 0.
            Append(element, "SymbolList", lists.size() - 1)->SetText("ListID", list.ToStringForList());
        }
        CString titleId;
        const CVELTitle* title =
            settings->GetTitleID(titleId) ? GetStockMgr()->GetTitleMgr().GetTitle(titleId) : nullptr;
        if (title && !title->IsSystem() && titles.insert(titleId).second) {
            const auto set = Append(element, "TitleList", titles.size() - 1);
            set->SetText("ID", titleId);
            set->SetText("Name", title->GetName());
            set->Set("CycleTime", title->GetCycleTime());
            set->SetText("Value", title->GetFieldList());
        }
    }
}

// Returns the child elements called `name`, but at most MAX_TABS, since a page cannot show more lists than it has tabs.
auto ChildrenOf(pugi::xml_node page, const char* name)
{
    std::vector<pugi::xml_node> children;
    for (auto child = page.child(name); child && children.size() < CMultiPageData::MAX_TABS;
         child = child.next_sibling(name))
        children.push_back(child);
    return children;
}

}  // namespace

void WriteCarriedLists(const CMultiPageData& pages, pugi::xml_node root)
{
    if (!GetStockMgr())
        return;
    // Pages and "Pages" elements are walked side by side, which relies on CMultiPageData::Save
    // having appended one element for each page in the same order.
    pugi::xml_node element = root.child("Pages");
    for (const auto& page : pages.pages) {
        WriteListsOfPage(*page, element);
        element = element.next_sibling("Pages");
    }
}

void CCarriedLists::Gather(pugi::xml_node root)
{
    if (!GetStockMgr())
        return;
    // In the oldest form of the file the root itself is the page, so its own lists are read as
    // well.
    GatherFromPage(root);
    for (const pugi::xml_node page : ChildrenOf(root, "Pages"))
        GatherFromPage(page);
}

void CCarriedLists::GatherFromPage(pugi::xml_node page)
{
    for (const pugi::xml_node element : ChildrenOf(page, "SymbolList")) {
        CListID list;
        // A list that the user already has under this ID is left as it is. The insertion stands
        // last in the condition, so that a rejected element does not block a later, usable one
        // with the same ID. m_listIds ignores case, so the first of two IDs differing only in case
        // wins.
        if (list.FromStringForList(element.attribute("ListID").value()) && list.GetType() == ListType::User
            && !list.GetID().empty() && !list.GetName().empty()
            && !GetStockMgr()->GetSymbolListMgr().FindList(list.GetID()) && m_listIds.insert(list.GetID()).second)
            m_lists.push_back(CSymbolList::FromTexts(list.GetID(), list.GetName(), list.GetSymbolList()));
    }
    for (const pugi::xml_node element : ChildrenOf(page, "TitleList")) {
        const CVELTitle title(element.attribute("ID").value(), element.attribute("Name").value(),
                              element.attribute("CycleTime").as_int(CVELTitle::DEFAULT_CYCLE_SECS),
                              element.attribute("Value").value());
        if (!title.GetID().empty() && title.GetCount() > 0 && !GetStockMgr()->GetTitleMgr().GetTitle(title.GetID())
            && m_titleIds.insert(title.GetID()).second)
            m_titles.push_back(title);
    }
}

Result<> CCarriedLists::AddToOwn()
{
    if (!GetStockMgr())
        return {};
    CVELTitleMgr& ownTitles = GetStockMgr()->GetTitleMgr();
    // Column sets are stored before lists. This copy lets them be put back when the lists are
    // refused, so that an import does not end up half stored.
    const std::vector<CVELTitle> titlesBefore = ownTitles.GetTitleList();
    if (const Result<> added = ownTitles.AddTitles(m_titles); !added)
        return added;
    const Result<> added = GetStockMgr()->GetSymbolListMgr().AddLists(m_lists);
    if (!added)
        ownTitles.SetTitleList(titlesBefore);
    return added;
}
