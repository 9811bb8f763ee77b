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

// A disabled window passes the activation on to the dialog that it waits for. While that dialog is minimised, no window
// gets the keys; a press on the disabled window restores the dialog.
void Activate(NodePtr topLevel, UINT how = WA_ACTIVE);
// False for a window that comes up by itself while the user works in another one, which keeps the focus. A dialog that
// must be answered may take the keys.
bool MayTakeKeys(const NodePtr& topLevel);
NodePtr KeysLeftAt();  // the disabled window that the user has chosen while it waits for a dialog
void ShowQuestion();   // shows the dialog that the window KeysLeftAt() waits for
void FollowDesktopActivation(const NodePtr& topLevel);  // null: another program is in front

// Call these when a window is destroyed, hidden or disabled: another window gets the focus or capture that it or a
// descendant had.
void GiveUpFocus(WindowNode& node, Manner manner);
void GiveUpCapture(WindowNode& node, Manner manner);
void CancelCapture();  // ends the capture; its window gets WM_CANCELMODE
