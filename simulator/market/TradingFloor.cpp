/*
 * Carries out trades, order books and state changes for one symbol at a time, at prices taken from
 * the model's fair price and the symbol's own `motion`. A trade goes through Execute, which
 * changes a copy of the current quote and hands it to Publish; LayBook and SetState work on a copy
 * in the same way. Publish stores the quote, passes it on to the symbols that mirror this one and,
 * while the floor is live, reports it to the outbox and the listeners. The time of a trade is the
 * shared `m_seconds`, so SetTime has to come first. The two night functions borrow that clock and
 * put it back before they lay the order book.
 */
#include "simulator/market/TradingFloor.h"

#include "simulator/catalog/OtherMarkets.h"
#include "simulator/market/Bills.h"
#include "simulator/market/TradingHours.h"

#include <algorithm>
#include <utility>

namespace {

// The auctions' parts of a day's usual volume.
constexpr double OPENING_AUCTION_SHARE = 0.025;
constexpr double CLOSING_AUCTION_SHARE = 0.06;

// The chance that a board trade in TradeAtTouch is followed by a trade of odd lots, as long as
// their session is on.
constexpr double ODD_TRADE_CHANCE = 0.2;
constexpr int MOST_ODD_SHARES = 999;
// Keeps a day's total volume within a 32-bit int, which ends at 2,147,483,647. Execute cuts the
// volume of a trade to what is left.
constexpr int MOST_TOTAL_VOLUME = 2'000'000'000;

// The series that Publish notes as changed after a board trade. A trade of odd lots uses
// ODD_SERIES instead.
constexpr SeriesSet BOARD_SERIES =
    SeriesOf(TickSeries::Trades, TickSeries::Minutes, TickSeries::ChartMinutes, TickSeries::VolumeByPrice,
             TickSeries::MinuteStatistics, TickSeries::SpecialTrades, TickSeries::BookEntries, TickSeries::BrokerQuotes,
             TickSeries::SimulatedMatches);
constexpr SeriesSet ODD_SERIES = SeriesOf(TickSeries::OddTrades, TickSeries::OddMinutes, TickSeries::OddPriceGap);

bool IsAuction(char state)
{
    return state == TradingState::OpeningAuction || state == TradingState::ClosingAuction;
}

// Draws whether the next trade is a purchase or a sale. The nearer the fair price is to the ask, the likelier is a
// purchase.
char DrawSide(Touch touch, double fairPrice, CRandom& random)
{
    // Drawn before the test below, so a call uses up one random number even when a side is
    // missing.
    const double draw = random.Uniform();
    // Without an ask the trade can only be at the bid, and the other way round. When both are
    // missing, the result is AtBid.
    if (touch.ask == NO_VALUE || touch.bid == NO_VALUE)
        return touch.ask == NO_VALUE ? TradeSide::AtBid : TradeSide::AtAsk;
    // With a bid of 100, an ask of 101 and a fair price of 100.25, nearness is 0.25 and the chance
    // of a purchase 0.1 + 0.2 = 0.3. At the bid itself it is still 0.1, and at the ask 0.9.
    const double nearness = (fairPrice - touch.bid) / (touch.ask - touch.bid);
    return draw < 0.1 + 0.8 * nearness ? TradeSide::AtAsk : TradeSide::AtBid;
}

// The best prices of a spread. Selling it buys the near contract and sells the far one, each at the price that waits
// there.
Touch TouchOfLegs(Touch near, Touch far)
{
    // A side that lacks either of its two prices is missing as a whole. Near 100/101 and far 98/99
    // give a bid of 98 - 101 = -3 and an ask of 99 - 100 = -1, so prices of spreads can be
    // negative.
    const auto difference = [](int price, int taken) {
        return price == NO_VALUE || taken == NO_VALUE ? NO_VALUE : price - taken;
    };
    return {difference(far.bid, near.ask), difference(far.ask, near.bid)};
}

// The clamp turns a draw below one share into 1 and cuts a very large one to 999.
int DrawOddShares(CRandom& random)
{
    return std::clamp(static_cast<int>(180 * random.Skewed(1.1)), 1, MOST_ODD_SHARES);
}

}  // namespace

