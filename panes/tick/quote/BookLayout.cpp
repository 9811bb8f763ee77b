/*
 * Arranges a Book on a board as texts, figures, bars and cell places. Each public method first
 * lets PlaceColumns work out the columns for the first row and then adds heads, totals or levels,
 * which InRow moves down by whole rows. The columns must therefore be placed before anything is
 * added. An empty volume column means that there is no room for volumes, and the later steps then
 * leave out volumes, totals and bars.
 */
#include "panes/tick/quote/BookLayout.h"

#include "modules/records/StockKey.h"
#include "platform/resources/Resources.h"
#include "ui/marks/TradeStatus.h"
#include "ui/numbers/FieldTexts.h"
#include "ui/style/ColorSet.h"
#include "ui/style/FontMgr.h"

namespace {

constexpr UINT IDS_BID = 39007;    // 買進
constexpr UINT IDS_ASK = 39008;    // 賣出
constexpr UINT IDS_PRICE = 62535;  // 價格

constexpr int GAP = 10;
constexpr int SHORTEST_BAR = 20;
constexpr int USUAL_TOTAL_DIGITS = 6;  // room for "(9999)", so that the bars do not move when the total gets longer

}  // namespace

CBookLayout::CBookLayout(CBoard& board, const CStockKey& symbol, Book book, const QuoteCellStyle& style)
    : m_board(board)
    , m_symbol(symbol)
    , m_style(style)
    , m_book(std::move(book))
    , m_heads{IDS_BID, IDS_ASK}
{
    // One maximum for both sides, so that the lengths of bid and ask bars can be compared.
    for (const Side side : {Bids, Asks}) {
        for (const BookLevel& level : GetLevels(side))
            m_largestVolume = std::max(m_largestVolume, level.volume);
    }
}

void CBookLayout::AddSideBySide(const CRect& firstRow, int levels)
{
    PlaceColumns(firstRow, 2);
    AddSide(Bids, levels);
    AddSide(Asks, levels);
    AddDeferredMatchArrows();
}

void CBookLayout::AddQueue(const CRect& firstRow, Side side, int levels)
{
    PlaceOneSide(firstRow, side);
    // The best bid comes first, but the best ask last: with 5 levels, ask level 0 goes to row 4
    // and level 4 to row 0.
    for (int level = 0; level < levels; ++level)
        AddLevel(side, level, side == Bids ? level : levels - 1 - level);
}

void CBookLayout::AddLadder(const CRect& firstRow)
{
    PlaceColumns(firstRow, 1);
    AddHead(m_columns[Bids].price, IDS_PRICE);
    AddTotal(Asks, 1);
    // Row 0 has the head and row 1 the total of the asks. The asks fill rows 6 up to 2, best at
    // the bottom, and the bids rows 7 down to 11. LADDER_ROWS must be at least 13, or the last
    // total would cover a bid.
    const int bestBidRow = BOOK_LEVELS + 2;
    for (int level = 0; level < BOOK_LEVELS; ++level) {
        AddLevel(Asks, level, bestBidRow - 1 - level);
        AddLevel(Bids, level, bestBidRow + level);
    }
    AddTotal(Bids, LADDER_ROWS - 1);
}

// Doubles the row away from the wanted side and places both sides in it, so that this side's half
// is the given row. For bids, a row from 0 to 100 becomes 0 to 200.
void CBookLayout::PlaceOneSide(CRect row, Side side)
{
    (side == Bids ? row.right : row.left) += side == Bids ? row.Width() : -row.Width();
    PlaceColumns(row, 2);
}

