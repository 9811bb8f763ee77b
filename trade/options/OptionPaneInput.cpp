// COptionPaneWnd: reactions to the mouse, the keyboard and its controls. Opening an order form or a link may destroy
// this window.
#include "trade/options/OptionPaneWnd.h"

#include "app/OrderEntryInterface.h"
#include "app/PageFunctions.h"
#include "modules/common/Messages.h"
#include "modules/trade/logic/PriceGrid.h"
#include "trade/options/OptionOrders.h"

namespace {

constexpr UINT IDS_ARBITRAGE_NOTICE = 51186;  // 套利價差依目前報價試算，未計手續費與交易稅，且各筆委託不保證同時成交。

// Shows the notice once in a run of the program.
void ShowArbitrageNotice(CWnd* owner)
{
    static bool wasShown = false;
    if (!std::exchange(wasShown, true))
        ShowMessageBoxById(owner, IDS_ARBITRAGE_NOTICE, MB_ICONINFORMATION);
}

bool PassSpreadCell(IOrderEntry& entry, const SpreadQuoteRow& spread, Points price, OrderClick click)
{
    if (!price || !entry.PassQuoteToOrder(spread.GetLower(), Field::Last, OrderClick::Hover))
        return false;
    if (click == OrderClick::Hover)
        return true;
    const COrder order = BuildSpreadOrder(spread.kind, *spread.GetLower(), *spread.GetUpper(), *price);
    return entry.OpenOrderEntry(OrderCommand::Prepared, &order, IOrderEntry::bySettings, IOrderEntry::bySettings,
                                click);
}

bool PassArbitrageCell(IOrderEntry& entry, const COptionTable& table, int row, int field, OrderClick click)
{
    const Points value = table.GetComputedValue(row, OptionSide::Put, field);
    if (!value)
        return false;
    CStockKey* put = table.GetRecord(row, OptionSide::Put);
    const std::vector<COrder> orders =
        BuildArbitrageOrders(field, *table.GetRecord(row, OptionSide::Call), *put, *table.GetFuturesKey(row));
    return !orders.empty() && entry.PassOrdersToMultiEntry(put, field, click, FormatPoints(value, 1), orders);
}

// Passes the theoretical price that the table has calculated to the order form. The price in the contract's record
// comes from the quote service, and may differ by points.
bool PassTheoreticalPrice(IOrderEntry& entry, CStockKey& contract, Points value, OrderClick click)
{
    return value && entry.PassPriceToOrder(&contract, NearestOnGrid(contract, *value), OrderCommand::KeepSide, click);
}

bool IsCombination(int field)
{
    return field == OptionField::LongArbitrage || field == OptionField::ShortArbitrage;
}

}  // namespace

bool COptionPaneWnd::PassCellToOrder(const COptGrid& grid, int item, int column, OrderClick click)
{
    IOrderEntry* entry = GetOrderEntry(this);
    if (!entry || item < 0 || column < 0)
        return false;
    const PricedCell pointed{&grid, item, column};
    const bool isSame = std::exchange(m_pointed, pointed) == pointed;
    m_pointedPrice.Show(GetOwnPrice(pointed));
    if (!isSame)
        m_pointedPrice.ForgetFormer();
    const Points aimed = m_pointedPrice.GetAimed();
    if (&grid == &m_gridSpread)
        return PassSpreadCell(*entry, GetSpread(item), aimed, click);
    const auto [row, side, field] = GetMeaning(grid, item, column);
    if (IsArbitrageField(field))
        return side == OptionSide::Put && IsCombination(field) && PassArbitrageCell(*entry, m_table, row, field, click);
    CStockKey* contract = m_table.GetRecord(row, side);
    if (contract && field == Field::TheoreticalPrice)
        return PassTheoreticalPrice(*entry, *contract, aimed, click);
    return contract && entry->PassQuoteToOrder(contract, field, click);
}

