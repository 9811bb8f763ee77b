#include "ui/widgets/GridButtonCtrl.h"

#include "platform/drawing/Theme.h"

const MessageMap CGridButtonCtrl::s_messages{&CRowView::s_messages,
                                             {
                                                 {WM_GETDLGCODE, &CGridButtonCtrl::OnGetDlgCode},
                                                 {WM_LBUTTONDOWN, &CGridButtonCtrl::OnLButtonDown},
                                                 {WM_LBUTTONDBLCLK, &CGridButtonCtrl::OnLButtonDblClk},
                                                 {WM_RBUTTONUP, &CGridButtonCtrl::OnRButtonUp},
                                             }};

void CGridButtonCtrl::Init(int columns)
{
    m_columns = std::max(columns, 1);
    m_cells.clear();
    m_selected = -1;
    RowsChanged();
}

void CGridButtonCtrl::SetGridInfo(int index, cstr text, bool marked)
{
    if (index < 0)
        return;
    if (!IsValidGrid(index))
        m_cells.resize(index + 1);
    m_cells[index] = {text, marked};
    RowsChanged();
}

void CGridButtonCtrl::SetCurSel(int index)
{
    m_selected = IsValidGrid(index) ? index : -1;
    if (m_selected >= 0)
        ScrollIntoView(m_selected / m_columns);
    Invalidate();
}

int CGridButtonCtrl::MeasureRow(int) const
{
    return GetFont()->GetHeight() * 3 / 2 + 1;
}

void CGridButtonCtrl::DrawRow(CDC& dc, int row, const CRect& rect)
{
    for (int column = 0; column < m_columns; ++column) {
        if (const int index = row * m_columns + column; !GetCellText(index).IsEmpty())
            DrawCell(dc, index, GetCellRect(rect, column));
    }
}

void CGridButtonCtrl::Paint(CDC& dc)
{
    CRowView::Paint(dc);
    NotePicture();
}

CRect CGridButtonCtrl::GetCellRect(const CRect& row, int column) const
{
    const auto edge = [&](int place) { return row.left + row.Width() * place / m_columns; };
    return {edge(column), row.top, edge(column + 1), row.bottom};
}

int CGridButtonCtrl::ButtonAt(CPoint point) const
{
    const int row = RowFromPoint(point);
    for (int column = 0; row >= 0 && column < m_columns; ++column) {
        const int index = row * m_columns + column;
        if (GetCellRect(GetRowRect(row), column).PtInRect(point))
            return GetCellText(index).IsEmpty() || m_cells[index].marked ? -1 : index;
    }
    return -1;
}

void CGridButtonCtrl::DrawCell(CDC& dc, int index, CRect rect) const
{
    const Cell& cell = m_cells[index];
    rect.DeflateRect(1, 1);
    const ControlState state{.enabled = IsWindowEnabled() != FALSE, .pressed = index == m_selected};
    const COLORREF ink = cell.marked ? GetTheme().label : DrawButtonFace(dc, rect, state);
    dc.SetTextColor(cell.marked || state.pressed || !state.enabled ? ink : GetButtonInk(ink));

    const int lines = static_cast<int>(std::ranges::count(cell.text, '\n')) + 1;
    rect.top += std::max(rect.Height() - lines * dc.GetFont().GetHeight(), 0) / 2;
    dc.DrawText(cell.text, rect, DT_CENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
}

void CGridButtonCtrl::Report(Event event, CPoint point)
{
    const int index = ButtonAt(point);
    if (index < 0 || !IsMeantFor(point, GetRowKey(index / m_columns)))
        return;
    if (event != RightClicked)
        SetCurSel(index);
    GetOwner()->SendMessage(WM_GRID_BUTTON, MAKEWPARAM(event, index));
}

COLORREF CGridButtonCtrlStk::GetButtonInk(COLORREF) const
{
    return GetTheme().accent;
}
