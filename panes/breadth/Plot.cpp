/*
 * Converts values to pixel rows and back, and draws the parts of a chart with one font and one
 * colour set. The painter's larger steps rest on its smaller ones: hours become columns, and a
 * column becomes a grid line and a text. The right and bottom edges of a rectangle lie outside it,
 * so the last pixel is at the edge minus 1. The painter keeps only references, so the DC, the
 * colours and the font must outlive it.
 */
#include "panes/breadth/Plot.h"

#include "platform/controls/ControlLook.h"
#include "platform/drawing/Scoped.h"
#include "platform/resources/Resources.h"
#include "ui/marks/DrawFunc.h"
#include "ui/style/ColorSet.h"
#include "ui/style/FontMgr.h"

#include <cmath>

namespace {

constexpr UINT IDS_NO_DATA_YET = 28467;  // 尚無資料
constexpr UINT IDS_LOADING = 40000;      // 資料讀取中..

}  // namespace

int PlotScale::ToY(double value) const
{
    // Values outside the scale are clamped to its edges. With rows 0 to 100 (bottom = 101) and a
    // scale from 0 to 50, the value 25 gives row 50, and 80 gives row 0.
    const double share = high > low ? std::clamp((value - low) / (high - low), 0.0, 1.0) : 1;
    return rect.bottom - 1 - static_cast<int>(std::lround(share * std::max(rect.Height() - 1, 0)));
}

double PlotScale::ToValue(int y) const
{
    // Reverses ToY but does not clamp, so a row above the rectangle gives a value above `high`. On
    // the scale 0 to 50 over rows 0 to 100, row 75 gives 12.5. The lower limit of 1 prevents a
    // division by zero.
    return low + (high - low) * (rect.bottom - 1 - y) / std::max(rect.Height() - 1, 1);
}

double PlotScale::GetValueOfRow(int row, int rowCount) const
{
    // Four rows on a scale from 0 to 30 stand for 0, 10, 20 and 30. A single row stands for `low`.
    return low + (high - low) * row / std::max(rowCount - 1, 1);
}

CString FormatClock(int seconds)
{
    return fmt::format("{:02}:{:02}:{:02}", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

CPlotPainter::CPlotPainter(CDC& dc, const CColorSet& colors, const CFontRef& font)
    : m_dc(dc)
    , m_colors(colors)
    , m_font(font)
{
}

void CPlotPainter::DrawFrame(const CRect& plot) const
{
    m_dc.FillSolidRect(plot, m_colors.GetColor(Color::ChartBG));
    m_dc.FrameSolidRect(plot, m_colors.GetColor(Color::ChartBorder));
}

void CPlotPainter::DrawGridRow(const CRect& plot, int y) const
{
    // Rows on or outside the border are skipped, so that the dots do not overwrite the frame.
    if (y > plot.top && y < plot.bottom - 1)
        CDrawFunc::DrawArtLine(m_dc, {plot.left + 1, y}, {plot.right - 1, y}, CDrawFunc::DOTTED,
                               m_colors.GetColor(Color::ChartGrid), m_colors.GetColor(Color::ChartBG));
}

void CPlotPainter::DrawGridColumn(const CRect& plot, int x) const
{
    if (x > plot.left && x < plot.right - 1)
        CDrawFunc::DrawArtLine(m_dc, {x, plot.top + 1}, {x, plot.bottom - 1}, CDrawFunc::DOTTED,
                               m_colors.GetColor(Color::ChartGrid), m_colors.GetColor(Color::ChartBG));
}

void CPlotPainter::DrawLine(std::span<const CPoint> points, int color, int width) const
{
    // A curve needs two points, so a lone point is drawn as a square of 3 by 3 pixels.
    if (points.size() == 1)
        return m_dc.FillSolidRect(CRect(points[0], CSize(1, 1)).Inflated(1, 1), m_colors.GetColor(color));
    const ScopedPen pen(m_dc, {PS_SOLID, width, m_colors.GetColor(color)});
    m_dc.DrawCurve(points);
}

void CPlotPainter::DrawBars(std::span<const CPoint> ends, int baseY, int color, int width) const
{
    const COLORREF fill = m_colors.GetColor(color);
    // The added 1 includes the lower row, so a bar that ends on its base is still one pixel high.
    for (const CPoint end : ends)
        m_dc.FillSolidRect({end.x, std::min(end.y, baseY), end.x + width, std::max(end.y, baseY) + 1}, fill);
}

void CPlotPainter::DrawText(cstr text, const CRect& rect, int color, UINT align) const
{
    m_dc.SetFont(m_font.GetFont());
    m_dc.SetBkMode(TRANSPARENT);
    m_dc.SetTextColor(m_colors.GetColor(color));
    m_dc.DrawText(text, rect, DT_CELL | align);
}

void CPlotPainter::DrawLeftLabel(cstr text, const CRect& plot, int y, int color) const
{
    const CSize size = m_font.CalcTextSize(text);
    DrawText(text, {CPoint(plot.left - LABEL_GAP - size.cx, y - size.cy / 2), size}, color, DT_LEFT);
}

void CPlotPainter::DrawRightLabel(cstr text, const CRect& plot, int y, int color) const
{
    const CSize size = m_font.CalcTextSize(text);
    DrawText(text, {CPoint(plot.right + LABEL_GAP, y - size.cy / 2), size}, color, DT_LEFT);
}

void CPlotPainter::DrawColumns(const CRect& plot, std::span<const Column> columns) const
{
    // The first x at which a label may start. The columns must come from left to right for this to
    // work.
    int freeFrom = 0;
    for (const auto& [text, x] : columns) {
        DrawGridColumn(plot, x);
        const CSize size = m_font.CalcTextSize(text);
        // Centres the label on its line, then keeps it inside the right edge of the plot and the
        // left edge of the window. A label 30 wide at x = 195, with the plot ending at 200, starts
        // at 170 instead of 180.
        const int left = std::max(std::min(x - size.cx / 2, plot.right - size.cx), 0);
        if (left < freeFrom)
            continue;
        DrawText(text, {CPoint(left, plot.bottom + 2), size}, Color::ChartTimeLabel, DT_LEFT);
        freeFrom = left + size.cx + LABEL_GAP;
    }
}

void CPlotPainter::DrawHours(const CRect& plot, std::span<const Hour> hours) const
{
    std::vector<Column> columns;
    for (const auto [hour, x] : hours)
        columns.push_back({fmt::format("{}:00", hour), x});
    DrawColumns(plot, columns);
}

void CPlotPainter::DrawNoData(const CRect& rect, bool isOnItsWay) const
{
    DrawText(LoadString(isOnItsWay ? IDS_LOADING : IDS_NO_DATA_YET), rect, Color::QuoteTitle, DT_CENTER);
}
