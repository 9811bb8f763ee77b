// CMultiChartBase: the screen, its data and its picture.
#include "panes/multichart/MultiChartBase.h"

#include "app/MainFrameInterface.h"
#include "market/StockList.h"
#include "panekit/framework/PaneWnd.h"
#include "panes/multichart/MultiChartModeData.h"
#include "platform/drawing/Scoped.h"
#include "platform/drawing/Theme.h"
#include "platform/windows/WindowDC.h"
#include "ui/alerts/AlertMarks.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT ID_SCROLL_BAR = 7600;
constexpr UINT IDB_CHART_BUTTONS = 57;
constexpr int ROTATION_IMAGE = 6;
// Ratios count hundredths of a percent, so 300 is shown as "3%".
constexpr int PERCENT = 100;
// Keeps the cells usable in a tiny window; the grid may then reach beyond the window's edge.
constexpr CSize SMALLEST_CELL(30, 20);

CString FormatScaleLabel(int ratio)
{
    return fmt::format("{}%", ratio / PERCENT);
}

}  // namespace

const MessageMap CMultiChartBase::s_messages{&CToolPaneBase::s_messages,
                                             {
                                                 {WM_CREATE, &CMultiChartBase::OnCreate},
                                                 {WM_SIZE, &CMultiChartBase::Relayout},
                                                 {WM_PAINT, &CMultiChartBase::OnPaint},
                                                 {WM_HSCROLL, &CMultiChartBase::OnScroll},
                                                 {WM_VSCROLL, &CMultiChartBase::OnScroll},
                                                 {WM_LBUTTONDOWN, &CMultiChartBase::OnLButtonDown},
                                                 {WM_LBUTTONDBLCLK, &CMultiChartBase::OnLButtonDblClk},
                                             }};

// Builds the charts of the current screen from the list and the settings, then lays them out.
// Pointers and references to the former charts are invalid afterwards.
void CMultiChartBase::Setup()
{
    CMultiChartModeData& settings = GetSettings();
    int& first = settings.m_screenStart;
    // `first` refers to the setting itself, so the correction is kept. A start beyond a shortened
    // list goes back to 0; otherwise the last screen is kept full. With 20 symbols and 9 cells, 15
    // becomes 11 and 25 becomes 0.
    first = first < GetListCount() ? std::clamp(first, 0, std::max(GetListCount() - settings.GetCellCount(), 0)) : 0;

    // Destroys the former charts only after the new ones exist, so that symbols in both stay subscribed.
    std::vector<CMChartData> charts;
    // Without a list the count is 0, so the loop body never uses a null list.
    for (int item = first; item < std::min(first + settings.GetCellCount(), GetListCount()); ++item)
        charts.emplace_back(m_pane.GetStockList()->GetSymbolID(item), settings.m_mark);
    m_charts.swap(charts);
    m_benchmark = settings.m_mark ? std::optional(CMChartData(settings.m_markID, false)) : std::nullopt;
    Relayout();
}

// m_screenStart stays in the settings, so the next Setup returns to the same screen.
void CMultiChartBase::ReleaseScreen()
{
    m_charts.clear();
    m_benchmark.reset();
}

// The order matters: new data gives the scale, the scale gives the width of the left margin, and
// the margin gives the cells. GetLook is called anew at the steps because it takes m_scaleTop and
// m_titleLayout as they are at that moment.
void CMultiChartBase::Relayout()
{
    const CMultiChartModeData& settings = GetSettings();
    for (CMChartData& chart : m_charts)
        chart.Update(GetLook());
    if (m_benchmark)
        m_benchmark->Update(GetLook());
    m_scaleTop = CalcScaleTop();

    // Each chart leaves room for half a time label at its left. The labels of the scale also use this room.
    const CFontRef& font = settings.GetSmallerFont(FontKind::Digits);
    CRect grid = PlaceScrollBar().Deflated(1, 1);
    // Measures the negative label, which is the longer one because of its sign, with "0." added as
    // spare room. If that text is 40 pixels wide and "00:00" is 50, the grid moves right by 40 -
    // 25 = 15.
    grid.left +=
        std::max(font.CalcTextSize("0." + FormatScaleLabel(-m_scaleTop)).cx - font.CalcTextSize("00:00").cx / 2, 0);
    // The divisions need at least one column and one row, which the range of these settings
    // provides. Pixels left over stay empty at the right and bottom.
    const CSize size(std::max(grid.Width() / settings.m_col, SMALLEST_CELL.cx),
                     std::max(grid.Height() / settings.m_row, SMALLEST_CELL.cy));
    // Fills the grid row by row: with 3 columns, index 7 lands in row 2, column 1, both counted
    // from 0.
    for (int index = 0; CMChartData & chart : m_charts) {
        const auto [row, column] = std::div(index++, settings.m_col);
        chart.Layout({CPoint(grid.left + column * size.cx, grid.top + row * size.cy), size}, GetLook());
    }
    m_titleLayout = MeasureTitles();
    // The marks belong to the former positions; the next OnPaint draws them at the new ones.
    RemoveAlertMarks(*this);
    Invalidate();
}

