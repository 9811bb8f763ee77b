// Works a window of controls by keyboard: Tab, arrows, access keys, Enter and Escape. The tab order is that of the
// child windows; those with WS_EX_CONTROLPARENT count with their own children.
#pragma once

#include "platform/windows/Wnd.h"

// Handles a key that works in the whole dialog, and returns true if it did. To be called in PreTranslateMessage. Enter
// sends `defaultId` unless a push button has the focus, Escape sends IDCANCEL.
bool HandleDialogKey(CWnd& dialog, const MSG& message, int defaultId);

// A question about an order is answered only by Alt with a button's letter, and by Esc. NameAnswers writes these keys
// on the buttons. RefuseTyping is called in the question's PreTranslateMessage: it beeps and returns true for a key
// that was typed for the window behind the question.
void NameAnswers(const CWnd& question);
bool RefuseTyping(const CWnd& question, const MSG& message);

// The next tab stop after `from`, or the one before it, going round; for null the first or the last one. Null when
// there is none.
CWnd* GetNextTabStop(const CWnd& dialog, const CWnd* from, bool backwards = false);

// Gives a control the focus, and selects the whole text of a one-line field.
void FocusControl(CWnd* control);
