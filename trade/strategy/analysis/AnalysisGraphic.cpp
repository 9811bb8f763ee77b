/*
 * Draws the shown lines of the model as curves over the index price, with two axes, a crosshair
 * and a tip beside the pointer. Refresh caches the lines and derives from them the scale and the
 * widest axis label, on which GetPlot and Place depend; painting, crosshair and tip all use these
 * two for their coordinates. The cached lines hold spans, not copies of the points, so Refresh has
 * to follow every new result before the next paint or mouse move.
 */
#include "trade/strategy/analysis/AnalysisGraphic.h"

#include "platform/controls/Control.h"
#include "platform/controls/DropDown.h"
#include "platform/drawing/Scoped.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/WindowDC.h"
#include "ui/style/ColorSet.h"

#include <cmath>

namespace {

constexpr UINT IDS_INDEX = 37352;       // 指數
constexpr UINT IDS_GREEKS = 37362;      // 到期風險衡量係數
constexpr UINT IDS_AT_POINTER = 37363;  // 指標

// tipHeadLines has to match the number of entries that ShowTip puts before those of the curves.
constexpr int tipHeadLines = 3, mostColors = CColorSet::SERIES_COLOR_COUNT, mostValueLabels = 21, priceLabelUnit = 100;
constexpr CSize tipOffset{11, 22};
// The axis has room for numbers of this size, so that the plot doesn't move when the numbers get longer.
constexpr double usualScale = 99999;

const CFont& GetAxisFont()
{
    return GetThemeFont(ThemeFont::PageTab);
}

}  // namespace

// A mouse move over the tip hides it, so that the next one reaches the window beneath.
const MessageMap CAnalysisGraphicTipWindow::s_messages{&CWnd::s_messages,
                                                       {
                                                           {WM_PAINT, &CAnalysisGraphicTipWindow::OnPaint},
                                                           {WM_MOUSEMOVE, &CAnalysisGraphicTipWindow::OnMouseMove},
                                                       }};

// Creates the window at the first call and reuses it later. The bold font is measured for all
// entries because the head lines are drawn in it, and the sample number reserves room for the
// value, which shares a line with the name.
void CAnalysisGraphicTipWindow::Show(CWnd& owner, std::vector<Entry> entries, CPoint screenPoint)
{
    if (!m_hWnd)
        CDropDown::CreatePopup(*this, owner);
    m_entries = std::move(entries);
    const CFont font = GetThemeFont().WithWeight(FW_BOLD);
    int width = 0;
    for (const Entry& entry : m_entries)
        width = std::max(width, font.GetTextWidth(entry.name + " -999999.9999"));
    const CSize size(width + 4 * Measure::cellPadding,
                     static_cast<int>(m_entries.size()) * font.GetHeight() + 3 * Measure::cellPadding);

    // Near the lower right corner, the move into the work area can push the tip under the pointer,
    // where its own OnMouseMove would hide it. Then it goes to the upper left instead: for a
    // pointer at (1900, 1000) and a tip of 200 x 100, to (1689, 878).
    CRect place = MovedIntoWorkArea({screenPoint + tipOffset, size});
    if (place.PtInRect(screenPoint))
        place = MovedIntoWorkArea({screenPoint - tipOffset - size, size});
    MoveWindow(place);
    // Shown without activation, so that the graph keeps the focus and its arrow keys.
    ShowWindow(SW_SHOWNA);
    Invalidate();
}

void CAnalysisGraphicTipWindow::OnPaint()
{
    CPaintDC dc(this);
    dc.FillSolidRect(GetClientRect(), GetTheme().panel);
    dc.FrameSolidRect(GetClientRect(), GetTheme().line);
    dc.SetBkMode(TRANSPARENT);
    CRect line = GetClientRect().Deflated(Measure::cellPadding, Measure::cellPadding);
    for (int index = 0; const Entry& entry : m_entries) {
        // The rule is drawn above the third entry, which names the value. The index is advanced
        // below, in the choice of the font: entries 0 to 2 are bold, the curves' entries normal.
        if (index == tipHeadLines - 1)
            dc.FillSolidRect(line.left, line.top, line.Width(), 1, GetTheme().line);
        dc.SetFont(GetThemeFont().WithWeight(index++ < tipHeadLines ? FW_BOLD : FW_NORMAL));
        dc.SetTextColor(entry.color);
        line.bottom = line.top + dc.GetFont().GetHeight();
        dc.DrawText(entry.name, line, DT_CELL);
        dc.DrawText(entry.value, line, DT_CELL | DT_RIGHT);
        line.top = line.bottom;
    }
}

const MessageMap CAnalysisGraphic::s_messages{&CWnd::s_messages,
                                              {
                                                  {WM_PAINT, &CAnalysisGraphic::OnPaint},
                                                  {WM_MOUSEMOVE, &CAnalysisGraphic::OnMouseMove},
                                                  {WM_MOUSELEAVE, &CAnalysisGraphic::OnMouseLeave},
                                                  {WM_LBUTTONDOWN, &CAnalysisGraphic::OnLButtonDown},
                                                  {WM_GETDLGCODE, &CAnalysisGraphic::OnGetDlgCode},
                                                  {WM_KEYDOWN, &CAnalysisGraphic::OnKeyDown},
                                              }};

