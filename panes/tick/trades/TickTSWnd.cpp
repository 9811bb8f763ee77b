#include "panes/tick/trades/TickTSWnd.h"

#include "modules/records/StockKey.h"
#include "panekit/framework/PageView.h"
#include "platform/drawing/Theme.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_LATEST_ON_TOP = 39160;     // 最新一筆置頂
constexpr UINT IDS_LATEST_AT_BOTTOM = 39161;  // 最新一筆置底
constexpr UINT IDB_TRADE_ORDER = 88;
constexpr int ON_TOP_PICTURE = 0;
constexpr int AT_BOTTOM_PICTURE = 1;

bool HasExPriceTicks(const CStockAttr& symbol)
{
    const int subType = symbol.GetSubType();
    return symbol.GetSymbolType() == SymbolType::ForeignStock
           && (subType == 2 || (subType >= 201 && subType <= 205) || (subType >= 301 && subType <= 304));
}

}  // namespace

static const TickView<CTickTSWnd> view{TickKind::Trades};

const MessageMap CTickTSWnd::s_messages{&CTickScrollWnd::s_messages,
                                        {{Command{ID_TOGGLE_ORDER}, &CTickTSWnd::OnToggleOrder}}};

void CTickTSWnd::OnSymbolChanged()
{
    if (GetStockKey() && HasExPriceTicks(*GetStockKey()))
        GetStockKey()->UpdateTick(TickSeries::SpecialTrades);
    m_entries = {};
    m_heldEntry.reset();
    m_cursorTrade = -1;
    UpdateButton();
    ResetColumns();
}

void CTickTSWnd::OnNyDDataNotify(int event, const NyDNotify& record, bool changed)
{
    if (changed && event == NyDEvent::SymbolTickListChange)
        m_entries = {};
    CTickScrollWnd::OnNyDDataNotify(event, record, changed);
}

void CTickTSWnd::SyncCursorTick(int trade)
{
    const int entry = trade >= 0 ? m_entries.FindPlace(trade) : m_entries.size();
    m_cursorTrade = trade;
    m_heldEntry = entry < GetNewestPage() ? std::optional(entry) : std::nullopt;
    Recompose();
}

void CTickTSWnd::Compose(CBoard& board, const CStockKey& symbol)
{
    TakeNewTrades(symbol);
    const int newestPage = GetNewestPage();
    const int oldest = std::min(m_heldEntry.value_or(newestPage), newestPage);
    SetScrollState(m_entries.size(), GetRowsInView(), IsLatestOnTop() ? newestPage - oldest : oldest);

    const CFontRef& font = GetCellFont();
    const int count = std::min(GetRowsInView(), m_entries.size());
    const auto tradeInRow = [&](int row) { return m_entries[oldest + (IsLatestOnTop() ? count - 1 - row : row)]; };
    std::vector<QuoteCell> cells;
    for (TradeColumn& column : m_columns) {
        for (int row = 0; row < count; ++row) {
            cells.push_back(MakeTradeCell(symbol, tradeInRow(row), column.field, GetColors()));
            if (column.markWidth > 0)
                SetTradeMark(cells.back(), m_entries.GetMark(tradeInRow(row)), GetColors());
            column.width = std::max(column.width, font.CalcTextSize(cells.back().text).cx + column.markWidth);
        }
    }
    PlaceTradeColumns(m_columns, GetContentRect());

    CRect cursor;
    for (int row = 0; row < count; ++row) {
        if (m_cursorTrade >= 0 && tradeInRow(row) == m_cursorTrade)
            cursor = GetRowRect(row).Inflated(SIDE_MARGIN, 0);
    }
    board.AddBox(cursor, GetTheme().select);
    for (std::size_t index = 0; index < m_columns.size(); ++index)
        AddColumn(board, m_columns[index], std::span(cells).subspan(index * count, count));
}

