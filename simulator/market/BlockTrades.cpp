// CStatistics: block trades in futures and options. They are made outside the order book, and do not count towards a
// contract's volume.

#include "simulator/market/Statistics.h"

namespace {

constexpr int LEAST_DAILY_CONTRACTS = 3000;
constexpr int ORDERED_COMBINATIONS = 5;
// The time divided by this goes into the seeds for waiting orders, so they stay the same for one
// such span and are then drawn anew.
constexpr int ORDER_LIFE_SECS = 120;
constexpr double TRADE_CHANCE = 0.7;  // chance of a trade in each minute
constexpr double COMBINATION_CHANCE = 0.3;

int DrawBlockVolume(CRandom& random)
{
    // Gives 100 to 400 contracts in steps of 10.
    return 100 + 10 * random.Below(31);
}

bool IsQuoted(const CInstrument& contract)
{
    // Both sides are needed: the callers read the best bid and the best ask without a further
    // check.
    const Quote& quote = contract.Current();
    return quote.state == TradingState::Open && quote.bids[0].price != NO_VALUE && quote.asks[0].price != NO_VALUE;
}

double NewestOrZero(const FieldSeries& rows, int field)
{
    // Rows carry running totals, so the next row goes on from the newest one. An empty series
    // starts from zero.
    return rows.size() > 0 ? rows.Get(rows.size() - 1, field) : 0;
}

}  // namespace

bool CStatistics::HasBlockTrades(const BaseAttr& attr)
{
    return attr.exchange == Exchange::TaiwanFutures && attr.readId.empty()
           && attr.averageVolume >= LEAST_DAILY_CONTRACTS;
}

// Draws the contract of a block trade: often the near futures, which are listed first.
CInstrument& CStatistics::DrawBlockContract(CRandom& random) const
{
    // With ten contracts the first one has a chance of 0.3 + 0.7 / 10 = 0.37. The list must not be
    // empty.
    return *m_blockContracts[random.Chance(0.3) ? 0 : random.Below(static_cast<int>(m_blockContracts.size()))];
}

void CStatistics::RecordBlockTrades(int seconds)
{
    if (seconds % 60 != 0)
        return;
    // The time is in the seed, so a minute gives the same draws again as long as m_noiseSeed is
    // the same.
    CRandom random(m_noiseSeed, "blocks", seconds);
    if (CInstrument& contract = DrawBlockContract(random); random.Chance(TRADE_CHANCE) && IsQuoted(contract))
        RecordBlockTrade(contract, seconds, random);
    if (random.Chance(COMBINATION_CHANCE))
        RecordCombination(seconds, random);
}

void CStatistics::RecordBlockTrade(CInstrument& contract, int seconds, CRandom& random)
{
    using namespace Field;
    const Quote& quote = contract.Current();
    const bool isPurchase = random.Chance(0.5);
    const int volume = DrawBlockVolume(random);
    // The trade goes to the contract's own series and to the table of all contracts, each with its
    // own running total: with 300 and 900 before, a trade of 100 gives 400 and 1000.
    for (CInstrument* holder : {&contract, m_blockTables}) {
        m_floor.PublishRow(*holder, TickSeries::BlockTrades,
                           {{Time, seconds},
                            {ID, contract.Attr().handle},
                            {Last, (isPurchase ? quote.asks : quote.bids)[0].price},
                            {Bid, quote.bids[0].price},
                            {Ask, quote.asks[0].price},
                            {Volume, volume},
                            {TotalVolume, NewestOrZero(holder->Series(TickSeries::BlockTrades), TotalVolume) + volume},
                            {Side, isPurchase ? TradeSide::AtAsk : TradeSide::AtBid}});
    }

    // Adds the orders that led to the trade. On the side that waited there was one more order, which was not filled.
    const FieldSeries orders = contract.Series(TickSeries::BlockOrders);
    const auto plus = [&](int field, int more) { return std::pair(field, NewestOrZero(orders, field) + more); };
    // If a purchase of 200 leaves 150 unfilled, the buy side grows by 200 in 1 order and the sell
    // side by 350 in 2.
    const int unfilled = DrawBlockVolume(random);
    m_floor.PublishRow(contract, TickSeries::BlockOrders,
                       {{Time, seconds},
                        plus(BuyOrderVolume, volume + (isPurchase ? 0 : unfilled)),
                        plus(BuyOrderCount, isPurchase ? 1 : 2),
                        plus(SellOrderVolume, volume + (isPurchase ? unfilled : 0)),
                        plus(SellOrderCount, isPurchase ? 2 : 1)});
}

