// COXChartWnd: columns, scale, scrolling and painting.
#include "charts/kline/kinds/OXChartWnd.h"

#include "charts/kline/settings/KChartModeData.h"
#include "platform/drawing/Scoped.h"
#include "ui/numbers/NumberTexts.h"

namespace {

// Edge of a cell in pixels, indexed by m_zoomStep; DEFAULT_ZOOM_STEP, 3, gives 8. The sizes must
// ascend, because OnPaneCommand takes one step down to fit more bars.
constexpr std::array CELL_SIZES{1, 2, 4, 8, 12};
constexpr int SMALLEST_SIGN = 4;  // pixels; smaller cells show a stroke instead of X or O
constexpr int LEAST_CELLS = 3;    // a window with fewer rows or columns shows no chart
constexpr int PAGE_CELLS = 4;
constexpr int THICKEST_PEN = 2;

// Gives COXChartData::CalcRule a price to derive the box size from: the last daily close, or the
// quote's reference if there are no daily bars.
int GetShareReference(const CStockKey& symbol)
{
    const SharedSeries<VELHistData> days = symbol.GetHistData(FREQ_DAY);
    return days.empty() ? symbol.GetQuote().reference : days.back().close;
}

// A rising column grows at its top and a falling one at its bottom, so the newest box is at that
// end.
OXPrice GetNewestBox(const OXColumn& column)
{
    return column.isRising ? column.top : column.bottom;
}

}  // namespace

int COXChartWnd::GetCellSize() const
{
    return CELL_SIZES[m_zoomStep];
}

// Higher rows are higher prices, so scrolling up adds boxes. The thumb position counts rows down
// from the top of the scale, as OnBarsReported reports it: with a scale top of 100 and boxes of 2,
// position 3 gives 94. The target may lie beyond the scale, since Place limits it.
void COXChartWnd::OnVScroll(UINT code, int trackPosition)
{
    if (!m_topPrice)
        return;
    const OXPrice box = m_data.GetBoxSize();
    switch (code) {
    case SB_LINEUP: return ScrollToPrice(*m_topPrice + box);
    case SB_LINEDOWN: return ScrollToPrice(*m_topPrice - box);
    case SB_PAGEUP: return ScrollToPrice(*m_topPrice + PAGE_CELLS * box);
    case SB_PAGEDOWN: return ScrollToPrice(*m_topPrice - PAGE_CELLS * box);
    case SB_TOP: return ScrollToPrice(m_scaleTop);
    case SB_BOTTOM: return ScrollToPrice(m_scaleBottom);
    case SB_THUMBPOSITION:
    case SB_THUMBTRACK: return ScrollToPrice(m_scaleTop - trackPosition * box);
    }
}

// Scrolls by `count` columns. The range of prices changes only if a column in view would lie completely outside.
void COXChartWnd::ScrollBars(int count)
{
    if (!GetOwnView().ScrollBy(count))
        return;
    // With a top row of 100, 10 rows and boxes of 2, the rows run from 100 to 82. A column whose
    // top is 80 lies outside, one whose top is 82 is still in view.
    const auto isOutside = [&](const OXColumn& column) {
        return column.bottom > *m_topPrice || column.top <= *m_topPrice - GetRowCount() * m_data.GetBoxSize();
    };
    if (m_topPrice && std::ranges::any_of(GetShownColumns(), isOutside))
        m_topPrice.reset();
    CalcCurrentTA();
}

// More bars means smaller cells, so the step goes down. Steps beyond either end of CELL_SIZES are
// ignored, and commands other than these two restore the default size.
void COXChartWnd::OnPaneCommand(UINT command)
{
    const int wanted = command == ChartCommand::MoreBars    ? m_zoomStep - 1
                       : command == ChartCommand::FewerBars ? m_zoomStep + 1
                                                            : DEFAULT_ZOOM_STEP;
    if (wanted < 0 || wanted >= std::ssize(CELL_SIZES))
        return;
    m_zoomStep = wanted;
    // Another cell size changes the number of rows that fit, so ChooseTopPrice has to pick the top
    // row again.
    m_topPrice.reset();
    GetOwnView().ScrollBy(GetView().GetSlotCount());
    RecalcLayout();
}

