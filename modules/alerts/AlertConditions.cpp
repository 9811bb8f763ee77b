/*
 * Decides whether a trade meets an alert's condition, and fills the record of an alert that fired.
 * The table alertKinds drives this: KindOf picks a row, whose field and comparison choose the
 * value and the way to test it. Values are first brought into the units that the user types. A
 * missing price or change becomes NO_DOUBLE, which meets no condition.
 */
#include "modules/alerts/AlertConditions.h"

#include "modules/quotes/Connection.h"
#include "modules/records/CountedUnit.h"
#include "modules/records/StockKey.h"
#include "platform/core/Calendar.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_PRICE_RISES = 46100;         // 成交價 ≥
constexpr UINT IDS_PRICE_FALLS = 46101;         // 成交價 ≤
constexpr UINT IDS_CHANGE_ABOVE = 46102;        // 漲跌幅(%) ≥
constexpr UINT IDS_CHANGE_BELOW = 46103;        // 漲跌幅(%) ≤
constexpr UINT IDS_TOTAL_VOLUME_ABOVE = 46104;  // 總量 ≥
constexpr UINT IDS_VOLUME_ABOVE = 46105;        // 單量 ≥
constexpr UINT IDS_LIMIT_UP_REACHED = 46106;    // 觸及漲停
constexpr UINT IDS_LIMIT_DOWN_REACHED = 46107;  // 觸及跌停

using enum AlertDirection;

// The rows must stand in the order of AlertTest, because KindOf uses the test as the index.
constexpr AlertKind alertKinds[] = {
    {AlertTest::PriceRises, Field::Last, "ge", Long, IDS_PRICE_RISES},
    {AlertTest::PriceFalls, Field::Last, "le", Short, IDS_PRICE_FALLS},
    {AlertTest::ChangeAbove, Field::ChangePercent, "ge", Long, IDS_CHANGE_ABOVE},
    {AlertTest::ChangeBelow, Field::ChangePercent, "le", Short, IDS_CHANGE_BELOW},
    {AlertTest::TotalVolumeAbove, Field::TotalVolume, "ge", Any, IDS_TOTAL_VOLUME_ABOVE},
    {AlertTest::VolumeAbove, Field::Volume, "ge", Any, IDS_VOLUME_ABOVE},
    {AlertTest::LimitUp, Field::LimitUp, "eq", Long, IDS_LIMIT_UP_REACHED},
    {AlertTest::LimitDown, Field::LimitDown, "eq", Short, IDS_LIMIT_DOWN_REACHED},
};

constexpr double ROUNDING = 1e-9;  // how far a trade may miss the alert's value, through rounding, and still reach it

// Keeps a missing price missing. Converted like a price, NO_VALUE would turn into a number that
// looks real.
double PriceOrNone(const CStockKey& symbol, int price)
{
    return price == NO_VALUE ? NO_DOUBLE : symbol.PriceToDouble(price);
}

// The change of the trade's price from the reference price, in hundredths of a percent, rounded as in the quote table.
int ChangeRatioOf(const CStockKey& symbol, const Trade& trade)
{
    const int reference = symbol.GetQuote().reference;
    return CStockAttr::CalcPriceRatio(CStockAttr::CalcPriceDiff(trade.price, reference), reference);
}

// The volume in the unit of the quote table, in which the user types it: for indices 100 million dollars instead of
// 10,000, for foreign stocks shares instead of lots.
double ShownVolume(const CStockKey& symbol, int volume)
{
    const int type = symbol.GetSymbolType();
    // A volume of 25,000 units of 10,000 dollars is shown as 2.5 units of 100 million.
    if (CStockAttr::IsShowStockValueFieldAsVol(type))
        return volume / 1e4;
    // The factor 1.0 makes the multiplication run in double, so that a large volume cannot
    // overflow an int.
    return type == SymbolType::ForeignStock ? 1.0 * volume * GetSharesPerCountedUnit(symbol) : volume;
}

double ValueOf(int field, const CStockKey& symbol, const Trade& trade)
{
    switch (field) {
    case Field::Last: return PriceOrNone(symbol, trade.price);
    case Field::Volume: return ShownVolume(symbol, trade.volume);
    case Field::TotalVolume: return ShownVolume(symbol, trade.totalVolume);
    }
    // Reached for the percent change. The price limits do not come here, since IsConditionMet
    // deals with them before it calls ValueOf.
    const int ratio = ChangeRatioOf(symbol, trade);
    // A rise from 900 to 945 gives the ratio 500, which becomes 5.0, the percentage that the
    // user's value is compared with.
    return ratio == NO_VALUE ? NO_DOUBLE : ratio / 100.0;
}

}  // namespace

std::span<const AlertKind> GetAlertKinds()
{
    return alertKinds;
}

const AlertKind& KindOf(AlertTest test)
{
    return alertKinds[static_cast<int>(test)];
}

CString GetConditionText(const AlertDefinition& alert)
{
    const AlertKind& kind = KindOf(alert.test);
    return LoadString(kind.textId) + (kind.HasValue() ? fmt::format(" {}", alert.value) : "");
}

bool IsConditionMet(const AlertDefinition& alert, const CStockKey& symbol, const Trade& trade)
{
    const AlertKind& kind = KindOf(alert.test);
    // Price limits are compared as whole-number prices, so they need no tolerance. The test for
    // NO_VALUE keeps a trade without a price from equalling a missing limit.
    if (!kind.HasValue())
        return trade.price != NO_VALUE && trade.price == symbol.GetField(kind.field);
    const double value = ValueOf(kind.field, symbol, trade);
    // For "ge" and the value 950, a computed 949.9999999999 is enough, but 949.99 is not.
    return value != NO_DOUBLE
           && (kind.comparison == "ge" ? value >= alert.value - ROUNDING : value <= alert.value + ROUNDING);
}

KeloSymbolAlertCenterDataItem MakeAlertRecord(const AlertDefinition& alert, const CStockKey& symbol, const Trade& trade)
{
    const Quote& quote = symbol.GetQuote();
    // With a reference of 900 and a trade at 918, changeFraction becomes 0.02, a fraction and not
    // the percentage that ValueOf returns. A reference of 0 gives NO_DOUBLE instead of a division
    // by zero. The volumes are stored as the trade has them, without ShownVolume, and a negative
    // server time is stored as 0.
    const int change = CStockAttr::CalcPriceDiff(trade.price, quote.reference);
    return {.symbol = symbol.GetID(),
            .triggerDate = NyDGetServerDate(),
            .triggerClock = std::max(NyDGetServerTime(), 0),
            .timeDate = quote.tradingDate,
            .timeClock = ToHhmmss(trade.time),
            .sensorId = alert.id,
            .sensorName = alert.name,
            .message = GetConditionText(alert),
            .source = AlertSource::General,
            .direction = KindOf(alert.test).direction,
            .user = alert.user,
            .price = PriceOrNone(symbol, trade.price),
            .change = PriceOrNone(symbol, change),
            .changeFraction = change != NO_VALUE && quote.reference > 0 ? 1.0 * change / quote.reference : NO_DOUBLE,
            .reference = PriceOrNone(symbol, quote.reference),
            .bid = PriceOrNone(symbol, trade.bid),
            .ask = PriceOrNone(symbol, trade.ask),
            .limitUp = PriceOrNone(symbol, quote.limitUp),
            .limitDown = PriceOrNone(symbol, quote.limitDown),
            .volume = static_cast<double>(trade.volume),
            .totalVolume = static_cast<double>(trade.totalVolume)};
}
