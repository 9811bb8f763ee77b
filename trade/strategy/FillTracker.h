#pragma once

#include "modules/trade/logic/Order.h"
#include "platform/windows/Wnd.h"

class CStrategyMgr;

// Tracked legs start at the price they were sent with. This puts the price of their fills in its place, notice by
// notice, and deletes itself when none of them can be filled any more.
class CFillTracker : public CWnd {
public:
    explicit CFillTracker(std::shared_ptr<CStrategyMgr> store);

    // Of an order that the broker has accepted; `unit` counts the legs of that strategy.
    void Add(const COrder& order, cstr strategyKey, std::size_t unit);
    void Start();

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;
    void PostNcDestroy() override { delete this; }

private:
    struct Leg {
        CString accountId, oid, strategyKey;
        std::size_t unit;
        double price;  // that stands in the history: another one is the user's own
    };

    void OnTradeNotice() { TakeFills(); }
    void OnDestroy();

    void TakeFills();
    bool TakeFill(Leg& leg);  // whether the history has changed

    const std::shared_ptr<CStrategyMgr> m_store;
    std::vector<Leg> m_legs;
};
