#pragma once

#include "ui/grid/QuoteDraw.h"

class COptGrid;
enum class OrderClick;

// DrawMoneyLine draws a line between the strikes below and above the underlying's price. `below`: 0 draws it at the top
// of `row`, 1 at its bottom, any other value not at all.
void DrawMoneyLine(CDC& dc, const CRect& row, int below, const CColorSet& colors);

// IOptGridSource: supplies the contents of the grids of an option table. An `item` is a row of the whole table,
// including the rows scrolled out of view.
class IOptGridSource {
public:
    virtual int GetTotalRows() const = 0;
    virtual CString GetItemKey(const COptGrid& grid, int item) const = 0;
    virtual QuoteCell MakeGridCell(const COptGrid& grid, int item, int column) const = 0;
    virtual bool IsInTheMoney(const COptGrid& grid, int item) const = 0;
    virtual bool PassCellToOrder(const COptGrid& grid, int item, int column, OrderClick click) = 0;

protected:
    ~IOptGridSource() = default;
};

// The grid of calls, puts or spreads of an option table. Its columns may be fields, months or figures, so it identifies
// them only by their position.
class COptGrid : public CQuoteDraw {
public:
    static constexpr int NEEDS_WIDTH = 8070;  // sent to the parent when a new value is too wide for its column

    struct Heading {
        CString title;
        int leastWidth = 0;
        bool operator==(const Heading&) const = default;
    };

    explicit COptGrid(IOptGridSource& source);

    void SetColumns(std::vector<Heading> headings);
    std::vector<int> GetFitWidths() const;
    void SetColumnWidths(const std::vector<int>& widths);
    // True: unused space is at the left of the columns.
    void SetAlignRight(bool alignsRight) { m_alignsRight = alignsRight; }

    // shows the line that marks the underlying's price above the row `itemBelow`; -1: no line
    void SetMoneyLine(int itemBelow);

    void RedrawRow(int item) { OnItemChanged(item); }
    void RedrawAllRows();

protected:
    CString GetRowKey(int row) const override { return m_source.GetItemKey(*this, GetTopItem() + row); }
    int GetItemCount() const override { return m_source.GetTotalRows(); }
    QuoteCell MakeCell(int item, int field) const override;
    void OnNeededWidthGrown() override { SendNotification(NEEDS_WIDTH); }
    bool SortsItself() const override { return false; }
    void CalcColumnRects() override;
    void DrawHeaderCell(int column, const CRect& cell, CDC* dc) override;
    void DrawRow(int row, const CRect& rowRect, CDC* dc) override;
    COLORREF GetRowGround(int row) const override;

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnMouseMove(UINT flags, CPoint point);
    void OnMouseLeave() { SetHotColumn(-1); }
    BOOL OnSetCursor(CWnd* under, UINT hitTest, UINT message);

    void SetHotColumn(int column);

    IOptGridSource& m_source;
    std::vector<Heading> m_headings;
    bool m_alignsRight = false;
    int m_hotColumn = -1;  // column whose head is under the mouse
    int m_moneyLine = -1;
};
