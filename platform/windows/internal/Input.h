// How keys and the mouse get from the desktop, or from a test, to a window.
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
    UINT message;  // a mouse message, from WM_MOUSEMOVE to WM_MOUSEWHEEL
    CPoint screenPoint;
    UINT buttons = 0;  // MK_ flags after the event
    Modifiers modifiers;
    int wheelDelta = 0;
    // topLevel: the top-level window under the pointer. The desktop names it, because only the desktop surely knows
    // which window lies on top.
    HWND topLevel;
};

struct KeyInput {
    UINT key;
    bool isDown;
    Modifiers modifiers;
    CString text;
    bool isRepeat = false;
    UINT digit = 0;  // see PressedKey.h
};

// The Deliver functions must be called through QueueInput.
void DeliverMouse(const MouseInput& input);
void DropRelease();                       // the release of a button that is held now reaches no window
bool IsDragging(const WindowNode& node);  // true while the window handles a mouse message that it has captured
void DeliverMouseLeft();                  // to be called when the pointer has left all windows of this program
void DeliverKey(const KeyInput& input);
void DeliverComposition(cstr committed, cstr unfinished,
                        // nullopt: the caret is at the end of `unfinished`.
                        const std::optional<CompositionMarks>& marks = {});
void FinishComposition();  // leaves the unfinished text in the field; to be called before the focus changes
void ForgetKeys();
// NoteTarget: notes whether the pressed window can be used, or waits for the answer to a question. Keys that follow at
// once are meant for the waiting window, and must not answer the question.
enum class Target { Usable, Waiting };
void NoteTarget(Target pressed);

int QtKeyOf(UINT key);  // Qt's number of a letter, or of a key that types no character, such as VK_HOME

struct Hit {
    std::shared_ptr<WindowNode> node;
    int part = HTNOWHERE;
};
Hit HitTest(CPoint screenPoint, HWND likelyTopLevel = nullptr);

void WatchMouse(HWND hwnd);  // sends one WM_MOUSELEAVE when the mouse leaves the window
void NoteModifiers(const Modifiers& modifiers);
void NoteKey(UINT key, bool isDown);
void NotePointer(CPoint screenPoint);
void NotePress();
