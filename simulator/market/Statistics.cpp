/*
 * Produces the statistics that follow from other symbols' prices and books. OpenDay sorts the
 * day's instruments into lists by kind, and the later steps go through these lists. Record adds
 * rows to the series at a given second, and Show afterwards copies the newest values into the
 * quotes. OpenDay must come first, because it sets the pointers to the main symbols that Show
 * dereferences. Both publish through the trading floor, whose live state decides how often books
 * are counted.
 */
#include "simulator/market/Statistics.h"

#include "simulator/market/TradingHours.h"

namespace {

constexpr double AFTER_HOURS_SHARE = 0.003;  // volume of after-hours trading, as a part of the day's volume
constexpr int CAUGHT_UP_TRIAL_SECS = 20;

}  // namespace

CStatistics::CStatistics(CPriceModel& model, CTradingFloor& floor, COutbox& outbox)
    : m_model(model)
    , m_floor(floor)
    , m_outbox(outbox)
{
}

void CStatistics::OpenDay(const CInstrumentTable& table, std::uint64_t seed, int date)
{
    // One number drawn from the day's keys seeds the noise, so the order statistics of a day come
    // out the same each time.
    m_noiseSeed = CRandom(seed, date, "orders").Next();
    m_date = date;
    // Only the address is kept, as with the instruments in the lists, so the table must stay alive
    // until the next OpenDay.
    m_table = &table;
    m_market = table.Find(MARKET_INDEX_ID);
    m_otc = table.Find(OTC_INDEX_ID);
    m_detail = table.Find(DETAIL_INDEX_ID);
    m_nearFutures = table.Find(NEAR_FUTURES_ID);
    m_blockTables = table.Find(BLOCK_TABLES_ID);
    m_blockContracts = m_hongKong = {};
    // The lists are emptied first, or yesterday's pointers would remain beside today's.
    m_indices = m_indicesWithoutMembers = m_tradable = m_contracts = m_fundsAndWarrants = m_turnoverParts = {};
    for (CInstrument* instrument : table.Listed()) {
        const BaseAttr& attr = instrument->Attr();
        const Profile& profile = instrument->GetProfile();
        // Made-up symbols and mirrors enter none of the lists, so they get no statistics here and
        // are not counted in those of others.
        if (profile.isMadeUp || profile.pricing == Pricing::Mirror)
            continue;
        // The tests are independent of each other, so an instrument can enter several lists. An
        // index of type Index that is priced from its members is in both m_indices and
        // m_turnoverParts.
        const auto addIf = [instrument](std::vector<CInstrument*>& list, bool belongs) {
            if (belongs)
                list.push_back(instrument);
        };
        addIf(m_indices, profile.pricing == Pricing::Members);
        addIf(m_indicesWithoutMembers, profile.pricing == Pricing::Wander && IsIndex(attr));
        addIf(m_tradable, HasBook(attr) && attr.type != SymbolType::Rate && attr.exchange != Exchange::UnitedStates);
        // A last trading date of 0 marks a symbol that does not expire.
        addIf(m_contracts, attr.lastTradingDate != 0);
        addIf(m_fundsAndWarrants, attr.type == SymbolType::Stock && attr.subType != SubType::Common);
        addIf(m_turnoverParts, profile.sector != Profile::NO_SECTOR || attr.type == SymbolType::Index
                                   || attr.type == SymbolType::QuantityIndex);
        addIf(m_blockContracts, HasBlockTrades(attr));
        addIf(m_hongKong,
              IsHongKongStock(attr) || attr.type == SymbolType::TextPage
                  || (attr.exchange == Exchange::HongKong && (IsIndex(attr) || attr.type == SymbolType::Futures)));
    }
}

void CStatistics::Record(int seconds)
{
    RecordBooks(seconds);
    RecordTrialMatches(seconds);
    // Both ends are included, so the closing second still gets a row.
    if (STOCKS_OPEN <= seconds && seconds <= STOCKS_CLOSE) {
        for (CInstrument* index : m_indices)
            RecordIndex(*index, seconds);
    }
    // These indices are not bound to the stock session here; they only wait until the books are
    // fresh.
    if (AreBooksFresh(seconds)) {
        for (CInstrument* index : m_indicesWithoutMembers)
            RecordIndexWithoutMembers(*index, seconds);
    }
    RecordContracts(seconds);
    RecordBlockTrades(seconds);
}

