/*
 * Paints a box for each line that CTATLBObj derives from the bars, and supplies the texts for the
 * tools and the inspector. BuildSlots and UpdateSlots fill m_lines, Place takes the price scale
 * and time labels from the lines in view, and DrawSeries paints with the result. A slot is the
 * index of a line, and the line's endBar leads from there to the bar that gives times and prices.
 * FindBar goes the other way.
 */
#include "charts/kline/kinds/TLBChartWnd.h"

#include "charts/kline/model/BarTexts.h"
#include "charts/kline/model/BarWords.h"
#include "charts/kline/settings/KChartModeData.h"
#include "platform/drawing/Scoped.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_LINE_BREAK = 47375;  // 新價線
constexpr UINT IDS_GOES_ON = 41196;     // 續紅; then 續黑
constexpr UINT IDS_TURNS = 41198;       // 翻紅; then 翻黑
constexpr UINT IDS_LINE_START = 23436;  // 區間起始
constexpr UINT IDS_LINE_END = 23437;    // 區間結束
constexpr UINT IDS_TOP = 41226;         // 最高價
constexpr UINT IDS_BOTTOM = 41227;      // 最低價

constexpr int EMPTY_SLOTS = 3;
constexpr int NARROWEST_SLOT = 3;
constexpr int TITLE_INSET = 4;

}  // namespace

// Times, open and close come from the bar that ends the line, but the extremes are the line's own
// top and bottom. A slot out of range gives an empty point.
CToolLogicPoint CTLBChartWnd::GetBar(int area, int bar) const
{
    if (bar < 0 || bar >= GetBarCount(area))
        return {};
    const TLBLine& line = GetLine(bar);
    const VELHistData& record = m_model.GetBars()[line.endBar];
    const BarStamp stamp = m_model.GetBars().GetStamp(line.endBar);
    const double close = record.close;
    return {bar, close, stamp.date, stamp.time, 1.0 * record.open, 1.0 * line.top, 1.0 * line.bottom, close};
}

std::optional<int> CTLBChartWnd::FindBar(int, int date, int time) const
{
    const std::optional<int> bar = m_model.GetBars().Find({date, time});
    const std::vector<TLBLine>& lines = m_lines.GetLines();
    // The binary search relies on lines being in order of endBar. If lines end at bars 4, 9 and
    // 15, bar 9 gives slot 1, while bar 10 finds the line ending at 15 and is rejected. An unknown
    // time leaves `bar` empty, which equals no endBar, so the 0 used for the search can't cause a
    // false match.
    const auto found = std::ranges::lower_bound(lines, bar.value_or(0), {}, &TLBLine::endBar);
    if (found == lines.end() || found->endBar != bar)
        return std::nullopt;
    return static_cast<int>(found - lines.begin());
}

CString CTLBChartWnd::FormatValue(int area, double value) const
{
    return GetStockKey() ? CBarTexts(m_model, *GetStockKey(), m_places.priceDecimals).FormatValue(area, value)
                         : CString();
}

CString CTLBChartWnd::FormatBarTime(const ChartPlace& place) const
{
    if (!CanDescribe(place))
        return {};
    return FormatCursorTime(m_model.GetBars()[GetLine(place.point.bar).endBar], m_model.GetFrequency());
}

CString CTLBChartWnd::FormatPointText(const ChartPlace& place) const
{
    if (!CanDescribe(place))
        return {};
    const int slot = place.point.bar;
    // The change is measured from the end of the previous line, not from the previous bar. The
    // first line has no predecessor and passes -1, for which CBarTexts shows its text for a
    // missing value.
    return CBarTexts(m_model, *GetStockKey())
        .FormatPointText(GetLine(slot).endBar, slot > 0 ? GetLine(slot - 1).endBar : -1);
}

std::vector<InspectorRow> CTLBChartWnd::BuildToolTexts(const ChartPlace& place)
{
    if (!CanDescribe(place))
        return {};
    const CStockKey& symbol = *GetStockKey();
    const TLBLine& line = GetLine(place.point.bar);
    const VELHistData& end = m_model.GetBars()[line.endBar];

    std::vector<InspectorRow> rows;
    // MakeTimeRows returns two rows for frequencies shorter than a day, so all its rows are moved
    // over.
    const auto addTime = [&](UINT label, int bar) {
        const COLORREF color = m_model.GetChartColor(Color::Text);
        std::ranges::move(MakeTimeRows(label, m_model.GetBars()[bar], m_model.GetFrequency(), color),
                          std::back_inserter(rows));
    };
    const auto addPrice = [&](UINT label, int price) { rows.push_back(MakeRow(label, symbol.GetPriceString(price))); };

    addTime(IDS_BAR_TIME, line.endBar);
    rows.push_back(MakeRow(IDS_BAR_SYMBOL, symbol.GetName()));
    // Counting the label up works only while the text numbers for open, high, low and close follow
    // each other in this order.
    for (UINT label = IDS_BAR_OPEN; const int price : {end.open, end.high, end.low, end.close})
        addPrice(label++, price);
    rows.push_back(MakeRow(IDS_BAR_CURSOR, FormatValue(MAIN_AREA, place.point.value)));
    rows.push_back(GetLineState(place.point.bar));
    addTime(IDS_LINE_START, line.startBar);
    addTime(IDS_LINE_END, line.endBar);
    addPrice(IDS_TOP, line.top);
    addPrice(IDS_BOTTOM, line.bottom);
    return rows;
}

