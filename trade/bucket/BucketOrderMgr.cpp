/*
 * Keeps the user's prepared orders in memory as one flat list of tabs and mirrors them to an XML
 * file. A change alters the list and goes through Announce, which asks SaveSoon for one delayed
 * save and then tells the listening windows. The groups lie mixed in the list; a group is what
 * Matches picks from it, in list order. Load has to come first, because Save writes nothing while
 * m_file is empty.
 */
#include "trade/bucket/BucketOrderMgr.h"

#include "modules/log/Log.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/xml/XmlDoc.h"
#include "platform/settings/FileProblems.h"

namespace {

constexpr const char *fileName = "OrderBucket.xml", *rootName = "BucketTabs";

CBucketOrderMgr* theStore = nullptr;

}  // namespace

CBucketOrderMgr* GetBucketOrderMgr()
{
    return theStore;
}

CBucketOrderMgr::CBucketOrderMgr()
{
    theStore = this;
    // SaveSoon posts its delayed save to this window.
    CreateMessageWindow();
}

CBucketOrderMgr::~CBucketOrderMgr()
{
    // The save posted by SaveSoon may not have run yet.
    if (m_isChanged)
        Save();
    theStore = nullptr;
}

bool CBucketOrderMgr::Load(const Path& personFolder, const Path& sharedFolder)
{
    if (m_file == personFolder / fileName)
        return true;
    // Must come before m_file changes, or the previous user's tabs would be written to the new
    // user's file.
    if (m_isChanged)
        Save();
    m_file = personFolder / fileName;
    // Older versions kept one file for all users. Each user gets a copy of it, and sees only the orders of his
    // accounts.
    std::error_code ignored;
    if (MakeFolders(personFolder))
        std::filesystem::copy_file(sharedFolder / fileName, m_file, std::filesystem::copy_options::skip_existing,
                                   ignored);
    // ReadFile only appends. Without this, the last user's tabs would stay and count as
    // duplicates.
    m_tabs.clear();
    const bool isSound = ReadFile();
    Announce({CBucketEvent::Loaded});
    return isSound;
}

bool CBucketOrderMgr::Save()
{
    // A direct save also settles a posted one, which then finds the flag cleared and does nothing.
    m_isChanged = false;
    CXmlDoc document(rootName);
    for (const auto& tab : m_tabs)
        tab->Write(document.GetRoot().append_child("Tab"));
    return !m_file.empty() && document.SaveSettingsFile(m_file);
}

const CBucketTabItem* CBucketOrderMgr::AddTab(HWND source, cstr instance, int type, int position, cstr name)
{
    const std::vector<const CBucketTabItem*> group = GetTabs(instance, type);
    if (std::ssize(group) >= mostTabs) {
        TradeLog().Info("CBucketOrderMgr::AddTab() exceeded max count ");
        return nullptr;
    }
    // The position counts within the group. With A1 B1 A2 in m_tabs, position 1 of group A makes
    // A2 `next`, and the new tab goes before it. A position of -1 or past the group's end gives
    // null, which matches no entry, so the tab goes to the end of m_tabs.
    const CBucketTabItem* next = position >= 0 && position < std::ssize(group) ? group[position] : nullptr;
    const auto place = std::ranges::find(m_tabs, next, &std::unique_ptr<CBucketTabItem>::get);
    CBucketTabItem& tab = **m_tabs.insert(place, std::make_unique<CBucketTabItem>());
    tab.instance = instance;
    tab.type = type;
    tab.name = name;
    tab.key = NewGuidKey();
    TradeLog().Info("CBucketOrderMgr::AddTab add new tab");
    Announce({CBucketEvent::TabAdded, source, &tab});
    return &tab;
}

void CBucketOrderMgr::RemoveTab(HWND source, cstr key)
{
    const auto found = std::ranges::find(m_tabs, key, &CBucketTabItem::key);
    if (found == m_tabs.end())
        return;
    // Keeps the tab alive until the listeners have returned. They can read it through the event,
    // although the store no longer has it.
    const std::unique_ptr<CBucketTabItem> tab = std::move(*found);
    m_tabs.erase(found);
    Announce({CBucketEvent::TabRemoved, source, tab.get()});
}

bool CBucketOrderMgr::RenameTab(HWND source, cstr key, cstr name)
{
    CBucketTabItem* tab = Find(key);
    if (!tab)
        return false;
    tab->name = name;
    Announce({CBucketEvent::TabRenamed, source, tab});
    return true;
}

bool CBucketOrderMgr::ReorderTabs(HWND source, cstr instance, int type, const std::vector<CString>& keys)
{
    // Together with equal sizes this proves that `keys` names each tab once. Keys k1 k1 for the
    // tabs k1 k2 fail, since k1 counts twice and k2 not at all.
    const auto isListed = [&](const CBucketTabItem* tab) { return std::ranges::count(keys, tab->key) == 1; };
    const std::vector<const CBucketTabItem*> group = GetTabs(instance, type);
    if (group.empty() || group.size() != keys.size() || !std::ranges::all_of(group, isListed))
        return false;
    auto next = keys.begin();
    // Fills the group's slots from front to back. Swaps stay inside the group, so other groups
    // keep their places. For slots A B C and keys C A B: the first swap gives C B A, the second C
    // A B, and the third swaps B with itself.
    for (auto& slot : m_tabs) {
        if (slot->Matches(instance, type))
            slot.swap(*std::ranges::find(m_tabs, *next++, &CBucketTabItem::key));
    }
    Announce({CBucketEvent::TabsReordered, source, Find(keys.front())});
    return true;
}

