/*
 * Tests what indicators paint and what their legends say. Pictures come from CSheet, which paints
 * many charts into one window, and the painted texts are then matched to a chart by the cell they
 * lie in. The legend cases need no window: they build a chart, set its parameters or bars, and
 * compare the labels, values and marks of its rows. DrawsSeries compares pixels instead, and it
 * empties the chart that it is given.
 */
#include "platform/drawing/DC.h"
#include "platform/testing/WindowTesting.h"
#include "platform/windows/WindowDC.h"
#include "tests/indicators/TestChart.h"
#include "tests/support/Testing.h"

#include <deque>
#include <set>

namespace {

constexpr CSize CELL{632, 108};

// CSheet: a window with many charts, three in a row.
class CSheet : public CTestWindow {
public:
    static constexpr int COLUMNS = 3;

    // The window is just large enough for the last cell: 33 charts end in row 10, so the height is
    // 11 * 108 = 1188.
    explicit CSheet(const std::vector<CTAIndexArgument>& arguments)
        : CTestWindow({COLUMNS * CELL.cx, GetCell(static_cast<int>(arguments.size()) - 1).bottom})
    {
        for (const CTAIndexArgument& argument : arguments)
            m_charts.emplace_back(argument);
    }

    // Cells fill from left to right, then down: index 4 is column 1, row 1, at (632, 108).
    // Painting and checking both use this, so a text is looked for where its chart was painted.
    static CRect GetCell(int index) { return {CPoint(index % COLUMNS * CELL.cx, index / COLUMNS * CELL.cy), CELL}; }

    // A deque builds each chart in place and never moves it when more are added.
    std::deque<CTestChart> m_charts;

private:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override
    {
        if (message != WM_PAINT)
            return CTestWindow::WindowProc(message, wParam, lParam);
        CPaintDC dc(this);
        for (int index = 0; CTestChart & chart : m_charts)
            chart.Paint(dc, GetCell(index++));
        return 0;
    }
};

// A text belongs to the rectangle that holds its centre, so one that sticks out a little is still
// found. The result keeps the order of painting.
CString TextsIn(const std::vector<PaintedText>& texts, const CRect& rect)
{
    std::vector<CString> inside;
    for (const PaintedText& text : texts)
        if (rect.PtInRect(text.rect.CenterPoint()))
            inside.push_back(text.text);
    return Join(inside, "|");
}

// True when the indicator draws something below its title: the picture changes once its values are gone.
bool DrawsSeries(CTestChart& chart)
{
    CBitmapDC with(CELL), without(CELL);
    chart.Paint(with, {CPoint(), CELL});
    // Calculating with no bars removes the values for good, so callers must do their other checks
    // on the chart before this.
    chart.Indicator().Calculate(chart.Key(), {}, 0);
    chart.Paint(without, {CPoint(), CELL});

    const CRect area = CTestChart::GetArea({CPoint(), CELL});
    // Background and grid pixels don't count: where a series covered them before, they may differ
    // between the pictures without being part of it.
    const COLORREF plain[] = {chart.GetChartColor(Color::ChartBG), chart.GetChartColor(Color::ChartGrid)};
    // Starts at the bottom and stops above y = 20, which leaves out the title line.
    for (int y = area.bottom - 2; y > 20; --y)
        for (int x = area.left + 1; x < area.right; ++x)
            if (const COLORREF color = with.GetPixel({x, y});
                std::ranges::count(plain, color) == 0 && color != without.GetPixel({x, y}))
                return true;
    return false;
}

CString Labels(const CTestChart& chart)
{
    std::vector<CString> labels;
    for (const InspectorRow& row : chart.GetLegend())
        labels.push_back(row.label);
    return Join(labels, "|");
}

}  // namespace

TEST_CASE_FIXTURE(CStoppedMarket, "every indicator draws its series, its title and its axis")
{
    // Eleven full rows of three; the last sheet takes what is left.
    constexpr std::size_t PER_SHEET = 33;
    const std::vector<int> ids = GetIndicatorIds();
    for (std::size_t first = 0; first < ids.size(); first += PER_SHEET) {
        std::vector<CTAIndexArgument> arguments;
        for (std::size_t i = first; i < std::min(first + PER_SHEET, ids.size()); ++i)
            arguments.push_back(GetUsualArgument(ids[i]));
        CSheet sheet(arguments);
        // The texts must be collected before the loop, where DrawsSeries empties one chart after
        // another.
        const std::vector<PaintedText> texts = GetPaintedTexts(sheet);
        KeepPicture(sheet, fmt::format("indicators-from-{}", ids[first]));

        for (int index = 0; CTestChart & chart : sheet.m_charts) {
            const int id = chart.Indicator().GetId();
            const CRect cell = CSheet::GetCell(index++), area = CTestChart::GetArea(cell);
            std::vector<InspectorRow> rows;
            chart.Indicator().GetVolumeLegendItems(chart.Key(), chart.GetLastBar(), rows);
            const InspectorRow& row = rows.at(0);
            INFO(id, " on ", chart.Key().GetID());
            const bool isPaintedShort = std::abs(ToDouble(row.value)) >= 10000;  // large values are painted as "1.23M"
            // The first text in the area is the title. Without a "|", find returns npos and the
            // whole text is taken.
            const CString painted = TextsIn(texts, area), label = painted.substr(0, painted.find('|'));
            CHECK((row.label == label || row.label.starts_with(label + "(")));  // the row names its unit, too
            CHECK(painted.starts_with(label + "|" + (isPaintedShort ? CString() : row.value)));
            CHECK((row.value != "N/A" || id == IndicatorId::NewPriceLine));
            // Text to the right of the area is the axis. An overlay has none of its own, and every
            // other indicator must have one.
            CHECK(TextsIn(texts, {area.right, cell.top, cell.right, cell.bottom}).empty()
                  == FindTASpec(id)->IsOverlay());
            CHECK(DrawsSeries(chart));
        }
    }
}