// Only references are kept, so the model, the outbox and the list of listeners must outlive the
// floor. A listener that is added to the list later is told too.
CTradingFloor::CTradingFloor(const CPriceModel& model, COutbox& outbox, const std::vector<IMarketListener*>& listeners)
    : m_model(model)
    , m_outbox(outbox)
    , m_listeners(listeners)
{
}

// Both tests are needed: ScheduledState gives Open from the first session's start on, also in a
// pause between two sessions.
bool CTradingFloor::IsTrading(const CInstrument& instrument) const
{
    return instrument.Current().state == TradingState::Open && IsInSession(instrument.Attr().sessions, m_seconds);
}

void CTradingFloor::TradeAtTouch(CInstrument& instrument, double sizeFactor)
{
    // Publish hands a mirror its quotes, so it makes no trades of its own.
    if (instrument.GetProfile().pricing == Pricing::Mirror)
        return;
    m_model.Walk(instrument);
    const BaseAttr& attr = instrument.Attr();
    CRandom& random = instrument.motion.trades;
    const double fairPrice = m_model.FairPrice(instrument);
    // A slow wave that gives the symbol busier and quieter stretches. It depends on the seed and
    // the time alone: noise of 0 gives a factor of about 0.89, noise of 1 about 1.39.
    const double ownWave = std::exp(0.45 * SmoothNoise(instrument.motion.waveSeed, m_seconds / 100.0) - 0.12);
    const double size = instrument.motion.tradeSize * sizeFactor * m_model.Excitement() * ownWave * random.Skewed(1.2);
    // Rounds to the nearest whole number, but to no less than 1: a size of 0.3 becomes 1, and 2.5
    // becomes 3. A symbol without a usual volume trades with volume 0.
    const int volume = attr.averageVolume == 0 ? 0 : std::max(1, static_cast<int>(size + 0.5));
    if (attr.type == SymbolType::BillTrades)
        return TradeBill(instrument, fairPrice, volume);
    // Without an order book there is no bid or ask to trade at, so the fair price itself is
    // rounded and the trade has no side.
    if (!HasBook(attr))
        return Execute(instrument, Lot::Board, {}, NearestPrice(attr, fairPrice), volume, TradeSide::Neither);

    const Touch touch = TouchOf(instrument, fairPrice);
    // Rates trade at the bid without a draw.
    const char side = attr.type == SymbolType::Rate ? char{TradeSide::AtBid} : DrawSide(touch, fairPrice, random);
    Execute(instrument, Lot::Board, touch, side == TradeSide::AtBid ? touch.bid : touch.ask, volume, side);
    if (IsInSession(attr.oddSessions, m_seconds) && random.Chance(ODD_TRADE_CHANCE))
        TradeOddLot(instrument, fairPrice);
}

void CTradingFloor::TradeOddLot(CInstrument& instrument, double fairPrice)
{
    CRandom& random = instrument.motion.trades;
    // Worked out anew, because TouchOf reads the current board quote, which the board trade just
    // before has replaced.
    const Touch touch = TouchOf(instrument, fairPrice);
    const char side = DrawSide(touch, fairPrice, random);
    const int shares = DrawOddShares(random);
    Execute(instrument, Lot::Odd, touch, side == TradeSide::AtBid ? touch.bid : touch.ask, shares, side);
}

