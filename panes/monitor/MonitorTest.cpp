/*
 * Tests the monitor pane from its parts up to a whole page. The first cases give the trade buffer,
 * the alert rows and the settings hand-made input and compare much of the result as one text, so
 * that order and content are checked together. The later ones sort alerts and make cells with a
 * CTestMarket in place, because quote cells need the attributes of their symbols. The last two
 * create real windows and look for the text that they show.
 */
#include "market/testing/TestMarket.h"
#include "modules/alerts/AlertData.h"
#include "panekit/framework/testing/TestPage.h"
#include "panes/monitor/DUZPaneWnd.h"
#include "panes/monitor/MonitorFields.h"
#include "panes/monitor/alerts/AlertCell.h"
#include "panes/monitor/alerts/AlertGrid.h"
#include "platform/testing/WindowTesting.h"
#include "ui/style/ColorSet.h"

#include <doctest/doctest.h>
#include <pugixml.hpp>

namespace {

MatchRecord MatchOf(int number)
{
    return {.attr = std::make_shared<BaseAttr>(), .trade = {.price = number}};
}

// The prices in the slots as a text, with a dot for each empty slot.
CString Show(const CMatchGridShowBuffer& buffer)
{
    CString text;
    for (int slot = 0; slot < buffer.GetSlotCount(); ++slot) {
        const MatchRecord* match = buffer.GetMatch(slot);
        // Prices below 10 take one character, so a place in the text is also the number of the
        // slot.
        text += match ? std::to_string(match->trade.price) : ".";
    }
    return text;
}

// Without further arguments the alert has no name and no price; the sorting test uses NO_DOUBLE as
// the missing price.
SharedAlert AlertOf(cstr symbol, AlertDirection direction, cstr name = "", double price = NO_DOUBLE)
{
    return std::make_shared<KeloSymbolAlertCenterDataItem>(
        KeloSymbolAlertCenterDataItem{.symbol = symbol, .sensorName = name, .direction = direction, .price = price});
}

CString SymbolsOf(const std::vector<SharedAlert>& rows)
{
    CString text;
    // A space ends each row, so the expected texts end with one too.
    for (const SharedAlert& alert : rows)
        text += alert->symbol + alert->sensorName + " ";
    return text;
}

DUZModeData LoadSettings(cstr xml)
{
    // The document is gone when the function returns, so tests can rely only on what the settings
    // hold themselves. The attributes are read from the first child, so the text must begin with
    // the element that has them.
    pugi::xml_document document;
    document.load_string(xml.c_str());
    DUZModeData settings;
    settings.Load(*CXmlAttrSet::Create(document.first_child(), CXmlAttrSet::Access::Read), PAGE_VERSION);
    return settings;
}

}  // namespace

TEST_CASE("trades fill the slots in turn, with a blank one behind the newest, and outlast a change of the room")
{
    CMatchGridShowBuffer buffer;
    buffer.SetSlots(5, true);
    const auto add = [&](int first, int last) {
        for (int number = first; number <= last; ++number)
            buffer.Add(MatchOf(number));
    };
    CHECK(Show(buffer) == ".....");
    add(1, 4);
    CHECK(Show(buffer) == "1234.");
    // Trade 5 takes the last slot, 6 and 7 go on at slots 0 and 1, and the blank moves to slot 2,
    // where trade 3 was.
    add(5, 7);
    CHECK(Show(buffer) == "67.45");
    CHECK(buffer.GetNewestSlot() == 1);
    // More slots bring back trades 1 to 3, so the buffer has to keep more than it shows.
    buffer.SetSlots(9, true);
    CHECK(Show(buffer) == "1234567..");
    // Without the blank, three slots hold the newest three trades, and trade 8 then replaces 5,
    // the oldest.
    buffer.SetSlots(3, false);
    CHECK(Show(buffer) == "567");
    add(8, 8);
    CHECK(Show(buffer) == "867");
    // A trade that arrives while there are no slots must still be kept. Four slots with a blank
    // have room for three trades; Contains leaves open where the blank is.
    buffer.SetSlots(0, false);
    add(9, 9);
    buffer.SetSlots(4, true);
    CHECK(Show(buffer).Contains("789"));
}

