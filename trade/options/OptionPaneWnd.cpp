// COptionPaneWnd: creates and destroys the window, brings the settings to the screen, and handles quote events.
#include "trade/options/OptionPaneWnd.h"

#include "app/FrameMgrInterface.h"
#include "app/symbols/SymbolText.h"
#include "modules/login/LoginTypes.h"
#include "modules/quotes/Connection.h"
#include "modules/utility/TextUtil.h"
#include "platform/resources/Resources.h"
#include "trade/options/OptionHeadings.h"
#include "trade/options/OptionProducts.h"
#include "ui/style/ColorSet.h"

namespace {

using Pane = COptionPaneWnd;

constexpr UINT IDS_CHOOSE_MONTH = 43403;   // 選擇月份
constexpr UINT IDS_CHOOSE_STRIKE = 43404;  // 選擇履約價
constexpr UINT IDS_NEAR_MONTH = 43456;     // 近月

// numbers of the market's tables with the parameters from which option values are calculated
constexpr int MODEL_TABLES[] = {14, 15};

constexpr UINT IDS_WINDOW_TYPE = 36007;  // 選擇權報價
const WindowType<COptionModeData, COptionPaneWnd> windowType(IDS_WINDOW_TYPE, {.namesSymbolInCaption = false});

}  // namespace

// GetGrid turns the id of a grid into an index by subtracting ID_CALL_GRID, so the ids 10, 11 and
// 12 must stay consecutive and in the order of GetGrids.
const MessageMap COptionPaneWnd::s_messages{
    &CPaneWnd::s_messages,
    {
        {WM_QUOTE_EVENT, &Pane::OnQuoteEvent},
        {WM_LOGIN_EVENT, &Pane::OnLoginEvent},
        {WM_SIZE, &Pane::OnSize},
        {WM_TIMER, &Pane::OnTimer},
        {WM_CTLCOLOR, &Pane::OnCtlColor},
        {WM_REFRESH_PANE, &Pane::OnRefreshRequest},

        {WM_KEYDOWN, &Pane::OnKeyDown},
        {WM_MOUSEWHEEL, &Pane::OnMouseWheel},
        {WM_VSCROLL, &Pane::OnVScroll},
        {WM_SETCURSOR, &Pane::OnSetCursor},
        {WM_LBUTTONDOWN, &Pane::OnLButtonDown},
        {WM_MOUSEMOVE, &Pane::OnMouseMove},
        {WM_LBUTTONUP, &Pane::OnLButtonUp},
        {Notification{CGrid::HEADER_CLICKED, ID_CALL_GRID, ID_PUT_GRID}, &Pane::OnHeaderClick},
        {Notification{CGrid::COLUMN_SIZED, ID_CALL_GRID, ID_PUT_GRID}, &Pane::OnColumnSized},
        {Notification{CGrid::ROW_CLICKED, ID_CALL_GRID, ID_SPREAD_GRID}, &Pane::OnCellClicked},
        {Notification{CGrid::ROW_DBLCLK, ID_CALL_GRID, ID_SPREAD_GRID}, &Pane::OnCellDoubleClicked},
        {Notification{COptGrid::NEEDS_WIDTH, ID_CALL_GRID, ID_SPREAD_GRID}, &Pane::FitColumns},
        {Notification{CStrikeColumnWnd::CLICKED, ID_STRIKES}, &Pane::OnStrikeClicked},
        {Notification{CStrikeColumnWnd::MARKER_DBLCLK, ID_STRIKES}, &Pane::OnMarkerDoubleClicked},
        {ControlEvent{CQuoteStripWnd::NAME_CLICKED, ID_SPOT_QUOTE, ID_RELATED_QUOTE}, &Pane::OnNameClicked},
        {ControlEvent{CQuoteStripWnd::NAME_DBLCLK, ID_SPOT_QUOTE, ID_RELATED_QUOTE}, &Pane::OnNameDoubleClicked},
        {ControlEvent{CBN_SELENDOK, ID_LIST}, &Pane::OnListSelect},
        {ControlEvent{CBN_SELENDOK, ID_SIDE}, &Pane::OnSideSelect},
        {ControlEvent{CBN_SELENDOK, ID_PRODUCT}, &Pane::OnProductSelect},
        {ControlEvent{CBN_SELENDOK, ID_FUTURES}, &Pane::OnArbContractSelect},
        {ControlEvent{CBN_SELENDOK, ID_GAP}, &Pane::OnStrikeGapSelect},
        {ControlEvent{CBN_CLOSEUP, ID_LIST, ID_FUTURES}, &Pane::OnListClosed},
        {Command{ID_OF_CALLS, ID_BEAR}, &Pane::OnSpreadKind},
        {Command{ID_CALLS_RIGHT, ID_PUTS_LEFT}, &Pane::OnShiftArrow},
        {Command{ID_CYCLE}, &Pane::OnToggleRotation},

        {WM_CONTEXTMENU, &Pane::OnContextMenu},
        {Command{ID_BY_MONTH, ID_BY_STRIKE}, &Pane::OnRowKind},
        {Command{ID_SHOW_BOTH, ID_SHOW_SPREADS}, &Pane::OnShowType},
        {Command{ID_FIT_COLUMNS}, &Pane::OnFitColumns},
        {Command{ID_TO_SPREADSHEET}, &Pane::OnToSpreadsheet},
        {Command{ID_OPTION_SETTINGS}, &Pane::OnOptionSettings},
        {Command{ID_ADD_MENU_SYMBOL}, &Pane::OnAddToList},
        {Command{PaneCommand::AddToList}, &Pane::OnAddToList},
        {Command{PaneCommand::SetAlert}, &Pane::OnSetAlert},
        {UpdateCommand{ID_BY_MONTH, ID_FIT_COLUMNS}, &Pane::OnUpdateCommand},
        {UpdateCommand{ID_TO_SPREADSHEET}, &Pane::OnUpdateCommand},
        {UpdateCommand{PaneCommand::AddToList}, &Pane::OnUpdateCommand},
        {UpdateCommand{PaneCommand::SetAlert}, &Pane::OnUpdateCommand},
    }};

