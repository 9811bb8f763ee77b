#pragma once

#include "simulator/broker/Exchange.h"
#include "simulator/clock/Clock.h"
#include "simulator/market/TradingMarket.h"

#include <unordered_map>

class CPastDays;

namespace Broker {

// CMarketLink gives the broker the products and quotes of the embedded market. Call it only with the services' lock
// held.
class CMarketLink : public IExchange {
public:
    CMarketLink(const ITradingMarket& market, const CPastDays& history, const CClock& clock);

    Moment Now() const override;
    bool IsTradingDay(int date) const override;
    int NextTradingDay(int date) const override;
    std::optional<Product> FindProduct(const std::string& code) const override;
    std::optional<MarketView> QuoteOf(const std::string& code, Board board) const override;
    Price StepAt(const std::string& code, Price price) const override;
    int LastTradingDateOf(const std::string& code, int listedOn) const override;
    std::optional<Price> IndexCloseOn(int date) const override;
    Price RateOf(Currency currency) const override;

    // Notes that the symbol's quote has changed, and returns its trade code. Null if the broker has never asked for
    // this symbol.
    const std::string* NoteTick(SymbolHandle symbol, Lot lot);

private:
    struct Watched {
        std::string code;
        std::int64_t boardTicks = 0, oddTicks = 0;
    };

    SharedAttr AttrOf(const std::string& code) const;
    Price UnderlyingOf(const BaseAttr& option) const;

    const ITradingMarket& m_market;
    const CPastDays& m_history;
    const CClock& m_clock;
    mutable std::unordered_map<SymbolHandle, Watched> m_watched;
};

}  // namespace Broker
