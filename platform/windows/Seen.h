// The picture that the user had before him when he pressed, and the part of it that he meant. Nothing here knows a
// window.
#pragma once

#include <algorithm>
#include <chrono>
#include <deque>
#include <functional>
#include <utility>

// Whether a press or key has set off what runs now, also through posted messages. Timers and answers of servers run
// without, and the windows that they bring up come by themselves. True at first: who starts the program waits for it.
// Only the message loop, CDialog::DoModal and SendTradeOrders set it.
inline bool s_isSetOffByUser = true;

// Says, while it lives, when the press or key that is being handled was made, and which picture the user then had
// before him: it waits while the program computes and paints. Without one he has seen everything.
class CSeenPicture {
public:
    using Time = std::chrono::steady_clock::time_point;
    static constexpr std::chrono::milliseconds timeToAim{500};      // from the sight of a thing to a press on it
    static constexpr std::chrono::milliseconds timeToReact{250};    // from a change that he waits for
    static constexpr std::chrono::milliseconds timeToRead{150};     // a price, before it changes again
    static constexpr std::chrono::milliseconds timeToLookUp{2000};  // from the keys, or from another window

    struct Times {
        Time shownAt = Time::max();
        Time pressedAt = Time::max();
    };

    explicit CSeenPicture(const Times& times)
        : m_outer(std::exchange(s_times, times))
    {
    }
    explicit CSeenPicture(Time shownAt, Time pressedAt = Time::max())
        : CSeenPicture(Times{shownAt, pressedAt})
    {
    }
    CSeenPicture(const CSeenPicture&) = delete;
    ~CSeenPicture() { s_times = m_outer; }

    static const Times& GetTimes() { return s_times; }

    // Changes painted after this moment the user has not seen.
    static Time GetTime() { return s_times.shownAt; }
    static Time GetPressTime() { return s_times.pressedAt; }
    // At a thing that has come after this moment the user can't have aimed.
    static Time GetAimTime() { return s_times.pressedAt - timeToAim; }
    // A thing that has come by itself after this moment the user may not have noticed.
    static Time GetLookUpTime() { return s_times.pressedAt - timeToLookUp; }
    // To what has changed since then he can't have reacted. A busy program paints it late.
    static Time GetNoticedTime(std::chrono::milliseconds needed = timeToReact)
    {
        return std::min(s_times.shownAt, s_times.pressedAt - needed);
    }

    // When what the press has hit came to its place, if it did so by itself: a record, tab, page or window.
    static inline Time s_hitCameAt;

private:
    static Times s_times;

    const Times m_outer;
};

inline CSeenPicture::Times CSeenPicture::s_times;

// ChangeBy: a painting that differs has come by itself; or the user has set it off, and knows of it, but must still
// aim; or he has scrolled or sorted, and finds its parts as soon as they are there.
enum class ChangeBy { Program, User, Hand };

// Keeps the last values of what changes by itself: the rows of a list or ladder with their places, or a price.
template <class Value>
class CSeen {
public:
    using Time = CSeenPicture::Time;

    const Value& Get() const { return m_moments.front().value; }

    // After each painting. False: it is equal to what was shown before.
    bool Show(Value value, Time now = std::chrono::steady_clock::now())
    {
        const ChangeBy by = GetExpected(now);
        m_expected = {};
        if (value == Get()) {
            m_moments.front().value = std::move(value);  // equal values may differ in parts that don't count
            return false;
        }
        if (std::exchange(m_isEmpty, false))
            m_moments.clear();
        m_moments.push_front({std::move(value), now, by});
        m_moments.resize(std::min(m_moments.size(), rememberedMoments));
        return true;
    }
    void Expect(ChangeBy by, Time now = std::chrono::steady_clock::now())  // with the next painting
    {
        m_expected = {std::max(by, GetExpected(now)), now};
    }
    void ForgetFormer() { m_moments.resize(1); }  // call when the value is one of something else now

    // The value on the screen when the press that is being handled was made; null: that is too long ago.
    const Value* GetShown(Time time = CSeenPicture::GetTime()) const
    {
        const auto moment = FindShown(time);
        return moment == m_moments.end() ? nullptr : &moment->value;
    }

    // Whether the part that the press hit had stood there long enough to be aimed at. A press that had to wait is for
    // what it hit then.
    // `former` gets what stood there before, if that was replaced lately.
    template <class Part, class Former = std::invoke_result_t<Part, const Value&>>
    bool HadStood(Part partOf, Former* former = nullptr) const
    {
        auto since = FindShown(CSeenPicture::GetTime());
        if (since == m_moments.end())
            return false;
        const auto part = partOf(since->value);
        auto before = std::next(since);
        for (; before != m_moments.end() && partOf(before->value) == part; ++before)
            since = before;
        if (before == m_moments.end() || since->by == ChangeBy::Hand)
            return true;
        // What fills an empty place replaces what was there before, and comes by whom that went.
        ChangeBy by = since->by;
        for (; before != m_moments.end() && partOf(before->value) == decltype(part)(); ++before)
            by = before->by;
        if (before != m_moments.end() && by == ChangeBy::Program) {
            if (former)
                *former = partOf(before->value);
            CSeenPicture::s_hitCameAt = std::max(CSeenPicture::s_hitCameAt, since->since);
        }
        return since->since < CSeenPicture::GetAimTime();
    }

    // For a value that stands still while it changes, such as a price: the one that the press was for. One that has
    // come just before it, or came and went in a blink, is not.
    template <class Part = std::identity>
    decltype(auto) GetAimed(Part partOf = {}) const
    {
        const Time seen = CSeenPicture::GetNoticedTime();
        const Value *aimed = &Get(), *stoodThen = nullptr;
        Time until = Time::max();
        for (std::size_t i = 1; i < m_moments.size(); ++i) {
            const Value& former = m_moments[i].value;
            if (std::invoke(partOf, former) == std::invoke(partOf, *aimed))
                continue;
            const Time since = m_moments[i - 1].since;
            if (since <= seen && until - since >= CSeenPicture::timeToRead)
                break;
            if (since <= seen && !stoodThen)
                stoodThen = aimed;
            if (since <= seen - CSeenPicture::timeToReact)  // the market is too fast for anyone to read
                return std::invoke(partOf, *stoodThen);
            aimed = &former;
            until = since;
        }
        return std::invoke(partOf, *aimed);
    }

private:
    static constexpr std::size_t rememberedMoments = 32;

    struct Moment {
        Value value{};
        Time since{};
        ChangeBy by = ChangeBy::Program;
    };

    ChangeBy GetExpected(Time now) const
    {
        return now - m_expected.second < CSeenPicture::timeToAim ? m_expected.first : ChangeBy::Program;
    }

    auto FindShown(Time time) const
    {
        return std::ranges::find_if(m_moments, [time](const Moment& moment) { return moment.since <= time; });
    }

    std::deque<Moment> m_moments = std::deque<Moment>(1);  // the latest first
    bool m_isEmpty = true;                                 // until something has been painted
    std::pair<ChangeBy, Time> m_expected{};                // not painted yet
};
