#pragma once

#include "platform/controls/ToolTipCtrl.h"
#include "ui/grid/QuoteDraw.h"

struct CSignalItem;
struct PrintedTable;
class CSignalModeData;
class CSignalUIDataManager;

// The table of the signals of one tab, newest first. When it was scrolled, new signals do not move those in view. Its
// owner has the scroll bar, passes the keys on, and gets the notifications.
class CSignalScrollGrid : public CQuoteDraw {
public:
    static constexpr int SCROLLED = 8090;

    explicit CSignalScrollGrid(const CSignalUIDataManager& signals);

    BOOL Create(CWnd* parent, UINT id);

    // Shows the signals of a tab from the newest on. Call this again after a change of the settings.
    void SetTab(const CSignalModeData& settings, int tab);
    void OnSignalsChanged();
    void FitColumn(int column) { SetColumnWidth(column, GetNeededWidth(column)); }

    void ScrollTo(int item);
    bool OnKey(UINT key);  // false: the grid does not use this key
    int GetPageRows() const { return std::max(GetVisibleRowCount(), 1); }
    int GetColumnsWidth() const;                    // the width of all shown columns together
    CString GetSymbolAt(CPoint screenPoint) const;  // empty: no symbol there

    void Print(PrintedTable& table) const;  // prints the rows in view

    int GetItemCount() const override;
    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

protected:
    QuoteCell MakeCell(int item, int field) const override;
    void DrawCell(int row, int column, const CRect& cell, CDC* dc) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnSize(UINT type, int cx, int cy);
    void OnMouseMove(UINT flags, CPoint point);
    void OnMouseLeave() { SetHoverRow(-1); }
    BOOL OnMouseWheel(UINT flags, short delta);
    BOOL OnSetCursor(CWnd* under, UINT hitTest, UINT message);

    void FitColumns();
    int FindSymbolRow(CPoint point) const;  // the row whose symbol name is there; -1: none
    void SetHoverRow(int row);

    const CSignalUIDataManager& m_signals;
    int m_tab = 0;
    std::vector<int> m_ownWidths;  // widths that the user has set; empty: as wide as needed
    std::shared_ptr<const CSignalItem> m_topSignal;
    int m_hoverRow = -1;
    CToolTipCtrl m_tips;
};
