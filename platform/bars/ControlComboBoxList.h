#pragma once

#include "platform/windows/Wnd.h"

class CXTPControlComboBox;

// The window that shows the rows of an open combo box.
class CXTPControlComboBoxList : public CWnd {
public:
    explicit CXTPControlComboBoxList(CXTPControlComboBox& combo)
        : m_combo(combo)
    {
    }

    void Open();
    void FitToRows();  // sizes the list to its rows; without rows it stays hidden

    int GetMarked() const { return m_marked; }
    void Mark(int index);
    // Marks a row further down or, if `rows` is negative, up; skips rows that can't be selected.
    void MoveMark(int rows);
    int GetPageRows() const;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnPaint();
    void OnMouseMove(UINT flags, CPoint point);
    void OnLButtonDown(UINT flags, CPoint point);
    void OnLButtonUp(UINT flags, CPoint point);
    BOOL OnMouseWheel(UINT flags, short delta);
    BOOL OnSetCursor();
    void OnVScroll(UINT code, UINT position);

    int GetRowHeight() const;
    int GetGripHeight() const;
    CRect GetRowsArea() const;
    int RowAt(CPoint point) const;
    bool IsOnGrip(CPoint point) const;
    void ScrollTo(int firstRow);

    CXTPControlComboBox& m_combo;
    int m_marked = -1;
    int m_firstRow = 0;
};
