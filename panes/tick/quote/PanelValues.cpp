/*
 * Turns one field of a symbol into the text and colour that the quote panel shows, with special
 * forms for a market index. MakeCell tries the index's own forms first, then the figures of an
 * index's members, and leaves the rest to the common quote cell. Numbers pass through GetValue,
 * which chooses between a tick series and a quote field and takes out warrants where asked, so
 * that counts, ratios and the gap rest on the same figures. A missing number travels as NO_DOUBLE
 * until a cell is made. The caller has to update the series from GetSeriesToFollow, since nothing
 * here requests them.
 */
#include "panes/tick/quote/PanelValues.h"

#include "modules/records/StockKey.h"
#include "panes/tick/TickKinds.h"
#include "panes/tick/board/Board.h"
#include "panes/tick/quote/PanelLayout.h"
#include "ui/grid/FieldColors.h"
#include "ui/numbers/NumberTexts.h"
#include "ui/style/ColorSet.h"

#include <cmath>

namespace {

constexpr double TEN_THOUSAND = 1e4;

// Figures of an index's members, which come as a series and not as fields of the quote.
struct BreadthFields {
    int first;
    int last;
    int series;
    int seriesWithoutWarrants = 0;
};

// Each row covers the fields from first to last inclusive, so it relies on the numbers of those
// fields following one another.
constexpr BreadthFields breadthFields[] = {
    {Field::InnerVolume, Field::OuterVolume, TickSeries::AmountsAtBidAsk, TickSeries::AmountsAtBidAskWithoutWarrants},
    {Field::StocksAtBid, Field::StocksAtAsk, TickSeries::StocksAtBidAsk},
    {Field::Advancing, Field::AtLimitDown, TickSeries::Breadth, TickSeries::BreadthWithoutWarrants},
    {Field::AdvancingTurnover, Field::UnchangedTurnover, TickSeries::BreadthTurnover},
};

// Returns the row whose range holds the field, or null. The pointer leads into the constant table,
// so it stays valid.
const BreadthFields* FindBreadth(int field)
{
    const auto found = std::ranges::find_if(
        breadthFields, [&](const BreadthFields& fields) { return field >= fields.first && field <= fields.last; });
    return found == std::end(breadthFields) ? nullptr : found;
}

// Picks the figures from which GetValue takes off the orders for warrants. The range test relies
// on no unrelated field being numbered between its two ends.
bool IsOrderFigure(int field)
{
    return (field >= Field::BuyOrderVolume && field <= Field::SellOrderCount) || field == Field::TradedVolume;
}

// Takes the raw value, not yet divided, and keeps fewer decimals as it grows: 123456 is shown as
// 12, 12345 as 1.23 and 999 as 0.0999.
int DecimalsInTenThousand(double value)
{
    return value >= 10 * TEN_THOUSAND ? 0 : value >= TEN_THOUSAND / 10 ? 2 : 4;
}

CString FormatTenThousand(double value)
{
    return FormatFixed(value / TEN_THOUSAND, DecimalsInTenThousand(value));
}

}  // namespace

// Keeps references to the symbol and the colours, so both must outlive the object. The scope has
// an effect only for a market index.
CPanelValues::CPanelValues(const CStockKey& symbol, MarketScope scope, const CColorSet& colors)
    : m_symbol(symbol)
    , m_colors(colors)
    , m_leavesOutWarrants(scope == MarketScope::WithoutWarrants && symbol.GetSymbolType() == SymbolType::MarketIndex)
{
}

std::vector<int> CPanelValues::GetSeriesToFollow(const CStockKey& symbol)
{
    if (symbol.GetSymbolType() == SymbolType::BrokerQuoted)
        return {TickSeries::BrokerQuotes};
    if (!HasBreadth(symbol))
        return {};
    std::vector<int> series;
    // A market index follows the series for both scopes, so a change of scope needs only a repaint
    // and no new request.
    if (symbol.GetSymbolType() == SymbolType::MarketIndex)
        series = {TickSeries::CallWarrantOrders, TickSeries::PutWarrantOrders,
                  TickSeries::AmountsAtBidAskWithoutWarrants, TickSeries::BreadthWithoutWarrants};
    for (const BreadthFields& fields : breadthFields)
        series.push_back(fields.series);
    return series;
}

QuoteCell CPanelValues::MakeCell(int field) const
{
    if (m_symbol.GetSymbolType() == SymbolType::MarketIndex) {
        // An empty result means that the index has no special form for this field, and the general
        // rules below apply.
        if (const std::optional<QuoteCell> cell = MakeMarketIndexCell(field))
            return *cell;
    }
    if (HasBreadth(m_symbol) && FindBreadth(field))
        return MakeValueCell(m_symbol, field, GetValue(field), m_colors);
    if (field == Field::Volume && AreDetailsWithheld(m_symbol))
        return MakeTextCell(field, NO_DOUBLE, "");
    // Without a positive unit of its own, the cell falls back to the trading unit, and from here
    // on it is a cell of that field.
    if (field == Field::ShownUnit && m_symbol.GetField(field) <= 0)
        field = Field::TradingUnit;

    QuoteCell cell = MakeQuoteCell(m_symbol.GetID(), &m_symbol, field, m_colors);
    // A rate shows its bid as the last price. Only text and colour are taken over; the rest of the
    // cell stays that of Last. The inner call asks for Bid, so it cannot recurse further.
    if (field == Field::Last && m_symbol.GetSymbolType() == SymbolType::Rate) {
        const QuoteCell bid = MakeCell(Field::Bid);
        cell.text = bid.text;
        cell.color = bid.color;
    }
    cell.hasMarkPlace = cell.mark != QuoteCell::Mark::None;
    return cell;
}

