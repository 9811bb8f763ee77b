/*
 * Checks the ladder, the trigger of touch orders and the side bar's sums on plain values, without
 * opening a window. Prices in quotes and rows are scaled by 100, so 10000 stands for 100, while
 * orders hold them unscaled.
 */
#include "trade/quickorder/ladder/Ladder.h"

#include "modules/quotes/Monitors.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"
#include "trade/mit/MITTask.h"
#include "trade/quickorder/sidebar/SideBarFigures.h"

namespace {

// Bases are constructed in this order, so the data folder is set up before the client and released
// after it.
struct Market : CFreshDataFolder, CTestClient {
    const CStaticKey stock{"2317.TW"};  // a stock whose price changes in steps of 0.1 below 100, and of 0.5 above
};

}  // namespace

TEST_CASE_FIXTURE(Market, "the rows follow the price grid from limit to limit, and keep their ends while centred")
{
    CQTModeData4 settings;
    CLadder ladder(settings);
    ladder.SetSymbol(stock, 1000);
    ladder.SetPageRows(9);
    const auto prices = [&] {
        std::vector<int> shown;
        for (const CQuickTradeRec3& row : ladder.Compose())
            shown.push_back(row.price);
        return shown;
    };

    ladder.SetQuote({});
    CHECK(prices() == std::vector(9, 0));
    CHECK(ladder.GetKeyPrice(NyT_BS::Buy, 0) == 0);

    ladder.SetQuote({.reference = 10000, .limitUp = 11000, .limitDown = 9000});
    // The first two places and the two before the totals are pinned; the rest moves around 10000.
    // The step shrinks from 50 to 10 below it.
    CHECK(prices() == std::vector{MARKET_PRICE, 11000, 10050, 10000, 9990, 9980, 9000, MARKET_PRICE, 0});
    // From 10900, two rows up is the limit of 11000. The third price would lie beyond the ladder,
    // so there are two.
    CHECK(ladder.GetPrices().GetSpread(10900, NyT_BS::Sell, 3, 2) == std::vector{10900, 11000});

    // Far more ticks than there are rows: both keys end at the limits.
    ladder.ImproveKeyPrices(1000);
    CHECK(ladder.GetKeyPrice(NyT_BS::Buy, 10000) == 11000);
    CHECK(ladder.GetKeyPrice(NyT_BS::Sell, 10000) == 9000);

    ladder.SetQuote({.last = 20000});
    // 49 prices on either side of the last one, itself, two market rows and the priceless row:
    // 102.
    CHECK(ladder.GetPrices().GetCount() == 102);
    CHECK(prices()[3] == 20000);
}

TEST_CASE_FIXTURE(Market,
                  "a touch order fires at its price and beyond, within the session, and stays within the limits")
{
    // The closing trade at 13:30:00 meets the price of its order and still must not fire it.
    constexpr int ten = 10 * 3600, close = 13 * 3600 + 1800;
    const struct {
        const char* when;
        char side;
        double touch;
        int ticks, tradePrice, time;
        std::optional<double> orderPrice;
    } cases[] = {
        {"short of it", 'B', 101, 0, 10050, ten, {}},
        {"at it", 'B', 101, 0, 10100, ten, 101},
        {"jumped over", 'B', 101, 2, 10300, ten, 102},
        {"from above, across a change of the tick", 'S', 99.9, 2, 9990, ten, 99.7},
        {"from above, short of it", 'S', 99.9, 2, 10000, ten, {}},
        {"up to the limit", 'B', 109.5, 5, 10950, ten, 110},
        {"no price", 'S', 99.9, 0, 0, ten, {}},
        {"closing trade", 'B', 101, 0, 10100, close, {}},
    };
    for (const auto& c : cases) {
        INFO(c.when);
        // The order price counts from the touch price, not from the trade: touched at 101 with 2
        // ticks of 0.5 it is 102, though the trade was at 103. From 109.5, 5 ticks would give 112,
        // which is cut to the limit of 110.
        CMITTask task({.bs = c.side, .userPrice = c.touch, .vol = 1000, .prodId = stock.GetID()}, c.ticks, 100);
        const MatchRecord tick{.attr = std::make_shared<BaseAttr>(stock.GetBaseAttr()),
                               .trade = {.time = c.time, .price = c.tradePrice},
                               .limitUp = 11000,
                               .limitDown = 9000};
        // The price is read after CheckTask has reported a hit; an empty optional stands for an
        // order that didn't fire.
        CHECK((task.CheckTask(tick) ? std::optional(task.GetOrder().price) : std::nullopt) == c.orderPrice);
    }
}

TEST_CASE("the side bar sums the day's orders by side, and long and short positions")
{
    const auto future = [](COrder order) {
        order.dealType = NyT_DEAL::Futures;
        order.tradeType = NyT_TT::Futures;
        return order;
    };
    const std::vector orders{future({.bs = 'B', .vol = 3, .cancelVol = 1}),
                             future({.bs = 'B', .vol = 2, .matchVol = 2}),
                             future({.bs = 'S', .vol = 4, .stateClass = StateClass::Failed})};
    // Of 5 bought, 1 is cancelled, 2 are filled and 3 - 1 = 2 are open. The failed sell counts as
    // ordered and failed, not as open.
    CHECK(SumTodayOrders(orders, 'B') == DayFigures{5, 1, 2, 2, 0});
    CHECK(SumTodayOrders(orders, 'S') == DayFigures{4, 0, 0, 0, 4});

    const std::vector positions{future({.bs = 'B', .price = 100, .vol = 2}),
                                future({.bs = 'S', .price = 105, .vol = 1})};
    // The long position gains (103 - 100) * 2 = 6, the short one (105 - 103) * 1 = 2.
    CHECK(SumPositions(positions, 103).gain == 8);
}
