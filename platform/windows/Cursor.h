// The mouse pointer: its shape and its place.
#pragma once

#include "platform/core/Geometry.h"
#include "platform/core/Types.h"

constexpr UINT IDC_ARROW = 32512, IDC_IBEAM = 32513, IDC_WAIT = 32514, IDC_CROSS = 32515, IDC_SIZENWSE = 32642,
               IDC_SIZENESW = 32643;
constexpr UINT IDC_SIZEWE = 32644, IDC_SIZENS = 32645, IDC_SIZEALL = 32646, IDC_NO = 32648, IDC_HAND = 32649,
               IDC_APPSTARTING = 32650;

// HCURSOR: the shape of the mouse pointer, an IDC_ number or a cursor of the resource module. Null hides the pointer.
class HCURSOR {
public:
    constexpr HCURSOR() = default;
    constexpr HCURSOR(std::nullptr_t) {}
    constexpr explicit HCURSOR(UINT id)
        : m_id(id)
    {
    }

    constexpr explicit operator bool() const { return m_id != 0; }
    constexpr UINT GetId() const { return m_id; }
    constexpr bool operator==(const HCURSOR&) const = default;

private:
    UINT m_id = 0;
};

HCURSOR LoadCursor(UINT id);  // the arrow for an unknown number
HCURSOR SetCursor(HCURSOR cursor);
HCURSOR GetCursor();

CPoint GetCursorPos();  // where the pointer was at the last mouse message that was handled
// GetCursorPosNow asks the desktop where the pointer is. A busy program handles mouse messages late, and gets none from
// outside its windows.
CPoint GetCursorPosNow();
BOOL GetCursorPos(CPoint* screenPoint);
void SetCursorPos(int x, int y);

int CountPresses();  // how many presses of mouse buttons have been handled; a double click is one

// CRestingPointer: tells whether the user has let the mouse rest since the object was made. Only then a window may open
// by itself: else he may be about to press on what it would cover.
class CRestingPointer {
public:
    bool IsResting() const
    {
        return CountPresses() == m_presses && !IsAway(GetCursorPos(), m_handled) && !IsAway(GetCursorPosNow(), m_now);
    }

private:
    static bool IsAway(CPoint place, CPoint before)
    {
        constexpr int unsteadiness = 4;  // pixels by which a resting hand may move the pointer
        const CSize way = place - before;
        return std::max(std::abs(way.cx), std::abs(way.cy)) > unsteadiness;
    }

    // While the program is busy, m_handled alone would miss a later move, and m_now alone one between the press and the
    // making of this object.
    CPoint m_handled = GetCursorPos(), m_now = GetCursorPosNow();
    int m_presses = CountPresses();
};

// Shows the busy pointer until the object is destroyed.
class CWaitCursor {
public:
    CWaitCursor()
        : m_old(SetCursor(LoadCursor(IDC_WAIT)))
    {
    }
    CWaitCursor(const CWaitCursor&) = delete;
    CWaitCursor& operator=(const CWaitCursor&) = delete;
    ~CWaitCursor() { SetCursor(m_old); }

private:
    HCURSOR m_old;
};