void CTickTSWnd::AddColumn(CBoard& board, const TradeColumn& column, std::span<QuoteCell> cells) const
{
    if (column.right == 0)
        return;
    const CRect firstRow = GetRowRect(0);
    CRect place(column.right - column.width, firstRow.top, column.right, firstRow.bottom);
    board.AddText({place.left, GetContentRect().top, place.right - column.markWidth, place.top}, column.title,
                  GetColor(Color::TSTitle), GetTextFont(), DT_RIGHT);
    const CFontRef& font = GetCellFont();
    for (QuoteCell& cell : cells) {
        board.AddFigure(place, std::move(cell), font);
        place.OffsetRect(0, place.Height());
    }
}

void CTickTSWnd::CreateButtons()
{
    AddButton(ID_TOGGLE_ORDER, IDB_TRADE_ORDER, AT_BOTTOM_PICTURE, IDS_LATEST_AT_BOTTOM);
}

void CTickTSWnd::ScrollTo(int position)
{
    const int oldest = IsLatestOnTop() ? GetNewestPage() - position : position;
    m_heldEntry = oldest < GetNewestPage() ? std::optional(oldest) : std::nullopt;
}

void CTickTSWnd::OnToggleOrder()
{
    GetModeData().m_latestAtTop = !IsLatestOnTop();
    GetHost().MarkPageModified(Modified::View);
    if (m_heldEntry == 0)
        m_heldEntry.reset();
    UpdateButton();
    Recompose();
}

void CTickTSWnd::ResetColumns()
{
    m_columns = MakeTradeColumns(GetStockKey() ? GetStockKey()->GetSymbolType() : 0);
    for (TradeColumn& column : m_columns) {
        if (column.field == Field::Last && HasExPriceTicks(*GetStockKey()))
            column.markWidth = MeasureTradeMark({GetColors(), GetCellFont(), GetCellFont()});
        column.width = GetTextFont().CalcTextSize(column.title).cx + column.markWidth;
    }
    Recompose();
}

void CTickTSWnd::UpdateButton()
{
    if (IsLatestOnTop())
        SetButtonLook(ID_TOGGLE_ORDER, ON_TOP_PICTURE, IDS_LATEST_ON_TOP);
    else
        SetButtonLook(ID_TOGGLE_ORDER, AT_BOTTOM_PICTURE, IDS_LATEST_AT_BOTTOM);
}

void CTickTSWnd::TakeNewTrades(const CStockKey& symbol)
{
    if (symbol.GetTrades().size() < m_entries.CountTradesRead())  // the record is a day ahead of its events
        OnSymbolChanged();
    m_entries.TakeTrades(symbol.GetTrades());

    constexpr int series = TickSeries::SpecialTrades;
    const int count = HasExPriceTicks(symbol) ? symbol.GetTickCurrentIndex(series) : 0;
    for (int index = m_entries.CountSpecialTradesRead(); index < count; ++index) {
        const auto value = [&](int field) { return symbol.GetTickField(series, index, field); };
        m_entries.TakeSpecialTrade(
            {static_cast<char>(value(Field::TradeCode)), value(Field::TradeIndex), value(Field::Time)});
    }
}

// One size smaller saves no width where digits are rounded up to the same pixels.
const CFontRef& CTickTSWnd::GetCellFont() const
{
    const CFontSize& size = GetModeData().m_font;
    const CFontRef& smaller = size.GetSmallerFont(FontKind::BoldDigits);
    return smaller.GetDigitWidth() < GetDigitFont().GetDigitWidth() ? smaller
                                                                    : size.GetSmallerFont(FontKind::BoldDigits, 2);
}

CRect CTickTSWnd::GetRowRect(int row) const
{
    const CRect content = GetContentRect();
    const int height = GetCellFont().GetHeight() + 1;
    return {CPoint(content.left, content.top + GetRowHeight() + row * height), CSize(content.Width(), height)};
}

int CTickTSWnd::GetRowsInView() const
{
    const CRect first = GetRowRect(0);
    return std::max((GetContentRect().bottom - first.top) / first.Height(), 1);
}

int CTickTSWnd::GetNewestPage() const
{
    return std::max(m_entries.size() - GetRowsInView(), 0);
}
