/*
 * Tests the tick chart as a whole, in panes fed by a simulated market. Commands to the market make
 * time pass or trades happen, and the tests then compare the chart's curves, marks, painted texts
 * and pixels with the market's own records. Two checks recur: CountStalePixels finds errors of
 * partial repainting, and CheckAgainstMarket computes the minute curves a second time from the
 * trades. The market must be created before the panes, since they take their data from it.
 */
#include "panes/tick/chart/TickChartWnd.h"

#include "market/testing/TestMarket.h"
#include "modules/quotes/Directory.h"
#include "modules/quotes/Quotes.h"
#include "modules/records/ExchAuthUtil.h"
#include "panes/tick/TickCommands.h"
#include "panes/tick/TickHostWnd.h"
#include "panes/tick/chart/BenchmarkList.h"
#include "panes/tick/chart/IndicatorCatalog.h"
#include "panes/tick/testing/TestTickPane.h"
#include "platform/controls/CheckListBox.h"
#include "platform/dialogs/DialogIds.h"
#include "platform/windows/WindowPicture.h"
#include "tests/support/Testing.h"

namespace {

using Setup = CTestTickPane::Setup;

// A tick pane that shows nothing but the chart. Its size matters, because several tests point at
// fixed positions such as {550, 330}.
class CChartPane : public CTestTickPane {
public:
    explicit CChartPane(
        cstr symbol, const Setup& setup = [](CTickModeData&) {})
        : CTestTickPane(symbol,
                        [&](CTickModeData& settings) {
                            // OnlyKind runs first, so that a test's own setup has the last word.
                            OnlyKind(TickKind::Chart)(settings);
                            setup(settings);
                        },
                        {560, 380})
    {
    }

    CTickChartWnd& Chart() const { return static_cast<CTickChartWnd&>(*GetShownView(TickKind::Chart)); }
    const ChartPicture& Picture() const { return Chart().GetPicture(); }
    // The curve must be in the picture, as the result of FindCurve is not tested here. Where a
    // curve may be absent, call FindCurve directly, as the test that hides the volume does.
    const std::vector<CurvePoint>& Points(CurveName name) const { return FindCurve(Picture().curves, name)->points; }
    const std::vector<CurvePoint>& Prices() const { return Points(CurveName::Price); }
};

// The number of pixels that a complete repaint changes: wrong ones that were left by partial repaints.
int CountStalePixels(CWnd& window)
{
    // This picture must be taken before Invalidate, because it has to hold what the partial
    // repaints have left on the screen.
    const CBitmap grown = TakeClientPicture(window);
    window.Invalidate();
    const CBitmap fresh = TakeClientPicture(window);
    int count = 0;
    for (int y = 0; y < fresh.GetSize().cy; ++y) {
        for (int x = 0; x < fresh.GetSize().cx; ++x)
            count += fresh.GetPixel({x, y}) != grown.GetPixel({x, y});
    }
    return count;
}

// Builds the minute points from the recorded trades, independently of the chart's code, and
// expects the same curves. It also expects the day's high and low to be written on the chart. It
// needs a day that already has trades, since it reads the last price point.
void CheckAgainstMarket(const CChartPane& pane)
{
    const QuoteSnapshot day = NyDGetQuote(NyDGetSymbol(pane.GetStockKey()->GetID()));
    std::map<int, CurvePoint> minutes;
    std::map<int, double> volumes;
    // Dividing by 10000 drops the closing time and the factor 100 appends the seconds: 9001330
    // gives 900, then 90000, which is 09:00:00.
    const int open = Hms(day.attr->sessions[0] / 10000 * 100);
    for (const Trade& trade : day.trades) {
        // A place counts seconds from the open, in whole minutes: a trade 102 seconds after the
        // open belongs to place 60. The division rounds towards 0, so trades less than a minute
        // before the open fall into place 0.
        const int place = (trade.time - open) / 60 * 60;
        // try_emplace leaves an existing minute alone, so its open stays the price of its first
        // trade, while the next statement updates high, low and close.
        CurvePoint& minute = minutes.try_emplace(place, CurvePoint::Flat(place, trade.price)).first->second;
        minute = {place, minute.open, std::max<double>(minute.high, trade.price),
                  std::min<double>(minute.low, trade.price), 1.0 * trade.price};
        volumes[place] += trade.volume;
    }
    // The maps are sorted by place, so their values come in the order of the curve. The comparison
    // also fails if the numbers of points differ.
    CHECK(std::ranges::equal(pane.Prices(), minutes | std::views::values));
    CHECK(std::ranges::equal(pane.Points(CurveName::Volume), volumes | std::views::values, {}, &CurvePoint::close));
    CHECK(pane.Prices().back().close == day.quote.last);
    CHECK(ShowsText(pane.Chart(), pane.GetStockKey()->GetPriceString(day.quote.high)));
    CHECK(ShowsText(pane.Chart(), pane.GetStockKey()->GetPriceString(day.quote.low)));
}

// A missing label gives a text that no test expects, so the check fails with a readable message
// instead of reading past the end.
CString ValueOf(const std::vector<InspectorRow>& rows, cstr label)
{
    const auto found = std::ranges::find(rows, label, &InspectorRow::label);
    return found == rows.end() ? CString("no such row") : found->value;
}

}  // namespace

