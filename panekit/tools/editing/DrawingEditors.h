// Dialogs that edit a copy of a drawing. OK stores it as drawing `index`, or as a new one if `index` is the number of
// drawings. The chart may be gone afterwards.
#pragma once

#include "panekit/tools/drawings/ToolData.h"

class CToolPaneBase;

void EditNote(CToolPaneBase& chart, int index, ToolData drawing);
void EditColors(CToolPaneBase& chart, int index, ToolData drawing);
void EditLineStyle(CToolPaneBase& chart, int index, ToolData drawing);
