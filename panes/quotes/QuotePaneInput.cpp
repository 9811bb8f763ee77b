// What the mouse and the keys do in a quote table.

#include "app/MainFrameInterface.h"
#include "app/OrderEntryInterface.h"
#include "app/QuoteTaker.h"
#include "app/StockMgrUtil.h"
#include "modules/lists/TitleMgr.h"
#include "panes/quotes/QuotePaneWnd.h"
#include "platform/menus/Menu.h"

namespace {

constexpr UINT IDM_QUOTE_TABLE = 21950;

}  // namespace

void CQuotePaneWnd::OnKeyDown(UINT key)
{
    if (!IsReady())
        return;
    const int cursor = m_rows->GetCursor();
    const int page = key == VK_PRIOR ? -m_rows->GetPageSize() : m_rows->GetPageSize();
    switch (key) {
    case VK_UP: return SelectRow(cursor - 1);
    case VK_DOWN: return SelectRow(cursor + 1);
    case VK_HOME: return SelectRow(0);
    case VK_END: return SelectRow(m_rows->GetCount() - 1);
    case VK_PRIOR:
    case VK_NEXT: m_rows->ScrollTo(m_rows->GetTopRow() + page); return SelectRow(cursor + page);
    case VK_LEFT: return OnScrollLeft();
    case VK_RIGHT: return OnScrollRight();
    case VK_RETURN: return OpenCursorSymbol();
    case VK_DELETE: return OnDeleteSymbol();
    default: Default();
    }
}

// Each notch of the wheel shows the next or the previous page; with Shift, it scrolls the columns.
BOOL CQuotePaneWnd::OnMouseWheel(UINT flags, short delta)
{
    if (!IsReady())
        return FALSE;
    if (flags & MK_SHIFT)
        ScrollColumns(delta > 0 ? CGrid::Step::Left : CGrid::Step::Right);
    else
        ScrollTo(m_rows->GetTopRow() - delta / WHEEL_DELTA * m_rows->GetPageSize());
    return TRUE;
}

void CQuotePaneWnd::OnVScroll(UINT code, UINT position)
{
    const int top = m_rows->GetTopRow();
    switch (code) {
    case SB_PAGEUP: return ScrollTo(top - m_rows->GetPageSize());
    case SB_PAGEDOWN: return ScrollTo(top + m_rows->GetPageSize());
    case SB_THUMBTRACK:
    case SB_THUMBPOSITION: return ScrollTo(static_cast<int>(position));
    }
}

// Opens the list's editor while the list is empty. Otherwise grids cover the whole pane, and this is not called.
void CQuotePaneWnd::OnLButtonDblClk()
{
    if (IsReady() && m_rows->GetCount() == 0)
        OnEditSymbols();
}

void CQuotePaneWnd::OnContextMenu(CWnd* /*clicked*/, CPoint screenPoint)
{
    if (!IsReady())
        return;
    SetFocus();
    if (screenPoint != CPoint(-1, -1) && m_grids.GetHotRow() != CQuoteRows::NONE)
        SelectRow(m_grids.GetHotRow());
    ChooseCursorRow();

    CMenu menu;
    CStockKey* symbol = m_rows->GetStockKey(m_rows->GetCursor());
    if (IMainFrame* mainFrame = GetMainFrame(this); mainFrame && symbol)
        mainFrame->AppendSymbolMenu(menu, symbol);
    menu.AppendMenu(MF_SEPARATOR);
    menu.AppendItemsOf(CMenu::LoadPopup(IDM_QUOTE_TABLE));
    if (!IsCommandEnabled(ID_WARRANT_RETURNS))
        menu.DeleteMenu(ID_WARRANT_RETURNS);

    // The rows are not sorted while the menu is open, because its commands are for the symbol that is under the cursor
    // now.
    const HWND self = m_hWnd;
    m_menuSymbol = symbol ? symbol->GetID() : CString();
    KillTimer(SORT_TIMER);
    ShowContextMenu(menu, screenPoint);
    if (!IsWindow(self))
        return;
    StartTimers();
    // PostCall keeps m_menuSymbol until the chosen command has run, which happens only after the menu has closed.
    PostCall(self, [this] { m_menuSymbol.clear(); });
}

void CQuotePaneWnd::OnRowClicked(UINT gridId, GridNotify* notice)
{
    SetFocus();
    const int row = GetGrid(gridId - ID_FIRST_GRID).GetTopItem() + notice->row;
    if (notice->row < 0 || row >= m_rows->GetCount())
        return;
    SelectRow(row);
    const HWND self = m_hWnd;
    if (PassCellToOrder(row, notice->column, OrderClick::Single) && IsWindow(self)
        && GetTopLevelWindow()->IsChild(GetFocus()))
        SetFocus();
}

