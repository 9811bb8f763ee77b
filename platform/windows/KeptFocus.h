#pragma once

class CWnd;

// It or a window inside it has the focus, or gets it back with its top-level window.
bool KeepsFocus(const CWnd& window);
