/*
 * Shows a scrolling list of trades, with rows supplied by a CTradeRows object made for the current
 * symbol. Compose updates the rows, picks those in view, makes their cells, which widens the
 * columns, and then places the columns and fills the board. m_heldRow sets the scroll position for
 * this. It counts from the oldest row whatever the display order, and when empty the list follows
 * the newest trade. The handlers for scrolling, cursor and order change this state, and the next
 * Compose shows it.
 */
#include "panes/tick/trades/TickTSWnd.h"

#include "modules/records/StockKey.h"
#include "panekit/framework/PageView.h"
#include "panes/tick/trades/DayTradeRows.h"
#include "platform/drawing/Theme.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_LATEST_ON_TOP = 39160;     // 最新一筆置頂
constexpr UINT IDS_LATEST_AT_BOTTOM = 39161;  // 最新一筆置底
constexpr UINT IDB_TRADE_ORDER = 88;
constexpr int ON_TOP_PICTURE = 0;
constexpr int AT_BOTTOM_PICTURE = 1;

}  // namespace

static const TickView<CTickTSWnd> view{TickKind::Trades};

const MessageMap CTickTSWnd::s_messages{&CTickScrollWnd::s_messages,
                                        {{Command{ID_TOGGLE_ORDER}, &CTickTSWnd::OnToggleOrder}}};

void CTickTSWnd::OnSymbolChanged()
{
    m_rows = GetStockKey() ? MakeRows(*GetStockKey()) : nullptr;
    // A table is held at row 0 from the start, so added rows do not move it. Other lists start at
    // the newest trade.
    m_heldRow = GetRowOrder() == RowOrder::Table ? std::optional(0) : std::nullopt;
    m_cursorTrade = -1;
    UpdateButton();
    ResetColumns();
}

void CTickTSWnd::OnShowContent(bool shown)
{
    // This happens on showing as well as on hiding. Until OnSymbolChanged makes new rows, m_rows
    // is null and Compose adds nothing.
    m_rows.reset();  // m_rows refers to the host's symbol, which may be deleted
    CTickScrollWnd::OnShowContent(shown);
}

void CTickTSWnd::OnNyDDataNotify(int event, const NyDNotify& notice, bool changed)
{
    // The reset precedes the base class call, so a Compose that follows from it reads the day
    // anew.
    if (m_rows && changed && event == NyDEvent::SymbolTickListChange)
        m_rows->Reset();
    CTickScrollWnd::OnNyDDataNotify(event, notice, changed);
}

void CTickTSWnd::SyncCursorTick(int trade)
{
    if (!m_rows || GetRowOrder() == RowOrder::Table)
        return;
    // Without a trade, the row count stands in for the row. It is never below the newest page, so
    // the hold is dropped. With 100 rows and 20 in view, the newest page is 80: a cursor on row 50
    // holds the list at rows 50 to 69, while one on row 90 leaves it following the newest.
    const int row = trade >= 0 ? m_rows->FindRowOfTrade(trade) : m_rows->GetCount();
    m_cursorTrade = trade;
    m_heldRow = row < GetNewestPage() ? std::optional(row) : std::nullopt;
    Recompose();
}

std::unique_ptr<CTradeRows> CTickTSWnd::MakeRows(CStockKey& symbol)
{
    return std::make_unique<CDayTradeRows>(symbol);
}

CRect CTickTSWnd::GetPinnedRowRect() const
{
    const CRect list = GetListRect();
    // The row starts where GetListRect ends, so a class that pins a row must return a list area
    // that leaves room below it.
    return {list.left, list.bottom, list.right, list.bottom + GetPinnedRowHeight()};
}

int CTickTSWnd::GetPinnedRowHeight() const
{
    return GetRowHeight() + Measure::cellPadding;
}

void CTickTSWnd::Compose(CBoard& board, const CStockKey&)
{
    if (!m_rows)
        return;
    // This comes first, because the page, the scroll bar and the rows in view all depend on the
    // row count.
    m_rows->Update();
    const std::vector<ShownRow> rows = ChooseRows();
    std::vector<std::vector<QuoteCell>> cells;
    for (TradeColumn& column : m_columns)
        cells.push_back(MakeCells(column, rows));
    // The widths are known only once every column has its cells. AddColumn leaves out a column
    // whose right edge is 0.
    PlaceTradeColumns(m_columns, GetListRect(), GetTextFont().GetDigitWidth() / 2);

    // The grounds go on the board before the texts, which belong on top of them.
    AddGrounds(board, rows);
    for (std::size_t index = 0; index < m_columns.size(); ++index)
        AddColumn(board, m_columns[index], rows, cells[index]);
    if (rows.empty()) {
        CRect body = GetListRect();
        body.top += GetRowHeight();
        board.AddText(body, m_rows->GetEmptyText(), GetColor(Color::BATitle), GetTextFont(), DT_CENTER);
    }
}

