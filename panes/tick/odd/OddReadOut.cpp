/*
 * Turns one odd-lot trade into text, either as labelled rows for the inspector or as a single
 * line. The rows combine three sources: the trade itself, the place of the cursor, and the last
 * board-lot trade up to that time. Which rows appear depends on the curves the chart has, so the
 * read-out matches the picture.
 */
#include "panes/tick/odd/OddReadOut.h"

#include "panes/tick/chart/ChartDay.h"
#include "panes/tick/chart/ChartReadOut.h"
#include "panes/tick/odd/OddLots.h"
#include "platform/resources/Resources.h"
#include "ui/grid/FieldColors.h"
#include "ui/numbers/VolumeTexts.h"

namespace {

constexpr UINT IDS_NAME = 39016;                // 商品名稱
constexpr UINT IDS_TRADE_TIME = 39132;          // 時間(成交)
constexpr UINT IDS_ODD_PRICE = 63032;           // 零股成交
constexpr UINT IDS_ODD_CHANGE = 22863;          // 零股漲跌
constexpr UINT IDS_ODD_CHANGE_PERCENT = 22864;  // 零股漲跌幅
constexpr UINT IDS_ODD_VOLUME = 23273;          // 零股單量
constexpr UINT IDS_ODD_TOTAL_VOLUME = 23274;    // 零股總量
constexpr UINT IDS_ODD_GAP = 63031;             // 整零價差
constexpr UINT IDS_CURSOR = 39018;              // 游標
constexpr UINT IDS_TIME = 39003;                // 時間
constexpr UINT IDS_PRICE = 39001;               // 成交
constexpr UINT IDS_CHANGE_PERCENT = 40002;      // 漲跌幅
constexpr UINT IDS_ODD_TRADE_LINE =
    23275;  // %s 時間:%s 零股成交:%s 零股單量:%s 開:%s 高:%s 低:%s 零股昨收:%s 零股總量:%s

}  // namespace

std::vector<InspectorRow> BuildOddInspectorRows(const CChartDay& day, const Trade& trade, const ChartPlace& place,
                                                const CColorSet& colors)
{
    const CStockKey& symbol = day.GetSymbol();
    std::vector<InspectorRow> rows;
    // The sign of `direction` picks the colour of the value, and 0 stands for no change.
    const auto add = [&](UINT label, cstr value, int direction = 0) {
        rows.push_back({LoadString(label), value, GetSignColor(colors, direction), {}});
    };
    const int reference = day.GetRanges().reference;
    const CString shares = LoadString(IDS_UNIT_SHARES);
    // Both kinds of lot trade at times of their own, so the board-lot trade is found by time, not
    // by index. The result is -1 if there is none yet.
    const int boardLot = FindBoardLotIndex(symbol, trade.time);
    const auto ofBoardLot = [&](int field) { return symbol.GetTickField(TickSeries::Trades, boardLot, field); };

    add(IDS_NAME, symbol.GetName());
    add(IDS_TRADE_TIME, symbol.FormatField(Field::Time, trade.time));
    add(IDS_ODD_PRICE, symbol.GetPriceString(trade.price));
    // The difference serves as direction: 10100 against a reference of 10000 gives 100, a rise.
    add(IDS_ODD_CHANGE, symbol.GetPriceChangeString(trade.price, reference), trade.price - reference);
    add(IDS_ODD_CHANGE_PERCENT, CStockAttr::GetPriceChangeRatioString(trade.price, reference), trade.price - reference);
    // The difference of two truth values: 1 - 0 = 1 at the ask, 0 - 1 = -1 at the bid, and 0 for
    // neither.
    add(IDS_ODD_VOLUME, FormatShares(trade.volume) + shares,
        (trade.side == TradeSide::AtAsk) - (trade.side == TradeSide::AtBid));
    add(IDS_ODD_TOTAL_VOLUME, FormatShares(trade.totalVolume) + shares);
    // The gap compares this trade with the board-lot trade found above, so it is the gap at that
    // time, not the latest one.
    if (day.HasOddGap())
        add(IDS_ODD_GAP,
            symbol.FormatField(Field::OddPriceGap, CStockAttr::CalcPriceDiff(ofBoardLot(Field::Last), trade.price)));

    // This is the value at the height of the cursor, which need not be that of the trade.
    const CString cursor = FormatAreaValue(day, place.area, place.point.value);
    // Only a price has a direction. The cursor can stand between two prices, so its value is
    // rounded before it is compared: 10000.4 counts as 10000 and equals a reference of 10000.
    if (place.area == ChartArea::Price)
        add(IDS_CURSOR, cursor, CStockAttr::CalcPriceDiff(ToFieldValue(std::round(place.point.value)), reference));
    else
        add(IDS_CURSOR, cursor + shares);

    // The time gets a row of its own because the board-lot trade can be earlier than the odd-lot
    // trade. Its change colours both its price and its percentage.
    if (day.HasOtherLot()) {
        const int change = ofBoardLot(Field::Change);
        add(IDS_TIME, symbol.FormatField(Field::Time, ofBoardLot(Field::Time)));
        add(IDS_PRICE, symbol.GetPriceString(ofBoardLot(Field::Last)), change);
        add(IDS_CHANGE_PERCENT, symbol.FormatField(Field::ChangePercent, ofBoardLot(Field::ChangePercent)), change);
    }
    return rows;
}

CString DescribeOddTrade(const CStockKey& symbol, const Trade& trade)
{
    // The nine arguments must stay in the order of the placeholders in the resource text.
    return Format(LoadString(IDS_ODD_TRADE_LINE), symbol.GetName(), symbol.FormatField(Field::Time, trade.time),
                  symbol.GetPriceString(trade.price), FormatShares(trade.volume), symbol.GetFieldText(Field::Open),
                  symbol.GetFieldText(Field::High), symbol.GetFieldText(Field::Low),
                  symbol.GetFieldText(Field::OddReference), FormatShares(trade.totalVolume));
}
