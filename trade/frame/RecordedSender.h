#pragma once

#include "modules/trade/logic/OrderSender.h"
#include "trade/frame/SendOrders.h"

#include <set>

struct VELS_NOTIFY;

// Sends orders that a store keeps, so that none can go twice: the bucket's, and the legs of strategies. Before an order
// leaves, the store has it locked under its CID, on disk too; only an answer or a look-up frees it. So it does not
// matter which windows come and go meanwhile, nor whether the program is killed. Each store has its own sender.
class CRecordedSender : public CWnd {
public:
    explicit CRecordedSender(CWnd* parent = nullptr);
    ~CRecordedSender() override;

    // Asks the broker about locked orders that nobody is waiting for, until he has answered.
    void LookUp(const std::vector<COrder>& locked);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Puts the locked orders in the place of those that are to be sent, known by their bucket keys. False unless they
    // are on disk.
    using Lock = std::function<bool(const std::vector<COrder>& locked)>;

    // Messages are served meanwhile; nothing leaves when the lock could not be written.
    TradeSend SendLocked(COrderTicket ticket, const Lock& lock);

    // Stores the outcomes in the orders with the same CID. Only orders that are still locked may be changed: `outcomes`
    // may hold others, and a look-up may end before the sending returns.
    virtual void Settle(const std::vector<COrder>& outcomes) = 0;

    // Is the order still locked? The user can delete it in another window while this one asks him to confirm it.
    virtual bool IsLocked(cstr cid) const = 0;

private:
    void OnOrdersLookedUp(const OrderArray* orders);
    void OnLoginEvent(int kind, const VELS_NOTIFY* notice);
    void TakeOutcomes(const std::vector<COrder>& outcomes);

    COrderSender m_lookUps;
    std::set<CString> m_lookedUp;  // CIDs of orders being looked up
};