TEST_CASE("a day that passes a minute at a time ends as the market has recorded it")
{
    CTestMarket market("Clock = 20240612-084500\nAlwaysOpen = 0");
    CChartPane stock("2330.TW"), index("TSE.TW"), futures("FITXN*1.TF");
    CHECK(stock.Prices().empty());
    CHECK(ShowsText(stock, stock.GetStockKey()->GetFieldText(Field::Reference)));
    KeepPicture(stock, "tick-before-open");

    // 310 steps of a minute lead from 08:45 to 13:55. Each step is painted at once, otherwise the
    // changes would merge into one repaint and hide errors between them.
    for (int minute = 0; minute < 310; ++minute) {
        market.Do("step 60");
        for (CChartPane* pane : {&stock, &index, &futures})
            pane->UpdateWindow();
    }
    for (CChartPane* pane : {&stock, &index, &futures}) {
        INFO(pane->GetStockKey()->GetID());
        CHECK(pane->Prices().size() > 250);
        CHECK(CountStalePixels(pane->Chart()) == 0);
        CheckAgainstMarket(*pane);
        KeepPicture(*pane, "tick-day-" + pane->GetStockKey()->GetID());
    }
    CHECK(stock.Points(CurveName::Average).back().close == stock.GetStockKey()->GetQuote().average);

    // At 09:05 of the next day there can be at most the minutes 09:00 to 09:05, six points. More
    // would mean that yesterday's curve is still there.
    market.Do("time 20240613-090500");
    CHECK(stock.Prices().size() <= 6);
    CheckAgainstMarket(stock);
}

