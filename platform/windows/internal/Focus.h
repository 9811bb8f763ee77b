// Which window is active, which has the keys, and which the mouse. Ours is the truth; the desktop is told afterwards.
#pragma once

#include "platform/windows/internal/WindowNode.h"

enum class Manner { WithMessages, Silently };

NodePtr ActiveNode();
NodePtr FocusNode();
NodePtr CaptureNode();

// Also to one that is disabled.
void GiveFocus(const NodePtr& node);

// A disabled window hands the activation on to the dialog that it waits for.
void Activate(NodePtr topLevel, UINT how = WA_ACTIVE);
void FollowDesktopActivation(const NodePtr& topLevel);  // null: another program is in front

// For a window that goes, is hidden or disabled: what it or a descendant holds passes on.
void GiveUpFocus(WindowNode& node, Manner manner);
void GiveUpCapture(WindowNode& node, Manner manner);
void CancelCapture();  // with WM_CANCELMODE
