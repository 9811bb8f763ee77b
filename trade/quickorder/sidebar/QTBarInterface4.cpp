/*
 * Keeps a list of symbols and the day's figures, and paints the tables below the list and its
 * buttons. Whatever changes the list ends in SetSymbolList, which fills the grid, informs the
 * derived class and marks the current symbol. ShowTradeData stores sums and positions and
 * invalidates the tables; OnPaint then gets them from the derived class through MakeTables and
 * draws them. Clicks go back to the host, which switches symbols, asks for new data or focuses the
 * ladder. The row height comes from the font size in the settings, so ApplySettings must run after
 * that changes.
 */
#include "trade/quickorder/sidebar/QTBarInterface4.h"

#include "modules/lists/SymbolListMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/TradeColor.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "platform/windows/WindowDC.h"
#include "trade/quickorder/QuickTradeInterface4.h"
#include "trade/quickorder/settings/QTModeData4.h"
#include "ui/trade/bars/OrderDraft.h"

namespace {

constexpr UINT IDS_REQUERY = 59672;        // 更新
constexpr UINT IDS_REQUERY_STALE = 59690;  // 更新-未平倉未更新
constexpr UINT IDS_WATCH_LIST = 59695;     // 自選股
constexpr UINT IDS_HOLDINGS = 59696;       // 庫存股
constexpr UINT IDS_TODAY = 59673;          // 當日交易
constexpr UINT IDS_BUY = 59678;            // 買進
constexpr UINT IDS_SELL = 59679;           // 賣出

// The rows of the day table from top to bottom. The member pointers let one loop read the same
// figure from both m_buys and m_sells.
constexpr std::pair<UINT, int DayFigures::*> dayRows[] = {
    {59674, &DayFigures::ordered}, {59688, &DayFigures::cancelled}, {59675, &DayFigures::unfilled},
    {59676, &DayFigures::filled},  {59689, &DayFigures::failed},
};

constexpr int gap = 3, rowPadding = 9, listRows = 5, labelPercent = 44;

}  // namespace

const MessageMap CQTBarInterface4::s_messages{&CWnd::s_messages,
                                              {
                                                  {WM_CREATE, &CQTBarInterface4::OnCreate},
                                                  {WM_PAINT, &CQTBarInterface4::OnPaint},
                                                  {WM_SIZE, &CQTBarInterface4::OnSize},
                                                  {WM_LBUTTONUP, &CQTBarInterface4::OnLButtonUp},
                                                  {CGridButtonCtrl::WM_GRID_BUTTON, &CQTBarInterface4::OnGridClick},
                                                  {Command{WatchList, Holdings}, &CQTBarInterface4::OnListButton},
                                                  {Command{Requery}, &CQTBarInterface4::OnRequery},
                                              }};

CQTBarInterface4::CQTBarInterface4(CQuickTradeInterface4& host, CQTModeData4& settings, std::size_t mostRecentSymbols)
    : m_host(host)
    , m_settings(settings)
    , m_mostRecentSymbols(mostRecentSymbols)
{
}

// Puts a new symbol at the front and drops the last one if the list is full: with a limit of 5, a
// sixth symbol pushes out the fifth. A symbol already in the list keeps its place, so rows don't
// jump when the user clicks one. Ended symbols are removed first, so they take no room. An empty
// id adds nothing and leaves no row selected.
void CQTBarInterface4::SetSymbol(cstr id)
{
    m_symbol = id;
    // Works on a copy, because SetSymbolList compares its argument with m_symbols to see whether
    // anything changed.
    std::vector<CString> symbols = m_symbols;
    std::erase_if(symbols, COrderUtil::HasEnded);
    if (!id.empty() && std::ranges::count(symbols, id) == 0) {
        if (symbols.size() >= m_mostRecentSymbols)
            symbols.pop_back();
        symbols.insert(symbols.begin(), id);
    }
    SetSymbolList(std::move(symbols));
}

void CQTBarInterface4::LoadSymbolList()
{
    SetSymbolList(FindOwnSymbols(GetFirstSymbols()));
}

void CQTBarInterface4::LoadHoldingList()
{
    // Remembers what was loaded, so that FollowHoldings can later tell whether the list still
    // shows it.
    m_held = FindOwnSymbols(Split(m_host.GetHoldingSymbols(), ','));
    SetSymbolList(m_held);
}

