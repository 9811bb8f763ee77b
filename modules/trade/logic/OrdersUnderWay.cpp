/*
 * Remembers which orders, changes and cancels are being sent, so that a repeated click or a lost
 * answer doesn't lead to a second order. An entry is added by Begin, stamped by Leave when it goes
 * to the broker, given its outcome by Settle and closed by End, in that order. Time::max() in
 * leftAt or settledAt means that this step hasn't happened yet. Find and FindUnanswered compare a
 * planned order with the entries and judge them by these times. New orders without an answer are
 * also written to a file, from which RememberIn restores them after a restart.
 */
#include "modules/trade/logic/OrdersUnderWay.h"

#include "modules/log/Log.h"
#include "modules/trade/logic/OrderSender.h"
#include "modules/xml/AttrSet.h"
#include "modules/xml/XmlDoc.h"

#include <fstream>

using namespace std::chrono_literals;

namespace {

constexpr auto timeOfDoubleClick = 250ms;
constexpr auto timeToAnswer = 5s;   // after this time an order may be lost
constexpr auto shortWait = 500ms;   // after a longer wait, the user may click again before he notices the answer
constexpr auto timeToNotice = 1s;   // how long the user needs to notice a late answer
constexpr auto timeToKeep = 10min;  // time for which orders with an answer are remembered
// Unanswered orders are kept much longer, because a second sending has to be held back for as long
// as the first may still be at the broker.
constexpr auto timeToKeepOpen = 12h;

constexpr const char *rootName = "UnansweredOrders", *orderName = "Order", *dayName = "MarketDay";

// The quantity is left out on purpose of this comparison: the same purchase with another quantity
// still counts as a repetition.
bool IsSameBusiness(const COrder& first, const COrder& second)
{
    return first.accountId == second.accountId && first.prodId == second.prodId && first.prodId2 == second.prodId2
           && first.GetLegSides() == second.GetLegSides();
}

bool HasSamePrice(const COrder& first, const COrder& second)
{
    return first.priceType == second.priceType && first.price == second.price;
}

// New orders are recognised by the CID from Begin, since they get their OID only from the broker.
// Changes and cancels are recognised by the order they apply to, so two cancels of one order
// match.
bool IsOneAtBroker(const COrder& first, const COrder& second, OrderAction action)
{
    // Some brokers begin the OIDs anew for each product.
    const auto idOf = [](const COrder& order) { return std::tie(order.accountId, order.prodId, order.oid); };
    return action == OrderAction::New ? first.cid == second.cid : idOf(first) == idOf(second);
}

}  // namespace

COrdersUnderWay& OrdersUnderWay()
{
    static COrdersUnderWay orders;
    return orders;
}

COrdersUnderWay::State COrdersUnderWay::Find(const COrder& order, OrderAction action, Same same, const Press& press,
                                             Time now) const
{
    State state = State::None;
    for (const Entry& entry : m_entries) {
        if (IsEqual(entry, order, action, same))
            state = std::max(state, StateOf(entry, press, now));
    }
    return state;
}

// The pointers lead into m_entries and must be used before Begin, Settle or RememberIn changes the
// list.
std::vector<const COrder*> COrdersUnderWay::FindUnanswered(const COrder& order, OrderAction action, Same same,
                                                           Time now) const
{
    std::vector<const COrder*> found;
    for (const Entry& entry : m_entries) {
        if (!entry.isAskedAbout && IsUnanswered(entry, now) && IsEqual(entry, order, action, same))
            found.push_back(&entry.order);
    }
    return found;
}

bool COrdersUnderWay::IsStillUnanswered(const COrder& sent, OrderAction action, Time now)
{
    const Entry* entry = FindEntry(sent, action);
    return entry && IsUnanswered(*entry, now);
}

// From now on the entry is left out by FindUnanswered and Save, and StateOf no longer reports it
// as Unanswered.
void COrdersUnderWay::StopAskingAbout(const COrder& unanswered, OrderAction action)
{
    if (Entry* entry = FindEntry(unanswered, action))
        entry->isAskedAbout = true;
}

bool COrdersUnderWay::IsUnderWay(const COrder& sent) const
{
    return std::ranges::any_of(m_entries, [&](const Entry& entry) {
        return entry.settledAt == Time::max() && entry.order.cid == sent.cid && entry.action == OrderAction::New;
    });
}

bool COrdersUnderWay::IsAnyUnderWay() const
{
    return std::ranges::count(m_entries, Time::max(), &Entry::settledAt) > 0;
}

