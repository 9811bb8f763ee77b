// Compares what the K-line chart of the start page shows with the market's own figures.
#include "charts/kline/window/TAChartWnd.h"
#include "market/HistData.h"
#include "market/StockMgr.h"
#include "modules/lists/SymbolTableMgr.h"
#include "modules/records/testing/MinuteBars.h"
#include "panekit/framework/PaneMessages.h"
#include "panes/kline/KChartCommands.h"
#include "platform/windows/WindowPicture.h"
#include "services/Session.h"
#include "simulator/clock/TradingDays.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/ChartPane.h"
#include "tests/support/Testing.h"

#include <set>

namespace {

constexpr const char* STOCK = "2330.TW";

// Fixture of the tests below. Each member is built from the ones above it, so their order matters:
// the client needs the folder, the pane needs the client, and the rest are references into the
// pane and its chart. They end in reverse order, so the client is gone before its folder.
struct Chart {
    void Do(cstr command) const
    {
        // Shown by doctest when a check fails, so that the failure names the command.
        INFO(command);
        REQUIRE(CEmbeddedServices::Shared()->Do(command).starts_with("ok"));
        PumpMessages();
        // A line command takes effect only after a while. "line off" waits until quotes have
        // stopped and "line on" until they flow again; otherwise the next command could run in the
        // old state.
        if (command.starts_with("line"))
            REQUIRE(PumpUntil([&] { return IsQuoteDataFlowing() == (command == "line on"); }));
    }

    // How many pixels of each colour an area of the chart has.
    std::map<COLORREF, int> CountColors(int area) const
    {
        const CBitmap picture = TakeClientPicture(window);
        // One pixel is taken off each side, so that the frame of the area is not counted as
        // drawing.
        const CRect inside = window.GetAreaRect(area).Deflated(1, 1);
        std::map<COLORREF, int> counts;
        for (int y = inside.top; y < inside.bottom; ++y)
            for (int x = inside.left; x < inside.right; ++x)
                ++counts[picture.GetPixel({x, y})];
        return counts;
    }

