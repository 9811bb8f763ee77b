// Which window is active, has the focus or has captured the mouse. This is decided here; the desktop is told
// afterwards.
#pragma once

#include "platform/windows/internal/WindowNode.h"

enum class Manner { WithMessages, Silently };

NodePtr ActiveNode();
NodePtr FocusNode();
NodePtr CaptureNode();

// Gives a window the focus, even a disabled one.
void GiveFocus(const NodePtr& node);

// Makes a top-level window the active one. If it is disabled, the dialog that blocks it becomes active instead. While
// that dialog is minimised, no window gets the keys; a press on the disabled window restores the dialog.
void Activate(NodePtr topLevel, UINT how = WA_ACTIVE);
// Tells whether a window may take the keyboard when it comes up. False if it comes up by itself while the user works in
// another one, unless it is a dialog that must be answered.
bool MayTakeKeys(const NodePtr& topLevel);
NodePtr KeysLeftAt();  // returns the window that the user has chosen although a dialog blocks it; null: none
void ShowQuestion();   // shows the dialog that blocks KeysLeftAt(), if there is one
// FollowDesktopActivation is called when the desktop has made another window active. Null: it is a window of another
// program.
void FollowDesktopActivation(const NodePtr& topLevel);

// GiveUpFocus moves the focus to another window if `node` or a window inside it has it; GiveUpCapture ends their
// capture of the mouse. To be called when a window is destroyed, hidden or disabled.
void GiveUpFocus(WindowNode& node, Manner manner);
void GiveUpCapture(WindowNode& node, Manner manner);
void CancelCapture();  // ends the capture; its window gets WM_CANCELMODE
void UndoDrag();       // ends the capture, and puts back what the drag has changed
// CancelDragByKey cancels a drag when the user presses a key other than Shift, Ctrl and Alt. True: it was Esc, which
// must do nothing else.
bool CancelDragByKey(const MSG& message);
