/*
 * Turns the pane's rows into lines over the trading day and lets the drawing tools work on them.
 * ShowSettings rebuilds the tabs and the timer and calls Recalculate, which fetches the series and
 * the times and calls LayOut, which sets the rectangles and scales that painting and the tools
 * use. m_times and m_lines.values run in parallel: the same index is the same row of data, and the
 * tools' bar number. Tabs follow the order of the settings' chart list, so a tab's index is also
 * an index into that list.
 */
#include "panes/breadth/bidask/BidAskChart.h"

#include "app/MainFrameInterface.h"
#include "modules/records/TradeSessions.h"
#include "panekit/tools/ToolMgr.h"
#include "panes/breadth/bidask/BidAskPaneWnd.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "platform/windows/WindowDC.h"
#include "ui/marks/DrawFunc.h"
#include "ui/numbers/NumberTexts.h"
#include "ui/style/ColorSet.h"

#include <cmath>

namespace {

constexpr UINT IDS_SYMBOL_NAME = 39016;                          // 商品名稱
constexpr UINT IDS_CURSOR = 39018;                               // 游標
constexpr UINT IDS_POINT = 43758, IDS_WHOLE_POINT = 43759;       // %s 時間:%s 委買:%.2f ...
constexpr UINT IDS_OUTSTANDING = 28486;                          // 掛買, then 掛賣, and both as totals
constexpr UINT IDS_VOLUME_UNIT = 28490, IDS_COUNT_UNIT = 28493;  // + CBidAskRows::Unit
constexpr UINT IDS_AVERAGE_UNIT = 28496;

// Indexed by line, in the order of m_lines.values, which FormatPointText unpacks as bid, ask and
// traded.
constexpr int LINE_COLORS[] = {Color::PriceUp, Color::PriceDown, Color::ChartPriceEven};
constexpr int RIGHT_MARGIN = 8;

}  // namespace

const MessageMap CBidAskChart::s_messages{
    &CToolPaneBase::s_messages,
    {
        {WM_CREATE, &CBidAskChart::OnCreate},
        {WM_PAINT, &CBidAskChart::OnPaint},
        {WM_TIMER, &CBidAskChart::OnTimer},
        {WM_LBUTTONDBLCLK, &CBidAskChart::OnLButtonDblClk},
        {ControlEvent{CDurezuTabCtrl::SELECTION_CHANGED, ID_TABS}, &CBidAskChart::OnTabChanged},
        {ControlEvent{CDurezuTabCtrl::ROTATION_TOGGLED, ID_TABS}, &CBidAskChart::OnRotationToggled},
        {WM_SIZE, &CBidAskChart::LayOut},
        {WM_COLOR_SET_CHANGED, &CBidAskChart::LayOut},
    }};

CBidAskChart::CBidAskChart(CBidAskPaneWnd& pane)
    : m_pane(pane)
{
}

void CBidAskChart::ShowSettings()
{
    const CBidAskModeData& settings = m_pane.Settings();
    m_tabs.RemoveAllTabs();
    // Ids in the chart list count from 0, whereas m_type counts from 1, hence the `id + 1` here
    // and in StepChart. If the list lacks the current type, this loop selects no tab.
    for (int tab = 0; const int id : settings.GetChartList()) {
        m_tabs.InsertTab(tab, m_pane.GetStatisticName(id + 1));
        if (id + 1 == settings.m_type)
            m_tabs.SetCurSel(tab);
        ++tab;
    }
    m_tabs.SetTabRotate(settings.m_rotate);
    // Rotation needs a visible chart. Setting a timer that is already running starts its period
    // again.
    if (settings.m_rotate && settings.m_showChart)
        SetTimer(ROTATION_TIMER, settings.m_cycleSecs * 1000);
    else
        KillTimer(ROTATION_TIMER);
    Recalculate();
}

void CBidAskChart::Recalculate()
{
    m_lines = ComputeSeries(m_pane.GetRows(), GetKind());
    m_times.clear();
    for (const BidAskRow& row : m_pane.GetRows().Get())
        m_times.push_back(row.time);
    // Without a market record the former times remain. At first both are 0, and DrawGrid then
    // draws no hours.
    if (const CStockKey* market = m_pane.GetStockKey()) {
        const TradeSession session = SessionOfTradeTime(market->GetTradeTime(0));
        m_open = static_cast<int>(session.start);
        m_close = static_cast<int>(session.end);
    }
    LayOut();
}