// Makes a bill trade. Unless it is amended later, it also moves the two rates of its tenor: the newest one and the
// day's average.
void CTradingFloor::TradeBill(CInstrument& bills, double fairRate, int volume)
{
    constexpr double PREMIUM_A_DAY = 3.3;
    constexpr double SCATTER = 25;
    constexpr int DAYS_OF_SHORTEST = 30 * BILL_RATE_MONTHS[0];
    const Quote& quote = bills.Current();
    // The bill is picked by the date and the number of trades made so far.
    const Bill bill = BillAt(quote.tradingDate, quote.tradeCount);
    // level: the present rate for the shortest tenor, on which all others are based. The reference of `bills` can come
    // from a bill of any tenor.
    const double level = bills.members[0]->Current().reference + fairRate - quote.reference;
    // A tenor 30 days longer than the shortest one adds 3.3 * 30 = 99 to the level, before the
    // scatter.
    int rate = NearestPrice(bills.Attr(), level + PREMIUM_A_DAY * (bill.tenorDays - DAYS_OF_SHORTEST)
                                              + SCATTER * bills.motion.trades.Normal());
    // A cancellation repeats the price and volume of the trade it cancels. Serials count from 1,
    // so serial 5 is trades[4]; that trade must already be stored.
    if (bill.remark == BillRemarkKind::Cancellation) {
        const Trade cancelled = bills.Snapshot().trades[bill.serial - 1];
        rate = cancelled.price;
        volume = cancelled.volume;
    }
    Execute(bills, Lot::Board, {}, rate, volume, TradeSide::Neither);
    if (!bill.isFinal)
        return;
    // The members lie in pairs: bucket 3 has its newest rate at index 6 and its average at index
    // 7. The newest rate must trade first, because its updated average is the price of the second
    // trade.
    CInstrument& newest = *bills.members[2 * bill.bucket];
    Execute(newest, Lot::Board, {}, rate, volume, TradeSide::Neither);
    Execute(*bills.members[2 * bill.bucket + 1], Lot::Board, {}, newest.Current().average, volume, TradeSide::Neither);
}

void CTradingFloor::TradeNight(CInstrument& instrument)
{
    constexpr int STEP_SECS = 300;
    const int session = instrument.Attr().sessions[0];
    // Sessions are multiples of five minutes, so the division leaves no remainder: 6.5 hours are
    // 23400 / 300 = 78 steps.
    const double steps = (SessionEnd(session) - SessionStart(session)) / STEP_SECS;
    Motion& motion = instrument.motion;
    // The walk is marked as done for the whole day, as the loop below adds its own steps to
    // `motion.walk`.
    motion.walkedUntil = SECONDS_PER_DAY;
    motion.tradeSize = instrument.Attr().averageVolume / steps;

    // TradeAtTouch takes the time of its trades from `m_seconds`, so the clock is moved through
    // the session and put back afterwards.
    const int now = std::exchange(m_seconds, SessionStart(session));
    // The end is included, so 78 steps make 79 trades, the last one at the close.
    for (; m_seconds <= SessionEnd(session); m_seconds += STEP_SECS) {
        // Independent steps add up by their squares, hence the root: with 100 steps each has a
        // tenth of the daily move, and together they come to about one daily move.
        motion.walk += instrument.GetProfile().dailyMove / std::sqrt(steps) * motion.trades.Normal();
        TradeAtTouch(instrument);
    }
    m_seconds = now;
    // Execute leaves the order book alone while the floor is not live, so it is laid once here,
    // around the final price.
    LayBook(instrument, Lot::Board);
}

void CTradingFloor::TradeUntilMorning(CInstrument& futures)
{
    constexpr int STEP_SECS = 30;
    constexpr double SHARE_OF_VOLUME = 0.4;
    constexpr double USUAL_MOVE = 0.005;
    const BaseAttr& attr = futures.Attr();
    const int start = SessionStart(attr.sessions[0]);
    // The night is made of sessions[0] before midnight and sessions[1] after it. From 15:00 to
    // 05:00 this gives (18000 + 86400 - 54000) / 30 = 1680 steps.
    const int steps = (SessionEnd(attr.sessions[1]) + SECONDS_PER_DAY - start) / STEP_SECS;
    const int reference = futures.Current().reference;
    // A reference of 20000 gives a usual move of 100, which over 1680 steps is about 2.4 a step.
    const double deviation = USUAL_MOVE * reference / std::sqrt(steps);
    Motion& motion = futures.motion;

    const int now = m_seconds;
    const double daySize = std::exchange(motion.tradeSize, SHARE_OF_VOLUME * attr.averageVolume / steps);
    // Makes the night start at the reference. The loop then lets this offset shrink, which leads
    // the price to the model's own.
    motion.offset = reference - m_model.FairPrice(futures);
    for (int step = 0; step < steps; ++step) {
        // Picks a second within the step but not its first, so the trades stay in order of time.
        // The remainder carries the clock past midnight: 86401 becomes 1.
        m_seconds = (start + step * STEP_SECS + 1 + motion.trades.Below(STEP_SECS - 1)) % SECONDS_PER_DAY;
        // Takes away an equal part of the offset for each step that is left. Without the random
        // part, 40 with four steps to go becomes 30, 20, 10 and 0. The last step removes all of
        // the old offset and leaves one random deviation.
        motion.offset += deviation * motion.trades.Normal() - motion.offset / (steps - step);
        TradeAtTouch(futures);
    }
    // Drops that last deviation, so the day goes on from the model's price and with its usual
    // trade size.
    motion.offset = 0;
    motion.tradeSize = daySize;
    m_seconds = now;
    LayBook(futures, Lot::Board);
}