// Places volumes at the outer edges, prices in the middle, and bars between them.
void CBookLayout::PlaceColumns(const CRect& row, int priceColumns)
{
    int priceWidth = Measure(m_symbol.GetPriceString(m_book.bounds.reference));
    for (const UINT head : {IDS_PRICE, m_heads[Bids], m_heads[Asks]})
        priceWidth = std::max<int>(priceWidth, m_style.textFont.CalcTextSize(LoadString(head)).cx);
    int volumeWidth = 0, widestLevel = 0;
    for (const Side side : {Bids, Asks}) {
        volumeWidth = std::max(volumeWidth, Measure(GetTotalText(side)));
        // The closing bracket is measured too, because AddLevel keeps its width free to the right
        // of each volume.
        for (int level = 0; level < BOOK_LEVELS; ++level)
            widestLevel = std::max(widestLevel, Measure(MakeVolumeCell(side, level).text + ")"));
        for (const BookLevel& level : GetLevels(side))
            priceWidth = std::max(priceWidth, Measure(m_symbol.GetPriceString(level.price)));
    }
    volumeWidth = std::max(volumeWidth, widestLevel);
    const auto spareWith = [&](int volumes) { return row.Width() - 2 * volumes - priceColumns * priceWidth; };
    const int usualWidth = std::max(USUAL_TOTAL_DIGITS * m_style.digitFont.GetDigitWidth(), m_leastVolumeWidth);
    // The usual width is taken only if it leaves 30 pixels between the columns; a narrow row keeps
    // to the measured texts.
    if (spareWith(usualWidth) >= 3 * GAP)
        volumeWidth = std::max(volumeWidth, usualWidth);
    // The totals lose their room first, then the volumes. With a row of 200, two price columns of
    // 50 and totals of 60, the spare width is -20. Levels 45 wide leave 10, so 45 is taken; if
    // they did not fit either, the width would be 0.
    if (spareWith(volumeWidth) < 0)  // a volume must not cover a price
        volumeWidth = spareWith(widestLevel) < 0 ? 0 : widestLevel;

    // If two prices were closer, they would look like one number.
    const int leastBetween = m_style.digitFont.GetDigitWidth();
    // With one price column, minus its width puts the asks' column exactly on the bids'. With two,
    // a third of the spare width goes between them, at least a digit and usually at most 10. The
    // upper bound is raised for wide digits, as std::clamp needs ordered bounds.
    const int between = priceColumns == 1
                            ? -priceWidth
                            : std::clamp(spareWith(volumeWidth) / 3, leastBetween, std::max(GAP, leastBetween));
    const int pricesLeft = row.left + (row.Width() - 2 * priceWidth - between) / 2;
    const auto column = [&](int left, int width) { return CRect(left, row.top, left + width, row.bottom); };
    // In a row of 300 with volumes and prices 50 wide and 10 between the prices, these start at
    // 95. The bar gets 95 - 10 - 55 = 30 pixels; below 20 it is dropped.
    int barWidth = pricesLeft - GAP - (row.left + volumeWidth + GAP / 2);
    if (barWidth < SHORTEST_BAR)
        barWidth = 0;

    const CRect askPrice = column(pricesLeft + priceWidth + between, priceWidth);
    m_columns[Bids] = {column(row.left, volumeWidth), column(pricesLeft - GAP - barWidth, barWidth),
                       column(pricesLeft, priceWidth)};
    m_columns[Asks] = {column(row.right - volumeWidth, volumeWidth), column(askPrice.right + GAP, barWidth), askPrice};
}

void CBookLayout::AddSide(Side side, int levels)
{
    AddHead(m_columns[side].price, m_heads[side]);
    AddTotal(side, 0);
    for (int level = 0; level < levels; ++level)
        AddLevel(side, level, level + 1);
}

void CBookLayout::AddTotal(Side side, int row)
{
    if (m_book.withholdsDepth || m_columns[side].volume.IsRectEmpty())
        return;
    const CRect place = InRow(m_columns[side].volume, row);
    m_board.AddText(place, GetTotalText(side), m_style.colors.GetColor(Color::PriceNormal), m_style.digitFont,
                    DT_RIGHT);
    // A total that was added up has no field of its own, so it gets no cell place.
    if (const int field = m_book.sides[side].fields.total)
        m_board.AddCellPlace(place, field);
}

