#pragma once

#include "modules/log/Log.h"
#include "modules/records/TradeSessions.h"
#include "modules/trade/logic/Order.h"

struct MatchRecord;

// How the order is priced when it fires. From 0 on: that many ticks beyond the touch price.
namespace MITPriceCode {
enum : int { MarketWithRange = -2, Market = -1, MostTicks = 10 };
}

constexpr CVELLog MITLog()
{
    return CVELLog("MITrade");
}

// A prepared order that waits for a trade at its `userPrice`. A value: it belongs to one thread at a time.
class CMITTask {
public:
    enum Condition : int { AtOrAbove = 1, AtOrBelow = 2 };

    // The task waits for the price to come from `lastPrice` to the touch price.
    CMITTask(COrder order, int priceCode, double lastPrice);

    cstr GetTaskID() const { return m_id; }
    const COrder& GetOrder() const { return m_order; }
    Condition GetCondition() const { return m_condition; }
    bool HasEnded() const;     // true: the trade date on which it was made is over
    CString Describe() const;  // for the log

    // True: this trade of the task's symbol touches it, and the order has its final price.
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