// C++ destroys the members before it runs the base class's destructor, so closing the window there
// would come too late.
COptionPaneWnd::~COptionPaneWnd()
{
    DestroyWindow();  // the grids ask this object for cells until they are destroyed
}

void COptionPaneWnd::InitialUpdate()
{
    // A second call keeps the children that exist. They must be there before ApplyLook and
    // ReloadSeries, which work on them.
    if (!m_gridCall.m_hWnd)
        CreateChildren();
    CPaneWnd::InitialUpdate();
    ApplyLook();
    ReloadSeries();
    // The stored scroll column is applied after ReloadSeries, because the columns are set up on
    // that path. A negative stored value counts as 0.
    for (COptGrid* grid : {&m_gridCall, &m_gridPut})
        grid->SetFirstScrollColumn(std::max(Settings().m_firstCol, 0));
    FitColumns();
}

void COptionPaneWnd::ApplyModeData(CModeData* edited)
{
    // This must be a copy and not a reference: the base class puts the edited settings in place,
    // and the comparisons below need the old values.
    const COptionModeData before = Settings();
    CPaneWnd::ApplyModeData(edited);
    if (!IsReady())
        return;
    COptionModeData& settings = Settings();
    // Stored widths and the first scrolled column belong to one set of columns in one font and
    // orientation. After a change of these they would be applied to the wrong columns, so the call
    // and put widths are dropped and scrolling starts at column 0.
    if (settings.m_titleID != before.m_titleID || settings.IsTransposed() != before.IsTransposed()
        || settings.m_font != before.m_font) {
        settings.m_callGridColWidth = settings.m_putGridColWidth = {};
        for (COptGrid* grid : GetGrids())
            grid->SetFirstScrollColumn(settings.m_firstCol = 0);
    }
    if (settings.GetListKind() != before.GetListKind())
        settings.ResetSort();
    ApplyLook();
    // Another product needs the full path through ShowProduct, which forgets the month, the scroll
    // position and the sorting. For the same product it is enough to apply the list selection
    // again, without reopening the product.
    if (!EqualsNoCase(settings.m_symbolID, m_table.GetProduct()))
        return ShowProduct();
    ApplyListSelection();
}

