#pragma once

#include "panes/breadth/bidask/BidAskRows.h"
#include "ui/grid/Grid.h"

class CBidAskPaneWnd;
struct PrintedTable;

// Returns the three sides in the order of their values, the largest first, such as "買>成>賣".
CString DescribeRelation(const std::array<double, 3>& values);

// The pane's rows, the newest at the bottom, and the day's totals in the last line.
class CBidAskQuoteTable : public CGrid {
public:
    explicit CBidAskQuoteTable(CBidAskPaneWnd& pane);

    void ShowSettings();  // updates the table after a change of settings, and scrolls to the newest rows
    void OnRowsChanged();
    void Scroll(UINT code, int position = 0);
    void Print(PrintedTable& table) const;

    int GetTextHeight() const override;

protected:
    void DrawHeaderCell(int column, const CRect& cell, CDC* dc) override;
    void DrawRow(int line, const CRect& rowRect, CDC* dc) override;
    void DrawCell(int line, int column, const CRect& cell, CDC* dc) override;

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr int TOTALS = -1, NO_ROW = -2;

    // Messages
    void OnSize();
    void OnVScroll(UINT code, UINT position, CScrollBar* bar);

    int GetPageSize() const { return std::max(GetVisibleRowCount() - 1, 1); }
    int GetLastTopRow() const;
    int GetRowOfLine(int line) const;
    CString GetCellText(int row, int column) const;
    void FitColumns();

    CBidAskPaneWnd& m_pane;
    int m_topRow = 0;
    bool m_followsNewest = true;
};
