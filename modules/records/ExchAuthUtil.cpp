/*
 * Holds the exchanges that the latest login made live, and lets them override the entitlement of a
 * symbol.
 */
#include "modules/records/ExchAuthUtil.h"

#include "modules/quotes/QuoteTypes.h"
#include "platform/core/Guarded.h"

namespace {

Guarded<std::vector<int>> realTimeExchanges;

}  // namespace

void CExchAuthUtil::SetRealTimeExchanges(std::vector<int> exchanges)
{
    realTimeExchanges.Exchange(std::move(exchanges));
}

bool CExchAuthUtil::IsRealTimeExchange(int exchange)
{
    return realTimeExchanges.With([&](const auto& exchanges) { return std::ranges::count(exchanges, exchange) > 0; });
}

int CExchAuthUtil::KindOf(int exchange, int entitlement)
{
    // The whole || expression is the condition: Delayed becomes Live for an exchange in the list
    // and stays Delayed for another.
    return entitlement <= Entitlement::Live || IsRealTimeExchange(exchange) ? Entitlement::Live : entitlement;
}

bool CExchAuthUtil::IsInTradingTime(int state)
{
    return state >= TradingState::Open && state <= TradingState::Simulated && state != TradingState::Closed;
}
