// CStatistics: the indices and what their members add up to.

#include "simulator/market/Statistics.h"

#include "simulator/market/TradingHours.h"

#include <algorithm>

namespace {

// This lies below the largest 32-bit int, 2147483647, so that the cast in WholeAmount stays in
// range.
constexpr double MOST_TURNOVER = 2e9;

// RecordBreadth unpacks both arrays by position, so they must list the same four kinds of series
// in the same order. The plus signs make the elements int, as its parameter requires.
constexpr std::array BREADTH_SERIES = {+TickSeries::StocksAtBidAsk, +TickSeries::AmountsAtBidAsk, +TickSeries::Breadth,
                                       +TickSeries::BreadthTurnover};
constexpr std::array BREADTH_SERIES_WITHOUT_WARRANTS = {
    +TickSeries::StocksAtBidAskWithoutWarrants, +TickSeries::AmountsAtBidAskWithoutWarrants,
    +TickSeries::BreadthWithoutWarrants, +TickSeries::BreadthTurnoverWithoutWarrants};

// Cuts off the fraction and holds larger sums at the limit: 2.5e9 becomes 2000000000.
int WholeAmount(double amount)
{
    return static_cast<int>(std::min(amount, MOST_TURNOVER));
}

// Returns the level that the index would have if its members had the prices that priceOf returns.
template <class PriceOf>
double WeightedLevel(const CInstrument& index, PriceOf priceOf)
{
    // Prices are weighted by shares, and the index's reference is scaled by the members' value now
    // against their value at the reference prices. With a reference of 20000, one share that went
    // from 100 to 110 and two shares still at 50 give 20000 * 210 / 200 = 21000. The members'
    // reference value must not be 0, because it is the divisor.
    double now = 0;
    double before = 0;
    for (const CInstrument* member : index.members) {
        now += priceOf(*member) * member->GetProfile().shares;
        before += member->Current().reference * member->GetProfile().shares;
    }
    return index.Current().reference * now / before;
}

// The values lie row after row in one flat list, so the newest row is the last `width` of them:
// with 3 fields, the last 3 of 12 values. For an empty series the width is 0 and no values are
// copied.
FieldSeries NewestRow(const FieldSeries& series)
{
    const auto width = series.size() > 0 ? series.fields.size() : 0;
    return {series.fields, SharedSeries(std::vector(series.values.end() - width, series.values.end()))};
}

}  // namespace

void CStatistics::FollowMembers()
{
    // The model gets the level that follows from the members' fair prices, not from their trades.
    // A halted member counts with its last or reference price, and the others are held within the
    // day's limits.
    const double level = WeightedLevel(*m_market, [this](const CInstrument& member) -> double {
        const Quote& quote = member.Current();
        if (quote.state == TradingState::Halted)
            return quote.LastOrReference();
        return std::clamp<double>(m_model.FairPrice(member), quote.limitDown, quote.limitUp);
    });
    m_model.SetIndexLevel(level / PriceScale(m_market->Attr()));
}

void CStatistics::RecordIndexTrades(int seconds)
{
    // Both ends of the stocks' hours are included. Only trades and quotes of the indices are made
    // here, while RecordIndex also adds the rows of the other series.
    if (seconds < STOCKS_OPEN || seconds > STOCKS_CLOSE)
        return;
    for (CInstrument* index : m_indices) {
        const MarketBreadth stocks = BreadthOfMembers(*index);
        TradeIndex(*index, stocks, WithWarrants(*index, stocks), seconds);
    }
}

// RecordIndex adds a record to each series of an index. While the market is not live, most series of sector indices get
// a record only once a minute.
void CStatistics::RecordIndex(CInstrument& index, int seconds)
{
    // Both versions are needed: level and turnover start from the stocks alone, while inner and
    // outer volume and BREADTH_SERIES include warrants. RecordMarket writes the breadth without
    // warrants to series of its own.
    const MarketBreadth stocks = BreadthOfMembers(index);
    const MarketBreadth withWarrants = WithWarrants(index, stocks);
    TradeIndex(index, stocks, withWarrants, seconds);

    const bool isMarket = index.Attr().type == SymbolType::MarketIndex;
    if (!isMarket && !AreBooksFresh(seconds))
        return;
    const MemberBooks books = BooksOfMembers(index);
    RecordBreadth(index, withWarrants, BREADTH_SERIES, seconds);
    RecordMemberBooks(index, books, seconds);
    if (isMarket)
        RecordMarket(index, stocks, books.all, seconds);
}

// `stocks` is a copy, so the caller's breadth stays without warrants. For a sector index OthersOf
// finds nothing, and the breadth comes back unchanged.
MarketBreadth CStatistics::WithWarrants(const CInstrument& index, MarketBreadth stocks) const
{
    for (const int subType : {SubType::CallWarrant, SubType::PutWarrant}) {
        for (const CInstrument* warrant : OthersOf(index, subType))
            stocks.Add(warrant->Current());
    }
    return stocks;
}