// Inner volume as a part of inner plus outer: 300 and 700 give 0.3. A negative figure or a sum of
// 0 gives nothing, which also avoids a division by zero.
std::optional<double> CPanelValues::GetInnerShare(Lot lot) const
{
    const double inner = GetValue(lot == Lot::Odd ? Field::OddInnerVolume : Field::InnerVolume);
    const double outer = GetValue(lot == Lot::Odd ? Field::OddOuterVolume : Field::OuterVolume);
    return inner >= 0 && outer >= 0 && inner + outer > 0 ? std::optional(inner / (inner + outer)) : std::nullopt;
}

std::optional<QuoteCell> CPanelValues::MakeMarketIndexCell(int field) const
{
    const auto ratio = [&](int dividend, int divisor) {
        const double value = Divide(dividend, divisor);
        return MakeTextCell(field, value, FormatFixed(value, 2));
    };
    switch (field) {
    case Field::Advancing: return MakeCountsCell(field, Field::AtLimitUp);
    case Field::Declining: return MakeCountsCell(field, Field::AtLimitDown);
    case Field::BuyOrderVolume:
    case Field::SellOrderVolume:
    case Field::TradedVolume: return MakeTextCell(field, GetValue(field), FormatTenThousand(GetValue(field)));
    case Field::VolumePerBuyOrder: return ratio(Field::BuyOrderVolume, Field::BuyOrderCount);
    case Field::VolumePerSellOrder: return ratio(Field::SellOrderVolume, Field::SellOrderCount);
    case ORDER_RATIO_FIELD: return ratio(Field::BuyOrderVolume, Field::SellOrderVolume);
    case Field::OrderVolumeGap: {
        const double buying = GetValue(Field::BuyOrderVolume);
        const double selling = GetValue(Field::SellOrderVolume);
        // A gap with one side missing would be a false number, so the whole cell counts as
        // missing.
        if (buying == NO_DOUBLE || selling == NO_DOUBLE)
            return MakeTextCell(field, NO_DOUBLE, "");
        // The gap is computed from the two rounded figures that the user sees, so that the three add up.
        const auto shown = [](double value) { return ParseNumber<double>(FormatTenThousand(value)).value_or(0); };
        // With 123456 and 98765 the user sees 12 and 9.88, so the gap is 21200, shown as 2.12.
        // Rounding to a whole number also removes floating-point remainders, so equal figures give
        // exactly 0 and its colour.
        const int gap = std::lround((shown(buying) - shown(selling)) * TEN_THOUSAND);
        // The finer of the two formats is used, since fewer decimals could round the difference
        // away from the figures shown.
        const int decimals = std::max(DecimalsInTenThousand(buying), DecimalsInTenThousand(selling));
        return MakePlainCell(FormatFixed(gap / TEN_THOUSAND, decimals), GetSignColor(m_colors, gap));
    }
    default: return std::nullopt;
    }
}

// Joins a count and the part of it at the limit as "count/limit". The count alone decides the
// colour and whether the cell is empty.
QuoteCell CPanelValues::MakeCountsCell(int field, int limitField) const
{
    const double count = GetValue(field);
    return MakeTextCell(field, count,
                        m_symbol.FormatField(field, count) + "/"
                            + m_symbol.FormatField(limitField, GetValue(limitField)));
}

QuoteCell CPanelValues::MakeTextCell(int field, double value, cstr text) const
{
    if (value == NO_DOUBLE)
        return MakePlainCell(NO_VALUE_TEXT, m_colors.GetColor(Color::PriceNormal));
    // The colour goes by the value rounded up, so a ratio of 0.4 is coloured as 1 and not as 0.
    return MakePlainCell(text, GetQuoteFieldColor(m_colors, &m_symbol, field, ToFieldValue(std::ceil(value))));
}

// The single source of numbers for this class. Breadth fields come from a series chosen by scope,
// and other fields from the quote.
double CPanelValues::GetValue(int field) const
{
    if (const BreadthFields* breadth = FindBreadth(field); breadth && HasBreadth(m_symbol))
        return GetNewest(m_leavesOutWarrants ? breadth->seriesWithoutWarrants : breadth->series, field);
    double value = m_symbol.GetDoubleField(field);
    if (m_leavesOutWarrants && value != NO_DOUBLE && IsOrderFigure(field)) {
        // Call and put warrants are taken off separately. A negative reading counts as 0, so it
        // cannot raise the total: 1000 less 200 and -1 gives 800.
        for (const int warrants : {TickSeries::CallWarrantOrders, TickSeries::PutWarrantOrders})
            value -= std::max(GetNewest(warrants, field), 0.0);
    }
    return value;
}

// Reads the entry just before the series' current index.
double CPanelValues::GetNewest(int series, int field) const
{
    return m_symbol.GetDoubleTickField(series, m_symbol.GetTickCurrentIndex(series) - 1, field);
}

// Gives NO_DOUBLE when the dividend is missing or the divisor is 0 or less, so callers need no
// check of their own.
double CPanelValues::Divide(int field, int byField) const
{
    const double dividend = GetValue(field);
    const double divisor = GetValue(byField);
    return dividend == NO_DOUBLE || divisor <= 0 ? NO_DOUBLE : dividend / divisor;
}
