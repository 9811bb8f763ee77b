/*
 * Shows the symbols that belong to the pane's symbol in a CTickGrid with a scroll bar.
 * LoadSymbolList requests a data block of the pane's record, lets the derived class read the IDs
 * from it and gives them to the grid; it runs when the view is shown, when the symbol changes and
 * when a notification says that the lists may differ. Keys, wheel and scroll bar only tell the
 * grid where to go. The grid answers with SCROLLED, and LayoutChildren then brings the bar into
 * line with it.
 */
#include "panes/tick/grid/TickSymbolListWnd.h"

#include "modules/quotes/Directory.h"
#include "modules/quotes/History.h"
#include "platform/controls/ControlLook.h"
#include "platform/resources/Resources.h"

namespace {

using namespace Field;

// Each of the next three IDs starts a run of titles, one for each field in the order of
// GetColumns. The compare view's third field, Last, has 40423, so a new field needs its title at
// the same place in the run.
constexpr UINT IDS_FIRST_DERIVED_TITLE = 40401;  // 代碼
constexpr UINT IDS_FIRST_COMPARE_TITLE = 40421;  // 代碼
constexpr UINT IDS_FIRST_FUTURES_TITLE = 40361;  // 代碼
constexpr UINT IDS_NO_RELATED_FUTURES = 40379;   // 本商品不提供相關期貨
constexpr UINT ID_SCROLL_BAR = 9109;

// Finds symbol IDs in the items of a data block. The first text of an item is its mark, the last one has the IDs. The
// last item with `mark` counts.
CString FindList(const CStockKey& symbol, int block, cstr mark)
{
    CString ids;
    for (const DBItem& item : symbol.GetDBItems(block)) {
        // An item with a single text is skipped, because its first and last text are the same and
        // the mark would be taken for the list. An empty list does not replace one found earlier.
        if (item.texts.size() > 1 && item.texts.front() == mark && !item.texts.back().empty())
            ids = item.texts.back();
    }
    return ids;
}

}  // namespace

// Each object ties a kind of view to the class that shows it. They are constructed at program
// start and are not used by name here.
static const TickView<CTickDerivedWnd> derived{TickKind::RelatedSymbols};
static const TickView<CTickCompareWnd> compared{TickKind::ComparedSymbols};
static const TickView<CTickRelatedFuture> futures{TickKind::RelatedFutures};

const MessageMap CTickSymbolListWnd::s_messages{
    &CTickChildWnd::s_messages,
    {
        {WM_CREATE, &CTickSymbolListWnd::OnCreate},
        {WM_KEYDOWN, &CTickSymbolListWnd::OnKeyDown},
        {WM_VSCROLL, &CTickSymbolListWnd::OnVScroll},
        {WM_MOUSEWHEEL, &CTickSymbolListWnd::OnMouseWheel},
        {WM_SIZE, &CTickSymbolListWnd::LayoutChildren},
        {Notification{CTickGrid::SCROLLED, CTickGrid::ID}, &CTickSymbolListWnd::LayoutChildren},
    }};

void CTickSymbolListWnd::OnSymbolChanged()
{
    LoadSymbolList();
    // The old cursor position means nothing in the new list. Reloads after a notification go
    // straight to LoadSymbolList and do not put the cursor back to the first row.
    m_grid.SelectRow(0);
    Invalidate();
}

void CTickSymbolListWnd::OnShowContent(bool shown)
{
    m_grid.SetRealTimeSort(shown);
    if (shown)
        OnSymbolChanged();
    else
        m_grid.SetSymbolKeys({});
}

void CTickSymbolListWnd::OnNyDDataNotify(int event, const NyDNotify& notice, bool changed)
{
    // The grid gets every notification, whether or not the list has to be read again. Changes of
    // exchanges and groups reload the list in any case, new block data only together with
    // `changed`.
    m_grid.OnNyDDataNotify(event, notice);
    const bool listsMayDiffer = event == NyDEvent::ExchChange || event == NyDEvent::ExchSymbolChange
                                || event == NyDEvent::GroupChange || event == NyDEvent::GroupTypeChange;
    if (listsMayDiffer || (changed && event == NyDEvent::DBDataChange))
        LoadSymbolList();
}

void CTickSymbolListWnd::OnColorSetChanged()
{
    RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ALLCHILDREN);
}

CTickSymbolListWnd::Columns CTickSymbolListWnd::GetColumns() const
{
    // The first list is the order on screen, the second the order in which fields are dropped when
    // space runs out. Name and Last are not in the second, so they stay.
    return {{ID, Name, Last, Change, ChangePercent, Volume, TotalVolume, Time},
            {ID, Time, Change, Volume, TotalVolume, ChangePercent}};
}

int CTickSymbolListWnd::OnCreate(CREATESTRUCT*)
{
    const Columns columns = GetColumns();
    if (!m_scrollBar.Create(this, ID_SCROLL_BAR) || !m_grid.Create(*this, columns.fields, columns.hidingOrder))
        return -1;
    for (int column = 0; column < m_grid.GetColumnCount(); ++column)
        m_grid.SetColumnTitle(column, LoadString(GetFirstTitleId() + column));
    return 0;
}

void CTickSymbolListWnd::OnKeyDown(UINT key)
{
    const int row = m_grid.GetCursorItem();
    switch (key) {
    case VK_UP: m_grid.SelectRow(row - 1); break;
    case VK_DOWN: m_grid.SelectRow(row + 1); break;
    case VK_PRIOR:
    case VK_NEXT:
        // Moves the cursor by one page and then makes its row the top row: from row 3 with 10 rows
        // in view, page down selects row 13 and scrolls it to the top if enough rows follow.
        m_grid.SelectRow(row + (key == VK_NEXT ? 1 : -1) * m_grid.GetVisibleRowCount());
        m_grid.SetTopRow(m_grid.GetCursorItem());
        break;
    case VK_RETURN: break;
    default: return;
    }
    // Moving the cursor passes the symbol on at once, and Return opens it linked. Other keys have
    // already left the method.
    m_grid.LinkSelectedSymbol(key == VK_RETURN);
}

