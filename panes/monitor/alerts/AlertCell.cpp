/*
 * Turns a stored alert into the cells of a table row, and sorts alerts by those same cells.
 * MakeAlertCell takes one of three ways: name fields are made from the symbol, the alert's own
 * fields by MakeOwnCell, and quote fields by MakeMatchCell, for which TradeOf rebuilds a trade
 * from the stored values. SortAlerts has KeyOf make the cell of the sorted field, so the order
 * follows what the table shows, and an alert whose cell has no value goes to the end.
 */
#include "panes/monitor/alerts/AlertCell.h"

#include "modules/alerts/AlertData.h"
#include "modules/quotes/Directory.h"
#include "modules/records/StockAttr.h"
#include "panes/monitor/MonitorFields.h"
#include "panes/monitor/matches/MatchCell.h"
#include "panes/tick/board/Board.h"
#include "platform/resources/Resources.h"
#include "ui/alerts/AlertMarks.h"
#include "ui/grid/FieldColors.h"
#include "ui/numbers/NumberTexts.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_SHORT = 64131;  // 空方
constexpr UINT IDS_LONG = 64132;   // 多方

CString DirectionText(AlertDirection direction)
{
    return direction == AlertDirection::Any ? CString()
                                            : LoadString(direction == AlertDirection::Long ? IDS_LONG : IDS_SHORT);
}

// Gives 1 for Long, -1 for Short and 0 for Any, as GetSignColor expects a sign.
int SignOf(AlertDirection direction)
{
    return (direction == AlertDirection::Long) - (direction == AlertDirection::Short);
}

// Makes a trade record of the values that were stored with an alert.
MatchRecord TradeOf(const KeloSymbolAlertCenterDataItem& alert, SharedAttr attr)
{
    const CStockAttr symbol(attr);
    // MARKET_PRICE is a marker and no amount, so it must not be converted like a price.
    const auto price = [&](double value) {
        return value == MARKET_PRICE ? MARKET_PRICE : symbol.PriceFromDouble(value);
    };
    const Trade trade{.price = price(alert.price),
                      .volume = ToFieldValue(alert.volume),
                      .totalVolume = ToFieldValue(alert.totalVolume),
                      .bid = price(alert.bid),
                      .ask = price(alert.ask),
                      .side = TradeSide::Neither};
    // The values in the braces are evaluated from left to right, so attr may already be moved away
    // when the last three prices are converted. They must go through symbol, not through attr.
    return {std::move(attr), trade, NO_VALUE, price(alert.reference), price(alert.limitUp), price(alert.limitDown)};
}

// Without a value the placeholder replaces the text, so callers may format first and leave the
// check to this function.
QuoteCell MakeFigure(double value, CString text, COLORREF color)
{
    QuoteCell cell = MakePlainCell(value == NO_DOUBLE ? CString(NO_VALUE_TEXT) : text, color);
    cell.value = ToFieldValue(value);
    return cell;
}

QuoteCell MakeTimeCell(int hhmmss, const CColorSet& colors)
{
    return MakeFigure(hhmmss > 0 ? hhmmss : NO_DOUBLE, FormatAlertTime(hhmmss), colors.GetColor(Color::PriceNormal));
}

QuoteCell MakeOwnCell(const KeloSymbolAlertCenterDataItem& alert, int field, AlertDirection tab,
                      const CColorSet& colors)
{
    using namespace MonitorField;
    const COLORREF text = colors.GetColor(Color::Text);
    // The missing value is looked for before scaling, because NO_DOUBLE times 100 might not be
    // recognized any more. A changeFraction of 0.0125 is shown as 1.25, and the value handed to
    // MakeFigure is 125, in hundredths.
    const auto signed2 = [&](double value, double shown) {
        return MakeFigure(value == NO_DOUBLE ? NO_DOUBLE : shown * 100, FormatFixed(shown, 2),
                          GetSignColor(colors, value == NO_DOUBLE ? 0 : (value > 0) - (value < 0)));
    };
    switch (field) {
    case Field::Time: return MakeTimeCell(alert.triggerClock, colors);
    case DataTime: return MakeTimeCell(alert.timeClock, colors);
    case AlertName: return MakePlainCell(alert.sensorName, GetSignColor(colors, SignOf(alert.direction)));
    case Direction: return MakePlainCell(DirectionText(alert.direction), GetSignColor(colors, SignOf(alert.direction)));
    case Message: return MakePlainCell(alert.message, text);
    case Source: return MakePlainCell(GetSourceName(alert.source), text);
    case TriggerCount: {
        const IKeloSymbolAlertData* store = GetIKeloSymbolAlertData();
        // The store is asked for the count in the direction of the tab. Without a store, the count
        // kept in the alert is used.
        const int count = store ? store->GetTriggerCount(alert.symbol, tab) : alert.triggerCount;
        return MakeFigure(count, std::to_string(count), text);
    }
    case BarVolume: return MakeFigure(alert.barVolume, FormatNumberKMBT(alert.barVolume, false), text);
    case BarChange: return signed2(alert.change, alert.change);
    case BarChangePercent: return signed2(alert.changeFraction, alert.changeFraction * 100);
    // A quote field also ends up here if no attributes are found for its symbol.
    default: return MakePlainCell(NO_VALUE_TEXT, text);
    }
}