    CFreshDataFolder folder;
    CTestClient client;
    CKChartPaneWnd& pane = ClickChartPane(client);
    CKChartModeData& settings = pane.GetKChartModeData();
    CTAChartWnd& window = static_cast<CTAChartWnd&>(pane.GetChartWnd());
    const CKBarSeries& bars = window.GetModel().GetBars();
};

// Returns the first option found under TXO that has a last trading date, or an empty string if
// there is none.
CString FindCallInTheMoney()
{
    for (const SharedAttr& option : GetStockMgr()->GetSymbolTableMgr().Search({"TXO"}))
        if (option->type == SymbolType::Option && option->lastTradingDate != 0)
            return option->id;
    return {};
}

CString FindSymbolOfKind(int id)
{
    const auto isOneOf = [id](std::initializer_list<int> ids) { return std::ranges::count(ids, id) > 0; };
    const int category = FindIndicatorCategory(id).value_or(IndicatorCategory::Technical);
    // The order of the tests matters, because the next one takes every derivatives indicator that
    // is left. A derivatives id of 215 or more gets the future here, while one below 215, other
    // than 214, goes on to the option.
    if (isOneOf({31, 32, 214}) || (category == IndicatorCategory::Derivatives && id >= 215))
        return "FITXN*1.TF";
    if (id == 33 || category == IndicatorCategory::Derivatives)
        return FindCallInTheMoney();
    if (category == IndicatorCategory::Warrants)
        return "030001.TW";
    // An id without a category counts as technical, so it gets the index only if it is listed
    // here, and the stock otherwise.
    if (category == IndicatorCategory::Market || isOneOf({10, 11, 17, 18, 19, 20, 22, 23, 24, 25, 26, 27, 54, 2008}))
        return "TSE.TW";
    return STOCK;
}

// Searches the menu's command range, both ends included. Finding nothing is a normal result: the
// caller then puts the indicator into the layout itself.
std::optional<UINT> FindMenuCommand(int id)
{
    for (UINT command = KChartCommand::FirstIndicator; command <= KChartCommand::LastIndicator; ++command)
        if (GetIndicatorOfCommand(command) == id)
            return command;
    return std::nullopt;
}

// Returns today's bars as the market itself has added them up. The chart makes its bars from the trades, and both must
// agree.
std::vector<VELHistData> GetTodaysBars(CStockKey& symbol, int frequency)
{
    const Quote& quote = symbol.GetQuote();
    const int today = quote.tradingDate;
    std::vector<VELHistData> bars;
    if (frequency == FREQ_TICK) {
        for (const Trade& trade : symbol.GetTrades()) {
            const int time = ToHhmmss(trade.time), price = trade.price;
            // Trades of the same second are told apart by a running number: three trades at
            // 09:00:05 get 0, 1 and 2, and the first trade at 09:00:06 begins at 0 again.
            const int sequence = !bars.empty() && bars.back().time == time ? bars.back().sequence + 1 : 0;
            bars.push_back({today, today, time, sequence, price, price, price, price, 1.0 * trade.volume});
        }
    } else if (CFrequencyUtility::IsMin(frequency)) {
        // The minute series has to be brought up to date before the minutes are added up into bars
        // of this frequency.
        symbol.UpdateTick(TickSeries::ChartMinutes);
        for (const VELMinTick& m : AddUpMinutes(symbol, frequency))
            bars.push_back({today, today, ToHhmmss(m.seconds), 0, m.open, m.high, m.low, m.close, 1.0 * m.volume});
    } else if (quote.HasTraded()) {
        // Day and longer frequencies get one bar for the whole day, with time 0. Before the first
        // trade there is none, and the result stays empty.
        bars.push_back({today, today, 0, 0, quote.open, quote.high, quote.low, quote.last, 1.0 * quote.totalVolume});
    }
    return bars;
}

std::vector<VELHistData> GetMarketsBars(int frequency)
{
    CStockKey symbol;
    symbol.Setup(STOCK);
    symbol.UpdateQuote();
    const SharedSeries<VELHistData> history = symbol.GetHistData(frequency);
    std::vector<VELHistData> bars(history.begin(), history.end());
    for (VELHistData bar : GetTodaysBars(symbol, frequency)) {
        // History may end with a bar of the same week or month as today, and today then has to go
        // into that bar. This reads the last bar, so history must not be empty once today has one.
        if (const VELHistData begun = bars.back();
            CFrequencyUtility::IsDayOrLonger(frequency)
            && PeriodOf(begun.date, frequency) == PeriodOf(bar.date, frequency)) {
            // Open comes from the older bar and close from today. A begun week of 100/105/98 with
            // volume 30 and a day with high 103, low 97, close 101 and volume 10 give
            // 100/105/97/101 and volume 40.
            bar.open = begun.open;
            bar.high = std::max(bar.high, begun.high);
            bar.low = std::min(bar.low, begun.low);
            bar.volume += begun.volume;
            bars.pop_back();
        }
        bars.push_back(bar);
    }
    return bars;
}

// Returns the bars of a chart. The last one is left out while it has no trade yet.
std::vector<VELHistData> GetTradedBars(const CKBarSeries& series)
{
    std::vector<VELHistData> bars;
    for (int bar = 0; bar < series.GetCount(); ++bar)
        bars.push_back(series[bar]);
    // The market's list has no bar for a day without trades, so an empty last bar would make the
    // two lists differ. The series must have at least one bar.
    if (bars.back().volume == 0)
        bars.pop_back();
    return bars;
}

}  // namespace