void CStatistics::Show()
{
    ShowMarket(*m_market);
    ShowMarket(*m_otc);
    ShowDetail();
    ShowContracts();
    ShowBlockTables();
    ShowHongKong();

    // Read after ShowMarket has run for both markets. The sum of the two turnovers is the whole
    // that each share refers to.
    const double whole = m_market->Current().tradedValue + m_otc->Current().tradedValue;
    for (CInstrument* part : m_turnoverParts) {
        FieldValues values = NewestBreadth(*part);
        // In percent: a part with 30 of a whole of 400 gets 7.5. Before any turnover the field is
        // left out, which avoids a division by zero.
        if (whole > 0)
            values[Field::TurnoverShare] = 100 * part->Current().tradedValue / whole;
        if (part->Attr().type == SymbolType::QuantityIndex)
            CopyNewestRow(*part, TickSeries::Orders, values);
        // The time of the odd-lot quote tells whether the after-hours match has been reached.
        // Rounding up gives at least 1 once the symbol has traded: a volume of 1500 makes 4.5,
        // shown as 5.
        if (part->HasOddLots() && part->Current(Lot::Odd).time >= AFTER_HOURS_MATCH)
            values[Field::AfterHoursVolume] = std::ceil(part->Current().totalVolume * AFTER_HOURS_SHARE);
        // All fields of a symbol are gathered first and published in one call; a symbol without
        // any is skipped.
        if (!values.empty())
            m_floor.PublishFurther(*part, std::move(values));
    }
}

// AreBooksFresh returns true if the order books are up to date. While the market is not live, they are updated only
// once a minute.
bool CStatistics::AreBooksFresh(int seconds) const
{
    return m_floor.IsLive() || seconds % 60 == 0;
}

void CStatistics::RecordBooks(int seconds)
{
    if (!AreBooksFresh(seconds))
        return;
    for (CInstrument* instrument : m_tradable) {
        const BaseAttr& attr = instrument->Attr();
        // the books of options are counted only once a minute, because there are so many
        const bool isDue = attr.strike == 0 || seconds % 60 == 0;
        // Halted symbols and those outside their sessions get no row, so their series have gaps
        // there instead of repeated books.
        if (!isDue || instrument->Current().state == TradingState::Halted || !IsInSession(attr.sessions, seconds))
            continue;
        // While the market is not live, the book is laid just before it is counted, so that the
        // totals belong to this second.
        if (!m_floor.IsLive())
            m_floor.LayBook(*instrument, Lot::Board);
        WaitingOrders book;
        book.Add(*instrument);
        RecordBook(*instrument, TickSeries::BookTotals, book, seconds);
    }
}

// RecordTrialMatches makes the order books of the opening auction if the market simulates the morning in one go.
void CStatistics::RecordTrialMatches(int seconds)
{
    // Runs only for the time before the open, and only at every 20th second, to limit the work
    // when a morning is caught up.
    if (m_floor.IsLive() || seconds >= STOCKS_OPEN || seconds % CAUGHT_UP_TRIAL_SECS != 0)
        return;
    for (CInstrument* instrument : m_tradable) {
        // Other states are passed over, so a symbol that is not in its opening auction keeps the
        // book it has.
        if (instrument->Current().state == TradingState::OpeningAuction)
            m_floor.LayBook(*instrument, Lot::Board);
    }
}

void CStatistics::RecordBook(CInstrument& instrument, int series, const WaitingOrders& book, int seconds)
{
    m_floor.PublishRow(instrument, series,
                       {{Field::Time, seconds},
                        {Field::BookBidVolume, std::round(book.bidVolume)},
                        {Field::BookBidAmount, std::round(book.bidAmount)},
                        {Field::BookAskVolume, std::round(book.askVolume)},
                        {Field::BookAskAmount, std::round(book.askAmount)}});
}

