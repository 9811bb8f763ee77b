// Working a window of controls by keyboard: Tab, arrows, mnemonics, Enter and Escape. The order is that of the
// children; those with WS_EX_CONTROLPARENT count with their own children.
#pragma once

#include "platform/windows/Wnd.h"

// For PreTranslateMessage. Enter sends `defaultId` unless a push button has the focus, Escape IDCANCEL.
bool HandleDialogKey(CWnd& dialog, const MSG& message, int defaultId);

// A question about an order takes only Alt with a button's letter, and Esc. NameAnswers writes these on its buttons.
// RefuseTyping is for its PreTranslateMessage. True: the key was typed for the window behind it, and has sounded.
void NameAnswers(const CWnd& question);
bool RefuseTyping(const CWnd& question, const MSG& message);

// The tab stop behind or before a control, going round; from null, the first or the last. Null when there is none.
CWnd* GetNextTabStop(const CWnd& dialog, const CWnd* from, bool backwards = false);

// Gives the focus, and chooses all of a one-line field.
void FocusControl(CWnd* control);
