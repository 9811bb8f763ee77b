// Suggests a strategy for a view of the market. Uses neither quotes nor windows.
#pragma once

#include "modules/trade/logic/options/OptionSeries.h"
#include "platform/core/Types.h"

#include <span>

// Surge, Plunge: more than 400 points; Rise, Fall: 100 to 300.
enum class MarketCategory { Surge, Rise, RangeBound, Fall, Plunge };
enum class VolatilityView { Rising, Falling };
enum class ParamKind { None, Target, DaysAndRange, Support, Resistance };

struct StrategyPicture {
    UINT strip = 0;  // id of a bitmap with several pictures; 0: no picture
    int index = 0;
};

struct StrategySuggestion {
    static constexpr UINT IDS_NO_STRATEGY = 63571;  // 無法找到策略

    UINT nameId = IDS_NO_STRATEGY;
    StrategyPicture picture = {};
    CStrategyPack pack = {};  // the legs of the suggested strategy; none if no strategy fits
};

// StrategyWizardState: the user's answers to the wizard.
struct StrategyWizardState {
    int view = 0, subClass = 0;  // indices in GetTrendViews and in its sub-classes
    int price = 0;               // the price that the user has entered as target, support or resistance
    int days = 0, rangeLow = 0, rangeHigh = 0;
};

// MarketFacts: data of the market that are needed to judge the user's view.
struct MarketFacts {
    std::optional<double> index;
    std::optional<int> daysLeft;
};

struct TrendSubClass {
    UINT nameId;
    ParamKind asks;
    std::optional<MarketCategory> (*classify)(const StrategyWizardState&, const MarketFacts&);
};

struct TrendView {
    UINT nameId;
    StrategyPicture picture;
    UINT subClassStrip;  // bitmap with a picture for each sub-class
    std::vector<TrendSubClass> subClasses;
};

std::span<const TrendView> GetTrendViews();
std::optional<MarketCategory> ClassifyMarketView(const StrategyWizardState& state, const MarketFacts& facts);

double StepStrike(double strike, int steps);

StrategySuggestion SuggestStrategy(const COptSymbolList& month, int atTheMoney, MarketCategory category,
                                   VolatilityView volatility, int daysLeft);
