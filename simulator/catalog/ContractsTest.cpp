#include "simulator/catalog/Listing.h"
#include "tests/support/Testing.h"

TEST_CASE("the trade code of a listed contract tells its last trading day")
{
    // Days on which the code could be read wrongly: a last trading day, the day after it, the end of a month and of a
    // decade.
    for (const int date : {20250319, 20250320, 20250131, 20291228}) {
        for (const Listing& contract : ListContracts(date, 22000)) {
            const BaseAttr& attr = contract.attr;
            if (attr.subType != SubType::Spread)
                CHECK_MESSAGE(ExpiryOfContract(attr.tradeCode, date) == attr.lastTradingDate, attr.tradeCode);
        }
    }
}

TEST_CASE("a contract closes with the stocks on its last day, like the figures that count the hours to it")
{
    int lastDays = 0;
    for (const Listing& contract : ListContracts(20250319, 22000)) {
        if (contract.profile.sourceId == MARKET_INDEX_ID)
            continue;
        const bool isLastDay = contract.attr.lastTradingDate == 20250319;
        CHECK_MESSAGE(contract.attr.sessions[0] == (isLastDay ? 8451330 : 8451345), contract.attr.id);
        lastDays += isLastDay;
    }
    CHECK(lastDays > 80);
}
