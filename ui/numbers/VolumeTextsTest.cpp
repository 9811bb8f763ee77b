#include "ui/numbers/VolumeTexts.h"

#include "modules/records/StockAttr.h"
#include "tests/support/Testing.h"

TEST_CASE("an emerging stock's shares are written as lots, with the odd ones behind the point")
{
    const auto attr = std::make_shared<BaseAttr>();
    attr->handle = 1;
    attr->type = SymbolType::EmergingStock;
    attr->tradingUnit = 1000;
    const CStockAttr symbol(attr);

    const std::pair<double, const char*> cases[] = {{0, "0"}, {7, "0.007"}, {12000, "12"}, {12340, "12.34"}};
    for (const auto& [shares, text] : cases)
        CHECK(FormatSymbolVolume(symbol, shares, 50000, 1) == CString(text));
    CHECK(GetVolumeUnitTextByValue(symbol, 50000) == "張");
}

TEST_CASE("the trades of a foreign stock are written in shares, unless its market counts hands")
{
    const auto attr = std::make_shared<BaseAttr>();
    attr->handle = 1;
    attr->type = SymbolType::ForeignStock;
    attr->tradingUnit = 100;
    for (const int exchange : {Exchange::HongKong, Exchange::Shanghai}) {
        attr->exchange = exchange;
        CHECK(GetSharesPerCountedUnit(CStockAttr(attr)) == 100);
    }
    attr->subType = 1;
    CHECK(GetSharesPerCountedUnit(CStockAttr(attr)) == 1);
}
