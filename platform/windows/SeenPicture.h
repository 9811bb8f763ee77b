// A press waits while the program computes and paints, so the screen may have changed before it is handled.
#pragma once

#include "platform/core/Geometry.h"
#include "platform/windows/Messaging.h"

#include <algorithm>
#include <chrono>
#include <utility>

class CWnd;

// Says, while it lives, when the press or key that is being handled was made, and which picture the user then had
// before him. Without one he has seen everything.
class CSeenPicture {
public:
    using Time = std::chrono::steady_clock::time_point;
    static constexpr std::chrono::milliseconds timeToAim{500};    // from the sight of a thing to a press on it
    static constexpr std::chrono::milliseconds timeToReact{250};  // from a change that he waits for

    struct Times {
        Time shownAt = Time::max();
        Time pressedAt = Time::max();
        Time runSince = Time::max();
        Time pressesSince = Time::max();
    };

    explicit CSeenPicture(const Times& times)
        : m_outer(std::exchange(s_times, times))
    {
    }
    explicit CSeenPicture(Time shownAt, Time pressedAt = Time::max())
        : CSeenPicture(shownAt, pressedAt, pressedAt)
    {
    }
    CSeenPicture(Time shownAt, Time pressedAt, Time runSince)
        : CSeenPicture(shownAt, pressedAt, runSince, runSince)
    {
    }
    CSeenPicture(Time shownAt, Time pressedAt, Time runSince, Time pressesSince)
        : CSeenPicture(Times{shownAt, pressedAt, runSince, pressesSince})
    {
    }
    CSeenPicture(const CSeenPicture&) = delete;
    ~CSeenPicture() { s_times = m_outer; }

    static const Times& GetTimes() { return s_times; }

    // What was painted later he has not seen.
    static Time GetTime() { return s_times.shownAt; }
    static Time GetPressTime() { return s_times.pressedAt; }
    // To what has changed since then he can't have reacted. A busy program paints it late.
    static Time GetNoticedTime(std::chrono::milliseconds needed = timeToReact)
    {
        return std::min(s_times.shownAt, s_times.pressedAt - needed);
    }
    // What has come under the pointer since then he can't mean. Who presses on and on at one place, because nothing
    // seems to happen, still means what was there when he began.
    static Time GetAimTime(std::chrono::milliseconds needed = timeToAim)
    {
        return std::min(s_times.runSince, s_times.pressedAt - needed);
    }
    // The same for buttons that send orders, where he may have waited long for an answer: the run lasts until the
    // pointer has moved or has rested for two seconds.
    static Time GetBeginOfPresses() { return s_times.pressesSince; }

private:
    static Times s_times;

    const Times m_outer;
};

inline CSeenPicture::Times CSeenPicture::s_times;

// For a button that removes a row and chooses the next one. Who goes on removing has seen which that is; the second
// half of a double click comes sooner.
class CRowRemovals {
public:
    bool Begin()
    {
        if (m_last > CSeenPicture::GetPressTime() - CSeenPicture::timeToReact)
            return false;
        m_last = CSeenPicture::Time::clock::now();
        return true;
    }

private:
    CSeenPicture::Time m_last;
};

// Since when a window has stood where it is, with all that it lies in.
CSeenPicture::Time StandsSince(const CWnd& window);

// What it shows is about another thing now. Unless the user has done that in it, it is as if the window had come anew.
enum class ChangedIn { ThisWindow, AnotherWindow };
void NoteOtherContent(const CWnd& window, ChangedIn where = ChangedIn::ThisWindow);

// The press that is being handled was not taken, because what it went to had just come there; or it has dropped what
// was only marked.
void NoteMissedPress(const CWnd& window);
constexpr UINT WM_PRESS_MISSED = WM_APP + 105;  // to that window: what it shows must not look as if it had counted

// Whether the press or key that is being handled was made before the user can have seen that his press in another
// window was not taken. An order that he believes to have changed by that must not go out.
bool FollowsMissedPress();

// When a top-level window last came out from under another. One that isn't pinned may have lain under another program's
// when that was in front.
CSeenPicture::Time GetTimeOfRaising(const CWnd& topLevel);

// Whether another of our windows lies over some of that part of its client area, on the screen. A question that waits
// doesn't count: work goes on beside it.
bool IsCovered(const CWnd& window, CRect part);
