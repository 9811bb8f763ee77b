#pragma once

#include "modules/records/StockkeyPoolMgr.h"
#include "platform/controls/ToolTipCtrl.h"
#include "ui/grid/QuoteDraw.h"

class CTickChildWnd;
enum class OrderClick;

// A few quote fields for a list of symbols, inside a view of a tick pane. It has the symbols' records, sorts by the
// column that was clicked, and stores that choice in the pane's settings. A click on a name passes the symbol to the
// page.
class CTickGrid : public CQuoteDraw {
public:
    static constexpr UINT ID = 5566;
    static constexpr int SCROLLED = 7580;  // notification that the rows or the top row may have changed
    static constexpr UINT_PTR SORT_TIMER = 1;

    // Page files store these numbers.
    enum SortState { Unsorted, Descending, Ascending };

    // `hidingOrder`: the fields to leave out when the grid is too narrow, in this order.
    BOOL Create(CTickChildWnd& view, const std::vector<int>& fields, std::vector<int> hidingOrder);

    void SetSymbolKeys(const std::vector<CString>& ids);  // empty: no rows and no subscriptions
    void OnNyDDataNotify(int event, const NyDNotify& notice);
    void OnFontChanged();
    int GetItemCount() const override { return static_cast<int>(m_order.size()); }

    // The cursor stays on its symbol when rows are sorted.
    void Refresh();              // sorts by the present values
    int GetSortFieldID() const;  // the field by which the rows are sorted; -1: none
    SortState GetSortState() const;
    void SetRealTimeSort(bool isOn);  // sorts at intervals, if the system parameters allow it

    void SetTopRow(int item);                  // scrolls until `item` is the top row, but not past the last page
    void SelectRow(int item);                  // also scrolls to the row
    CString GetSelectedSymbol() const;         // empty: no symbol is selected
    void LinkSelectedSymbol(BOOL openLinked);  // passes the selected symbol to the page

    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

protected:
    CString GetRowKey(int row) const override;
    QuoteCell MakeCell(int item, int field) const override;
    CString GetNotice() const override;
    int GetReservedWidth(int column) const override;  // room for the mark of a symbol that has alerts
    void OnNeededWidthGrown() override { FitColumns(); }
    bool SortsItself() const override;
    void DrawHeaderCell(int column, const CRect& cell, CDC* dc) override;
    void DrawCell(int row, int column, const CRect& cell, CDC* dc) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // The part under the mouse that can be clicked: a column head, or the text of a code or name.
    struct HotSpot {
        static constexpr int HEADER = -1;

        int row = HEADER;
        int column = 0;
        bool operator==(const HotSpot&) const = default;
    };

    // Messages
    void OnSize(UINT type, int cx, int cy);
    void OnTimer(UINT_PTR id);
    void OnMouseMove(UINT flags, CPoint point);
    void OnMouseLeave() { SetHotSpot(std::nullopt); }
    void OnLButtonDown(UINT flags, CPoint point);
    void OnLButtonDblClk(UINT flags, CPoint point);
    BOOL OnSetCursor(CWnd* under, UINT hitTest, UINT message);
    void OnContextMenu(CWnd* clicked, CPoint screenPoint);
    void SortByClickedColumn(GridNotify* notice);

    // Order and columns
    void SetRowOrder(std::vector<CString> ids);
    void KeepSelectionInView();
    void StartSortTimer();
    void FitColumns();
    std::pair<int&, int&> GetSortSetting() const;  // where the sorted column and the SortState are stored

    // Mouse
    void SetHotSpot(std::optional<HotSpot> spot);
    bool HitTestSymbolText(CPoint point) const;
    CRect GetSymbolTextRect(int row, int column) const;  // empty if the column shows neither code nor name
    CStockKey* GetSymbolAt(CPoint point) const;
    bool PassCellToOrder(CPoint point, OrderClick click);
    void ShowSymbolMenu(CStockKey& symbol, CPoint screenPoint);

    CTickChildWnd* m_view = nullptr;
    CStockkeyPoolMgr m_records;
    std::vector<CString> m_symbols;  // the symbols in the order in which the view has given them
    std::vector<CString> m_order;    // the symbols in the order of the rows
    std::vector<int> m_hidingOrder;
    mutable std::pair<int, int> m_unsavedSort{-1, Unsorted};  // the sort, for views whose settings do not store it
    bool m_sortsInRealTime = false;
    std::optional<HotSpot> m_hotSpot;
    CToolTipCtrl m_tips;
};