void CStatistics::RecordCombination(int seconds, CRandom& random)
{
    using namespace Field;
    const CInstrument* bought = &DrawBlockContract(random);
    const CInstrument* sold = &DrawBlockContract(random);
    // The two draws may hit the same contract, and both legs need prices. No row has been written
    // yet, so a combination is never left with one leg.
    if (bought == sold || !IsQuoted(*bought) || !IsQuoted(*sold))
        return;
    // Taken before the first leg is published. Read inside the loop, it would give the second leg
    // a number of its own.
    const double number = NewestOrZero(m_blockTables->Series(TickSeries::CombinationTrades), CombinationNumber) + 1;
    const int volume = DrawBlockVolume(random);
    // The bought leg pays the ask, the sold leg gets the bid.
    for (const CInstrument* leg : {bought, sold}) {
        m_floor.PublishRow(*m_blockTables, TickSeries::CombinationTrades,
                           {{Time, seconds},
                            {ID, leg->Attr().handle},
                            {Last, (leg == bought ? leg->Current().asks : leg->Current().bids)[0].price},
                            {Volume, volume},
                            {CombinationNumber, number}});
    }
}

void CStatistics::AddBlockBook(const CInstrument& contract, FieldValues& values) const
{
    // The fields of a side must be numbered level after level, because the level is added to the
    // field of the best one.
    const auto addSide = [&](const auto& side, int priceField, int volumeField) {
        for (int level = 0; level < std::ssize(side) && side[level].price != NO_VALUE; ++level) {
            // The seed has the price, not the level, so a price keeps its volume when it moves to
            // another place in the book.
            CRandom random(m_noiseSeed, contract.Attr().handle, side[level].price, m_floor.GetTime() / ORDER_LIFE_SECS);
            values[priceField + level] = side[level].price;
            values[volumeField + level] = DrawBlockVolume(random);
        }
    };
    addSide(contract.Current().bids, Field::BlockBidPrice1, Field::BlockBidVolume1);
    addSide(contract.Current().asks, Field::BlockAskPrice1, Field::BlockAskVolume1);
}

void CStatistics::ShowBlockTables()
{
    using namespace Field;
    std::vector<double> quotes;
    for (const CInstrument* contract : m_blockContracts) {
        const QuoteSnapshot shown = contract->Snapshot();
        quotes.push_back(contract->Attr().handle);
        // These are the block orders that AddBlockBook sets at the best prices, not the volumes in
        // the contract's own order book.
        for (const int field : {BlockBidPrice1, BlockBidVolume1, BlockAskPrice1, BlockAskVolume1})
            quotes.push_back(shown.FurtherField(field));
    }
    // The rows lie flat in one vector, five numbers each, in the order of these fields.
    m_blockTables->ReplaceRows(TickSeries::BlockQuotes,
                               {{ID, Bid, BestBidVolume, Ask, BestAskVolume}, SharedSeries(std::move(quotes))});

    std::vector<double> orders;
    CRandom random(m_noiseSeed, "combinations", m_floor.GetTime() / ORDER_LIFE_SECS);
    for (int number = 1; number <= ORDERED_COMBINATIONS; ++number) {
        const CInstrument* bought = &DrawBlockContract(random);
        const CInstrument* sold = &DrawBlockContract(random);
        // Drawn before the check, so that a pair which is left out does not shift the draws for
        // the next ones.
        const double volume = DrawBlockVolume(random);
        if (bought == sold || !IsQuoted(*bought) || !IsQuoted(*sold))
            continue;
        // A waiting order buys at the bid and sells at the ask, the other way round from the
        // trades in RecordCombination. The number of a pair that is left out stays unused, so 1,
        // 3, 4 can occur.
        orders.insert(orders.end(), {1.0 * bought->Attr().handle, OrderSide::Bid, 1.0 * bought->Current().bids[0].price,
                                     volume, 1.0 * number});
        orders.insert(orders.end(), {1.0 * sold->Attr().handle, OrderSide::Ask, 1.0 * sold->Current().asks[0].price,
                                     volume, 1.0 * number});
    }
    m_blockTables->ReplaceRows(TickSeries::CombinationOrders, {{ID, Field::BookSide, Last, Volume, CombinationNumber},
                                                               SharedSeries(std::move(orders))});

    Quote quote = m_blockTables->Current();
    quote.time = m_floor.GetTime();
    m_floor.Publish(*m_blockTables, Lot::Board, quote);
    m_outbox.NoteTicks(*m_blockTables, SeriesOf(TickSeries::BlockQuotes, TickSeries::CombinationOrders));
}
