#pragma once

#include "modules/trade/logic/Order.h"
#include "platform/windows/Wnd.h"

class CStrategyMgr;

// A tracked leg starts at the price it was sent with. CFillTracker replaces that by the price of its fills, notice by
// notice, and deletes itself when the order can't be filled any more, or the leg is tracked no longer.
class CFillTracker : public CWnd {
public:
    // Call for an order that the broker has accepted and that the store knows by its CID.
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
    const CString m_accountId, m_oid, m_cid;
    double m_price;  // as last stored in the history; another price there is an edit of the user
};
