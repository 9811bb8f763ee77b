// Settings files that were damaged, or could not be written.
#pragma once

class CNoticeStack;
class CWnd;

// Tries once more to write files, and tells of new problems.
void ShowFileProblems(CNoticeStack& notices);

// For the program's end: tells what is lost.
void ShowUnwrittenFiles(CWnd* owner);
