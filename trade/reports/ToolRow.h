#pragma once

#include "platform/core/Geometry.h"

#include <initializer_list>

class CWnd;

// Lays controls of a dialog side by side across the top of `room`, and takes that strip from it. Hidden ones get no
// place. The drop-down lists give way when the row is short; the others are as wide as their texts.
void ArrangeToolRow(CWnd& dialog, CRect& room, std::initializer_list<int> fromLeft,
                    std::initializer_list<int> fromRight = {});
