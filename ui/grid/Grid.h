#pragma once

#include "platform/controls/PaintedCells.h"
#include "platform/windows/Wnd.h"

class CColorSet;

// GridNotify: notice of a grid to its parent: {Notification{CGrid::ROW_CLICKED, ID_GRID}, &CMyPane::OnRowClicked}
struct GridNotify {
    NMHDR hdr;
    int row = -1;
    int column = -1;
    int value = 0;
};

// A header and rows of equal height, with columns that scroll behind a block of fixed ones. It knows no data:
// a derived class draws the cells. Rows are counted from the top of the window.
// A press on a row counts only when it has shown the same thing for a moment: a double click may start an order.
class CGrid : public CWnd {
public:
    static constexpr int MAX_COLUMNS = 200;
    static constexpr int MIN_COLUMN_WIDTH = 10;

    // Notifications. The grid changes nothing itself: the parent does, in all grids that share the columns.
    static constexpr int HEADER_CLICKED = 8063;
    static constexpr int SIZING = 8064;        // value: 1 begins, 0 ends
    static constexpr int ROW_CLICKED = 8065;   // row and column -1: beside all cells
    static constexpr int COLUMN_SIZED = 8066;  // value: the width
    static constexpr int BORDER_DBLCLK = 8067;
    static constexpr int COLUMN_MOVED = 8068;  // value: the index it is to have
    static constexpr int ROW_DBLCLK = 8069;

    struct Column {
        CString title;
        int width = 0;
        bool shown = true;
        CRect rect = {};  // the column's header cell; without width while out of view

        bool IsInView() const { return rect.Width() > 0; }
    };

    enum class Step { Left, Right };

    BOOL Create(CWnd* parent, const CRect& rect, UINT id);

    // Columns. UpdateLayout must follow their changes.
    int AddColumn(cstr title, int width, BOOL shown = TRUE);  // answers the new count; -1: too many
    void RemoveAllColumns();
    int GetColumnCount() const { return static_cast<int>(m_columns.size()); }
    const Column& GetColumn(int column) const { return m_columns.at(column); }
    std::vector<int> GetColumnWidths() const;
    BOOL SetColumnWidth(int column, int width);
    void SetColumnTitle(int column, cstr title) { m_columns.at(column).title = title; }
    void SetColumnShown(int column, BOOL shown) { m_columns.at(column).shown = shown; }
    void SetFixedColumnCount(int count);  // two columns at first
    int GetFixedColumnCount() const { return m_fixedColumnCount; }
    void UpdateLayout();  // call after a change of the font, too; repaints

    // Scrolling sideways
    void SetFirstScrollColumn(int column);
    int GetFirstScrollColumn() const { return m_firstScrollColumn; }
    bool CanScrollColumns(Step step) const;
    BOOL ScrollColumns(Step step);  // brings the next column at that side wholly into view

    void ShowHeader(BOOL show) { m_isHeaderShown = show; }
    void EnableColumnSizing(BOOL enable) { m_canSizeColumns = enable; }
    void EnableColumnMoving(BOOL enable) { m_canMoveColumns = enable; }  // the user drags their heads; off at first
    bool IsSizing() const { return m_drag.kind == Drag::Sizing; }

    // Places; an empty rectangle for what is not in view.
    virtual int GetTextHeight() const = 0;
    virtual int GetHeaderHeight() const;
    virtual int GetRowHeight() const;
    int GetVisibleRowCount(int height = -1) const;  // whole rows; -1: the window's height
    CRect GetHeaderRect() const;
    CRect GetRowRect(int row) const;
    CRect GetCellRect(int row, int column) const;

    // Hit tests; -1: none.
    int HitTestRow(CPoint point) const;
    int HitTestColumn(CPoint point) const;
    int HitTestColumnBorder(CPoint point) const;

    void InvalidateHeader() { InvalidateRect(GetHeaderRect()); }
    void InvalidateColumn(int column);
    void InvalidateRow(int row) { InvalidateRect(GetRowRect(row)); }
    void InvalidateCell(int row, int column) { InvalidateRect(GetCellRect(row, column)); }

    void DrawAll(CDC* dc);
    CColorSet& GetColorSet() const { return *m_colors; }  // valid from Create on

protected:
    virtual CString GetRowKey(int /*row*/) const { return {}; }  // says what the row shows now

    virtual void CalcColumnRects();  // the last step of every layout
    virtual void OnColorSetChanged() { Invalidate(); }

    // Drawing, in this order, and only what meets the clip. Texts are transparent.
    virtual void DrawBackground(CDC* dc, const CRect& clip);
    virtual void DrawHeader(const CRect& header, CDC* dc);
    virtual void DrawHeaderCell(int /*column*/, const CRect& /*cell*/, CDC*) {}
    virtual void DrawRow(int row, const CRect& rowRect, CDC* dc);
    virtual void DrawCell(int row, int column, const CRect& cell, CDC* dc) = 0;
    virtual CString GetNotice() const { return {}; }  // why there are no rows; it takes their place

    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnPaint();
    void OnSize(UINT type, int cx, int cy);
    void OnLButtonDown(UINT flags, CPoint point);
    void OnMouseMove(UINT flags, CPoint point);
    void OnLButtonUp(UINT flags, CPoint point);
    void OnLButtonDblClk(UINT flags, CPoint point);
    void OnCancelMode();
    BOOL OnSetCursor(CWnd* under, UINT hitTest, UINT message);

    std::vector<Column> m_columns;

private:
    // Drag: the action of the held button in the header.
    struct Drag {
        enum Kind { None, Pressing, Sizing, Moving };

        Kind kind = None;
        int column = -1;
        int x = 0;  // where the press was; then where the line stands that shows the result
        int pressedAt = 0;
    };

    void NotePicture();
    int FindColumnCutAtRight() const;
    void AlignRight(int last);
    int FindMoveTarget(int x) const;
    CRect GetDragLine() const;
    void MoveDragLine(int x);
    Drag EndDrag();
    void Notify(int code, int row, int column, int value = 0);

    CColorSet* m_colors = nullptr;
    int m_fixedColumnCount = 2;
    int m_firstScrollColumn = 2;
    int m_firstColumnCut = 0;  // pixels cut off the first scrolling column, so that the last one is whole
    bool m_isHeaderShown = true;
    bool m_canSizeColumns = true;
    bool m_canMoveColumns = false;
    Drag m_drag;
    CSeen<PaintedCells> m_seen;
};
