#pragma once

#include "platform/core/Geometry.h"
#include "platform/core/String.h"
#include "platform/core/Types.h"

class CBitmap;

// PaintedText: a line of text that a surface shows.
struct PaintedText {
    CString text;
    CRect rect;
    COLORREF color = 0;
};

// For tests: from now on surfaces remember the texts that are drawn on them, until something opaque covers these.
void RecordPaintedTexts(bool on = true);
std::vector<PaintedText> GetPaintedTexts(const CBitmap& picture);