// Returns the rows in view from the top down, and sets the scroll bar.
std::vector<CTickTSWnd::ShownRow> CTickTSWnd::ChooseRows()
{
    const int newestPage = GetNewestPage();
    // A held row past the newest page is pulled back, for example after the view has grown or the
    // rows were reset.
    const int oldest = std::min(m_heldRow.value_or(newestPage), newestPage);
    // The scroll bar counts from the top of the view. With 100 rows, 20 in view and row 50 held,
    // the position is 50, or 80 - 50 = 30 with the latest on top, where the first line then shows
    // row 69.
    SetScrollState(m_rows->GetCount(), GetRowsInView(), IsLatestOnTop() ? newestPage - oldest : oldest);

    std::vector<ShownRow> rows;
    const int count = std::min(GetRowsInView(), m_rows->GetCount());
    for (int place = 0; place < count; ++place)
        rows.push_back({oldest + (IsLatestOnTop() ? count - 1 - place : place), GetRowRect(place)});
    // The pinned row's number is the row count, one past the last scrolling row.
    if (m_rows->HasPinnedRow())
        rows.push_back({m_rows->GetCount(), GetPinnedRowRect()});
    return rows;
}

std::vector<QuoteCell> CTickTSWnd::MakeCells(TradeColumn& column, const std::vector<ShownRow>& rows) const
{
    const CFontRef& font = GetCellFont(column);
    const CColorSet& colors = GetColors();
    int widest = GetTextFont().CalcTextSize(column.title).cx;
    std::vector<QuoteCell> cells;
    for (const ShownRow& shown : rows) {
        const QuoteCell& cell = cells.emplace_back(m_rows->MakeCell(shown.row, column.field, colors));
        widest = std::max<int>(widest, font.CalcTextSize(cell.text).cx);
        // One cell with a mark reserves the space for the whole column, so that its figures stay
        // aligned.
        if (cell.hasMarkPlace && column.markWidth == 0)
            column.markWidth = MeasureTradeMark({colors, font, font});
    }
    // The width never shrinks until ResetColumns makes new columns, so scrolling to shorter texts
    // does not shift them.
    column.width = std::max(column.width, widest + column.markWidth);
    return cells;
}

void CTickTSWnd::AddGrounds(CBoard& board, const std::vector<ShownRow>& rows) const
{
    for (const ShownRow& shown : rows) {
        if (const std::optional<int> ground = m_rows->GetGround(shown.row))
            board.AddBox(shown.rect.Inflated(SIDE_MARGIN, 0), GetColor(*ground));
    }
    // Row numbers start at 0, so -1 matches no row.
    const int cursorRow = m_cursorTrade >= 0 ? m_rows->FindRowOfTrade(m_cursorTrade) : -1;
    const auto cursor = std::ranges::find(rows, cursorRow, &ShownRow::row);
    board.AddBox(cursor == rows.end() ? CRect() : cursor->rect.Inflated(SIDE_MARGIN, 0), GetTheme().select);

    // Each pass takes a run of neighbouring rows with equal shade: true, true, false gives one
    // frame around two rows and another around the third. A run without a shade gets no frame. The
    // first row matches itself, so the loop moves on each time.
    for (auto first = rows.begin(); first != rows.end();) {
        const std::optional<bool> shade = m_rows->GetGroupShade(first->row);
        const auto end = std::find_if(first, rows.end(),
                                      [&](const ShownRow& shown) { return m_rows->GetGroupShade(shown.row) != shade; });
        const CRect frame = (first->rect | std::prev(end)->rect).Inflated(SIDE_MARGIN - 1, 0);
        if (shade) {
            board.AddBox(frame, GetColor(*shade ? Color::BrokerInfoBGBorder1 : Color::BrokerInfoBGBorder2));
            board.AddBox(frame.Deflated(1, 1), GetColor(*shade ? Color::BrokerInfoBG1 : Color::BrokerInfoBG2));
        }
        first = end;
    }
}

