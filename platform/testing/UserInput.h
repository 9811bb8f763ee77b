// Drives windows as a user does: everything takes the road of real input (hit test, capture, focus, hooks,
// pre-translation). Each call serves the waiting messages afterwards. Points are in the client area of `window`.
#pragma once

#include "platform/windows/Wnd.h"

enum class MouseButton { Left, Right, Middle };

// HeldKeys: keys held meanwhile. MK_CONTROL and its kin are other numbers, and do not compile in their place.
enum HeldKeys : UINT { NoKey = 0, WithShift = 1, WithControl = 2, WithAlt = 4, WithWin = 8 };
constexpr HeldKeys operator|(HeldKeys one, HeldKeys other)
{
    return static_cast<HeldKeys>(UINT{one} | UINT{other});
}

void MoveMouse(const CWnd& window, CPoint point, HeldKeys held = NoKey);
void PressMouse(const CWnd& window, CPoint point, MouseButton button = MouseButton::Left, HeldKeys held = NoKey);
void ReleaseMouse(const CWnd& window, CPoint point, MouseButton button = MouseButton::Left, HeldKeys held = NoKey);
void Click(const CWnd& window, CPoint point, HeldKeys held = NoKey);
void Click(const CWnd& window);  // in its middle
void DoubleClick(const CWnd& window, CPoint point);
void RightClick(const CWnd& window, CPoint point);
void Drag(const CWnd& window, CPoint from, CPoint to, HeldKeys held = NoKey);
void TurnWheel(const CWnd& window, CPoint point, int notchesUp, HeldKeys held = NoKey);

// Keys go to the window with the focus.
void PressKey(UINT key, HeldKeys held = NoKey);  // down, its character if it has one, up
void TypeText(cstr text);                    // keys for ASCII, the input method for the rest
void ComposeText(cstr unfinished);           // the input method shows it, but commits nothing yet