// Counts the orders of each side: those that were filled, those in the book, and others that were withdrawn or wait
// beyond the fifth level. Of the last kind there are about as many as were filled.
void CStatistics::RecordOrders(CInstrument& instrument, int series, const Activity& traded,
                               const WaitingOrders& waiting, int seconds)
{
    using namespace Field;
    constexpr double VOLUME_OF_WAITING_ORDER = 4;
    constexpr double AT_LIMIT = 0.07;
    constexpr double FILLED_ORDERS_PER_TRADE = 1.25;
    // A slow wave of its own for each instrument, with a new random value every two hours. It is
    // added on one side and subtracted on the other, so buyers and sellers drift apart: at 0.05,
    // 2.15 units are ordered to buy and 2.05 to sell for each unit traded.
    const double lean = 0.05 * SmoothNoise(m_noiseSeed + instrument.Attr().handle, seconds / 7200.0);
    const double buyVolume = std::round(traded.volume * (ORDERED_PER_TRADED + lean) + waiting.bidVolume);
    const double sellVolume = std::round(traded.volume * (ORDERED_PER_TRADED - lean) + waiting.askVolume);
    // Here the lean has the opposite sign to that of the volume, so the side with more volume has
    // fewer and larger orders. Example without lean: 100 units in 40 trades with 200 waiting give
    // a volume of 210 + 200 = 410 and 68 + 50 = 118 orders.
    const double buyCount =
        std::ceil(traded.trades * (ORDERS_PER_TRADE - lean) + waiting.bidVolume / VOLUME_OF_WAITING_ORDER);
    const double sellCount =
        std::ceil(traded.trades * (ORDERS_PER_TRADE + lean) + waiting.askVolume / VOLUME_OF_WAITING_ORDER);
    // Averages are whole hundredths: 410 units in 118 orders give 347, meaning 3.47. A count of 0
    // is treated as 1, so a symbol without orders gets 0.
    const auto hundredthsEach = [](double sum, double count) { return std::round(100 * sum / std::max(1.0, count)); };
    // The fields that all symbols share are written once here; the callers append the pairs that
    // only their kind has.
    const auto publish = [&](auto... more) {
        m_floor.PublishRow(instrument, series,
                           {{Time, seconds},
                            {BuyOrderVolume, buyVolume},
                            {BuyOrderCount, buyCount},
                            {SellOrderVolume, sellVolume},
                            {SellOrderCount, sellCount},
                            {TradedVolume, traded.volume},
                            {TradeCount, traded.trades},
                            {VolumePerBuyOrder, hundredthsEach(buyVolume, buyCount)},
                            {VolumePerSellOrder, hundredthsEach(sellVolume, sellCount)},
                            {VolumePerTrade, hundredthsEach(traded.volume, traded.trades)},
                            more...});
    };
    const auto part = [](int field, double share, double whole) { return std::pair(field, std::round(share * whole)); };
    // Orders at the limit price hold about 7 percent of an index's volume but half that share of
    // its count, so they are larger than average. Other symbols get the number of filled orders
    // instead: 40 trades make about 50 on each side.
    if (IsIndex(instrument.Attr()))
        publish(part(LimitBuyOrderVolume, AT_LIMIT + lean / 4, buyVolume),
                part(LimitBuyOrderCount, AT_LIMIT / 2, buyCount),
                part(LimitSellOrderVolume, AT_LIMIT - lean / 4, sellVolume),
                part(LimitSellOrderCount, AT_LIMIT / 2, sellCount));
    else
        publish(part(BuyMatchCount, FILLED_ORDERS_PER_TRADE - lean, traded.trades),
                part(SellMatchCount, FILLED_ORDERS_PER_TRADE + lean, traded.trades));
}

void CStatistics::CopyNewestRow(const CInstrument& instrument, int series, FieldValues& values)
{
    const FieldSeries rows = instrument.Series(series);
    for (const int field : rows.fields) {
        // The time belongs to the row and not to the statistics, so it is left out. Fields that
        // `values` already holds are overwritten.
        if (field != Field::Time)
            values[field] = rows.Get(rows.size() - 1, field);
    }
}

double CStatistics::Level(const CInstrument& instrument)
{
    // Dividing by the scale gives points or dollars, so that symbols with different price scales
    // can be compared.
    return instrument.Current().LastOrReference() / PriceScale(instrument.Attr());
}
