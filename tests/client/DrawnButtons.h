#pragma once

#include "platform/controls/ToolTipCtrl.h"

// The buttons that a window paints itself. Their tips have the number of the text or of the command.
std::vector<TOOLINFO> FindDrawnButtons(const CWnd& window);
