#include "trade/strategy/FillTracker.h"

#include "modules/trade/Requests.h"
#include "modules/trade/TradeNotice.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/StockMgr2.h"
#include "trade/strategy/StrategyMgr.h"

const MessageMap CFillTracker::s_messages{&CWnd::s_messages,
                                          {
                                              {WM_TRADE_NOTICE, &CFillTracker::OnTradeNotice},
                                              {WM_DESTROY, &CFillTracker::OnDestroy},
                                          }};

CFillTracker::CFillTracker(std::shared_ptr<CStrategyMgr> store)
    : m_store(std::move(store))
{
}

void CFillTracker::Add(const COrder& order, cstr strategyKey, std::size_t unit)
{
    m_legs.push_back(
        {order.accountId, order.oid, strategyKey, unit, m_store->FindByKey(strategyKey)->units.at(unit).price});
}

// The first fills may have come before the broker's answer.
void CFillTracker::Start()
{
    if (m_legs.empty() || !CreateMessageWindow(TradeHub())) {
        delete this;
        return;
    }
    TradeHub()->AddNotifyWnd(m_hWnd);
    TakeFills();
}

void CFillTracker::OnDestroy()
{
    TradeHub()->RemoveNotifyWnd(m_hWnd);
}

void CFillTracker::TakeFills()
{
    bool isChanged = false;
    if (GetStrategyMgr() != m_store)  // another user
        m_legs.clear();
    for (Leg& leg : m_legs)
        isChanged |= TakeFill(leg);
    std::erase_if(m_legs, [](const Leg& leg) { return leg.oid.empty(); });
    if (isChanged)
        m_store->Save();
    if (m_legs.empty())
        DestroyWindow();
}

bool CFillTracker::TakeFill(Leg& leg)
{
    const auto found = NyTPGet_TFXQueryOrderMatch(DealMgr()->GetTSObject(DealMgr()->GetActServiceTSID()),
                                                  {.kind = AccountKind::Futures, .accountId = leg.accountId}, leg.oid);
    if (!found)
        return false;
    const NyTP_QUERYORDER_RECORD& order = found->order;
    if (order.qtyMatched + order.qtyCancelled >= order.qtyOrdered)
        leg.oid.clear();
    CStrategyHistoryRec* strategy = m_store->FindByKey(leg.strategyKey);
    if (order.qtyMatched == 0 || !strategy || strategy->units.at(leg.unit).price != leg.price
        || order.averagePrice == leg.price)
        return false;
    strategy->units[leg.unit].price = leg.price = order.averagePrice;
    return true;
}
