// The small signs of menus and bars. Each stands in the middle of its cell.
#pragma once

#include "platform/core/Geometry.h"
#include "platform/core/Types.h"

class CDC;

enum class Mark { ArrowUp, ArrowDown, ArrowLeft, ArrowRight, More, Check, Dot, Cross };

void DrawMark(CDC& dc, Mark mark, const CRect& cell, COLORREF color);