void CStatistics::TradeIndex(CInstrument& index, const MarketBreadth& stocks, const MarketBreadth& withWarrants,
                             int seconds)
{
    const double level =
        WeightedLevel(index, [](const CInstrument& member) { return member.Current().LastOrReference(); });
    // Funds and warrants add to the turnover of a market index only. For other indices
    // TurnoverOfOthers returns 0.
    double allTurnover = stocks.activity.turnover;
    for (const int subType : {SubType::Fund, SubType::CallWarrant, SubType::PutWarrant})
        allTurnover += TurnoverOfOthers(index, subType);
    const int turnover = WholeAmount(allTurnover);
    Quote quote = index.Current();
    // An index has no trades of its own, so the volume of its record is the growth of the turnover
    // since the last one: from 1500 to 1520 gives 20. Once the turnover is held at MOST_TURNOVER,
    // further records have volume 0.
    const Trade trade{.time = seconds,
                      .price = static_cast<int>(std::lround(level)),
                      .volume = turnover - quote.totalVolume,
                      .totalVolume = turnover,
                      .bid = NO_VALUE,
                      .ask = NO_VALUE,
                      .side = TradeSide::Neither};
    ApplyTrade(quote, trade, trade.volume * DOLLARS_PER_INDEX_UNIT);
    // These are set after ApplyTrade, so that the published quote holds the members' sums. The
    // trade itself belongs to neither side.
    quote.innerVolume = WholeAmount(std::round(withWarrants.innerTurnover));
    quote.outerVolume = WholeAmount(std::round(withWarrants.outerTurnover));
    m_floor.Publish(index, Lot::Board, quote, &trade);
}

// These indices have no members to add up, so breadth, books and activity are imagined, but go to
// the same series as for the other indices. Before an index has traded, it gets no rows.
void CStatistics::RecordIndexWithoutMembers(CInstrument& index, int seconds)
{
    if (!m_floor.IsTrading(index) || !index.Current().HasTraded())
        return;
    RecordBreadth(index, ImagineBreadth(index, seconds), BREADTH_SERIES, seconds);
    // Indices of mainland China have a leading indicator, which runs a little ahead of the index.
    if (index.Attr().exchange == Exchange::Shanghai || index.Attr().exchange == Exchange::Shenzhen) {
        const Quote& quote = index.Current();
        // The indicator adds a quarter of the move since the open: an open of 3000 and a last
        // price of 3100 give 3125. The integer division drops fractions, so a move of 3 adds
        // nothing.
        m_floor.PublishRow(index, TickSeries::DetailTrades,
                           {{Field::Time, seconds}, {Field::Last, quote.last + (quote.last - quote.open) / 4}});
    }
    if (index.Attr().type != SymbolType::QuantityIndex)
        return;
    const MemberBooks books = ImagineBooks(index, seconds);
    RecordMemberBooks(index, books, seconds);
    RecordOrders(index, TickSeries::Orders, ImagineActivity(index), books.all, seconds);
}

void CStatistics::RecordBreadth(CInstrument& index, const MarketBreadth& breadth, std::array<int, 4> series,
                                int seconds)
{
    using namespace Field;
    const auto [stocksAtBidAsk, amountsAtBidAsk, counts, turnovers] = series;
    const std::pair<int, double> time{Time, seconds};
    m_floor.PublishRow(index, stocksAtBidAsk,
                       {time, {StocksAtBid, breadth.atBid.count}, {StocksAtAsk, breadth.atAsk.count}});
    m_floor.PublishRow(
        index, amountsAtBidAsk,
        {time, {InnerVolume, std::round(breadth.innerTurnover)}, {OuterVolume, std::round(breadth.outerTurnover)}});
    m_floor.PublishRow(index, counts,
                       {time,
                        {Advancing, breadth.advancing.count},
                        {Declining, breadth.declining.count},
                        {Unchanged, breadth.unchanged.count},
                        {AtLimitUp, breadth.atLimitUp.count},
                        {AtLimitDown, breadth.atLimitDown.count}});
    m_floor.PublishRow(index, turnovers,
                       {time,
                        {AdvancingTurnover, breadth.advancing.turnover},
                        {DecliningTurnover, breadth.declining.turnover},
                        {LimitUpTurnover, breadth.atLimitUp.turnover},
                        {LimitDownTurnover, breadth.atLimitDown.turnover},
                        {UnchangedTurnover, breadth.unchanged.turnover}});
}

void CStatistics::RecordMemberBooks(CInstrument& index, const MemberBooks& books, int seconds)
{
    RecordBook(index, TickSeries::BookTotals, books.all, seconds);
    RecordBook(index, TickSeries::EffectiveBookTotals, books.effective, seconds);
    RecordBook(index, TickSeries::WeightedBookTotals, books.weighted, seconds);
}

