/*
 * Squeezes trading sessions into one axis of trading seconds and turns clock times into places and
 * labels on it. Include lines the sessions up on one rising scale, where times after midnight
 * exceed 24 hours, and merges those that touch. The const methods rely on that order: the first
 * session holds the open and the last one the close. Unroll brings a clock time onto the same
 * scale before GetPlace and Contains compare it with the sessions.
 */
#include "panes/tick/chart/TimeAxis.h"

#include "platform/core/Calendar.h"

namespace {

constexpr int HOUR = 3600;

// A session that starts before the end of the one in front is moved on by whole days, so the input
// order matters. After 15:00-5:00 (54000 to 104400), a session 8:45-13:45 becomes 117900 to
// 135900.
TradeSessions Unrolled(const TradeSessions& sessions)
{
    TradeSessions rising;
    for (TradeSession session : sessions) {
        while (!rising.empty() && session.start < rising.back().end)
            session.start += SECONDS_PER_DAY;
        while (session.end < session.start)
            session.end += SECONDS_PER_DAY;
        rising.push_back(session);
    }
    return rising;
}

// Moves the sessions of `day` by 24 hours when those of `other` begin on the evening before.
void MoveBehindNight(TradeSessions& day, const TradeSessions& other)
{
    const bool isBefore = !day.empty() && !other.empty() && day.back().end <= SECONDS_PER_DAY
                          && other.back().end > SECONDS_PER_DAY && day.front().start < other.front().start;
    for (TradeSession& session : day) {
        session.start += isBefore ? SECONDS_PER_DAY : 0;
        session.end += isBefore ? SECONDS_PER_DAY : 0;
    }
}

CString ClockText(std::int64_t time)
{
    return Format("%d:%02d", time / HOUR % 24, time / 60 % 60);
}

CString FullClockText(std::int64_t time)
{
    return Format("%02d:%02d", time / HOUR % 24, time / 60 % 60);
}

CString ShortClockText(std::int64_t time)
{
    // Midnight reads 24, not 0: (0 + 23) % 24 + 1 is 24, while 13 stays 13.
    return time % HOUR != 0 ? ClockText(time) : Format("%d", (time / HOUR + 23) % 24 + 1);
}

}  // namespace

CTimeAxis::CTimeAxis(const TradeSessions& sessions, int allowanceSecs)
    : m_allowanceSecs(allowanceSecs)
{
    Include(sessions);
}

void CTimeAxis::Include(const TradeSessions& others)
{
    TradeSessions all = Unrolled(others);
    // At most one of the two calls moves anything, since each needs the other list to pass
    // midnight and its own not to.
    MoveBehindNight(all, m_sessions);
    MoveBehindNight(m_sessions, all);
    all.insert(all.end(), m_sessions.begin(), m_sessions.end());
    std::ranges::sort(all, {}, &TradeSession::start);
    m_sessions.clear();
    for (const TradeSession& session : all) {
        if (!m_sessions.empty() && session.start <= m_sessions.back().end)
            m_sessions.back().end = std::max(m_sessions.back().end, session.end);
        else if (session.end > session.start)
            m_sessions.push_back(session);
    }
}

int CTimeAxis::GetLength() const
{
    std::int64_t length = 0;
    for (const TradeSession& session : m_sessions)
        length += session.end - session.start;
    return length > 0 ? static_cast<int>(length) + m_allowanceSecs : 0;
}

// Adds 24 hours to times of a night session that come after midnight. A time between the end of the night session and
// the open belongs to the nearer of the two.
std::int64_t CTimeAxis::Unroll(int time) const
{
    // With a single session 15:00-5:00, the time 5:30 is 1800 seconds past the close and 34200
    // before the open, so it counts as next morning; 12:00 does not.
    const bool isNextMorning = !m_sessions.empty() && m_sessions.back().end > SECONDS_PER_DAY
                               && time + SECONDS_PER_DAY - m_sessions.back().end < m_sessions.front().start - time;
    return isNextMorning ? time + SECONDS_PER_DAY : time;
}

int CTimeAxis::GetPlace(int time) const
{
    if (m_sessions.empty())
        return 0;
    const std::int64_t moment = Unroll(time);
    std::int64_t place = std::clamp<std::int64_t>(moment - m_sessions.back().end, 0, m_allowanceSecs);
    // A session that is over adds its full length and one still to come adds 0, so all times in a
    // break give the same place.
    for (const TradeSession& session : m_sessions)
        place += std::clamp(moment, session.start, session.end) - session.start;
    return static_cast<int>(place);
}

bool CTimeAxis::Contains(int time) const
{
    return std::ranges::any_of(m_sessions, [&, moment = Unroll(time)](const TradeSession& session) {
        return session.start <= moment && moment <= session.end + m_allowanceSecs;
    });
}

std::vector<CTimeAxis::Label> CTimeAxis::GetLabels() const
{
    const int step = m_labelStepSecs;
    const auto textOf = step < HOUR ? FullClockText : ShortClockText;
    const auto breakTextOf = step < HOUR ? FullClockText : ClockText;
    std::vector<Label> labels;
    int place = 0;
    for (const TradeSession& session : m_sessions) {
        if (labels.empty())
            labels.push_back({0, textOf(session.start)});
        else
            labels.back().text += "/" + breakTextOf(session.start);
        // Starts at the first multiple of the step after the session's start: 8:45 is 31500, so an
        // hourly step begins at 32400, 900 places on. The step must be above 0.
        for (std::int64_t time = (session.start / step + 1) * step; time < session.end; time += step)
            labels.push_back({place + static_cast<int>(time - session.start), textOf(time)});
        place += static_cast<int>(session.end - session.start);
        labels.push_back({place, &session == &m_sessions.back() ? textOf(session.end) : breakTextOf(session.end)});
    }
    return labels;
}