void CTickSymbolListWnd::OnVScroll(UINT code, UINT position, CScrollBar*)
{
    // The bar itself is not moved here; it follows when the grid reports its new top row.
    m_grid.SetTopRow(m_scrollBar.GetTarget(code, position, m_grid.GetVisibleRowCount()));
}

BOOL CTickSymbolListWnd::OnMouseWheel(UINT /*flags*/, short delta, CPoint /*screen*/)
{
    // Only whole wheel steps count, and the amount is not used: a delta of 240 scrolls one page
    // like 120, and 40 does nothing.
    if (delta != 0 && delta % WHEEL_DELTA == 0)
        OnVScroll(delta > 0 ? SB_PAGEUP : SB_PAGEDOWN, 0, nullptr);
    return TRUE;
}

void CTickSymbolListWnd::LayoutChildren()
{
    CRect area = GetClientRect();
    const int rowsInView = m_grid.GetVisibleRowCount(area.Height());
    const SCROLLINFO info{.nMax = m_grid.GetItemCount() - 1, .nPage = rowsInView, .nPos = m_grid.GetTopItem()};
    m_scrollBar.SetScrollInfo(&info);
    // The bar shows only if some rows do not fit. With 30 items and 12 rows in view the range is 0
    // to 29 with a page of 12; with 10 items the bar is hidden and the grid gets the full width.
    m_scrollBar.Show(rowsInView > 0 && rowsInView < m_grid.GetItemCount());
    // The window's own style is tested, which does not depend on whether the parent windows are
    // visible.
    if (m_scrollBar.GetStyle() & WS_VISIBLE)
        m_scrollBar.MoveWindow(TakeRight(area, CTickScrollBar::WIDTH));
    // The grid starts at the upper left corner, so its client rectangle can be compared with
    // `area`. Moving it only on a difference also keeps a SCROLLED sent on resizing from going
    // round in circles.
    if (m_grid.GetClientRect() != area)
        m_grid.MoveWindow(area);
}

bool CTickSymbolListWnd::IsWaiting() const
{
    return HasContent() && NyDLacksDBData(GetStockKey()->GetBaseAttr().handle, GetBlock());
}

// Fills the grid. Without content the grid is hidden, so that the notice can be seen.
void CTickSymbolListWnd::LoadSymbolList()
{
    std::vector<CString> ids;
    if (HasContent()) {
        // Requested before reading. If the block has not arrived yet the list stays empty, and the
        // later data notification leads here again.
        GetStockKey()->UpdateDBData(GetBlock());
        ids = ReadSymbols(*GetStockKey());
    }
    m_grid.SetSymbolKeys(ids);
    // SW_SHOWNA shows the grid without activating it.
    m_grid.ShowWindow(HasContent() ? SW_SHOWNA : SW_HIDE);
}

std::vector<CString> CTickDerivedWnd::ReadSymbols(const CStockKey& symbol) const
{
    // Empty parts are skipped, so "A,,B," gives two symbols.
    return Split(FindList(symbol, GetBlock(), RelatedMark::Derived), ',', EmptyParts::Skip);
}

UINT CTickDerivedWnd::GetFirstTitleId() const
{
    return IDS_FIRST_DERIVED_TITLE;
}

std::vector<CString> CTickCompareWnd::ReadSymbols(const CStockKey& symbol) const
{
    std::vector<CString> ids;
    for (const SharedAttr& known : NyDGetBaseAttrs(FindList(symbol, GetBlock(), RelatedMark::Compared))) {
        // IDs without a known entry are left out, so the grid can have fewer rows than the block
        // has IDs. A change of the exchange's symbols reloads the list and can add them.
        if (known)
            ids.push_back(known->id);
    }
    return ids;
}

UINT CTickCompareWnd::GetFirstTitleId() const
{
    return IDS_FIRST_COMPARE_TITLE;
}

std::vector<CString> CTickRelatedFuture::ReadSymbols(const CStockKey& symbol) const
{
    // Same mark and format as in CTickDerivedWnd, so the two lists can differ only through the
    // block that GetBlock names.
    return Split(FindList(symbol, GetBlock(), RelatedMark::Derived), ',', EmptyParts::Skip);
}

CTickSymbolListWnd::Columns CTickRelatedFuture::GetColumns() const
{
    // Last is at the end of the hiding order here, so in a very narrow view the name alone is sure
    // to stay. The twelve titles run from 40361 to 40372.
    return {{ID, Name, Last, Bid, Ask, Change, ChangePercent, TotalVolume, BestBidVolume, BestAskVolume, OpenInterest,
             OpenInterestChange},
            {ID, OpenInterestChange, OpenInterest, ChangePercent, Change, BestBidVolume, BestAskVolume, TotalVolume,
             Bid, Ask, Last}};
}

UINT CTickRelatedFuture::GetFirstTitleId() const
{
    return IDS_FIRST_FUTURES_TITLE;
}

CString CTickRelatedFuture::GetNotice() const
{
    // The symbol's attributes tell whether it has futures without waiting for the block. A missing
    // attribute counts like an empty one, and in both cases the notice says so instead of the base
    // class's text.
    const bool hasFutures = !GetStockKey()->GetExtAttrField(ExtAttr::RelatedFutures).value_or("").empty();
    return hasFutures ? CTickSymbolListWnd::GetNotice() : LoadString(IDS_NO_RELATED_FUTURES);
}
