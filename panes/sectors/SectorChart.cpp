/*
 * Draws a bar and a name for each row of the pane's grid and lets the mouse pick a row by them.
 * The layout is not stored: Plan computes it anew for OnPaint and for HitTest, so that the mouse
 * meets what is drawn. The row number ties slots, labels and grid together, so their order must
 * stay the same. Mouse moves and leaving set m_hotRow through SetHotRow; the cursor and the colour
 * of the names follow it.
 */
#include "panes/sectors/SectorChart.h"

#include "app/MainFrameInterface.h"
#include "panes/sectors/SectorPaneWnd.h"
#include "platform/controls/ControlLook.h"
#include "platform/core/Encoding.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "platform/windows/WindowDC.h"
#include "ui/grid/FieldColors.h"
#include "ui/numbers/NumberTexts.h"
#include "ui/style/ColorSet.h"

#include <cmath>

namespace {

constexpr UINT IDS_BAR_TIP = 28497;
constexpr int WHOLE_NAMES = 100;  // stands for names that are not cut: none has so many letters

}  // namespace

const MessageMap CSectorChart::s_messages{&CWnd::s_messages,
                                          {
                                              {WM_CREATE, &CSectorChart::OnCreate},
                                              {WM_PAINT, &CSectorChart::OnPaint},
                                              {WM_MOUSEMOVE, &CSectorChart::OnMouseMove},
                                              {WM_MOUSELEAVE, &CSectorChart::OnMouseLeave},
                                              {WM_SETCURSOR, &CSectorChart::OnSetCursor},
                                              {WM_LBUTTONDOWN, &CSectorChart::OnLButtonDown},
                                              {WM_LBUTTONDBLCLK, &CSectorChart::OnLButtonDblClk},
                                              {WM_COLOR_SET_CHANGED, &CSectorChart::OnColorSetChanged},
                                          }};

CSectorChart::CSectorChart(CSectorPaneWnd& pane)
    : m_pane(pane)
{
}

CStockKey* CSectorChart::GetStockKeyAt(CPoint point) const
{
    // HitTest wants client coordinates. It looks at the geometry alone, so a hidden chart has to
    // be ruled out here.
    ScreenToClient(&point);
    const int row = IsWindowVisible() ? HitTest(point) : -1;
    return row < 0 ? nullptr : m_pane.GetGrid().GetRowStockKey(row);
}

INT_PTR CSectorChart::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    const int row = HitTest(point);
    const auto value = row < 0 ? std::nullopt : m_pane.GetChartValue(m_pane.GetGrid().GetRowStockKey(row));
    // A row without a value has no tip, although HitTest finds its slot.
    if (!value)
        return -1;
    const CSectorModeData& settings = m_pane.Settings();
    // Type 0 asks for the title of 2, type 1 for that of 4, and so on. Percent signs at the end of
    // the title are cut off.
    const CString measure = LoadString(GetSectorColumnTitleID(2 + 2 * settings.m_type)).TrimRight("%");
    if (info)
        *info = {m_hWnd,
                 static_cast<UINT_PTR>(row + 1),
                 {},
                 Format(LoadString(IDS_BAR_TIP), LoadString(settings.GetNameTitleID()), m_pane.GetRowDisplayName(row),
                        measure, *value)};
    // Tool ids start at 1 for row 0, the same number as in `info`; -1 stands for no tool.
    return row + 1;
}

int CSectorChart::OnCreate(CREATESTRUCT* cs)
{
    m_tips.Create(this);
    m_tips.AddHitTestTool(this);
    return CWnd::OnCreate(cs);
}

void CSectorChart::OnPaint()
{
    // Must be created even if nothing but the background is drawn: it validates the window, else
    // Windows would go on sending WM_PAINT.
    CPaintDC dc(this);
    dc.FillSolidRect(GetClientRect(), m_pane.GetColorSet().GetColor(Color::BG));
    const Layout layout = Plan();
    if (layout.rowCount == 0)
        return;
    const CPlotPainter painter(dc, m_pane.GetColorSet(), m_pane.Settings().GetSmallerFont(FontKind::BoldDigits));
    DrawVerticalTitle(dc);
    painter.DrawFrame(layout.scale.rect);
    const CSectorGrid& grid = m_pane.GetGrid();
    // Also true for a grid without rows. The title and the frame are drawn by then, so they stay
    // visible around the notice.
    if (std::ranges::none_of(std::views::iota(0, grid.GetRowCount()),
                             [&](int row) { return m_pane.GetChartValue(grid.GetRowStockKey(row)).has_value(); }))
        return painter.DrawNoData(layout.scale.rect);
    DrawAxis(painter, layout);
    DrawBars(dc, layout);
    DrawLabels(dc, layout);
}

