/*
 * Divides a rectangle between a value axis, a plot and the labels below it, and draws the returns
 * as lines over days or as bars with names. The mode decides which plot and which bottom labels
 * are used. Draw hands over the items, computes the layout from their values and then paints from
 * the ground up to the border. The layout is kept, so GetBarRects can answer for the last drawing.
 */
#include "panes/effect/warrants/WarrantAnalysisChart.h"

#include "platform/core/Encoding.h"
#include "platform/drawing/DC.h"

namespace {

constexpr int GAP = 4;
constexpr int VERTICAL_MARGIN = 5;
constexpr int RIGHT_MARGIN = 16;

}  // namespace

void CWarrantAnalysisChart::SetTitles(cstr valueAxis, cstr timeAxis)
{
    m_valueTitle = valueAxis;
    m_timeTitle = timeAxis;
}

void CWarrantAnalysisChart::Draw(CDC& dc, const CRect& rect, const std::vector<WarrantDataItem>& items,
                                 const Look& look)
{
    // The items must reach the plot before the layout, which asks it for the range of values.
    GetPlot().SetData(items);
    CalcLayout(dc.GetFont(), rect, items);
    // When the rectangle leaves no room for a plot, nothing is drawn, not even labels.
    if (m_plot.IsRectEmpty())
        return;
    CLabelOBJ& bottom = m_mode == Mode::Lines ? static_cast<CLabelOBJ&>(m_days) : m_names;
    dc.SetBkMode(TRANSPARENT);
    // Each layer covers the one before: ground, grid, then lines or bars, and the border last so
    // that they do not hide it.
    dc.FillSolidRect(m_plot, look.ground);
    m_values.Draw(dc, look.text);
    DrawValueTitle(dc);
    m_values.DrawGrid(dc, m_plot, look.grid, look.ground);
    bottom.Draw(dc, look.text);
    bottom.DrawGrid(dc, m_plot, look.grid, look.ground);
    if (m_mode == Mode::Lines)
        dc.DrawText(m_timeTitle, {m_plot.right + GAP, m_plot.bottom, rect.right, rect.bottom},
                    DT_VCENTER | DT_SINGLELINE);
    GetPlot().Draw(dc, m_plot);
    dc.FrameSolidRect(m_plot, look.border);
}

std::vector<CRect> CWarrantAnalysisChart::GetBarRects() const
{
    // After a drawing without room, the bars were not drawn anew, so no rectangles are given.
    return m_mode == Mode::Bars && !m_plot.IsRectEmpty() ? m_bars.GetBarRects() : std::vector<CRect>();
}

CWarrantChart& CWarrantAnalysisChart::GetPlot()
{
    return m_mode == Mode::Lines ? static_cast<CWarrantChart&>(m_lines) : m_bars;
}

void CWarrantAnalysisChart::CalcLayout(const CFont& font, const CRect& rect, const std::vector<WarrantDataItem>& items)
{
    const TARange values = GetPlot().GetValueRange();
    const int height = font.GetHeight();
    m_titleColumn = {rect.left + GAP, rect.top, rect.left + GAP, rect.bottom};
    if (!m_valueTitle.empty())
        m_titleColumn.right += GAP + font.GetTextWidth("國");
    // The highest label is centered on the plot's upper edge, so half a text height stays free
    // above it. Below, one and a half text heights and the margin are kept: 8 and 29 pixels for a
    // text height of 16.
    CRect labels = {m_titleColumn.right + GAP, rect.top + std::max(VERTICAL_MARGIN, height / 2), 0,
                    rect.bottom - VERTICAL_MARGIN - height * 3 / 2};
    labels.right = labels.left + CLeftLBL::GetWidth(font, values);
    const int timeTitleWidth = m_mode == Mode::Lines ? font.GetTextWidth(m_timeTitle) : 0;
    // The time title stands right of the plot and can widen the margin: a title of 20 pixels needs
    // 28 instead of 16.
    m_plot = {labels.right, labels.top, rect.right - std::max(RIGHT_MARGIN, timeTitleWidth + 2 * GAP), labels.bottom};

    const CRect below(m_plot.left, m_plot.bottom, m_plot.right, rect.bottom);
    // Old names are dropped first, so that the mode with lines keeps no labels from the bars.
    m_names = {};
    if (m_mode == Mode::Lines) {
        m_days.Calculate(font, below, m_lines.GetTimeRange());
    } else {
        std::vector<CString> names;
        std::ranges::transform(items, std::back_inserter(names), &WarrantDataItem::name);
        m_names.LayoutTexts(font, below, names);
        // Two rows of names start higher, and the plot gives up that space: at a text height of 16
        // they take 48 pixels instead of 29, so the plot loses 19. The value labels are therefore
        // computed last, from the final height.
        m_plot.bottom = labels.bottom = m_names.GetStrip().top;
    }
    m_values.Calculate(font, labels, values);
}

// Draws the title downwards, its characters spread over the plot's height. A title that does not fit is left out.
void CWarrantAnalysisChart::DrawValueTitle(CDC& dc) const
{
    const std::u32string characters = ToUtf32(m_valueTitle);
    const int count = static_cast<int>(characters.size()), height = dc.GetFont().GetHeight();
    const int spare = m_plot.Height() - count * height;
    // One character can't be spread, and the division below by count - 1 needs at least two.
    if (count < 2 || spare < 0)
        return;
    for (int index = 0; index < count; ++index) {
        // The free height is shared between the characters, so the first touches the top and the
        // last the bottom: three of 16 pixels in a plot of 100 leave 52 and start at 0, 42 and 84.
        const int top = m_plot.top + index * height + spare * index / (count - 1);
        dc.DrawText(ToUtf8(characters[index]), {m_titleColumn.left, top, m_titleColumn.right, top + height},
                    DT_CENTER | DT_VCENTER | DT_SINGLELINE);
    }
}
