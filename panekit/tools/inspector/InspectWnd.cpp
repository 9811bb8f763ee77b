/*
 * Paints the values as a column whose boxes line up with the areas of the chart. The setters only
 * store their data and invalidate the window on a change, so they can be called in any order; Draw
 * reads everything when it paints. It puts the title above the first area, the footer below the
 * last, and hands each box between them to the main area or to the next sub-chart group. The areas
 * must be in the vertical coordinates of this window.
 */
#include "panekit/tools/inspector/InspectWnd.h"

#include "app/MainFrameInterface.h"
#include "panekit/framework/PaneMessages.h"
#include "panekit/tools/inspector/RowPainting.h"
#include "platform/controls/ControlLook.h"
#include "platform/drawing/Scoped.h"
#include "platform/windows/WindowDC.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr int INSET = 2;

enum Group : std::size_t { general, mainArea, firstSubChart };
// Row: the positions of rows in group `general`. The row `inBrackets` has no line of its own: its value stands in
// brackets behind the first row of the footer.
enum Row : std::size_t { title, firstPrice, firstOfFooter = 5, inBrackets = 7 };

std::span<const InspectorRow> RowsBetween(std::span<const InspectorRow> rows, std::size_t first, std::size_t end)
{
    // A list that is too short gives fewer rows or none, so callers need not check its size.
    end = std::min(end, rows.size());
    return first < end ? rows.subspan(first, end - first) : rows.first(0);
}

int GetRowHeight()
{
    return GetInspectorFont().GetHeight();
}

}  // namespace

const MessageMap CInspectWnd::s_messages{&CWnd::s_messages,
                                         {
                                             {WM_PAINT, &CInspectWnd::OnPaint},
                                             {WM_COLOR_SET_CHANGED, &CInspectWnd::OnLookChanged},
                                             {WM_FONTS_CHANGED, &CInspectWnd::OnLookChanged},
                                         }};

BOOL CInspectWnd::Create(CWnd* parent, UINT id)
{
    return CWnd::Create(nullptr, "", WS_CHILD | WS_VISIBLE, {}, parent, id);
}

void CInspectWnd::SetAreas(const std::vector<CRect>& areas)
{
    // An empty list is ignored: the previous boxes stay.
    if (!areas.empty() && std::exchange(m_areas, areas) != areas)
        Invalidate();
}

void CInspectWnd::SetRows(RowGroups groups)
{
    // The comparison must precede the move, which takes the rows out of `groups`.
    if (groups != m_groups)
        Invalidate();
    m_groups = std::move(groups);
}

void CInspectWnd::SetMainAreaFlag(bool hasMainArea)
{
    if (std::exchange(m_hasMainArea, hasMainArea) != hasMainArea)
        Invalidate();
}

void CInspectWnd::Draw(CDC& dc)
{
    const CColorSet& colors = *GetFrameColorSet(this);
    const CRect client = GetClientRect();
    const auto between = [&](int top, int bottom) { return CRect(client.left, top, client.right, bottom); };
    const ScopedState state(dc);
    dc.SetFont(GetInspectorFont());
    dc.SetBkMode(TRANSPARENT);
    dc.FillSolidRect(client, colors.GetColor(Color::BG));
    dc.FrameSolidRect(client, colors.GetColor(Color::ChartBorder));
    for (const CRect& area : m_areas)
        dc.FrameSolidRect(between(area.top, area.bottom), colors.GetColor(Color::ChartBorder));
    // The frames above can do without rows. From here on, front(), back() and m_groups[general]
    // need both lists to be filled.
    if (m_areas.empty() || m_groups.empty())
        return;

    DrawTitle(dc, between(client.top, m_areas.front().top).Deflated(INSET, 0));
    // Only sub-charts advance `group`. A main area and two sub-charts use groups 1, 2 and 3;
    // without a main area, the first box takes group 2 and group 1 is not drawn.
    std::size_t group = firstSubChart;
    for (const CRect& area : m_areas) {
        const CRect box = between(area.top, area.bottom).Deflated(INSET, INSET);
        if (m_hasMainArea && &area == &m_areas.front())
            DrawMainArea(dc, box);
        else if (group < m_groups.size())
            DrawSubChart(dc, box, m_groups[group++]);
    }
    DrawFooter(dc, between(m_areas.back().bottom, client.bottom).Deflated(INSET, 0));
}

