/*
 * Checks how trades and waiting orders merge into price rows, first with a quote made by hand,
 * then with a simulated market and the pane that shows the table.
 */
#include "panes/tick/levels/PriceRows.h"
#include "modules/quotes/Directory.h"
#include "modules/quotes/Quotes.h"
#include "modules/records/StockKey.h"
#include "panes/tick/board/testing/ShownRows.h"
#include "panes/tick/quote/Book.h"
#include "tests/support/Testing.h"

TEST_CASE("an emerging stock's orders count with their odd shares")
{
    CTestMarket market;
    QuoteSnapshot snapshot = NyDGetQuote(NyDGetSymbol("7801.TE"));
    CStockKey symbol;
    REQUIRE(symbol.Setup(snapshot.attr));
    snapshot.further = std::make_shared<const FieldValues>(FieldValues{
        {Field::EmergingBidPrice1, 5000}, {Field::EmergingBidVolume1, 3}, {Field::EmergingBidShares1, 250}});
    symbol.SetQuoteData(snapshot);
    // No trades were added, so the rows come from the book alone.
    const std::vector<PriceRow> rows = CPriceRows().GetWithBook(ReadBook(symbol));
    const auto bid = std::ranges::find(rows, 5000, &PriceRow::price);
    REQUIRE(bid != rows.end());
    // The odd part is added to the lots: 3 lots and 250 of a lot's 1,000 shares make 3 + 0.25.
    CHECK(bid->waiting == doctest::Approx(3.25));
}

TEST_CASE("the price table has every price of the day and of the book, and its volumes add up")
{
    CTestMarket market;
    CTestTickPane pane("2330.TW", OnlyKind(TickKind::PriceVolumeAnalysis), {800, 1500});
    market.Do("step 300");
    const CStockKey& symbol = *pane.GetStockKey();
    CPriceRows rows;
    rows.AddNewTrades(symbol);
    double volume = 0;
    // The largest int lets the first row pass. The strict comparison below also proves that no
    // price comes twice.
    int trades = 0, levels = 0, previous = INT32_MAX;
    for (const PriceRow& row : rows.GetWithBook(ReadBook(symbol))) {
        CHECK(row.price < previous);
        previous = row.price;
        volume += row.GetVolume();
        trades += row.tradeCount;
        // The comparison is done before the addition, so a row with a waiting order counts as 1,
        // whatever its level.
        levels += row.bidLevel + row.askLevel > 0;
    }
    CHECK(volume == symbol.GetQuote().totalVolume);
    CHECK(trades == symbol.GetTrades().size());
    // Five bids and five asks at ten different prices. A price on both sides would make one row
    // and a lower count.
    CHECK(levels == 10);

    CHECK(ShowsText(pane, "買1"));
    CHECK(ShowsText(pane, "每筆均量"));
    // In a narrow pane the average per trade gives way, while the price stays.
    pane.MoveWindow(0, 0, 150, 300);
    CHECK(ShowsText(pane, "價格"));
    CHECK_FALSE(ShowsText(pane, "每筆均量"));
}
