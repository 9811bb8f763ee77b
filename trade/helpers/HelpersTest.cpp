#include "tests/support/Testing.h"
#include "tests/trading/TradingClient.h"
#include "trade/helpers/KeloHelper.h"
#include "trade/helpers/KeloTradeHelper.h"

TEST_CASE("a trade counts for half a minute, also over midnight")
{
    const struct {
        const char* when;
        int tickSecs, server;
        bool isUsable, hasNote;
    } cases[] = {
        {"just now", 9 * 3600, 90000, true, false},    {"too old", 9 * 3600, 90030, false, true},
        {"ahead", 9 * 3600 + 1, 90000, true, true},    {"before midnight", 86395, 10, true, false},
        {"no server time", 9 * 3600, -1, false, true},
    };
    for (const auto& c : cases) {
        INFO(c.when);
        const CKeloHelperImp::TickAge age = CKeloHelperImp::CheckTickTime(c.tickSecs, c.server);
        CHECK(age.isUsable == c.isUsable);
        CHECK(age.note.empty() != c.hasNote);
    }
}

TEST_CASE("prices are written without idle zeros")
{
    for (const auto& [price, text] : {std::pair(12.5, "12.5"), {120.0, "120"}, {0.00001, "0"}})
        CHECK(GetKeloHelper().FormatPrice(price) == text);
}

TEST_CASE("an add-in counts lots, and a step never leaves the day's limits")
{
    CFreshDataFolder folder;
    CTradingClient client(folder.GetPath());
    const double lowest = CTradingClient::PriceOf("2330.TW", NyT_PT::LimitDown);
    CHECK(GetKeloHelper().GetNextTickPrice("2330.TW", false, lowest) == lowest);
    CHECK(GetKeloHelper().GetNextTickPrice("2330.TW", true, lowest) > lowest);

    const KeloOrderParam share{
        .side = NyT_BS::Buy, .accountId = CTradingClient::stocks, .product = "2330.TW", .units = 2, .price = lowest};
    CHECK(GetKeloTradeHelper().SendSpecialOrder({{.dealType = NyT_DEAL::SubBrokerage}, share}) == 1);
    REQUIRE(client.Orders().size() == 1);
    CHECK(client.Orders()[0].vol == 2000);
}
