#pragma once

#include "platform/controls/ToolTipCtrl.h"

// Finds the buttons that a window paints itself. Each tip has the number of its text or of the button's command.
std::vector<TOOLINFO> FindDrawnButtons(const CWnd& window);