// A double click moves the keyboard to the order form, which the first click has already filled.
void CQuotePaneWnd::OnRowDoubleClicked(UINT gridId, GridNotify* notice)
{
    const int row = GetGrid(gridId - ID_FIRST_GRID).GetTopItem() + notice->row;
    if (row >= m_rows->GetCount())
        return;
    if (row != m_rows->GetCursor())  // another pane has moved the cursor since the first click
        SelectRow(row);
    if (!PassCellToOrder(row, notice->column, OrderClick::Double))
        OpenCursorSymbol();
}

BOOL CQuotePaneWnd::OnSetCursor(CWnd* under, UINT hitTest, UINT message)
{
    if (const auto* grid = dynamic_cast<CQuoteGrid*>(under)) {
        CPoint point = GetCursorPos();
        grid->ScreenToClient(&point);
        if (PassCellToOrder(grid->HitTestItem(point), grid->HitTestColumn(point), OrderClick::Hover))
            return TRUE;
    }
    return CPaneWnd::OnSetCursor(under, hitTest, message);
}

// The first click sorts figures from the largest and texts from the first, the second click the other way, and the
// third restores the order of the list.
void CQuotePaneWnd::OnHeaderClicked(GridNotify* notice)
{
    if (!FetchAllQuotes())
        return;
    CQuoteModeData& settings = Settings();
    const int field = m_columns.GetField(notice->column);
    const bool ascendsFirst = IsTextField(field);
    if (settings.m_sortColumn != notice->column) {
        settings.m_sortColumn = notice->column;
        settings.m_ascending = ascendsFirst;
    } else if (settings.m_ascending == ascendsFirst) {
        settings.m_ascending = !ascendsFirst;
    } else {
        settings.m_sortColumn = CQuoteModeData::NO_SORT;
    }
    settings.m_sortField = m_columns.GetMainField(settings.m_sortColumn);
    const bool isSorted = settings.m_sortColumn != CQuoteModeData::NO_SORT;
    m_rows->Sort(isSorted ? std::optional(SortKey{field, settings.m_ascending}) : std::nullopt);
    m_rows->ScrollTo(0);

    SetFocus();
    m_grids.ShowSortMark(settings);
    ShowRows();
    StartTimers();
    SetPageModified(Modified::View);
}

void CQuotePaneWnd::OnColumnSized(GridNotify* notice)
{
    m_grids.SetOwnWidth(notice->column, notice->value);
    StoreWidths();
}

void CQuotePaneWnd::OnBorderDoubleClicked(GridNotify* notice)
{
    m_columns.DropOwnWidth(notice->column);
    StoreWidths();
}

// Stores the new order of the columns in their set, so that every table with this set follows.
void CQuotePaneWnd::OnColumnMoved(GridNotify* notice)
{
    if (IsPageLocked())
        return;
    GetStockMgr()->GetTitleMgr().SetTitle(m_columns.WithColumnMoved(notice->column, notice->value));
    OnColumnSetsChanged();
    CVELTitleMgr::AnnounceChange();
}

void CQuotePaneWnd::SelectRow(int row)
{
    m_rows->SetCursor(row);
    m_rows->RevealCursor();
    ChooseCursorSymbol();
    ShowPosition();
    OnRowSelected();
    const CStockKey* symbol = m_rows->GetStockKey(m_rows->GetCursor());
    if (IOrderEntry* orders = GetOrderEntry(this); orders && symbol && !FindAncestor<IQuoteTaker>())
        orders->PriceToOrder(CString(symbol->GetID()));
}

void CQuotePaneWnd::OpenCursorSymbol()
{
    ChooseCursorRow();
    // PostMessage is needed, because the page that opens may replace this one and destroy this window.
    if (m_rows->GetStockKey(m_rows->GetCursor()))
        PostMessage(WM_COMMAND, PaneCommand::OpenTrendPage);
}

bool CQuotePaneWnd::PassCellToOrder(int row, int column, OrderClick click)
{
    if (row < 0 || column < 0)
        return false;
    if (auto* taker = FindAncestor<IQuoteTaker>())
        return taker->TakeQuote(m_rows->GetStockKey(row), m_columns.GetField(column), click);
    IOrderEntry* orders = GetOrderEntry(this);
    return orders
           && orders->PassQuoteToOrder(m_rows->GetStockKey(row), m_columns.GetField(column), click,
                                       IOrderEntry::bySettings, IOrderEntry::asOddSurfaceIsSet);
}

void CQuotePaneWnd::ScrollTo(int topRow)
{
    m_rows->ScrollTo(topRow);
    ShowPosition();
}

void CQuotePaneWnd::ScrollColumns(CGrid::Step step)
{
    m_columns.ScrollBy(step == CGrid::Step::Left ? -1 : 1);
    FitColumns();
}

void CQuotePaneWnd::StoreWidths()
{
    Settings().m_columnWidths = m_columns.SaveOwnWidths();
    FitColumns();
    SetPageModified(Modified::Settings);
}
