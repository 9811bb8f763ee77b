#include "modules/records/StockKey.h"
#include "panes/tick/board/ModeButtons.h"
#include "panes/tick/board/testing/ShownRows.h"
#include "panes/tick/power/TickPlotWnd.h"
#include "tests/support/Testing.h"

TEST_CASE("the axes end where five steps, or a round figure, hold the highest value")
{
    const std::array<double, 3> cases[] = {{950, 2500, 1000}, {23456, 27500, 30000}, {0, 0, 16}, {3000, 5000, 4000}};
    for (const auto& [highest, minuteEnd, dayEnd] : cases) {
        INFO(highest);
        CHECK(GetMinuteAxisEnd(highest) == minuteEnd);
        CHECK(GetDayAxisEnd(highest) == dayEnd);
    }
}

TEST_CASE("buying power ends at the day's totals, of an index with or without its warrants")
{
    CTestMarket market;
    CTestTickPane index("TSE.TW", OnlyKind(TickKind::BuyingPower));
    CStockKey& symbol = *index.GetStockKey();
    CPowerRows whole, part;
    whole.Restart(symbol, MarketPart::Whole);
    part.Restart(symbol, MarketPart::WithoutWarrants);
    market.Do("step 300");
    for (CPowerRows* rows : {&whole, &part})
        rows->Update(symbol);
    CHECK(part.Get().back().buy < whole.Get().back().buy);
    CHECK(part.Get().back().buy > whole.Get().back().buy / 2);
    CHECK(part.Get().back().traded > 0);
    CPowerRows anew;
    anew.Restart(symbol, MarketPart::Whole);
    CHECK(whole.Get() == anew.Get());

    CTestTickPane pane("2330.TW", OnlyKind(TickKind::BuyingPower));
    market.Do("step 120");
    CHECK(ShowsText(pane, "外盤張數"));
    const Quote& quote = pane.GetStockKey()->GetQuote();
    const CTickChildWnd& view = *pane.GetShownView(TickKind::BuyingPower);
    const CString text = view.FormatPointText({0, view.GetBar(0, view.GetBarCount(0) - 1)});
    CHECK(text.Contains(fmt::format("外盤張數:{}張 內盤張數:{}張", quote.outerVolume, quote.innerVolume)));
}

TEST_CASE("a day that began while the line was cut begins without the lines of the day before")
{
    CTestMarket market;
    CTestTickPane pane("TSE.TW", OnlyKind(TickKind::BuyingPower));
    const CTickChildWnd& view = *pane.GetShownView(TickKind::BuyingPower);
    REQUIRE(view.GetBarCount(0) > 0);
    for (const char* command : {"line off", "time 20240613-084600", "line on"})
        market.Do(command);
    CHECK(view.GetBarCount(0) == 0);
}

TEST_CASE("the opening orders show today last, and other symbols are told that they have none")
{
    CTestMarket market;
    CTestTickPane pane("TSE.TW", OnlyKind(TickKind::OpeningOrders));
    auto& view = *pane.GetShownView(TickKind::OpeningOrders);
    const int count = view.GetBarCount(0);
    CHECK(count == 101);
    CHECK(view.FormatBarTime({0, view.GetBar(0, count - 1)}) == "2024/06/12");
    const double withoutWarrants = view.GetBar(0, count - 1).value;
    Click(*view.GetDlgItem(CModeButtons::ID_FIRST));
    CHECK(pane.GetTickSettings().m_openBAMarket == 1);
    CHECK(view.GetBar(0, count - 1).value > withoutWarrants);

    pane.Change([](CTickModeData& settings) {
        settings.m_rotatePaneID = settings.m_selectRotatePaneID = {TickKind::OpeningOrders};
        settings.m_symbolID = "TWD.FX";
    });
    CHECK(ShowsText(pane, "本商品無開盤委買賣"));
}
