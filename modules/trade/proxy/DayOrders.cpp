#include "modules/trade/proxy/DayOrders.h"

#include "modules/trade/BrokerLink.h"

#include <set>

namespace {

using Record = CDayOrders::Record;

// How much a record tells of the order's history.
std::pair<int, std::size_t> LengthOf(const std::vector<NyTP_ORDER_DETAIL>& steps)
{
    int filled = 0;
    for (const NyTP_ORDER_DETAIL& step : steps)
        filled += step.action == DetailAction::Fill ? step.quantity : 0;
    return {filled, steps.size()};
}

// Returns the longer history. Each fill stays with or without a number, as it was known first: lists of fills know
// their rows by it. Only fills are compared, because some of the broker's lists leave out all other steps.
std::vector<NyTP_ORDER_DETAIL> Continued(const std::vector<NyTP_ORDER_DETAIL>& known,
                                         std::vector<NyTP_ORDER_DETAIL> told)
{
    if (LengthOf(told) <= LengthOf(known))
        return known;
    const auto isFill = [](const NyTP_ORDER_DETAIL& step) { return step.action == DetailAction::Fill; };
    auto next = std::ranges::find_if(told, isFill);
    for (const NyTP_ORDER_DETAIL& fill : known | std::views::filter(isFill)) {
        if (next == told.end())
            break;
        if (fill.matchId.empty() != next->matchId.empty())
            next->matchId = fill.matchId;
        next = std::find_if(next + 1, told.end(), isFill);
    }
    return told;
}

// True when the broker made the record `told` before the one that is known already.
bool IsEarlier(const Record& told, const Record& known)
{
    const bool isOver = StageOf(told) != OrderStage::Open, wasOver = StageOf(known) != OrderStage::Open;
    if (isOver != wasOver)
        return wasOver;
    if (told.qtyMatched != known.qtyMatched)
        return told.qtyMatched < known.qtyMatched;
    const auto momentOf = [](const Record& order) { return std::pair(order.updateDate, order.updateTime); };
    if (momentOf(told) != momentOf(known) && told.updateDate != 0 && known.updateDate != 0)
        return momentOf(told) < momentOf(known);
    // Both are of the same second, so the one that tells fewer steps is earlier. Some lists tell none at all.
    return !told.details.empty() && told.details.size() < known.details.size();
}

// Adds what the later record of an order lacks and an earlier one has.
void Complete(Record& order, const Record& earlier)
{
    const auto complete = [&](auto... members) {
        static const Record nothing;
        ((order.*members == nothing.*members ? void(order.*members = earlier.*members) : void()), ...);
    };
    complete(&Record::orderNo, &Record::oid, &Record::cid, &Record::source, &Record::brokerId, &Record::currency,
             &Record::productName, &Record::productName2, &Record::lotSize, &Record::side, &Record::side2,
             &Record::createDate, &Record::createTime);
    if (order.state == earlier.state)
        complete(&Record::stateText);
    if (order.session == unknownSession)
        order.session = earlier.session;
    if (earlier.qtyMatched > order.qtyMatched) {
        order.qtyMatched = earlier.qtyMatched;
        order.averagePrice = earlier.averagePrice;
        order.amount = earlier.amount;
    }
}

// Names the order by its CID. Lists may lack it, and then several refused orders can have no number either.
CString KeyWithoutNumber(const Record& order)
{
    const CString moment = fmt::format("{}_{}_{}", order.product, order.createDate, order.createTime);
    return order.accountId + "_" + (order.cid.empty() ? moment : order.cid);
}

// The order's keys, the one by its OID last.
std::vector<CString> KeysOf(const Record& order)
{
    std::vector<CString> keys = OrderKeysOf(order.accountId, order);
    return keys.empty() ? std::vector{KeyWithoutNumber(order)} : keys;
}

// The keys by which the order may be known already. Its session may have been told by one record and not by another.
std::vector<CString> KeysToFind(Record told)
{
    std::vector<CString> keys;
    for (const int session : {unknownSession, 1, 0}) {
        told.session = session;
        std::ranges::copy(KeysOf(told), std::back_inserter(keys));
    }
    return keys;
}

// False if the records are of two orders with the same numbers, which a broker may give again in the next session.
bool MayBeOfOneSession(const Record& known, const Record& told)
{
    const bool isUnknown = known.session == unknownSession || told.session == unknownSession;
    const bool haveOneCid = known.cid.empty() || told.cid.empty() || known.cid == told.cid;
    return known.session == told.session || (isUnknown && haveOneCid);
}

}  // namespace

const Record& CDayOrders::Take(Record told)
{
    const Record* known = FindSame(told);
    const std::size_t place = known ? known - m_orders.data() : m_orders.size();
    if (known) {
        Record earlier = *known;
        const bool isEarlier = IsEarlier(told, earlier);
        const std::vector<NyTP_ORDER_DETAIL> steps = Continued(earlier.details, std::move(told.details));
        if (isEarlier)
            std::swap(told, earlier);
        Complete(told, earlier);
        told.details = steps;
        told.key = known->key;
    } else {
        // While its session is unknown, the order's numbers could be those of another one.
        if (told.key.empty())
            told.key = told.session == unknownSession ? KeyWithoutNumber(told) : KeysOf(told).back();
        m_orders.emplace_back();
    }
    m_places[told.key] = place;
    for (cstr key : KeysOf(told))
        m_places[key] = place;
    return m_orders[place] = std::move(told);
}

std::vector<Record> CDayOrders::TakeWholeDay(const std::vector<Record>& listed, int today)
{
    std::vector<Record> changed;
    std::set<CString> listedKeys;
    for (const Record& told : listed) {
        const Record* known = FindSame(told);
        const std::optional<Record> before = known ? std::optional(*known) : std::nullopt;
        const Record& order = Take(told);
        listedKeys.insert(order.key);
        if (before != order)
            changed.push_back(order);
    }
    const auto isPast = [&](const Record& order) {
        return std::max(order.tradeDate, order.updateDate) < today && !listedKeys.contains(order.key);
    };
    if (std::ranges::any_of(m_orders, isPast)) {
        m_places.clear();
        for (Record& order : std::exchange(m_orders, {})) {
            if (!isPast(order))
                Take(std::move(order));
        }
    }
    return changed;
}

const Record* CDayOrders::Find(cstr key) const
{
    const auto found = m_places.find(key);
    return found != m_places.end() ? &m_orders[found->second] : nullptr;
}

// Looks for the OID first. A broker may give one order number to two orders, whose OIDs then differ.
const Record* CDayOrders::FindSame(const Record& told) const
{
    for (cstr key : KeysToFind(told) | std::views::reverse) {
        const Record* known = Find(key);
        if (known && (known->oid.empty() || told.oid.empty() || known->oid == told.oid)
            && MayBeOfOneSession(*known, told))
            return known;
    }
    return nullptr;
}

const Record* CDayOrders::Find(const NyTP_ORDER_TERMS& named) const
{
    const Record* newest = nullptr;
    for (const Record& order : m_orders) {
        const auto startOf = [](const Record& begun) { return std::pair(begun.createDate, begun.createTime); };
        if (IsNamed(order, named) && (!newest || startOf(order) >= startOf(*newest)))
            newest = &order;
    }
    return newest;
}
