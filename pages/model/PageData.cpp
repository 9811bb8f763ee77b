/*
 * Holds a page in memory as panes with tabs, and converts it from and to XML. Load reads the
 * page's own attributes through the two settings tables, hands the panes to LoadPanes, and then
 * collects the attributes and elements it does not know, which Save writes back after the known
 * ones. The tab in front stands for its pane: layout and sync groups are computed from it, while
 * SetLayout writes to the tabs behind it as well. These methods use the front tab without a null
 * check, so a pane must never be without one.
 */
#include "pages/model/PageData.h"

#include "app/settings/SysParam.h"

namespace {

using Access = CXmlAttrSet::Access;

// Some files with the version 104 already have the format of 105. They are recognised by the attribute "ShowTab" of
// their panes.
constexpr int ambiguousVersion = 104;

// Size and Active are required: if one of them is missing, Load returns null for the whole page.
const SettingsTable<CPageData> paramSettings{
    {"Size", &CPageData::Size, Required},
    {"Active", &CPageData::Active, Required},
    {"Zoom", &CPageData::Zoom},
    {"Inherit", &CPageData::Inherit},
    {"Name", &CPageData::Name, Optional, WriteIfChanged},
    {"ShowCrossLine", &CPageData::ShowCrossLine},
};

const SettingsTable<CPageData> ruleSettings{
    {"Content", &CPageData::Content, Optional, WriteIfChanged},
    {"SplitData", &CPageData::SplitData, Optional, WriteIfChanged},
    {"WLinkAddrs", &CPageData::WLinkAddrs, Optional, WriteIfChanged},
};

}  // namespace

CPageData::CPageData(const CLayout& layout)
{
    // The panes are made first, because SetLayout changes the tabs that exist and adds none.
    for (int pane = 0; pane < layout.GetPaneCount(); ++pane)
        panes.push_back(MakeEmptyPane());
    SetLayout(layout);
}

std::shared_ptr<CPageData> CPageData::Clone() const
{
    // The copy constructor copies pointers, so both pages share their panes until the loop puts a
    // clone in each place. partId is copied too, since its initializer does not run for a copy.
    auto copy = std::make_shared<CPageData>(*this);
    for (auto& pane : copy->panes)
        pane = pane->Clone();
    return copy;
}

std::shared_ptr<CMultiPaneDataSet> CPageData::MakeEmptyPane()
{
    auto pane = std::make_shared<CMultiPaneDataSet>();
    // GetLayout and CountGroup read the front tab of a pane, so a new pane gets a tab at once.
    pane->tabs.push_back(std::make_shared<CPaneData>());
    pane->ShowTab = GetSysParam().SingleTab;
    return pane;
}

CMultiPaneDataSet* CPageData::GetPane(int index) const
{
    return index >= 0 && index < GetPaneCount() ? panes[index].get() : nullptr;
}

CPaneData* CPageData::GetActivePaneData(int pane) const
{
    return GetPane(pane) ? GetPane(pane)->GetActiveTab() : nullptr;
}

std::vector<CPaneData*> CPageData::GetTabs() const
{
    std::vector<CPaneData*> tabs;
    for (const auto& pane : panes) {
        for (const auto& tab : pane->tabs)
            tabs.push_back(tab.get());
    }
    return tabs;
}

int CPageData::GetTabCount() const
{
    return static_cast<int>(GetTabs().size());
}

bool CPageData::IsEmpty() const
{
    // Tabs behind the front one count, too: a window type in a hidden tab makes the page
    // non-empty.
    return GetPaneCount() == 1 && std::ranges::all_of(GetTabs(), [](const CPaneData* tab) {
               return tab->GetMode() == PaneMode::Unassigned;
           });
}

int CPageData::GetAssignedTab() const
{
    // The member serves as the test itself. The first pane with AssignTab set is used, and later
    // ones are ignored.
    const auto pane = std::ranges::find_if(panes, &CMultiPaneDataSet::AssignTab);
    return pane == panes.end() ? 0 : (*pane)->Active;
}

void CPageData::SetAssignedTab(int tab)
{
    const auto pane = std::ranges::find_if(panes, &CMultiPaneDataSet::AssignTab);
    // A number without a tab changes nothing, so a bad address cannot leave the pane without a
    // front tab.
    if (pane != panes.end() && (*pane)->GetTab(tab))
        (*pane)->Active = tab;
}

CLayout CPageData::GetLayout() const
{
    std::vector<CRect> rects;
    for (const auto& pane : panes)
        rects.push_back(pane->GetActiveTab()->GetRect());
    return CArea(Size, std::move(rects));
}

void CPageData::SetLayout(const CArea& layout)
{
    Size = layout.GetSize();
    for (int pane = 0; pane < GetPaneCount(); ++pane) {
        // If the tabs behind kept other rectangles, GetLayout would change as soon as one of them
        // came to the front.
        for (const auto& tab : panes[pane]->tabs)
            tab->SetRect(layout.GetPaneRect(pane));
    }
}

int CPageData::CountGroup(int syncId) const
{
    return static_cast<int>(
        std::ranges::count(panes, syncId, [](const auto& pane) { return pane->GetActiveTab()->GetSyncID(); }));
}

int CPageData::GetFreeSyncID() const
{
    // Takes the lowest free number: when the front tabs use 0 and 2, the result is 1. IDs of
    // hidden tabs do not count as used.
    for (int syncId = 0; syncId < CPaneData::SYNC_GROUP_COUNT; ++syncId) {
        if (CountGroup(syncId) == 0)
            return syncId;
    }
    return CPaneData::NO_SYNC;
}

