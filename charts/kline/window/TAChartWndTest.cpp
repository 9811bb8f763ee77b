#include "charts/kline/testing/TestKChart.h"
#include "tests/support/Testing.h"

TEST_CASE("a new chart shows candles with four averages, volume, MACD and KD")
{
    CTestMarket market;
    CTestKChart chart("2330.TW");
    market.Do("price 2330.TW 950");
    KeepPicture(chart, "kline-day");
    for (const char* text : {"台積電(2330)", "日線圖", "2024/06/12", "950.00", "SMA60", "成交量", "MACD9", "K(9,3)"}) {
        INFO(text);
        CHECK(ShowsText(chart, text));
    }
}
