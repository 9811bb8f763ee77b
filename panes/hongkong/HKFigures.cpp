/*
 * Builds the quote list of a Hong Kong stock as pairs of a label and a cell. MakeHKQuoteRows walks
 * through ROWS, and MakeCell decides for each entry whether it is worked out here or is a plain
 * field that CPanelValues can format. A figure that cannot be had shows NO_VALUE_TEXT and keeps
 * its row, so the list has the same length for each stock.
 */
#include "panes/hongkong/HKFigures.h"

#include "modules/records/StockKey.h"
#include "panes/tick/quote/PanelValues.h"
#include "platform/resources/Resources.h"
#include "ui/grid/FieldColors.h"
#include "ui/numbers/FieldTexts.h"
#include "ui/numbers/NumberTexts.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_FIRST_LABEL = 42101;    // 成交價, and one for each further row
constexpr UINT IDS_SHARES_IN_LOT = 42151;  // 股/手

constexpr int MANY_DECIMALS = 3;

// Rows of the list that show no field of the quote. Their numbers are negative, because those of fields are not.
enum Figure { TradeCount = -1, TenDays = -10, TwentyDays = -20, PriceByEarnings = -30, Spreads = -40, Currency = -50 };

// The order is also that of the labels, whose ids count up from IDS_FIRST_LABEL: the 22 rows use
// 42101 to 42122. A row that is added or moved here needs its label at the same place in the
// resources.
constexpr int ROWS[] = {Field::Last,
                        Field::Change,
                        Field::ChangePercent,
                        Field::Open,
                        Field::High,
                        Field::Low,
                        Field::Reference,
                        Field::TotalVolume,
                        Field::TradedValue,
                        TradeCount,
                        Field::Average,
                        TenDays,
                        TwentyDays,
                        Field::MarketValue,
                        Field::NetWorthPerShare,
                        Field::DividendPerShare,
                        Field::EarningsPerShare,
                        PriceByEarnings,
                        Field::LatestDividend,
                        Field::TradingUnit,
                        Currency,
                        Spreads};

CString TextOf(std::optional<double> value)
{
    return value ? FormatFixed(*value, MANY_DECIMALS) : CString(NO_VALUE_TEXT);
}

CString AmountText(double value)
{
    // NO_DOUBLE stands for a missing number and must not be formatted as an amount.
    return value == NO_DOUBLE ? CString(NO_VALUE_TEXT) : FormatNumberWanYi(value, true);
}

std::optional<double> CalcPriceByEarnings(const CStockKey& symbol)
{
    const int price = symbol.GetQuote().LastOrReference();
    const double earnings = symbol.GetDoubleField(Field::EarningsPerShare);
    // Without a price, or with earnings that are missing or zero, there is no ratio. A loss does
    // give one: a price of 50 and earnings of -2 make -25.
    return price > 0 && earnings != 0 && earnings != NO_DOUBLE ? std::optional(symbol.PriceToDouble(price) / earnings)
                                                               : std::nullopt;
}

CString SpreadText(const CStockKey& symbol, int priceField)
{
    // The spread is looked up for the price itself, so bid and ask each have their own. A price of
    // zero or less has none.
    const int price = symbol.GetField(priceField);
    return price > 0 ? TextOf(symbol.PriceToDouble(symbol.FindSpread(price))) : CString(NO_VALUE_TEXT);
}

CString LatestDividendText(const CStockKey& symbol)
{
    const CString date = symbol.GetFieldText(Field::LatestDividendDate);
    const CString amount = symbol.GetFieldText(Field::LatestDividend);
    // Date and amount are shown together or not at all.
    return date == NO_VALUE_TEXT || amount == NO_VALUE_TEXT ? CString(NO_VALUE_TEXT) : CString(date + " " + amount);
}

QuoteCell MakeAverageCell(const CStockKey& symbol, int days, const CColorSet& colors)
{
    const std::optional<double> average = CalcDayAverage(symbol, days);
    const double reference = symbol.PriceToDouble(symbol.GetQuote().reference);
    // The difference of the two comparisons is 1, 0 or -1. An average of 10.5 with a reference of
    // 10 gives 1 - 0 = 1. A missing average gets 0, the sign of an unchanged price.
    const int sign = average ? (*average > reference) - (*average < reference) : 0;
    return MakePlainCell(TextOf(average), GetSignColor(colors, sign));
}

QuoteCell MakeCell(const CStockKey& symbol, int figure, const CColorSet& colors)
{
    const auto plain = [&](cstr text) { return MakePlainCell(text, colors.GetColor(Color::PriceNormal)); };
    switch (figure) {
    // The value may be missing; NO_DOUBLE carries this on to AmountText.
    case Field::TradedValue: return plain(AmountText(symbol.GetStockValue().value_or(NO_DOUBLE)));
    case Field::MarketValue: return plain(AmountText(symbol.GetDoubleField(figure)));
    case Field::LatestDividend: return plain(LatestDividendText(symbol));
    case Field::TradingUnit: return plain(symbol.GetFieldText(figure) + LoadString(IDS_SHARES_IN_LOT));
    case Currency: return plain(symbol.GetCurrency());
    case TradeCount: return plain(std::to_string(symbol.GetTrades().size()));
    case TenDays:
    // These two constants are the number of days with a minus sign, so TenDays = -10 asks for 10
    // days. Their values cannot be changed freely, unlike those of the other figures.
    case TwentyDays: return MakeAverageCell(symbol, -figure, colors);
    case PriceByEarnings: return plain(TextOf(CalcPriceByEarnings(symbol)));
    case Spreads: return plain(SpreadText(symbol, Field::Bid) + "/" + SpreadText(symbol, Field::Ask));
    // Takes the figure for a field number, so each negative one needs its own case above.
    default: return CPanelValues(symbol, MarketScope::Whole, colors).MakeCell(figure);
    }
}

}  // namespace

std::optional<double> CalcDayAverage(const CStockKey& symbol, int days)
{
    const int last = symbol.GetQuote().last;
    const int newestDay = symbol.GetDBDataDate(DBBlock::FinishedDays);
    // Today's price is added only if there is a history, its newest day is not the trading day of
    // a valid quote, and a trade has set a price. Once the history has today, counting the price
    // as well would count the day twice.
    const bool lacksToday = newestDay > 0 && symbol.IsQuoteValid() && symbol.GetTradingDate() != newestDay && last > 0;
    double sum = lacksToday ? symbol.PriceToDouble(last) : 0;
    // lacksToday counts as 1 here. For 10 days it takes nine closes and today's price, or ten
    // closes if the history is up to date.
    for (int index = 0; index < days - lacksToday; ++index) {
        const TextRow* day = symbol.GetDBItemStringArrayAt(DBBlock::FinishedDays, index);
        const std::optional<double> close = day && !day->empty() ? ParseNumber<double>(day->front()) : std::nullopt;
        // One missing or unreadable close means no average at all, because the sum would still be
        // divided by the full number of days.
        if (!close)
            return std::nullopt;
        sum += *close;
    }
    return sum / days;
}

std::vector<LabelledCell> MakeHKQuoteRows(const CStockKey& symbol, const CColorSet& colors)
{
    std::vector<LabelledCell> rows;
    // The label id advances with each row, whether or not the figure has a value.
    for (UINT labelId = IDS_FIRST_LABEL; const int figure : ROWS)
        rows.push_back({LoadString(labelId++), MakeCell(symbol, figure, colors)});
    return rows;
}
