// Windows under a press, and over it.
#pragma once

#include "platform/core/Geometry.h"
#include "platform/windows/Cursor.h"
#include "platform/windows/Messaging.h"
#include "platform/windows/Seen.h"

class CWnd;

// For a button that removes a row and chooses the next one. Who goes on removing has seen which that is; the second
// half of a double click comes sooner.
class CRowRemovals {
public:
    bool Begin()
    {
        if (m_last > CSeenPicture::GetNoticedTime())
            return false;
        m_last = CSeenPicture::Time::clock::now();
        return true;
    }

private:
    CSeenPicture::Time m_last;
};

// Since when a window has stood where it is, with all that it lies in.
CSeenPicture::Time StandsSince(const CWnd& window);

// Tells that the window is about another thing now. Unless the user has done that in it, it counts as come anew.
enum class ChangedIn { ThisWindow, AnotherWindow };
void NoteOtherContent(const CWnd& window, ChangedIn where = ChangedIn::ThisWindow);

// The press that is being handled was not taken, because what it hit had only just come there. An order that follows
// soon from another window may not be as the user believes.
void NoteMissedPress(const CWnd& window);
bool FollowsMissedPress();
void ForgetMissedPress();  // once the user has been asked: who presses again has looked
// IsForMissedPress: the key that is being handled was for what the press in that window missed. Without this it would
// begin an order, or delete the chosen row.
bool IsForMissedPress(const CWnd& window);
// DropPress notes the press, and tells the user, who would believe that it had done its work.
void DropPress(CWnd& window);
inline void (*s_tellOfMissedPress)(CWnd& window) = nullptr;  // set by who can show it

// CRestingPointer: for what may come by itself only while the user waits for it. Once the pointer has moved, his next
// press may be aimed at what stands there.
class CRestingPointer {
public:
    void Begin() { m_place = GetCursorPos(); }
    bool HasMoved() const
    {
        constexpr int unsteadiness = 4;  // pixels: a hand at rest
        const CSize way = GetCursorPos() - m_place;
        return std::max(std::abs(way.cx), std::abs(way.cy)) > unsteadiness;
    }

private:
    CPoint m_place;
};

// Whether another of our windows lies over some of that part of its client area, on the screen, or did so until just
// before the press that is being handled, which may itself have raised the window. A question that waits doesn't count:
// work goes on beside it.
bool IsCovered(const CWnd& window, CRect part);