void CSectorChart::OnMouseMove(UINT /*flags*/, CPoint point)
{
    // Windows sends WM_MOUSELEAVE once for each request, so it is asked for again at each move.
    // Without it the last name would stay highlighted after the mouse has left.
    TrackMouseEvent();
    SetHotRow(HitTest(point));
}

BOOL CSectorChart::OnSetCursor(CWnd* under, UINT hitTest, UINT message)
{
    if (CWnd::OnSetCursor(under, hitTest, message) || m_hotRow < 0)
        return FALSE;
    // The row is the one that the last mouse move found, which saves another Plan.
    SetCursor(LoadCursor(IDC_HAND));
    return TRUE;
}

void CSectorChart::OnLButtonDown(UINT /*flags*/, CPoint point)
{
    if (const int row = HitTest(point); row >= 0) {
        const CString id = m_pane.GetGrid().GetRowSymbolID(row);
        m_pane.GetGrid().SelectSymbol(id);
        m_pane.SetPageSymbol(id, FALSE, TRUE);
    }
}

void CSectorChart::OnLButtonDblClk(UINT /*flags*/, CPoint point)
{
    // Windows sends WM_LBUTTONDOWN for the first click of the pair, so OnLButtonDown has already
    // selected the row in the grid.
    if (const int row = HitTest(point); row >= 0)
        m_pane.SetPageSymbol(m_pane.GetGrid().GetRowSymbolID(row), TRUE, TRUE);
}

// Computes where everything lies. Names are shown whole in one line if they fit, else in two lines, else cut to two
// letters, then to one.
CSectorChart::Layout CSectorChart::Plan() const
{
    const CFontRef& font = m_pane.Settings().GetFont(FontKind::Text);
    const CRect client = GetClientRect();
    // The number of grid lines that fit with two text heights for each. A height of 200 and a font
    // of 16 give 6, hence 5 grid lines below. The counts are odd, so that one line falls on the
    // middle, which is 0 on a scale from -reach to reach.
    const int lines = client.Height() / (2 * font.GetHeight());
    const int count = m_pane.GetGrid().GetRowCount();
    const double largest = m_pane.GetLargestChartValue();
    // A largest value of 2.3 makes the scale run from -3 to 3. Without a positive value it runs
    // from -5 to 5.
    const double reach = largest > 0 ? std::ceil(largest) : 5;

    Layout layout;
    layout.scale.low = IsShare() ? 0 : -reach;
    layout.scale.high = IsShare() ? 100 : reach;
    const int labelWidth =
        m_pane.Settings().GetSmallerFont(FontKind::BoldDigits).CalcTextSize(FormatFixed(-reach, 1)).cx;
    // A reference into `layout`: the bottom, 0 for now, is set by each attempt below. The left
    // margin holds the vertical title and the labels of the axis.
    CRect& plot = layout.scale.rect;
    plot = {2 * font.GetCjkWidth() + labelWidth + 4 * Measure::cellPadding, font.GetHeight() / 2 + Measure::cellPadding,
            client.right - 2 * Measure::cellPadding, 0};
    // An empty layout has rowCount 0, which ends OnPaint early, and no slots, so HitTest finds
    // nothing.
    if (lines < 3 || plot.Width() < 12)
        return {};
    layout.rowCount = lines >= 11 ? 11 : lines >= 5 ? 5 : 3;

    // Two lines of names take height from the plot, so each attempt builds the slots again.
    // FitLabels returns a label for each slot or none, hence the comparison of sizes. If the last
    // attempt fails too, the bars are kept without names.
    for (const auto& [lineCount, letters] : {std::pair{1, WHOLE_NAMES}, {2, WHOLE_NAMES}, {2, 2}, {2, 1}}) {
        plot.bottom = client.bottom - lineCount * font.GetHeight() - Measure::cellPadding;
        layout.slots.clear();
        // Multiplies before dividing, so that slots join without gaps: a width of 100 for 3 rows
        // gives edges at 0, 33, 66 and 100.
        for (int row = 0; row < count; ++row)
            layout.slots.emplace_back(plot.left + plot.Width() * row / count, plot.top,
                                      plot.left + plot.Width() * (row + 1) / count, plot.bottom);
        layout.labels = FitLabels(layout.slots, lineCount, letters);
        if (layout.labels.size() == layout.slots.size())
            break;
    }
    return layout;
}

std::vector<CSectorChart::Label> CSectorChart::FitLabels(const std::vector<CRect>& slots, int lineCount,
                                                         int letters) const
{
    const CFontRef& font = m_pane.Settings().GetFont(FontKind::Text);
    std::vector<Label> labels;
    for (int row = 0; row < std::ssize(slots); ++row) {
        // A Chinese letter has length 2 in Big5, hence twice `letters`.
        const CString text = CutToBig5Length(m_pane.GetRowDisplayName(row), 2 * letters);
        const CSize size = font.CalcTextSize(text);
        // Centred below the slot, but moved left where it would leave the window on the right.
        const int left = std::min(slots[row].CenterPoint().x - size.cx / 2, GetClientRect().right - size.cx);
        // Neighbours on one line are `lineCount` rows apart: with two lines, row 2 is compared
        // with row 0. A gap under 2 pixels rejects the whole attempt.
        if (row >= lineCount && left < labels[row - lineCount].rect.right + 2)
            return {};
        labels.push_back({text, {CPoint(left, slots[row].bottom + 2 + row % lineCount * font.GetHeight()), size}});
    }
    return labels;
}

