#pragma once

#include "platform/controls/ControlLook.h"
#include "platform/core/Object.h"

#include <memory>
#include <vector>

// CXTPReportColumn: a column of a report. It shows one item of each record, the one with the index GetItemIndex().
class CXTPReportColumn : public CObject {
public:
    struct Sizing {
        int width = 0;
        int chosenWidth = 0;  // the width to which the user has dragged the column; 0: he has not
        bool autoSize = false;
    };

    CXTPReportColumn() = default;
    // Columns with `autoSize` share the width that the other columns leave.
    CXTPReportColumn(int itemIndex, cstr caption, int width, bool autoSize = true, UINT alignment = DT_LEFT);

    int GetItemIndex() const { return m_itemIndex; }
    cstr GetCaption() const { return m_caption; }
    void SetCaption(cstr caption) { m_caption = caption; }
    // GetWidth returns the column's own width. A column may be shown wider if there is room left.
    int GetWidth() const { return m_sizing.chosenWidth > 0 ? m_sizing.chosenWidth : m_sizing.width; }
    void SetWidth(int width) { m_sizing.width = width; }
    int GetChosenWidth() const { return m_sizing.chosenWidth; }
    void ChooseWidth(int width) { m_sizing.chosenWidth = width; }
    const Sizing& GetSizing() const { return m_sizing; }
    void SetSizing(const Sizing& sizing) { m_sizing = sizing; }
    UINT GetAlignment() const { return m_alignment; }
    void SetAlignment(UINT alignment) { m_alignment = alignment & (DT_CENTER | DT_RIGHT); }

    bool IsAutoSize() const { return m_sizing.autoSize && m_sizing.chosenWidth == 0; }
    void SetAutoSize(bool autoSize) { m_sizing.autoSize = autoSize; }
    bool IsVisible() const { return m_visible; }
    void SetVisible(bool visible) { m_visible = visible; }
    bool IsSortable() const { return m_sortable; }
    void SetSortable(bool sortable) { m_sortable = sortable; }
    bool IsEditable() const { return m_editable; }
    void SetEditable(bool editable) { m_editable = editable; }
    bool IsTreeColumn() const { return m_tree; }
    void SetTreeColumn(bool tree) { m_tree = tree; }

    virtual void DrawHead(CDC& dc, const CRect& cell, SortMark mark, bool hot) const;

private:
    int m_itemIndex = 0;
    CString m_caption;
    Sizing m_sizing;
    UINT m_alignment = DT_LEFT;
    bool m_visible = true;
    bool m_sortable = true;
    bool m_editable = true;
    bool m_tree = false;
};

// ColumnSpan: a shown column and its edges in the client area.
struct ColumnSpan {
    CXTPReportColumn* column;
    int left;
    int right;

    CRect CellIn(const CRect& row) const { return {left, row.top, right, row.bottom}; }
};

// The columns of a report from left to right, and the one it is sorted by. Changes show at RedrawControl or Populate.
class CXTPReportColumns {
public:
    CXTPReportColumn* Add(std::unique_ptr<CXTPReportColumn> column);
    void Clear();

    int GetCount() const { return static_cast<int>(m_columns.size()); }
    CXTPReportColumn* GetAt(int place) const;           // null: none
    CXTPReportColumn* Find(int itemIndex) const;        // null: none
    int IndexOf(const CXTPReportColumn* column) const;  // -1: none
    void ChangeColumnOrder(int from, int to);

    CXTPReportColumn* GetSortColumn() const { return m_sortColumn; }
    bool IsSortedIncreasing() const { return m_increasing; }
    void SetSortColumn(CXTPReportColumn* column, bool increasing = true);  // null: the order of the records
    SortMark GetSortMark(const CXTPReportColumn* column) const;

    int GetTotalWidth() const;
    std::vector<ColumnSpan> LayOut(int left, int room) const;

private:
    std::vector<std::unique_ptr<CXTPReportColumn>> m_columns;
    CXTPReportColumn* m_sortColumn = nullptr;
    bool m_increasing = true;
};