Points COptionPaneWnd::GetOwnPrice(const PricedCell& cell) const
{
    if (!cell.grid)
        return std::nullopt;
    if (cell.grid == &m_gridSpread)
        return cell.column == SpreadColumn::OpeningPrice ? GetSpread(cell.item).GetFigures().openingPrice
                                                         : std::nullopt;
    const auto [row, side, field] = GetMeaning(*cell.grid, cell.item, cell.column);
    return field == Field::TheoreticalPrice ? m_table.GetComputedValue(row, side, field) : std::nullopt;
}

void COptionPaneWnd::OnKeyDown(UINT key)
{
    if (!IsReady())
        return;
    switch (key) {
    case VK_SCROLL: return OnToggleRotation();
    case VK_LEFT: return OnShiftArrow(ID_CALLS_LEFT);
    case VK_RIGHT: return OnShiftArrow(ID_CALLS_RIGHT);
    case VK_UP: return OnVScroll(SB_LINEUP, 0);
    case VK_DOWN: return OnVScroll(SB_LINEDOWN, 0);
    case VK_PRIOR: return OnVScroll(SB_PAGEUP, 0);
    case VK_NEXT: return OnVScroll(SB_PAGEDOWN, 0);
    default: Default();
    }
}

// Each notch of the wheel turns a page.
BOOL COptionPaneWnd::OnMouseWheel(UINT /*flags*/, short delta)
{
    if (!IsReady())
        return FALSE;
    ScrollByUser(m_topRow - delta / WHEEL_DELTA * m_layout.visibleRows);
    return TRUE;
}

void COptionPaneWnd::OnVScroll(UINT code, UINT position)
{
    switch (code) {
    case SB_LINEUP: return ScrollByUser(m_topRow - 1);
    case SB_LINEDOWN: return ScrollByUser(m_topRow + 1);
    case SB_PAGEUP: return ScrollByUser(m_topRow - m_layout.visibleRows);
    case SB_PAGEDOWN: return ScrollByUser(m_topRow + m_layout.visibleRows);
    case SB_THUMBTRACK:
    case SB_THUMBPOSITION: return ScrollByUser(static_cast<int>(position));
    }
}

BOOL COptionPaneWnd::OnSetCursor(CWnd* under, UINT hitTest, UINT message)
{
    CPoint point = GetCursorPos();
    ScreenToClient(&point);
    if (!m_layout.separator.PtInRect(point))
        return CPaneWnd::OnSetCursor(under, hitTest, message);
    SetCursor(LoadCursor(IDC_SIZENS));
    return TRUE;
}

void COptionPaneWnd::OnLButtonDown(UINT /*flags*/, CPoint point)
{
    SetFocus();
    if (m_layout.separator.PtInRect(point))
        SetCapture([this, before = Settings().m_separator] {
            Settings().m_separator = before;
            RecalcLayout();
        });
}

void COptionPaneWnd::OnMouseMove(UINT /*flags*/, CPoint point)
{
    if (!HasCapture() || m_layout.separator.PtInRect(point))
        return;
    const int top = point.y - OptionLayout::SEPARATOR_HEIGHT / 2;
    Settings().m_separator = {m_layout.title.left, top, m_layout.title.right, top + OptionLayout::SEPARATOR_HEIGHT};
    RecalcLayout();
    Settings().m_separator = m_layout.separator;
}

void COptionPaneWnd::OnLButtonUp()
{
    if (HasCapture())
        ReleaseCapture();
}

void COptionPaneWnd::OnHeaderClick(UINT gridId, GridNotify* notice)
{
    const auto [row, side, field] = GetMeaning(GetGrid(gridId), 0, notice->column);
    SetFocus();
    if (Settings().IsTransposed())
        return SelectContracts(m_table.GetRow(row), side);
    Settings().StepSortState(side, field);
    m_chosenTopRow = 0;
    m_centring = Settings().GetSortKey() ? Centring::Off : Centring::Wanted;
    ShowRows();
    SetPageModified(Modified::View);
}

