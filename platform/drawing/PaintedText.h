#pragma once

#include "platform/core/Geometry.h"
#include "platform/core/String.h"
#include "platform/core/Types.h"

class CBitmap;

// A line of text that a surface shows.
struct PaintedText {
    CString text;
    CRect rect;
    COLORREF color = 0;
};

// From now on surfaces remember their texts, until something opaque covers them. For tests.
void RecordPaintedTexts(bool on = true);
std::vector<PaintedText> GetPaintedTexts(const CBitmap& picture);
