// Each runs a dialog on a copy of a drawing and, after OK, stores that at `index`; the count of drawings makes it a
// new one. The chart may be gone afterwards.
#pragma once

#include "panekit/tools/drawings/ToolData.h"

class CToolPaneBase;

void EditNote(CToolPaneBase& chart, int index, ToolData drawing);
void EditColors(CToolPaneBase& chart, int index, ToolData drawing);
void EditLineStyle(CToolPaneBase& chart, int index, ToolData drawing);
