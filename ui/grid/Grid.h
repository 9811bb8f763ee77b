#pragma once

#include "platform/controls/PaintedCells.h"
#include "platform/windows/Wnd.h"

class CColorSet;

// GridNotify: sent by a grid to its parent, which handles it like this: {Notification{CGrid::ROW_CLICKED, ID_GRID},
// &CMyPane::OnRowClicked}
struct GridNotify {
    NMHDR hdr;
    int row = -1;
    int column = -1;
    int value = 0;
};

// A header and rows of equal height, with some fixed columns and others that scroll. It has no data: a derived class
// draws the cells. Row 0 is the top one in the window. A press on a row counts only if the row has shown the same thing
// for a moment, because a double click may start an order.
class CGrid : public CWnd {
public:
    static constexpr int MAX_COLUMNS = 200;
    static constexpr int MIN_COLUMN_WIDTH = 10, MAX_COLUMN_WIDTH = 10000;

    // Codes of the notifications to the parent. The grid does not resize or move columns itself, because several grids
    // can share them: the parent must do what the user wants.
    static constexpr int HEADER_CLICKED = 8063;
    // Sent when the user begins to drag a column's border (GridNotify::value is 1), and when he has finished (0).
    static constexpr int SIZING = 8064;
    static constexpr int ROW_CLICKED = 8065;   // a click below the header; row and column are -1 if it hit no cell
    static constexpr int COLUMN_SIZED = 8066;  // the user has dragged a column's border; value: the new width
    static constexpr int BORDER_DBLCLK = 8067;
    static constexpr int COLUMN_MOVED = 8068;  // the user has dragged a column to another place; value: its new index
    static constexpr int ROW_DBLCLK = 8069;

    struct Column {
        CString title;
        int width = 0;
        bool shown = true;
        CRect rect = {};  // rectangle of the header cell; empty while the column is out of view

        bool IsInView() const { return rect.Width() > 0; }
    };

    enum class Step { Left, Right };

    BOOL Create(CWnd* parent, const CRect& rect, UINT id);

    // Call UpdateLayout after changing the columns.
    // AddColumn returns the new number of columns; -1: there are too many.
    int AddColumn(cstr title, int width, BOOL shown = TRUE);
    void RemoveAllColumns();
    int GetColumnCount() const { return static_cast<int>(m_columns.size()); }
    const Column& GetColumn(int column) const { return m_columns.at(column); }
    std::vector<int> GetColumnWidths() const;
    BOOL SetColumnWidth(int column, int width);
    void SetColumnTitle(int column, cstr title) { m_columns.at(column).title = title; }
    void SetColumnShown(int column, BOOL shown) { m_columns.at(column).shown = shown; }
    void SetFixedColumnCount(int count);  // without this call, 2 columns are fixed
    int GetFixedColumnCount() const { return m_fixedColumnCount; }
    void UpdateLayout();  // places the columns and repaints; call it after a change of columns or font

    // Functions that scroll the columns sideways.
    void SetFirstScrollColumn(int column);
    // The first column after the fixed ones that is not cut off at the left.
    int GetFirstScrollColumn() const { return m_firstScrollColumn + (m_firstColumnCut > 0); }
    // Scrolls back to where GetFirstScrollColumn returned `column`. At the end, the last column is at the right edge.
    void ReturnToColumn(int column);
    bool CanScrollColumns(Step step) const;
    BOOL ScrollColumns(Step step);  // scrolls until the next column on that side is completely visible

    void ShowHeader(BOOL show) { m_isHeaderShown = show; }
    void EnableColumnSizing(BOOL enable) { m_canSizeColumns = enable; }
    // Lets the user drag column headers to other places; off by default.
    void EnableColumnMoving(BOOL enable) { m_canMoveColumns = enable; }
    bool IsSizing() const { return m_drag.kind == Drag::Sizing; }

    // Sizes and positions. Rectangles are empty for rows and cells out of view.
    virtual int GetTextHeight() const = 0;
    virtual int GetHeaderHeight() const;
    virtual int GetRowHeight() const;
    // Number of rows that fit completely into `height`; -1: the window's height.
    int GetVisibleRowCount(int height = -1) const;
    CRect GetHeaderRect() const;
    CRect GetRowRect(int row) const;
    CRect GetCellRect(int row, int column) const;

    // The row, column or border at `point`; -1: none.
    int HitTestRow(CPoint point) const;
    int HitTestColumn(CPoint point) const;
    int HitTestColumnBorder(CPoint point) const;

    void InvalidateHeader() { InvalidateRect(GetHeaderRect()); }
    void InvalidateColumn(int column);
    void InvalidateRow(int row) { InvalidateRect(GetRowRect(row)); }
    void InvalidateCell(int row, int column) { InvalidateRect(GetCellRect(row, column)); }

    void DrawAll(CDC* dc);
    CColorSet& GetColorSet() const { return *m_colors; }  // valid after Create

protected:
    // Identifies what the row shows, for example a symbol; used to ignore a click if the row has just changed.
    virtual CString GetRowKey(int /*row*/) const { return {}; }

    virtual void CalcColumnRects();  // called at the end of each layout
    virtual void OnColorSetChanged() { Invalidate(); }

    // The Draw functions are called in this order, only for what has to be repainted. Texts are drawn without a
    // background.
    virtual void DrawBackground(CDC* dc, const CRect& clip);
    virtual void DrawHeader(const CRect& header, CDC* dc);
    virtual void DrawHeaderCell(int /*column*/, const CRect& /*cell*/, CDC*) {}
    virtual void DrawRow(int row, const CRect& rowRect, CDC* dc);
    virtual void DrawCell(int row, int column, const CRect& cell, CDC* dc) = 0;
    virtual CString GetNotice() const { return {}; }  // returns the text that is shown if there are no rows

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
    // Drag: what the user is doing in the header while the mouse button is down.
    struct Drag {
        enum Kind { None, Pressing, Sizing, Moving };

        Kind kind = None;
        int column = -1;
        // x of the line that shows where the border or the column will be; before the mouse moves, x of the press
        int x = 0;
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
    // Pixels by which the first scrolling column is cut off, so that the last one is complete.
    int m_firstColumnCut = 0;
    bool m_isHeaderShown = true;
    bool m_canSizeColumns = true;
    bool m_canMoveColumns = false;
    Drag m_drag;
    CSeen<PaintedCells> m_seen;
};
