#include "panes/tick/past/HistDates.h"

#include "panes/tick/board/testing/ShownRows.h"
#include "panes/tick/past/HistTickChartWnd.h"
#include "tests/support/Testing.h"

TEST_CASE("the day first shown is the last listed one before today")
{
    CHECK(CHistDates({20240607, 20240612, 20240606}, 20240612).GetDefaultDate() == 20240607);
    CHECK(CHistDates({}, 20240301).GetDefaultDate() == 20240229);
    CHECK(CHistDates({}, 20240301).GetFirstDate() == 20231001);
    CHECK(CHistDates({}, 20240301).IsDateAvailable(20240101));
}

TEST_CASE("a day picked in the calendar is drawn with its own figures, until the symbol changes")
{
    CTestMarket market;
    CTestTickPane pane("2330.TW", OnlyKind(TickKind::PastDay));
    auto& chart = static_cast<CHistTickChartWnd&>(*pane.GetShownView(TickKind::PastDay));
    auto& button = dynamic_cast<CDateTimeBtn&>(*chart.GetDlgItem(CHistTickChartWnd::ID_DATE_BUTTON));
    const auto pick = [&](int date) {
        Click(button);
        Click(button.GetCalendar(), button.GetCalendar().GetDayRect(date).CenterPoint());
    };
    CHECK(ShowsText(pane, "2024/06/11"));

    pick(20240608);  // a Saturday, on which there was no trading
    CHECK(ShowsText(pane, "此日期無資料"));

    pick(20240605);
    const std::unique_ptr<CStockKey> day = pane.GetStockKey()->GetHistDaily(20240605);
    market.Do("step 60");
    CHECK(GetValueOf(pane, "最高").text == day->GetFieldText(Field::High));
    CHECK(GetValueOf(pane, "總量").text == std::to_string(day->GetTrades().back().totalVolume));
    CHECK(FindCurve(chart.GetPicture().curves, CurveName::Price)->points.back().close == day->GetQuote().last);

    Click(button);
    PressKey(VK_ESCAPE);
    CHECK_FALSE(button.GetCalendar().IsWindowVisible());
    market.Do("time 20240613-100000");
    CHECK(ShowsText(pane, "2024/06/05"));
    pane.Change([](CTickModeData& settings) { settings.m_symbolID = "2317.TW"; });
    CHECK(ShowsText(pane, "2024/06/12"));

    const CString limit = pane.GetStockKey()->GetHistDaily(20240612)->GetFieldText(Field::LimitUp);
    CHECK(ShowsText(pane, limit));
    pane.Change([](CTickModeData& settings) { settings.m_yScale = PriceRangeMode::Automatic; });
    CHECK_FALSE(ShowsText(pane, limit));
}

TEST_CASE("a past day that takes its time is waited for, and asked for again after a cut line")
{
    CTestMarket market;
    market.Do("delay data 60000");
    CTestTickPane pane("2330.TW", OnlyKind(TickKind::PastDay));
    CHECK(ShowsText(pane, "資料讀取中"));
    market.Do("delay data 0");
    CHECK(ShowsText(pane, "2024/06/11"));

    market.Do("delay data 60000");
    pane.Change([](CTickModeData& settings) { settings.m_symbolID = "2317.TW"; });
    market.Do("line off");
    market.Do("delay data 0");
    CHECK(ShowsText(pane, "資料讀取中"));
    market.Do("line on");
    CHECK(ShowsText(pane, "2024/06/11"));
}
