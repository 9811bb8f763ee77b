/*
 * Tests the helpers that add-ins call for tick ages, prices, orders and symbol data. The first two
 * cases need no data; the others start a test client on a fresh data folder and ask the helpers
 * about its symbols. The last case first feeds one price, then collects all answers in a table and
 * compares them as text.
 */
#include "market/StockMgr.h"
#include "modules/records/StockKey.h"
#include "tests/support/Testing.h"
#include "tests/trading/TradingClient.h"
#include "trade/helpers/KeloHelper.h"
#include "trade/helpers/KeloTradeHelper.h"

// Tick times are seconds since midnight, server times are digits in the form hhmmss. 9 * 3600
// against 90030 is exactly 30 seconds and already too old. For 86395 against 10, the server time
// becomes 10 + 86400 = 86410, which makes the tick 15 seconds old.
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
        const TickAge age = GetTickAge(c.tickSecs, c.server);
        CHECK(age.isUsable == c.isUsable);
        // A note doesn't mean that the tick is refused: one that is a second ahead is usable and
        // still has a note.
        CHECK(age.note.empty() != c.hasNote);
    }
}

TEST_CASE("prices are written without idle zeros")
{
    // Four decimals are kept, so 0.00001 becomes "0.0000" and then loses its zeros and its point.
    for (const auto& [price, text] : {std::pair(12.5, "12.5"), {120.0, "120"}, {0.00001, "0"}})
        CHECK(GetKeloHelper().FormatPrice(price) == text);
}

TEST_CASE("an add-in counts lots, its orders keep their terms, and a step never leaves the day's limits")
{
    CFreshDataFolder folder;
    CTradingClient client(folder.GetPath());
    const double lowest = CTradingClient::PriceOf("2330.TW", NyT_PT::LimitDown);
    // At the lowest price of the day a step down has nowhere to go and returns the same price.
    CHECK(GetKeloHelper().GetNextTickPrice("2330.TW", false, lowest) == lowest);
    CHECK(GetKeloHelper().GetNextTickPrice("2330.TW", true, lowest) > lowest);
    const CString future = "FITXN*1.TF";
    const double price = std::floor(CTradingClient::PriceOf(future, NyT_PT::LimitDown)) + 10;
    // Starting halfway between two prices, each step must stop at the nearest one. The bool counts
    // as 1 or 0: up gives price + 1, down gives price itself.
    for (const bool up : {true, false})
        CHECK(GetKeloHelper().GetNextTickPrice(future, up, price + 0.5) == price + up);

    const KeloOrderParam share{.side = NyT_BS::Buy,
                               .condition = NyT_COND::ImmediateOrCancel,
                               .accountId = CTradingClient::stocks,
                               .product = "2330.TW",
                               .units = 2,
                               .price = lowest};
    CHECK(GetKeloTradeHelper().SendSpecialOrder({{.dealType = NyT_DEAL::SubBrokerage}, share}) == 1);
    // The check must stop the test here, because the next lines read the first order.
    REQUIRE(client.Orders().size() == 1);
    // The add-in gave 2 units; with lots of 1000 shares the order holds 2000.
    CHECK(client.Orders()[0].vol == 2000);
    CHECK(client.Orders()[0].cond == NyT_COND::ImmediateOrCancel);
}