int CSectorChart::HitTest(CPoint point) const
{
    const Layout layout = Plan();
    for (int row = 0; row < std::ssize(layout.slots); ++row) {
        // The full height of a slot counts, so that a short bar is easy to hit. Labels are either
        // missing altogether or as many as the slots, so one index serves both.
        if (layout.slots[row].PtInRect(point) || (!layout.labels.empty() && layout.labels[row].rect.PtInRect(point)))
            return row;
    }
    return -1;
}

void CSectorChart::SetHotRow(int row)
{
    // Repaints when the row changes, not at each mouse move.
    if (std::exchange(m_hotRow, row) != row)
        Invalidate();
}

bool CSectorChart::IsShare() const
{
    return m_pane.Settings().m_type == CSectorModeData::BY_SHARE;
}

void CSectorChart::DrawVerticalTitle(CDC& dc) const
{
    const CFontRef& font = m_pane.Settings().GetFont(FontKind::Text);
    CString rest = LoadString(m_pane.Settings().GetChartNameID()) + "%";
    // One text line for each two units of Big5 length, rounded up: four Chinese letters and the
    // percent sign have length 9 and take 5 lines. A title taller than the window gets a negative
    // top and is not drawn.
    const int height = (Big5Length(rest) + 1) / 2 * font.GetHeight();
    const CPlotPainter painter(dc, m_pane.GetColorSet(), font);
    for (int top = (GetClientRect().Height() - height) / 2; top >= 0 && !rest.empty(); top += font.GetHeight()) {
        const CString letter = CutToBig5Length(rest, 2);
        painter.DrawText(letter, {CPoint(Measure::cellPadding, top), CSize(2 * font.GetCjkWidth(), font.GetHeight())},
                         Color::QuoteTitle, DT_CENTER);
        rest.erase(0, letter.size());
    }
}

void CSectorChart::DrawAxis(const CPlotPainter& painter, const Layout& layout) const
{
    const PlotScale& scale = layout.scale;
    for (int row = 0; row < layout.rowCount; ++row) {
        const double value = scale.GetValueOfRow(row, layout.rowCount);
        painter.DrawGridRow(scale.rect, scale.ToY(value));
        painter.DrawLeftLabel(FormatFixed(value, IsShare() ? 0 : 1), scale.rect, scale.ToY(value), Color::Text);
    }
    // Drawn after the grid lines, so that the zero line lies on top of them.
    painter.DrawLine(std::array{CPoint(scale.rect.left, scale.ToY(0)), CPoint(scale.rect.right, scale.ToY(0))},
                     Color::PreCloseLine, 1);
}

void CSectorChart::DrawBars(CDC& dc, const Layout& layout) const
{
    for (int row = 0; const CRect& slot : layout.slots) {
        // The row moves on here, before a bar may be skipped, to stay in step with the slots. A
        // missing value counts as 0 and gets no bar.
        const double value = m_pane.GetChartValue(m_pane.GetGrid().GetRowStockKey(row++)).value_or(0);
        if (value == 0)
            continue;
        const int base = layout.scale.ToY(0), end = layout.scale.ToY(value);
        // The bar takes the middle half: 20 pixels of a slot of 40.
        CRect bar = slot.Deflated(slot.Width() / 4, 0);
        // Keeps a bar at least one pixel high, however small its value, and leaves the zero line
        // itself uncovered: a bar upwards ends just above it, a bar downwards starts just below
        // it.
        bar.top = value > 0 ? std::min(end, base - 1) : base + 1;
        bar.bottom = value > 0 ? base : std::max(end, base + 1) + 1;
        dc.FillSolidRect(bar, m_pane.GetColorSet().GetColor(IsShare()   ? Color::Volume
                                                            : value > 0 ? Color::ChartPriceUp
                                                                        : Color::ChartPriceDown));
    }
}

void CSectorChart::DrawLabels(CDC& dc, const Layout& layout) const
{
    const CColorSet& colors = m_pane.GetColorSet();
    dc.SetFont(m_pane.Settings().GetFont(FontKind::Text).GetFont());
    for (int row = 0; const Label& label : layout.labels) {
        dc.SetTextColor(row == m_hotRow ? colors.GetColor(Color::NewsMouseOver)
                                        : GetSymbolNameColor(m_pane.GetGrid().GetRowSymbolID(row), &colors));
        dc.DrawText(label.text, label.rect, DT_CELL);
        ++row;
    }
}