void COptionPaneWnd::OnColumnSized(GridNotify* notice)
{
    const bool wereFitted = std::exchange(Settings().m_fitColumnWidth, false);
    for (const COptGrid* grid : {&m_gridCall, &m_gridPut}) {
        std::vector<int>& widths = GetStoredWidths(*grid);
        if (wereFitted)
            widths.clear();
        // Only the puts have the arbitrage columns, and a hidden side has no columns.
        if (notice->column >= grid->GetColumnCount())
            continue;
        widths.resize(grid->GetColumnCount());
        widths[notice->column] = std::max(notice->value, CGrid::MIN_COLUMN_WIDTH);
    }
    FitColumns();
    SetPageModified(Modified::Settings);
}

// Selects the contract, and passes it to the order form if one click is enough for that. Restarts the timer that turns
// pages: a page turned between the two clicks of a double click would order another contract.
void COptionPaneWnd::OnCellClicked(UINT gridId, GridNotify* notice)
{
    SetFocus();
    StartRotation();
    const COptGrid& grid = GetGrid(gridId);
    const int item = m_topRow + notice->row, column = notice->column;
    if (notice->row < 0 || column < 0 || item >= GetTotalRows())
        return;
    const bool isSpread = &grid == &m_gridSpread;
    const auto [row, side, field] = GetMeaning(grid, item, column);
    const HWND self = m_hWnd;
    if (!isSpread)
        SelectContracts(m_table.GetRow(row), side);
    // A single click on a combination only selects it. Each click would add its orders as rows elsewhere, so a double
    // click would add them twice.
    if (IsWindow(self) && (isSpread || !IsCombination(field)))
        PassCellToOrder(grid, item, column, OrderClick::Single);
}

// Passes the contract to the order form. The first click of the double click has already selected it.
void COptionPaneWnd::OnCellDoubleClicked(UINT gridId, GridNotify* notice)
{
    const COptGrid& grid = GetGrid(gridId);
    const int item = m_topRow + notice->row;
    const bool isCombination = &grid == &m_gridSpread || IsCombination(GetMeaning(grid, item, notice->column).field);
    const HWND self = m_hWnd;
    if (item < GetTotalRows() && PassCellToOrder(grid, item, notice->column, OrderClick::Double) && IsWindow(self)
        && isCombination)
        ShowArbitrageNotice(this);
}

// Shows the contracts of the clicked strike below the table. A click on a marker also chooses its contract, and so does
// any click while only calls or only puts are shown.
void COptionPaneWnd::OnStrikeClicked(CStrikeColumnWnd::Notice* notice)
{
    std::optional<OptionSide> side = notice->spot.marker;
    if (Settings().m_showType != OptionDisplay::Both)
        side = Settings().Shows(OptionSide::Call) ? OptionSide::Call : OptionSide::Put;
    SelectContracts(m_table.GetRow(m_topRow + notice->spot.row), side);
}

void COptionPaneWnd::OnMarkerDoubleClicked(CStrikeColumnWnd::Notice* notice)
{
    OpenLink(PageFunction::Trend, m_table.GetRow(m_topRow + notice->spot.row).GetSymbol(*notice->spot.marker));
}

void COptionPaneWnd::OnNameClicked(UINT stripId)
{
    m_chosen.clear();
    SetPageSymbol(GetStrip(stripId).GetSymbol(), FALSE, TRUE);
}

void COptionPaneWnd::OnNameDoubleClicked(UINT stripId)
{
    OpenLink(PageFunction::Trend, GetStrip(stripId).GetSymbol());
}

void COptionPaneWnd::OnListSelect()
{
    const CString item = m_cbList.GetWindowText();
    SetFocus();
    if (item.empty() || item == Settings().GetActiveItemText())
        return;
    Settings().SetActiveItem(item);
    Settings().ResetSort();
    ApplyListSelection();
    SetPageModified(Modified::Settings);
}

void COptionPaneWnd::OnListClosed()
{
    if (m_isStale && m_isInView)
        ReloadSeries();
}

