#include "simulator/market/Market.h"

#include "platform/core/ScopeExit.h"
#include "simulator/clock/TradingDays.h"
#include "simulator/market/TradingHours.h"

#include <algorithm>
#include <malloc.h>

namespace {

constexpr int DEMONSTRATION_TIME = 100000;  // hhmmss
constexpr double BOOK_CHANGES_PER_TRADE = 0.5;
constexpr int SKIM_STEP_SECS = 300;
constexpr int EVENING_SECS = 10;  // how long the evening lasts when the next day begins right after it

// Limits for the hours that CatchUpTo simulates in one go: on a busy market this would take too long with all trades.
constexpr double MOST_CAUGHT_UP_TRADES_PER_SECOND = 40;
constexpr double MOST_CAUGHT_UP_TRADES_WITH_MADE_UP_SYMBOLS = 5;
constexpr int CAUGHT_UP_INTERVAL_SECS_WITH_MADE_UP_SYMBOLS = 300;

int DrawCount(double mean, CRandom& random)
{
    return static_cast<int>(mean + random.Uniform());
}

int TradingDateAt(CTime moment)
{
    return LatestTradingDay((moment + -DAY_START).GetDate());
}

}  // namespace

CMarket::CMarket(ServiceContext& context)
    : m_context(context)
    , m_seed(context.settings.Integer("Seed", 1, 0, std::numeric_limits<int>::max()))
    , m_symbolCount(context.settings.Integer("Symbols", 0, 0, 50'000))
    , m_tradesPerSecond(context.settings.Number("TradesPerSecond", 20, 0, 1'000'000))
    , m_isAlwaysOpen(context.settings.Integer("AlwaysOpen", 1, 0, 1) == 1)
    , m_dayEnd(m_isAlwaysOpen ? FUTURES_CLOSE : LAST_CLOSE)
    , m_setClock(ParseMoment(context.settings.Text("Clock", "session")))
    , m_diary(m_symbolCount == 0 ? context.folder : Path(),
              fmt::format("{}-{}-{}{}", m_seed, m_tradesPerSecond, m_dayEnd, m_setClock ? "-set" : ""))
{
}

CTime CMarket::StartTime(CTime notBefore, CTime lastMoment)
{
    const CTime now = CTime::GetCurrentTime();
    const CString choice = m_context.settings.Text("Clock", "session");
    const bool isOpenNow =
        IsTradingDay(now.GetDate()) && DAY_START <= now.GetSecondsOfDay() && now.GetSecondsOfDay() < m_dayEnd;

    CTime start(LatestTradingDay(now.GetDate()), DEMONSTRATION_TIME);
    if (m_setClock)
        start = *m_setClock;
    else if (choice == "real" && (isOpenNow || !m_isAlwaysOpen))
        start = now;
    else if (choice != "real" && choice != "session")
        m_context.settings.Complain("Clock must be session, real or yyyymmdd-hhmmss; taking session");
    if (!m_setClock && choice != "real")
        start = std::max(start, lastMoment);
    return std::max(start, notBefore);
}

void CMarket::Start(CTime now)
{
    Open(now);
    CatchUp();
}

void CMarket::Open(CTime now)
{
    const int date = TradingDateAt(now);
    if (m_setClock && date <= TradingDateAt(*m_setClock))
        // If the settings name the moment of the start, the stored earlier days are dropped: each start must give the
        // same prices.
        m_diary.BeginOn(date);
    if (m_date == 0) {
        const int firstDate = m_diary.ResumeBefore(date);
        const int ownCount =
            static_cast<int>(ListLastingSymbols(date, 0).size() + ListAllContracts(date, 20000).size());
        for (Listing& listing : ListLastingSymbols(firstDate, std::max(0, m_symbolCount - ownCount)))
            m_table.List(std::move(listing));
    }
    for (SymbolHandle handle = 1; CInstrument* instrument = m_table.At(handle); ++handle)
        instrument->ForgetPast();

    m_floor.SetLive(false);
    RepeatDaysBefore(date);
    OpenDay(date);
    SaveDiary();
    m_context.clock.Set(now);
}

void CMarket::CatchUp()
{
    JumpTo(m_context.clock.Now());
    for (IMarketListener* listener : m_listeners)
        listener->OnSecond();
    malloc_trim(0);  // gives the memory of the days before back to the system
}

void CMarket::RunBeat()
{
    if (!m_isDayClosed) {
        DrawTrades(m_tradesPerSecond);
        StirBooks();
    }
    if (++m_beat == BEATS_PER_SECOND)
        PassSecond();
}

void CMarket::JumpTo(CTime moment)
{
    m_floor.SetLive(false);
    const int date = TradingDateAt(moment);
    while (m_date < date) {
        SkimToClose();
        OpenDay(NextTradingDay(m_date));
    }
    CatchUpTo(moment.GetDate() == date ? std::min(moment.GetSecondsOfDay(), m_dayEnd) : m_dayEnd, Keep::All);
    m_context.clock.Set(moment);
    SaveDiary();
    ShowCaughtUp();
}

void CMarket::AnnounceAllTrades()
{
    m_outbox.SealChanges();
    for (CInstrument* instrument : m_table.Listed()) {
        m_outbox.NoteChange(*instrument);
        if (const int count = instrument->Current().tradeCount; count > 0) {
            const StretchDetail all{TickSeries::Trades, 1, count};
            m_outbox.AddAbout(*instrument, {.event = NyDEvent::SymbolTickListChange, .detail = all});
        }
    }
}

void CMarket::SetHalted(CInstrument& instrument, bool isHalted)
{
    instrument.motion.isHalted = isHalted;
    UpdateStates();
}

SharedAttr CMarket::Attr(SymbolHandle symbol) const
{
    const CInstrument* instrument = m_table.At(symbol);
    return instrument ? instrument->ShareAttr() : nullptr;
}

Quote CMarket::GetQuote(SymbolHandle symbol, Lot lot) const
{
    const CInstrument* instrument = m_table.At(symbol);
    if (!instrument)
        return {};
    const QuoteSnapshot snapshot = instrument->Snapshot();
    return lot == Lot::Board ? snapshot.quote : snapshot.oddQuote.value_or(Quote{});
}

void CMarket::PassSecond()
{
    m_beat = 0;
    const CTime next = m_context.clock.Now() + 1;
    if (!m_isDayClosed)
        EnterSecond(m_seconds + 1);
    else if (const CTime open(NextTradingDay(m_date), ToHhmmss(DAY_START)),
             evening(m_date, ToHhmmss(AFTER_HOURS_MATCH));
             next >= (m_isAlwaysOpen ? evening + EVENING_SECS : open)) {
        const ScopedValue turning(m_isDayTurning, true);
        JumpTo(open);
    } else {
        m_context.clock.Set(m_isAlwaysOpen ? std::max(next, evening) : next);
    }

    if (m_context.clock.Now().GetSecondsOfDay() % 60 == 0)
        m_outbox.Add(NyDNotify{NyDEvent::ServerTime});
    for (IMarketListener* listener : m_listeners)
        listener->OnSecond();
}

void CMarket::EnterSecond(int seconds, Keep keep)
{
    m_seconds = seconds;
    const CTime now(m_date, ToHhmmss(seconds));
    // The clock must not go back: while CatchUp makes the trades since the opening, `now` is earlier than the clock.
    m_context.clock.Set(std::max(m_context.clock.Now(), now));
    m_floor.SetTime(seconds);
    m_model.AdvanceTo(seconds);
    if (seconds % SKIM_STEP_SECS == 0)
        UpdateStates();
    if (seconds == std::min(m_dayEnd, AFTER_HOURS_MATCH))
        MatchOddLotsAfterHours();
    RecordStatistics(keep);
    for (IMarketReporter* reporter : m_reporters)
        reporter->OnSecond(now);
    if (seconds >= m_dayEnd)
        CloseDay();
}

void CMarket::RecordStatistics(Keep keep)
{
    const bool isSparse = m_symbolCount > 0 && !m_floor.IsLive();
    if (m_seconds % (isSparse ? CAUGHT_UP_INTERVAL_SECS_WITH_MADE_UP_SYMBOLS : CStatistics::INTERVAL_SECS) != 0)
        return;
    m_statistics.FollowMembers();
    if (keep == Keep::IndicesOnly)
        return m_statistics.RecordIndexTrades(m_seconds);
    m_statistics.Record(m_seconds);
    if (m_floor.IsLive())
        m_statistics.Show();
}

void CMarket::UpdateStates()
{
    constexpr int SHORT_HALT_SECS = 1800;
    OpenThoseDueBy(m_seconds);
    for (CInstrument* instrument : m_quoted) {
        if (instrument->Current().tradingDate != m_date)
            continue;
        const Motion& motion = instrument->motion;
        const bool rests = motion.haltsAt <= m_seconds && m_seconds < motion.haltsAt + SHORT_HALT_SECS;
        char state = m_seconds >= m_dayEnd ? char{TradingState::Closed} : ScheduledState(instrument->Attr(), m_seconds);
        if (state != TradingState::Closed && (motion.isHalted || rests))
            state = TradingState::Halted;
        m_floor.SetState(*instrument, state);
    }
}

// Makes the trades of 14:30. A day that ends before has them in its last second.
void CMarket::MatchOddLotsAfterHours()
{
    m_floor.SetTime(AFTER_HOURS_MATCH);
    for (CInstrument* instrument : m_traded) {
        if (instrument->HasOddLots() && instrument->Current().state == TradingState::Closed)
            m_floor.MatchOddLots(*instrument);
    }
    m_floor.SetTime(m_seconds);
}

void CMarket::DrawTrades(double tradesPerSecond)
{
    for (int left = DrawCount(tradesPerSecond * BusynessAt(m_seconds) / BEATS_PER_SECOND, m_tradeDraws); left > 0;
         --left) {
        CInstrument& instrument = DrawInstrument(m_tradeDraws);
        if (m_floor.IsTrading(instrument))
            m_floor.TradeAtTouch(instrument);
    }

    CInstrument& wholeDay = *m_table.Find(WHOLE_DAY_FUTURES_ID);
    const double share = wholeDay.GetProfile().activity / m_activitySums.back();
    if (wholeDay.motion.trades.Chance(share * tradesPerSecond * BusynessAt(m_seconds) / BEATS_PER_SECOND)
        && m_floor.IsTrading(wholeDay))
        m_floor.TradeAtTouch(wholeDay);
}

void CMarket::StirBooks()
{
    const auto requote = [this](CInstrument& instrument) {
        const char state = instrument.Current().state;
        if (state != TradingState::Closed && state != TradingState::Halted)
            m_floor.Requote(instrument);
    };
    for (int left = DrawCount(m_tradesPerSecond * BOOK_CHANGES_PER_TRADE / BEATS_PER_SECOND, m_bookDraws); left > 0;
         --left)
        requote(DrawInstrument(m_bookDraws));

    // Gives each contract in m_followers a new order book once in this number of beats, even if the contract does not
    // trade.
    constexpr int TURNS = 2 * BEATS_PER_SECOND;
    for (std::size_t i = (m_seconds * BEATS_PER_SECOND + m_beat) % TURNS; i < m_followers.size(); i += TURNS)
        requote(*m_followers[i]);
}

CInstrument& CMarket::DrawInstrument(CRandom& random) const
{
    const auto found = std::ranges::lower_bound(m_activitySums, random.Uniform() * m_activitySums.back());
    return *m_traded[found - m_activitySums.begin()];
}

void CMarket::CatchUpTo(int seconds, Keep keep)
{
    const double most =
        m_symbolCount > 0 ? MOST_CAUGHT_UP_TRADES_WITH_MADE_UP_SYMBOLS : MOST_CAUGHT_UP_TRADES_PER_SECOND;
    while (m_seconds < seconds) {
        for (; m_beat < BEATS_PER_SECOND; ++m_beat)
            DrawTrades(std::min(m_tradesPerSecond, most));
        m_beat = 0;
        EnterSecond(m_seconds + 1, keep);
    }
}

// Passes quickly through the rest of a day: every few minutes each symbol trades once.
void CMarket::SkimToClose()
{
    while (!m_isDayClosed) {
        for (CInstrument* instrument : m_traded) {
            const double trades =
                m_tradesPerSecond * SKIM_STEP_SECS * instrument->GetProfile().activity / m_activitySums.back();
            if (m_floor.IsTrading(*instrument))
                m_floor.TradeAtTouch(*instrument, trades);
        }
        EnterSecond(m_seconds - m_seconds % SKIM_STEP_SECS + SKIM_STEP_SECS, Keep::IndicesOnly);
    }
}

void CMarket::ShowCaughtUp()
{
    m_floor.SetLive(true);
    for (CInstrument* instrument : m_traded) {
        if (instrument->Current().tradingDate == m_date)
            m_floor.Requote(*instrument);
    }
    m_statistics.Show();
    AnnounceAllTrades();
    m_outbox.Add(NyDNotify{NyDEvent::ServerTime});
}
