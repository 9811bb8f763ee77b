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

int CExchAuthUtil::KindOf(int exchange, int entitlement)
{
    const auto isRealTime = [&](const std::vector<int>& exchanges) {
        return std::ranges::count(exchanges, exchange) > 0;
    };
    return entitlement <= Entitlement::Live || realTimeExchanges.With(isRealTime) ? Entitlement::Live : entitlement;
}

bool CExchAuthUtil::IsInTradingTime(int state)
{
    return state >= TradingState::Open && state <= TradingState::Simulated && state != TradingState::Closed;
}
