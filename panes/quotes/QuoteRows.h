#pragma once

#include "market/StockList.h"
#include "panes/quotes/RowOrder.h"

#include <map>

class CStockMgrUtil;

// The rows of a quote table: the symbols of a list in the order shown, the cursor, the page in view, and the
// subscription that keeps them current. For a row outside the table, functions return an empty value.
class CQuoteRows {
public:
    static constexpr int NONE = -1;

    enum class CursorStays { OnSymbol, OnRow };

    // Changes: what a quote event has changed. `rows` are the rows with new values. If areRowsOthers is true, the rows
    // show other symbols than before, and `rows` is empty.
    struct Changes {
        std::vector<int> rows;
        bool areRowsOthers = false;
    };

    explicit CQuoteRows(CStockMgrUtil& stocks);

    // Opens a list. If `id` names none, it is changed to one that exists. The sort key stays.
    void Open(CListID& id);
    // reads the list again if it is out of date, and then returns true; cursor and page stay
    bool ReopenIfChanged(CListID& id);
    CStockList& GetList() const { return *m_list; }

    int GetCount() const { return static_cast<int>(m_order.size()); }
    cstr GetSymbolID(int row) const { return m_list->GetSymbolID(PositionOf(row)); }
    CStockKey* GetStockKey(int row) const { return m_list->GetStockKey(PositionOf(row)); }
    int FindRow(cstr id) const { return RowOf(m_list->FindSymbol(id)); }
    std::vector<CString> GetWarrants() const;         // IDs of the warrants in the list, in its order
    const CString* GetSeparatorAbove(int row) const;  // the separator's text, which may be empty; null: there is none

    void Sort(std::optional<SortKey> key);  // sorts the rows by `key`; without one, restores the order of the list
    const std::optional<SortKey>& GetSortKey() const { return m_sortKey; }
    // Sorts again by the present values; `pinnedRow` keeps its symbol. False: no row moved.
    bool SortAgain(int pinnedRow, CursorStays cursor);
    void TakeOrder(const std::vector<int>& positions);
    bool IsInListOrder() const { return !m_sortKey && std::ranges::is_sorted(m_order); }

    // Page and cursor. A row outside the table is replaced by the nearest one.
    void SetPageSize(int rows);
    int GetPageSize() const { return m_pageSize; }
    void ScrollTo(int topRow);
    int GetTopRow() const { return m_topRow; }
    // The top row that the user scrolled to. GetTopRow is another one while the page is too low to show the cursor
    // there.
    int GetChosenTop() const { return m_chosenTop; }
    bool IsOnLastPage() const { return m_topRow + m_pageSize >= GetCount(); }
    void SetCursor(int row);
    int GetCursor() const { return m_cursor; }  // the row at the cursor; NONE if there are no rows
    void RevealCursor();
    void KeepCursorInView();  // scrolls if needed to show the cursor; GetChosenTop stays as it was

    // Subscription: a sorted table follows all its symbols, an unsorted one those near the page, a paused one none.
    void Subscribe();
    bool IsPageSubscribed() const;
    bool AreAllSubscribed() const { return m_subscribed.first == 0 && m_subscribed.end >= GetCount(); }
    void SetPaused(bool paused);
    bool IsPaused() const { return m_isPaused; }
    Changes OnDataNotify(int event, const NyDNotify* notice);

    // Updates the rows after an edit of GetList(), and moves the cursor to the list position `cursorPosition`. NONE:
    // the cursor stays on its row.
    void OnListEdited(int cursorPosition);
    int GetCursorPosition() const { return PositionOf(m_cursor); }

private:
    struct RowRange {
        int first = 0;
        int end = 0;
    };

    int PositionOf(int row) const { return row >= 0 && row < GetCount() ? m_order[row] : NONE; }
    int RowOf(int position) const { return position >= 0 && position < GetCount() ? m_rowOf[position] : NONE; }
    RowRange GetPage(int margin = 0) const;
    CUIntArray PositionsOf(RowRange rows) const;

    void MoveTo(int topRow);
    void Rebuild();
    void RebuildAround(cstr cursorSymbol);
    void SetOrder(RowOrder order);

    CStockMgrUtil& m_stocks;
    std::unique_ptr<CStockList> m_list;  // never null
    RowOrder m_order;
    std::vector<int> m_rowOf;             // for each position in the list, the row that shows it
    std::map<int, CString> m_separators;  // the separators' texts, by the position of the row below
    std::optional<SortKey> m_sortKey;
    int m_pageSize = 1;
    int m_topRow = 0;
    int m_chosenTop = 0;
    int m_cursor = NONE;
    RowRange m_subscribed;
    bool m_isPaused = false;
};
