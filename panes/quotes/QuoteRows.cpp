/*
 * Keeps the table as two arrays, m_order from row to list position and m_rowOf for the way back,
 * which SetOrder writes together. Opening, editing, sorting and events that concern the whole list
 * go through Rebuild, which takes over the list's size, brings cursor and page into range,
 * subscribes and sorts last. A quote event for single symbols reports their rows and leaves the
 * order alone until SortAgain is called. The cursor is a row number, so a method that keeps it on
 * a symbol notes the symbol or position first and looks up its row afterwards.
 */
#include "panes/quotes/QuoteRows.h"

#include "app/StockMgrUtil.h"

namespace {

constexpr int LEAST_MARGIN_ROWS = 20;  // at least so many rows above and below the page are subscribed, too

// Tests a range, so it depends on the order of the NyDEvent values; both ends count.
bool IsSymbolEvent(int event)
{
    return event >= NyDEvent::Sunrise && event <= NyDEvent::SymbolTickListChange;
}

// Opens the list `id`. If it is missing, such as another user's, opens the user's default list, or else a group.
std::unique_ptr<CStockList> OpenList(CStockMgrUtil& stocks, CListID& id)
{
    if (id.GetType() == ListType::User)
        stocks.GetValidListID(id);
    return stocks.CreateStockList(id);
}

}  // namespace

CQuoteRows::CQuoteRows(CStockMgrUtil& stocks)
    : m_stocks(stocks)
    , m_list(std::make_unique<CStockList>(stocks.GetSymbolListMgr()))
{
}

void CQuoteRows::Open(CListID& id)
{
    m_list = OpenList(m_stocks, id);
    if (!m_list) {  // the list is of holdings that the trade service has not sent yet
        // An empty list stands in, so that m_list is never null.
        m_list = std::make_unique<CStockList>(m_stocks.GetSymbolListMgr());
        m_list->Setup(id);
    }
    m_topRow = 0;
    m_cursor = 0;
    Rebuild();
}

bool CQuoteRows::ReopenIfChanged(CListID& id)
{
    if (m_list->IsCurrent())
        return false;
    // Read now, because the list is about to be replaced or reloaded.
    const CString cursorSymbol = GetSymbolID(m_cursor);
    const CListID before = id;
    if (auto list = OpenList(m_stocks, id))
        m_list = std::move(list);
    else
        m_list->Reload();
    // Another list starts at its top, but RebuildAround still moves the cursor to the former
    // symbol if the new list has it.
    if (id != before)
        m_topRow = m_cursor = 0;
    RebuildAround(cursorSymbol);
    return true;
}

std::vector<CString> CQuoteRows::GetWarrants() const
{
    std::vector<CString> ids;
    for (int position = 0; position < m_list->GetCount(); ++position) {
        const CStockAttr symbol = m_list->GetStockAttr(position);
        if (symbol.GetSymbolType() == SymbolType::Stock
            && (symbol.GetSubType() == SubType::CallWarrant || symbol.GetSubType() == SubType::PutWarrant))
            ids.emplace_back(m_list->GetSymbolID(position));
    }
    return ids;
}

// With a sort key there are no separators. Otherwise a separator goes along with the symbol below
// it, even after TakeOrder, as the map is keyed by list position. The pointer holds until the next
// Rebuild clears the map.
const CString* CQuoteRows::GetSeparatorAbove(int row) const
{
    const auto found = m_sortKey ? m_separators.end() : m_separators.find(PositionOf(row));
    return found == m_separators.end() ? nullptr : &found->second;
}

void CQuoteRows::Sort(std::optional<SortKey> key)
{
    const int cursorPosition = GetCursorPosition();
    m_sortKey = key;
    Rebuild();
    SetCursor(RowOf(cursorPosition));
}

bool CQuoteRows::SortAgain(int pinnedRow, CursorStays cursor)
{
    if (!m_sortKey)
        return false;
    RowOrder order = SortedOrder(*m_list, *m_sortKey);
    // If the rows show positions 2, 0, 1 and row 1 is pinned, a new order 0, 1, 2 becomes 1, 0, 2:
    // position 0 stays in row 1.
    if (PositionOf(pinnedRow) != NONE)
        PinToRow(order, PositionOf(pinnedRow), pinnedRow);
    if (order == m_order)
        return false;
    const int cursorPosition = GetCursorPosition();
    SetOrder(std::move(order));
    if (cursor == CursorStays::OnSymbol)
        SetCursor(RowOf(cursorPosition));
    return true;
}

// Subscribes again, because other symbols may now be near the page. Cursor and page keep their row
// numbers.
void CQuoteRows::TakeOrder(const std::vector<int>& positions)
{
    SetOrder(CompletedOrder(positions, GetCount()));
    Subscribe();
}

// A new size starts from the chosen top row, so that a page that shrinks and grows again returns
// to it. With chosen top 10 and cursor 18, a page cut from 10 rows to 5 moves to top 14; back at
// 10 rows, it is at 10 again. The size is at least 1, which KeepCursorInView needs for a valid
// clamp range.
void CQuoteRows::SetPageSize(int rows)
{
    const bool wasCursorInView = m_cursor >= m_topRow && m_cursor < m_topRow + m_pageSize;
    const int former = std::exchange(m_pageSize, std::max(rows, 1));
    MoveTo(m_pageSize == former ? m_topRow : m_chosenTop);
    if (wasCursorInView)
        KeepCursorInView();
}

void CQuoteRows::ScrollTo(int topRow)
{
    MoveTo(topRow);
    m_chosenTop = m_topRow;
}