TEST_CASE("in every form, repainting what trades change gives the picture of a whole repaint")
{
    CTestMarket market;
    // Gives 2330.TW one relative benchmark and one of the user's own. This is saved before the
    // panes exist, so that they can find it when they load the symbol.
    CTickBenchmarkList benchmarks = CTickBenchmarkList::Load("2330.TW");
    benchmarks.relative.at(0).ticked = true;
    benchmarks.own[0] = {"2317.TW", true};
    benchmarks.Save("2330.TW");

    using Data = CTickModeData;
    const auto styled = [](TickChartStyle style) {
        // The style is captured by value, because the returned function runs when the parameter is
        // long gone.
        return [style](Data& settings) {
            settings.m_chart = style;
            settings.m_yScale = PriceRangeMode::Automatic;
            settings.m_showInd = settings.m_showMaxMinuteVol = true;
        };
    };
    const struct {
        const char* name;
        const char* symbol;
        Setup setup;
    } forms[] = {
        {"lightning", "2330.TW", styled(TickChartStyle::Lightning)},
        {"line", "TSE.TW", styled(TickChartStyle::Line)},
        {"microscope", "FITXN*1.TF", styled(TickChartStyle::Microscope)},
        {"bars", "2317.TW", styled(TickChartStyle::MinuteBars)},
        {"odd-lots", "2330.TW",
         [](Data& settings) { settings.m_oddPrice = settings.m_oddPriceDif = settings.m_showCDP = true; }},
        {"gap", "FITXN*1.TF", [](Data& settings) { settings.m_showPriceDiff = true; }},
        {"overlaid", "2412.TW",
         [](Data& settings) {
             settings.m_volume = VolumeDisplay::Overlaid;
             settings.m_lineColor = LineColoring::ByMove;
             settings.m_yLabel = PriceLabelMode::Percent;
             settings.m_yScale = PriceRangeMode::Centered;
         }},
        {"logarithmic", "2330.TW",
         [](Data& settings) {
             settings.m_volumeScale = VolumeScaling::Logarithmic;
             settings.m_yScale = PriceRangeMode::FixedPercent;
             settings.m_lineWidth = 5;
         }},
    };
    std::vector<std::unique_ptr<CChartPane>> panes;
    for (const auto& form : forms)
        panes.push_back(std::make_unique<CChartPane>(form.symbol, form.setup));
    // Steps of 13 seconds do not divide a minute, so the repaints come at changing points within a
    // minute as well as across its end. The 40 steps make 520 seconds, almost nine minutes.
    for (int step = 0; step < 40; ++step) {
        market.Do("step 13");
        for (const auto& pane : panes)
            pane->UpdateWindow();
    }
    // The pixels are checked first, then the points: curves that grew trade by trade must equal
    // those of a new pane that reads the same day in one go. The lightning style takes part in the
    // pixel check only.
    for (std::size_t index = 0; index < panes.size(); ++index) {
        INFO(std::string(forms[index].name));
        CHECK(CountStalePixels(panes[index]->Chart()) == 0);
        KeepPicture(*panes[index], CString("tick-") + forms[index].name);

        const std::span<const Curve> grown = panes[index]->Picture().curves;
        const CChartPane fresh(forms[index].symbol, forms[index].setup);
        if (fresh.GetTickSettings().m_chart != TickChartStyle::Lightning)
            CHECK(std::ranges::equal(grown, fresh.Picture().curves, {}, &Curve::points, &Curve::points));
    }
}

TEST_CASE("a trade that comes without a price moves neither the curve nor the quote")
{
    CTestMarket market;
    market.Do("habit zero-prices 3");
    for (const TickChartStyle style : {TickChartStyle::Lightning, TickChartStyle::Line, TickChartStyle::Microscope}) {
        INFO(static_cast<int>(style));
        const CChartPane pane("2330.TW", [&](CTickModeData& settings) { settings.m_chart = style; });
        // Stops the test here if there are no points, since std::ranges::min must not be called on
        // an empty range.
        REQUIRE(!pane.Prices().empty());
        // A single trade taken in with price 0 would pull the low of its point down to 0.
        CHECK(std::ranges::min(pane.Prices(), {}, &CurvePoint::low).low > 0);
    }
    market.Do("habit zero-prices 1");
    CStockKey symbol;
    REQUIRE(symbol.Setup("2330.TW"));
    symbol.LoadQuote();
    // If 0 counted as a price, the change would be -100 percent. The field has to be without a
    // value instead.
    CHECK(symbol.GetField(Field::ChangePercent) == NO_VALUE);
}

TEST_CASE("a trade repaints a narrow strip, and another symbol's trade nothing")
{
    CTestMarket market;
    CChartPane pane("2330.TW");
    // Runs a command and returns the rectangle around all areas that differ between the pictures
    // before and after it. The first picture has to be a copy, because Picture() returns a
    // reference to the one that the chart updates.
    const auto changedBy = [&](cstr command) {
        const ChartPicture before = pane.Picture();
        market.Do(command);
        CRect all;
        for (const CRect& rect : FindChangedRects(before, pane.Picture(), pane.Chart().GetClientRect()))
            all |= rect;
        return all;
    };
    CHECK(changedBy("price 2317.TW 200").IsRectEmpty());
    // The trade repeats the last price, so the price range stays the same and no change of scale
    // forces a wider repaint.
    const CRect strip = changedBy("price 2330.TW " + pane.GetStockKey()->GetFieldText(Field::Last) + " 1");
    CHECK(strip.Width() > 0);
    CHECK(strip.Width() < 20);
}