void CStatistics::RecordMarket(CInstrument& index, const MarketBreadth& stocks, const WaitingOrders& stockBooks,
                               int seconds)
{
    RecordBreadth(index, stocks, BREADTH_SERIES_WITHOUT_WARRANTS, seconds);
    m_floor.PublishRow(
        index, TickSeries::HighsLows,
        {{Field::Time, seconds}, {Field::NewHighs, stocks.atHigh.count}, {Field::NewLows, stocks.atLow.count}});

    RecordOrders(index, TickSeries::StockOrders, stocks.activity, stockBooks, seconds);
    // The totals start with the stocks and grow with each fund and warrant in the loop, so they
    // can only be recorded after it. A segment without symbols still gets its row, from empty
    // sums.
    Activity all = stocks.activity;
    WaitingOrders allBooks = stockBooks;
    for (const auto& [series, subType] : {std::pair{TickSeries::FundOrders, SubType::Fund},
                                          {TickSeries::CallWarrantOrders, SubType::CallWarrant},
                                          {TickSeries::PutWarrantOrders, SubType::PutWarrant}}) {
        Activity segment;
        WaitingOrders segmentBooks;
        for (const CInstrument* other : OthersOf(index, subType)) {
            segment.Add(other->Current());
            segmentBooks.Add(*other);
            all.Add(other->Current());
            allBooks.Add(*other);
        }
        RecordOrders(index, series, segment, segmentBooks, seconds);
    }
    RecordOrders(index, TickSeries::Orders, all, allBooks, seconds);
    RecordOrders(index, TickSeries::MarketOrders, all, allBooks, seconds);
}

// The funds or warrants that trade on the index's market.
std::vector<CInstrument*> CStatistics::OthersOf(const CInstrument& index, int subType) const
{
    std::vector<CInstrument*> others;
    // For other kinds of index the list stays empty, and WithWarrants and TurnoverOfOthers rely on
    // that instead of checking the type themselves.
    if (index.Attr().type == SymbolType::MarketIndex)
        std::ranges::copy_if(m_fundsAndWarrants, std::back_inserter(others), [&](const CInstrument* other) {
            return other->Attr().subType == subType && other->Attr().subExchange == index.Attr().subExchange;
        });
    return others;
}

double CStatistics::TurnoverOfOthers(const CInstrument& index, int subType) const
{
    Activity activity;
    for (const CInstrument* other : OthersOf(index, subType))
        activity.Add(other->Current());
    return std::round(activity.turnover);
}

FieldValues CStatistics::NewestBreadth(const CInstrument& instrument)
{
    FieldValues values;
    // Any symbol may be passed. One that is not an index gives no fields.
    if (!IsIndex(instrument.Attr()))
        return values;
    for (const int series :
         {TickSeries::StocksAtBidAsk, TickSeries::Breadth, TickSeries::BreadthTurnover, TickSeries::BookTotals})
        CopyNewestRow(instrument, series, values);
    return values;
}

void CStatistics::ShowMarket(CInstrument& index)
{
    FieldValues values = NewestBreadth(index);
    CopyNewestRow(index, TickSeries::Orders, values);
    CopyNewestRow(index, TickSeries::HighsLows, values);

    // The index's turnover is that of the whole market: without funds and warrants that of the stocks is left.
    double stockTurnover = index.Current().totalVolume;
    for (const auto& [field, subType] : {std::pair{Field::FundTurnover, SubType::Fund},
                                         {Field::CallWarrantTurnover, SubType::CallWarrant},
                                         {Field::PutWarrantTurnover, SubType::PutWarrant}}) {
        values[field] = TurnoverOfOthers(index, subType);
        stockTurnover -= values[field];
    }
    // The index's turnover dates from its last record and is capped, while funds and warrants are
    // summed now, so the difference could fall below 0.
    values[Field::StockTurnover] = std::max(stockTurnover, 0.0);
    // Only m_market is compared with m_nearFutures. The basis is negative while the future stands
    // higher than the index.
    if (&index == m_market)
        values[Field::Basis] = Level(index) - Level(*m_nearFutures);
    m_floor.PublishFurther(index, std::move(values));
}

void CStatistics::ShowDetail()
{
    using namespace TickSeries;
    // Each detail series is paired with the market's series from which its row is copied.
    // DetailTrades is not among them, because its row is built from the quote below.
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

    // The order must match the fields named in the next statement. The factor 1.0 turns the ints
    // into doubles, since the braces allow no narrowing conversion.
    const std::vector<double> trade = {1.0 * quote.time, 1.0 * quote.last, 1.0 * quote.volume, 1.0 * quote.totalVolume};
    m_detail->ReplaceRows(DetailTrades,
                          {{Field::Time, Field::Last, Field::Volume, Field::TotalVolume}, SharedSeries(trade)});
    // Collects each series that is replaced, so that the one event at the end names them all.
    // Every one of them then holds at most one row, the newest.
    SeriesSet replaced = SeriesOf(DetailTrades);
    for (const auto& [detail, namesake] : NAMESAKES) {
        m_detail->ReplaceRows(detail, NewestRow(m_market->Series(namesake)));
        replaced.set(detail);
    }
    m_outbox.AddAbout(*m_detail, {.event = NyDEvent::SymbolChange, .detail = SeriesDetail{replaced}});
}