// Repaints as little as possible after a notice: only the rectangles that Update reports, unless
// the change affects the layout shared by the charts.
void CMultiChartBase::OnDataNotify(int event, const NyDNotify* notice)
{
    const auto concerns = [&](const CMChartData& chart) {
        return chart.GetStockKey() && chart.GetStockKey()->OnNyDSDataNotify(event, notice);
    };
    bool hasChanged = false, outgrowsTitle = false;
    for (CMChartData& chart : m_charts) {
        if (!concerns(chart))
            continue;
        hasChanged = true;
        for (const CRect& rect : chart.Update(GetLook()))
            InvalidateRect(rect);
        // Only growth counts here. A title that would now fit on fewer lines keeps its layout
        // until the next Relayout.
        outgrowsTitle |= chart.MeasureTitle(GetLook()) > m_titleLayout;
    }
    if (m_benchmark && concerns(*m_benchmark)) {
        hasChanged = true;
        m_benchmark->Update(GetLook());
        // The benchmark has no place of its own; its newest piece is repainted inside the charts.
        for (const CMChartData& chart : m_charts)
            InvalidateRect(chart.GetLastEntryRect(*m_benchmark));
    }
    // Trades arrive often and usually leave the layout alone. They lead to a Relayout only if a
    // title needs more room or the rounded scale changes, as when the widest change goes from 290
    // to 310 and the scale from 300 to 400. Other events that concern a chart always do.
    const bool isTrade = event == NyDEvent::SymbolChange || event == NyDEvent::SymbolTick;
    if (hasChanged && (!isTrade || outgrowsTitle || CalcScaleTop() != m_scaleTop))
        Relayout();
}

int CMultiChartBase::OnCreate(CREATESTRUCT* cs)
{
    // Both bars are created hidden; PlaceScrollBar decides which one appears. They can share an ID
    // because OnScroll serves both alike.
    if (CToolPaneBase::OnCreate(cs) == -1 || !m_vertBar.Create(WS_CHILD | SBS_VERT, {}, this, ID_SCROLL_BAR)
        || !m_horzBar.Create(WS_CHILD | SBS_HORZ, {}, this, ID_SCROLL_BAR) || !m_tips.Create(this))
        return -1;
    m_buttonImages.Create(IDB_CHART_BUTTONS, BAR_SIZE, 0, CLR_NONE);
    m_tips.AddHitTestTool(this);
    return 0;
}

void CMultiChartBase::OnPaint()
{
    constexpr int PRESSED_PERCENT = 30;

    CPaintDC dc(this);
    const MChartLook look = GetLook();
    const COLORREF ground = look.colors.GetColor(Color::BG);
    dc.FillSolidRect(GetClientRect(), ground);
    for (int index = 0; const CMChartData& chart : m_charts) {
        // Only the first chart of each row has scale labels. They lie left of its cell, so they
        // are drawn before the test that may skip the cell.
        if (index++ % look.settings.m_col == 0)
            DrawScaleLabels(dc, chart);
        if (!dc.RectVisible(chart.GetRects().cell))
            continue;
        chart.Draw(dc, look, GetBenchmarkFor(chart));
        chart.DrawTitle(dc, look, chart.GetSymbolID() == m_hoveredID);
        if (const CRect mark = chart.GetAlertMarkRect(look); !mark.IsRectEmpty() && dc.RectVisible(mark))
            DrawAlertMark(*this, dc, {chart.GetSymbolID(), mark});
    }

    // PlaceScrollBar leaves the button empty when no scroll bar is shown.
    if (m_rotationButton.IsRectEmpty())
        return;
    const COLORREF ink = look.colors.GetColor(look.settings.m_cycleMode ? Color::Text : Color::ChartTimeLabel);
    if (look.settings.m_cycleMode)
        dc.FillSolidRect(m_rotationButton, MixColors(ground, ink, PRESSED_PERCENT));
    m_buttonImages.DrawTinted(&dc, ROTATION_IMAGE, m_rotationButton.TopLeft(), ink);
}

// Returns the pane's own settings for writing, even from const methods: Setup and ScrollTo store
// m_screenStart through it.
CMultiChartModeData& CMultiChartBase::GetSettings() const
{
    return m_pane.GetSettings<CMultiChartModeData>();
}

MChartLook CMultiChartBase::GetLook() const
{
    return {GetSettings(), m_pane.GetColorSet(), m_scaleTop, m_titleLayout};
}

int CMultiChartBase::GetListCount() const
{
    return m_pane.GetStockList() ? m_pane.GetStockList()->GetCount() : 0;
}

