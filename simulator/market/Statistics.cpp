#include "simulator/market/Statistics.h"

#include "simulator/market/TradingHours.h"

#include <algorithm>

namespace {

struct Activity {
    double volume = 0;
    double trades = 0;
    double turnover = 0;

    void Add(const Quote& quote)
    {
        volume += quote.totalVolume;
        trades += quote.tradeCount;
        turnover += quote.tradedValue / DOLLARS_PER_INDEX_UNIT;
    }
};

struct Group {
    int count = 0;
    double turnover = 0;

    void AddIf(bool belongs, const Quote& quote)
    {
        count += belongs;
        turnover += belongs ? std::round(quote.tradedValue / DOLLARS_PER_INDEX_UNIT) : 0;
    }
};

Activity ActivityOf(const std::vector<CInstrument*>& instruments, int subType)
{
    Activity activity;
    for (const CInstrument* instrument : instruments) {
        if (instrument->Attr().type == SymbolType::Stock && instrument->Attr().subType == subType)
            activity.Add(instrument->Current());
    }
    return activity;
}

// The index when each member stands at priceOf(member), scaled.
template <class PriceOf>
double WeightedLevel(const CInstrument& index, PriceOf priceOf)
{
    double now = 0;
    double before = 0;
    for (const CInstrument* member : index.members) {
        now += priceOf(*member) * member->GetProfile().shares;
        before += member->Current().reference * member->GetProfile().shares;
    }
    return index.Current().reference * now / before;
}

FieldSeries NewestRow(const FieldSeries& series)
{
    const auto width = series.size() > 0 ? series.fields.size() : 0;
    return {series.fields, SharedSeries(std::vector(series.values.end() - width, series.values.end()))};
}

void CopyNewestRow(const CInstrument& instrument, int number, FieldValues& values)
{
    const FieldSeries series = instrument.Series(number);
    for (const int field : series.fields) {
        if (field != Field::Time)
            values[field] = series.Get(series.size() - 1, field);
    }
}

double Level(const CInstrument& instrument)
{
    return instrument.Current().LastOrReference() / PriceScale(instrument.Attr());
}

}  // namespace

struct CStatistics::Totals {
    Activity stocks;
    Group advancing, declining, unchanged, atLimitUp, atLimitDown, atBid, atAsk, atHigh, atLow;
    double innerTurnover = 0;
    double outerTurnover = 0;
};

CStatistics::CStatistics(CPriceModel& model, CTradingFloor& floor, COutbox& outbox)
    : m_model(model)
    , m_floor(floor)
    , m_outbox(outbox)
{
}

void CStatistics::OpenDay(const CInstrumentTable& table, std::uint64_t seed, int date)
{
    m_noiseSeed = CRandom(seed, date, "orders").Next();
    m_date = date;
    m_market = table.Find(MARKET_INDEX_ID);
    m_otc = table.Find(OTC_INDEX_ID);
    m_detail = table.Find(DETAIL_INDEX_ID);
    m_nearFutures = table.Find(NEAR_FUTURES_ID);
    m_indices = m_contracts = m_funds = m_sectorsAndMembers = {};
    for (CInstrument* instrument : table.Listed()) {
        const Profile& profile = instrument->GetProfile();
        if (profile.isMadeUp)
            continue;
        if (profile.pricing == Pricing::Members)
            m_indices.push_back(instrument);
        else if (profile.pricing == Pricing::Tracker)
            m_funds.push_back(instrument);
        else if (profile.pricing != Pricing::Mirror && instrument->Attr().lastTradingDate != 0)
            m_contracts.push_back(instrument);
        if (profile.sector != Profile::NO_SECTOR)
            m_sectorsAndMembers.push_back(instrument);
    }
}

void CStatistics::FollowMembers()
{
    const double level = WeightedLevel(*m_market, [this](const CInstrument& member) -> double {
        const Quote& quote = member.Current();
        if (quote.state == TradingState::Halted)
            return quote.LastOrReference();
        return std::clamp<double>(m_model.FairPrice(member), quote.limitDown, quote.limitUp);
    });
    m_model.SetIndexLevel(level / PriceScale(m_market->Attr()));
}