void CInspectWnd::OnPaint()
{
    CPaintDC dc(this);
    Draw(dc);
}

void CInspectWnd::DrawTitle(CDC& dc, const CRect& box)
{
    if (m_groups[general].empty())
        return;
    dc.SetTextColor(m_groups[general][title].color);
    dc.DrawText(m_groups[general][title].value, box, DT_CELL | DT_CENTER);
}

// DrawMainArea draws the prices at the bottom, and the other rows above them. If the box is too low for all, the prices
// remain.
void CInspectWnd::DrawMainArea(CDC& dc, CRect box)
{
    // The copies leave out the mark.
    std::vector<InspectorRow> prices;
    for (const InspectorRow& row : RowsBetween(m_groups[general], firstPrice, firstOfFooter))
        prices.push_back({row.label, row.value, row.color, {}});
    // Each price takes a row and a gap. With rows 16 high, four prices need 4 * (16 + 2) = 72
    // pixels: in a box from 100 to 300 they begin at 228, and the other rows get 100 to 228. In a
    // box lower than 72, pricesTop is box.top, which leaves no height for the other rows.
    const int pricesTop = std::max(box.bottom - static_cast<int>(prices.size()) * (GetRowHeight() + INSET), box.top);
    DrawRows(dc, {box.left, pricesTop + INSET, box.right, box.bottom}, prices, INSET);
    // `box` is already inset, so the line is widened on both sides to meet the frame.
    dc.FillSolidRect(box.left - INSET, pricesTop, box.Width() + 2 * INSET, 1,
                     GetFrameColorSet(this)->GetColor(Color::ChartBorder));

    box.bottom = pricesTop;
    if (m_groups.size() > mainArea)
        DrawRows(dc, box, m_groups[mainArea], INSET);
}

// Leaves out the title if the values would not fit below it.
void CInspectWnd::DrawSubChart(CDC& dc, CRect box, std::span<const InspectorRow> rows)
{
    if (rows.empty() || box.Height() < GetRowHeight())
        return;
    // The count includes the title, which is the first row of the group.
    const int count = static_cast<int>(rows.size()), spare = box.Height() - count * GetRowHeight();
    if (spare < 0)
        return DrawRows(dc, box, rows.subspan(1), INSET);
    // Shrinks the gaps before anything is dropped. A title and three values, 16 high each, in a
    // box of 67 leave 3 spare pixels for 3 gaps, so each gap is 1 instead of 2.
    const int gap = std::min(INSET, spare / std::max(count - 1, 1));
    const CRect titleRect(box.TopLeft(), CSize(box.Width(), GetRowHeight()));
    dc.FillSolidRect(titleRect, GetFrameColorSet(this)->GetColor(Color::InspectTitle));
    dc.SetTextColor(rows.front().color);
    dc.DrawText(rows.front().label, titleRect, DT_CELL | DT_CENTER);
    box.top = titleRect.bottom + gap;
    DrawRows(dc, box, rows.subspan(1), gap);
}

void CInspectWnd::DrawFooter(CDC& dc, const CRect& box)
{
    const std::vector<InspectorRow>& all = m_groups[general];
    std::vector<InspectorRow> rows;
    for (std::size_t i = firstOfFooter; i < all.size(); ++i) {
        // Row 5 was added before row 7 is reached, so front() exists. Values 12 and 3 become "12
        // (3)".
        if (i == inBrackets)
            rows.front().value += " (" + all[i].value + ")";
        else
            rows.push_back({all[i].label, all[i].value, all[i].color, {}});
    }
    // The footer can be lower than a row, as in full-screen mode, but its first row is always drawn.
    DrawRows(dc, {box.left, box.top, box.right, std::max(box.bottom, box.top + GetRowHeight())}, rows, INSET);
}

void CInspectWnd::DrawRows(CDC& dc, CRect box, std::span<const InspectorRow> rows, int gap)
{
    const CColorSet& colors = *GetFrameColorSet(this);
    for (const InspectorRow& row : rows) {
        // A row is drawn whole or not at all, and the first that does not fit ends the list.
        if (box.Height() < GetRowHeight())
            break;
        DrawInspectorRow(dc, {box.TopLeft(), CSize(box.Width(), GetRowHeight())}, row, colors);
        box.top += GetRowHeight() + gap;
    }
}