TEST_CASE("outside a tick pane a chart follows its own symbol, into the next day too")
{
    CTestMarket market;
    CTestPage page({400, 300});
    CTickHostWnd host;
    REQUIRE(host.Create(&page, 1, MakeTickView(TickKind::Chart), TickKind::Chart));
    host.MoveWindow(page.GetClientRect());
    host.ShowWindow(SW_SHOW);
    host.ShowSymbol("2330.TW");
    const ChartPicture& picture = static_cast<CTickChartWnd&>(host.GetView()).GetPicture();
    // Looks the curve up again in each call and returns a copy of its points, so no pointer into
    // the picture is kept while the market changes it.
    const auto prices = [&] { return FindCurve(picture.curves, CurveName::Price)->points; };

    market.Do("price 2330.TW 900");
    CHECK(prices().back().close == host.GetStockKey()->PriceFromDouble(900));
    host.ChangeSettings([](CTickModeData& settings) { settings.m_volume = VolumeDisplay::None; });
    // FindCurve returns null for a curve that is not drawn, which is what hiding the volume must
    // lead to.
    CHECK_FALSE(FindCurve(picture.curves, CurveName::Volume));
    market.Do("time 20240613-090500");
    CHECK(prices().size() <= 6);
    host.ShowSymbol("");
    CHECK(GetPaintedTexts(host).empty());
}

TEST_CASE("a limit-up price stays in view, and a halt is written across the chart")
{
    CTestMarket market;
    CChartPane pane("2330.TW");
    const CString limit = pane.GetStockKey()->GetFieldText(Field::LimitUp);
    market.Do("price 2330.TW " + limit);
    CHECK(ShowsText(pane, "←" + limit));
    // Coordinates grow downwards, so a smaller bottom means that the figure stands above the end
    // of the curve and does not cover it.
    CHECK(std::ranges::find(pane.Picture().marks, ChartMark::Figure, &ChartMark::kind)->rect.bottom
          < pane.Chart().ValueToY(ChartArea::Price, pane.Prices().back().close));

    market.Do("halt 2330.TW 1");
    CHECK(ShowsText(pane, "暫停交易"));
    // Each style of the page changes the look of the whole chart, halt text included, so the stale
    // pixels are counted anew for each one.
    for (int style = 0; style < 6; ++style) {
        pane.m_page.SetStyle(style);
        CHECK(CountStalePixels(pane.Chart()) == 0);
        KeepPicture(pane, fmt::format("tick-halted-{}", style));
    }
    market.Do("halt 2330.TW 0");
    CHECK_FALSE(ShowsText(pane, "暫停交易"));
}

TEST_CASE("the cross-hair finds the last trade of the minute under it and reads it out")
{
    CTestMarket market;
    CChartPane pane("2330.TW", [](CTickModeData& settings) { settings.m_showInd = true; });
    market.Do("step 5");
    // Ends the day with a trade of known price and volume, which the rows below must read out.
    market.Do("price 2330.TW 950 7");
    CTickChartWnd& chart = pane.Chart();

    const SharedSeries<Trade>& trades = pane.GetStockKey()->GetTrades();
    // Place 30 * 60 is the minute 09:30. The bar found there must still belong to that minute and
    // the next trade must not, which makes it the minute's last trade.
    const int bar = chart.XToBar(ChartArea::Price, pane.Picture().plan.places.ToX(30 * 60));
    CHECK(trades[bar].time / 60 == Hms(93000) / 60);
    CHECK(trades[bar + 1].time >= Hms(93100));

    // The point lies near the right edge, beyond the older trades, so the rows describe the latest
    // one.
    const std::vector<InspectorRow> rows = chart.BuildToolTexts(*chart.PointToLogical(ChartArea::Price, {550, 100}));
    CHECK(ValueOf(rows, "成交") == "950.00");
    CHECK(ValueOf(rows, "單量") == "7張");
    CHECK(ValueOf(rows, "均價") == pane.GetStockKey()->GetFieldText(Field::Average));
    CHECK(ValueOf(rows, "外盤張數") == std::to_string(pane.GetStockKey()->GetQuote().outerVolume) + "張");
}

