#pragma once

class CWnd;

// Shows a question that must be answered before the user can use the window that he has just chosen. The question
// doesn't get the keyboard: what the user types next is meant for that window, and must not answer the question.
void AskForAnswer(CWnd& question);

// True when a pinned window is shown. It could hide any dialog that lies below it, and the user might never see that.
bool IsAnyWindowPinned();
