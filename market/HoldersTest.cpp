#include "market/HistData.h"
#include "market/OptionCatalog.h"
#include "market/SalesAuth.h"
#include "modules/records/StockKey.h"
#include "modules/records/testing/PausedMarket.h"
#include "modules/utility/Frequency.h"
#include "tests/support/Testing.h"

TEST_CASE("the slots after the newest bar get the next calendar days")
{
    const VELHistData bars[] = {{20120224}, {20120227}};
    const CHistData history({.total = 4, .lead = 1, .main = 1, .extended = 9}, bars);
    std::vector<int> dates;
    for (const VELHistData& bar : history.GetBars())
        dates.push_back(bar.date);
    CHECK(dates == std::vector{20120224, 20120227, 20120228, 20120229, 20120301});
    CHECK(CHistData(history).GetBars().data() == history.GetBars().data());
    CHECK(CHistData({.total = 2, .main = 1, .extended = 1}, {}).GetBars()[1].date == 0);
}

TEST_CASE("what was traded today joins the finished days of its period, and no others")
{
    CPausedMarket market;
    CStockKey symbol;
    symbol.Setup("2330.TW");
    const auto newest = [&](int dataType, int frequency) {
        symbol.UpdateQuote();
        const TAData stale[] = {{1, {1}}};
        CHistData series(dataType, "", {.main = 1}, stale);
        CHECK(series.UpdateInstant(&symbol, frequency));
        return series.GetRecords()[0].values[0];
    };
    for (const int type : {DataType::TradedValue, DataType::InnerOuterVolume}) {
        const double weekSoFar = symbol.GetNewTAData(type, FREQ_WEEK, "", BarKey::NEWEST, 1).at(0).values[0];
        CHECK(weekSoFar > 0);
        CHECK(newest(type, FREQ_WEEK) == weekSoFar + newest(type, FREQ_DAY));
    }
    CHECK(newest(DataType::TradedValue, FREQ_DAY) == symbol.GetStockValue());
    CHECK(newest(DataType::Delta, FREQ_DAY) == 0);
    CHECK(newest(DataType::Margin, FREQ_DAY) == 1);

    market.Do("time 20240617-100000");
    const double monday = newest(DataType::TradedValue, FREQ_WEEK);
    CHECK(monday == symbol.GetStockValue());
}

TEST_CASE("sales ids are equal whatever their leading zeros")
{
    CSalesAuth sales;
    CHECK(sales.IsSalesAuthorized("anybody"));
    sales.Load({{"123", "0", "12345678"}});
    CHECK(sales.GetSalesAuthText() == "0,0000123,12345678");
    CHECK(sales.IsSalesAuthorized("0000123"));
    CHECK_FALSE(sales.IsSalesAuthorized("124"));
    sales.Load(std::nullopt);
    CHECK_FALSE(sales.IsSalesAuthorized("123"));
}

TEST_CASE("a hidden option product is found but not offered")
{
    const COptionCatalog catalog(
        TextTable{{"TF", "台灣", "指數", "台指", "TXO.TF"}, {"TF", "台灣", "指數", "週", "TX1.TF", "1"}, {"short"}});
    CHECK(catalog.FindOptionProductInfo("TX1.TF"));
    CHECK(catalog.GetOptionProductCategories().size() == 1);
    CHECK(catalog.GetOptionProductGroups("台灣").size() == 1);
    CHECK(catalog.GetOptionProducts("台灣", "指數").size() == 1);
}
