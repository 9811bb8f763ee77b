// Dialogs that edit a copy of a drawing and, after OK, store it at `index`; the count of drawings as `index` makes it a
// new one. The chart may be gone afterwards.
#pragma once

#include "panekit/tools/drawings/ToolData.h"

class CToolPaneBase;

void EditNote(CToolPaneBase& chart, int index, ToolData drawing);
void EditColors(CToolPaneBase& chart, int index, ToolData drawing);
void EditLineStyle(CToolPaneBase& chart, int index, ToolData drawing);
