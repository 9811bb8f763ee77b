// Changing where a window is, how large, and whether it shows.
#pragma once

#include "platform/windows/internal/WindowNode.h"

// Puts a new or unlinked window below its parent, or among the top-level windows with `above` as its owner.
void Link(WindowNode& node, const NodePtr& above);
void Restack(WindowNode& node, const CWnd* insertAfter);
// True for pinned windows. As long as there are any, also for modal dialogs, which lie above them.
bool StaysOnTop(const WindowNode& topLevel);
// FollowStacking stores in which order the desktop shows the windows now. Called after each change, also when the user
// has made it.
void FollowStacking(std::vector<HWND> topmostFirst);
// Brings windows back that stand beyond the remaining screens. Desktops leave little more than an edge in view of a
// window that has no frame of theirs. Called when a screen has gone.
void FollowScreens();
// Raises open questions above the window: the desktop raises any window that is pressed, even above its question.
void RaiseQuestionsAbove(const WindowNode& topLevel);

void SetRect(WindowNode& node, const CRect& rect);
void RecalculateFrame(WindowNode& node);
CRect AskClientArea(WindowNode& node);
MINMAXINFO AskSizeLimits(WindowNode& node);
CSize LimitedSize(CSize size, const MINMAXINFO& limits);
void ReportSize(WindowNode& node);
void ReportPosition(WindowNode& node);

// StandsSince returns when the window, or one that contains it, was last shown or moved.
std::chrono::steady_clock::time_point StandsSince(const WindowNode& node);

// True when the press or key that is being handled was made before the user can have read this window, which he didn't
// open himself.
bool HasJustComeUnasked(const WindowNode& topLevel);
// CameUnaskedAt returns when the program by itself last placed the window or one that contains it, or closed another
// one at `screenPoint`. Zero: it did neither.
std::chrono::steady_clock::time_point CameUnaskedAt(const WindowNode& node, CPoint screenPoint);

// Remembers the place of a window that the program is about to hide or destroy by itself.
void NoteGoing(const WindowNode& node);
void SetVisible(WindowNode& node, bool visible);
void NoteReturn(WindowNode& node);  // marks a restored window as just come, and paints it anew
// maximises, minimises or restores a window; `state` is WS_MAXIMIZE, WS_MINIMIZE or 0
void SetSizeState(WindowNode& node, DWORD state);
CRect RectOfState(const WindowNode& node);  // the window's rectangle when normal, maximised or full screen
