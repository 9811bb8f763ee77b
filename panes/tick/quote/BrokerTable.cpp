/*
 * Turns the broker quotes recorded for a symbol into a list and draws it as two half-width tables.
 * ReadBrokerQuotes makes one entry for each usable record, with the quantity in trading units and
 * the name looked up by code. AddBrokerTable splits that list with BrokersOfSide and hands each
 * half to AddSide, which writes a row of heads and then the brokers until the space runs out.
 */
#include "panes/tick/quote/BrokerTable.h"

#include "modules/records/StockKey.h"
#include "platform/resources/Resources.h"
#include "ui/numbers/NumberTexts.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_BID = 39007;     // 買進
constexpr UINT IDS_ASK = 39008;     // 賣出
constexpr UINT IDS_BROKER = 39141;  // 券商

constexpr int MOST_BROKERS = 20;  // at most so many buyers are listed, and as many sellers
constexpr int COLUMNS = 3;

void AddSide(CBoard& board, const CStockKey& symbol, const std::vector<CTickBrokerData>& brokers, UINT sideId,
             const QuoteCellStyle& style, CRect row, int bottom)
{
    // Reads `row` by reference, so moving `row` down in the loop below moves all three cells with
    // it. The division drops the remainder: a row 200 pixels wide gives columns of 66 and leaves 2
    // pixels unused at the right.
    const auto cell = [&](int column) {
        const int width = row.Width() / COLUMNS;
        return CRect(CPoint(row.left + column * width, row.top), CSize(width, row.Height()));
    };
    const COLORREF title = style.colors.GetColor(Color::QuoteTitle);
    const COLORREF plain = style.colors.GetColor(Color::PriceNormal);

    // Includes brokers whose rows won't fit above `bottom`, but not those that BrokersOfSide has
    // already cut off.
    double total = 0;
    for (const CTickBrokerData& broker : brokers)
        total += broker.quantity;
    board.AddText(cell(0), LoadString(IDS_BROKER), title, style.textFont, DT_RIGHT);
    board.AddText(cell(1), LoadString(sideId), title, style.textFont, DT_RIGHT);
    board.AddText(cell(2), FormatFixed(total, 0), title, style.textFont, DT_RIGHT);

    for (const CTickBrokerData& broker : brokers) {
        // Moves down before the test, because the heads occupy the first row. A row that ends
        // exactly at `bottom` is still added.
        row.OffsetRect(0, row.Height());
        if (row.bottom > bottom)
            break;
        board.AddText(cell(0), broker.name, plain, style.textFont, DT_RIGHT);
        board.AddFigure(cell(1), MakeValueCell(symbol, Field::Last, broker.price, style.colors), style.digitFont);
        board.AddText(cell(2), FormatFixed(broker.quantity, 0), plain, style.digitFont, DT_RIGHT);
    }
}

}  // namespace

std::vector<CTickBrokerData> ReadBrokerQuotes(const CStockKey& symbol)
{
    constexpr int series = TickSeries::BrokerQuotes;
    const bool isEmerging = symbol.GetSymbolType() == SymbolType::EmergingStock;
    const int sharesPerUnit = symbol.GetField(Field::SharesPerUnit);
    std::vector<CTickBrokerData> brokers;
    for (int index = 0; index < symbol.GetTickCurrentIndex(series); ++index) {
        const auto read = [&](int field) { return symbol.GetTickField(series, index, field); };
        // Must come before the division by sharesPerUnit below. Without a positive unit size, an
        // emerging stock gets an empty list.
        if (isEmerging && sharesPerUnit <= 0)
            continue;
        CTickBrokerData broker;
        symbol.GetTickFieldString(series, index, Field::BrokerCode, broker.code);
        broker.isBuyer = read(Field::BookSide) == OrderSide::Bid;
        broker.price = read(Field::Last);
        broker.quantity = std::max(read(Field::BrokerVolume), 0);
        // The factor 1.0 keeps the fraction: 3 units and 500 odd shares, at 1000 shares per unit,
        // give 3.5.
        broker.quantity += isEmerging ? 1.0 * std::max(read(Field::OddVolume), 0) / sharesPerUnit : 0;
        if (isEmerging && broker.quantity == 0)  // the dealer has withdrawn his quote
            continue;

        const TextRow* names = CStockKey::GetInfoStringArray(
            isEmerging ? InfoTable::EmergingBrokers : InfoTable::QuotingBrokers, broker.code);
        // Shows the code itself if the table has no row for it or the row is too short to hold a
        // name.
        broker.name = names && names->size() > 1 ? (*names)[1] : broker.code;
        if (names && names->size() > 3)
            broker.information = {(*names)[2], (*names)[3]};
        brokers.push_back(std::move(broker));
    }
    return brokers;
}

std::vector<CTickBrokerData> BrokersOfSide(std::vector<CTickBrokerData> brokers, bool buyers)
{
    // Works on its own copy, so the caller can filter the same list again for the other side. The
    // order of the brokers is kept.
    std::erase_if(brokers, [&](const CTickBrokerData& broker) { return broker.isBuyer != buyers; });
    brokers.resize(std::min<std::size_t>(brokers.size(), MOST_BROKERS));
    return brokers;
}

void AddBrokerTable(CBoard& board, const CStockKey& symbol, const std::vector<CTickBrokerData>& brokers,
                    const QuoteCellStyle& style, const CRect& firstRow, int bottom)
{
    for (const bool buyers : {true, false}) {
        // Both halves start as the whole row and give up one edge, so they meet at the centre
        // without a gap.
        CRect half = firstRow;
        (buyers ? half.right : half.left) = firstRow.CenterPoint().x;
        AddSide(board, symbol, BrokersOfSide(brokers, buyers), buyers ? IDS_BID : IDS_ASK, style, half, bottom);
    }
}