bool IsOwnField(int field)
{
    // Market lies in the range of the own fields, but it is made by MakeMatchCell like a quote
    // field.
    return field == Field::Time || (field >= FIRST_OWN_TEXT && field != MonitorField::Market);
}

// The value by which an alert is sorted: a number, a text, or a time together with its day.
struct SortKey {
    bool hasValue;
    double value;
    CString text;
};

SortKey KeyOf(const KeloSymbolAlertCenterDataItem& alert, int field, AlertDirection tab)
{
    // Colors do not enter the key, so one default set, made at the first call, is enough.
    static const CColorSet colors;
    // Clock numbers stay below 1000000, so day and time fit in one number: day 7 at 235959 gives
    // 7235959, which comes before day 8 at 90000 with 8090000. Because DAY is a double, the
    // product is not bound to the range of int.
    constexpr double DAY = 1e6;
    const QuoteCell cell = MakeAlertCell(alert, field, tab, colors, {});
    if (IsTextField(field))
        return {!cell.text.empty() && cell.text != NO_VALUE_TEXT, 0, cell.text};
    const int day = field == Field::Time ? alert.triggerDate : (field == MonitorField::DataTime ? alert.timeDate : 0);
    return {cell.value != NO_VALUE, day * DAY + cell.value, {}};
}

}  // namespace

QuoteCell MakeAlertCell(const KeloSymbolAlertCenterDataItem& alert, int field, AlertDirection tab,
                        const CColorSet& colors, const QuoteCellOptions& options)
{
    if (IsNameField(field))
        return MakeQuoteCell(alert.symbol, nullptr, field, colors, options);
    const SharedAttr attr = IsOwnField(field) ? nullptr : NyDGetBaseAttr(alert.symbol);
    QuoteCell cell =
        attr ? MakeMatchCell(TradeOf(alert, attr), field, colors, options) : MakeOwnCell(alert, field, tab, colors);
    // The volume columns are narrow, so volumes are shortened: "12.3K".
    if (const auto volume = ParseNumber<double>(cell.text);
        volume && (field == Field::Volume || field == Field::TotalVolume))
        cell.text = FormatNumberKMBT(*volume, false);
    // Only the text was shortened; cell.value still has the full number, by which KeyOf sorts.
    // MakeOwnCell does not set the field, so it is set here.
    cell.field = field;
    return cell;
}

void SortAlerts(std::vector<SharedAlert>& alerts, int field, AlertDirection tab, AlertSortOrder order)
{
    std::vector<std::pair<SortKey, SharedAlert>> rows;
    rows.reserve(alerts.size());
    // Each key is made once, not again at each comparison, and before the pointer is moved,
    // because KeyOf reads the alert.
    for (SharedAlert& alert : alerts) {
        SortKey key = KeyOf(*alert, field, tab);
        rows.emplace_back(std::move(key), std::move(alert));
    }
    // Alerts without a value count as equal to each other. Descending swaps the two sides instead
    // of reversing the result, so equal keys stay equal, and the stable sort leaves them in their
    // former order.
    std::ranges::stable_sort(rows, [order](const auto& a, const auto& b) {
        if (a.first.hasValue != b.first.hasValue || !a.first.hasValue)
            return a.first.hasValue && !b.first.hasValue;
        const auto& [low, high] = order == AlertSortOrder::Ascending ? std::tie(a, b) : std::tie(b, a);
        return std::tie(low.first.value, low.first.text) < std::tie(high.first.value, high.first.text);
    });
    // The pointers were moved out above, so they must go back; the number of alerts has not
    // changed.
    std::ranges::transform(rows, alerts.begin(), [](auto& row) { return std::move(row.second); });
}