void CTradingFloor::TradeAt(CInstrument& instrument, int price, int volume)
{
    const Quote& quote = instrument.Current();
    // A trade at the lower limit counts as a fall even if the last price was the same, which keeps
    // the fair price below it.
    const bool falls = price < quote.LastOrReference() || price == quote.limitDown;
    // The fair price is put just beyond the traded one. After a fall to 100 it is 99.6, so 100
    // lies on the side of the ask; after a rise to 100 it is 100.4, and 100 lies on the side of
    // the bid.
    const double fairPrice = price + (falls ? -0.4 : 0.4);
    // The offset stays, so later trades go on from this price.
    instrument.motion.offset += fairPrice - m_model.FairPrice(instrument);
    if (!HasBook(instrument.Attr()))
        return Execute(instrument, Lot::Board, {}, price, volume, TradeSide::Neither);
    Execute(instrument, Lot::Board, TouchOf(instrument, fairPrice), price, volume,
            falls ? TradeSide::AtAsk : TradeSide::AtBid);
    // Needed because Execute moves the order book only while live, and only that of the given lot.
    Requote(instrument);
}

void CTradingFloor::MatchOddLots(CInstrument& instrument)
{
    // Falls back on the reference price if the symbol has not traded today.
    const int price = instrument.Current().LastOrReference();
    Execute(instrument, Lot::Odd, TouchOf(instrument, price), price, DrawOddShares(instrument.motion.trades),
            TradeSide::Neither);
}

void CTradingFloor::Requote(CInstrument& instrument)
{
    if (!HasBook(instrument.Attr()) || instrument.GetProfile().pricing == Pricing::Mirror)
        return;
    LayBook(instrument, Lot::Board);
    if (instrument.HasOddLots())
        LayBook(instrument, Lot::Odd);
}

void CTradingFloor::LayBook(CInstrument& instrument, Lot lot)
{
    // A copy: nobody sees the new book until Publish stores it at the end.
    Quote quote = instrument.Current(lot);
    MoveBook(quote, TouchOf(instrument, QuotedPrice(instrument)), instrument.Attr(), lot, instrument.motion.book);
    StirBook(quote, instrument.motion.book);
    // Has to follow MoveBook, as the trial match records the best bid and ask of the new book.
    if (lot == Lot::Board && IsAuction(quote.state))
        SimulateMatch(instrument, quote);
    Publish(instrument, lot, quote);
}

void CTradingFloor::SetState(CInstrument& instrument, char state)
{
    const char before = instrument.Current().state;
    // A repeated call does nothing, so an auction cannot be held twice.
    if (state == before)
        return;
    // Held before the state changes, so that the loop below reads a quote that already has the
    // closing trade in it. Any other way out of the closing auction makes no trade.
    if (before == TradingState::ClosingAuction && state == TradingState::Closed)
        HoldAuction(instrument, CLOSING_AUCTION_SHARE);

    for (const Lot lot : {Lot::Board, Lot::Odd}) {
        if (lot == Lot::Odd && !instrument.HasOddLots())
            break;
        Quote quote = instrument.Current(lot);
        quote.state = state;
        // A trial match belongs to the auction that has just ended, so it is cleared with each
        // change of state.
        quote.simulated = {};
        // The settlement price comes from the fair price and can differ from the last trade.
        if (state == TradingState::Closed && instrument.Attr().exchange == Exchange::TaiwanFutures)
            quote.settlement = NearestPrice(instrument.Attr(), m_model.FairPrice(instrument));
        Publish(instrument, lot, quote);
    }

    // The other way round than at the close: the quote is set to Open first, and the opening trade
    // is then made on it.
    if (before == TradingState::OpeningAuction && state == TradingState::Open)
        HoldAuction(instrument, OPENING_AUCTION_SHARE);
}

