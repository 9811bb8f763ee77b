// Settings files that were damaged, or could not be written.
#pragma once

class CNoticeStack;
class CWnd;

// Tries again to write the files that failed, and shows a notice of each new problem.
void ShowFileProblems(CNoticeStack& notices);

// Tells the user, at the end of the program, which settings could not be saved.
void ShowUnwrittenFiles(CWnd* owner);