TEST_CASE("an add-in finds prices, units and names by the symbol's ID")
{
    CFreshDataFolder folder;
    CTradingClient client(folder.GetPath());
    CStockMgr stocks;
    REQUIRE(stocks.Init(&client));
    const IKeloHelper& helper = GetKeloHelper();
    const IKeloSymbleHelper& symbols = GetKeloHelper().GetSymbleHelper();
    IKeloStockPool& pool = GetKeloHelper().GetStockPool();

    const CString tsmc = "2330.TW", restricted = "7803.TE";
    CString text;
    // The pool has no value for a symbol that was not added to it.
    CHECK(pool.GetField(tsmc, Field::Last) == NO_VALUE);
    REQUIRE(pool.AddSymbol(tsmc));
    client.Do("price 2330.TW 900");
    const int trades = pool.GetTickCount(tsmc, TickSeries::Trades);
    REQUIRE(trades > 0);
    pool.GetTickFieldString(tsmc, TickSeries::Trades, trades, Field::Last, text);

    // The answers are worked out while this table is built, so the price must have arrived and the
    // symbol must still be in the pool. Whole-number prices of this stock have two decimals: 90000
    // is 900.00, and a step of 100 is 1.00. 90050 lies between two steps, so it is raised to
    // 90100, yet it can be written as "900.50". Optional answers use "-" or an empty symbol for
    // "none". The restricted stock's text is cut to 12 bytes, which is four Chinese characters in
    // UTF-8.
    const struct {
        CString question, answer, expected;
    } rows[] = {
        {"the newest trade", text, "900.00"},
        {"its price as a number", fmt::to_string(pool.GetTickField(tsmc, TickSeries::Trades, trades - 1, Field::Last)),
         "90000"},
        {"a field of the quote", fmt::to_string(pool.GetField(tsmc, Field::Last)), "90000"},
        {"a step", fmt::to_string(pool.FindSpread(tsmc, 90000)), "100"},
        {"the next price up", fmt::to_string(pool.FindUpperPrice(tsmc, 90000)), "90100"},
        {"the next price down", fmt::to_string(pool.FindLowerPrice(tsmc, 90000)), "89900"},
        {"a price that is not allowed", fmt::to_string(pool.CheckUpperPrice(tsmc, 90050)), "90100"},
        {"decimals", fmt::to_string(pool.GetDecimalPt(tsmc)), "2"},
        {"a price as text", pool.GetPriceString(tsmc, 90050), "900.50"},

        {"a name by code", symbols.LookUpSymbolString(Field::Name, "2330", "").value_or("-"), "台積電"},
        {"a field without a quote", symbols.GetStockFieldString(Field::Name, tsmc), "台積電"},
        {"an ID by code", symbols.GetSymbolFullID("2330", "", SymbolType::Stock), tsmc},
        {"an ID of another kind", symbols.GetSymbolFullID("2330", "", SymbolType::Option), ""},
        {"the name of what can be traded", symbols.GetTradeSymbolName(tsmc, SymbolType::Stock), "台積電"},
        {"a lot", fmt::to_string(symbols.GetVolUnit(NyT_DEAL::Securities, NyT_TT::WholeLots, tsmc)), "1000"},
        {"its name", symbols.GetVolUnitTypeString(NyT_DEAL::Securities, NyT_TT::WholeLots, tsmc), "張"},
        {"odd shares", symbols.GetVolUnitTypeString(NyT_DEAL::Securities, NyT_TT::OddInSession, tsmc), "股"},
        {"the most odd shares", fmt::to_string(symbols.GetMaxVol(NyT_DEAL::Securities, NyT_TT::OddInSession, tsmc)),
         "999"},
        {"a free stock", symbols.CheckDisposalStock(tsmc).value_or("-"), "-"},
        {"a restricted stock", symbols.CheckDisposalStock(restricted).value_or("-").Left(12), "海嵐綠能"},

        {"what was typed", helper.ResolveSymbol({}, "台積電").value_or(IKeloHelper::Symbol()).info, "2330 台積電"},
        {"what is not clear", helper.ResolveSymbol({}, "台").value_or(IKeloHelper::Symbol()).id, ""},
        {"the code for orders", helper.GetTradeID(tsmc), "2330"},
        {"a spread", helper.MakeFutureMProdID("FITXN03.TF", "FITXN04.TF").value_or("-"), "FITXN03/04.TF"},
        {"the price now", helper.FormatPrice(helper.GetPriceNow(tsmc)), "900"},
        {"a price of the quote", helper.FormatSourceValue(tsmc, Field::Last), "900.00"},
        {"a price that was worked out", helper.FormatComputedValue(tsmc, 0), "--"},
        {"a step between two products", helper.FormatPrice(helper.GetNextTickPrice(tsmc, false, 5, tsmc)), "4"},
        {"the scale of a price", fmt::to_string(helper.GetDecimalBase(tsmc)), "100"},
        {"a palette", fmt::to_string(helper.LoadSymbolColorList(2).size()), "64"},
        {"no palette", fmt::to_string(helper.LoadSymbolColorList(3).size()), "0"},
    };
    for (const auto& row : rows) {
        // Names the row in the report if its check fails.
        INFO(row.question);
        CHECK(row.answer == row.expected);
    }
    // Comes after the table, whose answers need the quote.
    pool.RemoveSymbol(tsmc);
    CHECK(!pool.HasSymbol(tsmc));
}
