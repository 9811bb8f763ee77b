#pragma once

#include "platform/drawing/Bitmap.h"

class CDC;
class CWnd;

// What the user would see of a window after the next paint. That of a top-level window includes the menus, tips and
// dialogs that it owns, and grows to hold them.
CBitmap TakeWindowPicture(CWnd& window);
bool SaveWindowPicture(CWnd& window, cstr path);

// The client area alone, with the children in it.
CBitmap TakeClientPicture(CWnd& window);

// The same on paper, where its texts stay texts and its lines are as fine as the printer's dots.
void PrintClient(CWnd& window, CDC& dc, const CRect& place);

// For a window that is painting: whether it does so for that. Buttons and scroll bars serve nobody on paper.
bool IsOnPaper(const CDC& dc);