void COptionPaneWnd::OnFontChanged()
{
    // Widths that suited the old font may cut off text in the new one, so automatic fitting is
    // switched on before the rows are laid out again.
    Settings().m_fitColumnWidth = true;
    ApplyLook();
    ShowRows();
}

void COptionPaneWnd::OnColorSetChanged()
{
    if (!IsReady())
        return;
    ApplyLook();
    ShowOwnQuotes();
    RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ALLCHILDREN);
}

BOOL COptionPaneWnd::GetSymbol(CString& id) const
{
    // The chosen contract counts while it is in the table's current chain. After a change of
    // product or the end of a month, m_chosen may name a contract that is no longer there, and the
    // base class answers instead.
    if (!HasContract(m_table.GetChain().GetPairs(), m_chosen))
        return CPaneWnd::GetSymbol(id);
    id = m_chosen;
    return TRUE;
}

void COptionPaneWnd::GetDefaultTitle(CString& title, BOOL longForm) const
{
    CPaneWnd::GetDefaultTitle(title, longForm);
    const COptionCatalog catalog;
    // A product that is unknown to the catalog, or hidden in it, leaves the base class's title as
    // it is.
    if (const OptionProduct* product = catalog.FindOptionProductInfo(Settings().m_symbolID);
        product && !product->isHidden)
        title = product->name + " " + title;
}

// Commands from the context menus in the lower panels are handled by this pane, because only it belongs to the page.
BOOL COptionPaneWnd::PreTranslateMessage(MSG* message)
{
    // The click is seen here before the child window gets it, so m_menuSymbol is already set when
    // a menu command such as OnAddToList arrives. IsChild is false for the panel's own window, so
    // a click counts when it hits a window inside the panel.
    for (const CContractQuotePaneWnd* pane : {&m_callQuote, &m_putQuote}) {
        const bool isClick = message->message == WM_LBUTTONDOWN || message->message == WM_RBUTTONDOWN;
        if (isClick && pane->m_hWnd && pane->IsChild(FromHandle(message->hwnd)))
            pane->GetSymbol(m_menuSymbol);
    }
    return CPaneWnd::PreTranslateMessage(message);
}

BOOL COptionPaneWnd::OnSymbolSync(cstr symbol)
{
    // The chosen contract is dropped first, even if the new symbol is then refused or is the same
    // as before.
    m_chosen.clear();
    const CString before = Settings().m_symbolID;
    // Just the part before the bar is used: "ABC|5" selects ABC.
    if (!Settings().SetSymbol(GetSubstringBefore(symbol, "|")))
        return FALSE;
    if (Settings().m_symbolID == before)
        return TRUE;
    // While the pane is hidden, the new symbol stays in the settings. SetInView later finds that
    // it differs from the table's product and calls ShowProduct then.
    if (IsReady() && m_isInView)
        ShowProduct();
    SetPageModified(Modified::View);
    return TRUE;
}

int COptionPaneWnd::GetTotalRows() const
{
    // A spread joins a row with the one that lies the strike gap further down, so the last rows
    // start no spread. With 20 strikes and a gap of 3 there are 17 spreads; with 2 strikes and the
    // same gap the result is 0 instead of -1.
    if (Settings().ShowsSpreads())
        return std::max(m_table.GetRowCount() - Settings().GetStrikeGap(), 0);
    // In the transposed table each field is a row and the contracts are columns. Without contracts
    // there are no rows either, although m_fields may be filled.
    return Settings().IsTransposed() && m_table.GetRowCount() > 0 ? static_cast<int>(m_fields.size())
                                                                  : m_table.GetRowCount();
}