// Shows the holdings of a new account, if the list contains exactly the former account's holdings. Any other list was
// chosen by the user, so it stays.
void CQTBarInterface4::FollowHoldings()
{
    // Two empty lists count as equal, so an empty bar takes over the new holdings if the former
    // account had none.
    if (std::ranges::is_permutation(m_symbols, m_held))
        return LoadHoldingList();
    // The list stays, but the next comparison needs the holdings of the present account.
    m_held = FindOwnSymbols(Split(m_host.GetHoldingSymbols(), ','));
}

void CQTBarInterface4::ShowTradeData(std::span<const COrder> todaysOrders, std::span<const COrder> positions,
                                     bool isStale)
{
    m_buys = SumTodayOrders(todaysOrders, NyT_BS::Buy);
    m_sells = SumTodayOrders(todaysOrders, NyT_BS::Sell);
    // A copy, because the tables are built from it at later paints, when the caller's span may no
    // longer be valid.
    m_positions.assign(positions.begin(), positions.end());
    m_requery.SetWindowText(LoadString(isStale ? IDS_REQUERY_STALE : IDS_REQUERY));
    m_requery.SetColors(isStale ? std::optional(ButtonColors{GetTheme().stale, GetTheme().ground}) : std::nullopt);
    InvalidateTables();
}

void CQTBarInterface4::ApplySettings()
{
    const CFont font(FACE_INTERFACE, m_settings.GetFontPixels());
    for (const HWND child : GetChildren())
        FromHandle(child)->SetFont(&font);
    // The row height depends on the font size, so the controls and m_tables need new places before
    // the repaint.
    RecalcLayout();
    Invalidate(FALSE);
}

CQTBarInterface4::Table CQTBarInterface4::MakeDayTable() const
{
    Table table{Row{{LoadString(IDS_TODAY)}, {LoadString(IDS_BUY)}, {LoadString(IDS_SELL)}}};
    for (const auto& [titleId, figure] : dayRows)
        table.push_back({{LoadString(titleId)},
                         {std::to_string(m_buys.*figure), Cell::Buy},
                         {std::to_string(m_sells.*figure), Cell::Sell}});
    return table;
}

void CQTBarInterface4::InvalidateTables()
{
    InvalidateRect(m_tables, FALSE);
}

int CQTBarInterface4::OnCreate(CREATESTRUCT*)
{
    constexpr DWORD child = WS_CHILD | WS_VISIBLE | WS_TABSTOP;
    // The controls start with empty rectangles; RecalcLayout places them on WM_SIZE.
    m_holdings.Create(LoadString(IDS_HOLDINGS), child, {}, this, Holdings);
    m_watchList.Create(LoadString(IDS_WATCH_LIST) + "1", child, {}, this, WatchList);
    m_grid.Create(child | WS_BORDER | WS_VSCROLL, {}, this, Symbols);
    m_requery.Create(LoadString(IDS_REQUERY), child, {}, this, Requery);
    for (CXTButton* button : {&m_holdings, &m_watchList, &m_requery})
        // The buttons never take the focus from the ladder: if one was released outside its area, it would not give the
        // focus back.
        button->SetNoFocus();
    return 0;
}

void CQTBarInterface4::OnPaint()
{
    CPaintDC dc(this);
    dc.FillSolidRect(GetClientRect(), GetColor(ColorIndexVelt::Ground));
    dc.SetBkMode(TRANSPARENT);
    CRect place(m_tables.TopLeft(), CSize(m_tables.Width(), GetRowHeight()));
    for (const Table& table : MakeTables()) {
        for (const Row& row : table) {
            DrawRow(dc, row, place);
            place.OffsetRect(0, place.Height());
        }
        place.OffsetRect(0, 2 * gap);
    }
}

void CQTBarInterface4::OnLButtonUp(UINT, CPoint)
{
    m_host.FocusLadder();
}

void CQTBarInterface4::OnGridClick(WPARAM click, LPARAM)
{
    // The high word is the index of the clicked cell and is checked against the list before use.
    // The id is copied, so it stays valid even if m_symbols is replaced during the call.
    if (LOWORD(click) != CGridButtonCtrl::RightClicked && HIWORD(click) < m_symbols.size())
        m_host.ChangeSymbol(CString(m_symbols[HIWORD(click)]));
    // Posted, so that the focus moves after the present click has been handled. This also happens
    // after a right click.
    PostCall(m_hWnd, [this] { m_host.FocusLadderInKeyMode(); });
}

