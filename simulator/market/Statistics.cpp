#include "simulator/market/Statistics.h"

#include "simulator/market/TradingHours.h"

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
    m_indices = m_indicesWithoutMembers = m_tradable = m_contracts = m_fundsAndWarrants = m_turnoverParts = {};
    for (CInstrument* instrument : table.Listed()) {
        const BaseAttr& attr = instrument->Attr();
        const Profile& profile = instrument->GetProfile();
        if (profile.isMadeUp || profile.pricing == Pricing::Mirror)
            continue;
        const auto addIf = [instrument](std::vector<CInstrument*>& list, bool belongs) {
            if (belongs)
                list.push_back(instrument);
        };
        addIf(m_indices, profile.pricing == Pricing::Members);
        addIf(m_indicesWithoutMembers, profile.pricing == Pricing::Wander && !HasBook(attr));
        addIf(m_tradable, !attr.tradeCode.empty());
        addIf(m_contracts, attr.lastTradingDate != 0);
        addIf(m_fundsAndWarrants, attr.type == SymbolType::Stock && attr.subType != SubType::Common);
        addIf(m_turnoverParts, profile.sector != Profile::NO_SECTOR || attr.type == SymbolType::Index);
    }
}

void CStatistics::Record(int seconds)
{
    RecordBooks(seconds);
    if (STOCKS_OPEN <= seconds && seconds <= STOCKS_CLOSE) {
        for (CInstrument* index : m_indices)
            RecordIndex(*index, seconds);
    }
    if (AreBooksFresh(seconds)) {
        for (CInstrument* index : m_indicesWithoutMembers)
            RecordIndexWithoutMembers(*index, seconds);
    }
    RecordContracts(seconds);
}

void CStatistics::Show()
{
    ShowMarket(*m_market);
    ShowMarket(*m_otc);
    ShowDetail();
    ShowContracts();

    const double whole = m_market->Current().tradedValue + m_otc->Current().tradedValue;
    for (CInstrument* part : m_turnoverParts) {
        FieldValues values = NewestBreadth(*part);
        if (whole > 0)
            values[Field::TurnoverShare] = 100 * part->Current().tradedValue / whole;
        if (!values.empty())
            m_floor.PublishFurther(*part, std::move(values));
    }
}

// While nobody looks, trades leave the books alone; these are then laid anew once a minute.
bool CStatistics::AreBooksFresh(int seconds) const
{
    return m_floor.IsLive() || seconds % 60 == 0;
}

void CStatistics::RecordBooks(int seconds)
{
    if (!AreBooksFresh(seconds))
        return;
    for (CInstrument* instrument : m_tradable) {
        const char state = instrument->Current().state;
        if (state == TradingState::Halted || !IsInSession(instrument->Attr().sessions, seconds))
            continue;
        if (!m_floor.IsLive())
            m_floor.LayBook(*instrument, Lot::Board);
        WaitingOrders book;
        book.Add(*instrument);
        RecordBook(*instrument, TickSeries::BookTotals, book, seconds);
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

// The orders of a side are those that were filled, those that wait in the book, and those that were
// withdrawn or lie beyond the fifth level: about as many again as were filled.
void CStatistics::RecordOrders(CInstrument& instrument, int series, const Activity& traded,
                               const WaitingOrders& waiting, int seconds)
{
    using namespace Field;
    constexpr double VOLUME_OF_WAITING_ORDER = 4;
    const double lean = 0.05 * SmoothNoise(m_noiseSeed + instrument.Attr().handle, seconds / 7200.0);
    const double buyVolume = std::round(traded.volume * (ORDERED_PER_TRADED + lean) + waiting.bidVolume);
    const double sellVolume = std::round(traded.volume * (ORDERED_PER_TRADED - lean) + waiting.askVolume);
    const double buyCount =
        std::ceil(traded.trades * (ORDERS_PER_TRADE - lean) + waiting.bidVolume / VOLUME_OF_WAITING_ORDER);
    const double sellCount =
        std::ceil(traded.trades * (ORDERS_PER_TRADE + lean) + waiting.askVolume / VOLUME_OF_WAITING_ORDER);
    const auto hundredthsEach = [](double sum, double count) { return std::round(100 * sum / std::max(1.0, count)); };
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
                        {VolumePerTrade, hundredthsEach(traded.volume, traded.trades)}});
}

void CStatistics::CopyNewestRow(const CInstrument& instrument, int series, FieldValues& values)
{
    const FieldSeries rows = instrument.Series(series);
    for (const int field : rows.fields) {
        if (field != Field::Time)
            values[field] = rows.Get(rows.size() - 1, field);
    }
}

double CStatistics::Level(const CInstrument& instrument)
{
    return instrument.Current().LastOrReference() / PriceScale(instrument.Attr());
}