CString COptionPaneWnd::GetItemKey(const COptGrid& grid, int item) const
{
    // In the transposed table an item stands for a field and not for a contract, so the product
    // serves as its key. The same holds for items below the last row.
    const bool hasOwnContract = !Settings().IsTransposed() && item < GetTotalRows();
    return hasOwnContract ? m_table.GetRow(item).GetSymbol(GetSide(grid)) : m_table.GetProduct();
}

QuoteCell COptionPaneWnd::MakeGridCell(const COptGrid& grid, int item, int column) const
{
    // The spread grid is dealt with first, because GetMeaning can describe the cells of the call
    // and put grids but not a cell with two legs.
    if (&grid == &m_gridSpread)
        return GetSpread(item).MakeCell(column, GetColorSet());
    const auto [row, side, field] = GetMeaning(grid, item, column);
    return MakeOptionCell(m_table, row, side, field, GetColorSet());
}

bool COptionPaneWnd::IsInTheMoney(const COptGrid& grid, int item) const
{
    return &grid != &m_gridSpread && !Settings().IsTransposed() && m_table.IsInTheMoney(item, GetSide(grid));
}

void COptionPaneWnd::OnSize()
{
    // A minimised window has an empty client area. Laying it out would leave room for no rows and
    // spoil the scroll position.
    if (!IsReady() || GetClientRect().IsRectEmpty())
        return;
    // The title rectangle is empty until the first layout, so the first size message keeps the
    // stored separator. Later changes of size discard it.
    if (!m_layout.title.IsRectEmpty())
        Settings().m_separator = {};
    if (m_centring == Centring::Done)
        m_centring = Centring::Wanted;
    RecalcLayout();
}

// Turns to the next page, unless a dialog or a menu is open or the mouse is over the table.
void COptionPaneWnd::OnTimer(UINT_PTR id)
{
    // Captured mouse input also holds the page, so that the rows do not move during a drag. TurnTo
    // stores the new place, and a later layout therefore stays on the page that rotation has
    // reached.
    if (id == PAGE_TIMER && IsWindowVisible() && !GetInnermostModal() && !GetCapture()
        && !GetWindowRect().PtInRect(GetCursorPos()))
        TurnTo(NextPageTopRow(m_topRow, GetTotalRows(), m_layout.visibleRows));
}

HBRUSH COptionPaneWnd::OnCtlColor(CDC* dc, CWnd* control, UINT /*kind*/)
{
    if (!dynamic_cast<CButton*>(control))
        return nullptr;
    dc->SetTextColor(GetColorSet().GetColor(Color::Text));
    return &m_ground;
}

void COptionPaneWnd::OnQuoteEvent(int event, const NyDNotify* notice)
{
    if (!IsReady() || !notice)
        return;
    // The lower contract window gets the event before the checks below, which may return early for
    // events that do not concern the table.
    m_contracts.OnQuoteEvent(event, notice);
    if (m_table.IsListingChange(event, *notice)) {
        // The flag is set before the reload because a hidden pane has to remember the change.
        // ReloadSeries sets it anew, and leaves it true if an open list makes it wait.
        m_isStale = true;
        if (m_isInView)
            ReloadSeries();
        return;
    }
    // The detail is read as a NumberDetail after the kind of event has been checked, since other
    // events carry other data. New parameters affect the calculated values of all contracts, so
    // redrawing a single row would not be enough.
    if (event == NyDEvent::InfoDataChange && std::ranges::count(MODEL_TABLES, notice->As<NumberDetail>().number) > 0) {
        m_contracts.Invalidate();
        return RedrawAllRows();
    }
    if (event == NyDEvent::SystemStatus && m_isInView) {
        m_table.Refresh();  // the connection is back, so read what has changed since
        m_contracts.ReloadSymbols();
        RedrawAllRows();
        return ShowOwnQuotes();
    }
    const COptionTable::Change change = m_table.OnDataNotify(event, notice);
    if (change.row == COptionTable::NONE && !change.isOwnSymbol)
        return;
    // The event may have moved the price of the cell under the mouse, so it is calculated again.
    m_pointedPrice.Show(GetOwnPrice(m_pointed));

    // m_isPreMarket still holds the state that was last shown. ShowOwnQuotes updates it below, so
    // the full redraw happens once per switch and single rows are redrawn again afterwards.
    const bool hasSessionChanged = m_table.IsPreMarketMonth() != m_isPreMarket;
    if (!change.isOwnSymbol && !hasSessionChanged)
        return RedrawRow(change.row);
    // A change of the underlying can move the row at the money and the values calculated from it,
    // so all rows are drawn. It may also bring the first price, for which CentreAtTheMoney has
    // been waiting.
    RedrawAllRows();
    ShowOwnQuotes();
    CentreAtTheMoney();
}

