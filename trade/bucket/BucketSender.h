#pragma once

#include "modules/trade/logic/OrderSender.h"
#include "trade/frame/SendOrders.h"

#include <set>

class CBucketOrderMgr;

// Sends the orders of a bucket tab so that none can go twice. Before an order leaves, the store has it locked under its
// CID, on disk too; only an answer or a look-up frees it. So it does not matter which windows come and go meanwhile,
// nor whether the program is killed.
class CBucketSender : public CWnd {
public:
    explicit CBucketSender(CBucketOrderMgr& store);
    ~CBucketSender() override;

    static CBucketSender* Get() { return s_sender; }  // null when GetBucketOrderMgr() is

    // Accepted orders leave the tab unless it keeps them; the others stay, with their reason in `resultText`.
    // Messages are served meanwhile. Nothing is sent when one of them is locked or gone.
    TradeSend Send(cstr tabKey, const std::vector<CString>& orderKeys, CWnd& owner, BOOL noConfirm);

    // Asks the broker about the locked orders of the tab that nobody is waiting for, until he has answered.
    void LookUpUnanswered(cstr tabKey);

    // A logout ends the look-ups that are under way, without a word of it.
    void ForgetLookUps() { m_awaitedCids.clear(); }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnOrdersLookedUp(const OrderArray* orders);

    void Settle(const COrder& outcome);

    static inline CBucketSender* s_sender = nullptr;

    CBucketOrderMgr& m_store;
    COrderSender m_lookUps;
    std::set<CString> m_awaitedCids;
};
