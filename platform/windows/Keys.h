// Key codes and the state of the keyboard. Letters and digits have their upper-case character as code.
#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

constexpr UINT VK_LBUTTON = 0x01, VK_RBUTTON = 0x02, VK_MBUTTON = 0x04, VK_BACK = 0x08, VK_TAB = 0x09, VK_RETURN = 0x0D;
constexpr UINT VK_SHIFT = 0x10, VK_CONTROL = 0x11, VK_MENU = 0x12, VK_PAUSE = 0x13, VK_CAPITAL = 0x14, VK_ESCAPE = 0x1B;
constexpr UINT VK_SPACE = 0x20, VK_PRIOR = 0x21, VK_NEXT = 0x22, VK_END = 0x23, VK_HOME = 0x24;
constexpr UINT VK_LEFT = 0x25, VK_UP = 0x26, VK_RIGHT = 0x27, VK_DOWN = 0x28, VK_SNAPSHOT = 0x2C, VK_INSERT = 0x2D,
               VK_DELETE = 0x2E;
constexpr UINT VK_APPS = 0x5D, VK_NUMLOCK = 0x90, VK_SCROLL = 0x91;

constexpr UINT VK_NUMPAD0 = 0x60, VK_NUMPAD1 = 0x61, VK_NUMPAD2 = 0x62, VK_NUMPAD3 = 0x63, VK_NUMPAD4 = 0x64;
constexpr UINT VK_NUMPAD5 = 0x65, VK_NUMPAD6 = 0x66, VK_NUMPAD7 = 0x67, VK_NUMPAD8 = 0x68, VK_NUMPAD9 = 0x69;
constexpr UINT VK_MULTIPLY = 0x6A, VK_ADD = 0x6B, VK_SEPARATOR = 0x6C, VK_SUBTRACT = 0x6D, VK_DECIMAL = 0x6E,
               VK_DIVIDE = 0x6F;

constexpr UINT VK_F1 = 0x70, VK_F2 = 0x71, VK_F3 = 0x72, VK_F4 = 0x73, VK_F5 = 0x74, VK_F6 = 0x75;
constexpr UINT VK_F7 = 0x76, VK_F8 = 0x77, VK_F9 = 0x78, VK_F10 = 0x79, VK_F11 = 0x7A, VK_F12 = 0x7B;

// Keys of a US keyboard, in this order: ; = , - . / ` [ \ ] '
constexpr UINT VK_OEM_1 = 0xBA, VK_OEM_PLUS = 0xBB, VK_OEM_COMMA = 0xBC, VK_OEM_MINUS = 0xBD, VK_OEM_PERIOD = 0xBE,
               VK_OEM_2 = 0xBF;
constexpr UINT VK_OEM_3 = 0xC0, VK_OEM_4 = 0xDB, VK_OEM_5 = 0xDC, VK_OEM_6 = 0xDD, VK_OEM_7 = 0xDE;

// The state of a key or mouse button at the last key or mouse message.
bool IsKeyDown(UINT key);
short GetKeyState(UINT key);  // returns a negative number while the key is down

// The unfinished text of the input method, for the window with the focus. Finished text arrives as WM_CHAR.
CString GetCompositionText();

// The key that types a printable ASCII character, with or without Shift, on a US keyboard (Taiwan's too); else 0.
UINT KeyOfCharacter(char character);