void CTLBChartWnd::BuildSlots(const CStockKey* symbol)
{
    if (GetKChartModeData().GetBarWidth() < NARROWEST_SLOT)
        GetKChartModeData().ResetStatusIdx();
    m_lines.BuildLines(m_model.GetBars(), symbol && !symbol->IsSpread() ? GetBreakCount() : 0);
}

std::optional<int> CTLBChartWnd::UpdateSlots(int firstChangedBar)
{
    return m_lines.UpdateLines(m_model.GetBars(), firstChangedBar);
}

ChartRoom CTLBChartWnd::GetRoom() const
{
    // Only whole slots count: a plot 600 pixels wide holds 75 slots of 8 pixels.
    return {GetPlotWidth(m_frame) / GetKChartModeData().GetBarWidth(), EMPTY_SLOTS};
}

ChartPlaces CTLBChartWnd::Place(const CStockKey& symbol)
{
    ChartPlaces places;
    // Without lines no plots are placed, and the return below keeps the rest from reading a line.
    if (m_lines.GetLineCount() > 0)
        places.PlacePlots(m_frame, m_look, GetView().GetVisibleCount());
    if (places.IsEmpty())
        return places;

    PriceSpread spread{
        .bars = {}, .overlays = TARange(), .limits = GetShownLimits(symbol, m_model.GetFrequency(), GetView())};
    // One entry for each line in view, with just the times of its last bar, so that the time
    // labels line up with slots instead of bars.
    std::vector<KBar> ends;
    for (int slot = GetView().GetFirst(); slot <= GetLastShownSlot(); ++slot) {
        const TLBLine& line = GetLine(slot);
        const VELHistData& end = m_model.GetBars()[line.endBar];
        // The scale covers the boxes to be painted. The highs and lows of the bars don't matter
        // here.
        spread.bars = spread.bars.With(line.top).With(line.bottom);
        ends.push_back(
            {.Date = end.date, .Time = end.time, .ShownDate = end.displayDate > 0 ? end.displayDate : end.date});
    }
    places.PlacePrices(symbol, spread, m_look, m_model.IsLogScale());

    AreaPlaces& area = places.areas[MAIN_AREA];
    area.title = area.frame.Deflated(TITLE_INSET, TITLE_INSET / 2);
    area.title.bottom = area.title.top + m_look.fonts.text.GetHeight();
    places.timeLabels =
        CalcTimeAxisLabels(ends, m_model.GetFrequency(), area.plot, GetView().GetVisibleCount(), m_look.fonts.digits);
    return places;
}

void CTLBChartWnd::DrawSeries(CDC& dc, const CChartPainter&)
{
    const ScopedClip clip(dc, m_frame.chart.Deflated(1, 1));
    for (int slot = GetView().GetFirst(); slot <= GetLastShownSlot(); ++slot)
        DrawLine(dc, slot);
    DrawTLBTitle(dc);
}

void CTLBChartWnd::DrawLine(CDC& dc, int slot) const
{
    constexpr int HALF = 50;

    const TLBLine& line = GetLine(slot);
    const int left = SlotToX(m_places, slot) - m_places.bodyWidth / 2, top = m_places.prices.ValueToY(line.top);
    // If top and bottom fall on the same pixel, the box still gets a height of 1.
    const CRect box(left, top, left + m_places.bodyWidth, std::max(m_places.prices.ValueToY(line.bottom), top + 1));
    const COLORREF color = m_model.GetChartColor(line.isRising ? Color::PriceUp : Color::PriceDown);
    dc.FillSolidRect(box, color);
    // The inner fill leaves an edge of one pixel in the full colour. Boxes only 2 pixels wide or
    // high have no inside and stay solid.
    if (box.Width() > 2 && box.Height() > 2)
        dc.FillSolidRect(box.Deflated(1, 1), MixColors(color, m_model.GetChartColor(Color::Background), HALF));
}

// Describes the last line in view, so the text changes with scrolling. The title lies apart from
// the changed slot, which is why CPatternChartWnd::OnLiveBars invalidates it separately.
void CTLBChartWnd::DrawTLBTitle(CDC& dc) const
{
    const InspectorRow state = GetLineState(GetLastShownSlot());
    const CRect& title = m_places.areas[MAIN_AREA].title;
    const ScopedState saved(dc);
    dc.SetFont(m_look.fonts.text);
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(state.color);
    dc.TextOut(title.left, title.top, state.label + " " + state.value);
}

int CTLBChartWnd::GetBreakCount() const
{
    // FREQ_TICK stands for all frequencies, which share this setting
    return GetKChartModeData().GetMainSetting(FREQ_TICK).TLB;
}

InspectorRow CTLBChartWnd::GetLineState(int slot) const
{
    const bool isRising = GetLine(slot).isRising;
    // For a falling line, !isRising adds 1 and selects the next text: 41198 becomes 41199. The
    // falling text must therefore directly follow the rising one.
    return {LoadString(IDS_LINE_BREAK) + std::to_string(GetBreakCount()),
            LoadString((m_lines.Turns(slot) ? IDS_TURNS : IDS_GOES_ON) + !isRising),
            m_model.GetChartColor(isRising ? Color::PriceUp : Color::PriceDown),
            {}};
}
