// Drives windows as a user does: everything goes through real input (hit test, capture, focus, hooks, pre-translation).
// Each call then handles the waiting messages. Points are in the client area of `window`.
#pragma once

#include "platform/windows/Wnd.h"

enum class MouseButton { Left, Right, Middle };

// HeldKeys: keys that are held during a click or key press. A type of its own, because MK_CONTROL and the like have
// other values and must not compile here.
enum HeldKeys : UINT { NoKey = 0, WithShift = 1, WithControl = 2, WithAlt = 4, WithWin = 8 };
constexpr HeldKeys operator|(HeldKeys one, HeldKeys other)
{
    return static_cast<HeldKeys>(UINT{one} | UINT{other});
}

void MoveMouse(const CWnd& window, CPoint point, HeldKeys held = NoKey);
void PressMouse(const CWnd& window, CPoint point, MouseButton button = MouseButton::Left, HeldKeys held = NoKey);
void ReleaseMouse(const CWnd& window, CPoint point, MouseButton button = MouseButton::Left, HeldKeys held = NoKey);
void Click(const CWnd& window, CPoint point, HeldKeys held = NoKey);
void Click(const CWnd& window);  // clicks in the middle of the window
void DoubleClick(const CWnd& window, CPoint point);
void RightClick(const CWnd& window, CPoint point);
void Drag(const CWnd& window, CPoint from, CPoint to, HeldKeys held = NoKey);
void TurnWheel(const CWnd& window, CPoint point, int notchesUp, HeldKeys held = NoKey);

// Keys go to the window with the focus. PressKey presses and releases a key; the window also gets the character that
// the key types, if any.
void PressKey(UINT key, HeldKeys held = NoKey);
void PressKey(UINT key, HeldKeys held, cstr text);  // for keyboards of other countries, where the key types `text`
void PressKeypadArrow(UINT arrow, UINT digit);      // presses a digit of the keypad while NumLock is off
void TypeText(cstr text);                           // keys for ASCII characters, the input method for all others
void ComposeText(cstr unfinished);                  // shows a text that the input method has not yet committed
bool IsInputMethodOn();                             // false in windows that take letters as they are
