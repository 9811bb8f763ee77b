#include "platform/testing/UserInput.h"

#include "platform/core/Encoding.h"
#include "platform/windows/MessageLoop.h"
#include "platform/windows/internal/Focus.h"
#include "platform/windows/internal/Input.h"
#include "platform/windows/internal/Loop.h"
#include "platform/windows/internal/NativeWindow.h"

// All events of a click or key are queued before the first of them is handled: a handler may wait for the rest in a
// loop of its own.
namespace {

struct ButtonCodes {
    UINT flag;
    UINT press;
    UINT release;
};

constexpr ButtonCodes buttonCodes[] = {
    {MK_LBUTTON, WM_LBUTTONDOWN, WM_LBUTTONUP},
    {MK_RBUTTON, WM_RBUTTONDOWN, WM_RBUTTONUP},
    {MK_MBUTTON, WM_MBUTTONDOWN, WM_MBUTTONUP},
};

UINT s_buttons = 0;

Modifiers ModifiersOf(HeldKeys held)
{
    return {(held & WithShift) != 0, (held & WithControl) != 0, (held & WithAlt) != 0, (held & WithWin) != 0};
}

void QueueMouse(const CWnd& window, CPoint point, UINT message, HeldKeys held, int wheelDelta = 0)
{
    window.ClientToScreen(&point);
    const MouseInput input{message,           point,      s_buttons,
                           ModifiersOf(held), wheelDelta, HandleOf(window.GetTopLevelWindow())};
    QueueInput([input] { DeliverMouse(input); });
}

void QueuePress(const CWnd& window, CPoint point, MouseButton button, HeldKeys held)
{
    const ButtonCodes& codes = buttonCodes[static_cast<int>(button)];
    QueueMouse(window, point, WM_MOUSEMOVE, held);
    s_buttons |= codes.flag;
    QueueMouse(window, point, codes.press, held);
}

void QueueRelease(const CWnd& window, CPoint point, MouseButton button, HeldKeys held)
{
    const ButtonCodes& codes = buttonCodes[static_cast<int>(button)];
    s_buttons &= ~codes.flag;
    QueueMouse(window, point, codes.release, held);
}

void QueueKey(UINT key, HeldKeys held, cstr text, UINT digit = 0)
{
    for (const bool isDown : {true, false})
        QueueInput([input = KeyInput{key, isDown, ModifiersOf(held), text, false, digit}] { DeliverKey(input); });
}

// Handles the queued events, then releases Shift, Control and Alt.
void Finish()
{
    QueueInput([] { NoteModifiers({}); });
    PumpMessages();
}

CString TextOfKey(UINT key, HeldKeys held)
{
    constexpr std::string_view keypad = "0123456789*+,-./";
    constexpr std::string_view plain = "abcdefghijklmnopqrstuvwxyz0123456789 ;=,-./`[\\]'";
    constexpr std::string_view shifted = "ABCDEFGHIJKLMNOPQRSTUVWXYZ)!@#$%^&*( :+<_>?~{|}\"";
    if (held & WithControl)
        return key >= 'A' && key <= 'Z' ? ToUtf8(key - 'A' + 1) : CString();
    if (key == VK_BACK || key == VK_TAB || key == VK_RETURN || key == VK_ESCAPE)
        return ToUtf8(key);
    if (key >= VK_NUMPAD0 && key <= VK_DIVIDE)
        return keypad.substr(key - VK_NUMPAD0, 1);
    const std::string_view characters = held & WithShift ? shifted : plain;
    const auto found = std::ranges::find(characters, key, KeyOfCharacter);
    return found != characters.end() ? CString(1, *found) : CString();
}

}  // namespace

void MoveMouse(const CWnd& window, CPoint point, HeldKeys held)
{
    QueueMouse(window, point, WM_MOUSEMOVE, held);
    Finish();
}

void PressMouse(const CWnd& window, CPoint point, MouseButton button, HeldKeys held)
{
    QueuePress(window, point, button, held);
    Finish();
}

void ReleaseMouse(const CWnd& window, CPoint point, MouseButton button, HeldKeys held)
{
    QueueRelease(window, point, button, held);
    Finish();
}

void Click(const CWnd& window, CPoint point, HeldKeys held)
{
    QueuePress(window, point, MouseButton::Left, held);
    ReleaseMouse(window, point, MouseButton::Left, held);
}

void Click(const CWnd& window)
{
    Click(window, window.GetClientRect().CenterPoint());
}

void DoubleClick(const CWnd& window, CPoint point)
{
    QueuePress(window, point, MouseButton::Left, NoKey);
    QueueRelease(window, point, MouseButton::Left, NoKey);
    s_buttons |= MK_LBUTTON;
    QueueMouse(window, point, WM_LBUTTONDBLCLK, NoKey);
    ReleaseMouse(window, point);
}

void RightClick(const CWnd& window, CPoint point)
{
    QueuePress(window, point, MouseButton::Right, NoKey);
    ReleaseMouse(window, point, MouseButton::Right);
}

void Drag(const CWnd& window, CPoint from, CPoint to, HeldKeys held)
{
    QueuePress(window, from, MouseButton::Left, held);
    QueueMouse(window, CRect(from, to).CenterPoint(), WM_MOUSEMOVE, held);
    QueueMouse(window, to, WM_MOUSEMOVE, held);
    ReleaseMouse(window, to, MouseButton::Left, held);
}

void TurnWheel(const CWnd& window, CPoint point, int notchesUp, HeldKeys held)
{
    QueueMouse(window, point, WM_MOUSEWHEEL, held, notchesUp * WHEEL_DELTA);
    Finish();
}

void PressKey(UINT key, HeldKeys held)
{
    PressKey(key, held, TextOfKey(key, held));
}

void PressKey(UINT key, HeldKeys held, cstr text)
{
    QueueKey(key, held, text);
    Finish();
}

void PressKeypadArrow(UINT arrow, UINT digit)
{
    QueueKey(arrow, NoKey, "", digit);
    Finish();
}

void TypeText(cstr text)
{
    for (const char32_t character : ToUtf32(text)) {
        const CString typed = ToUtf8(character);
        const UINT key = character == '\n' ? VK_RETURN : character == '\t' ? VK_TAB : KeyOfCharacter(typed.front());
        if (key == 0)
            QueueInput([typed] { DeliverComposition(typed, ""); });
        else
            QueueKey(key, character < ' ' || TextOfKey(key, NoKey) == typed ? NoKey : WithShift,
                     character < ' ' ? ToUtf8(key) : typed);
    }
    Finish();
}

void ComposeText(cstr unfinished)
{
    QueueInput([unfinished] { DeliverComposition("", unfinished); });
    Finish();
}

bool IsInputMethodOn()
{
    const NodePtr active = ActiveNode();
    return active && active->native && active->native->testAttribute(Qt::WA_InputMethodEnabled);
}