void CTickTSWnd::AddColumn(CBoard& board, const TradeColumn& column, const std::vector<ShownRow>& rows,
                           std::vector<QuoteCell>& cells) const
{
    if (column.right == 0)
        return;
    const int left = column.right - column.width;
    // The title stops short of the space for marks, to line up with the figures.
    board.AddText({left, GetListRect().top, column.right - column.markWidth, GetRowRect(0).top}, column.title,
                  GetColor(Color::TSTitle), GetTextFont(), column.alignment);
    const CFontRef& font = GetCellFont(column);
    for (std::size_t index = 0; index < rows.size(); ++index) {
        const CRect place(left, rows[index].rect.top, column.right, rows[index].rect.bottom);
        // Right-aligned cells are moved out, so the caller must not use them afterwards.
        if (column.alignment == DT_RIGHT)
            board.AddFigure(place, std::move(cells[index]), font);
        else
            board.AddText(place, cells[index].text, cells[index].color, font, column.alignment);
    }
}

void CTickTSWnd::CreateButtons()
{
    // This look is provisional; UpdateButton sets the one that fits the order.
    AddButton(ID_TOGGLE_ORDER, IDB_TRADE_ORDER, AT_BOTTOM_PICTURE, IDS_LATEST_AT_BOTTOM);
}

bool CTickTSWnd::AreButtonsWanted() const
{
    return GetRowOrder() == RowOrder::OfPane || GetRowOrder() == RowOrder::OfView;
}

void CTickTSWnd::ScrollTo(int position)
{
    if (!m_rows)
        return;
    // Reverses the conversion in ChooseRows. Reaching the newest page drops the hold, so the list
    // follows new trades again, but a table keeps its row.
    const int oldest = IsLatestOnTop() ? GetNewestPage() - position : position;
    m_heldRow = oldest < GetNewestPage() || GetRowOrder() == RowOrder::Table ? std::optional(oldest) : std::nullopt;
}

void CTickTSWnd::OnToggleOrder()
{
    if (!AreButtonsWanted())
        return;
    // An order of the view stays in this window, while the pane's order is part of its settings,
    // so the page is marked as modified.
    if (GetRowOrder() == RowOrder::OfView) {
        m_isOwnLatestOnTop ^= true;
    } else {
        GetModeData().m_latestAtTop ^= true;
        GetHost().MarkPageModified(Modified::View);
    }
    // A list held at its oldest row goes over to following the newest trade; any other held row is
    // kept. An empty m_heldRow does not equal 0.
    if (m_heldRow == 0)
        m_heldRow.reset();
    UpdateButton();
    Recompose();
}

void CTickTSWnd::ResetColumns()
{
    m_columns = m_rows ? m_rows->MakeColumns() : std::vector<TradeColumn>();
    Recompose();
}

void CTickTSWnd::UpdateButton()
{
    if (IsLatestOnTop())
        SetButtonLook(ID_TOGGLE_ORDER, ON_TOP_PICTURE, IDS_LATEST_ON_TOP);
    else
        SetButtonLook(ID_TOGGLE_ORDER, AT_BOTTOM_PICTURE, IDS_LATEST_AT_BOTTOM);
}

// Uses a font one size smaller than the pane's, or two if one size makes the digits no narrower.
const CFontRef& CTickTSWnd::GetCellFont(const TradeColumn& column) const
{
    const CFontSize& size = GetModeData().m_font;
    const bool savesWidth = size.GetSmallerFont(FontKind::BoldDigits).GetDigitWidth() < GetDigitFont().GetDigitWidth();
    return size.GetSmallerFont(column.font, savesWidth ? 1 : 2);
}

CRect CTickTSWnd::GetRowRect(int place) const
{
    const CRect list = GetListRect();
    const int height = GetCellFont().GetHeight() + 1;
    return {CPoint(list.left, list.top + GetRowHeight() + place * height), CSize(list.Width(), height)};
}

int CTickTSWnd::GetRowsInView() const
{
    const CRect first = GetRowRect(0);
    // Rows that fit only in part are not counted, but at least one row is reported even in a tiny
    // window.
    return std::max((GetListRect().bottom - first.top) / first.Height(), 1);
}

int CTickTSWnd::GetNewestPage() const
{
    // Callers must check m_rows first. If all rows fit, the result is 0.
    return std::max(m_rows->GetCount() - GetRowsInView(), 0);
}

bool CTickTSWnd::IsLatestOnTop() const
{
    // The two fixed orders, OldestFirst and Table, give false here whatever the settings say.
    return GetRowOrder() == RowOrder::OfPane ? GetModeData().m_latestAtTop
                                             : GetRowOrder() == RowOrder::OfView && m_isOwnLatestOnTop;
}
