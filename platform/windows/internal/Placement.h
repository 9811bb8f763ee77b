// Changing where a window is, how large, and whether it shows.
#pragma once

#include "platform/windows/internal/WindowNode.h"

// Hangs a new or unlinked window below its parent, or among the top-level windows with `above` as owner.
void Link(WindowNode& node, const NodePtr& above);
void Restack(WindowNode& node, const CWnd* insertAfter);
// takes over the order on the screen, whoever has asked for it
void FollowStacking(std::vector<HWND> topmostFirst);
// Raises open questions above the window: the desktop has no layer for them and raises what is pressed.
void RaiseQuestionsAbove(const WindowNode& topLevel);

void SetRect(WindowNode& node, const CRect& rect);
void RecalculateFrame(WindowNode& node);
CRect AskClientArea(WindowNode& node);
MINMAXINFO AskSizeLimits(WindowNode& node);
CSize LimitedSize(CSize size, const MINMAXINFO& limits);
void ReportSize(WindowNode& node);
void ReportPosition(WindowNode& node);

// since when the window, and all that it lies in, have stood there
std::chrono::steady_clock::time_point StandsSince(const WindowNode& node);

// The press or key that is being handled was made before the user can have read this window, which he didn't open.
bool HasJustComeUnasked(const WindowNode& topLevel);
// When the program brought the window to its place, or took away another that lay there; zero: it didn't.
std::chrono::steady_clock::time_point CameUnaskedAt(const WindowNode& node, CPoint screenPoint);

void NoteGoing(const WindowNode& node);  // before it is hidden or destroyed
void SetVisible(WindowNode& node, bool visible);
void NoteReturn(WindowNode& node);                 // the window comes back from being minimised
void SetSizeState(WindowNode& node, DWORD state);  // WS_MAXIMIZE, WS_MINIMIZE or 0
CRect RectOfState(const WindowNode& node);         // normal, maximised or full screen
