#pragma once

#include "platform/controls/Control.h"
#include "platform/controls/PaintedCells.h"

// A control that shows rows from a top row on and scrolls by whole rows, sideways by pixels. Its work depends on the
// rows in sight, never on how many there are. Base of lists, trees, reports and the edit control.
class CRowView : public CControl {
public:
    int GetTopIndex() const { return m_top; }
    void SetTopIndex(int row);    // scrolls until `row` is at the top, or the last row at the bottom
    int GetCountPerPage() const;  // whole rows that fit into the window; at least 1
    void ScrollIntoView(int row);
    int GetScrollX() const { return m_scrollX; }
    void SetScrollX(int pixels);

protected:
    virtual int CountRows() const = 0;
    // returns a row's height in pixels; also called for rows after the last one
    virtual int MeasureRow(int row) const = 0;
    virtual void DrawRow(CDC& dc, int row, const CRect& rect) = 0;
    virtual CString GetEmptyText() const { return {}; }  // drawn instead of the rows when there are none
    virtual CRect GetRowsArea() const { return GetClientRect(); }
    virtual int GetContentWidth() const { return 0; }
    virtual bool HasScrollBar(int /*bar*/) const { return true; }
    virtual void OnScrolled() {}
    // identifies the record in a row, so that IsMeantFor can tell whether it has moved
    virtual CString GetRowKey(int /*row*/) const { return {}; }
    // GetUsersChange returns how soon the user can press on a row after he has changed the rows himself. Hand: at once.
    // User: only after he has had time to aim again.
    virtual ChangeBy GetUsersChange() const { return ChangeBy::Hand; }

    // Updates the scroll bars and the picture. To be called when the number or size of the rows has changed.
    void RowsChanged();
    int RowFromPoint(CPoint point) const;  // -1: none
    CRect GetRowRect(int row) const;       // as wide as the client area; empty for a row out of sight
    int GetHotRow() const { return m_hotRow; }
    int GetTextRowHeight() const;
    // The row that an arrow, page, Home or End key leads to; nullopt for other keys and without rows.
    std::optional<int> RowAfterKey(UINT key, int from) const;
    void DrawRows(CDC& dc);
    void NotePicture();  // called after each painting: remembers which rows the user has seen, for IsMeantFor
    bool IsMeantFor(CPoint point, cstr rowKey) { return ::IsMeantFor(*this, m_seen, point, rowKey); }
    // Takes the focus. False: a handler has destroyed this window meanwhile.
    bool TakeFocus();

    void Paint(CDC& dc) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    CSeen<PaintedCells> m_seen;

    // Messages
    UINT OnGetDlgCode() { return DLGC_WANTARROWS | DLGC_WANTCHARS; }
    void OnSize(UINT, int, int) { RowsChanged(); }
    LRESULT OnSetFont(WPARAM, LPARAM);
    void OnVScroll(UINT code, UINT position, CScrollBar* bar);
    void OnHScroll(UINT code, UINT position, CScrollBar* bar);
    BOOL OnMouseWheel(UINT flags, short delta, CPoint screen);
    void OnMouseMove(UINT, CPoint point) { SetHotRow(RowFromPoint(point)); }
    void OnMouseLeave() { SetHotRow(-1); }

private:
    int FirstRowOfPageEndingAt(int row) const;
    int GetLastTop() const { return FirstRowOfPageEndingAt(CountRows() - 1); }
    int GetLastScrollX() const { return std::max(GetContentWidth() - GetRowsArea().Width(), 0); }
    void ScrollTo(int top, int x);
    void UpdateScrollBars();
    void SetHotRow(int row);

    int m_top = 0;
    int m_scrollX = 0;
    int m_hotRow = -1;
};