TEST_CASE_FIXTURE(Chart, "every indicator draws something on a symbol of its kind")
{
    constexpr int FEWEST_PIXELS = 40;

    // What is switched off here would add colours of its own to the picture, and they would be
    // mistaken for the indicator or hide it.
    settings.m_showGrid = settings.m_showAllTAIndexTitle = settings.m_showMABackMark = false;
    KChartLayout& layout = settings.GetLayout(FREQ_DAY);
    layout.main.bMA = {};
    layout.subs[1].SubChart = layout.subs[2].SubChart = false;
    settings.m_focusIndex = 1;
    SendSymbol(pane, STOCK);
    window.OnSettingsChanged();
    // An overlay shares its area with the bars, so only pixels in colours that are missing from
    // this picture count as drawn by it.
    const std::map<COLORREF, int> ofBareBars = CountColors(0);
    const CColorSet& colors = window.GetModel().GetColorSet();
    const std::set ofEmptyArea{colors.GetColor(Color::BG), colors.GetColor(Color::ChartBG),
                               colors.GetColor(Color::ChartGrid)};

    for (const int id : GetIndicatorIds()) {
        INFO(id);
        SendSymbol(pane, FindSymbolOfKind(id));
        REQUIRE(pane.GetStockKey()->GetID() == FindSymbolOfKind(id));
        int drawn = 0;
        if (FindTASpec(id)->IsOverlay()) {
            // Overlay commands follow the order of the ids: the id FirstAverage has the command
            // FirstOverlay, the next id the next command.
            const UINT toggle = KChartCommand::FirstOverlay + id - IndicatorId::FirstAverage;
            client.Command(toggle);
            for (const auto& [color, count] : CountColors(0))
                drawn += ofBareBars.contains(color) ? 0 : count;
            // Takes the overlay off again, so that the next one is counted alone.
            client.Command(toggle);
        } else {
            if (const std::optional<UINT> command = FindMenuCommand(id)) {
                client.Command(*command);
            } else {  // indicators without a menu command exist only on pages that were saved with them
                layout.subs[0].SetIndicatorID(id);
                settings.ApplyFreqDefaults(FREQ_DAY, layout.subs[0]);
                window.OnSettingsChanged();
            }
            // Without this, the pixels of an indicator left from the round before could pass for
            // this one.
            REQUIRE(window.GetModel().GetSubChart(1)->GetId() == id);
            for (const auto& [color, count] : CountColors(1))
                drawn += ofEmptyArea.contains(color) ? 0 : count;
        }
        CHECK(drawn >= FEWEST_PIXELS);
    }
}

TEST_CASE_FIXTURE(Chart, "in every frequency a lost line, a day change and missed days leave no gap and no double bar")
{
    SendSymbol(pane, STOCK);
    int date = pane.GetStockKey()->GetTradingDate();
    // Each call moves the shared date on by one trading day. The time is padded to six digits, so
    // 85959 is sent as 085959.
    const auto nextDayAt = [&](int time) {
        date = NextTradingDay(date);
        return fmt::format("time {}-{:06}", date, time);
    };
    for (const auto& row : CFrequencyUtility::ALL) {
        const int frequency = row.code;
        client.Command(CFrequencyUtility::SwitchKChartPopupID(row.code));
        REQUIRE(bars.GetFrequency() == frequency);

        // The commands are built before the body runs, so `date` is already the day that the
        // newest bar must have.
        const auto check = [&](cstr when, std::initializer_list<CString> commands) {
            INFO(when.c_str(), ", frequency ", int{row.code});
            for (cstr command : commands)
                Do(command);
            const std::vector<VELHistData> shown = GetTradedBars(bars), wanted = GetMarketsBars(frequency);
            CHECK(shown.size() == wanted.size());
            // The inner parentheses make this a plain bool, so doctest does not have to print the
            // bars.
            CHECK((shown == wanted));
            CHECK(shown.back().date == date);
            CHECK(window.GetModel().GetView().ShowsNewestBar());
        };
        // The 70 steps pass while the chart receives nothing, so it must fetch those bars itself
        // once the line is back.
        check("lost line", {"step 3", "line off", "step 70", "line on", "step 3"});
        check("day change", {nextDayAt(85959), "step 15"});
        // The text is dropped and only the date moves on. The next call then lands two trading
        // days after the last one shown, with a whole day missed between them.
        nextDayAt(0);
        check("missed days", {"line off", nextDayAt(90130), "line on", "step 3"});
    }
}
