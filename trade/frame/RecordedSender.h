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

    // Puts the locked orders in the place of those that are to be sent. False unless they are on disk.
    using Lock = std::function<bool(const std::vector<COrder>& locked)>;

    // Gives each order its outcome. Messages are served meanwhile; nothing leaves when the lock could not be written.
    TradeSend SendLocked(std::vector<COrder>& orders, CWnd& owner, COrderGate::Asks asks, const Lock& lock);

    // Finds them by their CID. Only what is still locked may be touched: a look-up may end before the sending returns,
    // and others are told of here too.
    virtual void Settle(const std::vector<COrder>& outcomes) = 0;

    // Is it still locked? The user can delete it in another window while this one asks him to confirm it.
    virtual bool IsLocked(cstr cid) const = 0;

private:
    void OnOrdersLookedUp(const OrderArray* orders);
    void OnLoginEvent(int kind, const VELS_NOTIFY* record);

    COrderSender m_lookUps;
    std::map<CString, std::optional<COrder>> m_underWay;  // by CID; what is heard of it before the sending returns
    std::set<CString> m_lookedUp;
};
