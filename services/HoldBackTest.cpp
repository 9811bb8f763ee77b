/*
 * Feeds numbered events through CHoldBack and writes down the number and symbol of those that
 * pass, so the expected texts show what got through and in which order.
 */
#include "services/HoldBack.h"

#include "app/settings/AppIni.h"
#include "modules/quotes/Quotes.h"
#include "modules/records/testing/PausedMarket.h"
#include "platform/core/ScopeExit.h"
#include "tests/support/Testing.h"

TEST_CASE("updates that are held back come once more when the line is well again, or when the user wants them")
{
    CPausedMarket market;
    CHoldBack holdBack;
    std::string passed;
    market.m_onEvent = [&](const NyDNotify& notice) {
        if (holdBack.Passes(notice) && notice.event < NyDEvent::DBSystemStatus)
            passed += fmt::format("{}{} ", notice.event, notice.symbol);
    };
    NyDAddQuote("2330.TW,HSI.HK");
    market.Do("event 5 HSI.HK");
    const ScopedValue isOn(GetAppIni().holdsBackHongKong, true);
    for (const char* values : {"3 HSI.HK", "4 HSI.HK 1", "5 HSI.HK", "6 HSI.HK", "5 2330.TW", "0 101", "0 100"})
        market.Do(fmt::format("event {}", values));
    // The first HSI.HK event came before the setting was on. After that 3, 4 with a series and 5
    // are held, 6 passes, and what waited comes back as a single 4.
    CHECK(passed == "5HSI.HK 6HSI.HK 52330.TW 0 0 4HSI.HK ");

    passed.clear();
    market.Do("event 5 HSI.HK");
    CHECK(passed.empty());
    holdBack.FlushPendingUpdates();
    market.Do("event 5 2330.TW");
    CHECK(passed == "4HSI.HK 52330.TW ");
}