// A cancel counts as soon as it is on its way, but a price change only when accepted and sent
// after this one: for a change with sending 5, an accepted 7 replaces the price and an accepted 4
// doesn't.
bool COrdersUnderWay::IsPriceReplaced(const COrder& change) const
{
    return std::ranges::any_of(m_entries, [&](const Entry& entry) {
        const bool isAccepted = entry.order.sendState == SendState::Accepted;
        // The broker's list can show a cancel before its answer has come.
        const bool isOnItsWay = entry.leftAt != Time::max() && ::IsUnanswered(entry.order.sendState);
        const bool replaces =
            (entry.action == OrderAction::Cancel && (isAccepted || isOnItsWay))
            || (entry.action == OrderAction::Price && isAccepted && entry.order.sending > change.sending);
        return replaces && IsOneAtBroker(entry.order, change, entry.action);
    });
}

void COrdersUnderWay::Begin(std::vector<COrder>& orders, OrderAction action, std::optional<Time> pressedAt, Time now)
{
    // Old entries are removed only here, when something new is sent.
    std::erase_if(m_entries, [&](const Entry& entry) {
        return now - entry.begunAt > (::IsUnanswered(entry.order.sendState) ? timeToKeepOpen : timeToKeep);
    });
    for (COrder& order : orders) {
        if (action == OrderAction::New)
            order.cid = COrderSender::NewCid();
        // The number is written into the caller's order before it is copied, because FindEntry
        // later finds changes and cancels by it. The state Unknown is set only in the entry.
        order.sending = ++m_lastSending;
        m_entries.emplace_back(order, action, pressedAt, now).order.sendState = SendState::Unknown;
    }
}

// The trade date and market day are copied again, as they may have been set since Begin. The times
// must be stamped before Save, which skips entries that haven't left.
void COrdersUnderWay::Leave(const OrderArray& orders, OrderAction action, Time now)
{
    for (const COrder* order : orders) {
        if (Entry* entry = FindEntry(*order, action)) {
            entry->leftAt = now;
            entry->order.tradeDate = order->tradeDate;
            entry->order.marketDay = order->marketDay;
        }
    }
    // Saved before the orders leave: the program may be killed before the answer comes.
    if (action == OrderAction::New)
        Save();
}

// May be called again for the same order, for example when a look-up brings news; the later
// outcome replaces the earlier one. The outcome must carry the CID or sending number from Begin,
// or no entry is found.
void COrdersUnderWay::Settle(const COrder& outcome, OrderAction action, Time now)
{
    Entry* settled = FindEntry(outcome, action);
    if (!settled && action == OrderAction::New && ::IsUnanswered(outcome.sendState))
        // The order comes from a list that was stored before the program's last start.
        settled = &m_entries.emplace_back(outcome, action, Time::min(), now);
    if (!settled)
        return;
    settled->order = outcome;
    settled->settledAt = now;
}

// Call it after the outcomes have been settled: an entry that has none by now is filed as NotSent.
// Callers get the outcome back only for new orders.
void COrdersUnderWay::End(std::vector<COrder>& orders, OrderAction action, Time now)
{
    for (COrder& order : orders) {
        const Entry* entry = FindEntry(order, action);
        if (entry && entry->settledAt == Time::max()) {
            COrder unsent = order;
            unsent.sendState = SendState::NotSent;
            Settle(unsent, action, now);
        } else if (entry && action == OrderAction::New) {
            order = entry->order;
        }
    }
}

std::vector<COrder> COrdersUnderWay::RememberIn(const Path& file, const std::function<bool(const COrder&)>& isDayOver,
                                                Time now)
{
    // A second call with the same file returns nothing, because its orders are already in the
    // list. Another file replaces the whole list.
    if (std::exchange(m_file, file) == file)
        return {};
    m_entries.clear();
    std::vector<COrder> orders;
    CXmlDoc document;
    document.LoadSettingsFile(file);
    for (const pugi::xml_node element : document.GetRoot().children(orderName)) {
        const auto set = CXmlAttrSet::Create(element, CXmlAttrSet::Access::Read);
        COrder order;
        if (!order.Load(*set) || !::IsUnanswered(order.sendState))
            continue;
        order.marketDay = set->Get<int>(dayName).value_or(0);
        if (isDayOver(order))
            continue;
        // Time::min() marks a press long ago: too old for a double click, yet not missing, which
        // StateOf would treat differently. As the entry begins now, it is kept for 12 hours from
        // loading.
        m_entries.push_back({order, OrderAction::New, Time::min(), now, now, now});
        orders.push_back(order);
    }
    return orders;
}