void CAnalysisGraphic::Refresh()
{
    m_lines = m_model.GetShownLines();
    m_scale = 0;
    // The scale is the largest absolute value of all shown lines, so the curves share one scale
    // and zero stays in the middle of the plot.
    const auto value = CAnaList::GetValueKinds()[m_model.valueKind].value;
    for (const CAnaList::Line& line : m_lines) {
        for (const OptionCalcEng::Point& point : line.points)
            m_scale = std::max(m_scale, std::abs(point.*value));
    }
    // GetPlot takes its left margin from this text. The number is negative to include the minus
    // sign; a scale of 1200 still reserves room for -99999, while 250000 widens the margin.
    m_widestLabel = FormatValue(-std::max(m_scale, usualScale)) + " ";
    // The crosshair and the tip belong to the old lines; this removes them and also requests the
    // repaint.
    OnMouseLeave();
}

void CAnalysisGraphic::OnPaint()
{
    CPaintDC dc(this);
    const Theme& theme = GetTheme();
    dc.FillSolidRect(GetClientRect(), theme.ground);
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(theme.label);
    const CRect plot = GetPlot();
    // The drawing functions read m_lines[0] and divide by the plot's width, so neither may be
    // empty beyond this point.
    if (m_lines.empty() || plot.IsRectEmpty()) {
        dc.SetFont(GetThemeFont());
        dc.DrawText(m_model.DescribeWhatIsMissing(), GetClientRect(), DT_CELL | DT_CENTER);
        return;
    }

    dc.SetFont(GetAxisFont());
    dc.SetPen({PS_DOT, 1, theme.grid});
    DrawValueAxis(dc);
    DrawPriceAxis(dc);
    dc.SetPen({PS_DOT, 1, theme.label});
    dc.DrawLine({plot.left, ValueToY(0)}, {plot.right, ValueToY(0)});
    DrawCurves(dc);
    if (m_cursor) {
        dc.SetPen({PS_DOT, 1, theme.accent});
        dc.DrawLine({plot.left, m_cursor->y}, {plot.right, m_cursor->y});
        dc.DrawLine({m_cursor->x, plot.top}, {m_cursor->x, plot.bottom});
    }
    dc.SetPen({PS_SOLID, 1, theme.line});
    dc.Polyline(std::array{plot.BottomRight(), CPoint(plot.left, plot.bottom), plot.TopLeft()});
}

void CAnalysisGraphic::OnMouseMove(UINT, CPoint point)
{
    // The margins count as outside, which also guarantees ShowTip a valid index.
    if (m_lines.empty() || !GetPlot().PtInRect(point))
        return OnMouseLeave();
    // Only the first move into the plot takes the focus, which the arrow keys need.
    if (!std::exchange(m_cursor, point))
        SetFocus();
    // Windows ends the tracking with each WM_MOUSELEAVE, so it has to be requested again.
    TrackMouseEvent();
    Invalidate();
    ShowTip(point);
}

void CAnalysisGraphic::OnMouseLeave()
{
    m_cursor.reset();
    m_tip.ShowWindow(SW_HIDE);
    Invalidate();
}

UINT CAnalysisGraphic::OnGetDlgCode()
{
    // Without this, the dialog would use the arrow keys to move between its controls.
    return DLGC_WANTARROWS;
}

// Moves the real pointer by one pixel; the mouse move that follows updates crosshair and tip. The
// codes of the four arrow keys are consecutive.
void CAnalysisGraphic::OnKeyDown(UINT key)
{
    const CPoint pointer = GetCursorPos();
    if (key >= VK_LEFT && key <= VK_DOWN)
        SetCursorPos(pointer.x + (key == VK_RIGHT) - (key == VK_LEFT), pointer.y + (key == VK_DOWN) - (key == VK_UP));
}

CRect CAnalysisGraphic::GetPlot() const
{
    const CSize label = GetAxisFont().GetTextExtent(m_widestLabel);
    CRect plot = GetClientRect();
    // The margins at the top and right leave room for labels that stick out beyond the plot; the
    // two label heights at the bottom hold the prices that DrawPriceAxis writes there.
    plot.DeflateRect(label.cx, label.cy, label.cy, 2 * label.cy);
    return plot;
}

CString CAnalysisGraphic::FormatValue(double value) const
{
    return FormatFigure(value, m_model.valueKind == 0 ? 2 : 4);
}

// Converts a point's index, which may be fractional, and a value to pixels. With a height of 200,
// a centre at y = 110 and a scale of 500, the value 500 lies at 110 - 200 * 500 / 1000 = 10, the
// upper edge. A scale of 0 puts everything on the centre line instead of dividing by zero.
FinePoint CAnalysisGraphic::Place(double point, double value) const
{
    const CRect plot = GetPlot();
    return {plot.left + point * plot.Width() / std::ssize(m_lines[0].points),
            plot.CenterPoint().y - (m_scale > 0 ? plot.Height() * value / (2 * m_scale) : 0)};
}