void CTradingFloor::Publish(CInstrument& instrument, Lot lot, const Quote& quote, const Trade* trade)
{
    // Stored before anything is reported, so whoever is told can read the new quote.
    instrument.Publish(lot, quote, trade);
    // Mirrors can have mirrors of their own, so the links must not form a circle. An option among
    // them takes the index only as a level, without volumes.
    for (CInstrument* mirror : instrument.mirrors) {
        if (mirror->Attr().type == SymbolType::Option)
            PublishLevel(*mirror, quote, trade);
        else
            Publish(*mirror, lot, quote, trade);
    }
    // Stored quotes of hours that are simulated in one go are not reported. The calls for the
    // mirrors above stop here too.
    if (!m_isLive)
        return;
    if (trade)
        m_outbox.NoteTicks(instrument, lot == Lot::Board ? BOARD_SERIES : ODD_SERIES);
    else
        m_outbox.NoteChange(instrument);
    for (IMarketListener* listener : m_listeners)
        listener->OnQuoteChanged(instrument.Attr().handle, lot);
}

// Publishes the level of an index for the options' spot. The volume is left out: that of an index does not count
// contracts.
void CTradingFloor::PublishLevel(CInstrument& spot, Quote quote, const Trade* trade)
{
    // `quote` is a copy, so the index itself keeps its volumes.
    quote.volume = quote.totalVolume = quote.previousVolume = quote.innerVolume = quote.outerVolume = 0;
    quote.tradedValue = quote.priceTimesVolume = 0;
    Trade change = trade ? *trade : Trade();
    change.volume = change.totalVolume = 0;
    // The null pointer is passed on when there was no trade, so that Publish does not report
    // ticks.
    Publish(spot, Lot::Board, quote, trade ? &change : nullptr);
}

void CTradingFloor::PublishFurther(CInstrument& instrument, FieldValues values)
{
    // The symbol and its mirrors share one object, which is const because a change would show in
    // all of them.
    const auto shared = std::make_shared<const FieldValues>(std::move(values));
    instrument.SetFurther(shared);
    m_outbox.NoteChange(instrument);
    for (CInstrument* mirror : instrument.mirrors) {
        mirror->SetFurther(shared);
        m_outbox.NoteChange(*mirror);
    }
}

// Appends the row to the symbol and, through further calls, to its mirrors. Rows are stored at all
// times, but noted in the outbox only while live.
void CTradingFloor::PublishRow(CInstrument& instrument, int series, CInstrument::Row row)
{
    instrument.AppendRow(series, row);
    for (CInstrument* mirror : instrument.mirrors)
        PublishRow(*mirror, series, row);
    if (m_isLive)
        m_outbox.NoteTicks(instrument, SeriesOf(series));
}

// QuotedPrice returns the model's fair price. After the close it returns the last price, because the fair price goes on
// changing.
double CTradingFloor::QuotedPrice(const CInstrument& instrument) const
{
    const Quote& quote = instrument.Current();
    return quote.state == TradingState::Closed ? quote.LastOrReference() : m_model.FairPrice(instrument);
}

Touch CTradingFloor::TouchOf(const CInstrument& instrument, double fairPrice) const
{
    if (instrument.GetProfile().pricing == Pricing::Spread) {
        // A spread gets its prices from the order books of its two legs, each around its own
        // quoted price.
        const auto touchOf = [this](const CInstrument& leg) { return TouchOf(leg, QuotedPrice(leg)); };
        const Touch touch = TouchOfLegs(touchOf(*instrument.members[0]), touchOf(*instrument.members[1]));
        // If a leg lacks a price that is needed, the spread falls back on a touch around its own
        // fair price.
        if (touch.bid != NO_VALUE && touch.ask != NO_VALUE)
            return touch;
    }
    return TouchAround(fairPrice, instrument.Current(), *instrument.Attr().spreadRule);
}