// Without a symbol, or for a spread, m_data and m_loadedAs both end up empty. UpdateSlots and
// MeasureScale take the empty key as a sign that nothing is loaded.
void COXChartWnd::BuildSlots(const CStockKey* symbol)
{
    const CKChartModeData& settings = GetKChartModeData();
    CString loadedAs;
    m_data = {};
    if (symbol && !symbol->IsSpread()) {
        const auto rule = COXChartData::CalcRule(settings.GetMainSetting(settings.m_freq).OX,
                                                 GetShareReference(*symbol), symbol->GetDecimalPt());
        m_data.Load(m_model.GetBars(), rule);
        loadedAs =
            fmt::format("{} {} {} {}", symbol->GetID().c_str(), m_model.GetFrequency(), rule.boxSize, rule.reversal);
    }
    // A slot number means another column once the symbol, frequency or rule differs, so the old
    // scroll position is dropped. Loading again with an equal key keeps it.
    if (std::exchange(m_loadedAs, loadedAs) != loadedAs)
        GetOwnView() = {};
    // A top price chosen by scrolling survives the reload only while older columns are in view.
    if (GetView().ShowsNewestBar())
        m_topPrice.reset();
    MeasureScale();
}

// Updates the columns after new trades. If the newest box was in view, the rows scroll to keep it there.
std::optional<int> COXChartWnd::UpdateSlots(int firstChangedBar)
{
    if (m_loadedAs.empty())
        return std::nullopt;
    const std::vector<OXColumn>& columns = m_data.GetColumns();
    // This must be worked out before RefreshLive changes the newest box. GetTopPriceShowing
    // returns the top price unchanged only if the box is already in a row: with 10 rows, boxes of
    // 2 and the newest box at 90, top prices from 90 to 108 pass, while 110 becomes 108 and fails.
    const bool follows = m_topPrice && !columns.empty() && GetView().ShowsNewestBar()
                         && GetTopPriceShowing(GetNewestBox(columns.back()), *m_topPrice) == m_topPrice;
    const std::optional<int> changed = m_data.RefreshLive(m_model.GetBars(), firstChangedBar);
    MeasureScale();
    if (columns.empty())
        m_topPrice.reset();
    else if (follows)
        m_topPrice = GetTopPriceShowing(GetNewestBox(columns.back()), *m_topPrice);
    return changed;
}

ChartFrame::Measures COXChartWnd::GetMeasures() const
{
    ChartFrame::Measures measures = CAreaChartWnd::GetMeasures();
    if (measures.axisWidth > 0)
        measures.axisWidth = m_look.fonts.digits.GetTextWidth(GetLabelDecimals() > 0 ? "99999.9999" : "999999.");
    measures.axisFontHeight = 0;
    return measures;
}

// Settles m_topPrice before anything reads it: the labels, the scroll bar and DrawColumn all count
// rows from it. Returns no places if too few cells fit or there is neither a column nor a
// reference point.
ChartPlaces COXChartWnd::Place(const CStockKey&)
{
    const int cell = GetCellSize(), rows = GetRowCount(), columns = GetRoom().fitting;
    if (rows < LEAST_CELLS || columns < LEAST_CELLS || (m_data.GetColumns().empty() && !m_reference))
        return {};

    // The distance from the top row to the bottom row, hence one box less than the number of rows.
    const OXPrice height = (rows - 1) * m_data.GetBoxSize();
    // The scale top is applied last, so it wins if the scale is shorter than the window. For a
    // scale from 100 to 90, boxes of 2 and 10 rows, the lower limit is 108 and the result 100,
    // with empty rows below. std::clamp would not allow such crossed limits.
    m_topPrice = std::min(std::max(m_topPrice ? *m_topPrice : ChooseTopPrice(), m_scaleBottom + height), m_scaleTop);

    const CRect& chart = m_frame.chart;
    // The plot holds whole cells only and stands on the bottom border. A chart 100 pixels high
    // with cells of 8 gets 12 rows, and the 2 spare pixels stay above them.
    const CRect plot(CPoint(chart.left + 1, chart.bottom - 1 - rows * cell), CSize(columns * cell, rows * cell));
    // A price lies at the top edge of its row, so the range ends one box below the last row: 10
    // rows of 2 from 100 span 100 to 80, though the last row is 82.
    const TARange range{static_cast<double>(*m_topPrice),
                        static_cast<double>(*m_topPrice - height - m_data.GetBoxSize())};
    ChartPlaces places;
    places.areas = {{chart, plot, {}, {range}}};
    places.placeWidth = cell;
    places.prices = {plot, range};
    places.priceLabels = PlaceLabels(plot);
    return places;
}

