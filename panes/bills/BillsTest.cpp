/*
 * Checks the filter texts and the rate chart of the bill trades. The filter test needs no window:
 * it parses texts, tries them on single trades and writes them back. The chart tests run a
 * simulated market with real panes. One works out the expected rates from the raw records,
 * independently of the code under test; the other compares a chart that saw the data arrive with
 * one opened afterwards.
 */
#include "modules/records/StockKey.h"
#include "panes/bills/BillTrades.h"
#include "panes/bills/RateChart.h"
#include "panes/tick/TickHostWnd.h"
#include "panes/tick/board/testing/ShownRows.h"
#include "panes/tick/chart/ChartDay.h"
#include "tests/support/Testing.h"

using Form = BillFilter::Form;

TEST_CASE("a filter text says which trades are wanted")
{
    // Each case pairs a text with one trade. Neighbouring cases differ in few values, such as 90
    // and 91 days around the upper limit, so that a failure points to one rule.
    const struct {
        const char* text;
        Form form;
        BillTrade trade;
        bool isWanted;
    } cases[] = {
        {"0,1,90-1,4-1,1", Form::List, {.category = 4, .tradeKind = 1, .tenorDays = 90}, true},
        {"0,1,90-1,4-1,1", Form::List, {.category = 4, .tradeKind = 1, .tenorDays = 91}, false},
        {"0,1,90-1,4-1,1", Form::List, {.category = 2, .tradeKind = 1, .tenorDays = 9}, false},
        {"0,1,90-1,4-1,1", Form::List, {.category = 1, .tradeKind = 2, .tenorDays = 9}, false},
        {"0,1,90-1-1,2,1", Form::List, {.category = 1, .tradeKind = 2, .tenorDays = 9}, true},
        {"0,1,90-1-0", Form::List, {.category = 1, .tradeKind = 2, .tenorDays = 9}, false},
        {"0,1,90-1-0", Form::List, {.category = 1, .tradeKind = 2, .tenorDays = 9, .remark = 2}, true},
        {"0,31-1,2,3,4,5-1,2", Form::Chart, {.category = 5, .tradeKind = 2, .tenorDays = 365}, true},
        {"0,31-1,2,3,4,5-1,2", Form::Chart, {.category = 5, .tradeKind = 2, .tenorDays = 30}, false},
        {"0-1-2", Form::Chart, {.category = 1, .tradeKind = 2, .tenorDays = 5}, true},
        {"0,1,10-1-2", Form::Chart, {.category = 0, .tradeKind = 2, .tenorDays = 5}, false},
    };
    for (const auto& c : cases) {
        INFO(c.text << " " << c.trade.tenorDays);
        const std::optional<BillFilter> filter = ParseBillFilter(c.text, c.form);
        REQUIRE(filter);
        CHECK(filter->Accepts(c.trade) == c.isWanted);
        // Compares filters and not texts, because writing normalizes the text: "0,1,90-1-0" comes
        // back as "10,1,90-1-1,2,0", which means the same.
        CHECK(ParseBillFilter(WriteBillFilter(*filter, c.form), c.form) == filter);
    }
    CHECK_FALSE(ParseBillFilter("1--2", Form::Chart));
    // Each text breaks a different part: a semicolon among the tenors, no category, no kind. The
    // first also lacks the other two parts, but the tenors are reported first.
    CHECK(FindFilterFault("1;30--") == 60311);
    CHECK(FindFilterFault("1,30--1") == 60309);
    CHECK(FindFilterFault("1,30-1-") == 60310);
    CHECK(FindFilterFault("1,30-1,2-1") == 0);
}

