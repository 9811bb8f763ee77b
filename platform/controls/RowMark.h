#pragma once

#include "platform/core/Types.h"

class CDC;
struct CRect;

enum class RowMark { Chosen, New };

// Marks a row of prices by lines along its edges, after its cells are drawn. The background stays as it is: red prices
// could not be read on that of a selected row.
void DrawRowMark(CDC& dc, const CRect& row, RowMark mark, COLORREF color);
