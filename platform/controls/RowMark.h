#pragma once

#include "platform/core/Types.h"

class CDC;
struct CRect;

enum class RowMark { Chosen, New };

// Marks a row of prices, once its cells are drawn. It keeps its own ground: red can't be read on that of a chosen row.
void DrawRowMark(CDC& dc, const CRect& row, RowMark mark, COLORREF color);
