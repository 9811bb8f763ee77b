#pragma once

#include "platform/drawing/Bitmap.h"

class CDC;
class CWnd;

// A picture of the window as it looks after the next paint. For a top-level window it includes the menus, tips and
// dialogs that the window owns, and grows to hold them.
CBitmap TakeWindowPicture(CWnd& window);
bool SaveWindowPicture(CWnd& window, cstr path);

// A picture of the client area alone, with the children in it.
CBitmap TakeClientPicture(CWnd& window);
// returns a picture of the window without what only serves on the screen, such as buttons
CBitmap TakePictureToKeep(CWnd& window);

// Draws the window on paper, where its texts stay texts and its lines are as fine as the printer's dots.
void PrintClient(CWnd& window, CDC& dc, const CRect& place);

// IsOnPaper is true while a window paints for paper or for a picture to keep. Then it leaves out its buttons and scroll
// bars.
bool IsOnPaper(const CDC& dc);