// Scrolls to `topRow`. Rows that are not subscribed yet get their present values at once.
void CQuoteRows::MoveTo(int topRow)
{
    // The last page is kept full: with 25 rows and a page of 10, the top row is at most 15.
    m_topRow = std::clamp(topRow, 0, std::max(GetCount() - m_pageSize, 0));
    if (!IsPageSubscribed()) {
        const CUIntArray positions = PositionsOf(GetPage());
        m_list->LoadQuotes(&positions);
    }
}

void CQuoteRows::SetCursor(int row)
{
    m_cursor = GetCount() == 0 ? NONE : std::clamp(row, 0, GetCount() - 1);
}

void CQuoteRows::KeepCursorInView()
{
    MoveTo(std::clamp(m_topRow, m_cursor - m_pageSize + 1, m_cursor));
}

void CQuoteRows::RevealCursor()
{
    KeepCursorInView();
    m_chosenTop = m_topRow;
}

void CQuoteRows::Subscribe()
{
    // With top row 50, a page of 10 and 200 rows, the margin is 20 and the range is rows 30 to 80;
    // `end` is 81.
    const RowRange wanted = m_sortKey ? RowRange{0, GetCount()} : GetPage(std::max(m_pageSize, LEAST_MARGIN_ROWS));
    m_subscribed = m_isPaused ? RowRange() : wanted;
    const CUIntArray followed = PositionsOf(m_subscribed);
    m_list->RequestQuotes(&followed);
    const CUIntArray read = PositionsOf(wanted);
    m_list->LoadQuotes(&read);
}

bool CQuoteRows::IsPageSubscribed() const
{
    const RowRange page = GetPage();
    return page.first >= m_subscribed.first && page.end <= m_subscribed.end;
}

// The flag is set first because Subscribe reads it. Pausing gives up the subscription but still
// loads the present values once; resuming builds the rows again, which also subscribes.
void CQuoteRows::SetPaused(bool paused)
{
    m_isPaused = paused;
    const CString cursorSymbol = GetSymbolID(m_cursor);
    m_list->SetActive(!paused);
    if (paused)
        Subscribe();
    else
        RebuildAround(cursorSymbol);
}

CQuoteRows::Changes CQuoteRows::OnDataNotify(int event, const NyDNotify* notice)
{
    // CStockList::OnDataNotify replaces the members of a ranking at once, so the symbol at the cursor is read before.
    const bool isRanking = m_list->GetListID().GetType() == ListType::Special;
    const CString cursorSymbol = isRanking || !IsSymbolEvent(event) ? GetSymbolID(m_cursor) : CString();
    CUIntArray positions;
    if (!m_list->OnDataNotify(event, notice, &positions))
        return {};

    if (!IsSymbolEvent(event) || positions.empty()) {
        if (!m_list->IsCurrent())
            m_list->Reload();
        RebuildAround(cursorSymbol);
        return {.rows = {}, .areRowsOthers = true};
    }
    Changes changes;
    for (const int position : positions) {
        CStockKey* symbol = m_list->GetStockKey(position);
        if (symbol && symbol->OnNyDSDataNotify(event, notice))
            changes.rows.push_back(RowOf(position));
    }
    return changes;
}

// The position counts in the edited list, so it can be turned into a row only after Rebuild.
void CQuoteRows::OnListEdited(int cursorPosition)
{
    Rebuild();
    if (cursorPosition != NONE)
        SetCursor(RowOf(cursorPosition));
    RevealCursor();
}

// Returns the rows of the page, with `margin` more on both sides. The page has one row more than m_pageSize, which may
// be partly in view.
CQuoteRows::RowRange CQuoteRows::GetPage(int margin) const
{
    return {std::max(m_topRow - margin, 0), std::min(m_topRow + m_pageSize + 1 + margin, GetCount())};
}

// The range must lie within the table, as m_order is read unchecked; GetPage clamps its result for
// this.
CUIntArray CQuoteRows::PositionsOf(RowRange rows) const
{
    CUIntArray positions;
    for (int row = rows.first; row < rows.end; ++row)
        positions.Add(m_order[row]);
    return positions;
}

void CQuoteRows::Rebuild()
{
    m_separators.clear();
    // A separator's position counts the separators before it, the map's key does not: separators
    // at 3 and 6 get the keys 3 and 5.
    for (int passed = 0; const CStockList::Separator& separator : m_list->GetSeparators())
        m_separators[separator.position - passed++] = separator.text;

    // GetCount is the size of m_order, so this comes before cursor and page are clamped. The sort
    // waits until Subscribe has loaded the values it compares.
    SetOrder(ListOrder(m_list->GetCount()));
    SetCursor(m_cursor);
    MoveTo(m_topRow);
    Subscribe();
    if (m_sortKey)
        SetOrder(SortedOrder(*m_list, *m_sortKey));
}

void CQuoteRows::RebuildAround(cstr cursorSymbol)
{
    Rebuild();
    // If the list has a symbol twice, the cursor stays on the row it is on instead of jumping to
    // the one that FindRow returns.
    if (const int row = FindRow(cursorSymbol); row != NONE && GetSymbolID(m_cursor) != cursorSymbol)
        SetCursor(row);
}

// `order` must hold each position from 0 to its size - 1 once, since the positions index m_rowOf
// unchecked. The order 2, 0, 1 gives m_rowOf 1, 2, 0.
void CQuoteRows::SetOrder(RowOrder order)
{
    m_order = std::move(order);
    m_rowOf.resize(m_order.size());
    for (int row = 0; row < GetCount(); ++row)
        m_rowOf[m_order[row]] = row;
}