TEST_CASE("each alert is listed once, by time or as its symbol's latest, and only what the user asked for")
{
    using enum AlertDirection;
    // The day runs from the oldest alert to the newest, while rows by time start with the newest.
    // By symbol, 2330.TW has three alerts but one row, and stands behind 2317.TW although its
    // latest alert is newer.
    std::vector<SharedAlert> day{AlertOf("2330.TW", Long, "high"), AlertOf("2317.TW", Short, "low"),
                                 AlertOf("2330.TW", Short, "low"), AlertOf("2330.TW", Long, "volume")};
    // Case and full-width digits make no difference to the search text. With one row for each
    // symbol, a search for "high" still finds 2330.TW, whose row shows its latest alert, "volume".
    struct {
        const char* when;
        AlertChoice choice;
        const char* rows;
    } cases[] = {
        {"by time", {}, "2330.TWvolume 2330.TWlow 2317.TWlow 2330.TWhigh "},
        {"by symbol", {.bySymbol = true}, "2317.TWlow 2330.TWvolume "},
        {"short", {.tab = Short}, "2330.TWlow 2317.TWlow "},
        {"part of a code", {.text = "31"}, "2317.TWlow "},
        {"a whole ID", {.text = "2317.tw"}, "2317.TWlow "},
        {"wide digits", {.text = "３１"}, "2317.TWlow "},
        {"part of a name", {.textIn = AlertChoice::TextIn::AlertName, .text = "HIG"}, "2330.TWhigh "},
        {"a name that a symbol once had",
         {.textIn = AlertChoice::TextIn::AlertName, .text = "high", .bySymbol = true},
         "2330.TWvolume "},
        {"a list", {.symbols = std::set<CString, LessNoCase>{"2317.TW"}}, "2317.TWlow "},
    };
    for (auto& c : cases) {
        INFO(c.when);
        c.choice.sources = {AlertSource::StrategyCenter};
        CAlertRows rows;
        rows.Choose(c.choice);
        // The history grows from 1 to 3 to 4 alerts and is then passed again unchanged, so an
        // alert that was added twice would show up in the text.
        for (const std::size_t known : {std::size_t{1}, std::size_t{3}, day.size(), day.size()})
            rows.Update(std::span(day).first(known));
        CHECK(SymbolsOf(rows.GetRows()) == c.rows);
    }

    CAlertRows rows;
    rows.Choose({.sources = {AlertSource::General}});
    CHECK_FALSE(rows.Update(day));
    rows.Choose({.sources = {AlertSource::StrategyCenter}});
    rows.Update(day);
    CHECK(rows.Update(std::span(day).last(1)));  // the history begins with another alert, so a new day has begun
    CHECK(SymbolsOf(rows.GetRows()) == "2330.TWvolume ");
    const std::vector<SharedAlert> next{AlertOf("1101.TW", Long), AlertOf("2412.TW", Long)};
    CHECK(rows.Update(next));  // more alerts than before, but the first one is another: again a new day
    CHECK(SymbolsOf(rows.GetRows()) == "2412.TW 1101.TW ");
}