// Writes the whole file anew, so orders that have been answered since the last time drop out of
// it.
void COrdersUnderWay::Save() const
{
    if (m_file.empty())
        return;
    CXmlDoc document(rootName);
    for (const Entry& entry : m_entries) {
        const bool hasLeft = entry.leftAt != Time::max();
        if (entry.action != OrderAction::New || !hasLeft || entry.isAskedAbout
            || !::IsUnanswered(entry.order.sendState))
            continue;
        const auto set = CXmlAttrSet::Create(document.GetRoot().append_child(orderName), CXmlAttrSet::Access::Write);
        entry.order.Save(*set);
        // marketDay is 0 in orders that were read from a stored list.
        set->Set(dayName, std::max(entry.order.marketDay, entry.order.tradeDate));
    }
    // WriteFileAtomically would wait for the disk, and so would the order. Without that, the file still survives the
    // end of the program, though not always a power failure.
    const Path unfinished = m_file.string() + ".new";
    // The stream is a temporary and is closed at the end of this statement, before the file is
    // renamed. The old file stays intact until the new one is complete.
    const bool isWritten = MakeFolders(m_file.parent_path())
                           && (std::ofstream(unfinished, std::ios::binary) << document.ToFileBytes()).flush();
    std::error_code failure;
    if (isWritten)
        std::filesystem::rename(unfinished, m_file, failure);
    if (!isWritten || failure)
        TradeLog().Error("Unanswered orders were not saved: {}", m_file.string());
}

// Same::Side ignores the price, so that a purchase at 100 also matches one at 101. This wider
// comparison is for new orders only.
bool COrdersUnderWay::IsEqual(const Entry& entry, const COrder& order, OrderAction action, Same same)
{
    // A touch order that has been sent to the broker is an order like any other.
    const double touchPrice = entry.leftAt == Time::max() ? entry.order.userPrice : 0;
    return entry.action == action
           && (IsOneAtBroker(entry.order, order, action)
               || (action == OrderAction::New && IsSameBusiness(entry.order, order) && order.userPrice == touchPrice
                   && (same == Same::Side || HasSamePrice(entry.order, order))));
}

// Until an outcome is settled, the time decides: after 4 seconds an order is still under way,
// after 6 it is unanswered. One that hasn't left has leftAt at Time::max() and never gets there.
bool COrdersUnderWay::IsUnanswered(const Entry& entry, Time now)
{
    const bool isSettled = entry.settledAt != Time::max();
    return isSettled ? ::IsUnanswered(entry.order.sendState) : entry.leftAt < now - timeToAnswer;
}

// The order of the tests matters. A double click is caught first, whatever the outcome: with a
// press at 0 ms, a series of clicks begun at 200 ms is JustSent, one begun at 300 ms is judged
// further.
COrdersUnderWay::State COrdersUnderWay::StateOf(const Entry& entry, const Press& press, Time now)
{
    if (entry.pressedAt && press.seriesBeganAt < *entry.pressedAt + timeOfDoubleClick)
        return State::JustSent;
    if (IsUnanswered(entry, now))
        return entry.isAskedAbout ? State::None : State::Unanswered;
    if (!entry.pressedAt)
        return State::None;
    if (entry.settledAt == Time::max())
        return entry.leftAt == Time::max() ? State::Asked : State::UnderWay;
    // If the acceptance took 800 ms, a press within a second after it still counts as made
    // unaware. If it took 300 ms, only what the user had seen decides.
    const bool hasWaited = entry.order.sendState == SendState::Accepted && entry.settledAt - entry.leftAt > shortWait;
    const bool isUnaware = press.seen < entry.settledAt || (hasWaited && press.at < entry.settledAt + timeToNotice);
    return isUnaware ? State::UnderWay : State::None;
}

// Finds a new order by its CID, because it may come from a list that was stored before the program's last start.
COrdersUnderWay::Entry* COrdersUnderWay::FindEntry(const COrder& order, OrderAction action)
{
    // A change or cancel is found by its sending number, because one order can be changed several
    // times.
    const auto found = std::ranges::find_if(m_entries, [&](const Entry& entry) {
        return entry.action == action
               && (action == OrderAction::New ? entry.order.cid == order.cid : entry.order.sending == order.sending);
    });
    return found != m_entries.end() ? &*found : nullptr;
}
