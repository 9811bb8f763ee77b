#pragma once

class CWnd;

enum class ExitChoice { Nothing, ThisFrame, AllFrames };

// Asks what to close when the user closes a main frame while `frameCount` of them are open.
ExitChoice AskWhatToClose(CWnd& frame, int frameCount);
