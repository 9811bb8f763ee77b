#pragma once

#include "platform/controls/ControlLook.h"

class CFontRef;

// A small block of short texts in columns, drawn into a rectangle. It has no window and does not scroll: rows and
// columns beyond the rectangle are left out.
class CDataTable {
public:
    struct Column {
        const CFontRef* font;
        std::vector<CString> texts;
        COLORREF color = 0;
        UINT format = DT_CENTER;
    };

    explicit CDataTable(std::vector<Column> columns);
    virtual ~CDataTable() = default;

    void Draw(CDC& dc, const CRect& rect) const;
    static int MeasureRow(std::initializer_list<const CFontRef*> fonts);

    // The widths of the columns: each what it needs, and an equal share of the rest.
    virtual std::vector<int> LayoutColumns(int room) const;

protected:
    std::vector<int> MeasureColumns() const;  // the longest text and one wide character; 0 without a text

    std::vector<Column> m_columns;
};

// COptDataTable: a column of labels, which keeps its width as long as it can, and columns of values, which share the
// rest.
class COptDataTable : public CDataTable {
public:
    COptDataTable(std::vector<Column> columns, int labelColumn);

    std::vector<int> LayoutColumns(int room) const override;

private:
    int m_labelColumn;
};