TEST_CASE("settings of older pages are mended")
{
    // For the matches, -2, 99 and x are dropped from the list, and 0 and 1 are put in front. The
    // alerts keep -2, and the 0 at the end of their list is not entered a second time.
    const DUZModeData old = LoadSettings(R"(<Mode UIType="0" Type="3" Column="9" MarqueeData="6" TriggerSource=","
        CheckField="3|-2|6|99|x" AlertCheckField="3|-2|6|0"/>)");
    CHECK(old.m_matchForm == DUZModeData::Ticker);
    CHECK(old.m_gridCount == 5);
    CHECK(old.m_speed == CMarquee::Slow);
    CHECK(old.m_triggerSources == std::vector{0, 1});
    CHECK(old.GetColumns(DUZModeData::Matches) == std::vector{0, 1, 3, 6});
    CHECK(old.GetColumns(DUZModeData::Alerts) == std::vector{0, 1, 3, -2, 6});

    // Without a CheckField the match columns come from SelectField, again with 0 and 1 in front
    // and without -2. The alerts have no list here and get 20 columns.
    const DUZModeData bare = LoadSettings("<Mode SelectField='3|-2|4'/>");
    CHECK(bare.GetColumns(DUZModeData::Matches) == std::vector{0, 1, 3, 4});
    CHECK(bare.GetColumns(DUZModeData::Alerts).size() == 20);
}

TEST_CASE("alerts without a price come last in both orders")
{
    const CTestMarket market;
    using enum AlertDirection;
    // 2317.TW has no price. Turning the order round swaps the other two, with 950 and 1200, and
    // leaves 2317.TW at the end.
    const std::vector<SharedAlert> day{AlertOf("2317.TW", Any), AlertOf("2330.TW", Any, "", 950),
                                       AlertOf("2454.TW", Any, "", 1200)};
    std::vector<SharedAlert> rows = day;
    SortAlerts(rows, Field::Last, Any, AlertSortOrder::Descending);
    CHECK(SymbolsOf(rows) == "2454.TW 2330.TW 2317.TW ");
    SortAlerts(rows, Field::Last, Any, AlertSortOrder::Ascending);
    CHECK(SymbolsOf(rows) == "2330.TW 2454.TW 2317.TW ");
}

TEST_CASE("an alert names an order at the market, and its volumes are short")
{
    const CTestMarket market;
    KeloSymbolAlertCenterDataItem alert = *AlertOf("2330.TW", AlertDirection::Any, "", 950);
    // MARKET_PRICE is a marker, so it must pass the conversion of prices unchanged to become a
    // text instead of a number.
    alert.bid = MARKET_PRICE;
    alert.totalVolume = 12345;
    const auto textOf = [&](int field) { return MakeAlertCell(alert, field, AlertDirection::Any, {}, {}).text; };
    CHECK(textOf(Field::Bid) == "市價");
    CHECK(textOf(Field::TotalVolume) == "12.3K");
}

TEST_CASE("the tip of a head names its column, and how the alerts are sorted by it")
{
    struct Host : CTestWindow, IColorSetHost {
        CColorSet* GetColorSet() override { return &m_colors; }
        CColorSet m_colors;
    };
    const CTestMarket market;
    // The grid is declared after its host and is therefore destroyed before it.
    Host host;
    CAlertGrid grid;
    REQUIRE(grid.Create(&host, host.GetClientRect(), 1));
    grid.SetFields({Field::Name, Field::Last});
    grid.SetSortMark(1, CQuoteDraw::SortOrder::Descending);
    MoveMouse(grid, grid.GetColumn(1).rect.CenterPoint());
    // The tip is a window of its own that comes up while messages are handled, so the test pumps
    // them until the text is shown.
    CHECK(PumpUntil([] { return ShowsText(*TopmostShownWindow(), "成交 遞減排序"); }));
}

TEST_CASE("the title line of the alerts goes at once, and comes back")
{
    constexpr UINT showTitle = 7502;
    const CTestMarket market;
    CTestPage page;
    CPaneWnd& pane = *page.AddPane({PaneMode::Monitor}).GetActivePaneWnd();
    // The text is the caption of a button in the title line. It must be there at first, because
    // the command switches the title over: run twice, it ends where it began.
    REQUIRE(ShowsText(pane, "依時間"));
    page.Run(showTitle);
    CHECK(!ShowsText(pane, "依時間"));
    page.Run(showTitle);
    CHECK(ShowsText(pane, "依時間"));
}
