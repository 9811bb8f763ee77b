#pragma once

#include "modules/log/Log.h"
#include "modules/records/TradeSessions.h"
#include "modules/trade/logic/Order.h"

struct MatchRecord;

// MITPriceCode: the price of the order when it fires. Values from 0 on: so many ticks beyond the touch price, higher to
// buy and lower to sell.
namespace MITPriceCode {
enum : int { MarketWithRange = -2, Market = -1, MostTicks = 10 };
}

constexpr CVELLog MITLog()
{
    return CVELLog("MITrade");
}

// A prepared order that waits for a trade at its `userPrice`, the touch price. A value without locks: only one thread
// may use it at a time.
class CMITTask {
public:
    enum Condition : int { AtOrAbove = 1, AtOrBelow = 2 };

    // `lastPrice` decides the direction: the task waits until the price has moved from there to the touch price.
    CMITTask(COrder order, int priceCode, double lastPrice);

    cstr GetTaskID() const { return m_id; }
    const COrder& GetOrder() const { return m_order; }
    Condition GetCondition() const { return m_condition; }
    bool HasEnded() const;     // true: the trade date on which it was made is over
    CString Describe() const;  // returns a text for the log

    // Returns true if this trade reaches the touch price. The order then has its final price.
    bool CheckTask(const MatchRecord& tick);

private:
    void ApplyMarketPrice();
    bool CheckTime(int secsOfDay) const;
    double GetTradePrice(const MatchRecord& tick) const;

    CString m_id;
    Condition m_condition;
    int m_touchPrice = 0;  // scaled like the prices of trades
    int m_priceCode;
    TradeSessions m_sessions;
    COrder m_order;
};
