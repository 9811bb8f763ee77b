#pragma once

#include "panes/signals/AlertCondition.h"
#include "ui/grid/QuoteDraw.h"

class CQuoteColumns;
class CQuoteRows;

// One of the grids that stand side by side in a quote table. Each shows some consecutive rows of the table.
class CQuoteGrid : public CQuoteDraw {
public:
    static constexpr int NEEDS_WIDTH = 8070;  // notification that a text has become too wide for its column

    explicit CQuoteGrid(const CQuoteRows& rows);

    void ShowColumns(const CQuoteColumns& columns);
    // Trades with a larger volume than these limits are highlighted.
    void SetTradeLimits(const AlertConditions& limits) { m_tradeLimits = limits; }
    void PlaceColumns(const std::vector<int>& widths, int firstScrolled);
    int GetHotItem() const { return m_hotItem; }  // the item under the mouse; -1: none
    void UpdateHotItem();                         // finds the item under the mouse again, after rows have moved

protected:
    CString GetRowKey(int row) const override;
    int GetItemCount() const override;
    QuoteCell MakeCell(int item, int field) const override;
    void OnNeededWidthGrown() override;
    int GetReservedWidth(int column) const override;
    void DrawRow(int row, const CRect& rowRect, CDC* dc) override;
    void DrawCell(int row, int column, const CRect& cell, CDC* dc) override;

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnMouseMove(UINT flags, CPoint point);
    void OnMouseLeave();
    void OnLButtonDown(UINT flags, CPoint point);
    void OnLButtonDblClk(UINT flags, CPoint point);

    const CQuoteRows& m_table;
    AlertConditions m_tradeLimits;
    std::optional<CPoint> m_mouse;
    int m_hotItem = -1;
};
