// A press waits while the program computes and paints, so the screen may have changed before it is handled.
#pragma once

#include <chrono>

// Says, while it lives, which picture the user had before him when he made the press that is being handled.
class CSeenPicture {
public:
    using Time = std::chrono::steady_clock::time_point;

    explicit CSeenPicture(Time shownAt)
        : m_outer(s_shownAt)
    {
        s_shownAt = shownAt;
    }
    CSeenPicture(const CSeenPicture&) = delete;
    ~CSeenPicture() { s_shownAt = m_outer; }

    // What was painted later he has not seen.
    static Time GetTime() { return s_shownAt; }

private:
    static inline Time s_shownAt = Time::max();

    const Time m_outer;
};
