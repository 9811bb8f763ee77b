// Outline icons of the resource module: one drawing each, which is coloured and sized when asked for.
#pragma once

#include "platform/drawing/Bitmap.h"

// The icon with number `id`; a command's icon has the command's number. Empty when there is none. Pictures are cached.
CBitmap LoadIconPicture(UINT id, int sizePixels, COLORREF color);

// Draws the icon in the middle of `cell`; false when there is none.
bool DrawIconPicture(CDC& dc, UINT id, const CRect& cell, int sizePixels, COLORREF color);