void CStatistics::Record(int seconds)
{
    if (STOCKS_OPEN <= seconds && seconds <= STOCKS_CLOSE) {
        for (CInstrument* index : m_indices)
            RecordIndex(*index, seconds);
    }
    for (CInstrument* contract : m_contracts) {
        const Quote& quote = contract->Current();
        if (quote.state != TradingState::Open)
            continue;
        const bool isOption = contract->Attr().strike != 0;
        if (!isOption || seconds % 60 == 0)
            RecordOrders(*contract, TickSeries::Orders, quote.totalVolume, quote.tradeCount, seconds);
        if (isOption && seconds % 60 == 0)
            RecordOption(*contract, seconds);
    }
}

CStatistics::Totals CStatistics::SumUp(const CInstrument& index) const
{
    Totals totals;
    for (const CInstrument* member : index.members) {
        const Quote& quote = member->Current();
        if (!quote.HasTraded())
            continue;
        totals.stocks.Add(quote);
        totals.advancing.AddIf(quote.last > quote.reference, quote);
        totals.declining.AddIf(quote.last < quote.reference, quote);
        totals.unchanged.AddIf(quote.last == quote.reference, quote);
        totals.atLimitUp.AddIf(quote.last == quote.limitUp, quote);
        totals.atLimitDown.AddIf(quote.last == quote.limitDown, quote);
        totals.atBid.AddIf(quote.side == TradeSide::AtBid, quote);
        totals.atAsk.AddIf(quote.side == TradeSide::AtAsk, quote);
        totals.atHigh.AddIf(quote.last == quote.high, quote);
        totals.atLow.AddIf(quote.last == quote.low, quote);
        const double turnoverPerLot = quote.tradedValue / DOLLARS_PER_INDEX_UNIT / quote.totalVolume;
        totals.innerTurnover += std::round(quote.innerVolume * turnoverPerLot);
        totals.outerTurnover += std::round(quote.outerVolume * turnoverPerLot);
    }
    return totals;
}

void CStatistics::RecordIndex(CInstrument& index, int seconds)
{
    const Totals totals = SumUp(index);
    const double level =
        WeightedLevel(index, [](const CInstrument& member) { return member.Current().LastOrReference(); });
    const int turnover = static_cast<int>(std::min(totals.stocks.turnover, 2e9));

    Quote quote = index.Current();
    const Trade trade{seconds,
                      static_cast<int>(std::lround(level)),
                      turnover - quote.totalVolume,
                      turnover,
                      NO_VALUE,
                      NO_VALUE,
                      TradeSide::Neither};
    ApplyTrade(quote, trade, trade.volume * DOLLARS_PER_INDEX_UNIT);
    quote.innerVolume = static_cast<int>(std::min(totals.innerTurnover, 2e9));
    quote.outerVolume = static_cast<int>(std::min(totals.outerTurnover, 2e9));
    m_floor.Publish(index, Lot::Board, quote, &trade);
    RecordBreadth(index, totals, seconds);
    if (index.Attr().type == SymbolType::MarketIndex)
        RecordMarket(index, totals, seconds);
}

void CStatistics::RecordBreadth(CInstrument& index, const Totals& totals, int seconds)
{
    using namespace Field;
    const std::pair<int, double> time{Time, seconds};
    m_floor.PublishRow(index, TickSeries::StocksAtBidAsk,
                       {time, {StocksAtBid, totals.atBid.count}, {StocksAtAsk, totals.atAsk.count}});
    m_floor.PublishRow(index, TickSeries::AmountsAtBidAsk,
                       {time, {InnerVolume, totals.innerTurnover}, {OuterVolume, totals.outerTurnover}});
    m_floor.PublishRow(index, TickSeries::Breadth,
                       {time,
                        {Advancing, totals.advancing.count},
                        {Declining, totals.declining.count},
                        {Unchanged, totals.unchanged.count},
                        {AtLimitUp, totals.atLimitUp.count},
                        {AtLimitDown, totals.atLimitDown.count}});
    m_floor.PublishRow(index, TickSeries::BreadthTurnover,
                       {time,
                        {AdvancingTurnover, totals.advancing.turnover},
                        {DecliningTurnover, totals.declining.turnover},
                        {LimitUpTurnover, totals.atLimitUp.turnover},
                        {LimitDownTurnover, totals.atLimitDown.turnover},
                        {UnchangedTurnover, totals.unchanged.turnover}});
}

