// Finds out whether a press was meant for the window that it has hit: windows come, change and cover each other just
// before it.
#pragma once

#include "platform/core/Geometry.h"
#include "platform/windows/Cursor.h"
#include "platform/windows/Messaging.h"
#include "platform/windows/Seen.h"

class CWnd;

// CRowRemovals: for a button that removes a row and selects the next one. Begin is false for the second click of a
// double click, which would remove a row that the user has not yet seen selected.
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

// GetSeriesStart returns when the first press was made of the quick series at one place to which the press belongs that
// is being handled. The others may be slips.
CSeenPicture::Time GetSeriesStart();

// StandsSince returns when the window, or one that contains it, was last shown or moved.
CSeenPicture::Time StandsSince(const CWnd& window);

// NoteOtherContent: to be called when a window shows another thing, such as another symbol. A press there then counts
// as if the window had just come, unless the user has made the change in this window.
enum class ChangedIn { ThisWindow, AnotherWindow };
void NoteOtherContent(const CWnd& window, ChangedIn where = ChangedIn::ThisWindow);

// NoteMissedPress remembers that the press which is being handled did nothing, because what it hit had only just come
// there. The user may believe that it worked, and soon send an order from another window. FollowsMissedPress is true
// for such a press.
void NoteMissedPress(const CWnd& window);
bool FollowsMissedPress();
void ForgetMissedPress();  // to be called after a question to the user: he knows by then that his press was missed
// IsForMissedPress is true for a key that was typed for a window or field which a missed press should have opened. The
// key must not begin an order or delete a row instead.
bool IsForMissedPress(const CWnd& window);
// DropPress ignores the press that is being handled, and tells the user so: he would believe that it had worked.
void DropPress(CWnd& window);
// Shows the user that a press was missed; set in Slip.cpp.
inline void (*s_tellOfMissedPress)(CWnd& window) = nullptr;

// True when another window of this program covers a part of `part` (client area), or did so until just before the press
// that is being handled, which may itself have raised the window. An open question doesn't count, since the user can
// work on beside it.
bool IsCovered(const CWnd& window, CRect part);
