#pragma once

#include "modules/records/StockkeyPoolMgr.h"
#include "panes/sectors/SectorModeData.h"
#include "platform/controls/ScrollBar.h"
#include "ui/grid/QuoteDraw.h"

class CSectorPaneWnd;
struct PrintedTable;
enum class OrderClick;

// The base of the pane's three tables: symbols with their records, a sort, a chosen row, and columns that are left out
// when the table is too narrow. The settings store the chosen symbol and the first row in view.
class CSymbolTableWnd : public CWnd {
public:
    static constexpr UINT ID_GRID = 8889, ID_SCROLL_BAR = 8890;

    CSymbolTableWnd(CSectorPaneWnd& pane, SectorView view);

    // The rows, in the order shown
    void SetSymbols(const std::vector<CString>& ids);  // leaves out unknown symbols
    // updates the rows after a quote event; true: it concerned one of them
    bool UpdateRows(int event, const NyDNotify& notice);
    int GetRowCount() const { return static_cast<int>(m_rows.size()); }
    cstr GetRowSymbolID(int row) const { return m_rows.at(row); }
    CStockKey* GetRowStockKey(int row) const { return m_pool.GetPoolStockKey(m_rows.at(row)); }
    // the symbol whose name is there, if the name is a link; else null
    CStockKey* GetStockKeyAt(CPoint screenPoint) const;

    CString GetActiveSymbolID() const;  // the chosen symbol; empty without rows
    void SelectSymbol(cstr id);         // does nothing if the symbol has no row

    virtual void ShowSettings();
    virtual void OnKey(UINT key);
    int GetHeightOfRows(int count) const { return m_grid.GetHeaderHeight() + count * m_grid.GetRowHeight(); }
    void Print(PrintedTable& table) const;

protected:
    struct Column {
        int field;
        UINT titleId;
        bool isWanted = true;
    };
    struct Sort {
        int field = 0;
        int state = SortState::None;
    };

    virtual std::vector<Column> GetColumns() const = 0;
    // The columns that a narrow table leaves out, in the order in which they disappear.
    virtual std::vector<int> GetOrderOfGivingWay() const = 0;
    virtual Sort LoadSort() const = 0;
    virtual void SaveSort(Sort sort) = 0;
    virtual QuoteCell MakeCell(const CStockKey& symbol, int field) const;
    virtual bool DrawOwnCell(CDC&, const CRect&, const CStockKey&, int /*field*/) const { return false; }
    virtual bool IsWaiting() const { return false; }  // true: the rows are still on their way
    virtual bool IsLink(int field) const { return field == Field::Name; }
    virtual double GetSortValue(const CStockKey& symbol, int field) const;
    // places further parts, and takes their room from `room` and `scrollBar`
    virtual void PlaceExtras(CRect& /*room*/, CRect& /*scrollBar*/) {}

    CSectorModeData& Settings() const;
    bool NeedsScrollBar() const { return GetRowCount() > GetPageSize(); }
    int GetPageSize() const { return std::max(m_grid.GetVisibleRowCount(), 1); }
    int GetTopRow() const { return m_grid.GetTopItem(); }
    void ScrollTo(int row);
    void RefreshAllRows();

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    int OnCreate(CREATESTRUCT* cs);

    CSectorPaneWnd& m_pane;

private:
    class CRowGrid : public CQuoteDraw {
    public:
        explicit CRowGrid(CSymbolTableWnd& table);
        using CQuoteDraw::GetCellOptions;

    protected:
        CString GetRowKey(int row) const override;
        int GetItemCount() const override { return m_table.GetRowCount(); }
        QuoteCell MakeCell(int item, int field) const override;
        void OnNeededWidthGrown() override { m_table.FitColumns(); }
        bool SortsItself() const override { return false; }
        void DrawCell(int row, int column, const CRect& cell, CDC* dc) override;

    private:
        CSymbolTableWnd& m_table;
    };
    class CRowScrollBar : public CScrollBar {
        COLORREF GetGroundColor(CDC&) override;
    };

    void OnPaint();
    void OnVScroll(UINT code, UINT position, CScrollBar* bar);
    BOOL OnMouseWheel(UINT flags, short delta, CPoint screenPoint);
    BOOL OnSetCursor(CWnd* under, UINT hitTest, UINT message);
    void OnHeaderClicked(GridNotify* notice);
    void OnRowClicked(GridNotify* notice);
    void OnRowDoubleClicked(GridNotify* notice);
    void LayOut();

    int FindRow(cstr id) const;  // the row of a symbol; -1: none
    // row and field of the cell at `screenPoint`
    std::optional<std::pair<int, int>> HitTestCell(CPoint screenPoint) const;
    void SortRows();
    void ChooseRow(int row, BOOL opensPage);
    bool PassToOrder(int row, int field, OrderClick click);
    void FitColumns();

    SectorView m_view;
    CStockkeyPoolMgr m_pool;
    std::vector<CString> m_symbols;  // the symbols in the order that SetSymbols got; m_rows: as sorted
    std::vector<CString> m_rows;
    std::vector<Column> m_columns;
    CRowGrid m_grid{*this};
    CRowScrollBar m_scrollBar;
};
