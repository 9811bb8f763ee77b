#pragma once

#include "modules/records/StockkeyPoolMgr.h"
#include "platform/controls/ToolTipCtrl.h"
#include "ui/grid/QuoteDraw.h"

class CTickChildWnd;

// A few quote fields of a list of symbols, inside a view of a tick pane. It holds their records, sorts by the clicked
// column and keeps that choice in the pane's settings. A click on a name makes it the page's symbol.
class CTickGrid : public CQuoteDraw {
public:
    BOOL Create(CTickChildWnd& view, const std::vector<int>& fields);

    void SetSymbolKeys(const std::vector<CString>& ids);  // none: it follows nothing
    void OnNyDDataNotify(int event, const NyDNotify& record);
    void OnFontChanged();
    void Refresh();  // sorts by the values as they are now

    // The cursor stays on its symbol through every sort, and in view.
    void SelectRow(int item);
    CString GetSelectedSymbol() const;  // empty: there is none

    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

protected:
    int GetItemCount() const override { return static_cast<int>(m_order.size()); }
    QuoteCell MakeCell(int item, int field) const override;
    void OnNeededWidthGrown() override { FitColumns(); }
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // The numbers stand in page files.
    enum SortState { Unsorted, Descending, Ascending };

    // Messages
    void OnSize(UINT type, int cx, int cy);
    void OnKeyDown(UINT key, UINT repeat, UINT flags);
    BOOL OnMouseWheel(UINT flags, short delta, CPoint screen);
    void OnContextMenu(CWnd* clicked, CPoint screenPoint);
    void OnHeaderClicked(GridNotify* notice);
    void OnRowClicked(GridNotify* notice) { ChooseSymbol(*notice, FALSE); }
    void OnRowDoubleClicked(GridNotify* notice) { ChooseSymbol(*notice, TRUE); }

    void ChooseSymbol(const GridNotify& notice, BOOL openLinked);
    void Sort(int field, int state);
    void FitColumns();
    void ScrollTo(int topItem);
    std::pair<int&, int&> GetSortSetting() const;  // column and state
    bool IsNameColumn(int column) const;
    CStockKey* GetNamedSymbolAt(CPoint point) const;

    CTickChildWnd* m_view = nullptr;
    CStockkeyPoolMgr m_records;
    std::vector<CString> m_symbols;  // as the view gave them
    std::vector<CString> m_order;    // as shown
    CToolTipCtrl m_tips;
};