void COptionPaneWnd::OnLoginEvent(int kind, const VELS_NOTIFY* notice)
{
    if (!IsReady() || !notice)
        return;
    // This comes before the check for visibility, so that a hidden pane also reloads its contracts
    // when it is shown again.
    if (kind == VelsNotify::RightsChanged)
        m_isStale = true;
    if (!m_isInView)
        return;
    // This also makes up for a reload that ReloadSeries put off because a list was open, whatever
    // kind of notice arrives.
    if (m_isStale) {
        ReloadSeries();
    } else if (kind == VelsNotify::Call) {
        for (COptGrid* grid : GetGrids())
            // Draws all rows anew, because the parameters for their colours and lines may have changed.
            grid->ReloadItems();
    }
}

void COptionPaneWnd::OnRefreshRequest()
{
    if (!IsReady())
        return;
    m_table.Refresh();
    m_contracts.ReloadSymbols();
    for (CContractQuotePaneWnd* pane : {&m_callQuote, &m_putQuote}) {
        if (pane->IsVisibleTab())
            pane->SendMessage(WM_REFRESH_PANE);
    }
    // The rows are loaded again without reopening the product, so the chosen month or strike and
    // the place in the table are kept.
    ShowRows();
}

// Reads the product's contracts anew. An open list of months or products must not change under the user's hand, so the
// pane waits until that has closed.
void COptionPaneWnd::ReloadSeries()
{
    m_isStale = m_cbList.GetDroppedState() || m_cbProduct.GetDroppedState() || m_cbArbContract.GetDroppedState();
    if (m_isStale)
        return;
    // The order matters: the settings must name their product before the table opens it, and the
    // lists are filled from the opened product. FillProductCombos may also set the related symbol,
    // which has to be known before the rows are shown.
    Settings().LoadProductChoice();
    m_table.OpenProduct(Settings().m_symbolID);
    FillProductCombos();
    ApplyListSelection();
    RefreshFrameTabs();
}

void COptionPaneWnd::ApplyListSelection()
{
    COptionModeData& settings = Settings();
    const OptionListKind kind = settings.GetListKind();
    settings.LoadItemChoice(m_table);
    // The place and the wish to centre must be set before ShowRows, because its layout step
    // scrolls to m_chosenTopRow and then calls CentreAtTheMoney.
    m_chosenTopRow = settings.GetScrollPosition();
    m_centring = Centring::Wanted;
    ShowRows();

    std::vector<CChoiceBox::Item> choices;
    for (cstr item : m_table.GetItems(kind))
        choices.push_back({item, item});
    m_cbList.SetItems(std::move(choices), settings.GetActiveItemText());
    m_tips.UpdateTipText(LoadString(kind == OptionListKind::Months ? IDS_CHOOSE_MONTH : IDS_CHOOSE_STRIKE), &m_cbList);
}

