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

    // Asks the broker what became of locked orders, except for those that are being sent right now. Repeats this until
    // he answers.
    void LookUp(const std::vector<COrder>& locked);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Stores `locked` in place of the orders to be sent, which have the same bucket keys. Returns false if they could
    // not be saved to disk.
    using Lock = std::function<bool(const std::vector<COrder>& locked)>;

    // Calls `lock`, then sends the orders; sends nothing if `lock` failed. Messages are served meanwhile.
    TradeSend SendLocked(COrderTicket ticket, const Lock& lock);

    // Stores the outcomes in the orders with the same CID, if they are still locked. An order's outcome may arrive
    // twice, from the sending and from a look-up, and must not be stored again.
    virtual void Settle(const std::vector<COrder>& outcomes) = 0;

    // True while the order is stored as locked. It may be gone when the user has confirmed the sending, because he can
    // delete it in another window meanwhile.
    virtual bool IsLocked(cstr cid) const = 0;

private:
    void OnOrdersLookedUp(const OrderArray* orders);
    void OnLoginEvent(int kind, const VELS_NOTIFY* notice);
    void TakeOutcomes(const std::vector<COrder>& outcomes);

    COrderSender m_lookUps;
    std::set<CString> m_lookedUp;  // CIDs of the orders that the broker is being asked about
};
