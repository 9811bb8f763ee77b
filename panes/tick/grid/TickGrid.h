#pragma once

#include "modules/records/StockkeyPoolMgr.h"
#include "platform/controls/ToolTipCtrl.h"
#include "ui/grid/QuoteDraw.h"

class CTickChildWnd;

// A few quote fields of a list of symbols, inside a view of a tick pane. It holds their records, sorts by the clicked
// column and keeps that choice in the pane's settings. A click on a name makes it the page's symbol.
class CTickGrid : public CQuoteDraw {
public:
    static constexpr UINT ID = 5566;
    static constexpr int SCROLLED = 7580;  // notification: the rows or the top row may be others now
    static constexpr UINT_PTR SORT_TIMER = 1;

    // The numbers stand in page files.
    enum SortState { Unsorted, Descending, Ascending };

    // `hidingOrder`: the fields that may give way where the width is too small.
    BOOL Create(CTickChildWnd& view, const std::vector<int>& fields, std::vector<int> hidingOrder);

    void SetSymbolKeys(const std::vector<CString>& ids);  // none: the grid follows nothing
    void OnNyDDataNotify(int event, const NyDNotify& notice);
    void OnFontChanged();
    int GetItemCount() const override { return static_cast<int>(m_order.size()); }

    // The cursor stays on its symbol through every sort.
    void Refresh();              // sorts by the values as they are now
    int GetSortFieldID() const;  // -1: none
    SortState GetSortState() const;
    void SetRealTimeSort(bool isOn);  // sorts again and again, where the user's parameters allow it

    void SetTopRow(int item);                  // kept within the list
    void SelectRow(int item);                  // scrolls to the row, too
    CString GetSelectedSymbol() const;         // empty: there is none
    void LinkSelectedSymbol(BOOL openLinked);  // hands the selected symbol to the page

    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

protected:
    CString GetRowKey(int row) const override;
    QuoteCell MakeCell(int item, int field) const override;
    CString GetNotice() const override;
    int GetReservedWidth(int column) const override;  // leaves room for the alert mark
    void OnNeededWidthGrown() override { FitColumns(); }
    bool SortsItself() const override;
    void DrawHeaderCell(int column, const CRect& cell, CDC* dc) override;
    void DrawCell(int row, int column, const CRect& cell, CDC* dc) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // What answers the mouse: a head, or the text of a code or name.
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
    std::pair<int&, int&> GetSortSetting() const;  // column and state

    // Mouse
    void SetHotSpot(std::optional<HotSpot> spot);
    bool HitTestSymbolText(CPoint point) const;
    CRect GetSymbolTextRect(int row, int column) const;  // empty in other columns
    CStockKey* GetSymbolAt(CPoint point) const;
    bool PassCellToOrder(CPoint point, BOOL checkOnly);
    void ShowSymbolMenu(CStockKey& symbol, CPoint screenPoint);

    CTickChildWnd* m_view = nullptr;
    CStockkeyPoolMgr m_records;
    std::vector<CString> m_symbols;  // the symbols in the order of the view
    std::vector<CString> m_order;    // the symbols in the order shown
    std::vector<int> m_hidingOrder;
    mutable std::pair<int, int> m_unsavedSort{-1, Unsorted};  // the sort of views whose settings store none
    bool m_sortsInRealTime = false;
    std::optional<HotSpot> m_hotSpot;
    CToolTipCtrl m_tips;
};