// Both ends of the scale count as rows: 100 to 60 in boxes of 2 makes 21. The check for empty
// places also protects the access to m_topPrice, which Place has set whenever it returns places.
void COXChartWnd::OnBarsReported()
{
    const int rows = m_places.IsEmpty() ? 0 : RowsBetween(m_scaleTop, m_scaleBottom) + 1;
    GetHost().UpdateVertScrollBar(rows, std::min(GetRowCount(), rows),
                                  rows > 0 ? RowsBetween(m_scaleTop, *m_topPrice) : 0);
}

void COXChartWnd::DrawSeries(CDC& dc, const CChartPainter&)
{
    const ScopedState state(dc);
    const ScopedClip clip(dc, m_frame.chart.Deflated(1, 1));
    const CRect& plot = m_places.areas[MAIN_AREA].plot;
    // MeasureScale sets m_reference only while there are no columns, so it stands alone at the
    // left edge.
    if (m_reference)
        DrawColumn(dc, *m_reference, plot.left);
    for (int slot = GetView().GetFirst(); slot <= GetLastShownSlot(); ++slot)
        DrawColumn(dc, m_data.GetColumns()[slot], plot.left + (slot - GetView().GetFirst()) * GetCellSize());
}

int COXChartWnd::GetPageSlots() const
{
    return PAGE_CELLS;
}

BOOL COXChartWnd::OnWndMsg(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result)
{
    // The rows must scroll before the base class handles the key, or the inspector would meet the
    // old edge of the view.
    if (message == WM_KEYDOWN)
        RevealAhead(static_cast<UINT>(wParam));
    return CPatternChartWnd::OnWndMsg(message, wParam, lParam, result);
}

// Has to run after each change of m_data, because Place and the scroll bar rely on these limits.
// They span all columns, not just those in view, or else the boxes of the reference point.
void COXChartWnd::MeasureScale()
{
    const std::vector<OXColumn>& columns = m_data.GetColumns();
    m_reference = columns.empty() && !m_loadedAs.empty() ? m_data.GetReferencePoint(m_model.GetBars()) : std::nullopt;
    m_scaleTop =
        columns.empty() ? m_reference.value_or(OXColumn()).top : std::ranges::max(columns, {}, &OXColumn::top).top;
    m_scaleBottom = columns.empty() ? m_reference.value_or(OXColumn()).bottom
                                    : std::ranges::min(columns, {}, &OXColumn::bottom).bottom;
}

int COXChartWnd::RowsBetween(OXPrice higher, OXPrice lower) const
{
    // the largest number of rows; more would overflow when counted in pixels
    constexpr OXPrice MOST = std::numeric_limits<int>::max() / 16;
    // The result is negative if `higher` is in fact the lower price, which DrawColumn makes use
    // of. The clamp comes before the cast to int, and even the largest count times the largest
    // cell, 12, still fits an int.
    return static_cast<int>(std::clamp((higher - lower) / m_data.GetBoxSize(), -MOST, MOST));
}

// The span points into m_data and is valid only until the columns change. The first slot in view
// must not lie beyond the last column.
std::span<const OXColumn> COXChartWnd::GetShownColumns() const
{
    return std::span(m_data.GetColumns()).first(GetLastShownSlot() + 1).subspan(GetView().GetFirst());
}

// The price of the top row: the highest box in view, or lower when the newest box would then be cut off below.
OXPrice COXChartWnd::ChooseTopPrice() const
{
    if (m_reference)
        return m_scaleTop;
    const std::span<const OXColumn> shown = GetShownColumns();
    const OXPrice highest = std::ranges::max(shown, {}, &OXColumn::top).top;
    // The inner call brings the bottom of the newest column into view, the outer one its newest
    // box, which takes precedence. With 10 rows of 2 and a rising column from 60 to 100, the inner
    // call gives 78 and the outer one goes back to 100.
    return GetTopPriceShowing(GetNewestBox(shown.back()), GetTopPriceShowing(shown.back().bottom, highest));
}

// Moves the top row no further than needed to give `price` a row. The limit of 0 keeps the upper
// bound from falling below the lower one when no row fits.
OXPrice COXChartWnd::GetTopPriceShowing(OXPrice price, OXPrice topPrice) const
{
    return std::clamp(topPrice, price, price + std::max(GetRowCount() - 1, 0) * m_data.GetBoxSize());
}

void COXChartWnd::ScrollToPrice(OXPrice topPrice)
{
    if (std::exchange(m_topPrice, topPrice) != topPrice)
        CalcKChartInfo();
}

