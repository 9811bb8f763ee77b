#pragma once

#include <vector>

// Values of Field::Entitlement: what a user gets who has no right to the exchange's live data.
namespace Entitlement {
enum : int { Live = 0, Delayed = 1, EndOfDay = 2, AfterClose = 3 };
}

// Whether the user sees a symbol's data late. Any thread may ask.
class CExchAuthUtil {
public:
    // The exchanges whose data are live whatever their symbols say; set at each login.
    static void SetRealTimeExchanges(std::vector<int> exchanges);
    static bool IsRealTimeExchange(int exchange);

    static bool IsEOD(int exchange, int entitlement) { return KindOf(exchange, entitlement) == Entitlement::EndOfDay; }
    static bool IsDelay(int exchange, int entitlement) { return KindOf(exchange, entitlement) == Entitlement::Delayed; }
    static bool IsTWClose(int exchange, int entitlement)
    {
        return KindOf(exchange, entitlement) == Entitlement::AfterClose;
    }

    // `state` is Field::State. The marks for late data are shown only while this holds.
    static bool IsInTradingTime(int state);

private:
    static int KindOf(int exchange, int entitlement);
};
