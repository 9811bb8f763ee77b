/*
 * Sends strategy legs to the broker and records the accepted ones as tracked strategies. Before
 * sending, each order's CID is noted with its strategy key and the user's stores, and the legs are
 * saved as locked. Outcomes arrive in Settle, at once or much later, and are matched by CID:
 * accepted orders go to the strategy history and to a fill tracker, and then the leg store is
 * updated. Legs that were left without an answer take the same path through LookUpLocked.
 */
#include "trade/strategy/StrategySending.h"

#include "modules/quotes/Connection.h"
#include "modules/trade/Requests.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "platform/resources/Resources.h"
#include "trade/frame/RecordedSender.h"
#include "trade/strategy/FillTracker.h"
#include "trade/strategy/LegStore.h"
#include "trade/strategy/StrategyLegs.h"
#include "trade/strategy/StrategyMgr.h"

namespace {

constexpr UINT IDS_LEG_ACCEPTED = 25704;  // 委託成功
constexpr UINT IDS_LEG_FAILED = 25705;    // 未成立

// Sends legs and tracks those that the broker accepts. Destroyed together with the trade hub.
class CStrategySender : public CRecordedSender {
public:
    static CStrategySender& Get()
    {
        // The sender is created on first use. Its destructor clears s_sender, so a later call
        // makes a new one instead of using a deleted object.
        if (!s_sender)
            s_sender = new CStrategySender;
        return *s_sender;
    }

    // `strategyKeys` runs parallel to the orders of the ticket: key i belongs to order i, so there
    // must be a key for each order.
    std::vector<COrder> Send(COrderTicket ticket, const std::vector<CString>& strategyKeys)
    {
        const auto lock = [&](const std::vector<COrder>& locked) {
            // The orders are noted before they are locked and sent, so that Settle knows the
            // strategy of even the earliest answer.
            for (std::size_t i = 0; i < locked.size(); ++i)
                Expect(locked[i].cid, strategyKeys[i]);
            return GetLegStore()->Lock(locked);
        };
        TradeSend sent = SendLocked(std::move(ticket), lock);
        // An empty result tells the caller that nothing was handed over, for example because the
        // lock could not be saved.
        return sent.handed ? std::move(sent.orders) : std::vector<COrder>();
    }

    void LookUpLocked(cstr tsid)
    {
        std::vector<COrder> orders;
        for (const auto& [order, strategyKey] : GetLegStore()->GetLegs()) {
            if (order.sendState != SendState::Unknown)
                continue;
            // After a restart m_expected is empty, so the strategy key is taken from the saved
            // leg. Without this, Settle would skip the answer.
            Expect(order.cid, strategyKey);
            // This is a copy: the changes below are for the lookup only and leave the stored leg
            // as it is.
            COrder& lost = orders.emplace_back(order);
            lost.serviceId = tsid;
            lost.isTicked = true;  // only ticked legs are sent, so the leg was ticked before it was locked
        }
        CRecordedSender::LookUp(orders);
    }

protected:
    void PostNcDestroy() override { delete this; }

private:
    // The shared pointers keep the stores of the sending user alive. A late answer thus reaches
    // that user's files, even if someone else has logged in since.
    struct Expected {
        CString strategyKey;
        std::shared_ptr<CStrategyMgr> store;  // tracked strategies of the user who has sent the order
        std::shared_ptr<CLegStore> legs;
    };

    CStrategySender()
        : CRecordedSender(TradeHub())
    {
    }
    ~CStrategySender() override { s_sender = nullptr; }

    void Expect(cstr cid, cstr strategyKey) { m_expected[cid] = {strategyKey, GetStrategyMgr(), GetLegStore()}; }

    void Settle(const std::vector<COrder>& outcomes) override
    {
        std::set<std::shared_ptr<CLegStore>> legStores;
        std::map<std::shared_ptr<CStrategyMgr>, std::vector<COrder>> tracked;
        for (const COrder& order : outcomes) {
            const auto expected = m_expected.find(order.cid);
            // Orders that were not noted here, or are already settled, have no strategy to go to.
            if (expected == m_expected.end())
                continue;
            legStores.insert(expected->second.legs);
            if (order.sendState == SendState::Accepted && Track(order, expected->second))
                tracked[expected->second.store].push_back(order);
            // An order without an answer stays noted, because a later outcome must still find its
            // strategy. The erase comes last, as it makes `expected` invalid.
            if (!IsUnanswered(order.sendState))
                m_expected.erase(expected);
        }
        for (const auto& [store, orders] : tracked) {
            store->Save();  // saves once for all orders, because the window is blocked while the file is written
            // Trackers start after the strategies are saved, when all units of this round are in
            // the store.
            for (const COrder& order : orders)
                CFillTracker::Start(order, store);
        }
        // The legs are released only after the strategies are saved. If the program ends in
        // between, the leg is still locked and is looked up again, and Track then finds the stored
        // CID and adds no second unit. Each store gets all outcomes and picks its own by CID.
        for (const auto& legs : legStores)
            legs->Settle(outcomes);
    }

    // A noted order counts as locked only while its leg is still stored as Unknown. The leg store
    // decides, since the entry in m_expected can exist before the lock is saved.
    bool IsLocked(cstr cid) const override
    {
        const auto expected = m_expected.find(cid);
        return expected != m_expected.end()
               && std::ranges::any_of(expected->second.legs->GetLegs(), [&](const StrategyLeg& leg) {
                      return leg.order.sendState == SendState::Unknown && leg.order.cid == cid;
                  });
    }

    // Adds an accepted order to its strategy. Returns false if the store contains it already.
    static bool Track(const COrder& order, const Expected& expected)
    {
        const auto& [strategyKey, store, legs] = expected;
        // The same acceptance can be reported twice, for example by the answer and by a lookup. A
        // second unit would double the position.
        if (store->FindOrder(order.cid))
            return false;
        // An empty strategy key makes a new strategy for each order; orders with the same key join
        // one.
        CStrategyHistoryRec& strategy = store->FindOrAddStrategy(strategyKey, NyDGetServerDate());
        strategy.units.push_back(
            {order.prodId, GetSignedVolume(order), GetLegPrice(order), order.cid, order.accountId});
        return true;
    }

    static inline CStrategySender* s_sender = nullptr;

    std::map<CString, Expected> m_expected;  // key: CID of the order
};

CString DescribeOutcome(const COrder& order)
{
    switch (order.sendState) {
    case SendState::Accepted: return LoadString(IDS_LEG_ACCEPTED) + " " + order.orderNo;
    // Unknown and Missing show only their own text, because "failed" would be wrong for an order
    // that may be live.
    case SendState::Unknown:
    case SendState::Missing: return order.resultText;
    default: return LoadString(IDS_LEG_FAILED) + " " + order.resultText;
    }
}

}  // namespace

std::vector<COrder> SendStrategyLegs(COrderTicket ticket, const std::vector<CString>& strategyKeys)
{
    return CStrategySender::Get().Send(std::move(ticket), strategyKeys);
}

void LookUpLockedLegs(cstr tsid)
{
    CStrategySender::Get().LookUpLocked(tsid);
}

CString DescribeOutcomes(const std::vector<COrder>& orders)
{
    std::vector<CString> lines;
    // A line has the side, the symbol, the volume as in "x2", and then the outcome.
    for (const COrder& order : orders)
        lines.push_back(fmt::format("{} {} x{}: {}", CTradeFormatUtil::GetSideString(order.bs),
                                    order.FormatSymbolString(), order.vol, DescribeOutcome(order)));
    return Join(lines, "\n");
}