TEST_CASE("without Hong Kong's live data the volume of a trade is not read out")
{
    CTestMarket market;
    CChartPane pane("00700.HK");
    const ChartPlace place = *pane.Chart().PointToLogical(ChartArea::Price, {550, 100});
    for (const bool isLive : {false, true}) {
        CExchAuthUtil::SetRealTimeExchanges(isLive ? std::vector<int>{Exchange::HongKong} : std::vector<int>());
        // Comparing with != isLive demands both directions: the volume is hidden without live data
        // and readable with it. The same place is read in both rounds, so only the permission
        // differs.
        CHECK((ValueOf(pane.Chart().BuildToolTexts(place), "單量") == "--") != isLive);
        CHECK(pane.Chart().FormatPointText(place).Contains("單量:--") != isLive);
    }
}

TEST_CASE("below the prices the cross-hair steps by minutes, and a ratio is read out with its two figures")
{
    CTestMarket market;
    CChartPane pane("2330.TW", [](CTickModeData& settings) {
        settings.m_showInd = true;
        settings.m_ind = 2;
    });
    CTickChartWnd& chart = pane.Chart();
    // In the volume area a bar is a minute and not a trade, so bar 1 is the second minute of the
    // session.
    CHECK(chart.FormatBarTime({ChartArea::Volume, chart.GetBar(ChartArea::Volume, 1)}) == "09:01:00");

    const std::vector<InspectorRow> rows =
        chart.BuildToolTexts(*chart.PointToLogical(ChartArea::Indicator, {550, 330}));
    const double outer = pane.GetStockKey()->GetQuote().outerVolume, inner = pane.GetStockKey()->GetQuote().innerVolume;
    CHECK(ValueOf(rows, "外盤張數") == Format("%.0f張", outer));
    CHECK(ValueOf(rows, "內盤張數") == Format("%.0f張", inner));
    // The ratio is the outer volume as a percentage of both together: 600 outer and 400 inner give
    // 60.00%.
    CHECK(ValueOf(rows, "內外盤成交比") == Format("%.2f%%", 100 * outer / (outer + inner)));
    // The cursor's own value comes after all figures. The test of the offered indicators counts on
    // this too when it reads the last row.
    CHECK(rows.back().label == "游標");
}

TEST_CASE("every indicator that is offered draws all its lines")
{
    CTestMarket market;
    for (const char* id : {"2330.TW", "TSE.TW", "TW50.TW", "TSE34.TW", "FITXN*1.TF", "TXO22200F4.TF"}) {
        CChartPane pane(id);
        REQUIRE(pane.GetStockKey());
        // The offered list depends on the symbol, so each symbol is tested with its own choices,
        // and the setting is changed in the same pane from one indicator to the next.
        for (const int indicator : GetOfferedIndicators(*pane.GetStockKey())) {
            INFO(std::string(id), " ", indicator);
            pane.Change([&](CTickModeData& settings) {
                settings.m_showInd = true;
                settings.m_ind = indicator;
            });
            // Curves of other areas pass at once. The extra parentheses are needed because doctest
            // cannot take an expression with || apart.
            for (const Curve& curve : pane.Picture().curves)
                CHECK((curve.area != ChartArea::Indicator || curve.points.size() > 10));
            CHECK(ShowsText(pane, GetIndicatorName(indicator)));
            CHECK(pane.Chart().BuildToolTexts(*pane.Chart().PointToLogical(ChartArea::Price, {550, 50})).back().value
                  != "N/A");
            KeepPicture(pane, fmt::format("tick-indicator-{}-{:02}", id, indicator));
        }
    }
}