void CBidAskChart::StepChart(int step)
{
    const std::vector<int> ids = m_pane.Settings().GetChartList();
    const int count = static_cast<int>(ids.size());
    // `count` is added so that a step back from the first chart stays positive: with 5 charts, (0
    // - 1 + 5) % 5 = 4, the last one. If no tab is selected, counting starts at the first. The
    // list is never empty, so the division is valid.
    m_pane.ShowChart(ids[(std::max(m_tabs.GetCurSel(), 0) + step + count) % count] + 1);
}

CRect CBidAskChart::GetTimeAxisRect() const
{
    return {m_rect.left, m_rect.bottom, m_rect.right, m_rect.bottom + GetCrossHairFont().GetHeight() + 4};
}

CToolLogicPoint CBidAskChart::GetBar(int /*area*/, int bar) const
{
    const CStockKey* market = m_pane.GetStockKey();
    if (!HasBar(bar) || !market)
        return {};
    // The tools follow the third line where this kind of chart has one, otherwise the first. A
    // missing value counts as 0. All four prices of the bar are the same value, in keeping with
    // ShowsClosesOnly.
    const double value = m_lines.values[bar][GetKind().Shows(2) ? 2 : 0].value_or(0);
    return {bar, value, market->GetTradingDate(), bar, value, value, value, value};
}

int CBidAskChart::BarToX(int /*area*/, int bar) const
{
    return HasBar(bar) ? TimeToX(m_times[bar]) : 0;
}

int CBidAskChart::XToBar(int /*area*/, int x) const
{
    // Compares distances in pixels; of two equally near bars the earlier wins. Without rows the
    // result is 0, which HasBar rejects, so callers must check it.
    const auto nearest = std::ranges::min_element(m_times, {}, [&](int time) { return std::abs(TimeToX(time) - x); });
    return static_cast<int>(nearest - m_times.begin());
}

int CBidAskChart::ValueToY(int /*area*/, double value) const
{
    // With a band the value axis has two scales, and values above the plot's highest belong to the
    // band. YToValue makes the same split by pixel row, so the two must change together.
    return (m_lines.band && value > m_plot.high ? m_band : m_plot).ToY(value);
}

double CBidAskChart::YToValue(int /*area*/, int y) const
{
    return (m_lines.band && y < m_plot.rect.top ? m_band : m_plot).ToValue(y);
}

CString CBidAskChart::FormatValue(int /*area*/, double value) const
{
    return FormatFixed(value, GetKind().measure == BidAskChartKind::Averages ? 2 : m_pane.GetRows().GetDecimals());
}

CString CBidAskChart::FormatBarTime(const ChartPlace& place) const
{
    return HasBar(place.point.bar) ? FormatClock(m_times[place.point.bar]) : CString();
}

CString CBidAskChart::FormatPointText(const ChartPlace& place) const
{
    if (!HasBar(place.point.bar) || !m_pane.GetStockKey())
        return {};
    const auto& [bid, ask, traded] = m_lines.values[place.point.bar];
    // Whole numbers have a text of their own, but both texts receive the same three doubles in the
    // same order. Unlike BuildToolTexts, this shows a missing value as 0.
    const bool isWhole = GetKind().measure != BidAskChartKind::Averages && m_pane.GetRows().GetDecimals() == 0;
    return Format(LoadString(isWhole ? IDS_WHOLE_POINT : IDS_POINT), m_pane.GetStockKey()->GetName(),
                  FormatBarTime(place), bid.value_or(0), ask.value_or(0), traded.value_or(0));
}

const CFontRef& CBidAskChart::GetCrossHairFont() const
{
    return m_pane.Settings().GetSmallerFont(FontKind::BoldDigits);
}

std::vector<InspectorRow> CBidAskChart::BuildToolTexts(const ChartPlace& place)
{
    if (!HasBar(place.point.bar) || !m_pane.GetStockKey())
        return {};
    const COLORREF plain = GetColors().GetColor(Color::Text);
    std::vector<InspectorRow> rows{{LoadString(GetBidAskColumnTitleID(0)), FormatBarTime(place), plain, {}},
                                   {LoadString(IDS_SYMBOL_NAME), m_pane.GetStockKey()->GetName(), plain, {}},
                                   {LoadString(GetUnitNameID()), {}, plain, {}}};
    // `line` also advances past lines that this kind does not show, so that names and colours stay
    // matched to the values.
    for (int line = 0; const std::optional<double>& value : m_lines.values[place.point.bar]) {
        if (GetKind().Shows(line))
            rows.push_back({LoadString(GetLineNameID(line)),
                            value ? FormatValue(MAIN_AREA, *value) : NO_VALUE_TEXT,
                            GetColors().GetColor(LINE_COLORS[line]),
                            {}});
        ++line;
    }
    rows.push_back({LoadString(IDS_CURSOR), FormatValue(MAIN_AREA, place.point.value), plain, {}});
    return rows;
}

