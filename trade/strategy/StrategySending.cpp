#include "trade/strategy/StrategySending.h"

#include "modules/quotes/Connection.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderSender.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "platform/resources/Resources.h"
#include "trade/frame/SendOrders.h"
#include "trade/strategy/FillTracker.h"
#include "trade/strategy/StrategyLegs.h"
#include "trade/strategy/StrategyMgr.h"

#include <set>

namespace {

constexpr UINT IDS_LEG_ACCEPTED = 25704;  // 委託成功
constexpr UINT IDS_LEG_FAILED = 25705;    // 未成立

// Hears what became of legs that got no answer, which may be before or after the sending returns. Deletes itself.
class CLegTracker : public CWnd {
public:
    explicit CLegTracker(const std::vector<StrategyLeg>& legs)
    {
        for (const StrategyLeg& leg : legs)
            m_strategyKeys[leg.order.bucketKey] = leg.strategyKey;
    }

    void EndSending(const OrderArray& orders, bool hasLeft)
    {
        m_isSending = false;
        if (hasLeft)
            Track(orders);
        for (COrder* order : orders) {
            if (const auto late = m_late.find(order->bucketKey); late != m_late.end())
                *order = late->second;
            if (hasLeft && order->sendState == SendState::Unknown)
                m_unanswered.insert(order->bucketKey);
        }
        if (m_unanswered.empty())
            DestroyWindow();
    }

    void LookUp(const OrderArray& orders)
    {
        m_isSending = false;
        for (const COrder* order : orders)
            m_unanswered.insert(order->bucketKey);
        m_lookUp.CreateMessageWindow();
        m_lookUp.StartLookUp(orders, m_hWnd);
    }

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override
    {
        if (message != WM_ORDER_RESULTS)
            return CWnd::WindowProc(message, wParam, lParam);
        const OrderArray& orders = *FromParam<const OrderArray>(lParam);
        Track(orders);
        for (const COrder* order : orders) {
            m_late[order->bucketKey] = *order;
            if (order->sendState != SendState::Unknown)
                m_unanswered.erase(order->bucketKey);
        }
        if (!m_isSending && m_unanswered.empty())
            PostCall(m_hWnd, [this] { DestroyWindow(); });  // not at once: the look-up that tells us may be ours
        return 0;
    }

    void PostNcDestroy() override { delete this; }

private:
    void Track(const OrderArray& orders)
    {
        auto* fills = new CFillTracker(m_store);
        bool isChanged = false;
        for (const COrder* order : orders) {
            if (order->sendState != SendState::Accepted || m_store->HasOrder(order->cid))
                continue;
            CStrategyHistoryRec& strategy = m_store->AddStrategy(m_strategyKeys[order->bucketKey], NyDGetServerDate());
            strategy.units.push_back({order->prodId, GetSignedVolume(*order), GetLegPrice(*order), order->cid});
            fills->Add(*order, strategy.key, strategy.units.size() - 1);
            isChanged = true;
        }
        if (isChanged)
            m_store->Save();
        fills->Start();
    }

    const std::shared_ptr<CStrategyMgr> m_store = GetStrategyMgr();  // of the user who sends
    std::map<CString, CString> m_strategyKeys;                       // by bucket key
    std::map<CString, COrder> m_late;
    std::set<CString> m_unanswered;
    COrderSender m_lookUp{*DealMgr(), {}};  // for what an earlier run has sent
    bool m_isSending = true;
};

CString DescribeOutcome(const COrder& order)
{
    switch (order.sendState) {
    case SendState::Accepted: return LoadString(IDS_LEG_ACCEPTED) + " " + order.orderNo;
    case SendState::Unknown: return order.resultText;
    default: return LoadString(IDS_LEG_FAILED) + " " + order.resultText;
    }
}

}  // namespace

bool SendStrategyLegs(std::vector<StrategyLeg>& legs, CWnd& owner,
                      const std::function<void(const std::vector<COrder>&)>& lock)
{
    auto* tracker = new CLegTracker(legs);
    if (!tracker->CreateMessageWindow(TradeHub()))
        return false;
    const HWND trackerWindow = tracker->m_hWnd;

    OrderArray orders;
    std::vector<COrder> locked;
    std::set<CString> keptCids;
    for (StrategyLeg& leg : legs) {
        COrder& order = leg.order;
        DealMgr()->GetOrderTDate(&order);
        order.ResetNewOrderResData();
        if (!order.keepsCid || !keptCids.insert(order.cid).second)
            order.cid = COrderSender::NewCid();
        order.keepsCid = true;
        locked.emplace_back(order).sendState = SendState::Unknown;
        orders.push_back(&order);
    }
    lock(locked);
    const bool hasLeft = SendTradeOrders(orders, AUTH_OPTION::New, &owner, tracker, NoConfirmFor(orders)).handed;
    for (COrder* order : orders)
        order->keepsCid = order->keepsCid && keptCids.contains(order->cid);
    if (IsWindow(trackerWindow))
        tracker->EndSending(orders, hasLeft);
    return hasLeft;
}

void LookUpStrategyLegs(std::vector<StrategyLeg> legs)
{
    auto* tracker = new CLegTracker(legs);
    if (legs.empty() || !tracker->CreateMessageWindow(TradeHub())) {
        delete tracker;
        return;
    }
    OrderArray orders;
    for (StrategyLeg& leg : legs)
        orders.push_back(&leg.order);
    tracker->LookUp(orders);
}

CString DescribeOutcomes(const std::vector<StrategyLeg>& legs)
{
    std::vector<CString> lines;
    for (const auto& [order, strategyKey] : legs)
        lines.push_back(fmt::format("{} {} x{}: {}", CTradeFormatUtil::GetSideString(order.bs),
                                    order.FormatSymbolString(), order.vol, DescribeOutcome(order)));
    return Join(lines, "\n");
}
