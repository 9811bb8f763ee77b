#pragma once

#include "platform/controls/Control.h"

// HDN_ITEMCHANGING asks the owner before a column gets another width; a non-zero result keeps the old width.
constexpr int HDN_ITEMCHANGING = -300;
constexpr int HDN_ITEMCHANGED = -301, HDN_ITEMCLICK = -302, HDN_DIVIDERDBLCLICK = -305, HDN_ENDTRACK = -307;

struct NMHEADER {
    NMHDR hdr;
    int iItem = 0;
    int cxy = 0;  // the column's new width, in pixels
};

// The titles of a list's columns. They can be clicked, and their edges dragged.
class CHeaderCtrl : public CControl {
public:
    struct Column {
        CString title;
        UINT alignment = DT_LEFT;
        int width = 0;
    };

    int InsertItem(int index, Column column);
    BOOL DeleteItem(int index);
    int GetItemCount() const { return static_cast<int>(m_columns.size()); }
    Column GetItem(int index) const { return IsColumn(index) ? m_columns[index] : Column(); }
    void SetItem(int index, Column column);
    void SetSortMark(int index, SortMark mark);

    void SetScrollX(int pixels);
    CRect GetItemRect(int index) const;
    int GetTotalWidth() const { return GetItemCount() > 0 ? GetItemRect(GetItemCount() - 1).right + m_scrollX : 0; }
    int ColumnAt(int x) const;  // -1: no column there

protected:
    void Paint(CDC& dc) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    BOOL OnSetCursor(CWnd* under, UINT hitTest, UINT message);
    void OnLButtonDown(UINT flags, CPoint point);
    void OnLButtonDblClk(UINT flags, CPoint point);
    void OnMouseMove(UINT flags, CPoint point);
    void OnLButtonUp(UINT flags, CPoint point);

private:
    bool IsColumn(int index) const { return index >= 0 && index < GetItemCount(); }
    int DividerAt(int x) const;
    void SizeDragged(int width);
    void NotifyOf(int code, int index);

    std::vector<Column> m_columns;
    int m_scrollX = 0;
    int m_sorted = -1;
    SortMark m_sortMark = SortMark::None;
    int m_hotColumn = -1;
    // index of the pressed title; like m_dragged, valid only while the header has captured the mouse
    int m_pressed = -1;
    int m_dragged = -1;
};
