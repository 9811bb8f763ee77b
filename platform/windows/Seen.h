// Finds out what the user saw on the screen when he pressed a button or key, and which part of it he meant. Works with
// times and values alone, without windows.
#pragma once

#include <algorithm>
#include <chrono>
#include <deque>
#include <functional>
#include <utility>

// True while code runs that a press or key has caused, also through posted messages. False in timers and answers of
// servers: a window that they open counts as opened by the program itself. True at first, since the user waits for the
// program that he has started. Only the message loop, CDialog::DoModal and SendTradeOrders set it.
inline bool s_isSetOffByUser = true;

// CSeenPicture: for as long as an object exists, the class tells when the press or key that is being handled was made,
// and what the screen showed then. This matters because a busy program handles a press late. Without an object the user
// counts as having seen everything.
class CSeenPicture {
public:
    using Time = std::chrono::steady_clock::time_point;
    static constexpr std::chrono::milliseconds timeToAim{500};  // time a user needs to see a thing and press on it
    // Time a user needs to react to a change that he expects.
    static constexpr std::chrono::milliseconds timeToReact{250};
    // Time a user needs to read a price before it changes again.
    static constexpr std::chrono::milliseconds timeToRead{150};
    // Time a user needs to look up from the keyboard, or from another window.
    static constexpr std::chrono::milliseconds timeToLookUp{2000};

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

    // GetTime returns when the picture was painted that the user saw as he pressed. He has not seen later changes.
    static Time GetTime() { return s_times.shownAt; }
    static Time GetPressTime() { return s_times.pressedAt; }
    // The user can't have aimed at a thing that has come after this moment.
    static Time GetAimTime() { return s_times.pressedAt - timeToAim; }
    // The user may not have noticed a thing that has come by itself after this moment.
    static Time GetLookUpTime() { return s_times.pressedAt - timeToLookUp; }
    // The user can't have reacted to a change that came after this moment. A busy program paints changes late, so only
    // painted ones count.
    static Time GetNoticedTime(std::chrono::milliseconds needed = timeToReact)
    {
        return std::min(s_times.shownAt, s_times.pressedAt - needed);
    }

    // s_hitCameAt: when the thing that the press has hit, such as a record or a window, came to its place by itself.
    static inline Time s_hitCameAt;

private:
    static Times s_times;

    const Times m_outer;
};

inline CSeenPicture::Times CSeenPicture::s_times;

// ChangeBy: who has caused a change on the screen. Program: the change came by itself. User: the user has caused it and
// expects it, but needs time to aim again. Hand: the user has scrolled or sorted, and can press at once.
enum class ChangeBy { Program, User, Hand };

// CSeen: the last values of something that changes by itself, such as a price or the rows of a list with their places.
// It tells which of them the user saw.
template <class Value>
class CSeen {
public:
    using Time = CSeenPicture::Time;

    const Value& Get() const { return m_moments.front().value; }

    // Stores a value that was just painted; to be called after each painting. False: the value is the same as before.
    bool Show(Value value, Time now = std::chrono::steady_clock::now())
    {
        const ChangeBy by = GetExpected(now);
        m_expected = {};
        if (value == Get()) {
            // An equal value is stored, too: it may differ in parts that operator== ignores.
            m_moments.front().value = std::move(value);
            return false;
        }
        if (std::exchange(m_isEmpty, false))
            m_moments.clear();
        m_moments.push_front({std::move(value), now, by});
        m_moments.resize(std::min(m_moments.size(), rememberedMoments));
        return true;
    }
    // Says who causes the change that the next painting will show.
    void Expect(ChangeBy by, Time now = std::chrono::steady_clock::now())
    {
        m_expected = {std::max(by, GetExpected(now)), now};
    }
    // Forgets all earlier values. To be called when the value now belongs to something else, such as another symbol.
    void ForgetFormer() { m_moments.resize(1); }

    // The value on the screen when the press that is being handled was made; null when that was too long ago.
    const Value* GetShown(Time time = CSeenPicture::GetTime()) const
    {
        const auto moment = FindShown(time);
        return moment == m_moments.end() ? nullptr : &moment->value;
    }

    // HadStood is true if the part under the pointer had been there long enough before the press to be aimed at. What
    // the screen showed at the press counts, because a busy program handles a press late. `former` gets what was there
    // before, if the program has replaced it lately.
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
        // If the place was empty in between, whoever emptied it has caused the change.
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

    // GetAimed: the value that the press was meant for, when the value changes at one place, such as a price. A value
    // that came just before the press, or was shown only for a blink, does not count.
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
            if (since <= seen - CSeenPicture::timeToReact)  // nobody can read values that change this fast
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

    std::deque<Moment> m_moments = std::deque<Moment>(1);  // the values that were shown lately, the newest first
    bool m_isEmpty = true;                                 // true until something has been painted
    // m_expected: who will cause the value's next change, as Expect was told, and when it was told
    std::pair<ChangeBy, Time> m_expected{};
};
