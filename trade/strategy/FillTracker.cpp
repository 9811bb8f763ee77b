/*
 * Corrects the stored price of a strategy leg while its order is being filled. Start creates a
 * tracker with a message window and registers it with TradeHub; at each notice, the tracker looks
 * up the leg, queries the order and stores a changed average price. Destroying the window also
 * unregisters and deletes the tracker.
 */
#include "trade/strategy/FillTracker.h"

#include "modules/quotes/Directory.h"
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

void CFillTracker::Start(const COrder& order, std::shared_ptr<CStrategyMgr> store)
{
    auto* tracker = new CFillTracker(order, std::move(store));
    if (!tracker->CreateMessageWindow(TradeHub())) {
        delete tracker;
        return;
    }
    TradeHub()->AddNotifyWnd(tracker->m_hWnd);
    // This call may already delete the tracker, so nothing may use it afterwards.
    tracker->OnTradeNotice();  // reads the fills now, because they may have arrived before the answer to the order
}

CFillTracker::CFillTracker(const COrder& order, std::shared_ptr<CStrategyMgr> store)
    : m_store(std::move(store))
    , m_accountId(order.accountId)
    , m_cid(order.cid)
    , m_sent{.product = NyDGetTradeID(order.prodId), .oid = order.oid}
    , m_price(m_store->FindOrder(m_cid)->price)
{
}

void CFillTracker::OnDestroy()
{
    TradeHub()->RemoveNotifyWnd(m_hWnd);
}

void CFillTracker::OnTradeNotice()
{
    // If GetStrategyMgr returns another store, another user has logged in.
    CStrategyUnit* leg = GetStrategyMgr() == m_store ? m_store->FindOrder(m_cid) : nullptr;
    if (!leg || leg->price != m_price) {
        DestroyWindow();
        return;
    }
    const auto found = NyTPGet_TFXQueryOrderMatch2(DealMgr()->GetTSObject(DealMgr()->GetActServiceTSID()),
                                                   {.kind = AccountKind::Futures, .accountId = m_accountId}, m_sent);
    if (!found)
        return;
    const NyTP_QUERYORDER_RECORD& order = found->order;
    // Cancelled quantities count as done: 3 matched and 2 cancelled of 5 end the tracking.
    const bool isOver = order.qtyMatched + order.qtyCancelled >= order.qtyOrdered;
    // Copied before Save, because m_hWnd can't be read any more if the tracker has been deleted by
    // then.
    const HWND self = m_hWnd;
    if (order.qtyMatched != 0 && order.averagePrice != m_price) {
        // Both prices must change together, or the next notice would take the new price for a
        // change by the user and stop tracking.
        leg->price = m_price = order.averagePrice;
        m_store->Save();
    }
    if (isOver && IsWindow(self))
        DestroyWindow();
}
