#pragma once

class CWnd;

// True: the window, or one inside it, has the focus, or gets it back with its top-level window.
bool KeepsFocus(const CWnd& window);
