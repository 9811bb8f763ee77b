#include "trade/strategy/LegStore.h"

#include "app/settings/Config.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/utility/FileUtil.h"
#include "modules/xml/AttrSet.h"
#include "modules/xml/XmlDoc.h"
#include "trade/strategy/StrategyMgr.h"
#include "ui/trade/bars/OrderDraft.h"

namespace {

constexpr const char* rootName = "Orders";
constexpr int madeByDealView = 0x400;  // bit in the attribute "Flags" of a stored order

bool IsAccepted(const COrder& order)
{
    return order.sendState == SendState::Accepted;
}

// Reads legs that older versions stored in the layout files, which all users shared. Legs that may be live go to the
// user who owns their account, all others to the user who logs in first. All of them lose their ticks.
std::vector<StrategyLeg> FindLegsInLayouts(bool isFirstPerson)
{
    std::vector<StrategyLeg> found;
    std::error_code noFolder;
    for (const Path& file : std::filesystem::directory_iterator(GetConfig().GetUserDataFolder(), noFolder)) {
        CXmlDoc layout;
        if (!file.filename().string().starts_with("TarnConfig") || !layout.LoadFile(file))
            continue;
        for (const pugi::xpath_node orders : layout.GetRoot().select_nodes(".//Orders")) {
            for (StrategyLeg& leg : ReadLegs(orders.node())) {
                const bool isMine =
                    leg.order.sendState == SendState::Unknown
                        ? std::ranges::count(DealMgr()->GetAccounts(), leg.order.accountId, &AccInfo::accountId) > 0
                        : isFirstPerson;
                leg.order.isTicked = false;
                if (isMine)
                    found.push_back(std::move(leg));
            }
        }
    }
    return found;
}

}  // namespace

CLegStore::CLegStore(const Path& folder)
    : m_file(folder / "StrategyLegs.xml")
{
    const bool isNew = !TradeHub()->GetTradeUser().empty() && !FileExists(m_file);
    CXmlDoc document;
    if (document.LoadSettingsFile(m_file))
        m_legs = ReadLegs(document.GetRoot());
    else if (isNew)
        m_legs = FindLegsInLayouts(!HasAnyPerson(m_file));
    if (isNew)
        Save();
}

bool CLegStore::SetLegs(std::vector<StrategyLeg> legs, HWND source)
{
    m_legs = std::move(legs);
    const bool isSaved = Save();
    m_listeners.Send(WM_LEGS_CHANGED, static_cast<WPARAM>(source), 0);
    return isSaved;
}

bool CLegStore::Lock(const std::vector<COrder>& locked)
{
    std::vector<StrategyLeg> legs = m_legs;
    for (StrategyLeg& leg : legs) {
        if (const auto order = std::ranges::find(locked, leg.order.bucketKey, &COrder::bucketKey);
            order != locked.end()) {
            leg.order = *order;
            leg.order.isTicked = false;
        }
    }
    return SetLegs(std::move(legs), {});
}

void CLegStore::Settle(const std::vector<COrder>& outcomes)
{
    std::vector<StrategyLeg> legs;
    std::map<CString, CString> newKeys = {{"", ""}};
    for (auto [order, strategyKey] : m_legs) {
        const auto outcome = std::ranges::find(outcomes, order.cid, &COrder::cid);
        if (order.sendState == SendState::Missing && outcome != outcomes.end() && !HasSameTerms(order, *outcome)) {
            // The user has changed the leg since. It is another order, which he has to tick again.
            order.sendState = SendState::NotSent;
            order.isTicked = false;
        } else if (IsUnanswered(order.sendState) && outcome != outcomes.end()) {
            if (IsAccepted(*outcome) && !keepsLiveLegs)
                continue;
            const CString key = order.bucketKey;
            order = *outcome;
            order.bucketKey = key;
            if (IsAccepted(order)) {
                strategyKey = newKeys.try_emplace(strategyKey, NewKey()).first->second;
                order.readyDay = DealMgr()->GetMarketDay(order);
            }
            // Unticks a leg that is live or may be, so that it is sent again only when the user ticks it.
            order.isTicked &= order.sendState != SendState::Unknown && !IsAccepted(order);
        }
        legs.push_back({std::move(order), std::move(strategyKey)});
    }
    SetLegs(std::move(legs), {});
}

bool CLegStore::Save() const
{
    const CXmlDoc document(rootName);
    AppendLegs(document.GetRoot(), m_legs);
    return document.SaveSettingsFile(m_file);
}

// Returns the user's store. It is deleted when nobody uses it any more, because its file always contains the latest
// state.
std::shared_ptr<CLegStore> GetLegStore()
{
    static std::map<Path, std::weak_ptr<CLegStore>> stores;
    const Path folder = GetConfig().GetPersonFolder(TradeHub()->GetTradeUser());
    std::shared_ptr<CLegStore> store = stores[folder].lock();
    if (!store)
        stores[folder] = store = std::make_shared<CLegStore>(folder);
    return store;
}

std::vector<StrategyLeg> ReadLegs(pugi::xml_node orders)
{
    std::vector<StrategyLeg> legs;
    for (const pugi::xml_node element : orders.children("Order")) {
        const auto stored = CXmlAttrSet::Create(element, CXmlAttrSet::Access::Read);
        COrder order;
        if (!order.Load(*stored) || !(stored->Get<int>("Flags").value_or(0) & madeByDealView))
            continue;
        if (order.sendState == SendState::Unknown)
            order.resultText = COrderUtil::OrderCheckErrorString(ORDER_UNANSWERED);
        order.bucketKey = NewKey();
        legs.push_back({std::move(order), stored->GetText("Strategy").value_or("")});
    }
    return legs;
}

void AppendLegs(pugi::xml_node orders, const std::vector<StrategyLeg>& legs)
{
    for (const auto& [order, strategyKey] : legs) {
        const auto element = CXmlAttrSet::Create(orders.append_child("Order"), CXmlAttrSet::Access::Write);
        order.Save(*element);
        element->Set("Flags", madeByDealView);
        element->SetText("Strategy", strategyKey);
    }
}