void COptionPaneWnd::ShowRows()
{
    const COptionModeData& settings = Settings();
    // Loading and sorting come first, because the steps below read the finished rows: headings are
    // made from the table, and ShowLowerContracts looks up row numbers that sorting would change.
    m_table.LoadTable(settings.GetListKind(), settings.GetActiveItemText(), settings.AreStrikesAscending());
    if (const std::optional<OptionSortKey> key = settings.GetSortKey())
        m_table.SortRows(*key);
    // The put side is asked because the arbitrage columns stand among the puts. GetMeaning uses
    // this one list for both sides.
    m_fields = settings.GetFields(OptionSide::Put);
    SetupGridColumns();
    ShowLowerContracts();
    RecalcLayout();
}

void COptionPaneWnd::RecalcLayout()
{
    // The layout decides how many rows are visible. ScrollTo, centring and rotation all depend on
    // that number, so they follow it.
    m_layout = LayOutOptionPane(GetMeasures());
    PlaceChildren();
    ScrollTo(m_chosenTopRow);
    CentreAtTheMoney();
    ShowOwnQuotes();
    LayoutTitle();
    StartRotation();
    Invalidate();
}

void COptionPaneWnd::ScrollTo(int topRow)
{
    const COptionModeData& settings = Settings();
    // After scrolling, the remembered cell would stand for another contract.
    m_pointed = {};
    // With 30 rows and room for 12, the top row lies between 0 and 18. With 10 rows the difference
    // is -2, and the inner maximum keeps the upper limit of the clamp from falling below the lower
    // one.
    m_topRow = std::clamp(topRow, 0, std::max(GetTotalRows() - m_layout.visibleRows, 0));

    // The second leg of the last visible spread lies below the visible rows and needs quotes too.
    // With top row 5, 10 visible rows and a gap of 2, the end is 17: the last spread, 14, uses
    // rows 14 and 16.
    const int endRow = m_topRow + m_layout.visibleRows + (settings.ShowsSpreads() ? settings.GetStrikeGap() : 0);
    const bool withPuts = settings.m_showType != OptionDisplay::Calls;
    // A transposed table has its contracts side by side, so vertical scrolling does not limit them
    // and the whole range is subscribed.
    if (!m_isInView)
        m_table.Unsubscribe();
    else if (settings.IsTransposed())
        m_table.SubscribeVisible(0, m_table.GetRowCount(), withPuts);
    else
        m_table.SubscribeVisible(m_topRow, endRow, withPuts);

    for (COptGrid* grid : GetGrids()) {
        grid->SetTopItem(m_topRow);
        grid->ReloadItems();
    }
    // nMax is the number of the last row. Windows limits the position to nMax - nPage + 1, which
    // for 30 rows and 12 visible ones is 29 - 12 + 1 = 18, the same limit as above.
    const SCROLLINFO info{.nMax = GetTotalRows() - 1, .nPage = m_layout.visibleRows, .nPos = m_topRow};
    m_scrollBar.SetScrollInfo(&info);
    ShowStrikeColumn();
    FitColumns();
}

void COptionPaneWnd::TurnTo(int topRow)
{
    ScrollTo(topRow);
    // m_topRow is stored and not the argument, because ScrollTo may have limited it.
    m_chosenTopRow = m_topRow;
    // An empty table would limit the position to 0 and overwrite the saved place, so nothing is
    // saved then.
    if (GetTotalRows() > 0)
        Settings().SaveScrollPosition(m_topRow);
}

void COptionPaneWnd::ShowProduct()
{
    // The item, the scroll position and the sorting belong to the product shown before. With them
    // cleared, the reload chooses afresh.
    Settings().m_activeItem.clear();
    Settings().m_scrollPosInfo.clear();
    Settings().ResetSort();
    ReloadSeries();
}

// Fills the two lists in the title: the products of the same group, and the futures for this product's arbitrage.
void COptionPaneWnd::FillProductCombos()
{
    std::vector<CChoiceBox::Item> products, futures;
    for (const OptionProduct& product : GetProductsOfGroupOf(m_table.GetProduct()))
        products.push_back({product.symbol, product.name});
    m_cbProduct.SetItems(std::move(products), m_table.GetProduct());

    for (cstr id : GetArbitrageContracts(m_table.GetProduct())) {
        CString name = GetSymbolDisplayText(id);
        name.Replace(LoadString(IDS_NEAR_MONTH), "");
        futures.push_back({id, name});
    }
    // The related symbol must be set before the list is moved away below, and before
    // GetRelatedSymbol is asked for the entry to select.
    if (!futures.empty() && Settings().ShowsArbitrage())
        m_table.SetRelatedSymbol(futures.front().id);
    m_cbArbContract.SetItems(std::move(futures), m_table.GetRelatedSymbol());
}