void CBookLayout::AddLevel(Side side, int level, int row)
{
    auto [price, volume] = GetLevels(side)[level];
    // When depth is withheld, the best price stays and all volumes go.
    if (m_book.withholdsDepth) {
        price = level == 0 ? price : NO_VALUE;
        volume = NO_VALUE;
    }
    const Columns& columns = m_columns[side];
    // The fields of the levels follow one another, so adding the level finds the right one. A
    // price field of 0 means that the side has no cell places.
    if (const BookSideFields& fields = m_book.sides[side].fields; fields.price) {
        m_board.AddCellPlace(InRow(columns.price, row), fields.price + level);
        if (!columns.volume.IsRectEmpty())
            m_board.AddCellPlace(InRow(columns.volume, row), fields.volume + level);
    }
    m_board.AddFigure(InRow(columns.price, row), MakePriceCell(m_symbol, price, m_book.bounds, m_style.colors),
                      m_style.digitFont);

    if (columns.volume.IsRectEmpty())
        return;
    CRect volumeRect = InRow(columns.volume, row);
    volumeRect.right -= Measure(")");  // keeps the digits in line with those of the total, which ends with ")"
    m_board.AddFigure(volumeRect, MakeVolumeCell(side, level), m_style.digitFont);

    // Bars begin at the prices and grow outwards. Even the smallest volume gets a pixel.
    CRect bar = InRow(columns.bar, row).Deflated(0, columns.bar.Height() / 4);
    // A volume of 1 against a largest of 500 in a bar 30 wide gives 0.06, rounded up to 1. A
    // volume above 0 also means that the largest is above 0, so the division is valid.
    const int length = volume > 0 ? static_cast<int>(std::ceil(1.0 * bar.Width() * volume / m_largestVolume)) : 0;
    (side == Bids ? bar.left : bar.right) = side == Bids ? bar.right - length : bar.left + length;
    m_board.AddBox(bar, m_style.colors.GetColor(side == Bids ? Color::BarBid : Color::BarAsk));
}

void CBookLayout::AddHead(const CRect& column, UINT textId)
{
    m_board.AddText(column, LoadString(textId), m_style.colors.GetColor(Color::QuoteTitle), m_style.textFont, DT_RIGHT);
}

// Adds arrows for a deferred match, at the left of the bids' head and at the right of the asks'.
void CBookLayout::AddDeferredMatchArrows()
{
    const int deferred = m_book.deferredMatch;
    // Other values, such as the default 0, show no arrows.
    if (deferred != DEFERRED_FALLING && deferred != DEFERRED_RISING)
        return;
    const bool isRising = deferred == DEFERRED_RISING;
    const CRect& bid = m_columns[Bids].price;
    const int width = m_style.digitFont.GetDigitWidth();
    // The head stands at the right of its column, so its left end follows from the width of the
    // text.
    const int bidHeadLeft = bid.right - m_style.textFont.CalcTextSize(LoadString(m_heads[Bids])).cx;
    for (const int left : {bidHeadLeft - width, m_columns[Asks].price.right}) {
        m_board.AddArrow({left, bid.top, left + width, bid.bottom},
                         isRising ? ArrowDirection::Up : ArrowDirection::Down,
                         m_style.colors.GetColor(isRising ? Color::PriceUp : Color::PriceDown));
    }
}

CRect CBookLayout::InRow(const CRect& column, int row) const
{
    // The columns describe row 0; with a height of 18, row 3 lies 54 lower.
    return column + CSize(0, row * column.Height());
}

const BookSide& CBookLayout::GetLevels(Side side) const
{
    return m_book.sides[side].levels;
}

CString CBookLayout::GetTotalText(Side side) const
{
    // Both sides use the format of the bid volume, so totals look like the volumes below them.
    return "(" + FormatFieldValue(m_symbol, Field::BidVolume1, m_book.sides[side].total) + ")";
}

QuoteCell CBookLayout::MakeVolumeCell(Side side, int level) const
{
    const int volume = m_book.withholdsDepth ? NO_VALUE : GetLevels(side)[level].volume;
    QuoteCell cell = MakeValueCell(m_symbol, Field::BidVolume1, volume, m_style.colors);
    // A volume of 120 from 7 orders becomes 120(7). A list of counts shorter than the levels
    // leaves the rest without one. PlaceColumns measures this same text, so the counts have room.
    if (const std::vector<int>& counts = m_book.sides[side].orderCounts; volume > 0 && level < std::ssize(counts))
        cell.text += Format("(%d)", counts[level]);
    return cell;
}

int CBookLayout::Measure(cstr text) const
{
    return m_style.digitFont.CalcTextSize(text).cx;
}