int CTradingFloor::AuctionPrice(const CInstrument& instrument) const
{
    const Quote& quote = instrument.Current();
    // An auction cannot end outside the day's limits: a rounded fair price of 112 with an upper
    // limit of 110 gives 110.
    return std::clamp(NearestPrice(instrument.Attr(), m_model.FairPrice(instrument)), quote.limitDown, quote.limitUp);
}

void CTradingFloor::Execute(CInstrument& instrument, Lot lot, Touch touch, int price, int volume, char side)
{
    Quote quote = instrument.Current(lot);
    // With 1,999,999,990 traded so far, a trade of 50 is cut to 10. Once the limit is reached,
    // trades go on with volume 0.
    volume = std::min(volume, MOST_TOTAL_VOLUME - quote.totalVolume);
    const Trade trade{m_seconds, price, volume, quote.totalVolume + volume, touch.bid, touch.ask, side};
    ApplyTrade(quote, trade, instrument.Attr(), lot);
    if (m_isLive && HasBook(instrument.Attr())) {
        // The book is first moved to the touch of this trade, so that the volume is taken from the
        // orders that waited there.
        MoveBook(quote, touch, instrument.Attr(), lot, instrument.motion.book);
        TakeFromBook(quote, trade, instrument.motion.book);
    }
    // Follows ApplyTrade, because the trial match adds its shares to a total that includes this
    // trade.
    if (lot == Lot::Odd)
        SimulateOddMatch(instrument, quote, touch);
    Publish(instrument, lot, quote, &trade);
}

void CTradingFloor::HoldAuction(CInstrument& instrument, double shareOfDay)
{
    m_model.Walk(instrument);
    // With a usual volume of 10000, the opening auction has 250 times the random factor. The 1
    // added below keeps the trade from being empty.
    const double volume = instrument.Attr().averageVolume * shareOfDay * instrument.motion.trades.Skewed(0.4);
    Execute(instrument, Lot::Board, TouchOf(instrument, m_model.FairPrice(instrument)), AuctionPrice(instrument),
            1 + static_cast<int>(volume), TradeSide::Neither);
}

void CTradingFloor::SimulateMatch(CInstrument& instrument, Quote& quote)
{
    const double usual = instrument.Attr().averageVolume * OPENING_AUCTION_SHARE;
    // The first trial match of an auction starts from half the usual volume; later ones start from
    // the match before.
    const double before = quote.simulated.volume == NO_VALUE ? usual / 2 : quote.simulated.volume;
    // Goes at most 3% of the way to the usual volume. From 125 towards 250 that is at most 128.75,
    // which is cut to 128 and becomes 129 with the 1 added.
    const int volume = 1 + static_cast<int>(std::lerp(before, usual, 0.03 * instrument.motion.book.Uniform()));
    quote.simulated = {m_seconds, AuctionPrice(instrument), volume};
    PublishRow(instrument, TickSeries::TrialMatches,
               {{Field::Time, m_seconds},
                {Field::Last, quote.simulated.price},
                {Field::Bid, quote.bids[0].price},
                {Field::Ask, quote.asks[0].price},
                {Field::Volume, volume}});
}

// Shows a trial match of the next auction in the order book of odd lots, after each trade: odd lots are traded in
// auctions.
void CTradingFloor::SimulateOddMatch(CInstrument& instrument, Quote& quote, Touch touch)
{
    CRandom& random = instrument.motion.book;
    // With one side missing the match is at the other one, and no random number is used.
    const bool isAtBid = touch.ask == NO_VALUE || (touch.bid != NO_VALUE && random.Chance(0.5));
    quote.simulated = {m_seconds, isAtBid ? touch.bid : touch.ask, DrawOddShares(random)};
    // The total counts the trial shares as if they had been traded: 300 so far and a trial of 45
    // give 345.
    PublishRow(instrument, TickSeries::OddTrialMatches,
               {{Field::Time, m_seconds},
                {Field::Last, quote.simulated.price},
                {Field::Bid, touch.bid},
                {Field::Ask, touch.ask},
                {Field::Volume, quote.simulated.volume},
                {Field::TotalVolume, quote.totalVolume + quote.simulated.volume}});
}