void CPageData::ClearLoneSyncIDs()
{
    // With the front tabs at 0, 0 and 1, the third one becomes NO_SYNC. Counting anew at each pane
    // is harmless, since clearing a lone ID does not alter the count of another group.
    for (const auto& pane : panes) {
        if (CPaneData* tab = pane->GetActiveTab(); CountGroup(tab->GetSyncID()) == 1)
            tab->SetSyncID(CPaneData::NO_SYNC);
    }
}

std::shared_ptr<CPageData> CPageData::Load(pugi::xml_node element, int version, ReadReport& report)
{
    const pugi::xml_node paramElement = element.child("Param"), ruleElement = element.child("PageRule");
    const auto param = CXmlAttrSet::Create(paramElement, Access::Read);
    auto page = std::make_shared<CPageData>();
    if (!param || !paramSettings.Load(*page, *param))
        return nullptr;
    if (ruleElement)
        ruleSettings.Load(*page, *CXmlAttrSet::Create(ruleElement, Access::Read));
    const int paneCount = param->Get<int>("PaneNo").value_or(0);
    if (!page->LoadPanes(*CXmlAttrSet::Create(element, Access::Read), paneCount, version, report))
        return nullptr;

    for (const pugi::xml_node list : element.children("SymbolList")) {
        // A list whose ListID cannot be read is skipped, and the page still loads.
        if (CListID carried; carried.FromStringForList(list.attribute("ListID").value()))
            page->carriedLists.push_back(std::move(carried));
    }
    page->ShowCrossLine = true;  // the cross line is on when a page opens, whatever the file says
    // Has to wait for LoadPanes, as GetPane checks the number against the panes that were read.
    // With two panes, an Active of 5 or -1 becomes 0.
    page->Active = page->GetPane(page->Active) ? page->Active : 0;
    page->m_unknownOfParam.Take(paramElement, {"Size", "Active", "PaneNo", "Zoom", "Inherit", "Name", "ShowCrossLine"});
    page->m_unknownOfRule.Take(ruleElement, {"Content", "SplitData", "LinkAddr", "WLinkAddrs"});
    // In the oldest format the page is the root element, so its attributes and children belong to
    // the page set as well, and are not taken as unknown parts of this page.
    if (element.parent().type() != pugi::node_document)
        page->m_unknownOfPage.Take(element, {"Index"}, {"Param", "PageRule", "Pane", "SymbolList", "TitleList"});
    std::ranges::move(page->m_unknownOfPage.GetChildNames(), std::back_inserter(report.unknown));
    return page;
}

bool CPageData::LoadPanes(IAttrSet& page, int count, int version, ReadReport& report)
{
    panes.clear();
    for (int index = 0; index < count; ++index) {
        const auto element = page.GetKeyedChild("Pane", "Index", index);
        // The count comes from the file and may be huge. The loop ends at the first missing Pane
        // element, or at MAX_PANES.
        if (!element || index == CArea::MAX_PANES)
            return false;
        // `version` is passed by value, so the step to 105 holds for the later panes of this page,
        // but not for other pages.
        if (version == ambiguousVersion && element->GetText("ShowTab"))
            ++version;
        const auto& pane = panes.emplace_back(std::make_shared<CMultiPaneDataSet>());
        if (!pane->Load(element.get(), version))
            return false;
        // A pane can load with fewer tabs than the file announces or contains. ModeNo 2 with one
        // readable tab gives 1 < 2, and the pane is reported. Without ModeNo, at least one tab is
        // expected.
        if (pane->GetTabCount()
            < std::max<int>(element->Get<int>("ModeNo").value_or(1), element->GetChildren("Modes").size()))
            report.lost.push_back(fmt::format("Pane {}", index));
        for (const auto& tab : element->GetChildren("Modes")) {
            const auto param = tab->GetChild("Param");
            if (const int mode = param ? param->Get<int>("Mode").value_or(0) : 0; mode >= PaneMode::Count)
                report.unknown.push_back(fmt::format("Mode {}", mode));
        }
    }
    // Surplus panes are reported once, under the first index that was not read: a PaneNo of 1 with
    // three Pane elements gives "Pane 1".
    if (std::ssize(page.GetChildren("Pane")) > count)
        report.lost.push_back(fmt::format("Pane {}", count));
    const CArea layout = GetLayout();
    SetLayout(layout);  // gives all tabs of a pane the same rectangle, since they may differ in a damaged file
    return layout.IsValid();
}

BOOL CPageData::Save(pugi::xml_node element) const
{
    const auto page = CXmlAttrSet::Create(element, Access::Write);
    paramSettings.Save(*this, *page->GetChild("Param"));
    page->GetChild("Param")->Set("PaneNo", GetPaneCount());
    ruleSettings.Save(*this, *page->GetChild("PageRule"));
    for (int index = 0; index < GetPaneCount(); ++index) {
        if (!panes[index]->Save(page->GetKeyedChild("Pane", "Index", index).get(), PAGE_VERSION))
            return FALSE;
    }
    m_unknownOfParam.WriteTo(element.child("Param"));
    m_unknownOfRule.WriteTo(element.child("PageRule"));
    m_unknownOfPage.WriteTo(element);
    // `element` is already filled when this test fails, so a caller that gets FALSE has to drop
    // the document.
    return GetLayout().IsValid();
}
