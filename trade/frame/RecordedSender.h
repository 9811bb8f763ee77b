#pragma once

#include "modules/trade/logic/OrderSender.h"
#include "trade/frame/SendOrders.h"

#include <set>

struct VELS_NOTIFY;

// Base of the senders for stored orders: those of the buckets and the legs of strategies. An order is first stored as
// locked under its CID, and only the broker's answer or a look-up unlocks it. So no order is sent twice, even if its
// window is closed or the program is killed. Each store has its own sender.
class CRecordedSender : public CWnd {
public:
    explicit CRecordedSender(CWnd* parent = nullptr);
    ~CRecordedSender() override;

    // Asks the broker about locked orders for whose answer nobody waits, until the broker has answered.
    void LookUp(const std::vector<COrder>& locked);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Stores `locked` in place of the orders to be sent, which have the same bucket keys. Returns false if they could
    // not be saved to disk.
    using Lock = std::function<bool(const std::vector<COrder>& locked)>;

    // Calls `lock`, then sends the orders; sends nothing if `lock` failed. Messages are served meanwhile.
    TradeSend SendLocked(COrderTicket ticket, const Lock& lock);

    // Stores the outcomes in the orders with the same CID. Only orders that are still locked may be changed: `outcomes`
    // may hold others, and a look-up may end before the sending returns.
    virtual void Settle(const std::vector<COrder>& outcomes) = 0;

    // True while the order is stored as locked. The user may delete it in another window while this one asks him to
    // confirm it.
    virtual bool IsLocked(cstr cid) const = 0;

private:
    void OnOrdersLookedUp(const OrderArray* orders);
    void OnLoginEvent(int kind, const VELS_NOTIFY* notice);
    void TakeOutcomes(const std::vector<COrder>& outcomes);

    COrderSender m_lookUps;
    std::set<CString> m_lookedUp;  // CIDs of the orders that the broker is being asked about
};