void COptionPaneWnd::SetupGridColumns()
{
    const std::optional<OptionSortKey> sort = Settings().GetSortKey();
    const auto order = sort && sort->isAscending ? COptGrid::SortOrder::Ascending : COptGrid::SortOrder::Descending;
    for (COptGrid* grid : {&m_gridCall, &m_gridPut}) {
        GridHeadings headings = MakeOptionHeadings(Settings(), m_table, GetSide(*grid));
        grid->SetColumns(std::move(headings.columns));
        grid->SetSortMark(headings.sortColumn, order);
    }
    m_gridSpread.SetColumns(MakeSpreadHeadings(Settings()));
}

void COptionPaneWnd::ShowLowerContracts()
{
    COptionModeData& settings = Settings();
    // A hidden pane passes empty symbols, which takes the contracts out of the lower panels.
    // SetInView calls this function again when the pane is shown.
    const CString call = m_isInView ? settings.LoadContractChoice(m_table, OptionSide::Call) : CString();
    const CString put = m_isInView ? settings.LoadContractChoice(m_table, OptionSide::Put) : CString();
    m_callQuote.ShowContract(call);
    m_putQuote.ShowContract(put);
    m_contracts.SetContracts(call, put);
    // The cursor marks a contract's row. In the transposed table rows are fields, so there is no
    // row to mark.
    m_gridCall.SetCursorItem(settings.IsTransposed() ? COptionTable::NONE : m_table.FindRow(call));
    m_gridPut.SetCursorItem(settings.IsTransposed() ? COptionTable::NONE : m_table.FindRow(put));
}

// Scrolls the row at the money to the middle, once. Automatic page turning continues from there.
void COptionPaneWnd::CentreAtTheMoney()
{
    const int row = m_table.GetAtTheMoneyRow();
    // Without a row at the money the wish stays open, and a later quote event or layout tries
    // again.
    if (m_centring != Centring::Wanted || row == COptionTable::NONE)
        return;
    m_centring = Centring::Done;
    if (const int top = CentredTopRow(row, GetTotalRows(), m_layout.visibleRows); top != m_topRow)
        TurnTo(top);
}

void COptionPaneWnd::StartRotation()
{
    // The button shows whether pages really turn, not just what the setting says: it is off while
    // all rows fit or the pane is hidden.
    const bool turns = Settings().m_cycleMode && m_isInView && GetTotalRows() > m_layout.visibleRows;
    m_btnCycle.SetCheck(turns);
    // The setting is in seconds and the timer takes milliseconds, so 5 becomes 5000. Setting a
    // running timer again restarts its interval, so a page stays for the full time after a new
    // layout.
    if (turns)
        SetTimer(PAGE_TIMER, Settings().m_cycleSec * 1000);
    else
        KillTimer(PAGE_TIMER);
}

// Ends the table's subscriptions when it is hidden. When it is shown again, its settings may name another product.
void COptionPaneWnd::SetInView(bool isInView)
{
    // Both SetTabActive and OnViewVisible lead here, so a repeated state is ignored. Until the
    // window is ready, m_isInView keeps its value.
    if (!IsReady() || std::exchange(m_isInView, isInView) == isInView)
        return;
    if (!isInView) {
        // m_isInView is already false here, so the two calls below empty the lower panels and stop
        // the timer.
        m_table.Unsubscribe();
        ShowLowerContracts();
        StartRotation();
    } else if (!EqualsNoCase(Settings().m_symbolID, m_table.GetProduct())) {
        ShowProduct();
    } else if (m_isStale) {
        m_table.OpenProduct({});  // forgets a month that has ended while nobody was looking at it
        ReloadSeries();
    } else {
        // Nothing has changed in the listing, so the contracts go back into the panels, and the
        // scrolling step of the layout subscribes to the visible rows again.
        ShowLowerContracts();
        RecalcLayout();
    }
}

