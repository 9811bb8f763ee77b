#pragma once

#include "app/PluginTrade.h"
#include "modules/log/Log.h"
#include "modules/records/TradeSessions.h"
#include "modules/trade/logic/Order.h"

struct MatchRecord;

constexpr CVELLog MITLog()
{
    return CVELLog("MITrade");
}

// CMITTask: a prepared order that waits for a trade at its `userPrice`, the touch price. Only one thread may use an
// object of this class at a time.
class CMITTask {
public:
    enum Condition : int { AtOrAbove = 1, AtOrBelow = 2 };

    // `lastPrice` decides the direction: the task waits until the price has moved from there to the touch price.
    CMITTask(COrder order, int priceCode, double lastPrice);

    cstr GetTaskID() const { return m_id; }
    const COrder& GetOrder() const { return m_order; }
    CTaskRecord GetRecord() const;  // describes the task to add-ins
    Condition GetCondition() const { return m_condition; }
    bool HasEnded() const;     // true: the contract, or the trading day for which the order was made, is over
    CString Describe() const;  // returns a text for the log

    // Returns true if this trade reaches the touch price. The order then has its final price.
    bool CheckTask(const MatchRecord& tick);

private:
    void ApplyMarketPrice();
    bool CheckTime(int secsOfDay) const;
    double GetTradePrice(const MatchRecord& tick) const;

    CString m_id;
    Condition m_condition;
    int m_touchPrice = 0;  // the price that must be reached, as a scaled integer like the prices of trades
    int m_priceCode;
    TradeSessions m_sessions;
    COrder m_order;
};
