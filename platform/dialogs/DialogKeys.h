// Handles the keys that work in every dialog: Tab, arrows, access keys, Enter and Escape. Tab follows the order of the
// child windows, and goes through the children of those with WS_EX_CONTROLPARENT.
#pragma once

#include "platform/windows/Wnd.h"

// Handles a key that works in the whole dialog, and returns true if it did. To be called in PreTranslateMessage. Enter
// sends `defaultId` unless a push button has the focus, Escape sends IDCANCEL.
bool HandleDialogKey(CWnd& dialog, const MSG& message, int defaultId);

// NameAnswers writes on each button of a question about an order the key that presses it: Alt with a letter, or Esc. No
// other key answers such a question. RefuseTyping is called in its PreTranslateMessage: for other keys, which were
// typed for the window behind the question, it beeps and returns true.
void NameAnswers(const CWnd& question);
bool RefuseTyping(const CWnd& question, const MSG& message);

// GetNextTabStop returns the control to which Tab leads from `from`, or Shift+Tab if `backwards` is true. After the
// last control comes the first. If `from` is null, the result is the first control, or backwards the last. Null: there
// is no tab stop.
CWnd* GetNextTabStop(const CWnd& dialog, const CWnd* from, bool backwards = false);

// Gives a control the focus, and selects the whole text of a one-line field.
void FocusControl(CWnd* control);