TEST_CASE_FIXTURE(CStoppedMarket, "parameters choose the lines and show in their titles")
{
    // A parameter of 0 or a false flag removes a line: 2001 with {5, 0, 20, 60} and the last flag
    // false keeps only MA5 and MA20. Distances of 3011 are in hundredths: 150 and 200 give 1.50
    // and 2.00, and the factor 2 gives the outer 3.00 and 4.00.
    const struct {
        CTAIndexArgument argument;
        const char* labels;
    } cases[] = {
        {{1002, 0, "", {9, 3, 4}}, "K(9,3)|D(9,4)"},
        {{1002, 0, "", {9, 3, 4}, {false, false, false, true}}, "K(9,3)|D(9,4)|RSV9"},
        {{1004, 0, "", {12, 26, 9}}, "DIF12-26|MACD9|OSC"},
        {{1008, 0, "", {5, 10}}, "５-１０乖離率"},
        {{2001, 0, "", {5, 0, 20, 60}, {true, true, true, false}}, "成交量|MA5|MA20"},
        {{3002, 0, "", {10, 2}}, "WMA10"},
        {{3010, 0, "", {10, 3, 4, 1}}, "UB_3%|MA10|LB_4%"},
        {{3011, 0, "", {20, 150, 200, 2}}, "UB3.00|UB1.50|BBandMA20|LB2.00|LB4.00"},
        {{3012, 0, "", {2, 2, 2}}, "SAR(0.020, 0.020, 0.200)"},
        {{3015, 0, "", {6, 3}}, "價量累計圖"},
        {{3016, 0, "", {5, 1, 3}}, "ZIGZAG5"},
        {{37, 0, "2317.TW,2", {2}}, "商品名稱|開|高|低|收"},
    };
    std::vector<CTAIndexArgument> arguments;
    for (const auto& c : cases) {
        CHECK(Labels(CTestChart(c.argument)) == c.labels);
        arguments.push_back(c.argument);
    }
    // The same indicator is titled differently for a stock and for the whole market.
    CHECK(Labels(CTestChart(GetUsualArgument(5), "2330.TW")) == "外資持股|買賣超");
    CHECK(Labels(CTestChart(GetUsualArgument(5), "TSE.TW")) == "外資累計買賣超|買賣超");

    CSheet sheet(arguments);
    for (CTestChart& chart : sheet.m_charts)
        chart.Colors().ApplyStyle(CColorSet::STYLE_WHITE);
    KeepPicture(sheet, "indicators-white");
}

TEST_CASE_FIXTURE(CStoppedMarket, "titles tell the indicator's parameters")
{
    // Indicators whose titles don't change with their parameters.
    const std::set<int> withoutThem{24, 25, 58, 1033, 1034, 1035, 3015, 3016};
    for (const int id : GetIndicatorIds()) {
        const CTAIndexArgument start = GetUsualArgument(id);
        const CString usual = Labels(CTestChart(start));
        for (int k = 0; k < 3; ++k) {
            // Raises one parameter at a time on a fresh copy. One that was 0 is unused and
            // skipped: for {6, 12, 0}, only 7 and 13 are tried.
            CTAIndexArgument argument = start;
            if (argument.Param[k]++ == 0 || withoutThem.contains(id))
                continue;
            CHECK_MESSAGE(Labels(CTestChart(argument)) != usual, usual, " shows no {p", k,
                          "}: see the `series` of its row");
        }
    }
}

TEST_CASE_FIXTURE(CStoppedMarket, "bands at the same distance share their colour")
{
    CTestChart chart({IndicatorId::Bands, 0, "", {20, 100, 200, 2}});
    std::vector<int> colors;
    for (int series = 0; series < chart.Indicator().GetSeriesCount(); ++series)
        colors.push_back(chart.Indicator().GetSeriesColor(series) - Color::KChartBBandLine1);
    // From top to bottom the bands lie at +2.00, +1.00, the middle, -2.00 and -4.00, because 1.00
    // and 2.00 are each doubled for the outer pair. The two at 2.00 share colour 1.
    CHECK(colors == std::vector{1, 2, 0, 1, 3});
}

