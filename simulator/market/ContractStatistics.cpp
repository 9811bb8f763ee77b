// CStatistics: futures, options and warrants.

#include "simulator/market/Statistics.h"

#include "platform/core/Calendar.h"

namespace {

// Adds the orders for a contract that the exchange derives from orders for spreads. Here they are a part of the
// second-best price level.
void AddDerivedOrders(const Quote& quote, FieldValues& values)
{
    constexpr double SHARE = 0.25;
    for (const auto& [field, level] :
         {std::pair{Field::DerivedBid, quote.bids[1]}, {Field::DerivedAsk, quote.asks[1]}}) {
        // The volume field must be numbered right after the price field. Rounding up keeps small
        // levels visible: 5 lots give 1.25, so 2.
        if (level.price != NO_VALUE)
            values.insert({{field, level.price}, {field + 1, std::ceil(level.volume * SHARE)}});
    }
}

}  // namespace

// OptionFigures: the figures of an option or warrant, in points or dollars for one unit.
struct CStatistics::OptionFigures {
    // exerciseChance in here is a fraction and becomes percent only when it is published, unlike
    // impliedExerciseChance.
    OptionValues values;  // theoretical price and sensitivities, by the fixed volatility of the simulated market
    double volatility;    // volatility, impliedVolatility and impliedExerciseChance: percent
    double impliedVolatility;
    double impliedExerciseChance;
    double intrinsicValue;
    double timeValue;
};

void CStatistics::RecordContracts(int seconds)
{
    const bool isWholeMinute = seconds % 60 == 0;
    // One figure for all contracts, so it is worked out once before the loop. Between whole
    // minutes it is not needed, as contracts with a strike are skipped then.
    const double putCall = isWholeMinute ? PutCallPercent(&Quote::totalVolume) : NO_DOUBLE;
    const std::pair<int, double> time{Field::Time, seconds};
    for (CInstrument* contract : m_contracts) {
        const BaseAttr& attr = contract->Attr();
        const bool isOption = attr.strike != 0;
        if (contract->Current().state != TradingState::Open || (isOption && !isWholeMinute))
            continue;

        // RecordOrders takes sums as they are made for the members of an index. Here each sum has
        // a single contract in it.
        Activity traded;
        WaitingOrders waiting;
        traded.Add(contract->Current());
        waiting.Add(*contract);
        RecordOrders(*contract, TickSeries::Orders, traded, waiting, seconds);
        if (isOption)
            RecordOption(*contract, seconds);
        // Tests the type and not the strike, because PutCallPercent counts only contracts of this
        // type.
        if (attr.type == SymbolType::Option)
            m_floor.PublishRow(*contract, TickSeries::OptionStatistics,
                               {time, {Field::Volatility, INDEX_VOLATILITY * 100}, {Field::VolumePutCall, putCall}});
        // The same value goes to each open contract of this exchange, whether it has a strike or
        // not.
        if (attr.exchange == Exchange::TaiwanFutures && isWholeMinute)
            m_floor.PublishRow(*contract, TickSeries::VolatilityIndex,
                               {time, {Field::VolatilityIndex, m_model.ImpliedVolatility() * 100}});
    }
}

void CStatistics::RecordOption(CInstrument& option, int seconds)
{
    const OptionFigures figures = FiguresOf(option);
    m_floor.PublishRow(option, TickSeries::OptionValues,
                       {{Field::Time, seconds},
                        {Field::Delta, figures.values.delta},
                        {Field::Gamma, figures.values.gamma},
                        {Field::Theta, figures.values.theta},
                        {Field::Vega, figures.values.vega},
                        {Field::Rho, figures.values.rho},
                        {Field::TheoreticalPrice, figures.values.price},
                        {Field::ImpliedVolatility, figures.impliedVolatility},
                        {Field::StrikeRatio, figures.values.exerciseChance * 100},
                        {Field::ImpliedStrikeRatio, figures.impliedExerciseChance},
                        {Field::IntrinsicValue, figures.intrinsicValue},
                        {Field::TimeValue, figures.timeValue}});
}