int CBidAskChart::OnCreate(CREATESTRUCT* cs)
{
    // The tabs are created hidden, and LayOut decides whether they appear. Returning -1 makes the
    // creation of the window fail.
    if (CToolPaneBase::OnCreate(cs) == -1 || !m_tabs.Create(WS_CHILD, {}, this, ID_TABS))
        return -1;
    m_tabs.SetShowRotationBtn(TRUE);
    return 0;
}

void CBidAskChart::OnPaint()
{
    CPaintDC dc(this);
    dc.FillSolidRect(GetClientRect(), GetColors().GetColor(Color::BG));
    if (m_rect.IsRectEmpty())
        return;
    const CPlotPainter painter(dc, GetColors(), GetCrossHairFont());
    // The frame fills the plot's background, so it comes first. The band then cuts a gap into the
    // frame's left edge, the lines go over the grid, and the tools' marks go on top.
    painter.DrawFrame(m_rect);
    DrawGrid(painter);
    if (m_lines.band)
        DrawBand(dc, painter);
    DrawSeries(painter);
    DrawToolFeedback(dc);
}

void CBidAskChart::OnTimer(UINT_PTR id)
{
    // The timer keeps running while a menu is open or the chart is hidden; those ticks are merely
    // skipped.
    if (id == ROTATION_TIMER && IsWindowVisible() && !CMarketPaneWnd::IsMenuOpen())
        StepChart(1);
}

void CBidAskChart::OnLButtonDblClk(UINT /*flags*/, CPoint point)
{
    if (m_rect.PtInRect(point) && IsToolAllowed(Tool::Inspector))
        GetToolMgr()->ChooseTool(Tool::Inspector, *this);
}

void CBidAskChart::OnTabChanged()
{
    // A step of 0 shows the chart of the tab that has just been selected.
    StepChart(0);
    m_pane.SetPageModified(Modified::View);
}

void CBidAskChart::OnRotationToggled()
{
    m_pane.Settings().m_rotate = m_tabs.GetTabRotate();
    // Starts or stops the timer according to the new setting.
    ShowSettings();
}

void CBidAskChart::LayOut()
{
    const bool showsTabs = m_pane.Settings().m_showTab && !m_pane.IsBareFullScreen();
    const CRect client = GetClientRect();
    const int tabsTop = client.bottom - (showsTabs ? Measure::innerTabs : 0);
    m_tabs.MoveWindow({0, tabsTop, client.right, client.bottom});
    m_tabs.ShowWindow(showsTabs && tabsTop > 0 ? SW_SHOWNA : SW_HIDE);

    const CFontRef& font = GetCrossHairFont();
    // Measures with one decimal, the longest form that FormatLabel uses, so the margin also
    // suffices for whole numbers.
    const auto widthOf = [&](double value) { return font.CalcTextSize(FormatFixed(value, 1)).cx; };
    const int labelWidth = std::max(widthOf(m_lines.axis.low), widthOf(m_lines.band.value_or(m_lines.axis).high));
    // Half a line stays free above for the upper half of the top label, and a full line below for
    // the hours.
    m_rect = {labelWidth + 2 * CPlotPainter::LABEL_GAP, font.GetHeight() / 2, client.right - RIGHT_MARGIN,
              tabsTop - font.GetHeight() - 4};
    // An empty rectangle tells OnPaint to draw the background only.
    if (m_rect.Width() < 10 || m_rect.Height() < font.GetHeight())
        m_rect = {};
    m_plot = {m_rect, m_lines.axis.low, m_lines.axis.high};
    if (m_lines.band) {
        // The band takes the top tenth: of a height of 300, it gets 30 and the plot keeps 270. The
        // plot's top must be moved first, because it is also the bottom of the band.
        m_plot.rect.top += m_rect.Height() / 10;
        m_band = {{m_rect.left, m_rect.top, m_rect.right, m_plot.rect.top}, m_lines.band->low, m_lines.band->high};
    }
    Invalidate();
    // Comes last because the overrides that serve the tools read the rectangles and scales set
    // above.
    OnBarsChanged();
}

BidAskChartKind CBidAskChart::GetKind() const
{
    return BidAskChartKind::OfType(m_pane.Settings().m_type);
}