void CQTBarInterface4::OnListButton(UINT id)
{
    if (id == Holdings)
        LoadHoldingList();
    else if (const CVELSymbolListMgr* lists = TradeHub()->GetVELSymbolListMgr())
        SetSymbolList(FindOwnSymbols(Split(lists->GetSymbolListIDs(FIRST_SYSTEM_LIST_ID), ',')));
    m_grid.SetFocus();
}

void CQTBarInterface4::OnRequery()
{
    m_host.RequeryTradeData();
    m_host.FocusLadder();
}

// Converts trade codes of holdings into ids of listed symbols, with the current month for a continuous contract.
// Symbols that this bar can't show are left out.
std::vector<CString> CQTBarInterface4::FindOwnSymbols(const std::vector<CString>& ids) const
{
    std::vector<CString> symbols;
    for (cstr id : ids) {
        // Different codes can lead to the same symbol, so duplicates are sought by the id found,
        // not by the code given.
        const SharedAttr symbol = COrderDraft::FindSymbol(id);
        if (symbol && IsOwnDealType(COrderDraft::DealTypeOf(*symbol)) && std::ranges::count(symbols, symbol->id) == 0)
            symbols.push_back(symbol->id);
    }
    return symbols;
}

// Shows a list of symbols. If it is unchanged, its scroll position stays, so that a double click hits the same symbol
// twice.
void CQTBarInterface4::SetSymbolList(std::vector<CString> symbols)
{
    if (m_symbols != symbols) {
        m_symbols = std::move(symbols);
        m_grid.Init(1);
        for (int index = 0; index < std::ssize(m_symbols); ++index)
            m_grid.SetGridInfo(index, COrderUtil::FormatSymbolString(m_symbols[index], {}));
        // Called after m_symbols and the grid are up to date, and not at all for an unchanged
        // list.
        OnSymbolsChanged(m_symbols);
    }
    // Needed for an unchanged list too, since m_symbol may be new.
    const auto chosen = std::ranges::find(m_symbols, m_symbol);
    m_grid.SetCurSel(chosen == m_symbols.end() ? -1 : static_cast<int>(chosen - m_symbols.begin()));
}

// Cuts strips from the top of the client area and leaves the rest to the tables. With a row height
// of 24, the buttons take 3 to 27, the grid 5 * (24 + 6) = 150 pixels from 30 to 180, the requery
// button 183 to 207, and the tables start at 210.
void CQTBarInterface4::RecalcLayout()
{
    m_tables = GetClientRect().Deflated(gap, gap);
    const auto takeTop = [&](int height) {
        const CRect taken(m_tables.TopLeft(), CSize(m_tables.Width(), height));
        m_tables.top = taken.bottom + gap;
        return taken;
    };
    CRect buttons = takeTop(GetRowHeight());
    m_holdings.MoveWindow(TakeLeft(buttons, (buttons.Width() - gap) / 2));
    m_watchList.MoveWindow(TakeRight(buttons, buttons.Width() - gap));
    m_grid.MoveWindow(takeTop(listRows * (GetRowHeight() + 2 * gap)));
    m_requery.MoveWindow(takeTop(GetRowHeight()));
}

int CQTBarInterface4::GetRowHeight() const
{
    return m_settings.GetFontPixels() + rowPadding;
}

// Draws a row of a table. If it has at most three cells, the first is a title and gets more room.
void CQTBarInterface4::DrawRow(CDC& dc, const Row& row, const CRect& rect) const
{
    const Theme& theme = GetTheme();
    // Indexed by Cell::Kind, so the order must match that enum.
    const COLORREF inks[] = {theme.label, theme.ink, theme.up, theme.sell};
    CRect rest = rect;
    for (int left = static_cast<int>(row.size()); const Cell& cell : row) {
        const bool isTitle = row.size() <= 3 && rest == rect;
        // Sharing the rest among the cells still left gives rounding remainders to the later ones.
        // At a width of 200, three cells get 88, 112 / 2 = 56 and 56 / 1 = 56.
        const CRect place = TakeLeft(rest, isTitle ? rect.Width() * labelPercent / 100 : rest.Width() / left);
        --left;
        // The last pixel column and row stay unfilled, so the ground shows through as grid lines.
        dc.FillSolidRect({place.left, place.top, place.right - 1, place.bottom - 1},
                         cell.kind == Cell::Label ? theme.raised : theme.field);
        dc.SetFont(CFont(FACE_FIGURES, m_settings.GetFontPixels(), cell.kind == Cell::Label ? FW_NORMAL : FW_BOLD));
        dc.SetTextColor(inks[cell.kind]);
        dc.DrawText(cell.text, place, DT_CELL | DT_CENTER);
    }
}
