// The road of keys and the mouse, from the desktop or a test to a window.
#pragma once

#include "platform/core/String.h"
#include "platform/windows/Composition.h"
#include "platform/windows/Messages.h"

struct WindowNode;

struct Modifiers {
    bool shift = false;
    bool control = false;
    bool alt = false;
    bool win = false;
};

struct MouseInput {
    UINT message;  // WM_MOUSEMOVE ... WM_MOUSEWHEEL
    CPoint screenPoint;
    UINT buttons = 0;  // MK_ flags after the event
    Modifiers modifiers;
    int wheelDelta = 0;
    HWND topLevel;  // window under the pointer by the desktop's word, which knows the stacking best
};

struct KeyInput {
    UINT key;
    bool isDown;
    Modifiers modifiers;
    CString text;
    bool isRepeat = false;
    UINT digit = 0;  // digit of the keypad, when NumLock makes an arrow of its key: the digit counts as pressed, too
};

// Call these through QueueInput.
void DeliverMouse(const MouseInput& input);
void DeliverMouseLeft();  // the pointer has left all our windows
void DeliverKey(const KeyInput& input);
void DeliverComposition(cstr committed, cstr unfinished,
                        const std::optional<CompositionMarks>& marks = {});  // nullopt: the caret is at the end
void FinishComposition();  // before the focus goes on: what is unfinished stays in the field as text
void ForgetKeys();
// NoteTarget: a window that waits for a question has been pressed, and keys that follow at once are meant for that
// window. They must not answer the question.
enum class Target { Usable, Waiting };
void NoteTarget(Target pressed);

struct Hit {
    std::shared_ptr<WindowNode> node;
    int part = HTNOWHERE;
};
Hit HitTest(CPoint screenPoint, HWND likelyTopLevel = nullptr);

void WatchMouse(HWND hwnd);  // for a single WM_MOUSELEAVE
void NoteModifiers(const Modifiers& modifiers);
void NoteKey(UINT key, bool isDown);
void NotePointer(CPoint screenPoint);
