#pragma once

class CWnd;

enum class ExitChoice { Nothing, ThisFrame, AllFrames };

// What the user means by closing a main frame while `frameCount` of them are open.
ExitChoice AskWhatToClose(CWnd& frame, int frameCount);