// The mark compares with the day before as the values read, not as they are stored: 10.001 and
// 10.004 both read 10.00, which gives "N". Amounts counted in 萬 turn into 億 at 10000, so 25000
// reads 2.50億 while 250 stays 250萬. A missing value on either day leaves the mark empty.
TEST_CASE_FIXTURE(CStoppedMarket, "a value reads in the unit of its indicator and its symbol")
{
    const struct {
        int id;
        const char* symbol;
        double before, value;
        const char *text, *mark;
    } cases[] = {
        {1, "2330.TW", 1000, 12345, "12345張", "U"},      {1, "TSE.TW", 4e7, 31234567, "3123.46億", "D"},
        {13, "2330.TW", 1, 25000, "2.50億", "U"},         {13, "2330.TW", 1, 250, "250萬", "U"},
        {27, "2330.TW", 1, 14616, "14616張", "U"},        {27, "TSE.TW", 1, 5000, "0.50億", "U"},
        {36, "2330.TW", 10.001, 10.004, "10.00", "N"},    {56, "2330.TW", 75, 75.3, "75.30%", "U"},
        {202, "2330.TW", TA_EMPTY, 0.1234, "12.34%", ""}, {210, "2330.TW", 0.2, 0, "--", ""},
        {218, "2330.TW", 20, TA_EMPTY, "N/A", ""},        {2007, "2330.TW", 999000, 1500000, "1.50M", "U"},
        {14, "0005.HK", 3000, 3468, "1.39M", "U"},        {14, "2330.TW", 3000, 3468, "3468張", "U"},
    };
    for (const auto& c : cases) {
        INFO(c.id, " on ", std::string(c.symbol));
        CTestChart chart(GetUsualArgument(c.id), c.symbol);
        TABars records = chart.GetKBars();
        const int last = chart.GetLastBar();
        // Every number of the record gets the same value, so a case needn't say which of them its
        // indicator reads.
        records[last - 1].Extra.fill(c.before);
        records[last].Extra.fill(c.value);
        chart.Indicator().Calculate(chart.Key(), records, 0);
        chart.Indicator().CalcValueAxis(chart.Key(), last - 1, last, {CPoint(), CELL}, CFont());
        const InspectorRow row = chart.GetLegend({.withUnit = true})[0];
        CHECK(row.value == c.text);
        CHECK(row.mark == c.mark);
    }
}

// 110 rises above 100 and turns red. 105 and 108 stay within that box and add none, so 120 has to
// be compared with the box three bars earlier, which it continues. 90 falls below 100 and turns
// black.
TEST_CASE_FIXTURE(CStoppedMarket, "the new-price line compares with its last box, however far back")
{
    CTestChart chart(GetUsualArgument(IndicatorId::NewPriceLine));
    TABars bars = chart.GetKBars();
    for (int bar = 0; int close : {100, 110, 105, 108, 120, 90})
        bars[bar++].Close = close;
    chart.Indicator().Calculate(chart.Key(), bars, 0);
    std::vector<InspectorRow> rows;
    std::vector<CString> states;
    for (int bar = 0; bar < 6; ++bar) {
        chart.Indicator().GetLegendItems(chart.Key(), bar, rows);
        states.push_back(rows.back().value);
    }
    CHECK(Join(states, " ") == "N/A 翻紅 N/A N/A 續紅 翻黑");
}

TEST_CASE_FIXTURE(CStoppedMarket, "an indicator without its data series shows a dotted line with 0")
{
    constexpr int OPEN_INTEREST = 31;
    CSheet sheet({GetUsualArgument(OPEN_INTEREST)});
    sheet.m_charts[0].Indicator().Calculate(sheet.m_charts[0].Key(), {}, 0);
    // Both legend values read N/A, and the final 0 is the label beside the dotted line.
    CHECK(TextsIn(GetPaintedTexts(sheet), CSheet::GetCell(0)) == "未平倉|N/A|未平倉變化|N/A|0");
}

// Runs each indicator with its usual parameters and with all of them 0, which would expose a
// division by the period. All four flags are on, so that lines hidden by default are calculated
// too.
TEST_CASE_FIXTURE(CStoppedMarket, "parameters of 0 and very few bars are no trouble")
{
    CBitmapDC dc(CELL);
    for (int id : GetIndicatorIds())
        for (const TAParams& p : {GetUsualArgument(id).Param, TAParams{}}) {
            CTestChart chart({id, 0, "", p, {true, true, true, true}});
            // Goes down to no bars at all, where the full calculation, the resumed one, the
            // painting and the legend must all still work.
            for (int count : {2, 1, 0}) {
                chart.KeepBars(count);
                chart.Calculate();
                chart.CalculateLast(0);
                chart.Paint(dc, {CPoint(), CELL});
                for (const InspectorRow& row : chart.GetLegend())
                    CHECK_MESSAGE(!(row.value.Contains("nan") || row.value.Contains("inf")), id, ": ", row.value);
            }
        }
}
