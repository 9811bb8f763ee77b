/*
 * Draws a table of the day's prices and turns clicks on a price into orders. Each Compose() adds
 * the new trades to m_rows, merges the book into them, picks the rows and columns that fit, and
 * draws column by column. While drawing it collects where each price stands and which order
 * command belongs to it. PassCellToOrder() looks up a click in those places, not in the rows, so
 * places have to be dropped whenever they no longer belong to what is shown.
 */
#include "app/OrderEntryInterface.h"
#include "modules/records/StockKey.h"
#include "panes/tick/SymbolTraits.h"
#include "panes/tick/levels/PriceListWnd.h"
#include "panes/tick/levels/PriceRows.h"
#include "panes/tick/quote/Book.h"
#include "platform/resources/Resources.h"
#include "platform/windows/Seen.h"
#include "ui/numbers/FieldTexts.h"
#include "ui/numbers/VolumeTexts.h"
#include "ui/style/ColorSet.h"

#include <cmath>

namespace {

// Levels count from 1 and are added to the base: 62941 to 62945 are the bids and 62946 to 62950
// the asks. Level 0 means no level and must not be looked up, since the base of the asks is itself
// the text of the fifth bid.
constexpr UINT IDS_BID_LEVEL_BASE = 62940, IDS_ASK_LEVEL_BASE = 62945;  // 買1 ... 賣5

constexpr int GAP = 2;
constexpr int LEAST_BAR = 40, WIDEST_BAR = 100;

// A candidate for the table. Kind, title and rank are given, and MakeColumns() works out the rest.
struct Column {
    enum Kind { Price, Waiting, Volume, Bar, Share, Trades, Average };

    Kind kind;
    UINT titleId;
    int rank;  // columns with the highest rank are left out first
    int width = 0;
    int left = 0;
    bool isShown = false;
};

// True when the user gets all five levels of bids and asks without delay.
bool HasWholeBook(const CStockKey& symbol, const Book& book)
{
    // A symbol without the depth attribute counts as having all levels.
    return !book.withholdsDepth && symbol.GetExtAttrIntField(ExtAttr::BookDepth).value_or(BOOK_LEVELS) == BOOK_LEVELS;
}

// A table with each price of the day: what was traded there on either side, and the waiting orders. A double click
// passes the price to the order form.
class CPVHAnalysisWnd : public CPriceListWnd {
public:
    void OnSymbolChanged() override
    {
        // Both belong to the former symbol. A place left over would pass its price to an order for
        // the new one.
        m_rows.Restart();
        m_prices = {};
        CPriceListWnd::OnSymbolChanged();
    }

    void OnNyDDataNotify(int event, const NyDNotify& notice, bool changed) override
    {
        // Rows grow by adding trades, so after a change of the tick list itself they have to be
        // collected from the start. This is done before the base class handles the notice.
        if (changed && event == NyDEvent::SymbolTickListChange)
            m_rows.Restart();
        CPriceListWnd::OnNyDDataNotify(event, notice, changed);
    }

private:
    struct PricePlace {
        CRect rect;
        int price;
        UINT command;

        bool operator==(const PricePlace&) const = default;
    };

    void Compose(CBoard& board, const CStockKey& symbol) override;
    void OnContentShown(bool shown) override
    {
        // A hidden table must not leave places behind that a click could still find.
        if (!shown)
            m_prices = {};
        CPriceListWnd::OnContentShown(shown);
    }

    bool PassCellToOrder(CPoint point, OrderClick click) override;

    std::vector<Column> MakeColumns(const CStockKey& symbol, std::span<const PriceRow> rows, bool hasBook) const;
    CString GetCellText(const CStockKey& symbol, const PriceRow& row, Column::Kind kind) const;
    static CString GetLevelName(const PriceRow& row);
    PricePlace AddPrice(CBoard& board, const CStockKey& symbol, const PriceRow& row, CRect cell, bool hasBook) const;
    void AddBar(CBoard& board, const PriceRow& row, const CRect& cell, double largest) const;