void COptionPaneWnd::OnSideSelect()
{
    SetFocus();
    ChangeSettings([&](COptionModeData& settings) {
        settings.m_showType = m_cbSide.GetCurSel() == 0 ? OptionDisplay::Calls : OptionDisplay::Puts;
    });
}

void COptionPaneWnd::OnProductSelect()
{
    const CString product = m_cbProduct.GetChosenId();
    SetFocus();
    if (!product.empty() && OnSymbolSync(product))
        RefreshActiveFrame();
}

void COptionPaneWnd::OnArbContractSelect()
{
    SetFocus();
    if (const CString futures = m_cbArbContract.GetChosenId(); !futures.empty()) {
        m_table.SetRelatedSymbol(futures);
        RecalcLayout();
    }
}

void COptionPaneWnd::OnStrikeGapSelect()
{
    SetFocus();
    Settings().m_priceGapInfo = m_cbStrikeGap.GetWindowText();
    RecalcLayout();
    SetPageModified(Modified::Settings);
}

void COptionPaneWnd::OnSpreadKind(UINT button)
{
    SpreadKind& kind = Settings().m_spreadQuoteType;
    if (button == ID_OF_CALLS || button == ID_OF_PUTS)
        kind = MakeSpreadKind(button == ID_OF_CALLS ? OptionSide::Call : OptionSide::Put, IsBull(kind));
    else
        kind = MakeSpreadKind(SideOf(kind), button == ID_BULL);
    SetFocus();
    ApplyLook();
    RecalcLayout();
    SetPageModified(Modified::Settings);
}

// Scrolls the columns of calls and puts together, except when the puts have the arbitrage columns, too.
void COptionPaneWnd::OnShiftArrow(UINT button)
{
    COptionModeData& settings = Settings();
    const auto step = button == ID_CALLS_RIGHT || button == ID_PUTS_RIGHT ? CGrid::Step::Right : CGrid::Step::Left;
    SetFocus();
    bool hasMoved = false;
    if (settings.ShowsSpreads()) {
        hasMoved = m_gridSpread.ScrollColumns(step);
    } else if (settings.ShowsArbitrage() && !settings.IsTransposed()) {
        hasMoved = (button == ID_CALLS_RIGHT || button == ID_CALLS_LEFT ? m_gridCall : m_gridPut).ScrollColumns(step);
    } else {
        hasMoved = m_gridCall.ScrollColumns(step) | m_gridPut.ScrollColumns(step);
        settings.m_firstCol = (settings.Shows(OptionSide::Call) ? m_gridCall : m_gridPut).GetFirstScrollColumn();
        settings.m_gridAlign = step == CGrid::Step::Right ? GridAlign::Right : GridAlign::Left;
    }
    LayoutBand();
    if (hasMoved)
        SetPageModified(Modified::Settings);
}

void COptionPaneWnd::OnToggleRotation()
{
    Settings().m_cycleMode ^= true;
    m_centring = Centring::Off;
    SetFocus();
    StartRotation();
    SetPageModified(Modified::Settings);
}

void COptionPaneWnd::ScrollByUser(int topRow)
{
    m_centring = Centring::Off;
    SetFocus();
    TurnTo(topRow);
    StartRotation();
}

// Shows the two contracts in the lower area. With `side`, that side's contract also becomes the symbol of the page and
// of the panes that follow it. Without it, as after a click on a strike, the last side stays chosen and other panes
// keep their symbol.
void COptionPaneWnd::SelectContracts(OptionPair pair, std::optional<OptionSide> side)
{
    if (!pair.call.empty())
        Settings().m_callProdID = pair.call;
    if (!pair.put.empty())
        Settings().m_putProdID = pair.put;
    if (side)
        m_chosenSide = side;
    m_chosen = m_chosenSide ? pair.GetSymbol(*m_chosenSide) : CString();
    ShowLowerContracts();
    StartRotation();
    if (side && !m_chosen.empty())
        return SetPageSymbol(m_chosen, FALSE, TRUE);
    if (IPageView* page = GetPageViewWnd()) {
        page->TellBarsSoon();
        page->TakeChoice();
    }
}
