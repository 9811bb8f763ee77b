/*
 * Compares the sum of the bars' records with the symbol's own figure for the day, once for trades
 * summed by side and once for running totals. It then refills the last bars alone and expects the
 * same values.
 */
#include "charts/kline/bars/MinuteRecords.h"

#include "modules/records/StockKey.h"
#include "modules/records/testing/PausedMarket.h"
#include "platform/core/Calendar.h"
#include "tests/support/Testing.h"

TEST_CASE("the bars of a morning share what came in it, and give it back when they are read from their end")
{
    CPausedMarket market;
    const struct {
        const char* symbol;
        int dataType, series, field;
    } cases[] = {
        {"2330.TW", DataType::InnerOuterVolume, TickSeries::Trades, 0},
        {"TSE.TW", DataType::Orders, TickSeries::Orders, Field::BuyOrderVolume},
    };
    for (const auto& c : cases) {
        INFO(c.symbol);
        CStockKey symbol;
        REQUIRE(symbol.Setup(c.symbol));
        symbol.UpdateQuote();
        const auto source = FindMinuteSource(c.dataType, symbol.GetSymbolType());
        REQUIRE(source);
        symbol.UpdateTick(source->series);

        // The leading bar is of another day, so its record must stay blank. The rest cover the
        // whole morning, as the last one takes all entries to the end.
        TABars bars{{.Date = 20240611, .Time = 132500}};
        for (const int time : {90000, 91500, 93000, 94500})
            bars.push_back({.Date = symbol.GetTradingDate(), .Time = time});
        TABars records;
        GetNewTAMinTickData(symbol, *source, bars, 0, records);
        CHECK(records[0].Date == 0);

        double inBars = 0, expected = 0;
        for (const KBar& record : records | std::views::drop(1))
            inBars += record.Extra[0] + (c.field == 0 ? record.Extra[1] : 0);
        if (c.field != 0)
            expected = symbol.GetDoubleTickField(c.series, symbol.GetTickCurrentIndex(c.series) - 1, c.field);
        for (int index = 0; c.field == 0 && index < symbol.GetTrades().size(); ++index)
            expected += symbol.GetTrades()[index].side != TradeSide::Neither ? symbol.GetTrades()[index].volume : 0;
        CHECK(expected > 0);
        CHECK(inBars == expected);

        // Starting at place 3, in the middle of today's bars, makes the reader search for the
        // first entry instead of starting at 0.
        TABars again = records;
        again.back() = {};
        GetNewTAMinTickData(symbol, *source, bars, 3, again);
        CHECK(again.back().Extra == records.back().Extra);
    }
}