    CPriceRows m_rows;
    // Where prices were shown just before: a click may be meant for a row that has moved since.
    CSeen<std::vector<PricePlace>> m_prices;
};

const TickView<CPVHAnalysisWnd> view{TickKind::PriceVolumeAnalysis, [](const CStockAttr& symbol) {
                                         return TypeHas(symbol.GetSymbolType(), HasPriceAnalysis);
                                     }};

void CPVHAnalysisWnd::Compose(CBoard& board, const CStockKey& symbol)
{
    const Book book = ReadBook(symbol);
    const bool hasBook = HasWholeBook(symbol, book);
    // Trades go in first, because the next line builds the rows from them. If the book is not
    // whole, an empty one is merged, and no row gets a level or waiting orders from it.
    m_rows.AddNewTrades(symbol);
    const std::vector<PriceRow> rows = m_rows.GetWithBook(hasBook ? book : Book());

    const CRect content = GetContentRect();
    const int rowHeight = GetRowHeight() + 1;
    // One row goes to the titles. A height of 200 with rows of 20 leaves nine for prices; at least
    // one is assumed even in a very low view.
    const int rowsInView = std::max(content.Height() / rowHeight - 1, 1);
    const auto current = std::ranges::find(rows, symbol.GetQuote().last, &PriceRow::price);
    // Gets the index of the row with the last price, or 0 if there is no such row, and returns the
    // index of the first row to show.
    const int top = PlaceRows(static_cast<int>(rows.size()), rowsInView,
                              current == rows.end() ? 0 : static_cast<int>(current - rows.begin()));
    const auto shown = std::span(rows).subspan(top, std::min<std::size_t>(rowsInView, rows.size() - top));
    // Taken over all rows and not just the visible ones, so that bars keep their scale when other
    // rows come into view. The maximum of an empty range is not defined, hence the 0.
    const double largest = rows.empty() ? 0 : std::ranges::max(rows, {}, &PriceRow::GetVolume).GetVolume();

    std::vector<PricePlace> prices;
    for (const Column& column : MakeColumns(symbol, shown, hasBook)) {
        // Starts on the title row and moves down by one row before each price is drawn.
        CRect cell(content.left + column.left, content.top, content.left + column.left + column.width,
                   content.top + rowHeight);
        if (column.kind != Column::Bar)
            board.AddText(cell, LoadString(column.titleId), GetColor(Color::Title), GetTextFont(), DT_CENTER);
        for (const PriceRow& row : shown) {
            cell.OffsetRect(0, rowHeight);
            if (column.kind == Column::Price)
                prices.push_back(AddPrice(board, symbol, row, cell, hasBook));
            else if (column.kind == Column::Bar)
                AddBar(board, row, cell, largest);
            else
                board.AddText(cell, GetCellText(symbol, row, column.kind), GetColor(Color::PriceNormal), GetDigitFont(),
                              DT_RIGHT);
        }
    }
    m_prices.Show(std::move(prices));
}

// Chooses the columns that fit, and spreads them over the width.
std::vector<Column> CPVHAnalysisWnd::MakeColumns(const CStockKey& symbol, std::span<const PriceRow> rows,
                                                 bool hasBook) const
{
    // In order from left to right, each with its title and rank. Trades, with rank 6, is the first
    // to go when room is short.
    std::vector<Column> columns{{Column::Price, 62951, 0},  {Column::Waiting, 62952, 1}, {Column::Volume, 62953, 2},
                                {Column::Bar, 62956, 4},    {Column::Share, 62957, 3},   {Column::Trades, 62954, 6},
                                {Column::Average, 62955, 5}};
    if (!hasBook)
        std::erase_if(columns, [](const Column& column) { return column.kind == Column::Waiting; });

    int room = GetContentRect().Width();
    // These pointers go into `columns`, which must not grow or shrink until the loop over them is
    // done.
    std::vector<Column*> byRank;
    for (Column& column : columns)
        byRank.push_back(&column);
    std::ranges::sort(byRank, {}, &Column::rank);
    int shownCount = 0;
    for (Column* column : byRank) {
        if (column->kind == Column::Bar) {
            // The bar takes the room that columns of lower rank have left, within its limits. A
            // room of 75 gives a width of 73; a room of 30 gives the least width of 40, which does
            // not fit, so the bar is left out.
            column->width = std::clamp(room - GAP, LEAST_BAR, WIDEST_BAR);
        } else {
            column->width = GetTextFont().CalcTextSize(LoadString(column->titleId)).cx;
            for (const PriceRow& row : rows) {
                int width = GetDigitFont().CalcTextSize(GetCellText(symbol, row, column->kind)).cx;
                // Leaves space for the level name and half its width as a gap, which is how
                // AddPrice() places it.
                if (column->kind == Column::Price && hasBook)
                    width += GetTextFont().CalcTextSize(LoadString(IDS_BID_LEVEL_BASE + 1)).cx * 3 / 2;
                column->width = std::max(column->width, width);
            }
        }
        // The first other column that does not fit ends the loop, so columns of higher rank are
        // left out too, even if they are narrow enough.
        if (column->kind == Column::Price)  // the price column is always shown
            column->width = std::min(column->width, std::max(room - GAP, 0));
        else if (column->width + GAP > room)
            break;
        room -= column->width + GAP;
        column->isShown = true;
        ++shownCount;
    }
    std::erase_if(columns, [](const Column& column) { return !column.isShown; });
    // Shares the remaining room equally, half of it on either side of a column. Columns of 60, 50
    // and 100 in a width of 300 leave 84, so the spacing is 2 + 84 / 3 = 30 and they start at 15,
    // 105 and 185.
    const int spacing = shownCount > 0 ? GAP + room / shownCount : 0;
    int left = 0;
    for (Column& column : columns) {
        column.left = left + spacing / 2;
        left += column.width + spacing;
    }
    return columns;
}

CString CPVHAnalysisWnd::GetCellText(const CStockKey& symbol, const PriceRow& row, Column::Kind kind) const
{
    const auto volume = [&](double value) {
        return symbol.GetSymbolType() == SymbolType::EmergingStock
                   ? FormatSymbolVolume(symbol, value, value, GetSharesPerCountedUnit(symbol))
                   : FormatFieldValue(symbol, Field::Volume, value);
    };
    switch (kind) {
    case Column::Price: return MakePriceCell(symbol, row.price, {}, GetColors()).text;
    case Column::Waiting: return volume(row.waiting);
    case Column::Volume: return volume(row.GetVolume());
    // The share in the volume of all rows: 250 of 2000 is 12.5%. The lower limit of 1 avoids a
    // division by zero before the first trade.
    case Column::Share: return Format("%.1f%%", 100 * row.GetVolume() / std::max(m_rows.GetVolume(), 1.0));
    case Column::Trades: return std::to_string(row.tradeCount);
    // A price that is only in the book has no trades, so the divisor is kept at 1 or more.
    case Column::Average: return volume(std::round(row.GetVolume() / std::max(row.tradeCount, 1)));
    default: return {};
    }
}

CString CPVHAnalysisWnd::GetLevelName(const PriceRow& row)
{
    return row.bidLevel   ? LoadString(IDS_BID_LEVEL_BASE + row.bidLevel)
           : row.askLevel ? LoadString(IDS_ASK_LEVEL_BASE + row.askLevel)
                          : CString();
}

// Adds the price, followed by the name of its bid or ask level.
CPVHAnalysisWnd::PricePlace CPVHAnalysisWnd::AddPrice(CBoard& board, const CStockKey& symbol, const PriceRow& row,
                                                      CRect cell, bool hasBook) const
{
    const PriceBounds bounds = GetPriceBounds(symbol);
    QuoteCell price = MakePriceCell(symbol, row.price, bounds, GetColors());
    // The color of the current price gives way when the cell has a ground of its own.
    if (!price.ground && row.price == symbol.GetQuote().last)
        price.color = GetColor(Color::PVHTableCurrentPrice);
    // The first match decides. A row at an ask level sells and one at a bid level buys, whatever
    // its price. Without a level, a price with a ground keeps the side; otherwise, with a
    // reference of 100, a row at 98 sells and rows at 100 or 102 buy.
    const UINT command = row.askLevel > 0               ? OrderCommand::Sell
                         : row.bidLevel > 0             ? OrderCommand::Buy
                         : price.ground                 ? OrderCommand::KeepSide
                         : row.price < bounds.reference ? OrderCommand::Sell
                                                        : OrderCommand::Buy;

    CRect place = cell;
    // Narrowed to the digits, so a click on the level name or the empty part of the cell does not
    // count as a click on the price.
    place.right = place.left + GetDigitFont().CalcTextSize(price.text).cx;
    board.AddFigure(place, std::move(price), GetDigitFont());
    if (const CString level = hasBook ? GetLevelName(row) : CString(); !level.empty()) {
        const int width = GetTextFont().CalcTextSize(level).cx;
        cell.left = place.right + width / 2;
        // The name is shown in full or not at all.
        if (cell.Width() >= width)
            board.AddText(cell, level, GetColor(row.bidLevel ? Color::PriceUp : Color::PriceDown), GetTextFont());
    }
    return {place, row.price, command};
}

void CPVHAnalysisWnd::AddBar(CBoard& board, const PriceRow& row, const CRect& cell, double largest) const
{
    // The bar fills the middle half of the row: a height of 20 leaves 5 free above and below.
    const int margin = cell.Height() / 4;
    double volume = 0;
    CRect part = cell.Deflated(0, margin);
    for (const auto& [share, color] : {std::pair{row.atBid, Color::ChartPriceDown},
                                       {row.atNeither, Color::BarBidAsk},
                                       {row.atAsk, Color::ChartPriceUp}}) {
        volume += share;
        // Edges come from the running sum, so the parts join without gaps and rounding does not
        // add up. With a width of 100 and a largest volume of 400, shares of 100, 40 and 60 end at
        // 25, 35 and 50.
        part.right = cell.left + static_cast<int>(cell.Width() * volume / std::max(largest, 1.0));
        board.AddBox(part, GetColor(color));
        part.left = part.right;
    }
}

bool CPVHAnalysisWnd::PassCellToOrder(CPoint point, OrderClick click)
{
    const auto found = m_prices.GetAimed([&](const std::vector<PricePlace>& prices) {
        const auto hit = std::ranges::find_if(prices, [&](const auto& place) { return place.rect.PtInRect(point); });
        return hit == prices.end() ? std::nullopt : std::optional(*hit);
    });
    IOrderEntry* entry = GetOrderEntry(this);
    CStockKey* symbol = GetStockKey();
    // Returns false without a hit, an order form or a symbol. MARKET_PRICE is a marker and not an
    // amount, so it is passed on without conversion.
    return found && entry && symbol
           && entry->PassPriceToOrder(symbol,
                                      found->price == MARKET_PRICE ? MARKET_PRICE : symbol->PriceToDouble(found->price),
                                      found->command, click);
}

}  // namespace
