#pragma once

#include "trade/strategy/StrategyLegs.h"
#include "trade/strategy/rules/StrategyRules.h"
#include "trade/strategy/rules/StrategySuggestion.h"

enum class OptionMonth { Near, Next, ShortDated };

// CRuleBase: the market data for strategy rules and wizards: the index, its futures and its options. Their quotes stay
// subscribed while it exists. Near and next month are those that trade when it is made.
class CRuleBase {
public:
    CRuleBase();

    StrategyChain GetChain(OptionMonth month) const;
    double GetReferencePrice() const { return m_series.GetPrice(); }  // 0 if there is no price
    std::optional<double> GetSeriesLastPrice() const;
    std::optional<int> GetAtTheMoneyStrike(OptionMonth month) const;  // strike nearest to the futures' price
    std::optional<int> GetDaysToExpiry(OptionMonth month) const;
    static std::optional<VolatilityView> GetSuggestedVolatility();

    OptionMonth ChooseQuickPickMonth() const;
    StrategySuggestion Suggest(OptionMonth month, std::optional<MarketCategory> category,
                               std::optional<VolatilityView> volatility) const;

private:
    const CStockKey* GetFuturesKey(OptionMonth month) const;

    CHeldQuote m_series, m_nearFutures, m_nextFutures;
};
