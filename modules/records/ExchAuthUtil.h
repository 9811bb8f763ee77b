#pragma once

#include <vector>

// Values of Field::Entitlement: which data a user gets without the right to an exchange's live data.
namespace Entitlement {
enum : int { Live = 0, Delayed = 1, EndOfDay = 2, AfterClose = 3 };
}

// Tells whether the user gets a symbol's data late. Any thread may call.
class CExchAuthUtil {
public:
    // Sets the exchanges whose data this user gets live, whatever Field::Entitlement says. Called at each login.
    static void SetRealTimeExchanges(std::vector<int> exchanges);
    static bool IsRealTimeExchange(int exchange);

    static bool IsEOD(int exchange, int entitlement) { return KindOf(exchange, entitlement) == Entitlement::EndOfDay; }
    static bool IsDelay(int exchange, int entitlement) { return KindOf(exchange, entitlement) == Entitlement::Delayed; }
    static bool IsTWClose(int exchange, int entitlement)
    {
        return KindOf(exchange, entitlement) == Entitlement::AfterClose;
    }

    // IsInTradingTime returns true for each TradingState except Closed. Marks for late data are shown only then.
    static bool IsInTradingTime(int state);

private:
    static int KindOf(int exchange, int entitlement);
};