bool CMultiChartBase::IsPaging() const
{
    return GetListCount() > GetSettings().GetCellCount();
}

const CMChartData* CMultiChartBase::GetBenchmarkFor(const CMChartData& chart) const
{
    return m_benchmark && chart.TradesWith(*m_benchmark) ? &*m_benchmark : nullptr;
}

// The widest change on the screen, rounded up to a whole percent.
int CMultiChartBase::CalcScaleTop() const
{
    int widest = 0;
    for (const CMChartData& chart : m_charts)
        widest = std::max(widest, chart.GetWidestRatio());
    const auto hasBenchmark = [this](const CMChartData& chart) { return GetBenchmarkFor(chart) != nullptr; };
    // The benchmark may widen the scale only if at least one chart really draws it; otherwise the
    // lines would be flattened for nothing.
    if (m_benchmark && m_benchmark->GetWidestRatio() > widest && std::ranges::any_of(m_charts, hasBenchmark))
        widest = m_benchmark->GetWidestRatio();
    // 250 becomes 300, while 300 stays. 0 stays 0 and means that there is no scale: the labels and
    // the line of 0 are then left out.
    return (widest + PERCENT - 1) / PERCENT * PERCENT;
}

// The chart that needs the most room decides for all, so that the titles look alike. This relies
// on TitleLayout being ordered from the least to the most figures below.
TitleLayout CMultiChartBase::MeasureTitles() const
{
    TitleLayout layout = TitleLayout::OneLine;
    for (const CMChartData& chart : m_charts)
        layout = std::max(layout, chart.MeasureTitle(GetLook()));
    return layout;
}

// Places the scroll bar at the right, or below a single row of charts, with the button for rotation at its end.
// Returns the rest of the window.
CRect CMultiChartBase::PlaceScrollBar()
{
    const CMultiChartModeData& settings = GetSettings();
    const IMainFrame* mainFrame = GetMainFrame(this);
    // Without a main frame the bar depends on paging alone.
    const bool showsBar = IsPaging() && !(mainFrame && mainFrame->IsPlainFullScreen());
    const bool isSideways = settings.m_row == 1;
    m_horzBar.ShowWindow(showsBar && isSideways ? SW_SHOWNA : SW_HIDE);
    m_vertBar.ShowWindow(showsBar && !isSideways ? SW_SHOWNA : SW_HIDE);

    CRect rest = GetClientRect();
    // In a window of 400 by 300 the button takes the corner from (384, 284), a vertical bar the
    // 284 pixels above it, and the charts keep a width of 384. An empty button is never hit by the
    // mouse.
    m_rotationButton =
        showsBar ? CRect(rest.right - BAR_SIZE, rest.bottom - BAR_SIZE, rest.right, rest.bottom) : CRect();
    if (!showsBar)
        return rest;
    const CRect& button = m_rotationButton;
    CChartScrollBar& bar = isSideways ? m_horzBar : m_vertBar;
    bar.MoveWindow(isSideways ? CRect(0, button.top, button.left, button.bottom)
                              : CRect(button.left, 0, button.right, button.top));
    bar.SetScrollState(GetListCount(), settings.GetCellCount(), settings.m_screenStart);
    (isSideways ? rest.bottom : rest.right) -= BAR_SIZE;
    return rest;
}

// Draws the labels of the scale beside a chart; in a low chart without the label of 0.
void CMultiChartBase::DrawScaleLabels(CDC& dc, const CMChartData& chart) const
{
    const CFont& font = GetSettings().GetSmallerFont(FontKind::Digits).GetFont();
    const CRect& area = chart.GetRects().priceArea;
    // The strip tested for visibility starts at the window's left edge, because the labels lie
    // outside the cell.
    if (m_scaleTop == 0 || area.Height() <= font.GetHeight()
        || !dc.RectVisible({0, chart.GetRects().cell.top, area.left, chart.GetRects().cell.bottom}))
        return;
    const ScopedState state(dc);
    dc.SetFont(font);
    dc.SetBkMode(TRANSPARENT);
    for (const auto& [ratio, color] :
         {std::pair<int, int>{m_scaleTop, Color::PriceUp}, {0, Color::Title}, {-m_scaleTop, Color::PriceDown}}) {
        // With a font height of 12, the 0 is left out up to an area height of 24, where three
        // labels would have no gap between them.
        if (ratio == 0 && area.Height() <= 2 * font.GetHeight())
            continue;
        const CString text = FormatScaleLabel(ratio);
        dc.SetTextColor(m_pane.GetColorSet().GetColor(color));
        // Right-aligned, ending 2 pixels before the price area, and centred on the height of its
        // value.
        dc.TextOut(area.left - 2 - font.GetTextWidth(text), chart.RatioToY(ratio, m_scaleTop) - font.GetHeight() / 2,
                   text);
    }
}