TEST_CASE("the CDP levels lie around the last day's bar, and their stars tell name and price")
{
    CTestMarket market;
    CChartPane pane("2330.TW", [](CTickModeData& settings) { settings.m_showCDP = true; });
    // Works on a copy of the marks, which the chart may replace while the mouse moves later on.
    std::vector<ChartMark> stars = pane.Picture().marks;
    std::erase_if(stars, [](const ChartMark& mark) { return mark.kind != ChartMark::Star; });
    REQUIRE(stars.size() == 4);
    // The stars come from the highest level to the lowest, so their tops must increase. The first
    // lies above the reference line and the last ends below it.
    CHECK(std::ranges::is_sorted(stars, {}, [](const ChartMark& star) { return star.rect.top; }));
    CHECK(stars.front().rect.top < pane.Picture().plan.referenceY);
    CHECK(stars.back().rect.bottom > pane.Picture().plan.referenceY);

    MoveMouse(pane.Chart(), stars.front().rect.CenterPoint());
    // The tip appears only after messages have been handled, so the test pumps them until its
    // window shows the text.
    CHECK(PumpUntil([&] { return ShowsText(*TopmostShownWindow(), stars.front().tip); }));
}

TEST_CASE("a futures contract has its index laid over it at the index's own level")
{
    CTestMarket market;
    CChartPane pane("FITXN*1.TF");
    const CStaticKey index("TSE.TW");
    const double level = index.PriceToDouble(NyDGetQuote(NyDGetSymbol("TSE.TW")).quote.last);
    // The curve is in the integer units of the contract: an index level of 21850.5 and two
    // decimals give 2185050.
    const double scale = std::pow(10, pane.GetStockKey()->GetDecimalPt());
    CHECK(pane.Points(CurveName::Benchmark).back().close == doctest::Approx(level * scale));
    KeepPicture(pane, "tick-absolute");

    // The handler has to be set up before the command is sent, because SendMessage does not return
    // until the modal dialog is closed.
    WhenModal([](CWnd& dialog) {
        CHECK_FALSE(ShowsText(dialog, "自訂比較商品"));
        KeepPicture(dialog, "tick-absolute-dialog");
        dialog.GetDlgItem(26139)->SetFocus();
        PressKey(VK_UP);
        dialog.GetDlgItem(1122)->SetFocus();
        TypeText("2317");
        // Return must look up the typed code and complete it with the name, while the dialog stays
        // open for the next steps.
        PressKey(VK_RETURN);
        CHECK(dialog.GetDlgItemText(1122) == "2317 鴻海");
        dialog.SendMessage(WM_COMMAND, IDOK);
    });
    pane.SendMessage(WM_COMMAND, TickCommand::Benchmarks);
    // The chosen symbol replaces the index, so the name of the index must be gone from the chart.
    CHECK(ShowsText(pane, "鴻海"));
    CHECK_FALSE(ShowsText(pane, index.GetName()));
}

TEST_CASE("a benchmark is drawn from the symbol's own reference, and one chosen in the dialog kept with the symbol")
{
    CTestMarket market;
    CChartPane pane("2330.TW");
    WhenModal([](CWnd& dialog) {
        // The cast to a reference throws if the control is of another class, so a changed dialog
        // fails here and not with a bad call.
        dynamic_cast<CCheckListBox&>(*dialog.GetDlgItem(26089)).SetCheck(0, BST_CHECKED);
        KeepPicture(dialog, "tick-benchmark-dialog");
        dialog.SendMessage(WM_COMMAND, IDOK);
    });
    pane.SendMessage(WM_COMMAND, TickCommand::Benchmarks);

    const Quote index = NyDGetQuote(NyDGetSymbol("TSE.TW")).quote;
    // The benchmark starts at the symbol's reference and moves by the same ratio as the index:
    // with a reference of 1000, an index that goes from 20000 to 20200 is drawn at 1010. The
    // factor 1.0 keeps the product out of integer arithmetic.
    CHECK(pane.Points(CurveName::Benchmark).back().close
          == doctest::Approx(1.0 * pane.GetStockKey()->GetQuote().reference * index.last / index.reference));
    for (const auto& [curve, shownName] : {std::pair(CurveName::Benchmark, "加權指數"), {CurveName::Price, "台積電"}}) {
        const CurvePoint& last = pane.Points(curve).back();
        const ChartPlan& plan = pane.Picture().plan;
        TOOLINFO tip{};
        // Points at the end of each curve, where the tip must name the curve's symbol.
        pane.Chart().OnToolHitTest({plan.places.ToX(last.place), plan.areas[ChartArea::Price].scale.ToY(last.close)},
                                   &tip);
        CHECK(tip.lpszText.Contains(shownName));
    }
    // The quote service proposes a benchmark for a fund, and none for a share.
    for (const auto& [symbol, isCompared] :
         {std::pair("2317.TW", false), {"0050.TW", true}, {"1504.TW", false}, {"2330.TW", true}}) {
        // 2330.TW comes last, after three other symbols, to prove that its benchmark was stored
        // with it and not merely left over in the pane.
        SendSymbol(pane, symbol);
        CHECK(ShowsText(pane, "加權指數") == isCompared);
    }
}

