#pragma once

#include "ui/grid/QuoteDraw.h"

// A grid in which codes and names are links: a click passes the symbol to the page, a double click opens the symbol's
// own page.
class CMonitorGrid : public CQuoteDraw {
public:
    CString GetSymbolAt(CPoint screenPoint) const;  // empty unless a code or name is there

protected:
    virtual CString GetSymbolID(int item) const = 0;
    virtual void OnSymbolDoubleClicked(int item);

    void DrawCell(int row, int column, const CRect& cell, CDC* dc) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    void OnMouseMove(UINT flags, CPoint point);
    void OnMouseLeave() { SetHotCell(std::nullopt); }
    void OnLButtonDown(UINT flags, CPoint point);
    void OnLButtonDblClk(UINT flags, CPoint point);
    BOOL OnSetCursor(CWnd* under, UINT hitTest, UINT message);

private:
    struct Cell {
        int row;
        int column;
        bool operator==(const Cell&) const = default;
    };

    std::optional<Cell> HitTestLink(CPoint point) const;
    void SetHotCell(std::optional<Cell> cell);
    void PassSymbolToPage(int item, BOOL opensPage);

    std::optional<Cell> m_hotCell;
};
