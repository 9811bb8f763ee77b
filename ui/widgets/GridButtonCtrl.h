#pragma once

#include "platform/controls/RowView.h"

// Rows of buttons with texts, which can be scrolled. The index of a cell is row * columns + column.
class CGridButtonCtrl : public CRowView {
public:
    // Sent to the owner when the user clicks a cell. wParam: the Event in the low word, the cell's index in the high
    // word.
    static constexpr UINT WM_GRID_BUTTON = WM_USER + 312;
    enum Event { Clicked = 0, RightClicked = 1, DoubleClicked = 2 };

    void Init(int columns);  // removes all cells
    void Term() { Init(m_columns); }
    // Adds cells up to `index` if necessary. A marked cell is a title, which can't be clicked.
    void SetGridInfo(int index, cstr text, bool marked = false);
    bool IsValidGrid(int index) const { return index >= 0 && index < std::ssize(m_cells); }
    CString GetCellText(int index) const { return IsValidGrid(index) ? m_cells[index].text : CString(); }

    int GetCurSel() const { return m_selected; }
    void SetCurSel(int index);  // selects a cell; -1: none

protected:
    // Text colour of a button that is not selected.
    virtual COLORREF GetButtonInk(COLORREF usual) const { return usual; }

    // GetUsersChange: after the user has changed the cells, he needs time to aim again. A symbol that he has just
    // entered may be added to the list and move the others.
    ChangeBy GetUsersChange() const override { return ChangeBy::User; }
    int CountRows() const override { return (static_cast<int>(m_cells.size()) + m_columns - 1) / m_columns; }
    int MeasureRow(int row) const override;
    void DrawRow(CDC& dc, int row, const CRect& rect) override;
    void Paint(CDC& dc) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    struct Cell {
        CString text;
        bool marked = false;
    };

    // Messages
    UINT OnGetDlgCode() { return DLGC_WANTARROWS; }
    void OnLButtonDown(UINT, CPoint point) { Report(Clicked, point); }
    void OnLButtonDblClk(UINT, CPoint point) { Report(DoubleClicked, point); }
    void OnRButtonUp(UINT, CPoint point) { Report(RightClicked, point); }

    CString GetRowKey(int row) const override { return GetCellText(row * m_columns); }
    CRect GetCellRect(const CRect& row, int column) const;
    int ButtonAt(CPoint point) const;  // returns the index of the button at `point`; -1: none
    void DrawCell(CDC& dc, int index, CRect rect) const;
    void Report(Event event, CPoint point);

    std::vector<Cell> m_cells;
    int m_columns = 1;
    int m_selected = -1;
};

// A list of symbols, which have the text colour of links.
class CGridButtonCtrlStk : public CGridButtonCtrl {
protected:
    COLORREF GetButtonInk(COLORREF usual) const override;
};