TEST_CASE("an indicator chosen in the dialog gives way for a symbol that lacks it, and comes back")
{
    CTestMarket market;
    CChartPane pane("FITXN*1.TF");
    WhenModal([](CWnd& dialog) {
        // The box has to be ticked first: it enables the list, and its handler clears the
        // selection, so a row picked earlier would be lost.
        Click(*dialog.GetDlgItem(1216));
        CHECK(ClickText(dialog, "內外盤均口線"));
        dialog.SendMessage(WM_COMMAND, IDOK);
    });
    pane.SendMessage(WM_COMMAND, TickCommand::Indicator);
    CHECK(ShowsText(pane, "內外盤均口線"));
    // The index lacks the chosen indicator and must show one that suits it. Going back to the
    // contract then proves that this substitute did not overwrite the user's choice.
    SendSymbol(pane, "TSE.TW");
    CHECK(ShowsText(pane, "內外盤家數線"));
    SendSymbol(pane, "FITXN*1.TF");
    CHECK(ShowsText(pane, "內外盤均口線"));
}

TEST_CASE("every kind of symbol can be drawn in every range, down to no room at all")
{
    CTestMarket market;
    CChartPane pane("2330.TW", [](CTickModeData& settings) { settings.m_showInd = settings.m_showCDP = true; });
    std::vector<SharedAttr> symbols = NyDGetAllBaseAttrs();
    // Sorted by rising volume, so that in the loop below each symbol overwrites a quieter one of
    // the same type and subtype, and the busiest remains.
    std::ranges::stable_sort(symbols, {},
                             [](const SharedAttr& attr) { return NyDGetQuote(attr->handle).quote.totalVolume; });
    std::map<std::pair<int, int>, CString> busiestByKind;
    for (const SharedAttr& attr : symbols) {
        if (NyDGetQuote(attr->handle).quote.reference != NO_VALUE && attr->exchange != Exchange::UnitedStates)
            busiestByKind[{attr->type, attr->subType}] = attr->id;
    }
    for (const auto& [kind, id] : busiestByKind) {
        INFO(id);
        REQUIRE(SendSymbol(pane, id));
        // Counts down to 1 and not to 0: an unsigned mode would pass any test for >= 0 and the
        // loop would not end.
        for (UINT mode = 5; mode >= 1; --mode) {
            pane.SendMessage(WM_COMMAND, TickCommand::PriceRangeBase + mode);
            const ValueScale& scale = pane.Picture().plan.areas[ChartArea::Price].scale;
            // Holds for each mode and each kind of symbol: a range must have some height, even if
            // the symbol has hardly traded.
            CHECK(scale.low.value < scale.high.value);
            pane.UpdateWindow();
        }
        KeepPicture(pane, fmt::format("tick-kind-{}-{}", kind.first, kind.second));
    }
    // Tries nine sizes from 120 down to 0. Nothing is compared here; layout and painting merely
    // have to get through without room for their parts. The size must be signed, as the loop ends
    // at -15.
    for (int size = 120; size >= 0; size -= 15) {
        pane.Chart().MoveWindow(0, 0, size, size);
        pane.UpdateWindow();
    }
}
