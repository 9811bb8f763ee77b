/*
 * Holds the orders of one tab and converts the tab to and from its XML element. The tab's own
 * fields go through one attribute table in both directions, the orders through ReadStoredOrder and
 * AppendStoredOrder. AddOrder gives each order the bucketKey by which it is later found, replaced
 * or taken out.
 */
#include "trade/bucket/BucketTabItem.h"

#include "modules/trade/logic/StockMgr2.h"
#include "modules/xml/SettingsTable.h"
#include "modules/xml/XmlDoc.h"
#include "trade/bucket/StoredOrders.h"

#include <random>

namespace {

const SettingsTable<CBucketTabItem> attributes{
    {"Inst", &CBucketTabItem::instance},      {"Type", &CBucketTabItem::type},
    {"Name", &CBucketTabItem::name},          {"Key", &CBucketTabItem::key},
    {"ActiveTab", &CBucketTabItem::isActive}, {"KeepOrder", &CBucketTabItem::keepsOrders},
    {"Keeper", &CBucketTabItem::keeper},
};

}  // namespace

// No deal type leads to OddShares. HasSoundCodes refuses orders for which this returns None.
int BucketTypeOf(int dealType)
{
    switch (dealType) {
    case NyT_DEAL::Securities: return BucketType::Securities;
    case NyT_DEAL::Futures:
    case NyT_DEAL::Options:
    case NyT_DEAL::OptionCombination:
    case NyT_DEAL::FuturesCombination: return BucketType::Derivatives;
    case NyT_DEAL::Emerging: return BucketType::Emerging;
    case NyT_DEAL::SubBrokerage: return BucketType::SubBrokerage;
    default: return BucketType::None;
    }
}

bool CBucketTabItem::KeepsOrdersNow() const
{
    return keepsOrders && EqualsNoCase(keeper, TradeHub()->GetTradeUser());
}

const COrder* CBucketTabItem::FindOrder(cstr orderKey) const
{
    const auto found = std::ranges::find(m_orders, orderKey, &COrder::bucketKey);
    return found != m_orders.end() ? &*found : nullptr;
}

const COrder& CBucketTabItem::AddOrder(COrder order)
{
    // The counter never goes back, so the key of a removed order isn't given to another one while
    // the tab is in memory. With instance "X", type 0 and the counter at 4, the key is "X_0_5".
    // Tabs of a group count separately and can hold equal keys, so an order is identified only
    // together with its tab.
    order.bucketKey = fmt::format("{}_{}_{}", instance, type, ++m_lastOrderNumber);
    return m_orders.emplace_back(std::move(order));
}

bool CBucketTabItem::ReplaceOrder(const COrder& order)
{
    const auto found = std::ranges::find(m_orders, order.bucketKey, &COrder::bucketKey);
    if (found != m_orders.end())
        *found = order;
    return found != m_orders.end();
}

std::optional<COrder> CBucketTabItem::TakeOrder(cstr orderKey)
{
    const auto found = std::ranges::find(m_orders, orderKey, &COrder::bucketKey);
    if (found == m_orders.end())
        return std::nullopt;
    COrder taken = std::move(*found);
    m_orders.erase(found);
    return taken;
}

bool CBucketTabItem::Read(pugi::xml_node element)
{
    // The file may hold more than the 500 orders shown: those of accounts that are not logged in are stored but hidden.
    constexpr std::size_t mostStored = 10 * mostOrders;
    // Must come before the orders are read: AddOrder builds their keys from instance and type.
    bool isWhole = attributes.Load(*this, *CXmlAttrSet::Create(element, CXmlAttrSet::Access::Read));
    for (const pugi::xml_node child : element.children("Order")) {
        // Orders beyond the first 5000 count as invalid.
        std::optional<COrder> order = m_orders.size() < mostStored ? ReadStoredOrder(child) : std::nullopt;
        isWhole = isWhole && order;
        // A withdrawn order is dropped without making the tab count as damaged.
        if (order && !IsWithdrawn(*order))
            AddOrder(std::move(*order));
    }
    return isWhole;
}

void CBucketTabItem::Write(pugi::xml_node element) const
{
    attributes.Save(*this, *CXmlAttrSet::Create(element, CXmlAttrSet::Access::Write));
    for (const COrder& order : m_orders)
        AppendStoredOrder(element, order);
}

CString NewGuidKey()
{
    static std::random_device random;
    // Keeps 16 bits, so that the group has exactly four digits: 0x1234ABCD becomes ABCD.
    const auto half = [] { return random() & 0xFFFF; };
    return fmt::format("{:08X}-{:04X}-{:04x}-{:04X}-{:04X}{:08X}", random(), half(), half(), half(), half(), random());
}