// Scrolls to where `key` will move the inspector, since the inspector can't leave the view.
void COXChartWnd::RevealAhead(UINT key)
{
    const std::optional<ChartPlace> place = GetInspectedPlace();
    // The codes of the four arrow keys are consecutive, from VK_LEFT to VK_DOWN, so one range
    // check covers them.
    if (!place || !m_topPrice || key < VK_LEFT || key > VK_DOWN)
        return;
    const bool isSideways = key == VK_LEFT || key == VK_RIGHT;
    const int slot = std::clamp(place->point.bar + (key == VK_LEFT ? -1 : 1), 0, GetBarCount(MAIN_AREA) - 1);
    const double price =
        isSideways ? GetBar(MAIN_AREA, slot).value : StepValue(MAIN_AREA, place->point.value, key == VK_UP ? -1 : 1);
    const OXPrice box = m_data.GetBoxSize();
    // The integer division rounds down to a box price: 97 becomes 96 with boxes of 2.
    ScrollToPrice(GetTopPriceShowing(static_cast<OXPrice>(price) / box * box, *m_topPrice));
}

std::vector<PriceLabel> COXChartWnd::PlaceLabels(const CRect& plot) const
{
    const int height = m_look.fonts.digits.GetHeight();
    std::vector<PriceLabel> labels;
    // `free` is the first pixel below the last label, and rows whose label would overlap it are
    // skipped. With cells of 8 and digits 12 high, row 1 takes pixels 2 to 13, row 2 would start
    // at 10 and is left out, and row 3 starts at 18 and fits.
    for (int row = 1, free = plot.top; row < GetRowCount(); ++row) {
        const OXPrice price = *m_topPrice - row * m_data.GetBoxSize();
        const int y = plot.top + row * GetCellSize();
        if (price <= 0 || y - height / 2 < free || y + height / 2 > plot.bottom)
            continue;
        labels.push_back({y, FormatFixed(static_cast<double>(price) / OX_ONE, GetLabelDecimals())});
        free = y - height / 2 + height;
    }
    return labels;
}

int COXChartWnd::GetLabelDecimals() const
{
    return m_data.GetBoxSize() % OX_ONE == 0 ? 0 : OX_DECIMALS;
}

void COXChartWnd::DrawColumn(CDC& dc, const OXColumn& column, int left) const
{
    const int cell = GetCellSize(), top = m_places.areas[MAIN_AREA].plot.top;
    // A column that starts above the window gives a negative row, which becomes 0. With a top row
    // of 100 and boxes of 2, a column from 104 to 94 fills rows 0 to 3.
    const int first = std::max(RowsBetween(*m_topPrice, column.top), 0);
    // Raising the bottom to at least one box keeps cells at a price of zero or less from being
    // drawn.
    const int last =
        std::min(RowsBetween(*m_topPrice, std::max(column.bottom, m_data.GetBoxSize())), GetRowCount() - 1);
    const CRect cells(left, top + first * cell, left + cell, top + (last + 1) * cell);
    if (first > last || !dc.RectVisible(cells.Inflated(1, 1)))
        return;

    const COLORREF color = m_model.GetChartColor(m_reference       ? Color::PriceNormal
                                                 : column.isRising ? Color::PriceUp
                                                                   : Color::PriceDown);
    if (cell < SMALLEST_SIGN)
        return dc.FillSolidRect(left, cells.top, 1, cells.Height(), color);
    dc.SetPen({PS_SOLID, m_reference ? 1 : std::min(m_look.lineWidth, THICKEST_PEN), color});
    for (int y = cells.top; y < cells.bottom; y += cell)
        DrawBox(dc, {left, y}, column);
}

void COXChartWnd::DrawBox(CDC& dc, CPoint topLeft, const OXColumn& column) const
{
    const int cell = GetCellSize();
    const auto [x, y] = topLeft;
    if (m_reference) {
        // LineTo leaves out its end point, so strokes that end at x + cell stay inside the cell.
        // Pixel column x remains empty and separates neighbouring signs.
        dc.MoveTo(x + 1, y + cell / 2);
        dc.LineTo(x + cell, y + cell / 2);
    } else if (column.isRising) {
        dc.MoveTo(x + 1, y + 1);
        dc.LineTo(x + cell, y + cell);
        dc.MoveTo(x + 1, y + cell - 1);
        dc.LineTo(x + cell, y);
    } else {
        const CPoint start(x + cell / 2, y + 2);
        // Equal start and end points make Arc draw the full ellipse. Unlike Ellipse, it doesn't
        // fill the inside.
        dc.Arc({x + 1, y + 1, x + cell, y + cell}, start, start);
    }
}
