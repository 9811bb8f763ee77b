#pragma once

#include "platform/controls/ToolTipCtrl.h"

// Finds the buttons that a window paints itself, and returns their tips. `uId` is the number of the tip's text, or the
// button's command.
std::vector<TOOLINFO> FindDrawnButtons(const CWnd& window);