TEST_CASE("a minute's rate is the average of the trades that stand, weighted by their amounts")
{
    // Locals are destroyed in reverse order, so the pane goes before its host window, and both
    // before the market.
    CTestMarket market;
    CTestWindow host;
    CTickHostWnd pane;
    pane.Create(&host, 1, std::make_unique<CTickChartChequeRateModuleWnd>(), TickKind::Chart);
    pane.MoveWindow(host.GetClientRect());
    pane.ShowWindow(SW_SHOW);
    pane.ShowSymbol("SIRQ.TW");
    const CStockKey& bills = *pane.GetStockKey();
    CHECK(ShowsText(host, "票券成交利率分時圖"));
    market.Do("step 600");

    // Standing: a trade after all its corrections and cancellations. It has the values of its last record, but the time
    // of its first.
    struct Standing {
        int minute = 0;
        double rate = 0, volume = 0;
    };
    std::map<int, Standing> standing;
    int amendments = 0;
    for (int index = 0; index < bills.GetTickCurrentIndex(TickSeries::Trades); ++index) {
        const auto value = [&](int field) { return bills.GetTickField(TickSeries::Trades, index, field); };
        // The first record of a serial number creates an entry with minute 0, which below means
        // that no time has been set yet.
        Standing& trade = standing[value(Field::BillSerial)];
        const bool isCancelled = value(Field::BillRemark) == BillRemarkKind::Cancellation;
        amendments += value(Field::BillRemark) != BillRemarkKind::Ordinary;
        // Later records replace rate and volume but keep the first minute. A cancelled trade gets
        // volume 0 and so adds nothing to either sum.
        trade = {trade.minute ? trade.minute : value(Field::Time) / 60, 1.0 * value(Field::Last),
                 isCancelled ? 0.0 : value(Field::Volume)};
    }
    // Without some corrections or cancellations in the data, the comparison below would prove
    // nothing about them.
    REQUIRE(amendments > 2);
    std::map<int, std::pair<double, double>> minutes;
    for (const Standing& trade : standing | std::views::values) {
        // Volumes of 100 at rate 2 and 300 at rate 4 sum to 1400 and 400. The average of 3.5 is
        // then rounded down to 3.
        minutes[trade.minute].first += trade.rate * trade.volume;
        minutes[trade.minute].second += trade.volume;
    }
    std::vector<double> expected;
    for (const auto& [amount, volume] : minutes | std::views::values) {
        // A minute whose trades were all cancelled has no rate and must have no point on the
        // curve; the check also avoids dividing by zero. The map is sorted by minute, which gives
        // the rates in the order of the curve.
        if (volume > 0)
            expected.push_back(std::floor(amount / volume));
    }

    auto& chart = static_cast<CTickChartChequeRateModuleWnd&>(pane.GetView());
    const auto shownRates = [&] {
        const Curve& curve = *FindCurve(chart.GetPicture().curves, CurveName::Price);
        const auto closes = curve.points | std::views::transform(&CurvePoint::close);
        return std::vector<double>(closes.begin(), closes.end());
    };
    // The expected rates include all tenors, categories and kinds, so the chart needs the default
    // filter, which has no upper limit.
    chart.SetFilter({});
    CHECK(shownRates() == expected);
    const double reference = std::stod(bills.GetPriceString(bills.GetQuote().reference));
    for (const AxisLabel& label : chart.GetPicture().plan.areas[ChartArea::Price].labels)
        CHECK((label.color == Color::PriceUp) == (std::stod(label.text) > reference));
    // No trade in the test data has so long a tenor, so the chart must say that there are no
    // trades.
    chart.SetFilter({.leastDays = 400});
    CHECK(ShowsText(host, "尚無成交資料"));
}

TEST_CASE("a chart that has followed the trades shows what one opened now does")
{
    CTestMarket market;
    struct Chart : CTestWindow {
        Chart()
        {
            pane.Create(this, 1, std::make_unique<CTickChartChequeRateModuleWnd>(), TickKind::Chart);
            pane.MoveWindow(GetClientRect());
            pane.ShowWindow(SW_SHOW);
            pane.ShowSymbol("SIRQ.TW");
        }
        // Reads the painted texts with their colours, in the order of painting. Positions are not
        // compared.
        std::vector<std::pair<CString, COLORREF>> Read()
        {
            std::vector<std::pair<CString, COLORREF>> texts;
            for (const PaintedText& text : GetPaintedTexts(*this))
                texts.emplace_back(text.text, text.color);
            return texts;
        }
        CTickHostWnd pane;
    };
    // This chart is open before the market moves and takes in the data in 20 pieces. The second
    // one is created after the last step and reads everything at once, so a difference means that
    // updating step by step went wrong.
    Chart followed;
    for (int step = 0; step < 20; ++step)
        market.Do("step 20");
    Chart opened;
    CHECK(followed.Read() == opened.Read());
}
