/*
 * A thread turns real time into market beats: each round it adds the speed to a debt of beats,
 * runs the whole ones under the services' lock, then lets the feed deliver. The commands steer it
 * from outside by changing the speed and the debt, or move the market themselves. The handlers
 * take no lock of their own, so their caller must hold it.
 */
#include "simulator/host/Pacer.h"

#include "platform/core/Files.h"
#include "simulator/host/MarketFeed.h"

#include <condition_variable>
#include <json/json.h>

namespace {

using RealClock = std::chrono::steady_clock;

// ROUND: the market's step in real time. A symbol has at most one event in each.
constexpr auto ROUND = std::chrono::milliseconds(1000 / CMarket::BEATS_PER_SECOND);
constexpr double TOP_SPEED = 10'000;
constexpr int LONGEST_JUMP_DAYS = 366;
constexpr int ROUNDS_PER_NOTE = 30 * CMarket::BEATS_PER_SECOND;
constexpr std::size_t MOST_NOTE_BYTES = 64;

Path NoteFileOf(const ServiceContext& context)
{
    return context.folder / "clock";
}

}  // namespace

CPacer::CPacer(ServiceContext& context, CMarket& market, CMarketFeed& feed, CTime earliest)
    : m_context(context)
    , m_market(market)
    , m_feed(feed)
    , m_earliest(earliest)
{
    // Gives m_speed its first value. With a setting of 0 the market starts paused and "run" goes
    // at 1, the default of m_runningSpeed.
    SetSpeed(context.settings.Number("Speed", 1, 0, TOP_SPEED));
    CCommands& commands = context.commands;
    commands.Add("speed", std::bind_front(&CPacer::OnSpeed, this));
    commands.AddPlain("pause", [this] { return SetSpeed(0); });
    commands.AddPlain("run", [this] { return SetSpeed(m_runningSpeed); });
    commands.Add("step", std::bind_front(&CPacer::OnStep, this));
    commands.Add("time", std::bind_front(&CPacer::OnTime, this));
    commands.AddState([this](Json::Value& state) {
        state["clock"] = FormatMoment(m_context.clock.Now()).c_str();
        state["tradingDate"] = m_market.TradingDate();
        state["speed"] = m_speed;
    });
}

std::optional<CTime> CPacer::LastMoment(const ServiceContext& context)
{
    const Result<std::string> note = ReadFile(NoteFileOf(context), MOST_NOTE_BYTES);
    return note ? ParseMoment(*note) : std::nullopt;
}

void CPacer::Start()
{
    m_thread = std::jthread([this](std::stop_token stop) { Run(stop); });
    // Returns once the thread has the lock, so whoever locks after Start waits until the trades
    // are made up. A caller that already held the lock would wait here forever.
    m_holdsLock.wait();
}

void CPacer::Run(std::stop_token stop)
{
    CatchUp();
    std::mutex sleepMutex;
    std::condition_variable_any alarm;
    std::unique_lock sleeping(sleepMutex);
    auto next = RealClock::now();
    for (int round = 1;; ++round) {
        // After a delay the market does not hurry to catch up with real time.
        next = std::max(next + ROUND, RealClock::now());
        // True only for a stop, which also cuts the sleep short; a normal end of the round gives
        // false. The last moment is still noted before the thread ends.
        const bool isOver = alarm.wait_until(sleeping, stop, next, [&] { return stop.stop_requested(); });
        if (isOver || round % ROUNDS_PER_NOTE == 0)
            KeepMoment();
        if (isOver)
            return;
        RunDueBeats(stop);
        m_feed.Deliver();
        if (round % CMarket::BEATS_PER_SECOND == 0)
            m_feed.TellTime();
    }
}

void CPacer::CatchUp()
{
    std::unique_lock lock(m_context.mutex);
    m_holdsLock.count_down();
    m_market.CatchUp();
    lock.unlock();
    // Delivery happens after the unlock, as it does in Run.
    m_feed.Deliver();
}

void CPacer::KeepMoment()
{
    (void)WriteFileAtomically(NoteFileOf(m_context), FormatMoment(m_context.clock.Now()));
}

void CPacer::RunDueBeats(std::stop_token stop)
{
    // Leaves a fifth of the round for delivery.
    const auto deadline = RealClock::now() + ROUND * 4 / 5;
    std::unique_lock lock(m_context.mutex);
    // Fractions carry over: at speed 0.25 three rounds run nothing and the fourth runs one beat;
    // at 2.5 the rounds run 2 and 3 beats in turn.
    for (m_beatsDue += m_speed; m_beatsDue >= 1;) {
        m_market.RunBeat();
        // Past the deadline the rest of the debt is dropped, so the market runs slower than asked
        // instead of falling ever further behind. The debt must be settled before the unlock,
        // because a "pause" in the gap sets it to 0 and the loop then ends.
        m_beatsDue = stop.stop_requested() || RealClock::now() > deadline ? 0 : m_beatsDue - 1;
        lock.unlock();  // releases the lock for a moment, so that waiting orders and commands get their turn
        lock.lock();
    }
}

CommandAnswer CPacer::OnSpeed(const CCommandArguments& arguments)
{
    const std::optional<double> speed = arguments.Number(0, 0, TOP_SPEED);
    return speed && arguments.Count() == 1 ? SetSpeed(*speed) : CommandAnswer::Error("usage: speed N (0 to 10000)");
}

CommandAnswer CPacer::OnStep(const CCommandArguments& arguments)
{
    const std::optional<int> seconds = arguments.Integer(0, 1, SECONDS_PER_DAY);
    if (!seconds || arguments.Count() != 1)
        return CommandAnswer::Error("usage: step SECONDS (1 to 86400)");
    if (m_speed != 0)
        return CommandAnswer::Error("the clock is running; pause it first");
    // The thread's next round delivers what these beats produce, since it calls Deliver even while
    // paused.
    for (int beat = 0; beat < *seconds * CMarket::BEATS_PER_SECOND; ++beat)
        m_market.RunBeat();
    return CommandAnswer::Ok(FormatMoment(m_context.clock.Now()));
}

CommandAnswer CPacer::OnTime(const CCommandArguments& arguments)
{
    const std::optional<CTime> moment = ParseMoment(arguments.Rest(0));
    const CTime now = m_context.clock.Now();
    if (!moment)
        return CommandAnswer::Error("usage: time yyyymmdd-hhmmss");
    // Limits forward jumps only; for an earlier moment the difference is negative.
    if (*moment - now > LONGEST_JUMP_DAYS * SECONDS_PER_DAY)
        return CommandAnswer::Error("at most a year at a time");
    if (*moment < now && !m_context.clock.MayRewind())
        return CommandAnswer::Error("the clock goes back only before a login");
    if (*moment < m_earliest)
        return CommandAnswer::Error("the journal reaches to " + FormatMoment(m_earliest));

    // Going back needs a new start of the market, while the present moment or a later one is
    // reached by a jump.
    if (*moment < now)
        m_market.Start(*moment);
    else
        m_market.JumpTo(*moment);
    return CommandAnswer::Ok(FormatMoment(*moment));
}

CommandAnswer CPacer::SetSpeed(double speed)
{
    m_speed = speed;
    // Drops beats owed at the old speed, so that a pause takes effect at once.
    m_beatsDue = 0;
    // Zero is not remembered: after speed 5 and a pause, "run" returns to 5.
    if (speed > 0)
        m_runningSpeed = speed;
    return CommandAnswer::Ok();
}