void CAnalysisGraphic::DrawValueAxis(CDC& dc) const
{
    const CRect plot = GetPlot();
    const int height = dc.GetFont().GetHeight();
    const int labels = std::clamp(plot.Height() / (height + Measure::cellPadding), 1, mostValueLabels);
    // Counts from the middle, so that zero always has a label. With 5 labels and a scale of 100
    // the values are -80, -40, 0, 40 and 80.
    for (int label = -labels / 2; m_scale > 0 && label <= labels / 2; ++label) {
        const double value = 2 * m_scale * label / labels;
        const int y = ValueToY(value);
        dc.DrawText(FormatValue(value), CRect(0, y - height, plot.left - 2, y + height), DT_CELL | DT_RIGHT);
        dc.DrawLine({plot.left, y}, {plot.right, y});
    }
}

void CAnalysisGraphic::DrawPriceAxis(CDC& dc) const
{
    const CRect plot = GetPlot();
    const CSize label = dc.GetTextExtent("99999 ");
    const int lowest = m_model.GetPriceAt(0),
              highest = m_model.GetPriceAt(static_cast<int>(m_lines[0].points.size()) - 1);
    int distance = priceLabelUnit;
    // Widens the distance from 100 to 200, 400, 700, 1100 and so on, until a label fits into it.
    // For a plot of 600 pixels, labels of 40 and a price range of 8000, it stops at 700, as 700 *
    // 600 >= 40 * 8000. A width of 0 would never satisfy this.
    for (int growth = priceLabelUnit; distance * plot.Width() < label.cx * (highest - lowest); growth += priceLabelUnit)
        distance += growth;

    // Starts at the first multiple of 100 in the range: 9830 gives 9900. With a step of 20 that is
    // point 3.5, between two calculated points.
    for (int price = (lowest + priceLabelUnit - 1) / priceLabelUnit * priceLabelUnit; price <= highest;
         price += distance) {
        const int x = PointToX(static_cast<double>(price - lowest) / m_model.result->step);
        dc.DrawLine({x, plot.top}, {x, plot.bottom});
        dc.DrawText(std::to_string(price), CRect(x - label.cx, plot.bottom, x + label.cx, plot.bottom + 2 * label.cy),
                    DT_CELL | DT_CENTER);
    }
}

// Draws the curves, with at most one point for each column of pixels.
void CAnalysisGraphic::DrawCurves(CDC& dc)
{
    const auto value = CAnaList::GetValueKinds()[m_model.valueKind].value;
    // Goes backwards, so that the combination, which comes first in the list, is painted over the
    // legs.
    for (auto line = m_lines.rbegin(); line != m_lines.rend(); ++line) {
        // With fewer points than pixels the quotient is 0, and the loop below would never advance;
        // hence the minimum of 1.
        const std::size_t stride = std::max<std::size_t>(line->points.size() / GetPlot().Width(), 1);
        std::vector<FinePoint> curve;
        for (std::size_t i = 0; i < line->points.size(); i += stride)
            curve.push_back(Place(static_cast<double>(i), line->points[i].*value));
        dc.DrawStroke(curve, GetLineColor(*line), line->leg < 0 ? 2 : 1);
    }
}

// Returns a line's colour. A leg always has the same colour, whichever other lines are shown.
COLORREF CAnalysisGraphic::GetLineColor(const CAnaList::Line& line)
{
    // Legs beyond the number of series colours start again with the first colour.
    return line.leg < 0 ? GetTheme().ink : GetFrameColorSet(this)->GetSeriesColor(line.leg % mostColors);
}

void CAnalysisGraphic::ShowTip(CPoint point)
{
    const CRect plot = GetPlot();
    const CAnaList::ValueKind& kind = CAnaList::GetValueKinds()[m_model.valueKind];
    const COLORREF ink = GetTheme().ink;
    // Reverses Place: with 200 points on 400 pixels, 150 pixels from the left edge give index 75.
    // The same index is used for every line, so all need as many points as the first.
    const int index = static_cast<int>((point.x - plot.left) * std::ssize(m_lines[0].points) / plot.Width());
    // The second entry is the value at the pointer's height, not that of a curve: 50 pixels above
    // zero, with a scale of 500 and a height of 200, give 250.
    std::vector<CAnalysisGraphicTipWindow::Entry> entries = {
        {LoadString(IDS_INDEX), std::to_string(m_model.GetPriceAt(index)), ink},
        {LoadString(IDS_AT_POINTER), FormatFigure(2 * m_scale * (ValueToY(0) - point.y) / plot.Height(), 4), ink},
        {(m_model.valueKind == 0 ? CString() : LoadString(IDS_GREEKS)) + LoadString(kind.nameId), {}, ink},
    };
    for (const CAnaList::Line& line : m_lines)
        entries.push_back({line.name, FormatFigure(line.points[index].*kind.value, 4), GetLineColor(line)});
    // Converted only now, because the calculations above need client coordinates.
    ClientToScreen(&point);
    m_tip.Show(*this, std::move(entries), point);
}
