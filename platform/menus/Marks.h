// Draws the marks of menus and bars, such as check marks and arrows, in the middle of a cell.
#pragma once

#include "platform/core/Geometry.h"
#include "platform/core/Types.h"

class CDC;

enum class Mark { ArrowUp, ArrowDown, ArrowLeft, ArrowRight, More, Check, Dot, Cross };

void DrawMark(CDC& dc, Mark mark, const CRect& cell, COLORREF color);
