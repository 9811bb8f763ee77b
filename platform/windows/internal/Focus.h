// The active window, and the owners of keys and mouse. These are the truth; the desktop is told afterwards.
#pragma once

#include "platform/windows/internal/WindowNode.h"

enum class Manner { WithMessages, Silently };

NodePtr ActiveNode();
NodePtr FocusNode();
NodePtr CaptureNode();

// Works for a disabled window, too.
void GiveFocus(const NodePtr& node);

// A disabled window hands the activation on to the dialog that it waits for. While that is minimised the keys go
// nowhere; a press on the window brings it back.
void Activate(NodePtr topLevel, UINT how = WA_ACTIVE);
// False for a window that comes up by itself while another is in use: the cursor stays in that one. A dialog that must
// be answered takes the keys.
bool MayTakeKeys(const NodePtr& topLevel);
NodePtr KeysLeftAt();  // the disabled window that the user has turned to, while it waits for a dialog
void ShowQuestion();   // shows the dialog for which KeysLeftAt() waits
void FollowDesktopActivation(const NodePtr& topLevel);  // null: another program is in front

// Call these for a window that goes, is hidden or disabled: what it or a descendant holds passes on.
void GiveUpFocus(WindowNode& node, Manner manner);
void GiveUpCapture(WindowNode& node, Manner manner);
void CancelCapture();  // the window gets WM_CANCELMODE
