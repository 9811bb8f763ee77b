/*
 * Checks the period dates, the stored font names, the returns and the pane as a whole. The first
 * three tests work on plain objects with made-up values. The last one creates a real pane in a
 * test page, controls it with commands and keys, and feeds it a price through the test market.
 */
#include "app/commands/PaneCommands.h"
#include "market/testing/TestMarket.h"
#include "modules/utility/Frequency.h"
#include "modules/xml/XmlDoc.h"
#include "panekit/framework/testing/TestPage.h"
#include "panes/effect/EffectPaneWnd.h"
#include "tests/support/Testing.h"
#include "ui/style/ColorSet.h"

namespace {

// Day 0 of the month, so that JUNE + 7 is 20240607.
constexpr int JUNE = 20240600;

// Bars for a test. `closes` maps days of the month to closes.
CKBarSeries BarsOf(const std::map<int, int>& closes, int frequency = FREQ_DAY)
{
    std::vector<VELHistData> history;
    for (const auto& [day, close] : closes)
        history.push_back({.date = JUNE + day, .close = close});
    CKBarSeries bars(frequency, {});
    bars.SetHistory(SharedSeries(std::move(history)));
    return bars;
}

}  // namespace

TEST_CASE("a preset period counts back from today")
{
    // The first and last rows check the end of the month: a month before 31 March 2024 is 29
    // February, and a year before 29 February 2024 is 28 February 2023.
    const struct {
        int type, today, start;
    } cases[] = {{0, 20240331, 20240229},
                 {0, 20240115, 20231215},
                 {3, 20240531, 20231130},
                 {4, 20240709, 20240101},
                 {5, 20240229, 20230228}};
    for (const auto& row : cases) {
        CEffectModeData settings;
        settings.m_rangeType = row.type;
        CHECK(settings.GetPeriod(row.today) == DateRange{row.start, row.today});
    }
}

TEST_CASE("a page names the faces in this type's own words")
{
    CEffectModeData settings;
    settings.m_font.SetTextFace("One");
    settings.m_font.SetDigitFace("Two");
    CXmlDoc document("Mode");
    const auto set = CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Write);
    settings.Save(*set, 1);
    CHECK(set->GetText("WordFont") == "One");
    CHECK(set->GetText("DigitalFont") == "Two");
}

TEST_CASE("performance is measured from the last close at the period's start, and carried over days without trades")
{
    const CKBarSeries bars = BarsOf({{6, 50}, {7, 100}, {11, 110}, {13, 80}, {14, 200}});
    // The 9th has no bar, so the close of 100 on the 7th counts as 0 %. The 12th has none either
    // and keeps the 110 of the 11th, which is 10 %. The 80 on the 13th gives -20 %.
    const CEffectSeries fromHoliday(bars, {JUNE + 9, JUNE + 13});
    CHECK(fromHoliday.GetPercentAt(JUNE + 6) == std::nullopt);
    CHECK(fromHoliday.GetPercentAt(JUNE + 7) == 0);
    CHECK(fromHoliday.GetPercentAt(JUNE + 12) == 10);
    CHECK(fromHoliday.GetPercentAt(JUNE + 13) == -20);
    CHECK(fromHoliday.GetPercentAt(JUNE + 14) == std::nullopt);
    // A daily period that starts on a day with a bar is measured from that bar: from 80 to 200 is
    // 150 %.
    CHECK(CEffectSeries(bars, {JUNE + 13, JUNE + 30}).GetPercentAt(JUNE + 14) == 150);
    CHECK(CEffectSeries(bars, {JUNE + 15, JUNE + 30}).GetBars().empty());
    // The weekly bar of the 14th is measured from the bar before it, and the 12th lies in the same
    // week, hence 20 %.
    CHECK(CEffectSeries(BarsOf({{7, 100}, {14, 120}}, FREQ_WEEK), {JUNE + 14, JUNE + 14}).GetPercentAt(JUNE + 12)
          == 20);

    const CEffectSeries other(BarsOf({{12, 1}, {13, 1}}), {JUNE + 9, JUNE + 13});
    // The 12th comes from the second series alone; the days that both have appear once.
    CHECK(BuildDateAxis({&fromHoliday, &other}, FREQ_DAY) == std::vector{JUNE + 7, JUNE + 11, JUNE + 12, JUNE + 13});
}

TEST_CASE("the pane shows its symbols live, at the frequency and period chosen")
{
    CTestMarket market;
    LoadColorSets();
    CTestPage page{{1100, 500}};
    const auto tab = std::make_shared<CPaneData>();
    tab->SetMode(PaneMode::Effect);
    CEffectPaneWnd pane;
    REQUIRE(pane.Create(&page, page.GetClientRect(), tab));
    pane.ShowWindow(SW_SHOW);
    pane.InitialUpdate();
    SendSymbol(pane, "2330.TW");
    pane.AddCompareSymbol("TSE.TW");
    // The answer must be prepared before the command is sent, because SendMessage returns only
    // after the dialog has closed.
    const auto answer = [](cstr id) { WhenModal([=](CWnd&) { TypeText(id), PressKey(VK_RETURN); }); };
    answer("2317");
    pane.SendMessage(WM_COMMAND, PaneCommand::AddToListByKey);

    CEffectCompareWnd& chart = pane.GetChartWnd();
    const int days = chart.GetBarCount(0);
    CHECK(days > 200);
    market.Do("price 2330.TW 940 1");
    const std::vector rows = chart.BuildToolTexts({0, chart.GetBar(0, days - 1)});
    REQUIRE(rows.size() == 13);
    CHECK(rows[2].value == "940.00");
    KeepPicture(page, "performance");

    // A year touches 13 calendar months, and the bar before them makes 14. One month touches two,
    // which gives 3 bars in the same way.
    pane.SendMessage(WM_COMMAND, EffectCommand::FirstFrequency + 2);
    CHECK(chart.GetBarCount(0) == 14);
    pane.SendMessage(WM_COMMAND, EffectCommand::FirstPeriod);
    CHECK(chart.GetBarCount(0) == 3);

    // 2317.TW is already compared, so making it the main symbol empties its position. Deleting
    // TSE.TW then leaves only the main symbol's curve.
    SendSymbol(pane, "2317.TW");
    answer("TSE.TW");
    pane.SetFocus();
    PressKey(VK_DELETE);
    CHECK(chart.GetCurves().size() == 1);
    page.UpdateWindow();
}
