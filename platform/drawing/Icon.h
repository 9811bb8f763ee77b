// Outline icons of the resource module: one drawing each, coloured and sized when asked for.
#pragma once

#include "platform/drawing/Bitmap.h"

// The icon with this number (a command's icon has the command's). Empty when there is none. Results are kept.
CBitmap LoadIconPicture(UINT id, int sizePixels, COLORREF color);

// Centres the icon in `cell`; false when there is none.
bool DrawIconPicture(CDC& dc, UINT id, const CRect& cell, int sizePixels, COLORREF color);