// Redraws the row on both sides, because the arbitrage columns among the puts also depend on the call. A row is a leg
// of two spreads, so both are redrawn.
void COptionPaneWnd::RedrawRow(int row)
{
    // A contract is a column in the transposed table, so its change touches all rows.
    if (Settings().IsTransposed())
        return RedrawAllRows();
    for (COptGrid* grid : GetGrids())
        grid->RedrawRow(row);
    // The loop has redrawn the spread that starts at this row; this one ends at it. With a gap of
    // 2, row 7 is the first leg of spread 7 and the second leg of spread 5.
    m_gridSpread.RedrawRow(row - Settings().GetStrikeGap());
}

void COptionPaneWnd::RedrawAllRows()
{
    for (COptGrid* grid : GetGrids())
        grid->RedrawAllRows();
}

void COptionPaneWnd::ShowOwnQuotes()
{
    const COptionModeData& settings = Settings();
    const CStockKey* related = settings.ShowsArbitrage() ? m_table.GetFuturesKey(0) : m_table.GetRelated();
    bool needsLayout = m_spotQuote.ShowQuote(m_table.GetSpot(), settings.m_font);
    // The results are joined with |= because || would skip the remaining calls once one of them
    // asks for a new layout.
    needsLayout |= m_relatedQuote.ShowQuote(settings.ShowsSpreads() ? nullptr : related, settings.m_font);
    needsLayout |= std::exchange(m_isPreMarket, m_table.IsPreMarketMonth()) != m_table.IsPreMarketMonth();
    if (needsLayout)
        LayoutTitle();
    // The days are remembered, so the strike area is repainted when the number changes and not at
    // each quote.
    if (const int days = GetShownDaysToExpiry(); std::exchange(m_daysLeft, days) != days)
        InvalidateRect(m_layout.strikes);
    ShowStrikeColumn();
}

int COptionPaneWnd::GetShownDaysToExpiry() const
{
    const CStockKey* spot = m_table.GetSpot();
    // The server's date comes first. Without a frame manager the underlying's trading date is
    // used, and without an underlying the date is 0.
    const int today = GetFrameMgr() ? GetFrameMgr()->GetServerTime().GetDate() : (spot ? spot->GetTradingDate() : 0);
    return GetDaysToExpiry(today, m_table.GetLastTradingDate());
}

COptionPaneWnd::CellMeaning COptionPaneWnd::GetMeaning(const COptGrid& grid, int item, int column) const
{
    // Transposing swaps the two indexes: item 3 in column 5 then means table row 5 and the field
    // at index 3. A field index outside m_fields gives the row NONE, which stands for no contract.
    const auto [row, index] = Settings().IsTransposed() ? std::pair(column, item) : std::pair(item, column);
    if (index < 0 || index >= std::ssize(m_fields))
        return {COptionTable::NONE, GetSide(grid), 0};
    return {row, GetSide(grid), m_fields[index]};
}

SpreadQuoteRow COptionPaneWnd::GetSpread(int item) const
{
    // GetTotalRows is shorter by the gap, so the second leg stays inside the table: of 20 rows
    // with a gap of 3, the last spread is 16 and its second leg is row 19.
    return {m_table, Settings().m_spreadQuoteType, item, item + Settings().GetStrikeGap()};
}

std::vector<int>& COptionPaneWnd::GetStoredWidths(const COptGrid& grid) const
{
    // The result refers to the settings themselves, so a caller that changes the widths changes
    // what is stored.
    if (&grid == &m_gridSpread)
        return Settings().m_spreadQuoteGridColWidth;
    return &grid == &m_gridCall ? Settings().m_callGridColWidth : Settings().m_putGridColWidth;
}