int CBidAskChart::TimeToX(int time) const
{
    return CDrawFunc::MapMinuteX(time, m_open, m_close, m_rect);
}

CString CBidAskChart::FormatLabel(double value) const
{
    // 12 becomes "12", and 12.5 becomes "12.5".
    return FormatFixed(value, value == std::round(value) ? 0 : 1);
}

UINT CBidAskChart::GetLineNameID(int line) const
{
    const BidAskChartKind kind = GetKind();
    switch (kind.measure) {
    // The column titles are numbered in groups, so the third line (2) of a count chart has the
    // title of column 5 + 2 = 7. For outstanding orders the two totals follow the two plain names:
    // the second line as a total is the base + 2 + 1.
    case BidAskChartKind::Volumes: return GetBidAskColumnTitleID(1 + line);
    case BidAskChartKind::Counts: return GetBidAskColumnTitleID(5 + line);
    case BidAskChartKind::Averages: return GetBidAskColumnTitleID(9 + line);
    case BidAskChartKind::Outstanding: return IDS_OUTSTANDING + (kind.isTotal ? 2 : 0) + line;
    default: return GetBidAskChartTitleID(m_pane.Settings().m_type);
    }
}

UINT CBidAskChart::GetUnitNameID() const
{
    if (GetKind().measure == BidAskChartKind::Averages)
        return IDS_AVERAGE_UNIT;
    return (GetKind().measure == BidAskChartKind::Counts ? IDS_COUNT_UNIT : IDS_VOLUME_UNIT)
           + m_pane.GetRows().GetUnit();
}

void CBidAskChart::DrawGrid(const CPlotPainter& painter) const
{
    // The number of text lines that fit decides how dense the grid is: 18 or more give 7 rows, 3
    // to 17 give 4, and fewer give 2. A plot 200 high with a font of 16 has room for 12, so it
    // gets 4 rows.
    const int lines = m_plot.rect.Height() / GetCrossHairFont().GetHeight();
    const int rowCount = 1 + (lines >= 18 ? 6 : lines >= 3 ? 3 : 1);
    for (int row = 0; row < rowCount; ++row) {
        const double value = m_plot.GetValueOfRow(row, rowCount);
        painter.DrawGridRow(m_rect, m_plot.ToY(value));
        painter.DrawLeftLabel(FormatLabel(value), m_rect, m_plot.ToY(value), Color::Text);
    }
    std::vector<CPlotPainter::Hour> hours;
    // Rounds the opening up to a full hour: 8:45 is 31500 seconds, and (31500 + 3599) / 3600 = 9.
    // An opening at exactly 9:00 also gives 9.
    for (int hour = (m_open + 3599) / 3600; m_close > m_open && hour * 3600 <= m_close; ++hour)
        hours.push_back({hour, TimeToX(hour * 3600)});
    painter.DrawHours(m_rect, hours);
}

// DrawBand marks the top part of the value axis, which is only for an opening row that would dwarf all others. The
// highest value stands at its top, and a break in the axis at its middle.
void CBidAskChart::DrawBand(CDC& dc, const CPlotPainter& painter) const
{
    // In a lower band this label would run into the top label of the plot below it.
    if (m_band.rect.Height() > GetCrossHairFont().GetHeight())
        painter.DrawLeftLabel(FormatLabel(m_band.high), m_rect, m_rect.top, Color::Text);
    const int middle = m_band.rect.CenterPoint().y;
    // Wipes four pixels of the frame's left edge, then sets a short tick at either end of the gap.
    dc.FillSolidRect(m_rect.left, middle - 2, 1, 4, GetColors().GetColor(Color::BG));
    for (const int y : {middle - 2, middle + 2})
        dc.FillSolidRect(m_rect.left - 3, y, 7, 1, GetColors().GetColor(Color::Text));
}

void CBidAskChart::DrawSeries(const CPlotPainter& painter) const
{
    if (m_times.empty())
        return painter.DrawNoData(m_rect);
    for (int line = 0; line < std::ssize(LINE_COLORS); ++line) {
        std::vector<CPoint> points;
        for (int row = 0; row < std::ssize(m_times); ++row) {
            // A missing value adds no point, so the line runs straight from the value before it to
            // the one after.
            if (const std::optional<double> value = m_lines.values[row][line])
                points.emplace_back(TimeToX(m_times[row]), ValueToY(MAIN_AREA, *value));
        }
        painter.DrawLine(points, LINE_COLORS[line], m_pane.Settings().m_lineWidth);
    }
}
