/*
 * Makes codes and names in a grid behave as links. HitTestLink decides whether a point is on one,
 * and mouse moves, clicks and the context menu all rely on it. The link under the mouse is kept in
 * m_hotCell, which DrawCell underlines and OnSetCursor answers with a hand. Clicks end in
 * PassSymbolToPage.
 */
#include "panes/monitor/MonitorGrid.h"

#include "panekit/framework/PaneWnd.h"
#include "platform/controls/ControlLook.h"
#include "platform/drawing/Theme.h"

const MessageMap CMonitorGrid::s_messages{&CQuoteDraw::s_messages,
                                          {
                                              {WM_MOUSEMOVE, &CMonitorGrid::OnMouseMove},
                                              {WM_MOUSELEAVE, &CMonitorGrid::OnMouseLeave},
                                              {WM_LBUTTONDOWN, &CMonitorGrid::OnLButtonDown},
                                              {WM_LBUTTONDBLCLK, &CMonitorGrid::OnLButtonDblClk},
                                              {WM_SETCURSOR, &CMonitorGrid::OnSetCursor},
                                          }};

CString CMonitorGrid::GetSymbolAt(CPoint screenPoint) const
{
    ScreenToClient(&screenPoint);
    return HitTestLink(screenPoint) ? GetSymbolID(HitTestItem(screenPoint)) : CString();
}

void CMonitorGrid::OnSymbolDoubleClicked(int item)
{
    PassSymbolToPage(item, TRUE);
}

void CMonitorGrid::DrawCell(int row, int column, const CRect& cell, CDC* dc)
{
    CQuoteDraw::DrawCell(row, column, cell, dc);
    if (m_hotCell != Cell{row, column})
        return;
    // Rows count from the top of the visible part, but MakeCell wants the item: row 2 with top
    // item 10 is item 12.
    const QuoteCell shown = MakeCell(GetTopItem() + row, GetField(column));
    const CRect text = cell.Deflated(Measure::cellPadding, 1);
    // The line is as long as the text, but no longer than the cell if the text is cut off.
    const int width = std::min<int>(GetCellStyle().textFont.CalcTextSize(shown.text).cx, text.Width());
    dc->FillSolidRect(text.left, text.bottom - 1, width, 1, shown.color);
}

void CMonitorGrid::OnMouseMove(UINT flags, CPoint point)
{
    // Windows sends WM_MOUSELEAVE only on request, and without it the underline would stay after
    // the mouse has left.
    TrackMouseEvent();
    SetHotCell(HitTestLink(point));
    CQuoteDraw::OnMouseMove(flags, point);
}

// Passes a clicked symbol to the page. This must be the last step: the page may open another one and destroy this
// window.
void CMonitorGrid::OnLButtonDown(UINT flags, CPoint point)
{
    CQuoteDraw::OnLButtonDown(flags, point);
    if (HitTestLink(point))
        PassSymbolToPage(HitTestItem(point), FALSE);
}

void CMonitorGrid::OnLButtonDblClk(UINT flags, CPoint point)
{
    CQuoteDraw::OnLButtonDblClk(flags, point);
    // Windows sends the first click as WM_LBUTTONDOWN, so the page has already got the symbol
    // before this opens its own page.
    if (HitTestLink(point))
        OnSymbolDoubleClicked(HitTestItem(point));
}

BOOL CMonitorGrid::OnSetCursor(CWnd* under, UINT hitTest, UINT message)
{
    if (!m_hotCell)
        return CQuoteDraw::OnSetCursor(under, hitTest, message);
    SetCursor(LoadCursor(IDC_HAND));
    return TRUE;
}

std::optional<CMonitorGrid::Cell> CMonitorGrid::HitTestLink(CPoint point) const
{
    const int item = HitTestItem(point);
    const int column = HitTestColumn(point);
    // Places outside the items or columns, other fields and rows without a symbol are no links.
    if (item < 0 || column < 0 || !IsNameField(GetField(column)) || GetSymbolID(item).empty())
        return std::nullopt;
    return Cell{item - GetTopItem(), column};
}

void CMonitorGrid::SetHotCell(std::optional<Cell> cell)
{
    if (cell == m_hotCell)
        return;
    // The old cell must be redrawn to lose its line and the new one to get it. m_hotCell is
    // changed first, so that the drawing sees the new state.
    for (const auto& changed : {std::exchange(m_hotCell, cell), cell}) {
        if (changed)
            InvalidateCell(changed->row, changed->column);
    }
}

void CMonitorGrid::PassSymbolToPage(int item, BOOL opensPage)
{
    if (auto* pane = FindAncestor<CPaneWnd>())
        pane->SetPageSymbol(GetSymbolID(item), opensPage, TRUE);
}
