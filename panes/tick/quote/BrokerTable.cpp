#include "panes/tick/quote/BrokerTable.h"

#include "modules/records/StockKey.h"
#include "platform/resources/Resources.h"
#include "ui/numbers/NumberTexts.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_BID = 39007;     // 買進
constexpr UINT IDS_ASK = 39008;     // 賣出
constexpr UINT IDS_BROKER = 39141;  // 券商

constexpr int BROKER_CODE_FIELD = 68;
constexpr int BROKER_QUANTITY_FIELD = 69;
constexpr int BROKER_NAMES_TABLE = 5;
constexpr int BUYER_SIDE = '0';

constexpr int MOST_BROKERS = 20;  // of each side
constexpr int COLUMNS = 3;

void AddSide(CBoard& board, const CStockKey& symbol, const std::vector<CTickBrokerData>& brokers, UINT sideId,
             const QuoteCellStyle& style, CRect row, int bottom)
{
    const auto cell = [&](int column) {
        const int width = row.Width() / COLUMNS;
        return CRect(CPoint(row.left + column * width, row.top), CSize(width, row.Height()));
    };
    const COLORREF title = style.colors.GetColor(Color::QuoteTitle);
    const COLORREF plain = style.colors.GetColor(Color::PriceNormal);

    double total = 0;
    for (const CTickBrokerData& broker : brokers)
        total += broker.quantity;
    board.AddText(cell(0), LoadString(IDS_BROKER), title, style.textFont, DT_RIGHT);
    board.AddText(cell(1), LoadString(sideId), title, style.textFont, DT_RIGHT);
    board.AddText(cell(2), FormatFixed(total, 0), title, style.textFont, DT_RIGHT);

    for (const CTickBrokerData& broker : brokers) {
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
    std::vector<CTickBrokerData> brokers;
    for (int index = 0; index < symbol.GetTickCurrentIndex(series); ++index) {
        CString code;
        symbol.GetTickFieldString(series, index, BROKER_CODE_FIELD, code);
        const TextRow* names = CStockKey::GetInfoStringArray(BROKER_NAMES_TABLE, code);
        brokers.push_back({names && names->size() > 1 ? (*names)[1] : code,
                           std::max(symbol.GetDoubleTickField(series, index, BROKER_QUANTITY_FIELD), 0.0),
                           symbol.GetTickField(series, index, Field::Last),
                           symbol.GetTickField(series, index, Field::BookSide) == BUYER_SIDE});
    }
    return brokers;
}

void AddBrokerTable(CBoard& board, const CStockKey& symbol, const std::vector<CTickBrokerData>& brokers,
                    const QuoteCellStyle& style, const CRect& firstRow, int bottom)
{
    for (const bool buyers : {true, false}) {
        std::vector<CTickBrokerData> side;
        for (const CTickBrokerData& broker : brokers) {
            if (broker.isBuyer == buyers && std::ssize(side) < MOST_BROKERS)
                side.push_back(broker);
        }
        CRect half = firstRow;
        (buyers ? half.right : half.left) = firstRow.CenterPoint().x;
        AddSide(board, symbol, side, buyers ? IDS_BID : IDS_ASK, style, half, bottom);
    }
}