// Builds one set of further fields for each contract: first the figures for the whole market, then
// the newest order totals, then what belongs to its kind.
void CStatistics::ShowContracts()
{
    const FieldValues ofAllContracts = {
        {Field::Volatility, INDEX_VOLATILITY * 100},
        {Field::VolumePutCall, PutCallPercent(&Quote::totalVolume)},
        {Field::OpenInterestPutCall, PutCallPercent(&Quote::openInterest)},
    };
    for (CInstrument* contract : m_contracts) {
        const BaseAttr& attr = contract->Attr();
        FieldValues values = attr.exchange == Exchange::TaiwanFutures ? ofAllContracts : FieldValues{};
        // Brings in the row that RecordContracts wrote last, which may be older than the current
        // quote.
        CopyNewestRow(*contract, TickSeries::Orders, values);
        values.erase(Field::TradedVolume);  // the quote itself has newer values for these three fields
        values.erase(Field::TradeCount);
        values.erase(Field::VolumePerTrade);
        // Counts calendar days, so it is 0 on the last trading date itself.
        values[Field::DaysToExpiry] = DayNumberOf(attr.lastTradingDate) - DayNumberOf(m_date);
        if (attr.multiplier != 0)
            values[Field::OpenInterestChange] = contract->motion.openInterestChange;
        if (contract->GetProfile().pricing == Pricing::Futures) {
            // Positive while the contract stands below its source: 18000 against 17950 gives 50. A
            // contract without a source is compared with m_market.
            values[Field::Basis] = Level(contract->source ? *contract->source : *m_market) - Level(*contract);
            AddDerivedOrders(contract->Current(), values);
        }
        if (HasBlockTrades(attr))
            AddBlockBook(*contract, values);
        if (attr.strike != 0) {
            const OptionFigures figures = FiguresOf(*contract);
            // insert keeps a field that is there already. So Volatility from ofAllContracts stays,
            // which equals figures.volatility for all but warrants.
            values.insert({{Field::Delta, figures.values.delta},
                           {Field::Gamma, figures.values.gamma},
                           {Field::Theta, figures.values.theta},
                           {Field::Vega, figures.values.vega},
                           {Field::Rho, figures.values.rho},
                           {Field::TheoreticalPrice, figures.values.price},
                           {Field::Volatility, figures.volatility},
                           {Field::ImpliedVolatility, figures.impliedVolatility},
                           {Field::StrikeRatio, figures.values.exerciseChance * 100},
                           {Field::ImpliedStrikeRatio, figures.impliedExerciseChance},
                           {Field::IntrinsicValue, figures.intrinsicValue},
                           {Field::TimeValue, figures.timeValue}});
        }
        m_floor.PublishFurther(*contract, std::move(values));
    }
}

CStatistics::OptionFigures CStatistics::FiguresOf(const CInstrument& option) const
{
    const bool isWarrant = option.GetProfile().pricing == Pricing::Warrant;
    const double units = isWarrant ? option.GetProfile().shares : 1;
    // There are two sets of terms: implied has the model's volatility for this option, stated a
    // fixed one. The theoretical price and the sensitivities come from stated, the market's price
    // and chance of exercise from implied.
    const OptionTerms implied = m_model.TermsOf(option);
    OptionTerms stated = implied;
    stated.volatility = isWarrant ? WARRANT_VOLATILITY : INDEX_VOLATILITY;
    // If spotId names an instrument in the table, its level replaces the one from TermsOf.
    // Otherwise that one stays.
    if (const CInstrument* underlying = m_table->Find(option.Attr().spotId))
        stated.underlying = Level(*underlying);

    OptionValues values = ValueOption(stated);
    // The model values one unit of the underlying, while a warrant stands for GetProfile().shares
    // of it: with 0.1 shares a price of 25 becomes 2.5. exerciseChance is left out, as a
    // probability does not grow with the units.
    for (double* value : {&values.price, &values.delta, &values.gamma, &values.theta, &values.vega, &values.rho})
        *value *= units;
    const OptionValues atMarket = ValueOption(implied);
    // What the price at the implied volatility adds to this is the time value: 120 - 100 = 20. It
    // is not held at zero, so it can be negative.
    const double intrinsic = IntrinsicValue(stated) * units;
    // Filled by position, so this order must be that of the fields in OptionFigures.
    return {values,    stated.volatility * 100,           implied.volatility * 100, atMarket.exerciseChance * 100,
            intrinsic, atMarket.price * units - intrinsic};
}

// The sum of a figure over all puts, in percent of the sum over all calls.
double CStatistics::PutCallPercent(int Quote::*figure) const
{
    // The sums are doubles, so that the ratio is not cut to a whole number.
    double puts = 0;
    double calls = 0;
    for (const CInstrument* contract : m_contracts) {
        if (contract->Attr().type == SymbolType::Option)
            (contract->Attr().isCall ? calls : puts) += contract->Current().*figure;
    }
    // 300 for puts and 400 for calls give 75. Without a figure for calls there is no ratio, and
    // NO_DOUBLE says so.
    return calls > 0 ? 100 * puts / calls : NO_DOUBLE;
}