bool CBucketOrderMgr::SetActiveTab(cstr instance, int type, int index)
{
    // Counts the tabs of the group, and ends as its size. An index outside the group clears the
    // flag of all its tabs and returns false. Listeners are not told of the choice; it is only
    // saved.
    int place = 0;
    for (const auto& tab : m_tabs) {
        if (!tab->Matches(instance, type))
            continue;
        const bool isChosen = place++ == index;
        if (std::exchange(tab->isActive, isChosen) != isChosen)
            SaveSoon();
    }
    return index >= 0 && index < place;
}

bool CBucketOrderMgr::SetKeepOrder(cstr key, bool keeps)
{
    CBucketTabItem* tab = Find(key);
    if (!tab)
        return false;
    tab->keepsOrders = keeps;
    tab->keeper = TradeHub()->GetTradeUser();
    Announce({CBucketEvent::KeepChanged, {}, tab});
    return true;
}

std::vector<const CBucketTabItem*> CBucketOrderMgr::GetTabs(cstr instance, int type) const
{
    std::vector<const CBucketTabItem*> group;
    for (const auto& tab : m_tabs) {
        if (tab->Matches(instance, type))
            group.push_back(tab.get());
    }
    return group;
}

bool CBucketOrderMgr::IsTabNameUsed(cstr name, int type, cstr instance) const
{
    return std::ranges::count(GetTabs(instance, type), name, &CBucketTabItem::name) > 0;
}

bool CBucketOrderMgr::AddOrderCopy(HWND source, cstr tabKey, const COrder& order)
{
    CBucketTabItem* tab = Find(tabKey);
    // The event points to the stored copy, which has a new bucketKey, whatever key `order` came
    // with.
    if (tab)
        Announce({CBucketEvent::OrderAdded, source, tab, &tab->AddOrder(order)});
    return tab != nullptr;
}

bool CBucketOrderMgr::ReplaceOrder(HWND source, cstr tabKey, const COrder& order)
{
    CBucketTabItem* tab = Find(tabKey);
    if (!tab || !tab->ReplaceOrder(order))
        return false;
    Announce({CBucketEvent::OrderChanged, source, tab, tab->FindOrder(order.bucketKey)});
    return true;
}

void CBucketOrderMgr::RemoveOrder(HWND source, cstr tabKey, cstr orderKey)
{
    CBucketTabItem* tab = Find(tabKey);
    if (const std::optional<COrder> order = tab ? tab->TakeOrder(orderKey) : std::nullopt)
        Announce({CBucketEvent::OrderRemoved, source, tab, &*order});
}

CBucketTabItem* CBucketOrderMgr::Find(cstr key) const
{
    const auto found = std::ranges::find(m_tabs, key, &CBucketTabItem::key);
    return found != m_tabs.end() ? found->get() : nullptr;
}

// Loads m_file. Of a damaged file it keeps the valid tabs, and saves a copy of the file for the user.
bool CBucketOrderMgr::ReadFile()
{
    constexpr std::size_t mostStoredTabs = 1000;
    CXmlDoc document;
    if (!document.LoadSettingsFile(m_file))
        return false;
    bool isSound = document.GetRootNodeName() == rootName;
    for (const pugi::xml_node element : document.GetRoot().children("Tab")) {
        auto tab = std::make_unique<CBucketTabItem>();
        isSound &= tab->Read(element);
        // Find could never reach the second of two tabs with the same key. A tab with invalid
        // orders still gets its place: Read has left those out and only makes isSound false.
        const bool hasPlace = !tab->key.empty() && !Find(tab->key) && m_tabs.size() < mostStoredTabs;
        isSound &= hasPlace;
        if (hasPlace)
            m_tabs.push_back(std::move(tab));
    }
    if (!isSound) {
        // Must come before the save, which overwrites the damaged file with the tabs that were
        // kept.
        ReportDamagedFile(m_file, "a tab or an order makes no sense");
        SaveSoon();
    }
    return isSound;
}

void CBucketOrderMgr::Announce(const CBucketEvent& event)
{
    // Tabs just loaded match their file. After damage, ReadFile has already asked for a save.
    if (event.event != CBucketEvent::Loaded)
        SaveSoon();
    m_listeners.Send(WM_BUCKET_EVENT, ToParam(&event), 0);
}

void CBucketOrderMgr::SaveSoon()
{
    // Only the change that raises the flag posts a call, so twenty changes in a row lead to one
    // save.
    if (!std::exchange(m_isChanged, true))
        PostCall(m_hWnd, [this] {
            if (m_isChanged)
                Save();
        });
}
