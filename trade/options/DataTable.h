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

    // Returns the column widths: what each needs, plus an equal share of the remaining space.
    virtual std::vector<int> LayoutColumns(int room) const;

protected:
    // Returns for each column the width of its longest text plus one wide character; 0 if it has no text.
    std::vector<int> MeasureColumns() const;

    std::vector<Column> m_columns;
};

// COptDataTable: a table with a column of labels and columns of values. If space is short, the values get narrower
// first.
class COptDataTable : public CDataTable {
public:
    COptDataTable(std::vector<Column> columns, int labelColumn);

    std::vector<int> LayoutColumns(int room) const override;

private:
    int m_labelColumn;
};