void CStatistics::RecordMarket(CInstrument& index, const Totals& totals, int seconds)
{
    using namespace Field;
    const std::pair<int, double> time{Time, seconds};
    m_floor.PublishRow(index, TickSeries::HighsLows,
                       {time, {NewHighs, totals.atHigh.count}, {NewLows, totals.atLow.count}});

    // Waiting orders are told from the turnover and the mood, since books are not kept while nobody looks.
    const double mood = 0.12 * SmoothNoise(m_noiseSeed, seconds / 900.0);
    const double lotsPerAmount = totals.stocks.volume / std::max(1.0, totals.stocks.turnover);
    for (const auto& [series, share] : {std::pair{TickSeries::BookTotals, 0.04},
                                        {TickSeries::EffectiveBookTotals, 0.025},
                                        {TickSeries::WeightedBookTotals, 0.015}}) {
        const double bids = std::round(index.Attr().averageVolume * share * (1 + mood));
        const double asks = std::round(index.Attr().averageVolume * share * (1 - mood));
        m_floor.PublishRow(index, series,
                           {time,
                            {BookBidVolume, std::round(bids * lotsPerAmount)},
                            {BookBidAmount, bids},
                            {BookAskVolume, std::round(asks * lotsPerAmount)},
                            {BookAskAmount, asks}});
    }

    const bool hasOthers = &index == m_market;
    const Activity funds = hasOthers ? ActivityOf(m_funds, SubType::Fund) : Activity{};
    const Activity calls = hasOthers ? ActivityOf(m_contracts, SubType::CallWarrant) : Activity{};
    const Activity puts = hasOthers ? ActivityOf(m_contracts, SubType::PutWarrant) : Activity{};
    const Activity all{totals.stocks.volume + funds.volume + calls.volume + puts.volume,
                       totals.stocks.trades + funds.trades + calls.trades + puts.trades};
    for (const auto& [series, activity] : {std::pair{TickSeries::Orders, all},
                                           {TickSeries::MarketOrders, all},
                                           {TickSeries::FundOrders, funds},
                                           {TickSeries::StockOrders, totals.stocks},
                                           {TickSeries::CallWarrantOrders, calls},
                                           {TickSeries::PutWarrantOrders, puts}})
        RecordOrders(index, series, activity.volume, activity.trades, seconds);
}

// About two orders are placed for each that is filled.
void CStatistics::RecordOrders(CInstrument& instrument, int series, double volume, double trades, int seconds)
{
    using namespace Field;
    const double lean = 0.05 * SmoothNoise(m_noiseSeed + instrument.Attr().handle, seconds / 7200.0);
    const double buyVolume = std::round(volume * (2.1 + lean));
    const double sellVolume = std::round(volume * (2.1 - lean));
    const double buyCount = std::round(trades * (1.7 - lean));
    const double sellCount = std::round(trades * (1.7 + lean));
    const auto hundredthsEach = [](double sum, double count) { return std::round(100 * sum / std::max(1.0, count)); };
    m_floor.PublishRow(instrument, series,
                       {{Time, seconds},
                        {BuyOrderVolume, buyVolume},
                        {BuyOrderCount, buyCount},
                        {SellOrderVolume, sellVolume},
                        {SellOrderCount, sellCount},
                        {TradedVolume, volume},
                        {TradeCount, trades},
                        {VolumePerBuyOrder, hundredthsEach(buyVolume, buyCount)},
                        {VolumePerSellOrder, hundredthsEach(sellVolume, sellCount)},
                        {VolumePerTrade, hundredthsEach(volume, trades)}});
}

void CStatistics::RecordOption(CInstrument& option, int seconds)
{
    const OptionTerms terms = m_model.TermsOf(option);
    const OptionValues values = ValueOption(terms);
    m_floor.PublishRow(option, TickSeries::OptionValues,
                       {{Field::Time, seconds},
                        {Field::Delta, values.delta},
                        {Field::Gamma, values.gamma},
                        {Field::Theta, values.theta},
                        {Field::Vega, values.vega},
                        {Field::Rho, values.rho},
                        {Field::ImpliedVolatility, terms.volatility * 100},
                        {Field::TheoreticalPrice, values.price},
                        {Field::TimeValue, values.price - IntrinsicValue(terms)}});
}

void CStatistics::Show()
{
    ShowMarket(*m_market);
    ShowMarket(*m_otc);
    ShowDetail();
    for (CInstrument* contract : m_contracts)
        ShowContract(*contract);

    const double whole = m_market->Current().tradedValue + m_otc->Current().tradedValue;
    for (CInstrument* part : m_sectorsAndMembers) {
        if (whole > 0)
            m_floor.PublishFurther(*part, {{Field::TurnoverShare, 100 * part->Current().tradedValue / whole}});
    }
}

