/*
 * Keeps the table of exchanges and the price steps of each grid as function-local statics, so the
 * references handed out stay valid while the program runs. Steps and band limits are whole numbers
 * in a grid's smallest unit. Listings keep pointers to these rules and build their IDs from an
 * exchange's suffix.
 */
#include "simulator/catalog/Exchanges.h"

#include <algorithm>

namespace {

struct StepFrom {
    int price;
    int step;
};

// Each new band closes the one before it, so the steps must come in rising order. With 2 decimals,
// {0, 1}, {1000, 5} means steps of 0.01 below 10.00 and of 0.05 from there.
SpreadRule Banded(PriceGrid grid, int decimals, std::initializer_list<StepFrom> steps)
{
    SpreadRule rule{static_cast<int>(grid), decimals};
    for (const StepFrom& from : steps) {
        if (!rule.bands.empty())
            rule.bands.back().below = from.price;
        rule.bands.push_back({from.price, SpreadRule::OPEN_END, from.step});
    }
    return rule;
}

SpreadRule Even(PriceGrid grid, int decimals)
{
    return {static_cast<int>(grid), decimals, 1};
}

}  // namespace

const std::vector<ExchangeInfo>& AllExchanges()
{
    static const std::vector<ExchangeInfo> exchanges = {
        {Exchange::Taiwan, "TW", "台股"},
        {Exchange::Emerging, "TE", "興櫃"},
        {Exchange::TaiwanFutures, "TF", "台灣期權"},
        {Exchange::Rates, "FX", "外匯"},
        {Exchange::HongKong, "HK", "港股"},
        {Exchange::Shanghai, "SH", "上海"},
        {Exchange::Shenzhen, "SZ", "深圳"},
        {Exchange::UnitedStates, "US", "美股"},
    };
    return exchanges;
}

const SpreadRule& RuleOf(PriceGrid grid)
{
    // Must stand in the order of PriceGrid: the value minus 1 is the index.
    static const std::vector<SpreadRule> rules = {
        Banded(PriceGrid::Stocks, 2, {{0, 1}, {1000, 5}, {5000, 10}, {10000, 50}, {50000, 100}, {100000, 500}}),
        Banded(PriceGrid::Funds, 2, {{0, 1}, {5000, 5}}),
        Banded(PriceGrid::Warrants, 2, {{0, 1}, {500, 5}, {1000, 10}, {5000, 50}, {10000, 100}, {50000, 500}}),
        Even(PriceGrid::WholePoints, 0),
        Banded(PriceGrid::Options, 1, {{0, 1}, {100, 5}, {500, 10}, {5000, 50}, {10000, 100}}),
        Even(PriceGrid::Hundredths, 2),
        Even(PriceGrid::Thousandths, 3),
        Banded(PriceGrid::HongKong, 2, {{0, 1}, {1000, 2}, {2000, 5}, {10000, 10}, {20000, 20}, {50000, 50}}),
        Even(PriceGrid::TenThousandths, 4),
        Even(PriceGrid::BillRates, 6),
    };
    return rules[static_cast<int>(grid) - 1];
}

CString SymbolIdOf(const CString& code, int exchange)
{
    // The exchange must be in the table, as the search result is used without a test.
    return code + "." + std::ranges::find(AllExchanges(), exchange, &ExchangeInfo::number)->suffix;
}
