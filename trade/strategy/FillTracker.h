#pragma once

#include "modules/trade/logic/Order.h"
#include "platform/windows/Wnd.h"

class CStrategyMgr;

// CFillTracker replaces the price of a tracked leg, which is that of its order, by the average price of the fills. It
// deletes itself when the order can't be filled any further, or when the leg is no longer tracked.
class CFillTracker : public CWnd {
public:
    // Starts to track the price of a leg. Call this when the broker has accepted the order, whose CID must be in
    // `store`.
    static void Start(const COrder& order, std::shared_ptr<CStrategyMgr> store);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;
    void PostNcDestroy() override { delete this; }

private:
    CFillTracker(const COrder& order, std::shared_ptr<CStrategyMgr> store);

    void OnTradeNotice();
    void OnDestroy();

    const std::shared_ptr<CStrategyMgr> m_store;
    const CString m_accountId, m_cid;
    const NyTP_ORDER_TERMS m_sent;  // names the order: its product and OID
    // The price stored last. If the store contains another one, the user has changed it, and it stays.
    double m_price;
};
