/*
 * Checks the panes for derived orders, block orders and block tables by the texts they show in a
 * test market. Each test opens a pane with a single kind of view and compares its rows with
 * expected headings or with fields of the symbol. Sums and group shades are also checked without
 * the pane, by calling MakeBlockTable and CBlockRows directly.
 */
#include "panes/tick/board/ModeButtons.h"
#include "panes/tick/board/testing/ShownRows.h"
#include "panes/tick/futures/BlockRows.h"
#include "panes/tick/orders/StatisticsTables.h"
#include "tests/support/Testing.h"

TEST_CASE("derived orders are one line that follows the quote")
{
    CTestMarket market;
    CTestTickPane pane("FITXN*1.TF", OnlyKind(TickKind::DerivedOrders));
    market.Do("step 120");
    const CStockKey& symbol = *pane.GetStockKey();
    const std::vector<ShownRow> rows = GetShownRows(pane);
    // The headings count as a row, so one line of data makes two.
    REQUIRE(rows.size() == 2);
    CHECK(Join(rows[0]) == "委買量 委買價 委賣價 委賣量");
    CHECK(Join(rows[1])
          == Format("%d %s %s %d", symbol.GetField(Field::DerivedBidVolume),
                    symbol.GetPriceString(symbol.GetField(Field::DerivedBid)),
                    symbol.GetPriceString(symbol.GetField(Field::DerivedAsk)),
                    symbol.GetField(Field::DerivedAskVolume)));

    // In a pane 150 wide the volumes give way and the prices stay.
    CTestTickPane narrow("FITXN*1.TF", OnlyKind(TickKind::DerivedOrders), {150, 300});
    CHECK(Join(GetShownRows(narrow).at(0)) == "委買價 委賣價");
}

TEST_CASE("block orders are summed up with averages and differences")
{
    CTestMarket market;
    CTestTickPane pane("FITXN*1.TF", OnlyKind(TickKind::BlockSingles));
    struct {
        std::pair<int, int> bids, asks;
        const char* texts;
    } cases[] = {
        {{30, 4}, {10, 5}, "30 4 7.50 10 5 2.00 +20 -1 +5.50 "},
        {{30, 4}, {0, 0}, "30 4 7.50 0 0 -- +30 +4 -- "},
        {{1, 3}, {2, 3}, "1 3 0.33 2 3 0.67 -1 0 -0.34 "},
        {{NO_VALUE, NO_VALUE}, {NO_VALUE, NO_VALUE}, "-- -- -- -- -- -- -- -- -- "},
    };
    // The expected texts run through bids, asks and difference, each with lots, orders and
    // average. In the third case the averages are rounded first, so 0.33 - 0.67 gives -0.34.
    for (const auto& c : cases) {
        const auto lineOf = [](std::pair<int, int> side) { return OrderFigures::MakeLine(side.first, side.second); };
        CString texts;
        for (const FigureRow& row : MakeBlockTable({lineOf(c.bids), lineOf(c.asks), {}})) {
            // Cells that aren't figures, and empty ones, are left out of the comparison.
            for (const FigureCell& cell : row)
                texts += cell.kind == FigureCell::Figure && !cell.text.empty() ? cell.text + " " : CString();
        }
        CHECK(texts == c.texts);
    }

    const CStockKey& symbol = *pane.GetStockKey();
    CHECK(ShowsText(pane, symbol.GetPriceString(symbol.GetField(Field::BlockBidPrice1))));
    CHECK(GetValueOf(pane, "委買").text != "--");
    // The second mode button replaces the order book with the list of trades.
    Click(*pane.GetShownView(TickKind::BlockSingles)->GetDlgItem(CModeButtons::ID_SECOND));
    CHECK(Join(GetShownRows(pane).front()) == "時間 買進 賣出 成交 單量 總量");
}

TEST_CASE("the page chooses one of four block tables, and the legs of a combination share their frame")
{
    CTestMarket market;
    market.Do("time 20240612-130000");
    CTestTickPane pane("BLOCK.TF", OnlyKind(TickKind::BlockTables));
    CHECK(ShowsText(pane, "鉅額交易報價"));

    const char* heads[] = {"商品名稱 買進 委買 賣出 委賣", "時間 商品名稱 買進 賣出 成交 口數",
                           "商品名稱 買/賣 委託價 口數", "時間 商品名稱 成交 口數"};
    for (int type = 1; type <= 4; ++type) {
        pane.Change([&](CTickModeData& settings) { settings.m_htType = type; });
        const std::vector<ShownRow> rows = GetShownRows(pane);
        // The quotes have a line with the update time above their headings, which are therefore in
        // row 1 instead of 0.
        CHECK(Join(rows.at(type == 1)) == heads[type - 1]);
        CHECK(rows.size() > 3);
        // A row of an unknown contract would show "--", so this also checks that the contract was
        // found.
        CHECK(Join(rows.back()).find("--") == CString::npos);
    }

    CStockKey& carrier = *pane.GetStockKey();
    CBlockRows legs(carrier, BlockTable::CombinationTrades);
    legs.Update();
    const auto numberOf = [&](int row) {
        return carrier.GetTickField(TickSeries::CombinationTrades, row, Field::CombinationNumber);
    };
    CHECK(legs.GetGroupShade(0) == false);
    // Only neighbours are compared: there are just two shades, so combinations further apart may
    // share one.
    for (int row = 1; row < legs.GetCount(); ++row)
        CHECK((legs.GetGroupShade(row) == legs.GetGroupShade(row - 1)) == (numberOf(row) == numberOf(row - 1)));
}
