/*
 * Builds today's record of a data series from what is known live about a symbol. GetInstantData
 * asks for a valid quote first, then ValuesOfToday picks the source: three series have a
 * calculation of their own, from the minute totals, the first record of the order series or
 * another symbol's quote, and the rest are read through the table instantRows. A source without
 * values gives nullopt, which passes up unchanged; otherwise the values get the symbol's trading
 * date. HasInstantData answers from the same table without touching a quote.
 */
#include "modules/records/InstantData.h"

#include "modules/quotes/Quotes.h"

namespace {

// InstantRow: a data series, and the fields of the live quote that hold its value for today.
struct InstantRow {
    int dataType;
    // The order here is the order of the record's values. Unused places are 0 and end the list, so
    // a field numbered 0 can't be listed.
    std::array<int, 3> fields;
    double divisor = 1;
};

// Divisor for averages that the quote holds in hundredths: 1234 becomes 12.34.
constexpr double HUNDREDTHS = 100;
constexpr double PERCENT = 100;  // divisor for series that store 20 percent as 0.2

constexpr InstantRow instantRows[] = {
    {DataType::InnerOuterVolume, {Field::InnerVolume, Field::OuterVolume}},
    {DataType::Orders, {Field::BuyOrderVolume, Field::SellOrderVolume, Field::TradedVolume}},
    {DataType::AverageOrders, {Field::VolumePerBuyOrder, Field::VolumePerSellOrder}, HUNDREDTHS},
    {DataType::AverageTrade, {Field::VolumePerTrade}, HUNDREDTHS},
    {DataType::OpenInterest, {Field::OpenInterest}},
    {DataType::Basis, {Field::Basis}},
    {DataType::IntrinsicValue, {Field::IntrinsicValue}},
    {DataType::TimeValue, {Field::TimeValue}},
    {DataType::Volatility, {Field::Volatility}, PERCENT},
    {DataType::Delta, {Field::Delta}},
    {DataType::Gamma, {Field::Gamma}},
    {DataType::Theta, {Field::Theta}},
    {DataType::Vega, {Field::Vega}},
    {DataType::Rho, {Field::Rho}},
    {DataType::TheoreticalPrice, {Field::TheoreticalPrice}},
    {DataType::StrikeRatio, {Field::StrikeRatio}, PERCENT},
    {DataType::ImpliedVolatility, {Field::ImpliedVolatility}, PERCENT},
    {DataType::ImpliedStrikeRatio, {Field::ImpliedStrikeRatio}, PERCENT},
    {DataType::VolumePutCall, {Field::VolumePutCall}},
    {DataType::OpenInterestPutCall, {Field::OpenInterestPutCall}},
    {DataType::TradedValue, {Field::TradedValue}},
};

using Values = decltype(TAData::values);

const InstantRow* FindRow(int dataType)
{
    const InstantRow* row = std::ranges::find(instantRows, dataType, &InstantRow::dataType);
    return row == std::end(instantRows) ? nullptr : row;
}

std::optional<Values> FromFields(const CStockKey& symbol, const InstantRow& row)
{
    // Starts with zeros, so values beyond the row's last field stay 0.
    Values values{};
    for (std::size_t at = 0; at < row.fields.size() && row.fields[at] != 0; ++at) {
        const double value = symbol.GetDoubleField(row.fields[at]);
        // One missing field drops the whole record, so that a half-filled one can't pass for
        // today's.
        if (value == NO_DOUBLE)
            return std::nullopt;
        values[at] = value / row.divisor;
    }
    return values;
}

std::optional<Values> AverageAtBidAndAsk(const CStockKey& symbol)
{
    const MinuteSeries minutes = NyDGetMinutes(symbol.GetBaseAttr().handle);
    if (!minutes.current)
        return std::nullopt;
    const Minute& totals = *minutes.current;
    // At least 1 trade is assumed, which avoids a division by zero before the first trade on a
    // side. A volume of 250 in 100 trades gives 2.5.
    return Values{double(totals.innerVolume) / std::max(totals.tradesAtBid, 1),
                  double(totals.outerVolume) / std::max(totals.tradesAtAsk, 1)};
}

std::optional<Values> OpeningOrders(const CStockKey& symbol, bool withoutWarrants)
{
    const auto first = [&](int series, int field) {
        return NyDGetFieldSeries(symbol.GetBaseAttr().handle, series).Get(0, field);
    };
    // A missing warrant volume counts as 0, because subtracting the marker NO_DOUBLE would spoil
    // the sum: 900 orders less 100 for call warrants and none known for put warrants are 800.
    const auto volume = [&](int field) {
        double sum = first(TickSeries::Orders, field);
        if (withoutWarrants && sum != NO_DOUBLE) {
            for (const int warrants : {TickSeries::CallWarrantOrders, TickSeries::PutWarrantOrders})
                sum -= std::max(first(warrants, field), 0.0);
        }
        return sum;
    };
    const Values values{volume(Field::BuyOrderVolume), volume(Field::SellOrderVolume)};
    return values[0] == NO_DOUBLE ? std::nullopt : std::optional(values);
}

// The last, open, high and low price of the symbol with which `key` begins.
std::optional<Values> ComparedSymbol(const CStockKey& symbol, cstr key)
{
    CStockKey other;
    // Without a comma, find returns npos and the whole key is the symbol.
    other.Setup(key.substr(0, key.find(',')));
    other.LoadQuote();
    const Quote& quote = other.GetQuote();
    // Prices of another day must not enter today's record, for example when the other market is
    // closed today.
    if (quote.tradingDate != symbol.GetTradingDate() || !quote.HasTraded())
        return std::nullopt;
    return Values{other.PriceToDouble(quote.last), other.PriceToDouble(quote.open), other.PriceToDouble(quote.high),
                  other.PriceToDouble(quote.low)};
}

std::optional<Values> ValuesOfToday(const CStockKey& symbol, int dataType, cstr key)
{
    if (dataType == DataType::InnerOuterAverage)
        return AverageAtBidAndAsk(symbol);
    if (dataType == DataType::OpeningOrders)
        return OpeningOrders(symbol, ToInt(key) != 0);
    if (dataType == DataType::ComparedSymbol)
        return ComparedSymbol(symbol, key);
    const InstantRow* row = FindRow(dataType);
    return row ? FromFields(symbol, *row) : std::nullopt;
}

}  // namespace

bool HasInstantData(int dataType)
{
    // The three types named here must match those that ValuesOfToday handles before it looks in
    // the table.
    return dataType == DataType::InnerOuterAverage || dataType == DataType::OpeningOrders
           || dataType == DataType::ComparedSymbol || FindRow(dataType);
}

std::optional<TAData> GetInstantData(const CStockKey& symbol, int dataType, cstr key)
{
    const std::optional<Values> values = symbol.IsQuoteValid() ? ValuesOfToday(symbol, dataType, key) : std::nullopt;
    return values ? std::optional(TAData{symbol.GetTradingDate(), *values}) : std::nullopt;
}
