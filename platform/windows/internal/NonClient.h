// The standard non-client area: border, own caption and scroll bars.
#pragma once

#include "platform/windows/internal/WindowNode.h"

bool HasDesktopFrame(const WindowNode& node);
bool HasOwnCaption(const WindowNode& node);
int BorderWidth(const WindowNode& node);
int CaptionHeight(const WindowNode& node);

DWORD StyleOfScrollBar(int bar);
bool ShowsScrollBar(const WindowNode& node, int bar);

HCURSOR CursorOfFramePart(int hitTest);

// Handles the WM_NC messages in the usual way; returns 0 for all others.
LRESULT HandleNonClientMessage(WindowNode& node, const MSG& message);