void CStatistics::ShowMarket(CInstrument& index)
{
    FieldValues values;
    for (const int series : {TickSeries::Orders, TickSeries::StocksAtBidAsk, TickSeries::Breadth,
                             TickSeries::BreadthTurnover, TickSeries::BookTotals, TickSeries::HighsLows})
        CopyNewestRow(index, series, values);

    const bool hasOthers = &index == m_market;
    const auto turnoverOf = [&](const std::vector<CInstrument*>& instruments, int subType) {
        return hasOthers ? std::round(ActivityOf(instruments, subType).turnover) : 0;
    };
    values[Field::StockTurnover] = index.Current().totalVolume;
    values[Field::FundTurnover] = turnoverOf(m_funds, SubType::Fund);
    values[Field::CallWarrantTurnover] = turnoverOf(m_contracts, SubType::CallWarrant);
    values[Field::PutWarrantTurnover] = turnoverOf(m_contracts, SubType::PutWarrant);
    if (hasOthers)
        values[Field::Basis] = Level(index) - Level(*m_nearFutures);
    m_floor.PublishFurther(index, std::move(values));
}

void CStatistics::ShowDetail()
{
    using namespace TickSeries;
    constexpr std::pair<int, int> NAMESAKES[] = {
        {DetailStocksAtBidAsk, StocksAtBidAsk},
        {DetailAmountsAtBidAsk, AmountsAtBidAsk},
        {DetailBookTotals, BookTotals},
        {DetailEffectiveBookTotals, EffectiveBookTotals},
        {DetailWeightedBookTotals, WeightedBookTotals},
        {DetailBreadth, Breadth},
        {DetailBreadthTurnover, BreadthTurnover},
        {DetailHighsLows, HighsLows},
    };
    const Quote& quote = m_market->Current();
    if (!quote.HasTraded())
        return;

    const std::vector<double> trade = {1.0 * quote.time, 1.0 * quote.last, 1.0 * quote.volume, 1.0 * quote.totalVolume};
    m_detail->ReplaceRows(DetailTrades,
                          {{Field::Time, Field::Last, Field::Volume, Field::TotalVolume}, SharedSeries(trade)});
    SeriesSet replaced = SeriesOf(DetailTrades);
    for (const auto& [detail, namesake] : NAMESAKES) {
        m_detail->ReplaceRows(detail, NewestRow(m_market->Series(namesake)));
        replaced.set(detail);
    }
    m_outbox.AddAbout(*m_detail, {.event = NyDEvent::SymbolChange, .detail = SeriesDetail{replaced}});
}

void CStatistics::ShowContract(CInstrument& contract)
{
    const BaseAttr& attr = contract.Attr();
    FieldValues values = attr.strike != 0 ? OptionFields(contract) : FieldValues{};
    CopyNewestRow(contract, TickSeries::Orders, values);
    values[Field::DaysToExpiry] = DayNumberOf(attr.lastTradingDate) - DayNumberOf(m_date);
    if (contract.GetProfile().pricing == Pricing::Futures)
        values[Field::Basis] = Level(*m_market) - Level(contract);
    m_floor.PublishFurther(contract, std::move(values));
}

FieldValues CStatistics::OptionFields(const CInstrument& option) const
{
    const bool isWarrant = option.GetProfile().pricing == Pricing::Warrant;
    const double units = isWarrant ? option.GetProfile().shares : 1;
    const OptionTerms implied = m_model.TermsOf(option);
    OptionTerms historical = implied;
    historical.volatility = isWarrant ? WARRANT_VOLATILITY : INDEX_VOLATILITY;
    const OptionValues values = ValueOption(historical);
    const double intrinsic = IntrinsicValue(implied) * units;
    const double price = option.Current().HasTraded() ? Level(option) : ValueOption(implied).price * units;
    return {
        {Field::Delta, values.delta * units},
        {Field::Gamma, values.gamma * units},
        {Field::Theta, values.theta * units},
        {Field::Vega, values.vega * units},
        {Field::Rho, values.rho * units},
        {Field::TheoreticalPrice, values.price * units},
        {Field::Volatility, historical.volatility * 100},
        {Field::ImpliedVolatility, implied.volatility * 100},
        {Field::StrikeRatio, values.exerciseChance * 100},
        {Field::ImpliedStrikeRatio, ValueOption(implied).exerciseChance * 100},
        {Field::IntrinsicValue, intrinsic},
        {Field::TimeValue, price - intrinsic},
    };
}
